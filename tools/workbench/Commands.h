// What the workbench can do. Each command gets the words after its name and returns the program's exit code.
#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/Log.h"
#include "engine/loop/Loop.h"
#include "engine/loop/Task.h"
#include "game/app/Game.h"
#include "tools/workbench/Options.h"

namespace workbench {

int Check(Options options);
int Levels(Options options);
int Pages(Options options);
int Play(Options options);
int Shot(Options options);
int Texts(Options options);

// A fresh installation without a window, whose time moves only when stepped. Its saved files go with the process.
struct Stage {
    explicit Stage(int width = 1080, int height = 1920, std::uint64_t seed = 1);
    ~Stage();

    void WaitForGame();  // until the loading page has handed over

    std::string saveFolder;
    std::unique_ptr<Taplo::Game> game;
};

// Counts the errors that the game logs from now on. Make it before the stage, so that it hears the end of the game too.
class ErrorCount {
public:
    ErrorCount() : _listener(engine::AddLogListener([this](auto& line) { _count += line.level == engine::LogLevel::Error; })) {}
    ErrorCount(const ErrorCount&) = delete;
    ~ErrorCount() { engine::RemoveLogListener(_listener); }

    operator int() const { return _count; }

private:
    std::atomic<int> _count = 0;
    int _listener;
};

}  // namespace workbench
