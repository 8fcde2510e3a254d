// Fingers, mouse and keys. The window feeds it, tests and the workbench too: there is one road for every touch.
#pragma once

#include <deque>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Service.h"
#include "engine/scene/Component.h"

namespace engine {

struct PointerEvent {
    int finger = 0;
    Vec2 pixel;  // from the top left corner of the screen
    Vec2 world;
    Vec2 pressWorld;          // where the finger came down
    Vec2 delta;               // world units since the last event of this finger
    Ref<SceneObject> target;  // the topmost touched object
};

enum class Key { Back, Enter, Backspace, Delete, Left, Right, Home, End, Other };

class Input : public Service<Input> {
public:
    // --- Fed from outside, in screen pixels from the top left ---
    void Press(Vec2 pixel, int finger = 0);
    void Move(Vec2 pixel, int finger = 0);
    void Release(Vec2 pixel, int finger = 0);
    void Cancel(int finger = 0);  // the system took the finger away: no click
    void Tap(Vec2 pixel) { Press(pixel), Release(pixel); }
    void Scroll(Vec2 pixel, Vec2 amount);  // the mouse wheel drags what lies under it, by world units
    void Type(std::string_view text);      // goes to the selected element
    void Press(Key key, char letter = 0);

    bool TapObject(const SceneObject& object);  // in its middle, as a player would; false when something covers it
    static Vec2 MiddleOf(const SceneObject& object);

    SceneObject* Selected() const { return _selected.Get(); }
    void Select(SceneObject* object);
    std::vector<std::function<bool(Key, char)>> onKey;  // the last added is asked first; true when it used the key
    std::function<void(std::string_view)> onText;       // set by the selected input field

    SceneObject* TouchedAt(Vec2 pixel);  // the topmost object that takes touches there, or null
    // Asked when a finger comes down on something, also on what cannot be seen yet: if it was meant for what was there before, it
    // presses and clicks nothing.
    std::function<bool(const SceneObject& touched)> isMeant;
    bool isLocked = false;  // swallows everything; fingers that are down end without a click

    static constexpr float kDragThreshold = 15;  // world units that a finger moves before it drags

private:
    struct Finger {
        bool isDown = false, isDragging = false;
        PointerEvent event;
        Ref<SceneObject> pressed, clicked, dragged;  // who takes what, decided when the finger comes down
        std::vector<Ref<SceneObject>> hovered;
    };
    Finger& FingerOf(int number);
    void Place(Finger& finger, Vec2 pixel);
    void Hover(Finger& finger, SceneObject* target);
    void StartDrag(Finger& finger);
    void Lift(Finger& finger, bool mayClick);
    void Select(SceneObject* object, const PointerEvent& event);

    std::deque<Finger> _fingers;  // handlers may bring another finger into play while one is being served
    Ref<SceneObject> _selected;
};

}  // namespace engine
