// Guards how texts are laid out in every language of the game: letters that join, lines, sizes and marks in the text.
#include <gtest/gtest.h>

#include "engine/draw/Text.h"
#include "engine/draw/TextScript.h"
#include "tests/engine/DrawStage.h"
#include "tests/engine/TextFontFolder.h"

namespace engine {

class TextLayoutTest : public DrawStage {
protected:
    float WidthOf(std::string_view text) { return texts.Measure(text, plain).x; }

    // What the pictures of the text cover, without their clear edges.
    static Box InkOf(const TextLayout& layout) {
        Box all = layout.runs.at(0).place;
        for (auto& run : layout.runs) {
            all.min = {std::min(all.min.x, run.place.min.x), std::min(all.min.y, run.place.min.y)};
            all.max = {std::max(all.max.x, run.place.max.x), std::max(all.max.y, run.place.max.y)};
        }
        return {all.min + Vec2{1, 1}, all.max - Vec2{1, 1}};
    }

    TextPainter texts{TextFontFolder()};
    TextStyle plain;
};

TEST_F(TextLayoutTest, EveryLanguageHasItsLetters) {
    for (const char* text : {"The quick brown fox jumps over the lazy dog! 0123456789 (+5%) x3 ×10 – “Plumora’s” … & @ #1",
                             "Selamat! Kumpulkan hadiahmu hari ini.", "ÁÂÃÀÇÉÊÍÓÔÕÚ áâãàçéêíóôõú: três corações",
                             "¿Jugar? ¡Sí, señor! ÁÉÍÓÚÜÑ áéíóúüñ",
                             "АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯ абвгдеёжзийклмнопрстуфхцчшщъыьэюя №1 «да» — 12%",
                             "कृपया प्रतीक्षा करें! स्तर १२ पूरा हुआ। क्षत्रिय ज्ञान श्री ट्रॉफ़ी इनाम पाएँ? ऊँचा"})
        EXPECT_FALSE(texts.Lay(text, plain, {}).hasMissingLetters) << text;
    for (const char* text : {"漢字", "Hi \U0001F600", "\xff broken"})
        EXPECT_TRUE(texts.Lay(text, plain, {}).hasMissingLetters) << text;
}

TEST_F(TextLayoutTest, HindiLettersJoin) {
    // Each is narrower than its letters side by side with the joining sign shown.
    EXPECT_LT(WidthOf("क्ष"), WidthOf("क") + WidthOf("ष") * 0.9f);
    EXPECT_LT(WidthOf("त्र"), WidthOf("त") + WidthOf("र") * 0.9f);
    EXPECT_LT(WidthOf("र्क"), WidthOf("र") + WidthOf("क") * 0.9f);
    // Also after a sign that belongs to no script.
    EXPECT_NEAR(WidthOf("(क्ष"), WidthOf("(") + WidthOf("क्ष"), 2);
}

TEST_F(TextLayoutTest, FontsOfDifferentScriptsLookEquallyLarge) {
    plain.size = 100;
    float latin = InkOf(texts.Lay("H", plain, {})).Height(), cyrillic = InkOf(texts.Lay("Н", plain, {})).Height();
    EXPECT_NEAR(latin, cyrillic, 2);
    // One baseline, though the fonts' lines are of different height.
    EXPECT_NEAR(InkOf(texts.Lay("H", plain, {})).min.y, InkOf(texts.Lay("Н", plain, {})).min.y, 1);
    auto mixed = texts.Lay("H Н", plain, {});
    ASSERT_EQ(mixed.runs.size(), 2u);
    EXPECT_NEAR(mixed.runs[0].place.min.y, mixed.runs[1].place.min.y, 1);
}

TEST_F(TextLayoutTest, BreaksLinesAtWords) {
    plain.shrinks = false;
    plain.alignX = AlignX::Left;
    float word = WidthOf("tiles");
    struct {
        const char* text;
        float width;
        int lines;
    } cases[] = {
        {"tiles tiles tiles", 0, 1},           {"tiles tiles tiles", word * 3.5f, 1},
        {"tiles tiles tiles", word * 2.4f, 2}, {"tiles tiles tiles", word, 3},
        {"tiles\ntiles", word * 5, 2},         {"tiles\n\ntiles", word * 5, 3},
        {"tilestilestiles", word * 1.2f, 3},   {"", word, 1},
        {"tiles          ", word, 1},
    };
    for (auto& [text, width, lines] : cases) {
        auto layout = texts.Lay(text, plain, {width, 0});
        EXPECT_EQ(layout.lines, lines) << text << " in " << width;
        if (width > 0) {
            EXPECT_LE(layout.size.x, width + 1) << text;
        }
    }
}

TEST_F(TextLayoutTest, CentredLinesAreBalanced) {
    plain.shrinks = false;
    float room = WidthOf("one two three") + 2;
    auto layout = texts.Lay("one two three four", plain, {room, 0});
    EXPECT_EQ(layout.lines, 2);
    EXPECT_LT(layout.size.x, WidthOf("one two thre"));
}

TEST_F(TextLayoutTest, ShrinksUntilItFits) {
    plain.size = 60;
    plain.minSize = 20;
    for (const char* text : {"Congratulations!", "Пожалуйста, подождите!", "कृपया प्रतीक्षा करें!", "1,234,567,890,123"}) {
        Vec2 box{220, 70};
        auto layout = texts.Lay(text, plain, box);
        EXPECT_LT(layout.fontSize, 60) << text;
        EXPECT_GE(layout.fontSize, 20) << text;
        EXPECT_FALSE(layout.isCutOff) << text;
        EXPECT_LE(layout.size.x, box.x + 1) << text;
        EXPECT_LE(layout.size.y, box.y + 1) << text;
        Box ink = InkOf(layout);
        EXPECT_GE(ink.min.x, -box.x / 2 - 2) << text;
        EXPECT_LE(ink.max.x, box.x / 2 + 2) << text;
    }
    auto tooLong = texts.Lay("Far too many words for so little room", plain, {80, 25});
    EXPECT_FLOAT_EQ(tooLong.fontSize, 20);
    EXPECT_TRUE(tooLong.isCutOff);
}

TEST_F(TextLayoutTest, StandsWhereItIsAligned) {
    Vec2 box{600, 300};
    for (auto [x, side] : {std::pair{AlignX::Left, -1}, {AlignX::Center, 0}, {AlignX::Right, 1}})
        for (auto [y, edge] : {std::pair{AlignY::Bottom, -1}, {AlignY::Middle, 0}, {AlignY::Top, 1}}) {
            plain.alignX = x;
            plain.alignY = y;
            Box ink = InkOf(texts.Lay("HHH", plain, box));
            Vec2 middle = ink.Center(), expected{float(side) * (box.x - ink.Width()) / 2, float(edge) * (box.y - plain.size) / 2};
            EXPECT_NEAR(middle.x, expected.x, 5) << side << ' ' << edge;
            EXPECT_NEAR(middle.y, expected.y, 2) << side << ' ' << edge;
        }
}

TEST_F(TextLayoutTest, ReadsMarks) {
    plain.color = Color::Hex(0x0000ff);
    auto colors = texts.Lay("a<color=#ff0000>b<color=#00ff0080>c</color>d</color>e", plain, {});
    ASSERT_EQ(colors.runs.size(), 5u);
    std::vector<Color> expected{Color::Hex(0x0000ff), Color::Hex(0xff0000), Color::Hex(0x00ff00, 128.0f / 255),
                                Color::Hex(0xff0000), Color::Hex(0x0000ff)};
    for (std::size_t i = 0; i < 5; ++i) EXPECT_EQ(colors.runs[i].color, expected[i]) << i;

    EXPECT_NEAR(WidthOf("<size=96>WW</size>"), 2 * WidthOf("WW"), 3);
    plain.font = "Text";
    EXPECT_GT(WidthOf("<b>wide</b>"), WidthOf("wide"));

    // What is no mark is shown as it stands.
    plain.isRich = false;
    std::vector<std::string> shown{"<i>a</i>", "1 < 2 > 0", "<",           "a<b",        "</b>",
                                   "<size=>",  "<size=x>",  "<color=#12>", "<color=red>"};
    std::vector<float> asText;
    for (auto& text : shown) asText.push_back(WidthOf(text));
    plain.isRich = true;
    for (std::size_t i = 0; i < shown.size(); ++i) EXPECT_EQ(WidthOf(shown[i]), asText[i]) << shown[i];
}

TEST_F(TextLayoutTest, FollowsTheScreen) {
    auto before = texts.Lay("Level 12", plain, {});
    auto version = texts.Version();
    texts.SetPixelsPerUnit(2);
    EXPECT_NE(texts.Version(), version);
    auto after = texts.Lay("Level 12", plain, {});
    EXPECT_NEAR(after.size.x, before.size.x, 4);
    EXPECT_NEAR(after.runs[0].uv.Width() * float(after.runs[0].texture->Width()),
                2 * before.runs[0].uv.Width() * float(before.runs[0].texture->Width()), 5);
}

TEST_F(TextLayoutTest, CaretsStandBetweenCharacters) {
    // कि and क्षा are one character each, to a reader.
    std::string_view text = "aé किक्षा";
    auto carets = texts.Carets(text, plain, {});
    std::vector<std::size_t> bytes;
    for (auto& caret : carets) bytes.push_back(caret.byte);
    EXPECT_EQ(bytes, (std::vector<std::size_t>{0, 1, 3, 4, 10, text.size()}));
    for (std::size_t i = 1; i < carets.size(); ++i) EXPECT_GT(carets[i].place.x, carets[i - 1].place.x) << i;
    EXPECT_EQ(texts.Carets("", plain, {}).size(), 1u);
}

TEST(TextScript, WalksBothWaysOverTheSameCharacters) {
    for (std::string_view text : {"plain", "e\xcc\x81t\xc3\xa9", "स्तर पूरा हुआ क्षत्रिय", "ж\xff\xe0\xa4", "\xf0\x9f\x98\x80!"}) {
        std::vector<std::size_t> forth{0}, back{text.size()};
        while (forth.back() < text.size()) forth.push_back(NextCaret(text, forth.back()));
        while (back.back() > 0) back.push_back(PreviousCaret(text, back.back()));
        std::ranges::reverse(back);
        EXPECT_EQ(forth, back) << text;
        EXPECT_EQ(CountCharacters(text), forth.size() - 1) << text;
    }
}

}  // namespace engine
