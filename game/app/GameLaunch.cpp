#include "game/app/GameLaunch.h"

#include "engine/draw/Camera.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Canvas.h"
#include "game/app/Backdrop.h"
#include "game/app/SoundHelper.h"
#include "game/app/StartUp.h"
#include "game/framework/core/Dador.h"

namespace Taplo {

static const auto type = engine::Describe<GameLaunch>("GameLaunch")
                             .Field("mainCamera", &GameLaunch::mainCamera)
                             .Field("backdrop", &GameLaunch::backdrop)
                             .Field("nodeFg", &GameLaunch::nodeFg);

void GameLaunch::Created() {
    MonoSingleton::Created();
    The<PageManager>().SetPageRoot(&Object());
    SoundHelper::Instance.Init();
    SoundHelper::Instance.PlayBackgroundMusic(std::string(SoundHelper::BackgroundMusic));
}

void GameLaunch::Started() {
    Dador::Subscribe(EventKeys::OnLoginSucc, Bind<&GameLaunch::OnLoginSucc>(this));
    Dador::Subscribe(EventKeys::EventChangeBG, Bind<&GameLaunch::ChangeBG>(this));
    HideMask();
    backdrop->Show(0);

    engine::Screen& screen = The<engine::Screen>();
    float shape = screen.pixels.x / screen.pixels.y;
    screen.SetMatch(shape > 0.5f ? 0.425f : shape);
    Start().Forget();
}

// Goes on where it stopped when it is tried again.
Task<> GameLaunch::Start() {
    _gameState = 0;
    _failure.clear();
    try {
        for (; _nextStep < int(StartStep::Count); ++_nextStep) co_await StartUp::RunAll(StartStep(_nextStep));
        _hasBoard = true;
        _hasInitGame = true;
    } catch (const engine::TaskCancelled&) {
        throw;
    } catch (const std::exception& error) {
        engine::LogError("the game could not start: {}", error.what());
        _failure = error.what();
    }
    // Somebody has to tell the player.
    if (!_failure.empty() && _nextStep < int(StartStep::LoadingPage)) co_await StartUp::RunAll(StartStep::LoadingPage);
}

void GameLaunch::TryAgain() {
    if (!_failure.empty()) Start().Forget();
}

Task<> GameLaunch::PlayGame() {
    co_await engine::Until([this] { return _hasBoard; });
    if (startBoard) gameUI = co_await startBoard();
}

void GameLaunch::ChangeBG(const EventMessage& message) {
    const int count = Backdrop::kThemes;
    if (message.Count() > 0) {
        int index = message.Get<int>(0);
        if (index < 0 || index >= count) {
            engine::LogError("change bg foccured error !,msg: there is no background {}", index);
            return;
        }
        _bgIndex = index;
    } else if (++_bgIndex >= count) {
        _bgIndex = 0;
    }
    backdrop->Show(_bgIndex);
}

}  // namespace Taplo
