#include "game/debug/FileLogger.h"

#include <chrono>
#include <ctime>
#include <filesystem>
#include <system_error>

#include "engine/files/Store.h"
#include "game/debug/DeviceInfo.h"
#include "game/debug/StackTrace.h"

namespace Taplo {

FileLogger::~FileLogger() { engine::RemoveLogListener(_listener); }

void FileLogger::StartLogging(const std::string& fileName) {
    _logPath = engine::The<engine::Store>().Folder() + "/" + fileName + ".txt";
    std::error_code ignored;
    if (!std::filesystem::exists(_logPath, ignored)) engine::LogInfo("Create file = {}", _logPath);
    if (_listener == 0) _listener = engine::AddLogListener([this](const engine::LogLine& line) { OnLogMessage(line); });
    engine::LogInfo("logger Start, time: {}, version: {}.\n\n{}", TimeStamp(), PLUMORA_VERSION, DeviceLine());
}

std::string FileLogger::TimeStamp() {
    using namespace std::chrono;
    const auto now = system_clock::now();
    const std::time_t seconds = system_clock::to_time_t(floor<std::chrono::seconds>(now));
    const auto fraction = duration_cast<duration<int, std::ratio<1, 10'000>>>(now - floor<std::chrono::seconds>(now));
    std::tm local{};
    localtime_r(&seconds, &local);
    return fmt::format("[{:04}-{:02}-{:02} {:02}:{:02}:{:02}:{:04}]", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                       local.tm_hour, local.tm_min, local.tm_sec, fraction.count());
}

// Logs nothing itself: it would be told of that too.
void FileLogger::OnLogMessage(const engine::LogLine& line) const {
    constexpr std::size_t kLarge = 5'000'000;
    const bool isFailure = line.level >= engine::LogLevel::Warning;
    const char* type = !isFailure ? "Log" : line.level == engine::LogLevel::Error ? "Error" : "Warning";
    const std::string entry =
        TimeStamp() + type + "：" + std::string(line.text) + "\n" + (isFailure ? StackTrace() + "\n" : "") + "\n";
    try {
        engine::AddToLog(_logPath, entry, kLarge);
    } catch (const std::system_error&) {
    }
}

}  // namespace Taplo
