#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/Painter.h"
#include "engine/scene/ComponentType.h"

namespace engine {

namespace {
const auto type = Describe<SpriteRenderer>("SpriteRenderer")
                      .Is<Graphic>()
                      .Field("sprite", &SpriteRenderer::SetSprite)
                      .Field("order", &SpriteRenderer::sortingOrder)
                      .Field("size", &SpriteRenderer::size)
                      .Field("flipX", &SpriteRenderer::isFlippedX)
                      .Field("flipY", &SpriteRenderer::isFlippedY);
}  // namespace

Vec2 SpriteRenderer::DrawnSize() const {
    if (size != Vec2{}) return size;
    return sprite ? sprite->size : Vec2{};
}

void SpriteRenderer::Paint(Painter& painter, const Color& tint) {
    if (!sprite) return;
    const Sprite& shown = material && material->isGray && sprite->gray ? *sprite->gray : *sprite;
    Vec2 drawn = DrawnSize();
    Vec2 scale{drawn.x / shown.size.x, drawn.y / shown.size.y};
    Box visible = Box::Around({}, drawn);
    visible.min += Vec2{shown.trim.x, shown.trim.y} * scale;
    visible.max -= Vec2{shown.trim.z, shown.trim.w} * scale;
    if (isFlippedX) visible = {{-visible.min.x, visible.min.y}, {-visible.max.x, visible.max.y}};
    if (isFlippedY) visible = {{visible.min.x, -visible.min.y}, {visible.max.x, -visible.max.y}};
    painter.Quad(shown.texture.get(), Object().World() * visible, shown.uv, tint);
}

bool SpriteRenderer::IsHit(Vec2 world) const { return Box::Around({}, DrawnSize()).Contains(Object().ToLocal(world)); }

Box SpriteRenderer::WorldBounds() const {
    Box drawn = Box::Around({}, DrawnSize());
    return Box::Holding(Object().World() * (sprite ? sprite->Reach(drawn) : drawn));
}

}  // namespace engine
