// The meadow behind everything, in several themes. A new one fades in over the old one.
#pragma once

#include "engine/core/Task.h"
#include "engine/scene/SceneObject.h"

namespace Taplo {

class Backdrop : public engine::Component {
public:
    void Created() override;

    static constexpr int kThemes = 5;  // the templates Kit/Meadow1 to Kit/Meadow5

    void Show(int theme) { Change(theme).Forget(); }
    void CopyTo(engine::SceneObject& meadow) const;  // gives a page's own meadow the theme that shows now
    int Theme() const { return _theme; }             // -1 at first: plain colours of the sky and the hills

private:
    engine::Task<> Change(int theme);
    int _theme = -1;
};

}  // namespace Taplo
