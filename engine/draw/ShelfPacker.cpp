#include "engine/draw/ShelfPacker.h"

#include <algorithm>

namespace engine {

ShelfPacker::ShelfPacker(int width, int height) : _width(width), _shelves{{0, height, {{0, width}}}} {}

std::optional<ShelfPacker::Cell> ShelfPacker::Add(int width, int height) {
    Shelf* best = nullptr;
    int leastLoss = 0;
    for (auto& shelf : _shelves) {
        if (shelf.height < height || std::ranges::none_of(shelf.free, [&](Span span) { return span.width >= width; })) continue;
        // Breaking into a free shelf costs nothing in height but leaves less room for tall pictures:
        // it comes after shelves that fit well and before those that are much too high.
        int loss = IsFree(shelf) ? height / 4 + 2 : shelf.height - height;
        if (!best || loss < leastLoss) best = &shelf, leastLoss = loss;
    }
    if (!best) return {};
    if (IsFree(*best) && best->height > height) {
        Shelf rest{best->y + height, best->height - height, {{0, _width}}};
        best->height = height;
        best = &*std::prev(_shelves.insert(_shelves.begin() + (best - _shelves.data()) + 1, std::move(rest)));
    }
    auto span = std::ranges::find_if(best->free, [&](Span free) { return free.width >= width; });
    Cell cell{span->x, best->y, width, height};
    span->x += width;
    span->width -= width;
    if (span->width == 0) best->free.erase(span);
    return cell;
}

void ShelfPacker::Remove(const Cell& cell) {
    auto shelf = std::ranges::find(_shelves, cell.y, &Shelf::y);
    auto& free = shelf->free;
    auto next = free.insert(std::ranges::find_if(free, [&](Span span) { return span.x > cell.x; }), {cell.x, cell.width});
    if (next + 1 != free.end() && next->x + next->width == (next + 1)->x) {
        next->width += (next + 1)->width;
        free.erase(next + 1);
    }
    if (next != free.begin() && (next - 1)->x + (next - 1)->width == next->x) {
        (next - 1)->width += next->width;
        free.erase(next);
    }
    if (!IsFree(*shelf)) return;
    if (auto below = shelf + 1; below != _shelves.end() && IsFree(*below)) {
        shelf->height += below->height;
        _shelves.erase(below);
    }
    if (shelf != _shelves.begin() && IsFree(*(shelf - 1))) {
        (shelf - 1)->height += shelf->height;
        _shelves.erase(shelf);
    }
}

}  // namespace engine
