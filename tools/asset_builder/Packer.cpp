#include "tools/asset_builder/Packer.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <tuple>

namespace builder {

namespace {

bool Touch(const Area& a, const Area& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

bool Holds(const Area& outer, const Area& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.x + inner.width <= outer.x + outer.width &&
           inner.y + inner.height <= outer.y + outer.height;
}

// The largest rectangles that are still free; they overlap each other.
class FreeSpace {
public:
    FreeSpace(int width, int height) : _free{{0, 0, width, height}} {}

    // As far up as it goes, then as far left.
    std::optional<Area> Take(int width, int height) {
        const Area* best = nullptr;
        for (auto& area : _free)
            if (area.width >= width && area.height >= height &&
                (!best || std::pair(area.y, area.x) < std::pair(best->y, best->x)))
                best = &area;
        if (!best) return std::nullopt;
        Area taken{best->x, best->y, width, height};
        Cut(taken);
        return taken;
    }

private:
    void Cut(const Area& taken) {
        std::vector<Area> rest, pieces;
        for (auto& area : _free) {
            if (!Touch(area, taken)) {
                rest.push_back(area);
                continue;
            }
            const int right = taken.x + taken.width, bottom = taken.y + taken.height;
            if (taken.x > area.x) pieces.push_back({area.x, area.y, taken.x - area.x, area.height});
            if (taken.y > area.y) pieces.push_back({area.x, area.y, area.width, taken.y - area.y});
            if (right < area.x + area.width) pieces.push_back({right, area.y, area.x + area.width - right, area.height});
            if (bottom < area.y + area.height) pieces.push_back({area.x, bottom, area.width, area.y + area.height - bottom});
        }
        // Larger pieces first: what lies inside another free rectangle is not needed.
        std::sort(pieces.begin(), pieces.end(), [](auto& a, auto& b) { return a.width * a.height > b.width * b.height; });
        for (auto& piece : pieces)
            if (std::none_of(rest.begin(), rest.end(), [&](auto& other) { return Holds(other, piece); })) rest.push_back(piece);
        _free = std::move(rest);
    }

    std::vector<Area> _free;
};

}  // namespace

std::optional<Sheet> Pack(const std::vector<Area>& sizes, int largestSide) {
    std::vector<std::size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), [&](auto a, auto b) {
        return std::tuple(-sizes[a].height, -sizes[a].width, a) < std::tuple(-sizes[b].height, -sizes[b].width, b);
    });
    double area = 0;
    int widest = 1;
    for (auto& size : sizes) area += double(size.width) * size.height, widest = std::max(widest, size.width);

    std::optional<Sheet> best;
    for (int width = std::max(widest, int(std::sqrt(area) * 0.7)); width <= largestSide; width += 32) {
        FreeSpace space(width, largestSide);
        Sheet sheet{width, 0, std::vector<Area>(sizes.size())};
        bool fits = true;
        for (auto index : order) {
            auto place = space.Take(sizes[index].width, sizes[index].height);
            if (!place) {
                fits = false;
                break;
            }
            sheet.places[index] = *place;
            sheet.height = std::max(sheet.height, place->y + place->height);
        }
        if (fits && (!best || sheet.width * sheet.height < best->width * best->height)) best = std::move(sheet);
        if (width > std::sqrt(area) * 1.6 && best) break;
    }
    return best;
}

}  // namespace builder
