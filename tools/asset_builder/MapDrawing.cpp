#include "tools/asset_builder/MapDrawing.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>
#include <vector>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/scene/TemplateText.h"
#include "game/tilematch/rules/MapConfig.h"

namespace builder {

namespace {

constexpr int kTile = 100, kMiddleY = 50;  // hundredths of a board unit

constexpr std::string_view kNeverMirrored = "never mirrored";

struct Line {
    int number;  // in the file: notes may stand between two of them
    std::string text;
};
using Layer = std::vector<Line>;

struct Drawing {
    std::vector<Layer> layers;
    bool isMirrored = true;  // when it comes again
};

Drawing ReadDrawing(const fs::path& file) {
    Drawing drawing;
    std::vector<Layer>& layers = drawing.layers;
    std::istringstream text(ReadFile(file));
    int number = 0;
    bool isInLayer = false;
    for (std::string line; std::getline(text, line);) {
        ++number;
        if (line.starts_with('#')) continue;
        if (line == kNeverMirrored) {
            drawing.isMirrored = false;
            continue;
        }
        if (!line.empty() && !isInLayer) layers.emplace_back();
        isInLayer = !line.empty();
        if (!isInLayer) continue;
        Layer& layer = layers.back();
        if (!layer.empty() && line.size() != layer.front().text.size())
            throw engine::FileMistake(file, number, "is not as wide as the layer's first line");
        layer.push_back({number, line});
    }
    if (layers.empty()) throw engine::FileMistake(file, number, "there is no layer");
    return drawing;
}

// `below` are those of the layer below.
std::string TilesOf(const Layer& layer, std::string_view below, const fs::path& file) {
    constexpr int kFarthest = 3 * kTile;  // from the middle
    std::string tiles;
    const int width = int(layer.front().text.size()), height = int(layer.size());
    for (int row = 0; row < height; ++row) {
        const auto& [number, line] = layer[std::size_t(row)];
        for (int column = 0; column < width; ++column) {
            if (line[std::size_t(column)] == '.') continue;
            const auto fail = [&](std::string_view what) {
                throw engine::FileMistake(file, number, fmt::format("column {}: {}", column + 1, what));
            };
            if (line.substr(std::size_t(column), 2) != "[]") fail("only [] and . are known");
            const int x = (2 * column + 2 - width) * kTile / 4, y = (height - 1 - 2 * row) * kTile / 2;
            if (std::max(std::abs(x), std::abs(y)) > kFarthest) fail("a map is at most 7 tiles wide and high");
            const std::string tile = fmt::format("[{},{},0]", x, y);
            if (below.find(tile) != below.npos) fail("the tile lies exactly on one of the layer below");
            tiles += (tiles.empty() ? "" : ",") + tile;
            ++column;
        }
    }
    if (tiles.empty()) throw engine::FileMistake(file, layer.front().number, "the layer has no tile");
    return tiles;
}

}  // namespace

std::string MapFromDrawing(const fs::path& file) {
    std::string layers, tiles;
    int order = 0;
    const Drawing drawing = ReadDrawing(file);
    engine::Mistakes mistakes;
    for (const Layer& layer : drawing.layers) {
        order -= 100;
        mistakes.Try([&] { tiles = TilesOf(layer, std::exchange(tiles, {}), file); });
        layers += fmt::format(R"({}{{"p":[0,0,{}],"t":[{}]}})", layers.empty() ? "" : ",", order, tiles);
    }
    mistakes.ThrowIfAny();
    const std::string_view mirror = drawing.isMirrored ? "" : R"("mirror":0,)";
    const std::string map = fmt::format(R"({{"p":[0,{},0],{}"l":[{}]}})", kMiddleY, mirror, layers);
    const auto others = Taplo::MapConfig::Read(map).Mistakes();
    if (!others.empty()) throw std::runtime_error(fmt::format("{}: {}", file.string(), fmt::join(others, "; ")));
    return map;
}

}  // namespace builder
