// Guards requests against a small server of the test's own: what is sent and answered, what happens when nobody answers,
// and that an answer cannot send us to another host.
#include <atomic>
#include <chrono>
#include <thread>

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include "engine/core/Task.h"
#include "engine/net/Http.h"
#include "engine/platform/Variable.h"
#include "tests/engine/TempFolder.h"
#include "tests/engine/WebServer.h"

using namespace engine;

namespace {

// On a dead line the device looks a name up for long.
constexpr const char* kLostName = "lost.example";
// While this is true, a lookup of kLostName hangs; clearing it lets a hanging lookup return at its
// next 10 ms step.
std::atomic<bool> isLineDead = false;
// Counts the lookups inside the replacement below at this moment, not all that were made, so zero
// means that no thread is still in it.
std::atomic<int> lookups = 0;

}  // namespace

// Takes the place of the system's.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    // RTLD_NEXT finds the definition that comes after this one. A plain call to getaddrinfo would
    // land here again and never end.
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != kLostName) return system(name, service, hints, found);
    ++lookups;
    // 300 steps of 10 ms hold the caller for about 3 seconds, longer than the 2 seconds the test
    // allows, so a client that waits for the lookup is caught. The limit also ends the loop if the
    // flag stays set.
    for (int patience = 300; isLineDead && patience > 0; --patience) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    --lookups;
    return EAI_AGAIN;
}

