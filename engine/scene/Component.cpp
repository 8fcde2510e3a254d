#include "engine/scene/Component.h"

#include "engine/scene/Scene.h"

namespace engine {

void Component::SetEnabled(bool on) {
    if (_isDoomed || _isEnabled == on) return;
    _isEnabled = on;
    Settle();
}

void Component::Remove() {
    if (_isDoomed) return;
    _isDoomed = true;
    The<Scene>().Doom(*this);
}

void Component::Create() {
    if (_wasCreated || !_object->_isActive) return;
    _wasCreated = true;
    Scene::Call(*this, &Component::Created, "Created");
}

void Component::Settle() {
    const bool runs = _isEnabled && _object->_isActive;
    if (runs == _isRunning) return;
    _isRunning = runs;
    if (runs) {
        The<Scene>().Enlist(*this);
        Scene::Call(*this, &Component::Enabled, "Enabled");
    } else {
        The<Scene>().Strike(*this);
        Scene::Call(*this, &Component::Disabled, "Disabled");
    }
}

}  // namespace engine
