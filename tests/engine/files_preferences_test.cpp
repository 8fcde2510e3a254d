// Guards the preference store: values come back as they were, and an unreadable file is never overwritten.
#include <limits>

#include <gtest/gtest.h>

#include "engine/files/Preferences.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

namespace {

struct PreferencesTest : testing::Test {
    TempFolder folder;
    Store store{folder.path.string()};
};

}  // namespace

TEST_F(PreferencesTest, GivesBackWhatWasSet) {
    {
        Preferences preferences;
        preferences.SetInt("lowest", std::numeric_limits<std::int32_t>::min());
        preferences.SetLong("moment", 4354819200);  // in the year 2107
        preferences.SetFloat("tenth", 0.1f);
        preferences.SetFloat("whole", 3);
        preferences.SetString("name", "Zoë \"\n\xff");
        preferences.SetInt("gone", 1);
        preferences.Delete("gone");
        store.Flush();
    }
    EXPECT_NE(folder.Read("preferences.json").find("\"tenth\": 0.1,\n"), std::string::npos);  // people can read it

    const Preferences preferences;
    EXPECT_EQ(preferences.GetInt("lowest"), std::numeric_limits<std::int32_t>::min());
    EXPECT_EQ(preferences.GetLong("moment"), 4354819200);
    EXPECT_EQ(preferences.GetFloat("tenth"), 0.1f);
    EXPECT_EQ(preferences.GetFloat("whole"), 3);
    EXPECT_EQ(preferences.GetString("name"), "Zoë \"\n\uFFFD");  // not a letter, and no reason to fail
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_EQ(preferences.GetInt("whole", 7), 7);  // of another kind
}

TEST_F(PreferencesTest, KeepsWhatItCannotRead) {
    const LogWatch log;
    store.Put("preferences.json", "{\"coins\": 12");
    {
        Preferences preferences;
        EXPECT_FALSE(preferences.Has("coins"));
        preferences.SetInt("coins", 1);
        store.Flush();
    }
    EXPECT_EQ(folder.Read("preferences.json.unreadable1"), "{\"coins\": 12");
    EXPECT_EQ(log.lines.size(), 1u);

    const std::string partly = R"({"coins": 12, "gems": [1], "many": 3000000000, "most": 18446744073709551615})";
    store.Put("preferences.json", partly);
    const Preferences preferences;
    store.Flush();
    EXPECT_EQ(preferences.GetInt("coins"), 12);
    EXPECT_EQ(preferences.GetLong("many"), 3000000000);
    EXPECT_EQ(preferences.GetInt("many", 7), 7);
    EXPECT_FALSE(preferences.Has("gems"));
    EXPECT_FALSE(preferences.Has("most"));
    EXPECT_EQ(folder.Read("preferences.json.unreadable2"), partly);
}