namespace {

// Drives the client from the calling thread, polling about once a millisecond until the task is
// settled. It has no time limit of its own, so a request that never settles hangs the test.
HttpAnswer Ask(Http& http, HttpRequest request) {
    const Task<HttpAnswer> task = http.Send(std::move(request));
    while (task.IsPending()) {
        http.Poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return task.Get();
}

// Members are built in this order and destroyed in reverse: the variable is set before MakeHttp
// runs, and http goes before the scheduler. Tests may reset http earlier.
struct HttpTest : testing::Test {
    const Variable noProxy{"no_proxy", "*"};
    Scheduler scheduler;
    std::unique_ptr<Http> http = MakeHttp();
};

}  // namespace

TEST_F(HttpTest, SendsAndReceives) {
    std::string received;
    WebServer server([&](const std::string& request) {
        received = request;
        return WebServer::Answer(request.starts_with("GET /missing") ? "404 Not Found" : "200 OK", "", "{\"time\": 5}");
    });
    const std::string address = server.Address();
    // The length 13 is given because the body holds a zero byte, where a plain literal would be
    // cut off.
    const HttpAnswer answer = Ask(*http, {.url = address + "/login?x=1",
                                          .method = "POST",
                                          .headers = {{"Content-Type", "application/json"}, {"X-Empty", ""}},
                                          .body = std::string("{\"id\": \"a\0b\"}", 13)});
    EXPECT_TRUE(answer.IsOk());
    EXPECT_EQ(answer.body, "{\"time\": 5}");
    EXPECT_TRUE(received.starts_with("POST /login?x=1 HTTP/1.1\r\n")) << received;
    EXPECT_NE(received.find("Content-Type: application/json\r\n"), std::string::npos);
    EXPECT_NE(received.find("X-Empty:\r\n"), std::string::npos);
    // 17 is the 4 bytes that end the headers plus the 13 of the body.
    EXPECT_TRUE(received.ends_with(std::string("\r\n\r\n{\"id\": \"a\0b\"}", 17)));

    // A 404 is still an answer: it keeps its status, unlike a failure to get one, which gives 0.
    const HttpAnswer missing = Ask(*http, {.url = address + "/missing"});
    EXPECT_EQ(missing.status, 404);
    EXPECT_FALSE(missing.IsOk());
    EXPECT_EQ(http->Pending(), 0);
}

TEST_F(HttpTest, FollowsRedirectsOnTheSameHostOnly) {
    std::atomic<int> asked = 0;
    // The handler needs the port before the server has one, so it captures this string by
    // reference, and it is filled before the first request.
    std::string port;
    WebServer server([&](const std::string& request) {
        ++asked;
        if (request.starts_with("GET /near")) return WebServer::Answer("302 Found", "Location: /end\r\n", "moved");
        if (request.starts_with("GET /far"))
            return WebServer::Answer("302 Found", "Location: http://localhost:" + port + "/end\r\n", "moved");
        if (request.starts_with("GET /file"))
            return WebServer::Answer("302 Found", "Location: file:///etc/hostname\r\n", "moved");
        if (request.starts_with("GET /round")) return WebServer::Answer("302 Found", "Location: /round\r\n", "moved");
        return WebServer::Answer("200 OK", "", "end");
    });
    port = server.port;
    const std::string address = server.Address();
    EXPECT_EQ(Ask(*http, {.url = address + "/near"}).body, "end");
    // /near took two requests, itself and /end, so the count starts afresh.
    asked = 0;
    EXPECT_EQ(Ask(*http, {.url = address + "/far"}).status, 302);
    EXPECT_EQ(Ask(*http, {.url = address + "/file"}).status, 302);
    // One request each for /far and /file; following the first to /end would have made a third.
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(Ask(*http, {.url = address + "/round"}).status, 302);
    // The count still holds the 2 from above, so /round may be asked for at most 7 times before
    // its last 302 is handed back.
    EXPECT_LT(asked, 10);
}

TEST_F(HttpTest, SaysWhyNobodyAnswered) {
    std::string port;
    {
        // The server lives only in this block, so the later request to the same port finds nobody
        // listening.
        WebServer server([](const std::string&) { return ""; });
        port = server.port;
        const HttpAnswer hungUp = Ask(*http, {.url = "http://127.0.0.1:" + port});
        EXPECT_EQ(hungUp.status, 0);
        EXPECT_FALSE(hungUp.error.empty());
    }
    const HttpAnswer closed = Ask(*http, {.url = "http://127.0.0.1:" + port});
    EXPECT_EQ(closed.status, 0);
    EXPECT_FALSE(closed.error.empty());
    EXPECT_FALSE(Ask(*http, {.url = "file:///etc/hostname"}).error.empty());
}

TEST_F(HttpTest, GivesUpAfterItsTime) {
    WebServer server([](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        return WebServer::Answer("200 OK", "", "too late");
    });
    const HttpAnswer late = Ask(*http, {.url = server.Address(), .timeout = 0.1f});
    EXPECT_EQ(late.status, 0);
    EXPECT_TRUE(late.body.empty());
}

TEST_F(HttpTest, NobodyWaitsForANameThatIsStillLookedUp) {
    const auto begin = std::chrono::steady_clock::now();
    isLineDead = true;
    EXPECT_EQ(Ask(*http, {.url = std::string("http://") + kLostName, .timeout = 0.1f}).status, 0);
    const auto cancelled = http->Send({.url = std::string("http://") + kLostName});
    // One poll gives the request a chance to start before its client is destroyed.
    http->Poll();
    http.reset();
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2));
    // Releases the hanging lookups, then waits until none is left, so that none runs on into
    // another test.
    isLineDead = false;
    while (lookups > 0) std::this_thread::yield();
}

TEST_F(HttpTest, RedirectsTakeNoFurtherTime) {
    std::atomic<int> asked = 0;
    WebServer server([&](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(150));
        return WebServer::Answer("302 Found", "Location: /" + std::to_string(++asked) + "\r\n", "");
    });
    // The limit covers the whole chain: answers come at about 150 and 300 ms, and the third, due
    // at 450, is past 400. Were the time counted anew for each redirect, every 150 ms step would
    // fit and the chain would go on.
    EXPECT_EQ(Ask(*http, {.url = server.Address(), .timeout = 0.4f}).status, 0);
    EXPECT_LE(asked, 3);
}

