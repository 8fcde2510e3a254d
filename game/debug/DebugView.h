// The testers' floating button. It can be dragged anywhere; a tap opens and closes the list of DeBugUlm::Debug.
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/debug/DeBugUlm.h"

namespace engine {
class Label;
class UiButton;
}  // namespace engine

namespace DeBugUlm {

class LogViewer;

class DebugView : public engine::Component {
public:
    void Init();

    unsigned Taking() const override { return engine::TakesDrag; }
    void DragBegin(const engine::PointerEvent& event) override;
    void Drag(const engine::PointerEvent& event) override;
    static void SetUILocaPos(engine::SceneObject& target, const engine::SceneObject& parent, engine::Vec2 world,
                             engine::Vec2 offset);

    // --- Set by its file ---
    engine::Ref<engine::Label> _name;
    engine::Ref<engine::UiButton> _BtnDebug;
    engine::Ref<engine::SceneObject> _Content, _BtnTemplate;  // the first button, of which the others are copies
    engine::Ref<engine::SceneObject> _Mask;                   // behind the log viewer

private:
    void OnBtnDebug();
    void InitialAllDebugButton();
    void OnLogSwitch();

    engine::Ref<LogViewer> _logViewer;
    bool _buttonsBuilt = false;
    engine::Vec2 _dragOffset;
};

}  // namespace DeBugUlm
