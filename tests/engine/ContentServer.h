// A web server with new content for a game, which a test lets fail in every way.
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include <fmt/format.h>

#include "engine/assets/RemoteContent.h"
#include "tests/engine/TempFolder.h"
#include "tests/engine/WebServer.h"

class ContentServer {
public:
    using Files = std::map<std::string, std::string>;

    void Publish(std::int64_t version, const Files& files, const std::string& game = "1.0") {
        engine::ContentCatalogue catalogue{game, version, {}};
        for (auto& [name, content] : files) {
            const auto file = engine::ContentFile::Of(content);
            catalogue.files[name] = file;
            Put("/files/" + file.sha256, content);
        }
        Put("/" + game + "/catalogue.json", engine::ContentKey::Sign(catalogue.Text(), secret));
    }
    void Put(const std::string& path, std::string content) {
        const std::lock_guard guard(_lock);
        _served[path] = std::move(content);
    }

    engine::ContentSource Source() const { return {_server.Address(), engine::ContentKey::PublicOf(secret), "1.0"}; }
    std::string Authorities() const {
        _certificate.Write((_folder.path / "ours.pem").string());
        return (_folder.path / "ours.pem").string();
    }

    // What it does instead of answering as it should; for a path and the answer that it would have given.
    using Fault = std::function<std::optional<WebServer::Reply>(const std::string& path, const std::string& answer)>;
    void SetFault(Fault fault) {
        const std::lock_guard guard(_lock);
        _fault = std::move(fault);
    }
    std::atomic<std::int64_t> sent = 0;  // bytes of files

    const std::string secret = engine::ContentKey::MakeSecret();

private:
    WebServer::Reply Answer(const std::string& request) {
        const std::lock_guard guard(_lock);
        const std::string path = request.substr(4, request.find(' ', 4) - 4);
        std::string answer = WebServer::Answer("404 Not Found", "", "");
        if (const auto found = _served.find(path); found != _served.end()) answer = Part(found->second, request);
        if (path.starts_with("/files/")) sent += std::int64_t(answer.size() - answer.find("\r\n\r\n") - 4);
        if (auto reply = _fault ? _fault(path, answer) : std::nullopt) return *reply;
        return answer;
    }
    static std::string Part(const std::string& content, const std::string& request) {
        const std::size_t range = request.find("Range: bytes=");
        if (range == std::string::npos) return WebServer::Answer("200 OK", "", content);
        const std::size_t from = std::stoul(request.substr(range + 13)),
                          to = std::stoul(request.substr(request.find('-', range) + 1));
        return WebServer::Answer("206 Partial Content",
                                 fmt::format("Content-Range: bytes {}-{}/{}\r\n", from, to, content.size()),
                                 content.substr(from, to - from + 1));
    }

    std::mutex _lock;
    std::map<std::string, std::string> _served;
    Fault _fault;
    TempFolder _folder;
    Certificate _certificate;
    WebServer _server{[this](const std::string& request) { return Answer(request); }, &_certificate};
};
