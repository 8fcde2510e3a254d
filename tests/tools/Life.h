// One player's life with the game, from a fresh installation on. His accounts are kept from outside.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Random.h"
#include "game/tilematch/rules/TileBoard.h"
#include "tests/tools/Ledger.h"
#include "tools/workbench/Stage.h"

namespace workbench {

class Life {
public:
    explicit Life(std::uint64_t seed, int width = 540) : _width(width), _dice(seed) { Start(); }  // pixels

    void Rest(float seconds);
    std::string Place() const;  // where he is, for those who read what went wrong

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

    const int _width;
    engine::Dice _dice;
    std::unique_ptr<Stage> _stage;
};

}  // namespace workbench
