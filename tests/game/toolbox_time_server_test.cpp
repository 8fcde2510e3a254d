// Asking time servers: whom, when again, and what counts as an answer.
#include <string>

#include <gtest/gtest.h>

#include "engine/net/Http.h"
#include "game/framework/time/TimeStampUtil.h"
#include "game/toolbox/time/DateTimeManager.h"
#include "game/toolbox/time/TimeServer.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;
using namespace std::chrono_literals;

namespace {

struct ScriptedHttp : engine::Http {
    engine::Task<engine::HttpAnswer> Send(engine::HttpRequest request) override {
        asked += request.url + std::to_string(int(engine::The<engine::Clock>().UnscaledTime() + 0.5)) + " ";
        co_return request.url == good ? engine::HttpAnswer{200, "", body} : engine::HttpAnswer{0, "not reached", ""};
    }
    bool IsReachable() const override { return isReachable; }

    std::string asked, good, body;
    bool isReachable = true;
};

struct TimeServers : testing::Test {
    FrameworkStage stage;
    ScriptedHttp http;
    TimeServer& server = The<TimeServer>();
};

}  // namespace

TEST_F(TimeServers, AreAskedInTurnUntilOneAnswers) {
    server.servers = {{"a", "now"}, {"b", "now"}, {"c", "now"}};
    http.isReachable = false;
    server.CRRequestServerTime().Forget();
    stage.Run(29, 0.5f);
    http.isReachable = true;
    stage.Run(50, 0.5f);
    EXPECT_EQ(http.asked, "a30 b35 c40 a70 b75 ");
    EXPECT_FALSE(server.IsServerTime() || server.LastRequestOk());

    http.asked.clear();
    http.good = "c";
    http.body = R"({"now": 1000})";
    stage.Run(311, 0.5f);
    EXPECT_EQ(http.asked, "c80 c380 ");
    EXPECT_TRUE(server.IsServerTime() && server.LastRequestOk());
    EXPECT_EQ(TimeStampUtil::ToUnixSeconds(server.ServerNow()), 1010) << "runs on from the answer";
    EXPECT_NEAR(server.OffsetSeconds(), 1000 - 380, 1);

    server.Object().Destroy();
    http.asked.clear();
    stage.Run(600, 1);
    EXPECT_EQ(http.asked, "");
}

TEST_F(TimeServers, OnlyAWholeNumberInTheNamedFieldIsATime) {
    struct Case {
        const char* body;
        TimeServer::TimeUnit unit;
        std::int64_t unixSeconds;  // 0 for no time
    };
    using enum TimeServer::TimeUnit;
    const Case cases[] = {
        {R"({"now": 1700000000})", Second, 1700000000},
        {R"({"now": 17000000000000000})", Tick, 1700000000},
        {R"({"now": 133444736000000000})", FileTime, 1700000000},
        {R"({"now": 1.5})", Second, 0},
        {R"({"now": "1700000000"})", Second, 0},
        {R"({"now": 253402300799})", Second, 0},  // the last second of the calendar
        {R"({"now": 9223372036854775807})", Second, 0},
        {R"({"now": -9223372036854775808})", FileTime, 0},
        {R"({"now": 18446744073709551615})", Second, 0},
        {R"({"then": 1700000000})", Second, 0},
        {"[1700000000]", Second, 0},
        {"{", Second, 0},
        {"", Second, 0},
    };
    http.good = "a";
    for (const auto& [body, unit, unixSeconds] : cases) {
        SCOPED_TRACE(body);
        http.body = body;
        auto& fresh = engine::SceneObject::Create("fresh").Add<TimeServer>();
        fresh.servers = {{"a", "now", unit}};
        fresh.CRRequestServerTime().Forget();
        EXPECT_EQ(fresh.IsServerTime(), unixSeconds != 0);
        if (unixSeconds) EXPECT_EQ(TimeStampUtil::ToUnixSeconds(fresh.ServerNow()), unixSeconds);
        fresh.Object().Destroy();
    }
}

TEST(DateTimeManager, WaitsForTheServersTimeAndCorrectsTheClock) {
    TimeZone zone("CST-8");
    FrameworkStage stage(0);
    auto& manager = engine::SceneObject::Create("first").Add<DateTimeManager>();
    auto& second = engine::SceneObject::Create("second").Add<DateTimeManager>();
    EXPECT_TRUE(second.Object().IsDoomed());
    EXPECT_EQ(DateTimeManager::ins, &manager);

    manager.clientTimeDeviation = 1h;
    EXPECT_EQ(manager.Now(), DateTime(1970, 1, 1, 9h));
    int calls = 0;
    manager.timeInitAction = [&] { ++calls; };
    manager.WaitTimeJudge().Forget();
    stage.Run(1);
    EXPECT_EQ(calls, 0);
    manager.accurateCurTime = DateTime(2024, 3, 5, 15h);
    manager.serverTimeComplete = true;
    stage.Run(0.1);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(DateTimeManager::ConvertDataTime2DayString(manager.lastLoginTime), "2024-03-05");

    EXPECT_EQ(DateTimeManager::ConvertDateTimeToLong(DateTimeManager::ConvertTimeStampToDateTime(12345)), 12345);
    EXPECT_TRUE(DateTimeManager::IsDateTimeOut(DateTime::Now() - 1s));
    EXPECT_FALSE(DateTimeManager::IsDateTimeOut(DateTime::Now()));
}
