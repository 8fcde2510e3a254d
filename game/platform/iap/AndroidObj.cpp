#include "game/platform/iap/AndroidObj.h"

#include <utility>

#include "game/framework/events/EventKeys.h"
#include "game/ui/Dador.h"

namespace Taplo {

void AndroidObj::OnOpenUrlOrder(const std::string& orderNo, std::int32_t productId) {
    _orderNo = orderNo;
    _productId = productId;
}

void AndroidObj::OnPayCallBack(std::string_view result) {
    engine::LogInfo("a payment in the browser has ended: {}", result == "succ" ? "paid" : "not paid");
    if (result != "succ" || _orderNo.empty()) return;
    Dador::Publish(EventKeys::OnIapClientSucc, std::exchange(_orderNo, {}), _productId);
}

}  // namespace Taplo
