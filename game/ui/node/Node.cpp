#include "game/ui/node/Node.h"

#include <utility>

#include "engine/scene/ComponentType.h"
#include "game/ui/node/Pool.h"

namespace Taplo {

static const auto type =
    engine::Describe<Node>("Node").Field("autocreate", &Node::autocreate).Field("uiColorIndex", &Node::uiColorIndex);

Node::~Node() {
    if (auto* owner = pool.Get()) owner->Forget(*this);
}

void Node::SetUp() {
    if (std::exchange(_isSetUp, true)) return;
    InitComponents();
    OnSetup();
}

Node& Node::Create(bool notify) {
    if (states.created && IsActiveSelf()) return *this;
    SetUp();
    states.created = true;
    pause.paused = false;  // what was paused has ended
    if (pool) pool->Use(poolIndex);
    Object().SetActive(true);
    if (notify) OnShow();
    return *this;
}

void Node::Destroy(bool release) {
    const bool wasShown = std::exchange(states.created, false);
    Object().SetActive(false);
    if (wasShown && pool) pool->Destroy(poolIndex);
    if (!wasShown || !release) return;
    StopTweens(true);
    OnDispose();
}

void Node::Started() {
    if (states.created || autocreate)
        Create();
    else
        Destroy(false);
}

void Node::Pause() {
    if (!std::exchange(pause.paused, true)) PauseTweens();
}

void Node::Resume() {
    if (std::exchange(pause.paused, false)) ResumeTweens();
}

}  // namespace Taplo
