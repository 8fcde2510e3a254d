// Hears from the phone's own side how a payment in the browser has ended. That only starts a question to the server: what it
// says delivers nothing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/framework/singletons/MonoSingleton.h"

namespace Taplo {

class AndroidObj : public MonoSingleton<AndroidObj> {
public:
    void OnOpenUrlOrder(const std::string& orderNo, std::int32_t productId);  // its payment page opens now
    void OnPayCallBack(std::string_view result);                              // "succ", or else why not

private:
    std::string _orderNo;  // the one that was opened last; empty once it was reported
    std::int32_t _productId = 0;
};

}  // namespace Taplo
