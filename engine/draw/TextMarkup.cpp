#include "engine/draw/TextMarkup.h"

#include <algorithm>

#include "engine/core/Number.h"
#include "engine/scene/Attribute.h"

namespace engine {

void TextMarkup::Start(const Color& color, float size) {
    _plain = _now = {color, size, false};
    _open.clear();
}

std::size_t TextMarkup::Read(std::string_view text, std::size_t at) {
    if (text[at] != '<') return 0;
    std::size_t end = text.find('>', at);
    if (end == text.npos) return 0;
    std::string_view tag = text.substr(at + 1, end - at - 1);

    constexpr std::pair<std::string_view, Kind> kEnds[] = {{"/color", Kind::Color}, {"/size", Kind::Size}, {"/b", Kind::Bold}};
    for (auto [name, kind] : kEnds) {
        if (tag != name) continue;
        auto last = std::find_if(_open.rbegin(), _open.rend(), [&](const Mark& mark) { return mark.kind == kind; });
        if (last == _open.rend()) return 0;
        _open.erase(std::next(last).base());
        Update();
        return end + 1 - at;
    }
    Mark mark;
    if (!ReadStart(tag, mark)) return 0;
    _open.push_back(mark);
    Update();
    return end + 1 - at;
}

bool TextMarkup::ReadStart(std::string_view tag, Mark& mark) {
    const auto value = tag.substr(std::min(tag.size(), tag.find('=') + 1));
    if (tag == "b") {
        mark = {Kind::Bold, {.isBold = true}};
        return true;
    }
    if (tag.starts_with("size=")) {
        mark.kind = Kind::Size;
        return ReadNumber(value, mark.look.size) && mark.look.size > 0 && mark.look.size < 1000;
    }
    mark.kind = Kind::Color;
    return tag.starts_with("color=") && ReadHexColor(value, mark.look.color);
}

void TextMarkup::Update() {
    _now = _plain;
    for (auto& [kind, look] : _open) {
        if (kind == Kind::Color) _now.color = look.color;
        if (kind == Kind::Size) _now.size = look.size;
        if (kind == Kind::Bold) _now.isBold = true;
    }
}

}  // namespace engine
