#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "tools/workbench/Commands.h"
#include "tools/workbench/Stage.h"

namespace workbench {

int Pages(Options options) {
    options.End();
    Stage stage({.width = 108, .height = 192});
    auto& assets = engine::The<engine::Assets>();
    for (auto& key : assets.Keys<engine::Template>()) {
        const auto element = engine::The<engine::Loop>().Await(assets.Load<engine::Template>(key));
        if (element && element->IsPage()) fmt::print("{}\n", key);
    }
    return 0;
}

}  // namespace workbench
