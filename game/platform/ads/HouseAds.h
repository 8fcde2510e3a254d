// Stands in for the advert service where there is none: posters for the game's own pleasures, from opening to end as an advert
// of others would be. Tests and films tell it what shall go wrong.
#pragma once

#include <map>

#include "game/platform/ads/AdMediation.h"
#include "game/ui/page/PageBase.h"

namespace Taplo {

class HouseAds : public AdMediation, public engine::Tracked {
public:
    struct Faults {
        bool hasNone = false;     // to load
        bool cannotShow = false;  // what was loaded
        float delay = 0;          // seconds by which an advert, and all that is reported of it, comes late
        int answers = 1;          // how often each thing is reported: 0 is never
    };
    Faults faults;

    ~HouseAds() override { EndTasks(); }

    Task<> Start() override { co_return; }
    void SetPersonalised(bool) override {}  // they know nobody
    std::string CountryCode() const override { return ""; }

    void Load(AdFormat format) override;
    bool IsReady(AdFormat) const override { return !faults.hasNone; }
    void Show(AdFormat format, const AdRequest& request) override { Play(format, request).Forget(); }
    void Hide(AdFormat format) override;
    bool IsCovering() const override;
    bool HasPromised(int request) const override { return request == _promised; }

private:
    // Of a format.
    struct Place {
        int turn = 0;  // goes on with each advert that shows or is hidden
        Ref<PageBase> page;
    };

    static std::string NextPoster();
    Task<> Play(AdFormat format, AdRequest request);
    Task<> Report(AdEvent event);

    std::map<AdFormat, Place> _places;
    int _promised = 0;  // the last request whose player has watched to the end
};

}  // namespace Taplo
