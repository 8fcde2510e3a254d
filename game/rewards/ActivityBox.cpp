#include "game/rewards/ActivityBox.h"

#include <utility>

#include "engine/anim/SkeletonView.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Label.h"
#include "game/data/GameUtil.h"
#include "game/data/LocalizationText.h"
#include "game/data/RegionLocaleMgr.h"
#include "game/data/TimeUtil.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/rewards/BoxAwardMgr.h"
#include "game/ui/page/TipMgr.h"
#include "game/ui/widgets/ButtonUtil.h"

namespace Taplo {

static const auto type = engine::Describe<ActivityBox>("ActivityBox")
                             .Is<Button>()
                             .Field("_txtCd", &ActivityBox::_txtCd)
                             .Field("_spine", &ActivityBox::_spine)
                             .Field("_ready", &ActivityBox::_ready);

void ActivityBox::OnSetup() { ButtonUtil::SetBtnFunc(*this, Bind<&ActivityBox::OnBtnBox>(this)); }

void ActivityBox::Enabled() { RefreshBox(); }

void ActivityBox::Update() {
    const std::int64_t now = TimeUtil::NowUnixSeconds();
    if (std::exchange(_lastLook, now) != now && !_isMoving) RefreshBox();
}

void ActivityBox::RefreshBox() {
    auto& boxes = BoxAwardMgr::GetInstance();
    const BoxState state = boxes.State();
    if (state == BoxState::Counting) _txtCd->SetText(GameUtil::FormatClock(boxes.SecondsLeft()));
    if (std::exchange(_boxState, state) == state) return;
    if (state == BoxState::UsedUp) LocalizationText::Show(*_txtCd, "Tomorrow");
    _ready->SetActive(state == BoxState::Ready);
    _spine->SetAnimation(0, state == BoxState::Ready ? "jihuo" : "daiji", true);
}

void ActivityBox::OnBtnBox() {
    if (_opening.IsPending()) return;
    auto& boxes = BoxAwardMgr::GetInstance();
    if (boxes.Draw()) {
        _opening = OpenBox();
    } else {
        const bool isUsedUp = boxes.State() == BoxState::UsedUp;
        TipMgr::GetInstance().ShowTip(RegionLocaleMgr::GetText(isUsedUp ? "You opened all Suitcases. Pls come tomorrow."
                                                                        : "Please wait. It's still in countdown."));
    }
}

engine::Task<> ActivityBox::OpenBox() {
    constexpr float kOpen = 0.5f, kRest = 0.5f;
    _isMoving = true;
    _spine->SetAnimation(0, "kai", false);
    SoundHelper::Instance.PlaySound(SoundHelper::HomeBox);
    co_await engine::Delay(kOpen);
    const auto showing = BoxAwardMgr::GetInstance().Show("activityBox");
    co_await engine::Delay(kRest);
    _isMoving = false;
    _boxState.reset();
    co_await showing.Ended();
    RefreshBox();
}

}  // namespace Taplo
