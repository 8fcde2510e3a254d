// Guards that the settings show what holds, however fast they are changed, and offer only what leads somewhere.
#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "engine/draw/Text.h"
#include "engine/platform/Haptics.h"
#include "game/framework/audio/SoundHelper.h"
#include "game/framework/core/LoadHooks.h"
#include "game/platform/SdkManager.h"
#include "game/settings/UISetting.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/LocaleStage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

struct SettingsTest : LocaleStage {
    SettingsTest() {
        LoadHook::RunAll(LoadMoment::BeforeFirstScene);
        for (const char* path : {UISetting::Path, "UISettings/UILanguage", "UISettings/UIPrivacy"}) TakePage(path);
        folder.Write("Dador/Cfgs/I18NCfg.texts", ReadAsset("texts/Dador/Cfgs/I18NCfg/Settings.texts"));
        Switch(int(GameRegion::USD));
        The<SoundHelper>().Init();
    }
    ~SettingsTest() override { The<SoundHelper>() = {}; }

    void OpenSettings() {
        page = *Open(UISetting::Path);
        Steps(1);
    }
    engine::SceneObject& Row(const std::string& name) { return *page->Object().Find("root_node/" + name); }
    bool Shows(const std::string& mark) { return Row(mark).IsActive(); }

    Ref<PageBase> page;
    engine::TextPainter texts{TextFontFolder()};
    std::unique_ptr<engine::Haptics> haptics = engine::MakeHaptics();
    ScriptedAds ads;
};

TEST_F(SettingsTest, TheMarksTellTheTruthHoweverFastItChanges) {
    engine::Random random{1};
    const SoundHelper& sounds = The<SoundHelper>();
    OpenSettings();
    for (int tap = 0; tap < 200; ++tap) {
        constexpr std::array kRows{"sound_btn", "music_btn", "vibration_btn", "playData_btn"};
        input.TapObject(Row(kRows[std::size_t(random.Whole(0, 3))]));
        for (auto [on, off, isOn] : {std::tuple{"sound_btn/soundOff_tr", "sound_btn/soundOn_tr", sounds.SoundOn},
                                     {"music_btn/musicOff_tr", "music_btn/musicOn_tr", sounds.MusicOn},
                                     {"vibration_btn/vibrationOn_tr", "vibration_btn/vibrationOff_tr", sounds.VibrationOn},
                                     {"playData_btn/playDataOn_tr", "playData_btn/playDataOff_tr", SdkManager::HasConsent()}}) {
            ASSERT_EQ(Shows(on), isOn) << on;
            ASSERT_EQ(Shows(off), !isOn) << off;
        }
        if (random.Whole(0, 2)) continue;
        Steps(0.01f * float(random.Whole(1, 30)));
    }
    Steps(0.2f);
    for (auto* knob : {"sound_btn/soundOff_tr/knob_img", "sound_btn/soundOn_tr/knob_img"})
        EXPECT_EQ(std::abs(Row(knob).Rect()->AnchoredPosition().x), 34) << "it comes to rest";
}

TEST_F(SettingsTest, TheChosenLanguageShowsAtOnceAndOnlyOnce) {
    OpenSettings();
    input.TapObject(Row("language_btn"));
    loop.WaitForLoads();
    Steps(1);
    const Ref<PageBase> languages = *Dador::GetPage("UISettings/UILanguage");
    const engine::SceneObject& root = *languages->Object().Find("root_node");
    for (const char* row : {"language4_btn", "language5_btn"}) input.TapObject(*root.Find(row));
    Steps(0.1f);
    EXPECT_EQ(RegionLocaleMgr::CurrentLanguage(), GameRegion::RU);
    EXPECT_TRUE(root.Find("language4_btn/chosen_img")->IsActive());
    EXPECT_FALSE(root.Find("language1_btn/chosen_img")->IsActive());
    Steps(1);
    EXPECT_FALSE(languages);
    EXPECT_EQ(Row("language_btn/language_txt").Get<engine::Label>()->Text(), "Русский");
}

TEST_F(SettingsTest, WhatLeadsNowhereLeavesNoGap) {
    const auto heights = [&] {
        OpenSettings();
        return std::pair(page->Object().Find("root_node")->Rect()->Size().y, Row("privacy_btn").Rect()->AnchoredPosition().y);
    };
    const auto [panel, privacy] = heights();
    EXPECT_FALSE(Shows("contact_btn"));
    folder.Write("Dador/Settings/PublisherSettings.json", R"({"targetEmail": "hello@plumora.example"})");
    const auto [panelWithMail, privacyWithMail] = heights();
    EXPECT_TRUE(Shows("contact_btn"));
    EXPECT_EQ(panelWithMail - panel, 104);
    EXPECT_EQ(privacyWithMail - privacy, -104);
}

}  // namespace
}  // namespace Taplo
