// Guards that nobody is locked in: on every device, each page has a way out that can be seen and reached.
#include <gtest/gtest.h>

#include "engine/app/Loop.h"
#include "tests/tools/Life.h"
#include "tools/workbench/Player.h"

namespace workbench {
namespace {

class DevicesTest : public testing::TestWithParam<StageSettings> {};

}  // namespace

TEST_P(DevicesTest, EveryPageHasAWayOut) {
    constexpr float kPatience = 20, kLook = 0.1f, kCome = 0.7f;  // seconds
    Stage stage(GetParam());
    stage.WaitForGame();
    auto& loop = engine::The<engine::Loop>();
    for (const std::string& path : PagePaths()) {
        SCOPED_TRACE(path);
        const auto page = loop.Await(stage.Open(path, "[]"));
        if (!page || !page->IsAboveGame()) continue;
        loop.StepUntil([] { return false; }, kCome);  // while it grows, its cross lies lower
        const auto isOut = [&] {
            const auto* top = CoveringPage();  // it may have opened another one
            return !page || page->IsClosed() || (top && LeadOn(*top));
        };
        EXPECT_TRUE(loop.StepUntil(isOut, kPatience, kLook));
        for (auto* open : ShownPages())
            if (open->IsAboveGame()) open->Close();
        loop.Step(kLook);
    }
}
INSTANTIATE_TEST_SUITE_P(All, DevicesTest, testing::ValuesIn(Devices()));

}  // namespace workbench
