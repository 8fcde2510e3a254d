#include <fmt/format.h>

#include "tools/workbench/Commands.h"
#include "tools/workbench/Stage.h"

namespace workbench {

int Pages(Options options) {
    options.End();
    const Stage stage({.width = 108, .height = 192});
    for (auto& path : PagePaths()) fmt::print("{}\n", path);
    return 0;
}

}  // namespace workbench
