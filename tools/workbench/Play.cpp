// Plays boards from a fresh installation, as a simple player would: every touch takes the road of a real one.
#include <algorithm>
#include <ctime>
#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "engine/core/Random.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SceneDrawer.h"
#include "engine/platform/Window.h"
#include "engine/ui/Input.h"
#include "game/framework/core/Dador.h"
#include "game/tilematch/BoardManager.h"
#include "game/tilematch/TileMatchGameModel.h"
#include "game/tilematch/UITileGame.h"
#include "game/tilematch/rules/SimplePlayer.h"
#include "tools/workbench/Commands.h"
#include "tools/workbench/Player.h"
#include "tools/workbench/Stage.h"

namespace workbench {

namespace {

using engine::The;
using Taplo::BoardManager;
using Taplo::BoardState;

constexpr float kFrame = 1.0f / 60;

double CpuMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

class Game {
public:
    Game(const StageSettings& settings, std::string pictures) : _stage(settings), _pictures(std::move(pictures)) {}

    // One frame. Its cost without showing the picture is noted; most frames are not drawn and count what the last one did.
    void Frame() {
        The<engine::Loop>().WaitForLoads();
        const double before = CpuMilliseconds();
        The<engine::Loop>().Step(kFrame);
        const double step = CpuMilliseconds() - before;

        const bool isPlaying = BoardManager::instance && BoardManager::instance->IsPlaying();
        const bool isFilmed = isPlaying && !_pictures.empty() && _frame % kFilmEvery == 0;
        if (isFilmed || _frame % kDrawEvery == 0) Draw();
        if (isFilmed) The<engine::Window>().SavePicture(fmt::format("{}/{:05}.png", _pictures, _frame));
        if (isPlaying) _costs.push_back(step + _drawing);
        ++_frame;
    }

    double Cost(double part) {  // of the frames, from the cheapest on
        if (_costs.empty()) return 0;
        std::ranges::sort(_costs);
        return _costs[std::size_t(part * double(_costs.size() - 1))];
    }

private:
    static constexpr int kDrawEvery = 7, kFilmEvery = 4;

    void Draw() {
        auto& painter = The<engine::Painter>();
        const double before = CpuMilliseconds();
        const engine::Camera* camera = engine::Camera::Main();
        painter.BeginFrame(camera ? camera->background : engine::Color());
        The<engine::SceneDrawer>().Draw(painter);
        painter.Flush();
        _drawing = CpuMilliseconds() - before;
        painter.EndFrame();
    }

    Stage _stage;
    std::string _pictures;
    int _frame = 0;
    double _drawing = 0;
    std::vector<double> _costs;
};

class Player {
public:
    explicit Player(int boards) : _boards(boards), _choice(Taplo::SimplePlayer::Style::Careful, The<engine::Random>()) {}

    bool IsDone() const { return won + lost == _boards; }

    // Touches what leads on, if there is something.
    void Act() {
        const Taplo::PageBase* page = CoveringPage();
        if (page && page != _page) ++pages[page->Object().Name()];
        _page = page;
        if (page) return Collect(*page) ? void() : LeadOn(*page);
        const Taplo::TileBoard* board = ReadyBoard();
        if (!board || Collect(*Taplo::Dador::GetPage(Taplo::UITileGame::Path))) return;
        PickTile(_choice.Choose(*board));
        won += board->State() == BoardState::Won;
        lost += board->State() == BoardState::Lost;
        _waited = 0;
    }
    void Wait(float seconds) {
        constexpr float kPatience = 90;  // he may have much to collect
        if ((_waited += seconds) < kPatience) return;
        const Taplo::PageBase* page = CoveringPage();
        throw std::runtime_error("the game does not go on" + (page ? " from " + page->Object().Name() : ""));
    }

    int won = 0, lost = 0;
    std::map<std::string, int> pages;  // that he met, and how often

private:
    int _boards;
    Taplo::SimplePlayer _choice;
    float _waited = 0;
    const Taplo::PageBase* _page = nullptr;  // only for comparing
};

}  // namespace

int Play(Options options) {
    const int boards = options.Number("--levels", 30), from = options.Number("--from", 1);
    const float pause = options.Seconds("--pause", 0.25f);               // between two touches
    StageSettings settings{.width = 540, .height = 960, .isNew = true};  // the smaller the faster
    settings.Read(options);
    const std::string pictures = options.Text("--frames");
    options.End();
    if (!pictures.empty()) std::filesystem::create_directories(pictures);

    const ErrorCount errors;
    Game game(settings, pictures);
    Player player(boards);
    auto& model = Taplo::TileMatchGameModel::GetInstance();
    while (!model.IsInit()) game.Frame();
    model.data->CurLv = from;

    for (float untilTouch = 0; !player.IsDone(); untilTouch -= kFrame) {
        game.Frame();
        player.Wait(kFrame);
        if (untilTouch > 0) continue;
        player.Act();
        untilTouch = pause;
    }
    constexpr int kLastLook = 120;  // frames
    for (int i = 0; i < kLastLook; ++i) game.Frame();

    fmt::print(
        R"({{"boards":{},"won":{},"lost":{},"reached":{},"frame_ms_median":{:.2f},"frame_ms_p99":{:.2f},"crashes":{},"pages":{}}})"
        "\n",
        boards, player.won, player.lost, model.data->CurLv, game.Cost(0.5), game.Cost(0.99), int(errors),
        nlohmann::json(player.pages).dump());
    return errors == 0 ? 0 : 1;
}

}  // namespace workbench
