#include "game/platform/AttributionTracker.h"

#include "game/platform/SdkManager.h"

namespace Taplo {

engine::Task<> AttributionTracker::PollAttribution(Attribution& service) {
    co_await engine::Until([&service] { return service.Current().has_value(); });
    SdkManager::TaEventLog(AnalyticsEvents::GetAfConversionCd, {{"channel", service.Current()->networkName}});
}

}  // namespace Taplo
