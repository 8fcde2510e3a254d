// Pictures in memory, and what happens to them on their way into an atlas.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string_view>
#include <vector>

namespace builder {

struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;  // not premultiplied
    bool operator==(const Pixel&) const = default;
};

// In pixels, from the top left.
struct Area {
    int x = 0, y = 0, width = 0, height = 0;
};

class Bitmap {
public:
    Bitmap() = default;
    Bitmap(int width, int height) : _width(width), _height(height), _pixels(std::size_t(width) * height) {}
    static Bitmap Decode(std::string_view file);  // PNG, WebP and what else SDL_image reads; throws when it cannot

    int Width() const { return _width; }
    int Height() const { return _height; }
    Pixel& At(int x, int y) { return _pixels[std::size_t(y) * _width + x]; }
    const Pixel& At(int x, int y) const { return _pixels[std::size_t(y) * _width + x]; }

    // Each new pixel is the average of all that it covers, so edges stay smooth. Only for making smaller.
    Bitmap ScaledDown(int width, int height) const;
    Bitmap Gray() const;
    // The picture above its own soft shadow, which falls a little downwards: with so much more room on each side.
    Bitmap Lifted(int room) const;
    // Lays the other picture over this one, its top left corner at the place; what sticks out is cut off.
    void Lay(const Bitmap& over, int x, int y);

    // Everything that can be seen, with a clear rim of one pixel where there is one, so that edges stay soft when scaled.
    Area Visible() const;
    // Copies the area with one more pixel around it: the outermost ones repeated.
    void CopyWithRim(const Bitmap& from, const Area& area, int x, int y);
    // Gives clear pixels the colour of what they touch: smooth scaling mixes them in.
    void BleedColors();

    void SavePng(const std::filesystem::path& file) const;

private:
    int _width = 0, _height = 0;
    std::vector<Pixel> _pixels;
};

}  // namespace builder
