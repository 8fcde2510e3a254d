// The attribution service as the game sees it: through which channel this installation came, and what it earns since.
#pragma once

#include <optional>
#include <string>

#include "engine/core/Ref.h"
#include "game/framework/core/Singleton.h"

namespace Taplo {

struct AttributionInfo {
    std::string adid;         // the service's name for this installation
    std::string networkName;  // the channel
};

struct AttributedRevenue {
    double amount;
    std::string currency;
    std::string source;  // the network of an advert, the type of a product
};

class Attribution : public Singleton<Attribution>, public engine::Tracked {
public:
    void OnInit() override {}
    virtual std::optional<AttributionInfo> Current() const = 0;  // none until the service knows
    virtual void TrackAdRevenue(const AttributedRevenue& revenue) = 0;
    virtual void TrackPurchase(const AttributedRevenue& revenue) = 0;
};

// Stands in where there is no such service: nobody brought the player here, and nobody is told.
class NoAttribution : public Attribution {
public:
    std::optional<AttributionInfo> Current() const override { return AttributionInfo{.adid = "", .networkName = "none"}; }
    void TrackAdRevenue(const AttributedRevenue&) override {}
    void TrackPurchase(const AttributedRevenue&) override {}
};

}  // namespace Taplo
