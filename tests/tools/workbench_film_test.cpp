// Guards what a film's script means, and that its mistakes are found where they stand.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/platform/Variable.h"
#include "engine/scene/ComponentType.h"
#include "game/app/Game.h"
#include "tests/engine/TempFolder.h"
#include "tools/workbench/Commands.h"
#include "tools/workbench/Script.h"

namespace workbench {

TEST(ScriptTest, EachLineIsADeedAndItsWords) {
    std::string read;
    for (auto& line : ReadScript("# A note\n"
                                 "\n"
                                 "  open Shop/UIShop   [\"two words\", 3]  # and another one\n"
                                 "film 1.5\n"
                                 "film tap buy_btn\r\n"
                                 "type half #1"))
        read += fmt::format("{}{} {}: {}\n", line.number, line.isFilmed ? " filmed" : "", line.deed, line.words.Rest());
    EXPECT_EQ(read,
              "3 open: Shop/UIShop [\"two words\", 3]\n"
              "4 filmed wait: 1.5\n"
              "5 filmed tap: buy_btn\n"
              "6 type: half\n");
}

class FilmTest : public testing::Test {
protected:
    // What went wrong; empty when nothing did.
    std::string Film(const std::string& script) {
        folder.Write("script", script);
        try {
            const int result = workbench::Film(Options({folder.path / "script", folder.path / "film", "--size", "270x480"}));
            return result == 0 ? "" : "the game logged errors";
        } catch (const engine::FileMistake& mistake) {
            return std::string(mistake.what()).substr(std::string(folder.path / "").size());
        }
    }

    TempFolder folder;
};

TEST_F(FilmTest, TakesAPictureOfEveryFrameWhileAPlayerActs) {
    EXPECT_EQ(Film("start\n"
                   "open TileMatchGame/UIPause\n"
                   "film 0.1\n"
                   "picture pause\n"),
              "");
    const auto pictures = std::distance(std::filesystem::directory_iterator(folder.path / "film"), {});
    EXPECT_EQ(pictures, 6 + 1);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "film/pause.png"));
}

// The script that explains what scripts can say.
TEST_F(FilmTest, TheExampleWorks) {
    std::ifstream header("tools/workbench/Script.h");
    std::string script, line;
    while (std::getline(header, line) && line.starts_with("//"))
        if (line.starts_with("//     ")) script += line.substr(2) + "\n";
    EXPECT_EQ(Film(script), "");
    EXPECT_TRUE(std::filesystem::exists(folder.path / "film/widgets.png"));
}

TEST_F(FilmTest, AMistakeNamesItsLine) {
    EXPECT_TRUE(Film("wait 0\n\njump high").starts_with("script:3: 'jump' is none of: adverts, "));
    EXPECT_EQ(Film("wait long"), "script:1: a time needs a number from 0 on, not 'long'");
    EXPECT_EQ(Film("wait 1 2"), "script:1: this command does not know 2");
    EXPECT_EQ(Film("open No/Page"), "script:1: there is no page 'No/Page'");
    EXPECT_EQ(Film("tap no_btn"), "script:1: no page shows 'no_btn'");
}

TEST_F(FilmTest, APageThatNeverGoesIsNotWaitedForWithoutEnd) {
    const TempFolder assets;
    constexpr const char* kPage = "Debug/UIWidgets.page";
    std::filesystem::copy(Taplo::Game::AssetFolder(), assets.path, std::filesystem::copy_options::recursive);
    std::string page = assets.Read(kPage);
    const std::string way = " tag=leadsOn";
    page.erase(page.find(way), way.size()).replace(page.find("clock_img "), 10, "clock_img tag=leadsOn ");
    assets.Write(kPage, page);
    const engine::Variable folder("PLUMORA_ASSETS", assets.path);
    EXPECT_EQ(Film("open Debug/UIWidgets\nplay 1"), "script:2: nothing comes of it");
}

}  // namespace workbench
