#include "tools/asset_builder/MapDrawing.h"

#include <sstream>
#include <stdexcept>
#include <string_view>
#include <vector>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/scene/ComponentType.h"
#include "game/tilematch/rules/MapConfig.h"

namespace builder {

namespace {

constexpr int kTile = 100, kMiddleY = 50;  // hundredths of a board unit

constexpr std::string_view kNeverMirrored = "never mirrored";

struct Layer {
    std::vector<std::string> lines;
    int firstLine = 0;
};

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
        if (!line.empty() && !isInLayer) layers.push_back({{}, number});
        isInLayer = !line.empty();
        if (!isInLayer) continue;
        Layer& layer = layers.back();
        if (!layer.lines.empty() && line.size() != layer.lines.front().size())
            throw engine::FileMistake(file, number, "is not as wide as the layer's first line");
        layer.lines.push_back(line);
    }
    if (layers.empty()) throw engine::FileMistake(file, number, "there is no layer");
    return drawing;
}

std::string TilesOf(const Layer& layer, const fs::path& file) {
    std::string tiles;
    const int width = int(layer.lines.front().size()), height = int(layer.lines.size());
    for (int row = 0; row < height; ++row) {
        const std::string_view line = layer.lines[std::size_t(row)];
        for (int column = 0; column < width; ++column) {
            if (line[std::size_t(column)] == '.') continue;
            if (line.substr(std::size_t(column), 2) != "[]")
                throw engine::FileMistake(file, layer.firstLine + row,
                                          fmt::format("column {}: only [] and . are known", column + 1));
            ++column;
            const int x = (2 * column - width) * kTile / 4, y = (height - 1 - 2 * row) * kTile / 2;
            tiles += fmt::format("{}[{},{},0]", tiles.empty() ? "" : ",", x, y);
        }
    }
    if (tiles.empty()) throw engine::FileMistake(file, layer.firstLine, "the layer has no tile");
    return tiles;
}

}  // namespace

std::string MapFromDrawing(const fs::path& file) {
    std::string layers;
    int order = 0;
    const Drawing drawing = ReadDrawing(file);
    for (const Layer& layer : drawing.layers) {
        order -= 100;
        layers += fmt::format(R"({}{{"p":[0,0,{}],"t":[{}]}})", layers.empty() ? "" : ",", order, TilesOf(layer, file));
    }
    const std::string_view mirror = drawing.isMirrored ? "" : R"("mirror":0,)";
    const std::string map = fmt::format(R"({{"p":[0,{},0],{}"l":[{}]}})", kMiddleY, mirror, layers);
    const auto mistakes = Taplo::MapConfig::Read(map).Mistakes();
    if (!mistakes.empty()) throw std::runtime_error(fmt::format("{}: {}", file.string(), fmt::join(mistakes, "; ")));
    return map;
}

}  // namespace builder
