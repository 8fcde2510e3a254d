// One prize of the ring around the collection's spin.
#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Image;
}  // namespace engine

namespace Taplo {

class FragSpinCell : public engine::Component {
public:
    void InitData(int id, bool isHit);             // at once
    void Change(int id, bool isHit, float delay);  // another prize turns over, a check mark lands on one that was won
    void ShowRun(bool isOn);                       // the light stands on it
    void Bounce();                                 // and stays there

    void Created() override;

private:
    int _id = 0;
    engine::Ref<engine::Image> _iconImg;
    engine::Ref<engine::SceneObject> _runImg, _hitImg, _checkImg;
};

}  // namespace Taplo
