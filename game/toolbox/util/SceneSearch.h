// Finding objects below another one, child by child, each with its own children first.
#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Taplo {

// Capital letters make no difference here, except where it says so.
struct TransformSearch {
    template <class T>
    static std::vector<T*> ChildComponents(const engine::SceneObject& parent) {
        std::vector<T*> all;
        for (auto* child : parent.Children())
            if (T* found = child->Get<T>()) all.push_back(found);
        return all;
    }

    static engine::SceneObject* FindByName(const engine::SceneObject& parent, std::string_view name);
    static engine::SceneObject* FindByPrefix(const engine::SceneObject& parent, std::string_view prefix);
    // What lies below a match is not searched.
    static std::vector<engine::SceneObject*> FindAllByPrefix(const engine::SceneObject& parent, std::string_view prefix);
    // The children beside the first match that start with exactly this prefix, the match included.
    static std::vector<engine::SceneObject*> SiblingsByPrefix(const engine::SceneObject& parent, std::string_view prefix,
                                                              bool activeOnly);
    static int CountChildren(const engine::SceneObject& parent, bool includeInactive);
};

struct TransformFind {
    static engine::SceneObject* FindExact(engine::SceneObject& root, std::string_view name);  // the root itself first
};

}  // namespace Taplo
