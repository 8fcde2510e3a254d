// Every element that the game animates, shows, hides or reuses is a node. Its operations are members, in four layers that
// read like chapters: Placeable (where it lies), Base (how it looks), Tweener (how it moves) and Node (when it is there).
// So pages write
//
//     _panel = AddNode<Node>(*Object().Find("root_node"));
//     _panel->SetPivot({0.5f, 0}).SetScale(0);
//     _panel->ScaleTo(0.3, 1).SetEase(Ease::OutBack);
#pragma once

#include <concepts>

#include "game/ui/node/Tweener.h"

namespace Taplo {

class Pool;

struct NodePause {
    bool paused = false;
};

struct NodeStates {
    bool created = false;  // shown, in use
    bool inPool = false;   // belongs to a pool and returns to it when it is destroyed
};

class Node : public Tweener {
public:
    bool autocreate = false;  // shows itself when the element starts; else it hides unless code has shown it
    int poolIndex = 0;        // its place in the pool, kept up to date by the pool
    engine::Ref<Pool> pool;
    NodePause pause;
    NodeStates states;
    int uiColorIndex = 0;

    ~Node() override;

    Node& Create(bool notify = true);   // shows it; nothing when it is shown already
    void Destroy(bool release = true);  // hides it, or gives it back to its pool; the element itself stays

    void Pause();  // its sequences, until Resume, however often it is called
    void Resume();

    int SetPoolIndex(int index) { return poolIndex = index; }
    int GetPoolIndex() const { return poolIndex; }

    // --- For subclasses ---
    virtual void OnSetup() {}    // once: fetch children, subscribe
    virtual void OnShow() {}     // each time that Create shows it
    virtual void OnDispose() {}  // when it is released, and again when the element goes: unsubscribe

    // Fills the component cache and calls OnSetup, unless that has happened.
    void SetUp();

    // Subclasses that override these call them.
    void Created() override { SetUp(); }
    void Started() override;
    void Disabled() override { StopTweens(false); }
    void Destroyed() override { OnDispose(); }

private:
    bool _isSetUp = false;
};

// The element's node of that type, made if it has none, and shown unless the template hides the element. Then it waits
// until somebody shows it, by whatever way.
// Binding by path is AddNode<Button>(*Object().Find("root_node/close_btn")).
template <std::derived_from<Node> T>
T& AddNode(engine::SceneObject& object) {
    T& node = object.GetOrAdd<T>();
    node.SetUp();
    if (object.IsActiveSelf())
        node.Create();
    else
        node.autocreate = true;
    return node;
}

}  // namespace Taplo
