// The game without a window, as the workbench sets it up for all its commands.
#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "engine/app/Loop.h"
#include "engine/core/Log.h"
#include "engine/platform/Variable.h"
#include "game/app/Game.h"
#include "game/config/RewardType.h"
#include "game/ui/page/PageBase.h"
#include "tools/workbench/Options.h"

namespace workbench {

// On what device the game runs, and with what luck. Every command that shows the game understands the same words.
struct StageSettings {
    int width = 1080, height = 1920;  // pixels
    int notch = 0;                    // units at the upper edge that a camera covers; they show dark
    std::string region = {};          // the country where the device says that it is at home; by itself "US"
    std::string language = {};        // what it speaks; by itself what they speak there
    int seed = 1;
    bool isNew = false;      // the player: who has to be welcomed first
    bool isDebug = false;    // with the testers' tools
    bool isOpen = true;      // the first scene shows at once
    bool isSlow = false;     // pictures arrive a second late, and pages wait for them as they do for players
    bool isLive = false;     // in a window on the desktop, with sound and the device's clock
    std::string saves = {};  // a save folder whose copy the game goes on from; by itself nothing is saved yet

    void Read(Options& options);  // --size 1080x2400, --notch 90, --region BR, --language ru, --seed 1, --new, --saves FOLDER,
                                  // --slow, --debug
};

// A fresh installation whose time moves only when stepped. Its saved files go with the process.
struct Stage {
    explicit Stage(const StageSettings& settings = {});
    ~Stage();

    bool HasStarted() const;  // the loading page has handed over
    void WaitForGame();
    void End();  // as the player ends the game; what it has saved stays as long as the stage
    // Over what is there. The page is told a JSON list of numbers, texts, true, false and prizes to hand out: {"Diamond": 500}.
    engine::Task<engine::Ref<Taplo::PageBase>> Open(const std::string& page, const std::string& args);

    std::string saveFolder;
    std::unique_ptr<Taplo::Game> game;

private:
    const engine::Variable _locale, _otherLanguages;
};

// The paths of all pages, also of those that no feature opens yet.
std::vector<std::string> PagePaths();

Taplo::RewardType RewardNamed(const std::string& name);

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
