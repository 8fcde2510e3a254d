// Guards saving: what one frame changes is on the disk together or not at all, wherever the game is killed and whatever
// file is damaged, a disk that refuses loses nothing, and two copies of the game leave each other alone.
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <random>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/files/Preferences.h"
#include "engine/files/Store.h"
#include "tests/engine/FullDisk.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/Soak.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

namespace {

struct Record : Saved {
    explicit Record(std::string file, std::string text = "") : file(std::move(file)), text(std::move(text)) {}
    std::string SaveFile() const override { return file; }
    std::string SaveText() const override { return text; }
    std::string file, text;
};

// A disk that loses power within its n-th step: a write gets half of its bytes down, other steps don't happen.
struct DyingDisk : Disk {
    explicit DyingDisk(int steps) : left(steps) {}
    void DieIfDue() {
        if (--left <= 0) kill(getpid(), SIGKILL);
    }
    void Write(const std::string& file, std::string_view content) override {
        if (left == 1) Disk::Write(file, content.substr(0, content.size() / 2));
        DieIfDue();
        Disk::Write(file, content);
    }
    void Rename(const std::string& from, const std::string& to) override {
        DieIfDue();
        Disk::Rename(from, to);
    }
    void Remove(const std::string& file) override {
        DieIfDue();
        Disk::Remove(file);
    }
    int left;
};

// One deed: a purchase changes two balances and the record of what was bought.
void Buy(Preferences& preferences, Record& record, int number) {
    preferences.SetInt("coins", number);
    preferences.SetString("gems", std::to_string(number));
    record.text = std::to_string(number) + std::string(std::size_t(number % 50) * 100, '.');
    The<Store>().Mark(record);
}

// What a new start finds; -1 when the values don't belong together.
int ReadDeed(const std::string& folder) {
    Store store(folder);
    const Preferences preferences;
    const int number = preferences.GetInt("coins");
    const std::string bought = store.Read("Saves/Bought").value_or("0");
    const bool isWhole = preferences.GetString("gems", "0") == std::to_string(number) && std::atoi(bought.c_str()) == number &&
                         (number == 0 || bought.size() == std::to_string(number).size() + std::size_t(number % 50) * 100);
    return isWhole ? number : -1;
}

template <class Play>
pid_t StartChild(Play play) {
    const pid_t child = fork();
    if (child == 0) {
        play();
        _exit(0);
    }
    return child;
}

struct StoreTest : testing::Test {
    TempFolder folder;
    std::string path = folder.path.string();
};

}  // namespace

TEST_F(StoreTest, SavesWhatARecordHoldsAtTheEndOfTheFrame) {
    Store store(path);
    Record record("Saves/Wheel", "1");
    store.Mark(record);
    record.text = "2";
    EXPECT_EQ(store.Read("Saves/Wheel"), "2");
    store.Commit();
    record.text = "3";  // not marked
    EXPECT_EQ(store.Read("Saves/Wheel"), "2");
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(folder.Read("Saves/Wheel"), "2");

    store.Put("note", std::string("\0\xff", 2));
    store.Remove("Saves/Wheel");
    EXPECT_EQ(store.Read("Saves/Wheel"), std::nullopt);
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(folder.Read("note"), std::string("\0\xff", 2));
    EXPECT_FALSE(std::filesystem::exists(folder.path / "Saves/Wheel"));
}

TEST_F(StoreTest, WritesWhatIsLeftAtItsEnd) {
    {
        Store store(path);
        store.Put("last", "word");
    }
    EXPECT_EQ(folder.Read("last"), "word");
}

TEST_F(StoreTest, StaysInItsFolder) {
    Store store(path);
    for (const char* name : {"", "/etc/passwd", "../up", "a/../../up", "a/", "a//b", ".journal"})
        EXPECT_THROW(store.Put(name, "x"), std::invalid_argument) << name;
    EXPECT_THROW(store.Read("../up"), std::invalid_argument);
}

