// Guards what the game asks of the device it runs on.
#include <gtest/gtest.h>

#include "engine/platform/Device.h"
#include "engine/platform/Variable.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

TEST(Device, TellsItsLanguagesAndItsCountry) {
    const Variable main("LANG"), others("LANGUAGE");
    struct Case {
        const char *main, *others, *languages, *country;
    };
    for (const auto& [lang, more, languages, country] : {Case{"pt_BR.UTF-8", "", "pt ", "BR"},
                                                         {"ru", "de_DE@euro:fr", "ru de fr ", "DE"},
                                                         {"C.UTF-8", "", "", "US"},
                                                         {"", "", "", "US"}}) {
        main.Set(lang);
        others.Set(more);
        std::string told;
        for (auto& locale : device::Locales()) told += locale.language + " ";
        EXPECT_EQ(told, languages);
        EXPECT_EQ(device::CountryCode(), country) << lang << " " << more;
    }
}

TEST(Device, KnowsItsSaveFolder) {
    const TempFolder home;
    const Variable data("XDG_DATA_HOME"), homeFolder("HOME");
    homeFolder.Set(home.path);
    data.Set("");
    EXPECT_EQ(device::SaveFolder("game"), home.path / ".local/share/game");
    data.Set(home.path / "data");
    EXPECT_EQ(device::SaveFolder("game"), home.path / "data/game");
}

TEST(Device, OpensNothingButWebAndMailAddresses) {
    const LogWatch log;
    for (const char* address : {"file:///etc/passwd", "/bin/sh", "--help", "https", ""})
        EXPECT_FALSE(device::OpenAddress(address)) << address;
    EXPECT_EQ(log.Count("neither for the web nor for mail"), 5);
    EXPECT_EQ(log.Count("passwd"), 0);
}

TEST(Device, DrawsRandomBytes) {
    EXPECT_EQ(device::SecureRandomBytes(300).size(), 300u);
    EXPECT_NE(device::SecureRandomBytes(16), device::SecureRandomBytes(16));
}
