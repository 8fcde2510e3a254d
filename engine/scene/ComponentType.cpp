#include "engine/scene/ComponentType.h"

#include <algorithm>

namespace engine {

namespace {

using Types = std::map<std::type_index, ComponentType>;

Types& AllTypes() {
    static Types types;
    return types;
}

const ComponentType* TypeOf(std::type_index type) {
    const auto found = AllTypes().find(type);
    return found == AllTypes().end() ? nullptr : &found->second;
}

}  // namespace

SceneObject& FindReferred(const Attribute& from, Component& component) {
    if (SceneObject* found = component.Object().Find(from.value)) return *found;
    from.Fail("there is no element '" + from.value + "' seen from '" + component.Object().Name() + "'");
}

// --- Types ---

ComponentType& EntryOf(std::type_index type) { return AllTypes()[type]; }

const ComponentType* ComponentType::Find(std::string_view name) {
    for (auto& [index, type] : AllTypes())
        if (type.name == name) return &type;
    return nullptr;
}

std::vector<const ComponentType*> ComponentType::All() {
    std::vector<const ComponentType*> all;
    for (auto& [index, type] : AllTypes())
        if (!type.name.empty()) all.push_back(&type);
    std::ranges::sort(all, {}, [](auto* type) -> const std::string& { return type->name; });
    return all;
}

const ComponentType::Setter* ComponentType::FindField(std::string_view key) const {
    if (const auto own = fields.find(key); own != fields.end()) return &own->second;
    for (auto& base : bases)
        if (auto* type = TypeOf(base))
            if (auto* setter = type->FindField(key)) return setter;
    return nullptr;
}

std::vector<std::string> ComponentType::FieldNames() const {
    std::vector<std::string> names;
    for (auto& [key, setter] : fields) names.push_back(key);
    for (auto& base : bases)
        if (auto* type = TypeOf(base))
            for (auto& name : type->FieldNames()) names.push_back(name);
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

}  // namespace engine
