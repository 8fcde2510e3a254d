// Hears everything that the game logs: keeps the last lines for the log viewer, and has them all written into a file. Its own
// file, assets/pages/Debug/Console.page, says into which one.
#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "game/framework/singletons/MonoSingleton.h"

namespace Taplo {

struct ConsoleLine {
    engine::LogLevel level;
    std::string time;  // "12:30:59"
    std::string text;
};

class Console : public MonoSingleton<Console> {
public:
    using Lines = std::deque<std::shared_ptr<const ConsoleLine>>;
    static constexpr std::size_t kMost = 1000;

    const Lines& Last() const { return _lines; }  // the newest at the end
    int Heard() const { return _heard; }          // since the start

    bool writesFile = true;
    std::string fileName = "log";

    void Created() override;
    void Update() override;
    void OnTeardown() override;

private:
    Lines _lines;
    int _heard = 0;
    int _listener = 0;
    std::mutex _lock;  // any thread may log
    std::vector<std::shared_ptr<const ConsoleLine>> _new;
};

}  // namespace Taplo
