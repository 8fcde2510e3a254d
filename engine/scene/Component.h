// What gives a scene object its looks and its behaviour.
#pragma once

#include "engine/core/Ref.h"

namespace engine {

class SceneObject;
class RectLayout;
struct PointerEvent;

// Which pointer events a component takes. An event goes to the topmost thing under the finger and from there
// up through its parents to the first object with a component that takes it.
enum Takes : unsigned { TakesNothing = 0, TakesPress = 1, TakesClick = 2, TakesHover = 4, TakesDrag = 8, TakesSelect = 16 };

// Made with SceneObject::Add. The scene calls the life-cycle steps below; an override of Update, LateUpdate or
// FixedUpdate must be public, and only types that have one are visited each frame.
class Component : public Tracked {
public:
    SceneObject& Object() const { return *_object; }
    RectLayout* Rect() const;  // null on an object with a plain placement

    template <class T>
    T* Get() const;  // the component of that type on the same object, or null

    bool IsEnabled() const { return _isEnabled; }  // its own switch
    void SetEnabled(bool on);
    bool IsActive() const { return _isRunning; }  // switched on, on an active object
    void Remove();  // takes effect at the end of the frame; the object and its other components stay

    // --- Life cycle, in this order ---
    virtual void Created() {}  // once, as soon as the object is active for the first time
    virtual void Enabled() {}  // each time it becomes active
    virtual void Started() {}  // once, before its first update
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Disabled() {}   // each time it stops being active, also right before destruction
    virtual void Destroyed() {}  // once, if it was ever created

    // --- Fingers and mice ---
    virtual unsigned Taking() const { return TakesNothing; }
    virtual void PointerDown(const PointerEvent&) {}
    virtual void PointerUp(const PointerEvent&) {}     // of a press that began here, wherever it ends
    virtual void PointerClick(const PointerEvent&) {}  // pressed and released here, without becoming a drag
    virtual void PointerEnter(const PointerEvent&) {}
    virtual void PointerExit(const PointerEvent&) {}
    virtual void DragBegin(const PointerEvent&) {}
    virtual void Drag(const PointerEvent&) {}
    virtual void DragEnd(const PointerEvent&) {}
    virtual void Selected(const PointerEvent&) {}
    virtual void Deselected() {}
    // Asked of every component from the touched object upwards; one "no" lets the touch pass to what lies below.
    virtual bool IsTouchable(const PointerEvent&) const { return true; }

private:
    friend class SceneObject;
    friend class Scene;

    void Create();
    void Settle();  // brings "Enabled" and "Disabled" in line with what is switched on

    SceneObject* _object = nullptr;
    unsigned char _ticks = 0;  // which of the three updates the type overrides
    bool _isEnabled = true;
    bool _isRunning = false;
    bool _wasCreated = false;
    bool _wasStarted = false;
    bool _isDoomed = false;
    bool _hasFailed = false;  // in one of the three updates: the log shows it once
    int _places[3] = {};      // in the scene's lists of those who tick
};

}  // namespace engine
