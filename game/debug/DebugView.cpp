#include "game/debug/DebugView.h"

#include "engine/assets/Assets.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiButton.h"
#include "game/debug/DeviceInfo.h"
#include "game/debug/Fade.h"
#include "game/debug/LogViewer.h"
#include "game/debug/UIDebug.h"
#include "game/ui/Dador.h"

namespace DeBugUlm {

static const auto type = engine::Describe<DebugView>("DebugView")
                             .Field("_name", &DebugView::_name)
                             .Field("_BtnDebug", &DebugView::_BtnDebug)
                             .Field("_Content", &DebugView::_Content)
                             .Field("_BtnTemplate", &DebugView::_BtnTemplate)
                             .Field("_Mask", &DebugView::_Mask);

void DebugView::Init() {
    _BtnDebug->onClick.push_back([this] { OnBtnDebug(); });
    Debug::AddDebugButtons({
        {.Label = "Log switch", .Kind = DebugButtonKind::Button, .Action = [this](auto&) { OnLogSwitch(); }},
        {.Label = "Debug page",
         .Kind = DebugButtonKind::Button,
         .Action =
             [this](auto&) {
                 Taplo::Dador::OpenPageAndForget(Taplo::UIDebug::Path);
                 Show(*_Content, false);
             }},
        {.Label = Taplo::DeviceIdentifier()},
    });
    _Content->SetActive(false);
}

void DebugView::OnBtnDebug() {
    InitialAllDebugButton();
    Show(*_Content, !_Content->IsActiveSelf());
}

// --- The list ---

static void ShowEntry(engine::Label& label, const DebugButtonEntry& entry) {
    std::string text = entry.Label;
    if (entry.Kind == DebugButtonKind::Switch) text += entry.Value ? (*entry.Value ? ":True" : ":False") : ":";
    label.SetText(text);
}

// The button has its own copy of the entry, which taps change.
static void FillButton(engine::SceneObject& button, const DebugButtonEntry& entry) {
    auto& label = *button.Children()[0]->Get<engine::Label>();
    ShowEntry(label, entry);
    if (entry.Kind == DebugButtonKind::Text) {
        button.Get<engine::Image>()->color.a = 0;
        button.Get<engine::UiButton>()->SetEnabled(false);
        return;
    }
    button.Get<engine::UiButton>()->onClick.push_back([&label, own = std::make_shared<DebugButtonEntry>(entry)] {
        if (!own->Action) return;
        if (own->Kind == DebugButtonKind::Switch) own->Value = !own->Value.value_or(false);
        own->Action(*own);
        ShowEntry(label, *own);
    });
}

void DebugView::InitialAllDebugButton() {
    if (std::exchange(_buttonsBuilt, true)) return;
    for (bool isFirst = true; const DebugButtonEntry& entry : Debug::DebugButtons)
        FillButton(std::exchange(isFirst, false) ? *_BtnTemplate : _BtnTemplate->Copy(), entry);
}

// --- The log ---

void DebugView::OnLogSwitch() {
    if (!_logViewer) {
        engine::SceneObject& viewer = engine::The<engine::Assets>().LoadNow<engine::Template>("Debug/LogViewer")->Build();
        viewer.SurviveSceneLoads();
        viewer.SetActive(false);
        _logViewer = viewer.Get<LogViewer>();
    }
    Show(*_Mask);
    _logViewer->Open([this] { Show(*_Mask, false); });
}

// --- Dragging ---

void DebugView::DragBegin(const engine::PointerEvent& event) {
    _dragOffset = _BtnDebug->Object().WorldPosition().XY() - event.pressWorld;
}

void DebugView::Drag(const engine::PointerEvent& event) { SetUILocaPos(_BtnDebug->Object(), Object(), event.world, _dragOffset); }

void DebugView::SetUILocaPos(engine::SceneObject& target, const engine::SceneObject& parent, engine::Vec2 world,
                             engine::Vec2 offset) {
    target.SetLocalPosition({parent.ToLocal(world) + offset, 0});
}

}  // namespace DeBugUlm
