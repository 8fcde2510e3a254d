// A turning wheel over everything but adverts, while the game waits for a server. It keeps touches off at once, and shows when
// the wait is long enough to be seen.
#pragma once

#include <string_view>

#include "game/ui/node/Node.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class CanvasGroup;
}

namespace Taplo {

class TipLoading : public PageBase {
public:
    static constexpr std::string_view Path = "Common/TipLoading";

    void Show();
    void Hide();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnBackKey() override {}

private:
    void BindCom();

    Ref<engine::CanvasGroup> _veil;
    engine::Tween _appearing;
    Ref<Node> _tipNode;
};

}  // namespace Taplo
