// All objects that exist, and the calls that they get each frame.
#pragma once

#include <vector>

#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Template;

class Scene : public Service<Scene> {
public:
    Scene();
    ~Scene();

    // Everything that no parent was given for lies here. Objects that survive scene loads lie beside it.
    SceneObject& Root() { return *_root; }
    SceneObject& Survivors() { return *_survivors; }

    // Clears what does not survive (unless additive), builds the template and tells the listeners.
    void Load(const Template& scene, bool additive = false);
    void Unload();
    void DestroySurvivors();  // at once, the newest first
    Signal<> onLoaded, onUnloaded;

    template <class T>
    std::vector<T*> FindAll(bool includeInactive = false) const {  // parents first, in tree order
        std::vector<T*> all;
        for (auto* top : {_root, _survivors}) top->CollectBelow(all, includeInactive);
        return all;
    }
    template <class T>
    T* FindFirst() const {
        auto all = FindAll<T>();
        return all.empty() ? nullptr : all.front();
    }

    // --- Called by the loop, in this order ---
    void StartNew();  // "Started" of everything that became active since
    void FixedUpdate();
    void Update();
    void LateUpdate();
    void DestroyDoomed();  // end of the frame

private:
    friend class SceneObject;
    friend class Component;

    void Enlist(Component& component);  // it became active
    void Strike(Component& component);
    void Doom(SceneObject& object) { _doomedObjects.push_back(object); }
    void Doom(Component& component) { _doomedComponents.push_back(component); }
    void Visit(int which, void (Component::*step)());
    void End(SceneObject& object);
    void End(Component& component);
    void Bury(Component& component);
    // One component's mistake does not stop the others. False when it failed.
    static bool Call(Component& component, void (Component::*step)(), const char* name, bool isLogged = true);

    SceneObject* _root;
    SceneObject* _survivors;
    std::vector<Ref<Component>> _toStart, _starting;
    std::vector<Component*> _ticking[3];  // who left during a walk leaves an empty place until the walk is over
    bool _hasGaps[3] = {};
    int _walks = 0;
    std::vector<Ref<SceneObject>> _doomedObjects;
    std::vector<Ref<Component>> _doomedComponents;
    std::vector<Ref<Component>> _changing;  // shared by all who switch objects on and off, one above the other
};

}  // namespace engine
