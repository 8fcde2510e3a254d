#include "engine/ui/Label.h"

#include <cmath>

#include "engine/core/NumberText.h"
#include "engine/draw/Painter.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "engine/ui/TextStyles.h"

namespace engine {

namespace {

const auto type = [] {
    auto description = Describe<Label>("Label").Is<Graphic>().Field("translates", &Label::translates);
    auto& fields = EntryOf(typeid(Label)).fields;
    fields["text"] = detail::MakeSetter<std::string>([](Component& component, const std::string& text) {
        auto& label = static_cast<Label&>(component);
        label.SetText(text);
        if (Label::onFileText) Label::onFileText(label);
    });
    for (auto& key : TextStyleKeys()) {
        auto read = [read = key.read](const Attribute& from) -> Assignment {
            return [change = read(from)](Component& label) { change(static_cast<Label&>(label).EditStyle()); };
        };
        fields[std::string(key.name)] = {read, key.needs};
    }
    return description;
}();

}  // namespace

void Label::SetText(std::string_view text) {
    _number.reset();
    Show(text);
}

void Label::SetNumber(std::int64_t value, std::string_view sign) {
    _number = value;
    _sign = sign;
    Show(NumberText(value, sign));
}

void Label::RefreshNumber() {
    if (_number) Show(NumberText(*_number, _sign));
}

void Label::Show(std::string_view text) {
    if (text == _text) return;
    _text = text;
    Change();
}

TextStyle& Label::EditStyle() {
    Change();
    return _style;
}

void Label::Change() {
    _laidVersion = _measuredVersion = 0;
    _isBeingDrawn = false;
}

Box Label::LocalRect() const { return Rect() ? Rect()->LocalRect() : Box(); }

Vec2 Label::PreferredSize() const {
    auto& painter = The<TextPainter>();
    const float width = _style.wraps ? LocalRect().Width() : 0;
    if (_measuredVersion != painter.Version() || _measuredWidth != width) {
        _preferred = painter.Measure(_text, _style, width);
        _measuredVersion = painter.Version();
        _measuredWidth = width;
    }
    return _preferred;
}

const TextLayout& Label::Layout() const {
    if (!IsLaid()) {
        MarkLaid();  // first: a text that cannot be drawn fails once, and not in every frame
        The<TextPainter>().Lay(_text, _style, _laidSize, _layout);
    }
    return _layout;
}

bool Label::IsLaid() const { return _laidVersion == The<TextPainter>().Version() && _laidSize == LocalRect().Size(); }

void Label::MarkLaid() const {
    _laidVersion = The<TextPainter>().Version();
    _laidSize = LocalRect().Size();
}

bool Label::Prepare() {
    auto& painter = The<TextPainter>();
    if (IsLaid()) return true;
    if (_isBeingDrawn && painter.IsDrawing()) return false;
    _isBeingDrawn = !painter.LayIfDrawn(_text, _style, LocalRect().Size(), _layout);
    if (!_isBeingDrawn) MarkLaid();
    return !_isBeingDrawn;
}

void Label::Paint(Painter& painter, const Color& tint) {
    auto& runs = Layout().runs;
    const Vec2 middle = LocalRect().Center();
    Placement place = Object().World() * Placement{1, 0, 0, 1, middle.x, middle.y};

    // A text that rests stands on whole pixels, which keeps it crisp; one that moves glides.
    const Placement& view = painter.View();
    const Placement onScreen = view * place;
    const Vec2 pixel = onScreen.Position();
    const bool isUpright =
        onScreen.b == 0 && onScreen.c == 0 && std::abs(onScreen.a - The<TextPainter>().PixelsPerUnit()) < 1e-3f;
    if (isUpright && pixel == _lastPixel) {
        place.tx += (std::round(pixel.x) - pixel.x) / view.a;
        place.ty += (std::round(pixel.y) - pixel.y) / view.d;
    }
    _lastPixel = pixel;

    const bool isGray = material && material->isGray;
    for (auto& [texture, uv, box, color] : runs) {
        painter.Quad(texture.get(), place * box, uv, (isGray ? color.Gray() : color) * tint);
    }
}

// Texts may reach beyond their rectangle: those that neither wrap nor shrink, marks over and under the letters, shadows.
Box Label::WorldBounds() const {
    const Box rect = LocalRect();
    const Vec2 text = _layout.size;
    const float edge = _style.size / 2 + _style.outlineWidth + _style.shadowOffset.Length();
    Vec2 beyond{text.x > rect.Width() ? text.x : 0, text.y > rect.Height() ? text.y : 0};
    beyond += {edge, edge};
    return Box::Holding(Object().World() * Box{rect.min - beyond, rect.max + beyond});
}

}  // namespace engine
