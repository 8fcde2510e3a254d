// Guards progress as a whole: whichever bit of the save folder is wrong, a start finds the last balances and the records that
// paid them.
#include <map>
#include <random>

#include <gtest/gtest.h>

#include "game/data/BoxAwardData.h"
#include "game/data/PlayerPrefsData.h"
#include "tests/engine/Soak.h"
#include "tests/game/FrameworkStage.h"

using namespace Taplo;

namespace {

constexpr int kDeeds = 5;

struct ProgressTest : testing::Test {
    // Each deed changes a balance and a record.
    void Play() {
        engine::Store store(place.string());
        engine::Preferences preferences;
        const auto record = BoxAwardData::CreateInstance();
        for (int deed = 1; deed <= kDeeds; ++deed) {
            PlayerPrefsData::SetCoins(100 - deed);
            record->CountGold(1);
            ASSERT_TRUE(store.Flush());
        }
    }
    // How many deeds a start finds; -1 when the two don't belong together.
    int Start() {
        const engine::Store store(place.string());
        const engine::Preferences preferences;
        const auto record = BoxAwardData::CreateInstance();
        return PlayerPrefsData::GetCoins() == 100 - record->TodayGoldCount ? record->TodayGoldCount : -1;
    }

    FrameworkStage stage;
    std::filesystem::path place = stage.folder.path / "progress";
};

}  // namespace

// A hundred bits in every run, all of them in a long one.
TEST_F(ProgressTest, OutlivesEveryWrongBit) {
    Play();
    std::map<std::filesystem::path, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(place))
        if (entry.is_regular_file()) files[entry.path()] = stage.folder.Read(entry.path());
    ASSERT_GE(files.size(), 5u);
    std::vector<std::pair<std::filesystem::path, std::size_t>> bits;
    for (const auto& [file, content] : files)
        for (std::size_t bit = 0; bit < content.size() * 8; ++bit) bits.emplace_back(file, bit);
    std::ranges::shuffle(bits, std::mt19937(7));
    bits.resize(std::size_t(Soak::Rounds(100, int(bits.size()))));
    for (const auto& [damaged, bit] : bits) {
        std::filesystem::remove_all(place);
        for (auto [file, content] : files) {
            if (file == damaged) content[bit / 8] = char(content[bit / 8] ^ 1 << bit % 8);
            stage.folder.Write(file, content);
        }
        ASSERT_EQ(Start(), kDeeds) << damaged << " " << bit;
        ASSERT_EQ(Start(), kDeeds) << "and once more";
    }
}
