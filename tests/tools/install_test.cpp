// Guards that the installed game starts from any folder, also after its own was moved.
#include <csignal>
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "tests/engine/TempFolder.h"

namespace {

namespace fs = std::filesystem;

TEST(InstallTest, TheGameStartsFromWhereverItWasMoved) {
    const TempFolder folder, saves;
    const std::string build = fs::read_symlink("/proc/self/exe").parent_path();
    const std::string command = "cmake --install '" + build + "' --prefix '" + (folder.path / "first").string() + "' > /dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);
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
    EXPECT_EQ(saves.Read("Plumora/game.log").find("error"), std::string::npos) << saves.Read("Plumora/game.log");
}

}  // namespace
