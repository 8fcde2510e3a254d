// One line in the log, with or without values to fill in:
//
//     GameLog::Log("Delete {0}", path);
#pragma once

#include <type_traits>

#include "engine/core/Log.h"
#include "game/framework/util/FillText.h"

namespace Taplo {

class GameLog {
public:
    template <class Message, class... Args>
    static void LogWarning(const Message& message, const Args&... args) {
        engine::Log(engine::LogLevel::Warning, TextOf(message, args...));
    }
    template <class Message, class... Args>
    static void Log(const Message& message, const Args&... args) {
        engine::Log(engine::LogLevel::Info, TextOf(message, args...));
    }

private:
    // A text without values keeps its braces, and only a text has places to fill.
    template <class Message, class... Args>
    static std::string TextOf(const Message& message, const Args&... args) {
        if constexpr (sizeof...(args) == 0 || !std::is_convertible_v<Message, std::string_view>)
            return fmt::format("{}", message);
        else
            return FillText(message, args...);
    }
};

}  // namespace Taplo
