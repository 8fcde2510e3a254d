#include "tools/asset_builder/Bitmap.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>
#include <stdexcept>

#include <SDL_image.h>

namespace builder {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Colours add up only while they are weighted by how much they cover.
struct Sum {
    float r = 0, g = 0, b = 0, a = 0;

    void Add(const Pixel& pixel, float weight) {
        const float cover = weight * float(pixel.a) / 255;
        r += cover * pixel.r, g += cover * pixel.g, b += cover * pixel.b, a += cover;
    }
    Pixel Result() const {
        if (a <= 0) return {};
        const auto byte = [](float value) { return std::uint8_t(std::clamp(std::lround(value), 0l, 255l)); };
        return {byte(r / a), byte(g / a), byte(b / a), byte(a * 255)};
    }
};

}  // namespace

Bitmap Bitmap::Decode(std::string_view file) {
    // Loading would do this by itself, but not safely on several threads.
    [[maybe_unused]] static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_WEBP);
    Surface loaded(IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1), SDL_FreeSurface);
    if (!loaded) throw std::runtime_error(IMG_GetError());
    Surface pixels(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    Bitmap bitmap(pixels->w, pixels->h);
    for (int y = 0; y < pixels->h; ++y)
        std::memcpy(&bitmap.At(0, y), static_cast<std::uint8_t*>(pixels->pixels) + y * pixels->pitch, std::size_t(pixels->w) * 4);
    return bitmap;
}

Bitmap Bitmap::ScaledDown(int width, int height) const {
    Bitmap result(width, height);
    const float stepX = float(_width) / float(width), stepY = float(_height) / float(height);
    // How much of the old pixel lies between two places.
    const auto covered = [](int pixel, float from, float to) {
        return std::min(to, float(pixel + 1)) - std::max(from, float(pixel));
    };
    for (int y = 0; y < height; ++y) {
        const float top = float(y) * stepY, bottom = std::min(top + stepY, float(_height));
        for (int x = 0; x < width; ++x) {
            const float left = float(x) * stepX, right = std::min(left + stepX, float(_width));
            Sum sum;
            for (int fromY = int(top); float(fromY) < bottom; ++fromY)
                for (int fromX = int(left); float(fromX) < right; ++fromX)
                    sum.Add(At(fromX, fromY), covered(fromX, left, right) * covered(fromY, top, bottom) / (stepX * stepY));
            result.At(x, y) = sum.Result();
        }
    }
    return result;
}

Bitmap Bitmap::Gray() const {
    Bitmap gray = *this;
    for (auto& pixel : gray._pixels) {
        const auto light = std::uint8_t((pixel.r * 299 + pixel.g * 587 + pixel.b * 114) / 1000);
        pixel = {light, light, light, pixel.a};
    }
    return gray;
}

Bitmap Bitmap::Lifted(int room) const {
    const int reach = room / 2, drop = room - reach;
    constexpr Pixel kShadow{90, 58, 30, 100};
    Bitmap result(_width + 2 * room, _height + 2 * room);
    std::vector<float> cover(result._pixels.size());
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x) cover[std::size_t(y + room + drop) * result._width + x + room] = At(x, y).a;

    // Across and then down: both at once would take minutes for a large picture. No row reaches into the next one, since the
    // room around the picture is wider.
    for (int step : {1, result._width}) {
        std::vector<float> softer(cover.size());
        for (int away = -reach; away <= reach; ++away) {
            const float weight = float(reach + 1 - std::abs(away)) / float((reach + 1) * (reach + 1));
            const int from = away * step, size = int(cover.size());
            for (int i = std::max(0, -from); i < std::min(size, size - from); ++i) softer[i] += weight * cover[i + from];
        }
        cover = std::move(softer);
    }
    for (std::size_t i = 0; i < cover.size(); ++i)
        result._pixels[i] = {kShadow.r, kShadow.g, kShadow.b, std::uint8_t(kShadow.a * cover[i] / 255)};
    result.Lay(*this, room, room);
    return result;
}

void Bitmap::Lay(const Bitmap& over, int x, int y) {
    for (int row = std::max(0, -y); row < std::min(over._height, _height - y); ++row)
        for (int column = std::max(0, -x); column < std::min(over._width, _width - x); ++column) {
            const Pixel& top = over.At(column, row);
            Pixel& below = At(x + column, y + row);
            Sum sum;
            sum.Add(top, 1);
            sum.Add(below, 1 - float(top.a) / 255);
            below = sum.Result();
        }
}

Area Bitmap::Visible() const {
    int left = _width, top = _height, right = -1, bottom = -1;
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
            if (At(x, y).a > 0) {
                left = std::min(left, x), right = std::max(right, x);
                top = std::min(top, y), bottom = std::max(bottom, y);
            }
    if (right < 0) return {0, 0, 1, 1};
    left = std::max(0, left - 1), top = std::max(0, top - 1);
    right = std::min(_width - 1, right + 1), bottom = std::min(_height - 1, bottom + 1);
    return {left, top, right - left + 1, bottom - top + 1};
}

void Bitmap::CopyWithRim(const Bitmap& from, const Area& area, int x, int y) {
    for (int row = -1; row <= area.height; ++row)
        for (int column = -1; column <= area.width; ++column)
            At(x + column, y + row) =
                from.At(area.x + std::clamp(column, 0, area.width - 1), area.y + std::clamp(row, 0, area.height - 1));
}

void Bitmap::BleedColors() {
    const Bitmap before = *this;
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x) {
            if (before.At(x, y).a > 0) continue;
            Sum sum;
            for (int nearY = std::max(0, y - 1); nearY <= std::min(_height - 1, y + 1); ++nearY)
                for (int nearX = std::max(0, x - 1); nearX <= std::min(_width - 1, x + 1); ++nearX)
                    sum.Add(before.At(nearX, nearY), 1);
            At(x, y) = sum.Result();
            At(x, y).a = 0;
        }
}

void Bitmap::SavePng(const std::filesystem::path& file) const {
    std::filesystem::create_directories(file.parent_path());
    std::filesystem::path part = file;
    part += ".part";
    auto* pixels = const_cast<Pixel*>(_pixels.data());
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(pixels, _width, _height, 32, _width * 4, SDL_PIXELFORMAT_RGBA32),
                    SDL_FreeSurface);
    if (!surface || IMG_SavePNG(surface.get(), part.c_str()) != 0)
        throw std::runtime_error(file.string() + ": " + SDL_GetError());
    std::filesystem::rename(part, file);
}

}  // namespace builder
