// Guards the testers' log file: its exact lines, one for each message, whatever happens to the file meanwhile.
#include <filesystem>
#include <regex>

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "game/debug/FileLogger.h"
#include "tests/game/FrameworkStage.h"

namespace Taplo {
namespace {

constexpr auto kStamp = R"(\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d:\d{4}\])";

struct FileLogTest : testing::Test, FrameworkStage {
    ~FileLogTest() override { FileLogger::DestroyInstance(); }
    static void Start() { FileLogger::CreateInstance().StartLogging("log"); }
    // What has been written since the last time, with T for each time.
    std::string New() {
        const std::string all = folder.Read("save/log.txt"), added = all.substr(_read);
        _read = all.size();
        return std::regex_replace(added, std::regex(kStamp), "T");
    }

private:
    std::size_t _read = 0;
};

TEST_F(FileLogTest, EachMessageIsWrittenOnceInItsForm) {
    Start();
    const std::string start = New();
    EXPECT_TRUE(std::regex_match(start, std::regex("TLog：logger Start, time: T, version: [0-9.]+\\.\n\n.+ \\d+ memorySize:\\d+ "
                                                   "Graphics: .* vendor: .* memorySize: \\d+ .*\n\n")))
        << start;
    The<FileLogger>().StartLogging("log");  // a second start subscribes nobody twice
    New();
    engine::LogInfo("two\nlines");
    EXPECT_EQ(New(), "TLog：two\nlines\n\n");
    engine::LogInfo("{}", "");
    EXPECT_EQ(New(), "TLog：\n\n");
    for (const bool isError : {false, true}) {
        isError ? engine::LogError("no way") : engine::LogWarning("no way");
        const std::string entry = New(), head = isError ? "TError：no way\n" : "TWarning：no way\n";
        EXPECT_TRUE(entry.starts_with(head)) << entry;
        EXPECT_GT(std::ranges::count(entry, '\n'), 5) << "it names the functions";
        EXPECT_TRUE(entry.ends_with("\n\n")) << entry;
    }
}

TEST_F(FileLogTest, LaterRunsGoOnAndALargeFileMakesRoom) {
    folder.Write("save/log.txt", "before\n");
    Start();
    EXPECT_TRUE(New().starts_with("before\nTLog：logger Start"));
    for (const int megabytes : {4, 6}) {
        FileLogger::DestroyInstance();
        std::filesystem::resize_file(folder.path / "save/log.txt", std::uintmax_t(megabytes) * 1'000'000);
        Start();
        EXPECT_EQ(folder.Read("save/log.txt").size() > 4'000'000, megabytes == 4);
        EXPECT_EQ(std::filesystem::exists(folder.path / "save/log-before.txt"), megabytes == 6);
    }
}

TEST_F(FileLogTest, AFileThatIsGoneComesBackAndNothingCallsItselfWithoutEnd) {
    Start();
    std::filesystem::remove(folder.path / "save/log.txt");
    engine::LogInfo("still here");
    EXPECT_NE(folder.Read("save/log.txt").find("still here"), std::string::npos);
    std::filesystem::remove(folder.path / "save/log.txt");
    std::filesystem::create_directory(folder.path / "save/log.txt");  // cannot be written at all
    engine::LogError("lost");
}

}  // namespace
}  // namespace Taplo
