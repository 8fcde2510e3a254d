// The engine's log: LogInfo("loaded {} tiles", count).
#pragma once

#include <functional>
#include <string_view>

#include <fmt/format.h>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, None };  // None only silences the log: SetLogLevel

struct LogLine {
    LogLevel level;
    std::string_view text;
};

// Everyone who listens hears every line, in order, on the thread that wrote it; the returned number takes the listener
// off again.
int AddLogListener(std::function<void(const LogLine&)> listener);
void RemoveLogListener(int number);

// Lines below the level are dropped before they are formatted. Debug in debug builds, Info otherwise.
void SetLogLevel(LogLevel level);
bool IsLogged(LogLevel level);
void Log(LogLevel level, std::string_view text);

template <class... Args>
void LogDebug(fmt::format_string<Args...> text, Args&&... args) {
    if (IsLogged(LogLevel::Debug)) Log(LogLevel::Debug, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogInfo(fmt::format_string<Args...> text, Args&&... args) {
    if (IsLogged(LogLevel::Info)) Log(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> text, Args&&... args) {
    if (IsLogged(LogLevel::Warning)) Log(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> text, Args&&... args) {
    if (IsLogged(LogLevel::Error)) Log(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
}

}  // namespace engine
