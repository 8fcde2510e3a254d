#include "engine/anim/PictureFile.h"

#include <algorithm>
#include <set>

#include "engine/scene/RectLayout.h"
#include "engine/scene/TemplateText.h"

namespace engine {

std::vector<std::string> PictureFile::Atlases() const {
    std::set<std::string> all;
    for (auto& name : _names)
        for (auto& atlas : AtlasOfPicture(name)) all.insert(atlas);
    return {all.begin(), all.end()};
}

void PictureFile::FindPictures() {
    Mistakes mistakes;
    for (std::size_t i = 0; i < _names.size(); ++i) mistakes.Try([&] { ReadValue(_names[i], _pictures[i]); });
    mistakes.ThrowIfAny();
}

int PictureFile::AddPicture(const Attribute& name) {
    const auto known = std::ranges::find(_names, name.value, &Attribute::value);
    if (known != _names.end()) return int(known - _names.begin());
    AtlasOfPicture(name);  // complains about a name that cannot be one
    _names.push_back(name);
    _pictures.emplace_back();
    return int(_names.size()) - 1;
}

Box VisibleBox(const Sprite& picture, Vec2 pivot) {
    const Vec2 corner = -(picture.size * pivot);
    return {corner + Vec2{picture.trim.x, picture.trim.y}, corner + picture.size - Vec2{picture.trim.z, picture.trim.w}};
}

Placement MiddleOf(const Component& component) {
    const Vec2 middle = component.Rect() ? component.Rect()->LocalRect().Center() : Vec2{};
    return component.Object().World() * Placement{1, 0, 0, 1, middle.x, middle.y};
}

}  // namespace engine