TEST_F(HttpTest, TakesNoMoreThanItHasRoomFor) {
    // 13 bytes that unpack to 2064 letters.
    const std::string packed = "\x1f\x8b\x08" + std::string(6, '\0') + "\x03\x4a\x1c",
                      letters("\x05\xa3\x60\x14\x8c\x82\x51\x30\x0a\x46\xc1\x28\x18", 13);
    std::string many;
    // 13,000 bytes that unpack to 2,064,000, so the limit of 100,000 has to count unpacked bytes
    // to catch them.
    for (int i = 0; i < 1000; ++i) many += letters;
    const std::string ok = "HTTP/1.1 200 OK\r\n";
    WebServer server([&](const std::string& request) -> WebServer::Reply {
        if (request.starts_with("GET /body")) return {ok + "\r\n", std::string(10'000, 'a')};
        if (request.starts_with("GET /head")) return {ok, "X-More: " + std::string(1000, 'a') + "\r\n"};
        if (request.starts_with("GET /wait")) return {"", "HTTP/1.1 102 Processing\r\n\r\n"};
        if (request.starts_with("GET /packed")) return {ok + "Content-Encoding: gzip\r\n\r\n" + packed, many};
        if (request.starts_with("GET /small")) return WebServer::Answer("200 OK", "", std::string(99'000, 'a'));
        return WebServer::Answer("200 OK", "Content-Encoding: gzip\r\n", packed + many);
    });
    const auto ask = [&](const std::string& path) {
        return Ask(*http, {.url = server.Address() + path, .largestAnswer = 100'000});
    };
    for (const char* path : {"/body", "/head", "/wait", "/packed", "/packed-with-an-end"}) {
        const HttpAnswer answer = ask(path);
        // Even where a 200 had already arrived, as for /body, the status is 0 and the part
        // received is dropped.
        EXPECT_EQ(answer.status, 0) << path;
        EXPECT_EQ(answer.error, "the answer is too large") << path;
        EXPECT_TRUE(answer.body.empty()) << path;
    }
    // Just under the limit, an answer still comes through whole.
    EXPECT_EQ(ask("/small").body.size(), 99'000u);
}

TEST_F(HttpTest, SendsNothingToWhomTheDeviceDoesNotTrust) {
    std::atomic<int> asked = 0;
    const Certificate ours, ofAnother("DNS:other.example");
    TempFolder folder;
    ours.Write((folder.path / "ours.pem").string());
    ofAnother.Write((folder.path / "another.pem").string());
    const auto answer = [&](const std::string& request) {
        // Adds one only for a request that has content, so a connection given up before sending
        // anything leaves the count at 0.
        asked += !request.empty();
        return WebServer::Answer("200 OK", "", "safe");
    };
    WebServer server(answer, &ours), impostor(answer, &ofAnother);
    EXPECT_EQ(Ask(*http, {.url = server.Address()}).status, 0);  // nobody we know has signed it
    // This client is given the impostor's own certificate, so only the name in it, other.example,
    // is left as a ground for refusal.
    EXPECT_EQ(Ask(*MakeHttp((folder.path / "another.pem").string()), {.url = impostor.Address()}).status, 0);  // not its name
    // Has to stand before the last request, which does get through and raises the count.
    EXPECT_EQ(asked, 0);
    EXPECT_EQ(Ask(*MakeHttp((folder.path / "ours.pem").string()), {.url = server.Address()}).body, "safe");
}

TEST_F(HttpTest, CancelsWhoWaitsWhenItEnds) {
    WebServer server([](const std::string&) { return ""; });
    // The task is held here and outlives the client, so its state can still be read after the
    // reset.
    const auto task = http->Send({.url = server.Address()});
    http->Poll();
    EXPECT_EQ(http->Pending(), 1);
    http.reset();
    EXPECT_TRUE(task.IsCancelled());
}
