#include "game/data/LocalizationPlaces.h"

#include <algorithm>
#include <cstdio>

#include "engine/anim/Skeleton.h"
#include "engine/assets/Assets.h"
#include "engine/scene/RectLayout.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextStyles.h"
#include "game/config/I18NCfg.h"
#include "game/data/LocalizationText.h"

namespace Taplo {

using engine::SceneObject;
using engine::The;

namespace {

constexpr engine::Vec2 kSmallestScreen{961, 1920};  // in canvas units: 9 by 21 is the narrowest, 9 by 16 the lowest

std::string PlaceOf(const engine::Attribute& value) { return fmt::format("{}:{}: ", value.file, value.line); }

}  // namespace

std::string TextPlace::Sample(std::string_view language) const {
    return FillText(text->At(language).value, "1,000", "1,000", "1,000");
}

std::string TextPlace::FaultOf(std::string_view language, const engine::TextLayout& layout) const {
    const auto& value = text->At(language);
    const char* const fault = layout.hasMissingLetters ? "has letters that are in none of the fonts"
                              : layout.isCutOff        ? "does not fit"
                                                       : nullptr;
    return fault ? fmt::format("{}{} '{}' {}: {}", PlaceOf(value), language, value.value, fault, name) : std::string();
}

TextPlaces::TextPlaces(AssetReport& report) : _report(report) {
    for (auto& key : The<engine::Assets>().Keys<I18NCfg>()) ReadFile(key);

    // Elements that are never switched on are built and measured, but nothing in them runs.
    SceneObject& stage = SceneObject::Create("Texts");
    stage.SetActive(false);
    stage.Add<engine::RectLayout>().SetSize(kSmallestScreen);
    for (auto& key : The<engine::Assets>().Keys<engine::Template>()) ReadPage(key, stage);
    stage.Destroy();
    for (auto& key : The<engine::Assets>().Keys<engine::Skeleton>()) ReadSkeleton(key);
}

void TextPlaces::ReadFile(const std::string& key) {
    const std::string file = key + I18NCfg::kExtension;
    try {
        for (auto& text : ReadTexts(The<engine::Assets>().ReadText(file).value_or(""), file)) {
            const auto& name = text->At("mKey");
            const auto [known, isNew] = _texts.emplace(name.value, text);
            if (isNew)
                AddPlaceOf(text);
            else
                _report.Mistake(PlaceOf(name) + "'" + name.value + "' stands here twice, first at " + known->second->PlaceOf());
        }
    } catch (const engine::FileMistake& mistake) {
        _report.Mistake(mistake.what());
    }
}

// "@ button 552x118" stands in the file above the text.
void TextPlaces::AddPlaceOf(const std::shared_ptr<TableLine>& text) {
    const auto& type = text->At("mType");
    const std::size_t blank = type.value.find(' ');
    TextPlace place{text, type.value, {}, {}};
    const auto style = engine::NamedTextStyles().find(type.value.substr(0, blank));
    if (style == engine::NamedTextStyles().end() || blank == type.value.npos ||
        std::sscanf(type.value.c_str() + blank, "%fx%f", &place.room.x, &place.room.y) != 2) {
        _report.Mistake(PlaceOf(type) + "'" + text->At("mKey").value +
                        "' needs a line like '@ button 552x118' above it: a style of text.styles, and its room");
        return;
    }
    place.style = style->second;
    _places.push_back(std::move(place));
}

void TextPlaces::ReadPage(const std::string& key, SceneObject& parent) {
    try {
        if (const auto page = The<engine::Assets>().LoadNow<engine::Template>(key))
            ReadElement(page->Root(), page->Build(&parent));
    } catch (const std::exception&) {
        // The check of the pages tells.
    }
}

void TextPlaces::ReadElement(const engine::Template::Element& element, const SceneObject& built) {
    const auto line = std::ranges::find(element.components, "Label", &engine::Template::ComponentLine::type);
    const auto* label = built.Get<engine::Label>();
    if (line != element.components.end() && label && label->translates && LocalizationText::HasWords(label->Text())) {
        const auto& said = *std::ranges::find(line->attributes, "text", &engine::Attribute::key);
        const engine::Vec2 room = label->Rect() ? label->Rect()->Size() : engine::Vec2();
        AddShown(label->Text(), PlaceOf(said) + built.Name(), label->Style(), room);
    }
    for (std::size_t i = 0; i < element.children.size(); ++i) ReadElement(element.children[i], *built.Children()[i]);
}

void TextPlaces::ReadSkeleton(const std::string& key) {
    const auto skeleton = The<engine::Assets>().LoadNow<engine::Skeleton>(key);
    if (!skeleton) return;  // the log tells why
    for (auto& part : skeleton->Parts())
        if (LocalizationText::HasWords(part.text))
            AddShown(part.text, fmt::format("{}{}: {}", key, engine::Skeleton::kExtension, part.name), part.style, part.box);
}

void TextPlaces::AddShown(const std::string& text, std::string place, const engine::TextStyle& style, engine::Vec2 room) {
    if (const auto known = _texts.find(text); known != _texts.end())
        _places.push_back({known->second, std::move(place), style, room});
    else
        _report.Mistake(place + ": '" + text + "' has no translations in assets/texts");
}

}  // namespace Taplo
