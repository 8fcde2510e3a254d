#include "engine/draw/TextScript.h"

namespace engine {

namespace {

constexpr char32_t kVirama = 0x94d;  // joins the consonants on both sides
constexpr char32_t kJoiner = 0x200d;

bool IsIn(char32_t code, char32_t first, char32_t last) { return code >= first && code <= last; }

// Belongs to the character before it.
bool IsMark(char32_t code) {
    return IsIn(code, 0x300, 0x36f) || IsIn(code, 0x900, 0x903) || IsIn(code, 0x93a, 0x93c) || IsIn(code, 0x93e, 0x94f) ||
           IsIn(code, 0x951, 0x957) || IsIn(code, 0x962, 0x963) || IsIn(code, 0x200c, 0x200d) || IsIn(code, 0xfe00, 0xfe0f) ||
           IsIn(code, 0x1f3fb, 0x1f3ff);
}

}  // namespace

Character CharacterAt(std::string_view text, std::size_t at) {
    constexpr Character kBroken{0xfffd, 1};
    auto lead = static_cast<unsigned char>(text[at]);
    if (lead < 0x80) return {lead, 1};
    int bytes = lead >= 0xf0 ? 4 : lead >= 0xe0 ? 3 : 2;
    if (lead < 0xc2 || lead > 0xf4 || at + bytes > text.size()) return kBroken;
    char32_t code = lead & (0x7f >> bytes);
    for (int i = 1; i < bytes; ++i) {
        auto next = static_cast<unsigned char>(text[at + i]);
        if ((next & 0xc0) != 0x80) return kBroken;
        code = code << 6 | (next & 0x3f);
    }
    constexpr char32_t kLeast[] = {0, 0, 0x80, 0x800, 0x10000};
    if (code < kLeast[bytes] || code > 0x10ffff || IsIn(code, 0xd800, 0xdfff)) return kBroken;
    return {code, bytes};
}

Script ScriptOf(char32_t code) {
    if (IsIn(code | 0x20, 'a', 'z')) return Script::Latin;
    if (code < 0xc0 || code == 0xd7 || code == 0xf7) return Script::Common;
    if (code < 0x250 || IsIn(code, 0x1e00, 0x1eff)) return Script::Latin;
    if (IsIn(code, 0x400, 0x52f)) return Script::Cyrillic;
    if (IsIn(code, 0x900, 0x97f)) return Script::Devanagari;
    return Script::Common;
}

Script ScriptOf(std::string_view text) {
    Script script = Script::Common;
    for (std::size_t at = 0; at < text.size() && script == Script::Common;) {
        auto [code, bytes] = CharacterAt(text, at);
        script = ScriptOf(code);
        at += std::size_t(bytes);
    }
    return script;
}

bool IsInvisible(char32_t code) {
    return code == 0xad || IsIn(code, 0x200b, 0x200f) || IsIn(code, 0x2060, 0x2064) || IsIn(code, 0xfe00, 0xfe0f) ||
           code == 0xfeff;
}

std::size_t NextCaret(std::string_view text, std::size_t at) {
    if (at >= text.size()) return text.size();
    Character last = CharacterAt(text, at);
    at += last.bytes;
    while (at < text.size()) {
        Character next = CharacterAt(text, at);
        bool isJoined = (last.code == kVirama && ScriptOf(next.code) == Script::Devanagari) || last.code == kJoiner;
        if (!isJoined && !IsMark(next.code)) break;
        at += next.bytes;
        last = next;
    }
    return at;
}

std::size_t PreviousCaret(std::string_view text, std::size_t at) {
    std::size_t before = 0;
    for (std::size_t next = 0; next < at; next = NextCaret(text, next)) before = next;
    return before;
}

std::size_t CountCharacters(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t at = 0; at < text.size(); at = NextCaret(text, at)) ++count;
    return count;
}

}  // namespace engine
