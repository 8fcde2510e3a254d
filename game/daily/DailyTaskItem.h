// One task in the list: what to do, how far it is, the activity points that it gives, and the way to its reward.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/SceneObject.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Taplo {

class Button;
struct DailyTaskCfgEntryActive;

class DailyTaskItem : public engine::Component {
public:
    std::function<void()> onClaim;

    void ShowView(const DailyTaskCfgEntryActive& task);  // as it stands now
    const std::string& Id() const { return _id; }
    engine::SceneObject& Star() const { return *_star; }
    void ShowClaimed();  // the button sinks away, and a check mark pops

    void Created() override;

private:
    void OnClaimClick() const { onClaim(); }

    engine::Ref<engine::SceneObject> _star;
    engine::Ref<engine::Label> des, textProgress, textActiveTips, amountTxt;
    engine::Ref<engine::Image> imageProgress;
    engine::Ref<engine::SceneObject> mode1, mode2, mode3;  // under way, done, taken
    engine::Ref<Button> buttonClaim;
    std::string _id;
};

}  // namespace Taplo
