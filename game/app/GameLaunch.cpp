#include "game/app/GameLaunch.h"

#include "engine/scene/ComponentType.h"
#include "engine/ui/Canvas.h"
#include "game/framework/core/Dador.h"

namespace Taplo {

static const auto type = engine::Describe<GameLaunch>("GameLaunch");

void GameLaunch::Created() {
    MonoSingleton::Created();
    The<PageManager>().SetPageRoot(&Object());
}

void GameLaunch::Started() {
    engine::Screen& screen = The<engine::Screen>();
    float shape = screen.pixels.x / screen.pixels.y;
    screen.SetMatch(shape > 0.5f ? 0.425f : shape);
    Dador::OpenPageAndForget("Debug/UIWidgets");
}

}  // namespace Taplo
