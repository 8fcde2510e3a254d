#include "engine/core/Log.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include <spdlog/logger.h>
#include <spdlog/sinks/stdout_color_sinks.h>

namespace engine {

namespace {

#ifdef NDEBUG
constexpr LogLevel kStartLevel = LogLevel::Info;
#else
constexpr LogLevel kStartLevel = LogLevel::Debug;
#endif

std::atomic<LogLevel> level = kStartLevel;

struct Output {
    std::recursive_mutex lock;  // a listener may log, too
    spdlog::logger logger{"", std::make_shared<spdlog::sinks::stderr_color_sink_mt>()};
    std::map<int, std::function<void(const LogLine&)>> listeners;
    int lastNumber = 0;

    Output() {
        logger.set_level(spdlog::level::trace);
        logger.flush_on(spdlog::level::warn);
        logger.set_pattern("%H:%M:%S.%e %^%l%$ %v");
    }
};

// Never destroyed: what ends last may still have something to say.
Output& TheOutput() {
    static Output& output = *new Output;
    return output;
}

spdlog::level::level_enum SpdLevel(LogLevel of) {
    constexpr spdlog::level::level_enum kLevels[] = {spdlog::level::debug, spdlog::level::info, spdlog::level::warn,
                                                     spdlog::level::err};
    return kLevels[int(of)];
}

}  // namespace

int AddLogListener(std::function<void(const LogLine&)> listener) {
    Output& output = TheOutput();
    const std::lock_guard guard(output.lock);
    output.listeners[++output.lastNumber] = std::move(listener);
    return output.lastNumber;
}

void RemoveLogListener(int number) {
    Output& output = TheOutput();
    const std::lock_guard guard(output.lock);
    output.listeners.erase(number);
}

void SetLogLevel(LogLevel lowest) { level = lowest; }

bool IsLogged(LogLevel of) { return of >= level; }

void Log(LogLevel of, std::string_view text) {
    if (!IsLogged(of)) return;
    Output& output = TheOutput();
    const std::lock_guard guard(output.lock);
    output.logger.log(SpdLevel(of), text);
    const auto listeners = output.listeners;  // one of them may take itself off
    for (const auto& [number, listener] : listeners) listener({of, text});
}

}  // namespace engine
