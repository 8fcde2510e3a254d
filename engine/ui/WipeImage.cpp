#include "engine/ui/WipeImage.h"

#include <cmath>
#include <utility>

#include "engine/draw/Camera.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SpriteGrid.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"

namespace engine {

static const auto type = Describe<WipeImage>("WipeImage")
                             .Is<Graphic>()
                             .Field("sprite", &WipeImage::sprite)
                             .Field("paper", &WipeImage::paper)
                             .Field("brush", &WipeImage::brush)
                             .Field("brushSize", &WipeImage::brushSize)
                             .Field("edge", &WipeImage::edge)
                             .Field("shade", &WipeImage::shade)
                             .Field("shadeOffset", &WipeImage::shadeOffset);

static SpriteGrid PartsOf(const Sprite& picture, const Box& area) { return {picture, area, picture.HasBorder()}; }

static void KeepMiddle(SpriteGrid::Part& part, float width) {
    const float cut = std::max(1 - width / part.place.Width(), 0.0f) / 2;
    for (Box* box : {&part.place, &part.uv}) {
        const float side = box->Width() * cut;
        box->min.x += side;
        box->max.x -= side;
    }
}

void WipeImage::Renew() {
    const Vec2 mark =
        brush ? PartsOf(*brush, Box::Around({}, {brushSize, brushSize})).Visible().Size() : Vec2{brushSize, brushSize};
    _marks.Begin(Rect()->LocalRect(), (mark.x + mark.y) / 4);
    DropTextures();
}

void WipeImage::Enabled() {
    _isAwaited = false;
    Renew();
}

bool WipeImage::Prepare() {
    _isAwaited = true;
    return !CanBePainted() || !The<Painter>().IsWatched() || (_picture.texture && _paper.texture);
}

void WipeImage::Wipe(Vec2 from, Vec2 to) { _marks.Stroke(Object().ToLocal(from), Object().ToLocal(to)); }

Box WipeImage::WorldBounds() const {
    const Box area = Rect()->LocalRect(), below{area.min + shadeOffset, area.max + shadeOffset};
    const Box both{{std::min(area.min.x, below.min.x), std::min(area.min.y, below.min.y)},
                   {std::max(area.max.x, below.max.x), std::max(area.max.y, below.max.y)}};
    return Box::Holding(Object().World() * both);
}

// The fineness is a share of the screen's, whatever size the element has at the moment: it may be on its way in.
void WipeImage::WipeOff(Painter& painter, bool canWait, Layer& layer, const Sprite& picture, float size, float fineness) {
    const Box area = Rect()->LocalRect();
    fineness *= Vec2{Camera::MainView().a, Camera::MainView().b}.Length();
    const int width = int(std::ceil(area.Width() * fineness)), height = int(std::ceil(area.Height() * fineness));
    const bool isNew = !layer.texture || layer.texture->Width() != width || layer.texture->Height() != height;
    if (isNew && canWait && !Texture::HasTimeFor(2 * width * height)) return;
    if (isNew) layer = {std::make_unique<Texture>(width, height)};
    if (!isNew && layer.wiped == _marks.All().size()) return;

    const float x = float(width) / area.Width(), y = float(height) / area.Height();
    painter.BeginTarget(*layer.texture, {x, 0, 0, -y, -area.min.x * x, area.max.y * y}, isNew);
    if (isNew)
        PartsOf(picture, area).ForEach([&](const SpriteGrid::Part& part) {
            painter.Quad(picture.texture.get(), Placement() * part.place, part.uv, {});
        });
    for (; layer.wiped < _marks.All().size(); ++layer.wiped) {
        const BrushMarks::Mark& mark = _marks.All()[layer.wiped];
        const Placement place = Placement::Of(mark.at, {0, 0, mark.turn}, {1, 1});
        PartsOf(*brush, Box::Around({}, {size, size})).ForEach([&](SpriteGrid::Part part) {
            if (mark.isSlice) KeepMiddle(part, _marks.SliceWidth());
            painter.Quad(brush->texture.get(), place * part.place, part.uv, {}, Blend::Erase);
        });
    }
    painter.EndTarget();
}

void WipeImage::WipeOff(Painter& painter, bool canWait) {
    if (std::exchange(_lostTargets, painter.LostTargets()) != painter.LostTargets()) DropTextures();
    constexpr float kOfPaper = 0.75f;  // it is plain, and only its soft edges show
    WipeOff(painter, canWait, _paper, *paper, brushSize - 2 * edge, kOfPaper);
    WipeOff(painter, canWait, _picture, *sprite, brushSize, 1);
}

void WipeImage::LateUpdate() {
    auto* painter = Painter::Find();
    if (painter && CanBePainted() && _isAwaited) WipeOff(*painter, true);
}

void WipeImage::Paint(Painter& painter, const Color& tint) {
    if (!CanBePainted()) return;
    _isAwaited = true;
    WipeOff(painter, false);
    const Placement& world = Object().World();
    const Box area = Rect()->LocalRect(), below{area.min + shadeOffset, area.max + shadeOffset}, whole{{}, {1, 1}};
    painter.Quad(_paper.texture.get(), world * below, whole, shade.WithAlpha(shade.a * tint.a), Blend::Premultiplied);
    painter.Quad(_paper.texture.get(), world * area, whole, tint, Blend::Premultiplied);
    painter.Quad(_picture.texture.get(), world * area, whole, tint, Blend::Premultiplied);
}

}  // namespace engine
