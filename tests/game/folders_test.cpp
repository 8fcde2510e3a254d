// Guards how the game's folders lie upon each other: each knows those below it only, and no feature knows another.
#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <string>

#include <gtest/gtest.h>

namespace {

constexpr std::array<std::string_view, 9> kFromBelow{"framework", "config", "ui",      "data", "effects",
                                                     "platform",  "guides", "rewards", "app"};
constexpr std::array<std::string_view, 2> kBackstage{"debug", "toolbox"};  // may know everything

// Features lie side by side above all others.
std::ptrdiff_t HeightOf(const std::string& folder) { return std::ranges::find(kFromBelow, folder) - kFromBelow.begin(); }

TEST(FoldersTest, NoneIncludesWhatLiesAboveItOrBesideIt) {
    int includes = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator("game")) {
        const std::string folder = std::next(entry.path().begin())->string();
        if (!entry.is_regular_file() || entry.path().parent_path() == "game" || std::ranges::count(kBackstage, folder)) continue;
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            const std::string start = "#include \"game/";
            if (!line.starts_with(start)) continue;
            ++includes;
            const std::string other = line.substr(start.size(), line.find('/', start.size()) - start.size());
            EXPECT_TRUE(other == folder || HeightOf(other) < HeightOf(folder)) << entry.path() << ": " << line;
        }
    }
    EXPECT_GT(includes, 1000) << "the code is not where the test looks";
}

}  // namespace
