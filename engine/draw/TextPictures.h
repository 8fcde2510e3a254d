// Words as pictures in shared textures. Each look of a word is drawn once; what nobody shows any more makes room.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/ShelfPacker.h"
#include "engine/draw/TextFonts.h"
#include "engine/draw/Texture.h"

namespace engine {

// Lengths are pixels.
struct WordPicture {
    std::shared_ptr<Texture> texture;
    ShelfPacker::Cell cell;
    int left, top;  // of what is shown of it: right of the word's start, above the baseline
    std::uint64_t lastUse;

    // The cell without its outermost pixels. They keep apart from it what others have left around it.
    Vec2 Size() const { return {float(cell.width - 2), float(cell.height - 2)}; }
    Box Uv() const;
};

struct WordLook {
    int file, pixels;
    int outline = 0;   // around the letters
    int softness = 0;  // of their edges
};

class TextPictures {
public:
    explicit TextPictures(TextFonts& fonts) : _fonts(fonts) {}

    // As long as somebody holds the picture, its place in the texture is left alone.
    std::shared_ptr<WordPicture> Get(const WordLook& look, std::string_view word);

    std::size_t TextureCount() const { return _pages.size(); }

private:
    struct Page {
        std::shared_ptr<Texture> texture;
        ShelfPacker space;
    };
    std::shared_ptr<WordPicture> Draw(const WordLook& look, const std::string& word);
    std::shared_ptr<WordPicture> Place(int width, int height);
    std::shared_ptr<WordPicture> PlaceOnPages(int width, int height);
    void AddPage(int width, int height);

    TextFonts& _fonts;
    std::vector<Page> _pages;
    WordMap<std::shared_ptr<WordPicture>> _pictures;
    std::uint64_t _uses = 0;
    std::vector<std::uint32_t> _pixels;
};

}  // namespace engine
