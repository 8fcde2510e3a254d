// A large picture that the workbench puts together itself, on the window of a stage as large as the sheet.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace workbench {

class Sheet {
public:
    explicit Sheet(const engine::Color& ground);
    engine::Vec2 Size() const;  // pixels; places count from the lower left corner

    void Write(std::string_view text, engine::Vec2 middle, float size = 24);
    void Save(const std::string& file);  // ends it
};

// "texts.png", "texts-2.png"...
std::string NumberedFile(std::string file, int number);

// A film at a glance: forty pictures a sheet, made smaller, each above its caption.
struct FilmPicture {
    std::string file, caption;
};
void SaveFilmSheets(std::span<const FilmPicture> pictures, const std::string& file);

}  // namespace workbench
