// Collects what is logged at a level or above, for tests that expect a line or its absence.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Log.h"

class LogWatch {
public:
    explicit LogWatch(engine::LogLevel lowest = engine::LogLevel::Warning)
        : _number(engine::AddLogListener([this, lowest](const engine::LogLine& line) {
              if (line.level >= lowest) lines.emplace_back(line.text);
          })) {}
    LogWatch(const LogWatch&) = delete;
    ~LogWatch() { engine::RemoveLogListener(_number); }

    int Count(const std::string& part) const {
        return int(
            std::count_if(lines.begin(), lines.end(), [&](const auto& line) { return line.find(part) != std::string::npos; }));
    }

    std::vector<std::string> lines;

private:
    int _number;
};
