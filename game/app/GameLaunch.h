// Brings the game up, step by step, and hands over to the board. Later it is the way to the things of the first scene:
// camera, ground, the mask that swallows touches.
#pragma once

#include <functional>
#include <string>

#include "game/framework/events/EventMessage.h"
#include "game/framework/singletons/MonoSingleton.h"
#include "game/ui/node/Node.h"
#include "game/ui/page/PageBase.h"

namespace engine {
class Camera;
}

namespace Taplo {

class Backdrop;
class UICurrency;

class GameLaunch : public Common::MonoSingleton<GameLaunch> {
public:
    Ref<engine::Camera> mainCamera;
    Ref<Backdrop> backdrop;  // the ground behind everything, in several themes
    Ref<Node> nodeFg;        // takes all touches while it shows
    Ref<UICurrency> Currency;
    Ref<PageBase> gameUI;  // the game page, once PlayGame has opened it

    // 0 while starting, 1 in the menu
    int GameState() const { return _gameState; }
    bool HasInitGame() const { return _hasInitGame; }
    const std::string& Failure() const { return _failure; }  // why the game cannot go on; empty when it can

    // Opens the game page and starts a board, as soon as the start is complete.
    Task<> PlayGame();
    void OnLoadingEnd() { Need(PlayGame()).Forget(); }
    void TryAgain();  // after a failure

    // For what the game cannot go on without: when it fails, the loading page comes back, says so and lets the player try
    // again.
    template <class T>
    static Task<> Need(Task<T> step) {
        std::string failure;
        try {
            co_await step;
        } catch (const engine::TaskCancelled&) {
            throw;
        } catch (const std::exception& error) {
            if (!IsHasInstance()) throw;
            failure = error.what();
        }
        if (!failure.empty()) co_await Instance().Fail(std::move(failure));
    }

    void ShowMask() { nodeFg->Create(); }
    void HideMask() { nodeFg->Destroy(); }
    void ShowMenu() { _gameState = 1; }
    void ChangeBG(const EventMessage& message);

    // Set by the board: opens its page, starts the first level and returns the page.
    static inline std::function<Task<Ref<PageBase>>()> startBoard;

    void Created() override;
    void Started() override;

private:
    Task<> Start();
    Task<> Fail(std::string why);
    void OnLoginSucc() { _hasInitGame = true; }

    int _gameState = 0;
    bool _hasInitGame = false;  // by the last step, or by an earlier login
    bool _isComplete = false;   // every step is done: there is a board to play on
    int _nextStep = 0;
    std::string _failure;
};

}  // namespace Taplo