TEST_F(StoreTest, TellsARecordThatWentBeforeItWasSaved) {
    Store store(path);
    const LogWatch log;
    store.Mark(*std::make_unique<Record>("gone"));
    store.Commit();
    EXPECT_EQ(log.lines.size(), 1u);
}

TEST_F(StoreTest, LosesNothingWhenTheDiskRefuses) {
    // 2 steps for the journal, 2 for each file, 2 for the number, and 4 for the other journal: every one of them refuses once.
    for (int steps = 0; steps < 12; ++steps) {
        SCOPED_TRACE(steps);
        const std::string place = path + "/" + std::to_string(steps);
        const LogWatch log;
        const bool isDone = steps >= 2;  // with the journal
        std::atomic<int> left = steps;
        {
            Store store(place, std::make_unique<FullDisk>(left));
            store.Put("a", "1");
            store.Put("b", "1");
            EXPECT_EQ(store.Flush(), isDone);
            EXPECT_EQ(store.HasFailed(), !isDone);
            store.Put("a", "2");
            EXPECT_FALSE(store.Flush());
            EXPECT_EQ(log.Count("saved at the moment"), 1);
            EXPECT_EQ(store.Read("a"), "2");
            EXPECT_EQ(store.Read("b"), "1");

            left = FullDisk::kRoom;
            store.Put("c", "3");  // the next commit takes the others along
            EXPECT_TRUE(store.Flush());
            EXPECT_FALSE(store.HasFailed());
        }
        const Store again(place);
        for (const auto& [file, content] : {std::pair("a", "2"), {"b", "1"}, {"c", "3"}}) {
            EXPECT_EQ(again.Read(file), content);
            EXPECT_EQ(folder.Read(std::to_string(steps) + "/" + file), content);
        }
    }
}

TEST_F(StoreTest, TriesAgainByItself) {
    std::atomic<int> left = 0;
    Store store(path, std::make_unique<FullDisk>(left));
    store.Put("a", "1");
    EXPECT_FALSE(store.Flush());
    left = FullDisk::kRoom;
    for (int tries = 0; store.HasFailed() && tries < 500; ++tries) usleep(10000);
    EXPECT_EQ(folder.Read("a"), "1");
}

TEST_F(StoreTest, KeepsADeedTogetherWhereverPowerIsLost) {
    constexpr int kStepsOfADeed = 12;
    for (int step = 1; step <= 3 * kStepsOfADeed; ++step) {
        SCOPED_TRACE(step);
        const std::string place = path + "/" + std::to_string(step);
        const pid_t child = StartChild([&] {
            Store store(place, std::make_unique<DyingDisk>(step));
            Preferences preferences;
            Record record("Saves/Bought");
            for (int number = 1; number <= 4; ++number) {
                Buy(preferences, record, number);
                store.Flush();
            }
        });
        int how = 0;
        waitpid(child, &how, 0);
        ASSERT_TRUE(WIFSIGNALED(how));
        // From the third step on the journal is in place, and with it the deed is done.
        const int done = (step - 1) / kStepsOfADeed + ((step - 1) % kStepsOfADeed >= 2);
        // A file that is damaged as well takes the last deed along, and never half of one.
        for (const std::string damaged : {"nothing", ".journal", ".journal2", "preferences.json", "Saves/Bought"}) {
            const std::string copy = path + "/copy";
            std::filesystem::remove_all(copy);
            std::filesystem::copy(place, copy, std::filesystem::copy_options::recursive);
            std::string text = folder.Read("copy/" + damaged);
            if (done > 1 && !text.empty()) {
                text[text.size() / 2] ^= 1;
                folder.Write("copy/" + damaged, text);
            }
            const int found = ReadDeed(copy);
            EXPECT_TRUE(found == done || (found == done - 1 && damaged.starts_with(".journal"))) << damaged << ": " << found;
        }
    }
}

