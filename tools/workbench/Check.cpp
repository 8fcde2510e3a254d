#include <fmt/format.h>

#include "game/framework/core/AssetCheck.h"
#include "tools/workbench/Commands.h"
#include "tools/workbench/Stage.h"

namespace workbench {

int Check(Options options) {
    options.End();
    // What the game itself finds wrong while it loads and opens things is a mistake too.
    const ErrorCount errors;
    std::size_t mistakes = 0;

    Stage stage;
    stage.WaitForGame();
    std::string counts;
    for (auto& check : Taplo::AssetCheck::All()) {
        Taplo::AssetReport report;
        check.run(report);
        for (auto& mistake : report.mistakes) fmt::print(stderr, "{}\n", mistake);
        mistakes += report.mistakes.size();
        counts += fmt::format("{}{} {}", counts.empty() ? "" : ", ", report.read, check.subject);
    }
    mistakes += std::size_t(errors);
    fmt::print("checked: {}; {} mistakes\n", counts, mistakes);
    return mistakes == 0 ? 0 : 1;
}

}  // namespace workbench
