#include <cstdio>

#include "tools/workbench/Commands.h"
#include "tools/workbench/Earnings.h"
#include "tools/workbench/Stage.h"

namespace workbench {

int Economy(Options options) {
    options.End();
    Stage stage;
    stage.WaitForGame();
    std::fputs(Earnings().Text().c_str(), stdout);
    return 0;
}

}  // namespace workbench
