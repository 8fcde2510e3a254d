// Guards the log: who listens hears everything, and what is filtered costs nothing.
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "tests/engine/AllocationCounter.h"
#include "tests/engine/LogWatch.h"

using namespace engine;

TEST(Log, ListenersMayLogAndLeave) {
    std::vector<std::string> heard;
    int number = 0;
    number = AddLogListener([&](const LogLine& line) {
        heard.emplace_back(line.text);
        if (line.text == "first") LogInfo("heard {}", line.text);
        if (line.text == "last") RemoveLogListener(number);
    });
    for (const char* text : {"first", "{last}", "last", "after"}) LogInfo("{}", text);
    EXPECT_EQ(heard, (std::vector<std::string>{"first", "heard first", "{last}", "last"}));
}

TEST(Log, FilteredLinesCostNothing) {
    const LogWatch log(LogLevel::Debug);
    SetLogLevel(LogLevel::Warning);
    const AllocationCounter allocations;
    LogInfo("a line that is long enough to need memory of its own: {} {}", 1, 2.5);
    EXPECT_EQ(allocations.Count(), 0);
    SetLogLevel(LogLevel::Debug);
    EXPECT_TRUE(log.lines.empty());
}
