// The account and payment server, as far as the game can tell. It refuses whatever the real one would refuse, and does what a
// test wants when things shall go wrong.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/core/Json.h"
#include "engine/net/Http.h"

namespace Taplo {

class PaymentServer {
public:
    static constexpr auto kSignKey = "aBcDeFgHiJkLmNoP";

    struct Request {
        std::string method, target;  // "POST", "/game-pay/pay/payin"
        std::map<std::string, std::string> headers;
        std::string body;
    };
    static Request Read(const std::string& text);  // as it comes over the line
    std::string Answer(const Request& request);    // always with the HTTP status 200

    // --- The player in the browser ---
    bool Pay(const std::string& payAddress);  // false when nobody can pay there
    void Drop(const std::string& payAddress);

    struct Order {
        std::string account;
        int productId = 0;
        int state = 1;
        int confirmed = 0;  // how often
    };
    std::map<std::string, Order> orders;
    std::map<std::string, std::string> accounts;  // by client id, with the token that counts
    std::string adid;                             // the attribution service's name for the installation
    std::vector<std::string> asked;               // "payin", "login"...
    std::vector<std::string> faults;              // what the game did against the format

    // What it says instead, for the next questions to come. Keyed by the last part of the path.
    std::map<std::string, engine::Json> answers;
    bool tellsProduct = true;  // the order query names the product
    int firstMethod = 4;
    std::int64_t clockAhead = 0;

private:
    engine::Json Login(const engine::Json& asked);
    engine::Json Deal(const std::string& deed, const std::string& query, const engine::Json& asked, const std::string& account);
    void CheckSign(const std::string& deed, const engine::Json& asked, const std::string& sign);
    static std::string OrderAt(const std::string& payAddress);

    std::mutex _mutex;
    int _lastNumber = 0;
};

// Its line to the game without a network, in the game's own time. Each question may go wrong in its own way.
class PaymentLine : public engine::Http {
public:
    enum class Fault { None, Refused, NotHeard, AnswerLost, Stalled, Late, Twice, Garbled, OfAnother };

    explicit PaymentLine(PaymentServer& server) : _server(server) {}
    engine::Task<engine::HttpAnswer> Send(engine::HttpRequest request) override;

    std::function<Fault()> fate = [] { return Fault::None; };
    std::vector<engine::HttpRequest> sent;

private:
    PaymentServer& _server;
    std::string _before;  // the answer to the question before
};

}  // namespace Taplo