TEST_F(StoreTest, ReadsWhatEarlierVersionsLeft) {
    // Killed while it wrote: its journal holds the new content of one file.
    const std::string journal =
        "0000000000000007 05cea0af627a32e3\n\x81\xa1"
        "a\xa3new";
    for (std::size_t length = 0; length <= journal.size(); ++length) {
        folder.Write("torn/.journal", journal.substr(0, length));
        folder.Write("torn/a", "old");
        folder.Write("torn/Saves/b", "1");
        {
            Store store(path + "/torn");
            EXPECT_EQ(store.Read("a"), length < journal.size() ? "old" : "new") << length;
            EXPECT_EQ(store.Read("Saves/b"), "1");
            EXPECT_EQ(store.Read("c"), std::nullopt);
        }
        std::filesystem::remove_all(folder.path / "torn");
    }

    // Closed properly; then a backup was copied back.
    for (const char* name : {"closed/.journal", "closed/.journal2"})
        folder.Write(name,
                     "0000000000000011 566df8622e8bbb1e\n\x82\xa7.commit\xa1"
                     "7\xa1"
                     "a\xa3new");
    folder.Write("closed/.oldest", "0000000000000001 af63aa4c86019796\n7");
    folder.Write("closed/a", "backup");
    const Store store(path + "/closed");
    EXPECT_EQ(store.Read("a"), "new");
    EXPECT_TRUE(store.Restored().contains("a"));
}

// Power is lost anywhere, and before the next start anything may have happened to each journal and to the files: half of a backup
// was copied back, the disk has damaged one, something lies in its place.
TEST_F(StoreTest, FindsTheNewestThatIsLeftWhateverHappenedToJournalsAndFiles) {
    enum Fate { Whole, Torn, Missing, Old, Blocked, kFates };
    const std::vector<std::string> kFiles{"a", "Saves/b", "Saves/c"}, kJournals{".journal", ".journal2"};
    std::mt19937 random(1);
    const auto chance = [&](int most) { return int(random() % unsigned(most)); };
    const auto read = [](const auto& from, const std::string& file) { return std::atoi(from.Read(file).value_or("0").c_str()); };
    const auto copy = [&](const std::string& from, const std::string& to) {
        if (std::filesystem::exists(folder.path / from)) folder.Write(to, folder.Read(from));
    };

    for (int round = Soak::Rounds(100, 3000); round > 0; --round) {
        std::filesystem::remove_all(folder.path / "now");
        std::filesystem::remove_all(folder.path / "old");
        int deed = 0, old = 0, settled = 0, safe = 0;
        std::atomic<int> steps = FullDisk::kRoom;
        {
            Store store(path + "/now", std::make_unique<FullDisk>(steps));
            const auto play = [&](int deeds) {
                for (; deeds > 0; --deeds) {
                    ++deed;
                    for (auto& file : kFiles) store.Put(file, std::to_string(deed));
                    if (chance(2) || deeds == 1)
                        safe = store.Flush() ? deed : safe;
                    else
                        store.Commit();
                }
            };
            play(1 + chance(3));
            old = deed;
            std::filesystem::copy(folder.path / "now", folder.path / "old", std::filesystem::copy_options::recursive);
            play(1 + chance(5));
            settled = deed;
            steps = chance(14);  // the rest never reaches the disk
            play(chance(3));
        }

        Fate fates[2];
        for (int journal : {0, 1}) {
            const std::string file = "now/" + kJournals[std::size_t(journal)];
            const std::string text = folder.Read(file);
            fates[journal] = Fate(chance(kFates));
            if (fates[journal] != Whole) std::filesystem::remove(folder.path / file);
            if (fates[journal] == Torn) folder.Write(file, text.substr(0, text.size() * std::size_t(chance(100)) / 100));
            if (fates[journal] == Old) copy("old/" + kJournals[std::size_t(journal)], file);
            if (fates[journal] == Blocked) folder.Write(file + "/in the way", "");
        }
        const bool areFilesOld = chance(3) == 0;
        if (areFilesOld)
            for (auto& file : kFiles) copy("old/" + file, "now/" + file);
        SCOPED_TRACE(fmt::format("deed {}, safe {}, old {}, journals {} and {}, files {}", deed, safe, old, int(fates[0]),
                                 int(fates[1]), areFilesOld));

        const bool hasJournal = fates[0] == Whole || fates[1] == Whole;
        const int least = fates[0] == Whole && fates[1] == Whole ? safe : settled;
        int found = 0;
        {
            Store store(path + "/now");
            if (!areFilesOld) ASSERT_TRUE(store.Restored().empty()) << "it is the game's own";
            if (areFilesOld && fates[0] == Whole && fates[1] == Whole) ASSERT_EQ(store.Restored().size(), kFiles.size());
            for (auto& file : kFiles) {
                const int value = read(store, file);
                if (hasJournal && file != kFiles.front()) ASSERT_EQ(value, found) << "half a deed";
                found = value;
                if (hasJournal || !areFilesOld) ASSERT_GE(value, least) << file;
            }
            store.Put("a", "next");
            ASSERT_EQ(store.Flush(), fates[0] != Blocked || fates[1] != Blocked);
        }
        const Store again(path + "/now");
        ASSERT_EQ(again.Read("a"), "next");
        ASSERT_EQ(read(again, "Saves/c"), found);
    }
}

