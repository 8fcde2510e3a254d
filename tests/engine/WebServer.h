// A small server of a test's own, on this machine. With a certificate it speaks over safe connections only.
//
//     WebServer server([](const std::string& request) { return WebServer::Answer("200 OK", "", "{}"); });
//     http.Send({.url = server.Address() + "/login"});
#pragma once

#include <csignal>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <utility>

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

template <auto Free>
struct FreedBy {
    void operator()(auto* handle) const { Free(handle); }
};

// Made on the spot, for one host. Nobody trusts it who was not given its file.
class Certificate {
public:
    explicit Certificate(const std::string& host = "IP:127.0.0.1") {
        X509* it = certificate.get();
        X509_set_version(it, X509_VERSION_3);
        ASN1_INTEGER_set(X509_get_serialNumber(it), 1);
        X509_gmtime_adj(X509_getm_notBefore(it), -3600);
        X509_gmtime_adj(X509_getm_notAfter(it), 3600);
        X509_set_pubkey(it, key.get());
        X509_NAME* name = X509_get_subject_name(it);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
        X509_set_issuer_name(it, name);
        const std::unique_ptr<X509_EXTENSION, FreedBy<X509_EXTENSION_free>> hosts(
            X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, host.c_str()));
        X509_add_ext(it, hosts.get(), -1);
        X509_sign(it, key.get(), EVP_sha256());
    }
    void Write(const std::string& file) const {
        const std::unique_ptr<BIO, FreedBy<BIO_free>> stream(BIO_new_file(file.c_str(), "w"));
        PEM_write_bio_X509(stream.get(), certificate.get());
    }

    const std::unique_ptr<EVP_PKEY, FreedBy<EVP_PKEY_free>> key{EVP_EC_gen("P-256")};
    const std::unique_ptr<X509, FreedBy<X509_free>> certificate{X509_new()};
};

class WebServer {
public:
    // What it sends; the last part again and again, until the client hangs up.
    struct Reply {
        Reply(std::string text, std::string endless = "") : text(std::move(text)), endless(std::move(endless)) {}
        Reply(const char* text) : text(text) {}
        std::string text, endless;
    };
    static std::string Answer(const std::string& status, const std::string& headers, const std::string& body) {
        return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }

    // Answers one connection after the other with what the function makes of the request.
    explicit WebServer(std::function<Reply(const std::string& request)> answer, const Certificate* certificate = nullptr)
        : _answer(std::move(answer)) {
        std::signal(SIGPIPE, SIG_IGN);
        if (certificate) {
            _safety.reset(SSL_CTX_new(TLS_server_method()));
            SSL_CTX_use_certificate(_safety.get(), certificate->certificate.get());
            SSL_CTX_use_PrivateKey(_safety.get(), certificate->key.get());
        }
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
    ~WebServer() {
        shutdown(_listener, SHUT_RDWR);
        _thread.join();
        close(_listener);
    }

    std::string Address() const { return (_safety ? "https://127.0.0.1:" : "http://127.0.0.1:") + port; }
    std::string port;

private:
    struct Connection {
        int socket;
        std::unique_ptr<SSL, FreedBy<SSL_free>> safe;

        bool Open(SSL_CTX* safety) {
            if (!safety) return true;
            safe.reset(SSL_new(safety));
            SSL_set_fd(safe.get(), socket);
            return SSL_accept(safe.get()) == 1;
        }
        long Read(char* part, std::size_t size) {
            return safe ? SSL_read(safe.get(), part, int(size)) : read(socket, part, size);
        }
        bool Send(const std::string& text) {
            return (safe ? SSL_write(safe.get(), text.data(), int(text.size())) : write(socket, text.data(), text.size())) > 0;
        }
        ~Connection() {
            if (safe) SSL_shutdown(safe.get());
            close(socket);
        }
    };

    void Run() {
        int client;
        while ((client = accept(_listener, nullptr, nullptr)) >= 0) {
            Connection connection{client, nullptr};
            if (!connection.Open(_safety.get())) continue;
            std::string request;
            char part[4096];
            while (!IsWhole(request)) {
                const long count = connection.Read(part, sizeof part);
                if (count <= 0) break;
                request.append(part, std::size_t(count));
            }
            if (!IsWhole(request)) continue;  // the client has hung up
            const Reply answer = _answer(request);
            bool isHeard = answer.text.empty() || connection.Send(answer.text);
            while (isHeard && !answer.endless.empty()) isHeard = connection.Send(answer.endless);
        }
    }
    static bool IsWhole(const std::string& request) {
        const std::size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        if (end == std::string::npos) return false;
        return length == std::string::npos || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
    }

    std::function<Reply(const std::string&)> _answer;
    std::unique_ptr<SSL_CTX, FreedBy<SSL_CTX_free>> _safety;
    int _listener = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};
