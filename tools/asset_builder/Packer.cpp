#include "tools/asset_builder/Packer.h"

#include <algorithm>
#include <numeric>
#include <optional>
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

using Pictures = std::vector<std::size_t>;

class Packer {
public:
    Packer(const std::vector<Area>& sizes, int side) : _sizes(sizes), _side(side) {}

    // Each sheet takes the next pictures as they stand, or whatever fills it best.
    std::vector<Sheet> Split(bool staysInOrder) const {
        Pictures rest(_sizes.size());
        std::iota(rest.begin(), rest.end(), 0);
        std::sort(rest.begin(), rest.end(),
                  [&](auto a, auto b) { return std::pair(!IsLarge(a), a) < std::pair(!IsLarge(b), b); });

        std::vector<Sheet> sheets;
        while (!rest.empty()) {
            const Area room = RoomFor(rest[0]);
            std::size_t count = rest.size();
            if (staysInOrder && Lay(Sorted(rest, count), room).spots.size() < count) {
                std::size_t fits = 1;
                while (fits + 1 < count) {
                    const std::size_t middle = (fits + count) / 2;
                    (Lay(Sorted(rest, middle), room).spots.size() == middle ? fits : count) = middle;
                }
                count = fits;
            }
            sheets.push_back(Shrunk(Lay(Sorted(rest, count), room)));
            for (auto& spot : sheets.back().spots) std::erase(rest, spot.picture);
        }
        return sheets;
    }

private:
    bool IsLarge(std::size_t picture) const { return std::max(_sizes[picture].width, _sizes[picture].height) > _side; }

    // As wide and high as a large picture needs, but with no more pixels than others where it leaves any.
    Area RoomFor(std::size_t picture) const {
        const auto& [x, y, width, height] = _sizes[picture];
        return {0, 0, std::max(width, _side * _side / std::max(_side, height)),
                std::max(height, _side * _side / std::max(_side, width))};
    }

    // The first ones, from high to low; a large one, for which the room was made, stays in front.
    Pictures Sorted(const Pictures& pictures, std::size_t count) const {
        Pictures sorted(pictures.begin(), pictures.begin() + std::ptrdiff_t(count));
        std::sort(sorted.begin() + (IsLarge(sorted[0]) ? 1 : 0), sorted.end(), [&](auto a, auto b) {
            return std::tuple(-_sizes[a].height, -_sizes[a].width, a) < std::tuple(-_sizes[b].height, -_sizes[b].width, b);
        });
        return sorted;
    }

    // Leaves out what does not fit.
    Sheet Lay(const Pictures& pictures, const Area& room) const {
        FreeSpace space(room.width, room.height);
        Sheet sheet;
        for (auto picture : pictures) {
            const auto place = space.Take(_sizes[picture].width, _sizes[picture].height);
            if (!place) continue;
            sheet.spots.push_back({picture, place->x, place->y});
            sheet.width = std::max(sheet.width, place->x + place->width);
            sheet.height = std::max(sheet.height, place->y + place->height);
        }
        return sheet;
    }

    // The same pictures on the smallest sheet that holds them.
    Sheet Shrunk(Sheet best) const {
        Pictures pictures;
        for (auto& spot : best.spots) pictures.push_back(spot.picture);
        const int longest = std::max({_side, best.width, best.height});
        for (int width = 1; width <= longest; width += width < 64 ? 1 : 16) {
            const Sheet sheet = Lay(pictures, {0, 0, width, std::min(longest, best.width * best.height / width)});
            if (sheet.spots.size() == pictures.size() && sheet.width * sheet.height < best.width * best.height) best = sheet;
        }
        return best;
    }

    const std::vector<Area>& _sizes;
    int _side;
};

int PixelsOf(const std::vector<Sheet>& sheets) {
    return std::accumulate(sheets.begin(), sheets.end(), 0,
                           [](int sum, auto& sheet) { return sum + sheet.width * sheet.height; });
}

}  // namespace

std::vector<Sheet> Pack(const std::vector<Area>& sizes, int side) {
    const Packer packer(sizes, side);
    auto together = packer.Split(true);
    if (together.size() == 1) return together;
    auto tight = packer.Split(false);
    // A sixteenth of a sheet more costs less than drawing neighbours from different textures.
    const bool isCheap = together.size() <= tight.size() && PixelsOf(together) <= PixelsOf(tight) + side * side / 16;
    return isCheap ? together : tight;
}

}  // namespace builder
