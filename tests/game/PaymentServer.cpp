#include "tests/game/PaymentServer.h"

#include <sstream>

#include "game/data/TimeUtil.h"
#include "game/framework/util/CryptoUtil.h"

namespace Taplo {

using engine::Json;

namespace {

std::string Decoded(const std::string& text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%') {
            plain += char(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

Json Done(Json data) { return {{"code", 200}, {"msg", "ok"}, {"data", std::move(data)}}; }
Json Failure(int code) { return {{"code", code}, {"msg", "no"}, {"data", ""}}; }

}  // namespace

PaymentServer::Request PaymentServer::Read(const std::string& text) {
    Request request;
    std::istringstream lines(text);
    lines >> request.method >> request.target;
    std::string line;
    std::getline(lines, line);
    while (std::getline(lines, line) && line != "\r") {
        const std::size_t colon = line.find(": ");
        if (colon != std::string::npos) request.headers[line.substr(0, colon)] = line.substr(colon + 2, line.size() - colon - 3);
    }
    std::getline(lines, request.body, '\0');
    return request;
}

std::string PaymentServer::Answer(const Request& request) {
    const std::lock_guard lock(_mutex);
    const std::size_t mark = request.target.find('?');
    const std::string path = request.target.substr(0, mark), deed = path.substr(path.rfind('/') + 1);
    const auto header = [&](const char* name) {
        const auto found = request.headers.find(name);
        return found == request.headers.end() ? "" : found->second;
    };
    asked.push_back(deed);
    if (const auto other = answers.find(deed); other != answers.end()) return other->second.dump();

    const bool isPost = request.method == "POST";
    const Json body = isPost ? Json::parse(request.body) : Json();
    if (header("App-Id") != "70" || header("App-Version").empty() || header("Content-Type") != "application/json")
        faults.push_back(deed + ": a header is missing");
    if (isPost) CheckSign(deed, body, header("Sign"));
    if (!isPost && (request.headers.contains("Sign") || !request.body.empty())) faults.push_back(deed + ": a signed reading");
    for (const char* secret : {"username", "email", "phone", "android_id", "model", "idfa", "gps_adid"})
        if (isPost && body.value(secret, "") != "") faults.push_back(deed + ": tells the player's " + secret);

    if (path == "/game-backend/user/login") return Login(body).dump();
    for (auto& [account, token] : accounts)
        if (header("Authorization") == "Bearer " + token)
            return Deal(path, mark == std::string::npos ? "" : request.target.substr(mark + 1), body, account).dump();
    return Failure(403).dump();
}

// The pairs of the question in the order of their names, without those that are empty.
void PaymentServer::CheckSign(const std::string& deed, const Json& asked, const std::string& sign) {
    std::string text = deed == "login" ? "&" : "";
    for (auto& [name, value] : asked.items()) {
        const std::string plain = value.is_string() ? value.get<std::string>() : value.dump();
        if (plain.empty() && name != "con_type") continue;
        if (!text.empty() && text != "&") text += '&';
        text += name + "=" + plain;
    }
    if (sign != CryptoUtil::Md5Hex(text + "&key=" + kSignKey)) faults.push_back(deed + ": the sign does not fit");
}

Json PaymentServer::Login(const Json& asked) {
    const std::string account = asked.at("cid");
    if (account.size() < 22) faults.push_back("login: anybody could guess this account");
    accounts[account] = "token-" + std::to_string(++_lastNumber);
    int unconfirmed = 0;
    for (auto& [number, order] : orders) unconfirmed += order.account == account && order.state == 3 && !order.confirmed;
    return Done({{"id", 5'000'000'000},
                 {"token", accounts[account]},
                 {"user_info", {{"coin", 7}, {"exp", 0}, {"gift", {{"1", 2}}}, {"no_check", unconfirmed}, {"state", true}}}});
}

Json PaymentServer::Deal(const std::string& path, const std::string& query, const Json& asked, const std::string& account) {
    if (path == "/game-pay/system/time")
        return Done({{"Unix", TimeUtil::NowUnixSeconds() + clockAhead}, {"ZoneName", "UTC"}, {"ZoneOffset", 0}});
    if (path == "/game-pay/product/list")
        return Done({{"list",
                      {{{"id", 1102}, {"name", "coins"}, {"icon", ""}, {"type", 1}, {"usd_price", 1.49}},
                       {{"id", 1101}, {"name", "no adverts"}, {"icon", ""}, {"type", 2}, {"usd_price", 5.99}}}}});
    if (path == "/game-pay/pay_method/list") return Done({{"list", {{{"id", firstMethod}, {"name", "card"}, {"icon", ""}}}}});
    if (path == "/game-pay/pay/payin") {
        const std::string number = "P/" + std::to_string(++_lastNumber) + " &=é";  // as odd as a number can be
        orders[number] = {account, asked.at("product_id").get<int>()};
        return Done({{"order_no", number}, {"pay_url", "https://pay.example/" + std::to_string(_lastNumber)}, {"qr_code", "x"}});
    }
    if (path == "/game-pay/pay/payin_query") {
        const std::string number = Decoded(query.substr(query.find('=') + 1));
        const auto order = orders.find(number);
        if (order == orders.end() || order->second.account != account) return Failure(400);
        Json state{{"id", 1}, {"order_no", number}, {"state", order->second.state}, {"order_price", "0.99"}};
        if (tellsProduct) state["product_id"] = order->second.productId;
        return Done(state);
    }
    if (path == "/game-pay/order/appNoCheckedList") {
        Json list = Json::array();
        for (auto& [number, order] : orders)
            if (order.account == account && order.state == 3 && !order.confirmed) list.push_back(number);
        return Done({{"list", list}});
    }
    if (path == "/game-pay/order/appChecked") {
        ++orders.at(asked.at("order_no").get<std::string>()).confirmed;
        return {{"code", 200}, {"msg", "ok"}};
    }
    if (path.ends_with("/updateInfo")) adid = asked.at("adid");
    if (path.starts_with("/game-backend/user/")) return Done({{"id", 1}, {"user_info", {{"no_check", 0}}}});
    faults.push_back("nobody knows " + path);
    return Failure(400);
}

std::string PaymentServer::OrderAt(const std::string& payAddress) {
    return "P/" + payAddress.substr(payAddress.rfind('/') + 1) + " &=é";
}

bool PaymentServer::Pay(const std::string& payAddress) {
    const std::lock_guard lock(_mutex);
    Order& order = orders.at(OrderAt(payAddress));
    if (order.state != 1) return false;
    order.state = 3;
    return true;
}

void PaymentServer::Drop(const std::string& payAddress) {
    const std::lock_guard lock(_mutex);
    orders.at(OrderAt(payAddress)).state = 6;
}

engine::Task<engine::HttpAnswer> PaymentLine::Send(engine::HttpRequest request) {
    sent.push_back(request);
    const Fault fault = fate();
    const std::size_t path = request.url.find('/', std::string("https://").size());
    PaymentServer::Request heard{request.method, request.url.substr(path), {}, request.body};
    heard.headers.insert(request.headers.begin(), request.headers.end());

    co_await engine::DelayUnscaled(fault == Fault::Late ? 20 : 0.05f);
    if (fault == Fault::Refused) co_return engine::HttpAnswer{500, "", "<html>"};
    if (fault == Fault::NotHeard) co_return engine::HttpAnswer{0, "the network is gone", ""};
    std::string answer = _server.Answer(heard);
    if (fault == Fault::Twice) answer = _server.Answer(heard);
    if (fault == Fault::Stalled) co_await engine::DelayUnscaled(request.timeout);
    if (fault == Fault::Stalled || fault == Fault::AnswerLost) co_return engine::HttpAnswer{0, "nobody answers", ""};
    if (fault == Fault::Garbled) answer.resize(answer.size() / 2);
    if (fault == Fault::OfAnother) std::swap(answer, _before);
    if (fault == Fault::None) _before = answer;
    co_return engine::HttpAnswer{200, "", answer};
}

}  // namespace Taplo
