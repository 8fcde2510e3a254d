// What the workbench can do. Each command gets the words after its name and returns the program's exit code.
#pragma once

#include <memory>
#include <span>
#include <stdexcept>
#include <string>

#include "game/app/Game.h"

namespace workbench {

using Words = std::span<const std::string>;

struct WrongUse : std::runtime_error {
    using runtime_error::runtime_error;
};

int Check(Words words);
int Levels(Words words);
int Pages(Words words);
int Play(Words words);
int Shot(Words words);
int Texts(Words words);

// A fresh installation without a window, whose time moves only when stepped. Its saved files go with the process.
struct Stage {
    explicit Stage(int width = 1080, int height = 1920, std::uint64_t seed = 1);
    ~Stage();
    void WaitForGame();  // until the loading page has handed over
    std::string saveFolder;
    std::unique_ptr<Taplo::Game> game;
};

}  // namespace workbench
