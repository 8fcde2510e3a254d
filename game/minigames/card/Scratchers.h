// The gift paper over the prizes of a card. Fingers rub it off, and scraps of it fall from them.
#pragma once

#include <functional>

#include "engine/anim/Particles.h"
#include "engine/ui/WipeImage.h"

namespace Taplo {

class Scratchers : public engine::WipeImage {
public:
    bool isCanScrapeCard = false;
    float openPercentage = 0.65f;    // of the paper: when more than that is off, the rest may go
    std::function<void()> onScrape;  // with each movement of a finger
    std::function<void()> onOpen;

    // Given by the template.
    engine::Ref<engine::Particles> scraps;

    void Update() override;
    unsigned Taking() const override { return engine::TakesDrag; }
    void DragBegin(const engine::PointerEvent& event) override;
    void Drag(const engine::PointerEvent& event) override;

private:
    void Scrape(engine::Vec2 from, engine::Vec2 to);

    void Rustle();

    bool _isTearing = false;  // in this frame
    double _nextRustle = 0;
};

}  // namespace Taplo