TEST_F(StoreTest, ARestoredBackupIsThereUntilItIsTakenOverWhereverPowerIsLost) {
    const std::vector<std::string> kFiles{"a", "Saves/b"};
    const auto play = [&](Store& store, const std::string& deed) {
        for (auto& file : kFiles) store.Put(file, deed);
        store.Flush();
    };
    for (int step = 1; step <= 20; ++step) {
        SCOPED_TRACE(step);
        const std::string place = std::to_string(step) + "/";
        {
            Store store(path + "/" + place);
            for (const char* deed : {"1", "2", "3"}) play(store, deed);
        }
        for (auto& file : kFiles) folder.Write(place + file, "2");
        const pid_t child = StartChild([&] {
            Store store(path + "/" + place, std::make_unique<DyingDisk>(step));
            for (auto& [file, content] : store.Restored()) store.Put(file, content);
            store.Flush();
            play(store, "2");
        });
        waitpid(child, nullptr, 0);
        const Store store(path + "/" + place);
        const auto& restored = store.Restored();
        for (auto& file : kFiles) EXPECT_EQ(restored.contains(file) ? restored.at(file) : store.Read(file), "2") << file;
    }
}

TEST_F(StoreTest, ABackupCountsThatIsCopiedBackWhileTheGameRuns) {
    const std::vector<std::string> kFiles{"a", "b"};
    for (const auto& [hasHidden, goesOn] : {std::pair(false, false), {false, true}, {true, false}, {true, true}}) {
        SCOPED_TRACE(fmt::format("hidden files {}, play goes on {}", hasHidden, goesOn));
        const std::string place = fmt::format("{}/{:d}{:d}", path, hasHidden, goesOn), copy = place + " copy";
        {
            Store store(place);
            const auto play = [&](const std::string& deed) {
                for (auto& file : kFiles) store.Put(file, deed);
                store.Commit();
                store.WaitForWriter();
            };
            play("backup");
            store.Flush();
            std::filesystem::copy(place, copy, std::filesystem::copy_options::recursive);
            for (const char* deed : {"1", "2", "3"}) play(deed);
            for (auto& file : std::filesystem::directory_iterator(copy))
                if (hasHidden || !file.path().filename().string().starts_with('.'))
                    std::filesystem::copy(file, place, std::filesystem::copy_options::overwrite_existing);
            if (goesOn) play("4");
        }
        const Store store(place);
        const auto& restored = store.Restored();
        for (auto& file : kFiles) EXPECT_EQ(restored.contains(file) ? restored.at(file) : store.Read(file), "backup");
    }
}

