// Guards requests against a small server of the test's own: what is sent and answered, what happens when nobody answers,
// and that an answer cannot send us to another host.
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <thread>

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/loop/Task.h"
#include "engine/net/Http.h"

using namespace engine;

namespace {

// What a server sends; the last part again and again, until the client hangs up.
struct Reply {
    Reply(std::string text, std::string endless = "") : text(std::move(text)), endless(std::move(endless)) {}
    Reply(const char* text) : text(text) {}
    std::string text, endless;
};

// Answers one connection after the other with what the test's function makes of the request.
class Server {
public:
    explicit Server(std::function<Reply(const std::string& request)> answer) : _answer(std::move(answer)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(_listener, 8);
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = std::to_string(ntohs(address.sin_port));
        _thread = std::thread([this] { Run(); });
    }
    ~Server() {
        shutdown(_listener, SHUT_RDWR);
        _thread.join();
        close(_listener);
    }

    std::string port;

private:
    void Run() {
        int client;
        while ((client = accept(_listener, nullptr, nullptr)) >= 0) {
            std::string request;
            char part[4096];
            while (!IsWhole(request)) {
                const ssize_t count = read(client, part, sizeof part);
                if (count <= 0) break;
                request.append(part, std::size_t(count));
            }
            const Reply answer = _answer(request);
            bool isHeard = answer.text.empty() || Send(client, answer.text);
            while (isHeard && !answer.endless.empty()) isHeard = Send(client, answer.endless);
            close(client);
        }
    }
    static bool Send(int client, const std::string& text) { return send(client, text.data(), text.size(), MSG_NOSIGNAL) > 0; }
    static bool IsWhole(const std::string& request) {
        const std::size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        if (end == std::string::npos) return false;
        return length == std::string::npos || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
    }

