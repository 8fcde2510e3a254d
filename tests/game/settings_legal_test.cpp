// Guards that the legal pages speak of this very build: of its publisher, or what is not known of him, and of the servers that
// it calls and no others.
#include <gtest/gtest.h>

#include "engine/draw/Text.h"
#include "game/framework/core/LoadHooks.h"
#include "game/settings/LegalText.h"
#include "tests/engine/TextFontFolder.h"
#include "tests/game/LocaleStage.h"
#include "tests/game/ScriptedAds.h"

namespace Taplo {
namespace {

TEST(LegalTextTest, TellsWhatIsKnownAndWhatIsNot) {
    constexpr std::string_view kText =
        "# A note.\n= 1 Who\n\nWe are {company}\nof {town}.\n\n?shop * a {shop}\n\n!shop no shop\n\n"
        "---\n\n?town * the town\n\n!town Open { braces";
    EXPECT_EQ(FillLegalText(kText, {{"company", "Ada {town}"}, {"town", ""}, {"shop", "stall"}}, 40),
              (std::vector<std::string>{"<size=40><color=#7c3aed><b>1 Who</b></color></size>\n"
                                        "We are Ada {town} of <color=#e8404e><b>[town is missing]</b></color>.\n\n"
                                        "<color=#d97716><b>·</b></color>  a stall",
                                        "Open { braces"}));
}

struct LegalPageTest : LocaleStage {
    LegalPageTest() {
        LoadHook::RunAll(LoadMoment::BeforeFirstScene);
        for (const std::string page : {"UISettings/UIPrivacy", "UISettings/UITerms"}) {
            TakePage(page);
            folder.Write(page + ".txt", ReadAsset("texts/" + page + ".txt"));
        }
    }

    // All that a player can read there.
    std::string Read(const std::string& name) {
        const PageBase* page = Open("UISettings/" + name);
        Steps(0.5f);  // the long texts need some frames
        std::string text;
        for (const auto* label : page->Object().GetAllBelow<engine::Label>())
            if (label->Object().IsActive()) text += label->Text() + "\n";
        return text;
    }

    engine::TextPainter texts{TextFontFolder()};
    ScriptedAds ads;
};

TEST_F(LegalPageTest, SpeaksOfThePublisherAndTheServersOfThisBuild) {
    const auto has = [](const std::string& text, const char* words) { return text.find(words) != text.npos; };
    for (const char* page : {"UIPrivacy", "UITerms"}) {
        const std::string text = Read(page);
        EXPECT_TRUE(has(text, "[company is missing]") && has(text, "[targetEmail is missing]")) << page;
        EXPECT_FALSE(has(text, "our server") || has(text, "payment service")) << text;
    }
    folder.Write("Dador/Settings/PublisherSettings.json",
                 R"({"company": "Ada Ltd", "address": "1 Lane", "country": "Ireland", "registrationNumber": "7", "vatNumber": "8",
                     "targetEmail": "hello@plumora.example", "serverRetention": "9 days", "privacyDate": "1 May",
                     "termsDate": "2 May"})");
    folder.Write("Dador/Settings/IapSettings.json", R"({"rootUrl": "https://pay.example"})");
    for (const auto& [page, last] : {std::pair{"UIPrivacy", "11. Contact information"}, {"UITerms", "2 May"}}) {
        const std::string text = Read(page);
        EXPECT_FALSE(has(text, "missing]") || has(text, "{")) << text;
        for (const char* words : {"Ada Ltd", "hello@plumora.example", "9 days", "payment service", last})
            EXPECT_TRUE(has(text, words)) << page << " lacks " << words;
        EXPECT_FALSE(has(text, "settings server"));
    }
}

}  // namespace
}  // namespace Taplo
