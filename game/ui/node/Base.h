// What an element is made of and how it looks: the second layer of a node.
#pragma once

#include <memory>
#include <string_view>

#include "engine/draw/Sprite.h"
#include "game/ui/node/Placeable.h"

namespace engine {
class CanvasGroup;
class Graphic;
class Image;
class Label;
class RigidBody;
class SpriteRenderer;
class UiButton;
struct Material;
}  // namespace engine

namespace Taplo {

// The standard components beside a node; each is empty where the element has none.
struct NodeComponents {
    engine::Ref<engine::RectLayout> rectLayout;
    engine::Ref<engine::SpriteRenderer> spriteRenderer;
    engine::Ref<engine::Image> image;
    engine::Ref<engine::CanvasGroup> groupAlpha;
    engine::Ref<engine::Label> text;
    engine::Ref<engine::RigidBody> rigidBody;
    engine::Ref<engine::UiButton> uiButton;
};

class Base : public Placeable {
public:
    // Looked up once, when the node is set up: a component that is added later is not seen until InitComponents runs again.
    const NodeComponents& GetComponents() const { return _components; }
    void InitComponents();

    // --- Colour and opacity ---
    engine::Color GetColor() const;              // of the image, else the sprite; black without either
    Node& SetColor(const engine::Color& color);  // of sprite, image and text
    Node& SetColor(float r, float g, float b, float a) { return SetColor(engine::Color{r, g, b, a}); }
    float GetAlpha() const;       // of the first there is of: sprite, image, group, text
    Node& SetAlpha(float alpha);  // of the first there is of: group, sprite, image, text

    // --- Pictures, by themselves or by full name from a loaded atlas ("Common/CommonAtlas/icon_diamond") ---
    Node& SetSprite(engine::SpritePtr sprite);  // an image takes the picture's size
    Node& SetSprite(std::string_view path);
    Node& SetSpriteKeepSize(engine::SpritePtr sprite);
    Node& LoadImageSprite(std::string_view path);  // the image alone, which keeps its size
    Node& SetMaterial(std::shared_ptr<const engine::Material> material);
    bool GetFlipX() const;  // of the sprite
    Node& SetFlipX(bool on);
    float GetFill() const;  // of the image; 0 without one
    Node& SetFill(float amount);

    // --- Size of the sprite, else of the rectangle ---
    engine::Vec2 GetSize() const;
    float GetWidth() const { return GetSize().x; }
    float GetHeight() const { return GetSize().y; }
    Node& SetWidth(float width);
    Node& SetHeight(float height);
    Node& SetSize(float width, float height);

protected:
    engine::Graphic* FadedGraphic() const;  // whose opacity SetAlpha sets where there is no group; may be null

    NodeComponents _components;
};

}  // namespace Taplo