    std::function<Reply(const std::string&)> _answer;
    int _listener = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};

std::string Answer(const std::string& status, const std::string& headers, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

HttpAnswer Ask(Http& http, HttpRequest request) {
    const Task<HttpAnswer> task = http.Send(std::move(request));
    while (task.IsPending()) {
        http.Poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return task.Get();
}

struct HttpTest : testing::Test {
    HttpTest() { setenv("no_proxy", "*", 1); }

    Scheduler scheduler;
    std::unique_ptr<Http> http = MakeHttp();
};

}  // namespace

TEST_F(HttpTest, SendsAndReceives) {
    std::string received;
    Server server([&](const std::string& request) {
        received = request;
        return Answer(request.starts_with("GET /missing") ? "404 Not Found" : "200 OK", "", "{\"time\": 5}");
    });
    const std::string address = "http://127.0.0.1:" + server.port;
    const HttpAnswer answer = Ask(*http, {.url = address + "/login?x=1",
                                          .method = "POST",
                                          .headers = {{"Content-Type", "application/json"}, {"X-Empty", ""}},
                                          .body = std::string("{\"id\": \"a\0b\"}", 13)});
    EXPECT_TRUE(answer.IsOk());
    EXPECT_EQ(answer.body, "{\"time\": 5}");
    EXPECT_TRUE(received.starts_with("POST /login?x=1 HTTP/1.1\r\n")) << received;
    EXPECT_NE(received.find("Content-Type: application/json\r\n"), std::string::npos);
    EXPECT_NE(received.find("X-Empty:\r\n"), std::string::npos);
    EXPECT_TRUE(received.ends_with(std::string("\r\n\r\n{\"id\": \"a\0b\"}", 17)));

    const HttpAnswer missing = Ask(*http, {.url = address + "/missing"});
    EXPECT_EQ(missing.status, 404);
    EXPECT_FALSE(missing.IsOk());
    EXPECT_EQ(http->Pending(), 0);
}

TEST_F(HttpTest, FollowsRedirectsOnTheSameHostOnly) {
    std::atomic<int> asked = 0;
    std::string port;
    Server server([&](const std::string& request) {
        ++asked;
        if (request.starts_with("GET /near")) return Answer("302 Found", "Location: /end\r\n", "moved");
        if (request.starts_with("GET /far"))
            return Answer("302 Found", "Location: http://localhost:" + port + "/end\r\n", "moved");
        if (request.starts_with("GET /file")) return Answer("302 Found", "Location: file:///etc/hostname\r\n", "moved");
        if (request.starts_with("GET /round")) return Answer("302 Found", "Location: /round\r\n", "moved");
        return Answer("200 OK", "", "end");
    });
    port = server.port;
    const std::string address = "http://127.0.0.1:" + server.port;
    EXPECT_EQ(Ask(*http, {.url = address + "/near"}).body, "end");
    asked = 0;
    EXPECT_EQ(Ask(*http, {.url = address + "/far"}).status, 302);
    EXPECT_EQ(Ask(*http, {.url = address + "/file"}).status, 302);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(Ask(*http, {.url = address + "/round"}).status, 302);
    EXPECT_LT(asked, 10);
}

TEST_F(HttpTest, SaysWhyNobodyAnswered) {
    std::string port;
    {
        Server server([](const std::string&) { return ""; });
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
    Server server([](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        return Answer("200 OK", "", "too late");
    });
    const HttpAnswer late = Ask(*http, {.url = "http://127.0.0.1:" + server.port, .timeout = 0.1f});
    EXPECT_EQ(late.status, 0);
    EXPECT_TRUE(late.body.empty());
}

TEST_F(HttpTest, RedirectsTakeNoFurtherTime) {
    std::atomic<int> asked = 0;
    Server server([&](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(150));
        return Answer("302 Found", "Location: /" + std::to_string(++asked) + "\r\n", "");
    });
    EXPECT_EQ(Ask(*http, {.url = "http://127.0.0.1:" + server.port, .timeout = 0.4f}).status, 0);
    EXPECT_LE(asked, 3);
}

TEST_F(HttpTest, TakesNoMoreThanItHasRoomFor) {
    // 13 bytes that unpack to 2064 letters.
    const std::string packed = "\x1f\x8b\x08" + std::string(6, '\0') + "\x03\x4a\x1c",
                      letters("\x05\xa3\x60\x14\x8c\x82\x51\x30\x0a\x46\xc1\x28\x18", 13);
    std::string many;
    for (int i = 0; i < 1000; ++i) many += letters;
    const std::string ok = "HTTP/1.1 200 OK\r\n";
    Server server([&](const std::string& request) -> Reply {
        if (request.starts_with("GET /body")) return {ok + "\r\n", std::string(10'000, 'a')};
        if (request.starts_with("GET /head")) return {ok, "X-More: " + std::string(1000, 'a') + "\r\n"};
        if (request.starts_with("GET /wait")) return {"", "HTTP/1.1 102 Processing\r\n\r\n"};
        if (request.starts_with("GET /packed")) return {ok + "Content-Encoding: gzip\r\n\r\n" + packed, many};
        if (request.starts_with("GET /small")) return Answer("200 OK", "", std::string(99'000, 'a'));
        return Answer("200 OK", "Content-Encoding: gzip\r\n", packed + many);
    });
    const auto ask = [&](const std::string& path) {
        return Ask(*http, {.url = "http://127.0.0.1:" + server.port + path, .largestAnswer = 100'000});
    };
    for (const char* path : {"/body", "/head", "/wait", "/packed", "/packed-with-an-end"}) {
        const HttpAnswer answer = ask(path);
        EXPECT_EQ(answer.status, 0) << path;
        EXPECT_EQ(answer.error, "the answer is too large") << path;
        EXPECT_TRUE(answer.body.empty()) << path;
    }
    EXPECT_EQ(ask("/small").body.size(), 99'000u);
}

TEST_F(HttpTest, CancelsWhoWaitsWhenItEnds) {
    Server server([](const std::string&) { return ""; });
    const auto task = http->Send({.url = "http://127.0.0.1:" + server.port});
    http->Poll();
    EXPECT_EQ(http->Pending(), 1);
    http.reset();
    EXPECT_TRUE(task.IsCancelled());
}
