// Writes every line of the game's log into a text file beside the player's progress, so that a tester can send it along. Each
// line is on the disk before the game goes on: what it said last before it broke off is what matters most.
#pragma once

#include <string>

#include "engine/core/Log.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

class FileLogger : public Singleton<FileLogger> {
public:
    ~FileLogger() override;
    void OnInit() override {}

    // Goes on in the file "NAME.txt". One that has grown large becomes "NAME-before.txt".
    void StartLogging(const std::string& fileName);
    const std::string& LogPath() const { return _logPath; }

    static std::string TimeStamp();  // "[2026-01-31 12:30:59:0123]", by the device's clock

private:
    void OnLogMessage(const engine::LogLine& line) const;

    std::string _logPath;
    int _listener = 0;
};

}  // namespace Taplo