TEST_F(StoreTest, WhatWasThereBeforeTheLastDeedCountsWhenItIsCopiedBackAfterAKill) {
    {
        Store store(path);
        store.Put("a", "backup");
    }
    const pid_t child = StartChild([&] {
        Store store(path);
        store.Put("a", "one deed more");
        store.Commit();
        store.WaitForWriter();
        kill(getpid(), SIGKILL);
    });
    waitpid(child, nullptr, 0);
    ASSERT_EQ(folder.Read("a"), "one deed more");
    folder.Write("a", "backup");
    EXPECT_TRUE(Store(path).Restored().contains("a"));
}

TEST_F(StoreTest, LeavesTheFolderToTheCopyThatHasIt) {
    folder.Write("theirs/.lock/in the way", "");  // nobody can open it, as if it were another user's
    for (const auto& place : {path + "/ours", path + "/theirs"}) {
        SCOPED_TRACE(place);
        int ready[2];
        ASSERT_EQ(pipe(ready), 0);
        const pid_t first = StartChild([&] {
            Store store(place);
            store.Put("a", "first");
            store.Flush();
            if (write(ready[1], "!", 1) == 1) pause();
        });
        char told;
        ASSERT_EQ(read(ready[0], &told, 1), 1);
        {
            Store second(place);
            EXPECT_TRUE(second.IsOpenElsewhere());
            EXPECT_EQ(second.Read("a"), "first");
            second.Put("a", "second");
            EXPECT_FALSE(second.Flush()) << "who pays must not hear that it is saved";
            EXPECT_FALSE(second.HasFailed());
        }
        kill(first, SIGKILL);
        waitpid(first, nullptr, 0);
        const Store next(place);
        EXPECT_FALSE(next.IsOpenElsewhere());
        EXPECT_EQ(next.Read("a"), "first");
    }
}

TEST_F(StoreTest, KeepsOthersOutOfTheFolderThatTakesTheOldOnesPlace) {
    const std::string place = path + "/place";
    Store store(place);
    for (const bool isFirst : {true, false}) {
        std::filesystem::remove_all(place);
        std::optional<FolderLock> other;
        if (!isFirst) other.emplace(place, ".lock");
        store.Put("a", "1");
        EXPECT_EQ(store.Flush(), isFirst);
        EXPECT_EQ(std::filesystem::exists(place + "/a"), isFirst);
        EXPECT_EQ(FolderLock(place, ".lock").IsTaken(), true);
    }
    EXPECT_TRUE(store.Flush()) << "the other one has ended";
}

TEST_F(StoreTest, TellsOfAFolderThatCannotBeUsed) {
    LogWatch log;
    folder.Write("file", "");
    {
        Store unreadable(path + "/file");
        EXPECT_TRUE(unreadable.IsUnreadable());
        unreadable.Put("a", "1");
        EXPECT_FALSE(unreadable.Flush());
    }
    EXPECT_EQ(log.Count("cannot be read"), 1);
    log.lines.clear();
    Store store("/proc/nothing");
    store.Put("a", "1");
    EXPECT_FALSE(store.Flush());
    EXPECT_EQ(store.Read("a"), "1");
    EXPECT_EQ(log.lines.size(), 1u);
}

TEST_F(StoreTest, KeepsADeedTogetherWhenKilledAtAnyMoment) {
    const int kills = Soak::Rounds(30, 500);
    std::mt19937 random(7);
    for (int i = 0; i < kills; ++i) {
        int promises[2];  // the child tells what it knows to be on the disk
        ASSERT_EQ(pipe(promises), 0);
        const pid_t child = StartChild([&] {
            Store store(path);
            Preferences preferences;
            Record record("Saves/Bought");
            for (int number = preferences.GetInt("coins") + 1;; ++number) {
                Buy(preferences, record, number);
                store.Commit();
                if (number % 3 == 0 && store.Flush() && write(promises[1], &number, sizeof number) < 0) return;
            }
        });
        close(promises[1]);
        int promised = 0;
        ASSERT_GT(read(promises[0], &promised, sizeof promised), 0);
        usleep(random() % 20000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(promises[0], &promised, sizeof promised) > 0) continue;
        close(promises[0]);
        ASSERT_GE(ReadDeed(path), promised);
    }
}
