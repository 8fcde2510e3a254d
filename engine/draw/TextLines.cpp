#include "engine/draw/TextLines.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

constexpr float kTallScript = 1.25f;  // Hindi reaches further up and down than other letters
constexpr float kRounding = 0.5f;     // pixels: a box that was made to measure is not too small
constexpr std::size_t kTitle = 64;    // pieces; longer texts are not balanced

TextPiece::Kind KindOf(char32_t code) {
    if (code == '\n') return TextPiece::NewLine;
    if (code == '\t') return TextPiece::Tab;
    return code == ' ' ? TextPiece::Space : TextPiece::Letters;
}

bool IsDigit(char32_t code) { return code >= '0' && code <= '9'; }
bool IsDigit(const TextPiece& piece) { return IsDigit(char32_t(std::uint8_t(piece.text[0]))); }

}  // namespace

static int PixelsOf(float size, float pixelsPerUnit) { return std::max(1, int(std::lround(size * pixelsPerUnit))); }

void TextLines::Divide(std::string_view text, const TextStyle& style, float pixelsPerUnit) {
    Split(text, style);
    _pixels = engine::PixelsOf(style.size, pixelsPerUnit);
}

void TextLines::Arrange(std::string_view text, const TextStyle& style, Vec2 boxInUnits, float pixelsPerUnit) {
    const auto pixelsOf = [=](float size) { return engine::PixelsOf(size, pixelsPerUnit); };
    _box = boxInUnits * pixelsPerUnit;
    _lineSpacing = style.lineSpacing;
    float room = style.wraps && _box.x > 0 ? _box.x + kRounding : std::numeric_limits<float>::infinity();
    int least = pixelsOf(style.shrinks ? std::min(style.minSize, style.size) : style.size);

    Split(text, style);
    // A number that counts keeps its size: all its digits need as much room as the widest.
    Measure(pixelsOf(style.size));
    Break(_pixels, room);
    if (!Fits() && least < _pixels) {
        // The widths of one size tell those of the others nearly.
        int low = least, high = _pixels - 1;
        while (low < high) {
            int middle = (low + high + 1) / 2;
            Break(middle, room);
            if (Fits())
                low = middle;
            else
                high = middle - 1;
        }
        for (int pixels = low;; --pixels) {
            Measure(pixels);
            Break(pixels, room);
            if (Fits() || pixels <= least) break;
        }
    }
    MeasureDigits();
    Break(_pixels, room);
    if (_hasLongWord) {
        SplitLongWords(room);
        Measure(_pixels);
        MeasureDigits();
        Break(_pixels, room);
    }
    if (style.alignX == AlignX::Center && _lines.size() > 1 && _pieces.size() <= kTitle && room < 1e6f) Balance(room);
}

void TextLines::Split(std::string_view text, const TextStyle& style) {
    _pieces.clear();
    _hasMissingLetters = false;
    const float ownSize = std::max(1.0f, style.size);

    // Digits and signs take the font of the letters before them; at the start, of the first letters to come.
    Script script = Script::Common;
    _markup.Start(style.color, ownSize);
    for (std::size_t at = 0; at < text.size() && script == Script::Common;) {
        std::size_t mark = style.isRich ? _markup.Read(text, at) : 0;
        if (!mark) script = ScriptOf(CharacterAt(text, at).code);
        at += mark ? mark : CharacterAt(text, at).bytes;
    }

    _markup.Start(style.color, ownSize);
    bool isOpen = false;  // more letters may join the last piece
    for (std::size_t at = 0; at < text.size();) {
        if (std::size_t mark = style.isRich ? _markup.Read(text, at) : 0) {
            at += mark;
            isOpen = false;
            continue;
        }
        auto [code, bytes] = CharacterAt(text, at);
        auto kind = KindOf(code);
        if (code < ' ' && kind == TextPiece::Letters) {  // control characters show nothing
            at += bytes;
            isOpen = false;
            continue;
        }
        if (Script own = ScriptOf(code); own != Script::Common) script = own;
        int file = _fonts.FileFor(code, script, style.font, _markup.IsBold());
        if (kind == TextPiece::Letters && !_fonts.HasLetter(file, code)) _hasMissingLetters = true;

        // Digits stand alone, so that changing numbers are made of the same ten pictures.
        bool isDigit = IsDigit(code);
        if (isOpen && !isDigit && kind == TextPiece::Letters && _pieces.back().file == file && _pieces.back().script == script)
            _pieces.back().text = {_pieces.back().text.data(), _pieces.back().text.size() + bytes};
        else
            _pieces.push_back(
                {text.substr(at, bytes), kind, std::int8_t(file), script, _markup.Size() / ownSize, _markup.TextColor()});
        isOpen = kind == TextPiece::Letters && !isDigit;
        at += bytes;
    }
}

