#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "tools/workbench/Commands.h"

namespace workbench {

int Pages(Options options) {
    options.End();
    Stage stage(108, 192);
    auto& assets = engine::The<engine::Assets>();
    for (auto& key : assets.Keys<engine::Template>()) {
        const auto element = Await(assets.Load<engine::Template>(key));
        if (!element) continue;
        for (auto& component : element->Root().components)
            if (const auto* type = engine::ComponentType::Find(component.type); type && type->isPage) fmt::print("{}\n", key);
    }
    return 0;
}

}  // namespace workbench
