#include "engine/ui/ScreenFit.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "engine/scene/SceneObject.h"

namespace engine {

static const auto type = Describe<LeastHeight>("LeastHeight").Field("units", &LeastHeight::units);

void LeastHeight::Update() {
    const RectLayout* parent = Object().Parent()->Rect();
    if (!parent) return;
    const Vec2 canvas = parent->Size();
    const float scale = std::min(canvas.y / units, 1.0f);
    const float width = scale < 1 ? std::min(canvas.x / scale, Screen::kDesign.x) : canvas.x;
    Object().SetLocalScale(scale);
    Rect()->SetSizeDelta(Vec2{width, canvas.y / scale} - canvas);
}

void ScreenCover::Created() {
    _margins = Rect()->SizeDelta().x;
    Update();
}

void ScreenCover::Update() {
    const SceneObject& page = *Object().Parent();
    const float scale = page.World().a;
    if (scale <= 0 || !page.Rect()) return;
    const float beside = The<Screen>().Size().x / scale - page.Rect()->Size().x;
    Rect()->SetSizeDelta({_margins + std::max(beside, 0.0f), Rect()->SizeDelta().y});
}

}  // namespace engine