// With digits as wide as the widest.
void TextLines::Measure(int pixels) {
    _pixels = pixels;
    for (auto& piece : _pieces)
        if (piece.kind == TextPiece::Letters || piece.kind == TextPiece::Space)
            piece.width = _fonts.Width(piece.file, PixelsOf(piece), IsDigit(piece) ? "0" : piece.text);
}

void TextLines::MeasureDigits() {
    for (auto& piece : _pieces)
        if (IsDigit(piece)) piece.width = _fonts.Width(piece.file, PixelsOf(piece), piece.text);
}

// Puts the pieces into lines; `pixels` may differ from the size that was measured, which is then only an estimate.
void TextLines::Break(int pixels, float room) {
    float scale = float(pixels) / float(_pixels);
    float x = 0, width = 0;  // where the next piece stands, and where the last word ended
    _lines.clear();
    _size = {};
    _hasLongWord = false;
    for (std::size_t i = 0; i < _pieces.size();) {
        TextPiece& piece = _pieces[i];
        piece.x = x;
        if (piece.kind == TextPiece::NewLine) {
            CloseLine(++i, width, pixels);
            x = width = 0;
        } else if (piece.kind == TextPiece::Tab) {
            x = (std::floor(x / float(pixels) + 0.01f) + 1) * float(pixels);
            ++i;
        } else if (piece.kind == TextPiece::Space) {
            x += piece.width * scale;
            ++i;
        } else {
            std::size_t end = EndOfWord(i);
            float word = 0;
            for (std::size_t part = i; part < end; ++part) word += _pieces[part].width * scale;
            if (x + word > room && width > 0) {
                CloseLine(i, width, pixels);
                x = 0;
            }
            _hasLongWord |= x + word > room;
            for (; i < end; ++i) {
                _pieces[i].x = x;
                x += _pieces[i].width * scale;
            }
            width = x;
        }
    }
    CloseLine(_pieces.size(), width, pixels);
}

void TextLines::CloseLine(std::size_t last, float width, int pixels) {
    std::size_t first = _lines.empty() ? 0 : _lines.back().last;
    float size = 0;
    bool isTall = false;
    for (std::size_t i = first; i < last; ++i) {
        size = std::max(size, _pieces[i].size);
        isTall |= _pieces[i].script == Script::Devanagari;
    }
    size = (size > 0 ? size : 1) * float(pixels);
    float height = size * (isTall ? kTallScript : 1);
    float top = _lines.empty() ? 0 : _size.y + height * (_lineSpacing - 1);
    // Capitals stand in the middle of the line: so a text looks centred on its button.
    _lines.push_back({first, last, width, top + (height + size * TextFonts::kCapHeight) / 2});
    _size = {std::max(_size.x, width), top + height};
}

std::size_t TextLines::EndOfWord(std::size_t first) const {
    std::size_t end = first + 1;
    while (end < _pieces.size() && _pieces[end].kind == TextPiece::Letters && !_pieces[end].breaksBefore) ++end;
    return end;
}

bool TextLines::Fits() const {
    return !_hasLongWord && (_box.x <= 0 || _size.x <= _box.x + kRounding) && (_box.y <= 0 || _size.y <= _box.y + kRounding);
}

// Words that are wider than a line may end it after any of their characters.
void TextLines::SplitLongWords(float room) {
    for (std::size_t i = 0; i < _pieces.size();) {
        if (_pieces[i].kind != TextPiece::Letters) {
            ++i;
            continue;
        }
        std::size_t end = EndOfWord(i);
        float width = 0;
        for (std::size_t part = i; part < end; ++part) width += _pieces[part].width;
        if (width <= room) {
            i = end;
            continue;
        }
        for (std::size_t start = i; i < end; ++i) {
            std::string_view text = _pieces[i].text;
            if (std::size_t first = NextCaret(text, 0); first < text.size()) {
                TextPiece rest = _pieces[i];
                rest.text = text.substr(first);
                _pieces[i].text = text.substr(0, first);
                _pieces.insert(_pieces.begin() + std::ptrdiff_t(i) + 1, rest);
                ++end;
            }
            _pieces[i].breaksBefore = i > start;
        }
    }
}

// Makes the lines of a centred text about equally long, instead of leaving a single word in the last one.
void TextLines::Balance(float room) {
    std::size_t lines = _lines.size();
    float low = room / 2, high = room;
    while (high - low > 2) {
        float middle = (low + high) / 2;
        Break(_pixels, middle);
        bool isEnough = _lines.size() == lines && !_hasLongWord;
        (isEnough ? high : low) = middle;
    }
    Break(_pixels, high);
}

}  // namespace engine
