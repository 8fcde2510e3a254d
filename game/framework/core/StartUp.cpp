#include "game/framework/core/StartUp.h"

namespace Taplo {

StartUp::Steps& StartUp::All() {
    static Steps steps;
    return steps;
}

engine::Task<> StartUp::RunAll(StartStep step) {
    for (auto& run : All()[std::size_t(step)]) co_await run();
}

}  // namespace Taplo
