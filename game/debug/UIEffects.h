// A page that shows every animation and particle effect of the game, for those who make them.
#pragma once

#include <string>
#include <vector>

#include "game/ui/page/PageBase.h"

namespace engine {
class Label;
class Particles;
class SkeletonView;
}  // namespace engine

namespace Taplo {

class Button;

class UIEffects : public PageBase {
public:
    void Update() override;  // lets effects fly that leave a trail

protected:
    void OnCreate() override;
    void OnOpen(const PageArgs& args) override;

private:
    struct Subject {
        std::string file, animation;  // without an animation it is a particle effect
        std::string Name() const { return animation.empty() ? file : file + " " + animation; }
    };
    void ListSubjects();
    Task<> Show(int number);
    void OnBackBtn() { Show(_shown - 1).Forget(); }
    void OnAgainBtn() { Show(_shown).Forget(); }
    void OnNextBtn() { Show(_shown + 1).Forget(); }
    void OnDimBtn();

    std::vector<Subject> _subjects;
    int _shown = 0;
    bool _flies = false;
    float _flight = 0;  // seconds
    Ref<engine::SkeletonView> _stageSpine;
    Ref<engine::Particles> _stagePs;
    Ref<engine::Label> _nameTxt;
    Ref<engine::SceneObject> _dimImg;
    Ref<Button> _backBtn, _againBtn, _nextBtn, _dimBtn, _closeBtn;
};

}  // namespace Taplo
