// What the game and the payment server send each other. The fields have the server's names, and stand in its order.
#pragma once

#include <string>
#include <vector>

#include "game/framework/util/SavedFields.h"
#include "game/platform/iap/IapPayData.h"

namespace Taplo {

// --- Questions. What tells who the player is goes out empty. ---

struct ReqLogin {
    static constexpr int kAppId = 70;
    std::string cid, username = {}, email = {}, phone = {};
    std::int32_t coin = 0, exp = 0;
    std::string local, android_id = {}, language;
    std::int32_t app_id = kAppId;
    std::string con_type = {}, brand = {}, vendor = {}, model = {}, mcc = {}, version = PLUMORA_VERSION;
    void Fields(SavedFields& fields) {
        fields("cid", cid)("username", username)("email", email)("phone", phone)("coin", coin)("exp", exp)("local", local);
        fields("android_id", android_id)("language", language)("app_id", app_id)("con_type", con_type)("brand", brand);
        fields("vendor", vendor)("model", model)("mcc", mcc)("version", version);
    }
};

struct ReqAddCoin {
    std::int32_t coin = 0;
    void Fields(SavedFields& fields) { fields("coin", coin); }
};

struct ReqUserUpdateInfo {
    std::string adid, gps_adid, idfa, email, phone, username;
    void Fields(SavedFields& fields) {
        fields("adid", adid)("gps_adid", gps_adid)("idfa", idfa)("email", email)("phone", phone)("username", username);
    }
};

struct ReqProductList {
    std::string country_code, version = PLUMORA_VERSION;
    void Fields(SavedFields& fields) { fields("country_code", country_code)("version", version); }
};

struct ReqPayMethodList {
    std::int32_t product_id = 0;
    std::string country_code, version = PLUMORA_VERSION;
    void Fields(SavedFields& fields) { fields("product_id", product_id)("country_code", country_code)("version", version); }
};

struct ReqPayin {
    std::int32_t method_id = 0, product_id = 0;
    std::string country_code, username = {}, email = {}, phone = {};
    std::int32_t order_version = 1;
    void Fields(SavedFields& fields) {
        fields("method_id", method_id)("product_id", product_id)("country_code", country_code)("username", username);
        fields("email", email)("phone", phone)("order_version", order_version);
    }
};

struct ReqOrderAppChecked {
    std::string order_no;
    void Fields(SavedFields& fields) { fields("order_no", order_no); }
};

// --- Answers: only what the game reads ---

struct AnswerHead {
    std::int32_t code = 0;
    std::string msg;
    void Fields(SavedFields& fields) { fields("code", code)("msg", msg); }
};

struct NoData {
    void Fields(SavedFields&) {}
};

struct UserInfoRes {
    struct Info {
        std::int32_t no_check = 0;  // not 0: there are paid orders that the game has not confirmed
        void Fields(SavedFields& fields) { fields("no_check", no_check); }
    } user_info;
    void Fields(SavedFields& fields) { fields("user_info", user_info); }
};

struct LoginRes : UserInfoRes {
    std::string token;
    void Fields(SavedFields& fields) {
        UserInfoRes::Fields(fields);
        fields("token", token);
    }
};

struct SystemTimeRes {
    std::int64_t Unix = 0;
    void Fields(SavedFields& fields) { fields("Unix", Unix); }
};

template <class Item>
struct ListRes {
    std::vector<Item> list;
    void Fields(SavedFields& fields) { fields("list", list); }
};

struct PayinRes {
    std::string order_no, pay_url;
    void Fields(SavedFields& fields) { fields("order_no", order_no)("pay_url", pay_url); }
};

struct PayinQueryRes {
    static constexpr int kPaid = 3, kDropped = 6;
    std::string order_no;
    std::int32_t state = 0;
    std::int32_t product_id = 0;  // 0 from servers that do not tell
    void Fields(SavedFields& fields) { fields("order_no", order_no)("state", state)("product_id", product_id); }
};

}  // namespace Taplo
