#include "engine/scene/Scene.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/TypeName.h"
#include "engine/scene/RectLayout.h"
#include "engine/scene/Template.h"

namespace engine {

namespace {

enum Tick { kUpdate, kLateUpdate, kFixedUpdate };

}  // namespace

Scene::Scene() : _root(new SceneObject("Scene")), _survivors(new SceneObject("Survivors")) {
    for (auto* top : {_root, _survivors}) top->_isActive = true;
}

Scene::~Scene() {
    DestroyDoomed();
    End(*_root);
    End(*_survivors);
}

void Scene::Load(const Template& scene, bool additive) {
    if (!additive) Unload();
    scene.Build();
    onLoaded.Raise();
}

void Scene::Unload() {
    const std::vector<Ref<SceneObject>> all(_root->_children.begin(), _root->_children.end());
    for (auto& object : all) {
        if (!object || object->Parent() != _root) continue;
        object->SetActive(false);
        object->Destroy();
    }
    onUnloaded.Raise();
}

void Scene::DestroySurvivors() {
    while (!_survivors->_children.empty()) End(*_survivors->_children.back());
}

bool Scene::Call(Component& component, void (Component::*step)(), const char* name, bool isLogged) {
    std::string problem;
    try {
        (component.*step)();
        return true;
    } catch (const std::exception& error) {
        problem = error.what();
    } catch (...) {
        problem = "an unknown error";
    }
    if (isLogged) LogError("{}: {} failed in {}: {}", component.Object().Path(), ShortTypeName(typeid(component)), name, problem);
    return false;
}

// --- Who is called each frame ---

void Scene::Enlist(Component& component) {
    if (!component._wasStarted) {
        _toStart.emplace_back(component);
        return;
    }
    for (int which : {kUpdate, kLateUpdate, kFixedUpdate}) {
        if (!(component._ticks & (1 << which))) continue;
        component._places[which] = int(_ticking[which].size());
        _ticking[which].push_back(&component);
    }
}

void Scene::Strike(Component& component) {
    if (!component._wasStarted) return;
    for (int which : {kUpdate, kLateUpdate, kFixedUpdate}) {
        if (!(component._ticks & (1 << which))) continue;
        _ticking[which][std::size_t(component._places[which])] = nullptr;
        _hasGaps[which] = true;
    }
}

// What a start brings into being starts with it. A chain without an end goes on in the next frame.
void Scene::StartNew() {
    constexpr int kLongestChain = 10;
    if (!_starting.empty()) return;
    for (int link = 0; link < kLongestChain && !_toStart.empty(); ++link) {
        _starting.swap(_toStart);
        for (std::size_t i = 0; i < _starting.size(); ++i) {
            auto* component = _starting[i].Get();
            if (!component || !component->_isRunning || component->_wasStarted) continue;
            component->_wasStarted = true;
            Enlist(*component);
            Call(*component, &Component::Started, "Started");
        }
        _starting.clear();
    }
}

void Scene::FixedUpdate() { Visit(kFixedUpdate, &Component::FixedUpdate); }
void Scene::Update() { Visit(kUpdate, &Component::Update); }
void Scene::LateUpdate() { Visit(kLateUpdate, &Component::LateUpdate); }

void Scene::Visit(int which, void (Component::*step)()) {
    auto& list = _ticking[which];
    if (_hasGaps[which] && _walks == 0) {
        std::size_t kept = 0;
        for (auto* component : list) {
            if (!component) continue;
            component->_places[which] = int(kept);
            list[kept++] = component;
        }
        list.resize(kept);
        _hasGaps[which] = false;
    }

    ++_walks;
    const std::size_t count = list.size();
    for (std::size_t i = 0; i < count; ++i) {
        Component* component = list[i];
        if (!component) continue;
        if (!Call(*component, step, "an update", !component->_hasFailed)) component->_hasFailed = true;
    }
    --_walks;
}

// --- The end ---

void Scene::DestroyDoomed() {
    // Whatever is doomed by those who go, goes with them.
    while (!_doomedObjects.empty() || !_doomedComponents.empty()) {
        for (std::size_t i = 0; i < _doomedComponents.size(); ++i)
            if (auto* component = _doomedComponents[i].Get()) End(*component);
        _doomedComponents.clear();
        for (std::size_t i = 0; i < _doomedObjects.size(); ++i)
            if (auto* object = _doomedObjects[i].Get()) End(*object);
        _doomedObjects.clear();
    }
}

void Scene::End(SceneObject& object) {
    object._isEnding = true;
    object.UpdateActive();

    const std::size_t first = _changing.size();
    object.ListComponents(_changing);
    const std::size_t last = _changing.size();
    for (std::size_t i = first; i < last; ++i) {
        auto* component = _changing[i].Get();
        if (component && component->Object().IsBelow(object)) Bury(*component);  // who moved elsewhere lives on
    }
    _changing.resize(first);

    if (object._parent) object.Leave();
    delete &object;
}

void Scene::End(Component& component) {
    component._isEnabled = false;
    component.Settle();
    Bury(component);

    SceneObject& object = component.Object();
    if (object._rect == &component) {
        object._position = object.LocalPosition();
        object._rect = nullptr;
        object.MarkMoved();
    }
    auto& row = object._components;
    const auto place = std::ranges::find(row, &component, &std::unique_ptr<Component>::get);
    const auto last = std::move(*place);  // goes when nobody can find it any more
    row.erase(place);
}

// The flags change first: a component that moves to safety from inside the call starts its life anew.
void Scene::Bury(Component& component) {
    component._wasStarted = false;
    if (std::exchange(component._wasCreated, false)) Call(component, &Component::Destroyed, "Destroyed");
    if (!component._isRunning) component.EndTasks();
}

}  // namespace engine
