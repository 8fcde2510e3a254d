// How a page comes and goes: it fades while its "root_node" grows and shrinks, or slides.
#pragma once

#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace Taplo {

class PageMotion {
public:
    explicit PageMotion(const engine::Component& page) : _page(page) {}

    struct Slide {
        engine::Vec2 from, to;  // how far beside its place the root begins and ends
    };

    void Come(std::optional<Slide> slide = {});  // from nothing; a page that is going does not turn back
    void Return();                               // into its place, where it was before
    engine::Tween Go();                          // the way it came; returns what ends last
    void Stop();                                 // everything stands in its place again

private:
    void Take();

    const engine::Component& _page;
    engine::Ref<engine::RectLayout> _root;
    engine::Vec2 _place;  // of the root, at rest
    engine::Vec3 _scale;
    std::optional<Slide> _slide;
    engine::Tween _move, _fade;
    bool _isMoved = false;
    bool _isGoing = false;
};

}  // namespace Taplo
