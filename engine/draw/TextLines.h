// How a text is divided into pieces and lines, and where each piece stands. Knows widths, but draws nothing.
// Lengths are pixels unless said otherwise.
#pragma once

#include <string_view>
#include <vector>

#include "engine/draw/Text.h"
#include "engine/draw/TextFonts.h"
#include "engine/draw/TextMarkup.h"

namespace engine {

// Part of a text that is drawn as one picture: at most a word, in one font and colour.
struct TextPiece {
    enum Kind : std::uint8_t { Letters, Space, Tab, NewLine };
    std::string_view text;
    Kind kind;
    std::int8_t file;  // of its font
    Script script;
    float size;  // times the text's size
    Color color;
    bool breaksBefore = false;  // a line may end before it although no space is there
    float width = 0;
    float x = 0;  // from the line's start
};

struct TextLine {
    std::size_t first, last;  // its pieces, without the last
    float width;
    float baseline;  // below the top of the text
};

class TextLines {
public:
    explicit TextLines(TextFonts& fonts) : _fonts(fonts) {}

    // Into pieces, without measuring any.
    void Divide(std::string_view text, const TextStyle& style, float pixelsPerUnit);
    // Shrinks and wraps as the style says. The pieces point into the text.
    void Arrange(std::string_view text, const TextStyle& style, Vec2 boxInUnits, float pixelsPerUnit);

    const std::vector<TextPiece>& Pieces() const { return _pieces; }
    const std::vector<TextLine>& Lines() const { return _lines; }
    int FontPixels() const { return _pixels; }  // the text's size after shrinking
    int PixelsOf(const TextPiece& piece) const { return _fonts.PixelsOf(piece.file, piece.size * float(_pixels)); }
    Vec2 Size() const { return _size; }
    bool Fits() const;
    bool HasMissingLetters() const { return _hasMissingLetters; }

private:
    void Split(std::string_view text, const TextStyle& style);
    void Measure(int pixels);
    void MeasureDigits();
    void Break(int pixels, float room);
    void CloseLine(std::size_t last, float width, int pixels);
    std::size_t EndOfWord(std::size_t first) const;
    void SplitLongWords(float room);
    void Balance(float room);

    TextFonts& _fonts;
    TextMarkup _markup;
    std::vector<TextPiece> _pieces;
    std::vector<TextLine> _lines;
    Vec2 _box, _size;
    float _lineSpacing = 1;
    int _pixels = 0;
    bool _hasLongWord = false;  // wider than a line
    bool _hasMissingLetters = false;
};

}  // namespace engine
