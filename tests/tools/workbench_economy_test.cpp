// Guards that the page on the economy says what the tables and rules say.
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>

#include "game/config/Economy.h"
#include "tools/workbench/Earnings.h"
#include "tools/workbench/Stage.h"

namespace workbench {

TEST(EconomyTest, ThePageHoldsTheFiguresOfTheTables) {
    Stage stage;
    stage.WaitForGame();
    const Earnings earnings;
    std::ifstream file("assets/tables/ECONOMY.md");
    const std::string page(std::istreambuf_iterator(file), {});
    EXPECT_NE(page.find(earnings.Text()), std::string::npos) << "'./workbench economy' prints what ECONOMY.md has to hold:\n"
                                                             << earnings.Text();
    EXPECT_NEAR(earnings.Of(180, false) / 3, Taplo::Economy::kHourOfPlay, 0.1 * Taplo::Economy::kHourOfPlay);
}

}  // namespace workbench
