// One player's life with the game, from a fresh installation on. His accounts are kept from outside.
#pragma once

#include <cstdint>
#include <memory>
#include <ostream>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "game/tilematch/rules/TileBoard.h"
#include "tests/tools/Ledger.h"
#include "tools/workbench/Stage.h"

namespace workbench {

// Small and large, wide and tall, with notches and slow storage, in all languages; each with luck of its own.
std::vector<StageSettings> Devices();
void PrintTo(const StageSettings& device, std::ostream* out);  // names the tests that run on it

class Life {
public:
    explicit Life(std::uint64_t seed, const StageSettings& device = {.width = 540, .height = 960})
        : _device(device), _dice(seed) {
        Start();
    }

    void Rest(float seconds);
    std::string Place() const;  // where he is and on what device, for those who read what went wrong

    int boards = 0;  // played to their end
    Ledger ledger;

protected:
    ~Life() = default;

    static constexpr float kFrame = 1 / 30.0f;

    void Start(const std::string& saves = {}, double time = 1767261600);
    void Step();
    virtual void Look() { ledger.Look(); }     // after every frame and every touch
    bool Pick(const Taplo::TileBoard& board);  // false when something covers the tile
    void ChangeAdverts();                      // from now on they fail, are late, answer twice or never, or do as they should

    const StageSettings _device;
    engine::Dice _dice;
    std::unique_ptr<Stage> _stage;
};

}  // namespace workbench
