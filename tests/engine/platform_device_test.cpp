// Guards what the game asks of the device it runs on.
#include <cstdlib>

#include <gtest/gtest.h>

#include "engine/platform/Device.h"
#include "tests/engine/LogWatch.h"
#include "tests/engine/TempFolder.h"

using namespace engine;

namespace {

// An environment variable for the length of a test.
class Variable {
public:
    explicit Variable(const char* name) : _name(name), _before(std::getenv(name) ? std::getenv(name) : "") {}
    ~Variable() { Set(_before); }
    void Set(const std::string& value) const { setenv(_name, value.c_str(), 1); }

private:
    const char* _name;
    std::string _before;
};

}  // namespace

TEST(Device, TakesTheCountryFromTheLanguageSettings) {
    const Variable all("LC_ALL"), language("LANG");
    struct Case {
        const char *all, *language, *country;
    };
    for (const auto& [lcAll, lang, country] : {Case{"", "pt_BR.UTF-8", "BR"},
                                               {"ru_RU", "pt_BR", "RU"},
                                               {"C", "de_DE@euro", "DE"},
                                               {"C.UTF-8", "C", "US"},
                                               {"", "", "US"},
                                               {"", "ca_ES_VALENCIA", "US"}}) {
        all.Set(lcAll);
        language.Set(lang);
        EXPECT_EQ(device::CountryCode(), country) << lcAll << " " << lang;
    }
}

TEST(Device, MakesItsSaveFolder) {
    const TempFolder home;
    const Variable data("XDG_DATA_HOME"), homeFolder("HOME");
    homeFolder.Set(home.path);
    data.Set("");
    EXPECT_EQ(device::SaveFolder("game"), home.path / ".local/share/game");
    EXPECT_TRUE(std::filesystem::is_directory(home.path / ".local/share/game"));
    data.Set(home.path / "data");
    EXPECT_EQ(device::SaveFolder("game"), home.path / "data/game");
}

TEST(Device, OpensNothingButWebAndMailAddresses) {
    const LogWatch log;
    for (const char* address : {"file:///etc/passwd", "/bin/sh", "--help", ""}) device::OpenAddress(address);
    EXPECT_EQ(log.Count("not a web or mail address"), 4);
}

TEST(Device, DrawsRandomBytes) {
    EXPECT_EQ(device::SecureRandomBytes(300).size(), 300u);
    EXPECT_NE(device::SecureRandomBytes(16), device::SecureRandomBytes(16));
}
