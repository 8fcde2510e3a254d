// An advert service that does what a test says, and nothing by itself.
#pragma once

#include <stdexcept>
#include <vector>

#include "game/platform/ads/AdMediation.h"

namespace Taplo {

struct ScriptedAds : AdMediation {
    engine::Task<> Start() override { co_return; }
    void SetPersonalised(bool isAllowed) override { isPersonalised = isAllowed; }
    std::string CountryCode() const override { return "BR"; }
    void Load(AdFormat format) override { loads.push_back(format); }
    bool IsReady(AdFormat) const override { return isReady; }
    void Show(AdFormat format, const AdRequest& request) override {
        if (isBroken) throw std::runtime_error("the service is broken");
        shown.push_back(format);
        requests.push_back(request);
    }
    void Hide(AdFormat) override { ++hides; }
    bool IsCovering() const override { return isCovering; }
    bool HasPromised(int) const override { return false; }

    void Tell(AdEvent::Step step, int request = 0) {
        onEvent.Raise({step, AdFormat::Rewarded, request ? request : requests.back().number});
    }

    bool isPersonalised = false;
    bool isReady = true, isBroken = false, isCovering = false;
    int hides = 0;
    std::vector<AdFormat> loads, shown;
    std::vector<AdRequest> requests;
};

}  // namespace Taplo
