#include <algorithm>
#include <atomic>
#include <thread>

#include <fmt/format.h>

#include "engine/draw/Painter.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Text.h"
#include "game/framework/core/Dador.h"
#include "game/tilematch/rules/Deal.h"
#include "game/tilematch/rules/LevelRules.h"
#include "game/tilematch/rules/MapConfigLoader.h"
#include "game/tilematch/rules/SimplePlayer.h"
#include "tools/workbench/Commands.h"

namespace workbench {

namespace {

using engine::Box;
using engine::The;
using engine::Vec2;
using Taplo::MapConfig;

struct Level {
    int number = 0;
    engine::AssetPtr<MapConfig> map;
};

// --- How it looks ---

constexpr float kCell = 300;  // pixels for each map, a little more than seven tiles
constexpr int kColumns = 8;

// As a player finds it: covered tiles are dark.
void DrawMap(const MapConfig& map, Vec2 middle, const engine::SpriteAtlas& kit) {
    constexpr float kTile = kCell / 7.8f;
    constexpr Vec2 kMapMiddle{0, 0.5f};
    const Taplo::TileStack stack(map.tiles);
    for (Taplo::TileId id = 0; id < stack.Count(); ++id) {
        const Taplo::TilePos& place = map.tiles[std::size_t(id)];
        const engine::Sprite& tile = *kit.Find(stack.CoverCount(id) == 0 ? "tile" : "tile_covered");
        Box drawn = Box::Around(middle + (Vec2{place.x, place.y} - kMapMiddle) * kTile, {kTile, kTile});
        const Vec2 scale = Vec2{kTile, kTile} / tile.size.x;
        drawn.min += Vec2{tile.trim.x, tile.trim.y} * scale;
        drawn.max -= Vec2{tile.trim.z, tile.trim.w} * scale;
        The<engine::Painter>().Quad(tile.texture.get(), engine::Placement() * drawn, tile.uv, {});
    }
}

void DrawText(std::string_view text, Vec2 middle) {
    engine::TextStyle style;
    style.size = 24;
    for (const engine::GlyphRun& run : The<engine::TextPainter>().Lay(text, style, {}).runs)
        The<engine::Painter>().Quad(run.texture.get(), engine::Placement() * Box{middle + run.place.min, middle + run.place.max},
                                    run.uv, run.color);
}

void DrawSheet(const std::vector<Level>& levels, const std::string& file) {
    const auto kit = engine::The<engine::Loop>().Await(Taplo::Dador::LoadAssetAsync<engine::SpriteAtlas>("Kit"));
    auto& painter = The<engine::Painter>();
    const Vec2 sheet = painter.TargetSize();
    painter.BeginFrame(engine::Color::Hex(0xa9d978));
    painter.SetView({.a = 1, .b = 0, .c = 0, .d = -1, .tx = 0, .ty = sheet.y});
    for (int i = 0; i < int(levels.size()); ++i) {
        const Vec2 middle{(float(i % kColumns) + 0.5f) * kCell, sheet.y - (float(i / kColumns) + 0.5f) * kCell};
        DrawMap(*levels[std::size_t(i)].map, middle, *kit);
        DrawText(fmt::format("{}", levels[std::size_t(i)].number), middle + Vec2{-kCell, kCell} * 0.46f);
    }
    painter.EndFrame();
    The<engine::Window>().SavePicture(file);
}

// --- How hard it is ---

struct Measure {
    int careful = 0, careless = 0;  // percent of the deals that are won
};

Measure Play(const Level& level, int deals) {
    engine::Random random(std::uint64_t(level.number));
    const auto stack = std::make_shared<const Taplo::TileStack>(level.map->tiles);
    const auto deck = Taplo::Deck::OfLevel(level.number, [](Taplo::TileCategory) { return true; });
    using Style = Taplo::SimplePlayer::Style;
    Taplo::SimplePlayer careful(Style::Careful, random), careless(Style::Careless, random);
    Measure won;
    for (int deal = 0; deal < deals; ++deal) {
        const Taplo::TileBoard board = Taplo::Deal(stack, deck, random);
        won.careful += careful.Wins(board);
        won.careless += careless.Wins(board);
    }
    return {won.careful * 100 / deals, won.careless * 100 / deals};
}

void PrintMeasures(const std::vector<Level>& levels, int deals) {
    std::vector<Measure> measures(levels.size());
    std::atomic<std::size_t> next = 0;
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            threads.emplace_back([&] {
                for (std::size_t level; (level = next++) < levels.size();) measures[level] = Play(levels[level], deals);
            });
    }
    fmt::print("level  tiles  layers  kinds   careful  careless\n");
    for (std::size_t i = 0; i < levels.size(); ++i)
        fmt::print("{:5}  {:5}  {:6}  {:5}  {:6} %  {:6} %\n", levels[i].number, levels[i].map->tiles.size(),
                   levels[i].map->levelData.l.size(), Taplo::TileKindCount(levels[i].number), measures[i].careful,
                   measures[i].careless);
}

}  // namespace

int Levels(Options options) {
    const bool isMeasured = options.Flag("--measure");
    const int from = options.Number("--from", 1), to = options.Number("--to", Taplo::kMapCount);
    const int deals = options.Number("--deals", 300);
    std::string picture;
    if (!isMeasured || options.HasNext()) picture = options.Next("a file, or --measure,");
    options.End();
    if (to < from) throw WrongUse("--to lies before --from");

    const int rows = picture.empty() ? 1 : (to - from) / kColumns + 1;
    Stage stage(int(kCell) * kColumns, int(kCell) * rows);
    The<engine::Loop>().StepUntil([] { return false; }, 1);
    std::vector<Level> levels;
    int mistakes = 0;
    for (int number = from; number <= to; ++number) {
        levels.push_back({number, engine::The<engine::Loop>().Await(Taplo::MapConfigLoader::LoadMap(number))});
        for (const std::string& mistake : levels.back().map->Mistakes()) {
            fmt::print(stderr, "level {}: {}\n", number, mistake);
            ++mistakes;
        }
    }
    if (!picture.empty()) DrawSheet(levels, picture);
    if (isMeasured) PrintMeasures(levels, deals);
    return mistakes == 0 ? 0 : 1;
}

}  // namespace workbench
