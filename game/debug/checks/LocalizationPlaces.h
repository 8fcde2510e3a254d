// Where the texts of the game show, and how much room they have there: for the asset check, and for the sheets that
// `./workbench texts` draws.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Text.h"
#include "engine/scene/Template.h"
#include "game/config/TableText.h"
#include "game/framework/core/AssetCheck.h"

namespace Taplo {

struct TextPlace {
    static constexpr std::array<std::string_view, 6> kLanguages{"mEn", "mId", "mBr", "mMx", "mRu", "mIn"};
    // What can be read at arm's length, in canvas units. A number alone, as on a badge, is easier to read than words.
    static constexpr float kLeastWords = 34, kLeastNumber = 30;

    std::shared_ptr<TableLine> text;  // null for what is the same in all languages, such as a number
    std::string name;                 // "button 552x118", or what shows it
    engine::TextStyle style;
    engine::Vec2 room;
    float scale = 1;         // of the element that shows it
    std::string value = "";  // the longest that code puts there: in place of {0}, or of all

    std::span<const std::string_view> Languages() const { return std::span(kLanguages).first(text ? kLanguages.size() : 1); }
    std::string Sample(std::string_view language) const;  // with values
    // What is wrong with the text there, in the language of the column: file, line and fault. Empty when it is fine.
    std::string FaultOf(std::string_view language, const engine::TextLayout& layout) const;
};

class TextPlaces {
public:
    // Reads all files of texts, all pages and all skeletons. What they lack goes to the report; what only shows in a place is for
    // FaultOf.
    explicit TextPlaces(AssetReport& report);

    const std::vector<TextPlace>& All() const { return _places; }
    // Whether a text that shows somewhere else has translations.
    bool Use(const std::string& text) { return _unused.erase(text) > 0 || _texts.contains(text); }
    const std::map<std::string, std::shared_ptr<TableLine>>& Unused() const { return _unused; }

private:
    void ReadFile(const std::string& key);
    void AddPlaceOf(const std::shared_ptr<TableLine>& text);
    void ReadPage(const std::string& key, engine::SceneObject& parent);
    void ReadElement(const engine::Template::Element& element, const engine::SceneObject& built);
    void ReadSkeleton(const std::string& key);
    void AddShown(const std::string& text, TextPlace place);
    void AddExample(const std::string& text, TextPlace place);

    AssetReport& _report;
    std::map<std::string, std::shared_ptr<TableLine>> _texts, _unused;
    std::vector<TextPlace> _places;
};

}  // namespace Taplo
