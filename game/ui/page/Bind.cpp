#include "game/ui/page/Bind.h"

namespace Taplo {

static std::string Numbered(std::string_view path, int index) {
    std::string numbered(path);
    for (std::size_t open = 0; (open = numbered.find('{', open)) != std::string::npos;) {
        const std::size_t close = numbered.find('}', open);
        const int first = std::stoi(numbered.substr(open + 1));
        numbered.replace(open, close + 1 - open, std::to_string(first + index));
    }
    return numbered;
}

static std::string Listed(const std::vector<MissingElement>& elements) {
    std::string text;
    for (auto& [page, path, field, type] : elements)
        text += (text.empty() ? "" : "\n") + page + ": the template has no " + type + " at '" + path + "' for " + field;
    return text;
}

ElementsMissing::ElementsMissing(std::vector<MissingElement> elements)
    : std::runtime_error(Listed(elements)), elements(std::move(elements)) {}

namespace detail {

engine::SceneObject* Binder::Find(std::string_view path, int index) const {
    if (path.find('{') == std::string_view::npos) return _owner.Object().Find(path);
    return _owner.Object().Find(Numbered(path, index));
}

void Binder::Miss(std::string_view path, int index, std::string_view field, std::string_view type) {
    _missing.push_back({std::string(_page), Numbered(path, index), std::string(field), std::string(type)});
}

void Binder::Finish() {
    if (!_missing.empty()) throw ElementsMissing(std::move(_missing));
}

}  // namespace detail

}  // namespace Taplo
