// Guards that the installed game starts from any folder, also after its own was moved, and holds nothing of the testers' tools.
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "tests/engine/TempFolder.h"

namespace {

namespace fs = std::filesystem;

bool Install(const fs::path& folder) {
    const std::string build = fs::read_symlink("/proc/self/exe").parent_path();
    return std::system(("cmake --install '" + build + "' --prefix '" + folder.string() + "' > /dev/null").c_str()) == 0;
}

std::string Content(const fs::path& file) {
    if (!fs::is_regular_file(file)) return "";
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

TEST(InstallTest, TheGameStartsFromWhereverItWasMoved) {
    const TempFolder folder, saves;
    ASSERT_TRUE(Install(folder.path / "first"));
    fs::rename(folder.path / "first", folder.path / "moved");

    const std::string program = folder.path / "moved/bin/plumora";
    const pid_t game = fork();
    if (game == 0) {
        unsetenv("PLUMORA_ASSETS");
        setenv("XDG_DATA_HOME", saves.path.c_str(), 1);
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        if (chdir("/") == 0) execl(program.c_str(), "plumora", nullptr);
        _exit(127);
    }
    // The game writes this record while its loading page shows, so its first pictures have been drawn.
    int status = 0;
    bool isRunning = true;
    for (int tenths = 0; isRunning && tenths < 600 && !fs::exists(saves.path / "Plumora/GameSaveData/TileMatchGameData");
         ++tenths) {
        usleep(100'000);
        isRunning = waitpid(game, &status, WNOHANG) == 0;
    }
    ASSERT_TRUE(isRunning) << "it ended by itself with " << status;
    kill(game, SIGTERM);
    waitpid(game, &status, 0);
    EXPECT_EQ(status, 0);
    EXPECT_TRUE(fs::exists(saves.path / "Plumora/GameSaveData/TileMatchGameData"));
    for (const auto& file : fs::recursive_directory_iterator(saves.path))
        EXPECT_FALSE(file.path().filename().string().starts_with("log")) << "players' games keep no log";
}

// Menus leave out what they do not find, and a new ~/.local/bin is nowhere they look.
TEST(InstallTest, TheMenuFindsTheGameInAnyFolder) {
    const TempFolder folder;
    const fs::path place = folder.path / "my games";
    ASSERT_TRUE(Install(place));
    EXPECT_TRUE(fs::exists(place / "bin/plumora"));
    const std::string entry = Content(place / "share/applications/plumora.desktop");
    EXPECT_NE(entry.find("\nExec=\"" + (place / "bin/plumora").string() + "\"\n"), entry.npos) << entry;
}

TEST(InstallTest, NothingOfAnOlderVersionStays) {
    const TempFolder folder;
    folder.Write("share/plumora/Dador/Cfgs/I18NCfg/Older.texts", "Shop\n  id  Pasar\n");
    ASSERT_TRUE(Install(folder.path));
    EXPECT_FALSE(fs::exists(folder.path / "share/plumora/Dador/Cfgs/I18NCfg/Older.texts"));
    EXPECT_TRUE(fs::exists(folder.path / "share/plumora/Dador/Cfgs/I18NCfg"));
}

// By the names of files, classes and elements, and by the words that they show. Without --strip the program has them all.
TEST(InstallTest, PlayersGetNoTestersTools) {
    const std::string words[] = {"game/debug", "Debug/UI",   "Debug/Signs", "UIDebug",        "DebugView",
                                 "DeBugUlm",   "LogViewer",  "7Console",    "FileLogger",     "Taplo10StackTrace",
                                 "Cheats",     "Log switch", "Create file", "addDiamond_btn", "GoldKey",
                                 "Debug page", "debug_btn",  "game/toolbox"};
    const fs::path build = fs::read_symlink("/proc/self/exe").parent_path();
    std::string tools = Content(build / "plumora-debug");
    for (const auto& file : fs::recursive_directory_iterator(build.parent_path() / "assets/Debug")) tools += Content(file);
    for (const std::string& word : words) EXPECT_NE(tools.find(word), tools.npos) << word << ": they have other names now";

    const TempFolder folder;
    ASSERT_TRUE(Install(folder.path));
    int files = 0;
    for (const auto& file : fs::recursive_directory_iterator(folder.path)) {
        const std::string all = file.path().lexically_relative(folder.path).string() + "\n" + Content(file);
        for (const std::string& word : words) EXPECT_EQ(all.find(word), all.npos) << file << " holds " << word;
        EXPECT_FALSE(file.path().filename().string().starts_with("Debug")) << file;
        files += file.is_regular_file();
    }
    EXPECT_GT(files, 300) << "the game is not where the test looks";
}

}  // namespace
