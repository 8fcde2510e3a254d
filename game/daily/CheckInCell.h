// One day of the check-in: its gift, and whether it can be taken, is taken, or is still to come.
#pragma once

#include <array>

#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/daily/CheckInMgr.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class CheckInCell : public engine::Component {
public:
    void InitData(int dayIndex);
    void OnUpdateData();  // as it stands now

    void Created() override;

private:
    void OnCellClick() const;
    void CheckInAnim();  // the check mark is stamped on, once the player is back from the day's gift
    void Breathe(bool isToday);

    int _dayIndex = 0;
    int _state = -1;  // that it shows; none yet
    engine::Ref<engine::Image> _bgImage;
    std::array<engine::Ref<engine::SceneObject>, CheckInMgr::kMostRewards> _prizes;
    std::array<engine::Ref<engine::Image>, CheckInMgr::kMostRewards> _iconImages;
    std::array<engine::Ref<engine::Label>, CheckInMgr::kMostRewards> _awardNumTexts;
    engine::Ref<engine::SceneObject> _checkIn, _mark;
    engine::Sequence _breath;
};

}  // namespace Taplo
