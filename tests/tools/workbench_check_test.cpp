// Guards that the check of the assets names every mistake, also when the game cannot start because of one of them.
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/platform/Variable.h"
#include "game/tilematch/rules/LevelRules.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/TempFolder.h"
#include "tests/engine/TextFontFolder.h"
#include "tools/workbench/Commands.h"

namespace workbench {

TEST(CheckTest, NoMistakeEndsOrHidesTheOthers) {
    TempFolder folder;
    std::filesystem::create_directory_symlink(std::filesystem::absolute(TextFontFolder()), folder.path / "fonts");
    const std::pair<std::string, std::string> files[] = {
        {"GameScene/Main.page", "Main\n  + Nothing\n"},
        {"Shop/Broken.page", "Broken size=wide\n"},
        {"Broken.skeleton", "Broken\n"},
        {"Endless.particles", "Endless\n  snow\n    + birth rate=1000000000\n    + look picture=Kit/snow\n"},
        {"Dador/Cfgs/ShopCfg.table", "mId  mPrice\n1  99999999999\n"},
        {"Dador/Settings/PageSettings.json", "{\"uiLayer\": 3000000000}"},
        {"TileMatchGame/MapConfigs/7.map", "{}"},
        {fmt::format("TileMatchGame/MapConfigs/{}.map", Taplo::kMapCount + 1), "{}"},
        {"Kit.atlas", "{}"},
    };
    for (auto& [file, text] : files) folder.Write(file, text);

    const engine::Variable assets("PLUMORA_ASSETS", folder.path);
    const LogWatch log(engine::LogLevel::Error);
    testing::internal::CaptureStderr();
    const int result = Check(Options({}));
    std::string told = testing::internal::GetCapturedStderr();
    for (auto& line : log.lines) told += line + "\n";
    EXPECT_EQ(result, 1);
    for (auto& [file, text] : files) {
        const std::string key = file.substr(0, file.rfind('.'));
        EXPECT_NE(told.find(key), std::string::npos) << file << " is not named in:\n" << told;
    }
}

}  // namespace workbench
