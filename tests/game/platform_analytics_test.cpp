// Guards the analytics log: readable, bounded, complete, and nothing that the game has not reported.
#include <filesystem>

#include <gtest/gtest.h>

#include "game/platform/AnalyticsLog.h"
#include "game/platform/EventReport.h"
#include "game/platform/OnceEventLogger.h"
#include "tests/engine/LogWatch.h"
#include "tests/game/AnalyticsWatch.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;
using namespace std::chrono_literals;

namespace {

struct AnalyticsTest : testing::Test {
    ~AnalyticsTest() override { TaAnalytics::DestroyInstance(); }
    std::string Log() const { return stage.folder.Read("save/analytics.log"); }
    std::string User() {
        stage.store.Flush();
        return stage.folder.Read("save/analytics-user.json");
    }

    TimeZone zone{"CST-8"};
    FrameworkStage stage{1710055800};  // 2024-03-10 15:30
};

}  // namespace

TEST_F(AnalyticsTest, WritesOneReadableLineAnEvent) {
    SdkManager::TaEventLog("too_early");
    SdkManager::InitSdk();
    SdkManager::TaEventLog("openui",
                           {{"button_scene", "UIFinish"}, {"lv", 12}, {"sum", 0.5}, {"at", DateTime(2024, 3, 5)}, {"to", {}}});
    SdkManager::TaTimeEvent("spin");
    stage.Run(1.5);
    SdkManager::TaEventLog("spin");
    SdkManager::TaEventLog("spin");
    EXPECT_EQ(Log(),
              "2024-03-10 15:30:00 app_install {}\n"
              "2024-03-10 15:30:00 app_start {}\n"
              "2024-03-10 15:30:00 openui {\"at\":\"2024-03-05 "
              "00:00:00\",\"button_scene\":\"UIFinish\",\"lv\":12,\"sum\":0.5,\"to\":null}\n"
              "2024-03-10 15:30:01 spin {\"duration\":1.5}\n"
              "2024-03-10 15:30:01 spin {}\n");
}

TEST_F(AnalyticsTest, IsForNobodyElseToRead) {
    SdkManager::InitSdk();
    for (std::size_t i = 0; i < 2 * AnalyticsLog::kLargestFile; i += 1000)
        SdkManager::TaEventLog("event", {{"text", std::string(1000, 'a')}});
    for (const char* file : {"analytics.log", "analytics-before.log"})
        EXPECT_EQ(std::filesystem::status(stage.folder.path / "save" / file).permissions(), std::filesystem::perms(0600)) << file;
}

TEST_F(AnalyticsTest, NeverWritesThroughALink) {
    stage.folder.Write("home", "mine");
    std::filesystem::create_symlink("../home", stage.folder.path / "save/analytics.log");
    SdkManager::InitSdk();
    EXPECT_EQ(stage.folder.Read("home"), "mine");
    EXPECT_NE(Log().find("app_start"), std::string::npos);
}

TEST_F(AnalyticsTest, RemembersTheUserFromStartToStart) {
    for (int start = 0; start < 2; ++start) {
        SdkManager::InitSdk();
        SdkManager::TaSetUserPropertiesOnce({{"first_start", start}});
        SdkManager::TaSetUserProperties("coins_amount", 100 * start);
        SdkManager::TaSetUserPropertiesAdd({{"starts", 1}, {"hours", 0.5}, {"name", "no number"}});
        stage.loop.Step(0.1f);
    }
    EXPECT_EQ(User(), "{\n  \"coins_amount\": 100,\n  \"first_start\": 0,\n  \"hours\": 1.0,\n  \"starts\": 2\n}\n");
    EXPECT_EQ(Log().find("app_install"), Log().rfind("app_install"));
    stage.loop.Quit();
    EXPECT_NE(Log().find("app_end"), std::string::npos);
}

TEST_F(AnalyticsTest, KeepsAUserFileThatItCannotReadUnderAnotherName) {
    const std::string deep = "{\"coins\":" + std::string(100'000, '[') + std::string(100'000, ']') + ",\"starts\":1}";
    int number = 0;
    for (const auto& [text, left] : {std::pair(std::string("{\"coins"), "{}\n"), {deep, "{\n  \"starts\": 1\n}\n"}}) {
        stage.store.Put("analytics-user.json", text);
        SdkManager::InitSdk();
        EXPECT_EQ(User(), left);
        EXPECT_EQ(stage.folder.Read("save/analytics-user.json.unreadable" + std::to_string(++number)), text);
    }
}

TEST_F(AnalyticsTest, CountsOnFromTheLargestNumbers) {
    stage.store.Put("analytics-user.json", R"({"most": 18446744073709551615, "starts": 9223372036854775807})");
    SdkManager::InitSdk();
    SdkManager::TaSetUserPropertiesAdd({{"most", 1}, {"starts", 1}});
    stage.loop.Step(0.1f);
    EXPECT_EQ(User(), "{\n  \"most\": 1.8446744073709552e+19,\n  \"starts\": 9.223372036854776e+18\n}\n");
}

TEST_F(AnalyticsTest, StaysSmallHoweverLongTheGameIsPlayed) {
    SdkManager::InitSdk();
    const std::string text(1000, 'x');
    for (int i = 0; i < 1000; ++i) SdkManager::TaEventLog("long", {{"text", text}});
    std::uintmax_t size = 0;
    for (const auto& file : std::filesystem::directory_iterator(stage.folder.path / "save"))
        if (file.path().filename().string().starts_with("analytics")) size += file.file_size();
    EXPECT_LE(size, 2 * AnalyticsLog::kLargestFile);
    EXPECT_GE(Log().size(), 1000u);
}

TEST_F(AnalyticsTest, TheGameGoesOnWhenTheFileCannotBeWritten) {
    std::filesystem::create_directories(stage.folder.path / "save/analytics.log");
    const LogWatch log;
    SdkManager::InitSdk();
    SdkManager::TaEventLog("openui");
    EXPECT_EQ(log.Count("no analytics log"), 1);
}

TEST_F(AnalyticsTest, ReportsEventsByName) {
    const AnalyticsWatch watch;
    EventReport::Report("diamond", {{"diamond_", "diamond_1"}});
    EventReport::ReportTier(-3);
    EventReport::ReportLoadingStart();
    for (int step : {0, 9, 10, 28, 29, 1000, 5}) SdkManager::OnceGuardTool(step);
    EXPECT_EQ(watch.events, (std::vector<std::string>{"diamond diamond_=diamond_1", "tier_-3", "loading_start", "guardtool_1-9",
                                                      "guardtool_10-19", "guardtool_20-28", "guardtool_29"}));
}
