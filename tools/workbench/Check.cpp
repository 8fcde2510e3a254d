#include <fmt/format.h>

#include "engine/core/Log.h"
#include "game/app/AssetCheck.h"
#include "tools/workbench/Commands.h"

namespace workbench {

int Check(Words) {
    // What the game itself finds wrong while it loads and opens things is a mistake too.
    int errors = 0;
    int listener = engine::AddLogListener([&](const engine::LogLine& line) { errors += line.level == engine::LogLevel::Error; });

    Stage stage;
    stage.WaitForGame();
    std::string counts;
    for (auto& check : Taplo::AssetCheck::All()) {
        Taplo::AssetReport report;
        check.run(report);
        for (auto& mistake : report.mistakes) fmt::print(stderr, "{}\n", mistake);
        errors += int(report.mistakes.size());
        counts += fmt::format("{}{} {}", counts.empty() ? "" : ", ", report.read, check.subject);
    }
    engine::RemoveLogListener(listener);
    fmt::print("checked: {}; {} mistakes\n", counts, errors);
    return errors == 0 ? 0 : 1;
}

}  // namespace workbench
