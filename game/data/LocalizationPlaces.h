// Where the texts of the game show, and how much room they have there: for the asset check, and for the sheets that
// `./workbench texts` draws.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Text.h"
#include "engine/scene/Template.h"
#include "game/config/TableText.h"
#include "game/framework/core/AssetCheck.h"

namespace Taplo {

struct TextPlace {
    std::shared_ptr<TableLine> text;
    std::string name;  // "button 552x118", or what shows it
    engine::TextStyle style;
    engine::Vec2 room;

    std::string Sample(std::string_view language) const;  // with values
    // What is wrong with the text there, in the language of the column: file, line and fault. Empty when it is fine.
    std::string FaultOf(std::string_view language, const engine::TextLayout& layout) const;
};

class TextPlaces {
public:
    static constexpr std::array<std::string_view, 6> kLanguages{"mEn", "mId", "mBr", "mMx", "mRu", "mIn"};

    // Reads all files of texts, all pages and all skeletons. What they lack goes to the report; what only shows in a place is for
    // FaultOf.
    explicit TextPlaces(AssetReport& report);

    const std::vector<TextPlace>& All() const { return _places; }
    bool Has(const std::string& key) const { return _texts.contains(key); }

private:
    void ReadFile(const std::string& key);
    void AddPlaceOf(const std::shared_ptr<TableLine>& text);
    void ReadPage(const std::string& key, engine::SceneObject& parent);
    void ReadElement(const engine::Template::Element& element, const engine::SceneObject& built);
    void ReadSkeleton(const std::string& key);
    void AddShown(const std::string& text, std::string place, const engine::TextStyle& style, engine::Vec2 room);

    AssetReport& _report;
    std::map<std::string, std::shared_ptr<TableLine>> _texts;
    std::vector<TextPlace> _places;
};

}  // namespace Taplo
