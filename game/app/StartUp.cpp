#include "game/app/StartUp.h"

#include <array>
#include <utility>
#include <vector>

namespace Taplo {

namespace {

std::vector<std::function<engine::Task<>()>>& StepsOf(StartStep step) {
    static std::array<std::vector<std::function<engine::Task<>()>>, std::size_t(StartStep::Count)> steps;
    return steps[std::size_t(step)];
}

}  // namespace

void StartUp::Enter(StartStep step, std::function<engine::Task<>()> run) { StepsOf(step).push_back(std::move(run)); }

engine::Task<> StartUp::RunAll(StartStep step) {
    for (auto& run : StepsOf(step)) co_await run();
}

}  // namespace Taplo
