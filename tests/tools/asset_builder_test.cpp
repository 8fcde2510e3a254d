// Guards what the game gets from the asset builder: every file under its key, atlases whose pictures lie where they say,
// nothing built twice, nothing left behind, and mistakes reported with their place. Runs the program as designers do.
#include <array>
#include <cstdlib>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include <SDL_image.h>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "game/tilematch/rules/TileStack.h"
#include "tests/engine/BrokenFiles.h"
#include "tests/engine/TempFolder.h"
#include "tools/asset_builder/MapDrawing.h"
#include "tools/asset_builder/PictureList.h"

namespace {

namespace fs = std::filesystem;
using Json = nlohmann::json;

struct Color {
    int r, g, b, a;
    // Drawing programs round differently.
    bool operator==(const Color& o) const {
        return std::abs(r - o.r) <= 2 && std::abs(g - o.g) <= 2 && std::abs(b - o.b) <= 2 && std::abs(a - o.a) <= 2;
    }
    friend std::ostream& operator<<(std::ostream& out, const Color& c) {
        return out << c.r << ' ' << c.g << ' ' << c.b << ' ' << c.a;
    }
};
constexpr Color kRed{255, 0, 0, 255}, kBlue{0, 0, 255, 255};

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Atlas {
    Atlas(const fs::path& target, const std::string& key) : pixels(nullptr, SDL_FreeSurface) {
        const Json atlas = Json::parse(std::ifstream(target / (key + ".atlas")));
        sprites = atlas.at("sprites");
        const fs::path image = (target / key).parent_path() / atlas.at("image").get<std::string>();
        Surface loaded(IMG_Load(image.c_str()), SDL_FreeSurface);
        pixels.reset(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0));
    }
    // Of the texture, counted from the sprite's corner in it.
    Color At(const std::string& sprite, int x, int y) const {
        const Json& at = sprites.at(sprite).at("at");
        const Uint8* pixel =
            static_cast<Uint8*>(pixels->pixels) + (at[1].get<int>() + y) * pixels->pitch + (at[0].get<int>() + x) * 4;
        return {pixel[0], pixel[1], pixel[2], pixel[3]};
    }

    Json sprites;
    Surface pixels;
};

std::string Svg(int width, int height, const std::string& content) {
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + std::to_string(width) + "\" height=\"" +
           std::to_string(height) + "\">\n" + content + "\n</svg>\n";
}

class AssetBuilderTest : public testing::Test {
protected:
    // True when it succeeded; what it said is in `said`.
    bool Build() {
        const std::string command = "'" + Program().string() + "' '" + source.path.string() + "' '" + target.path.string() +
                                    "' --packages '" + packages.path.string() + "' > '" + (log.path / "log").string() + "' 2>&1";
        const int status = std::system(command.c_str());
        said = log.Read("log");
        return status == 0;
    }

    // A picture of the package, one character a pixel: r is red, a space is clear.
    void WriteEmoji(const std::string& code, const std::vector<std::string>& rows) {
        Surface picture(SDL_CreateRGBSurfaceWithFormat(0, int(rows[0].size()), int(rows.size()), 32, SDL_PIXELFORMAT_RGBA32),
                        SDL_FreeSurface);
        for (std::size_t y = 0; y < rows.size(); ++y)
            for (std::size_t x = 0; x < rows[y].size(); ++x) {
                Uint8* pixel = static_cast<Uint8*>(picture->pixels) + y * std::size_t(picture->pitch) + x * 4;
                if (rows[y][x] == 'r') pixel[0] = pixel[3] = 255;
            }
        const std::string file = "@lobehub/fluent-emoji-3d/assets/" + code + ".webp";
        packages.Write(file, "");
        IMG_SavePNG(picture.get(), (packages.path / file).c_str());
    }

    TempFolder source, target, packages, log;
    std::string said;

private:
    // It lies beside the tests.
    static fs::path Program() { return fs::read_symlink("/proc/self/exe").parent_path() / "asset-builder"; }
};

TEST_F(AssetBuilderTest, FilesFollowTheirSource) {
    source.Write("pages/Common/TipLayer.page", "tip");
    source.Write("Dador/Settings/X.json", "{}");
    source.Write("tables/ECONOMY.md", "for designers");
    target.Write("fonts/letters.ttf", "from elsewhere");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(target.Read("Common/TipLayer.page"), "tip");
    EXPECT_EQ(target.Read("Dador/Settings/X.json"), "{}");
    EXPECT_FALSE(fs::exists(target.path / "ECONOMY.md"));

    source.Write("pages/Common/TipLayer.page", "new");
    fs::remove(source.path / "Dador/Settings/X.json");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(target.Read("Common/TipLayer.page"), "new");
    EXPECT_FALSE(fs::exists(target.path / "Dador")) << "empty folders go too";
    EXPECT_EQ(target.Read("fonts/letters.ttf"), "from elsewhere");
}

TEST_F(AssetBuilderTest, OnlyWhatChangedIsBuilt) {
    source.Write("art/One/a.svg", Svg(4, 4, ""));
    source.Write("art/Two/b.svg", Svg(4, 4, ""));
    ASSERT_TRUE(Build()) << said;
    const auto one = fs::last_write_time(target.path / "One.png"), two = fs::last_write_time(target.path / "Two.png");

    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(fs::last_write_time(target.path / "One.png"), one);

    source.Write("art/Two/b.svg", Svg(8, 4, ""));
    fs::remove(target.path / "One.png");
    ASSERT_TRUE(Build()) << said;
    EXPECT_NE(fs::last_write_time(target.path / "Two.png"), two);
    EXPECT_TRUE(fs::exists(target.path / "One.png")) << "what was lost is made again";
}

// A red field of 20 x 10 in a drawing of 40 x 30, of which 5 on the left and 6 below are shadow.
TEST_F(AssetBuilderTest, SpritesSayWhereTheyLie) {
    source.Write("art/Common/CommonAtlas/panel.svg", Svg(40, 30, "<rect x='10' y='8' width='20' height='10' fill='#f00'/>"));
    source.Write("art/Common/CommonAtlas/pictures.list", "# a note\npanel border=11,12,13,14 shadow=5,6,0,0 gray\n");
    ASSERT_TRUE(Build()) << said;
    const Atlas atlas(target.path, "Common/CommonAtlas");

    // One clear pixel stays on each side, so that the edge is soft when the picture is scaled.
    const Json& panel = atlas.sprites.at("panel");
    EXPECT_EQ(panel.at("size"), Json({35, 24}));
    EXPECT_EQ(panel.at("trim"), Json({9 - 5, 11 - 6, 9, 7}));
    EXPECT_EQ(panel.at("border"), Json({11, 12, 13, 14}));
    EXPECT_EQ(panel.at("at")[2], 22);
    EXPECT_EQ(panel.at("at")[3], 12);
    EXPECT_EQ(atlas.At("panel", 1, 1), kRed);
    EXPECT_EQ(atlas.At("panel", 20, 10), kRed);
    EXPECT_EQ(atlas.At("panel", 0, 5), (Color{255, 0, 0, 0})) << "clear, but of the colour beside it";
    EXPECT_EQ(atlas.At(panel.at("gray"), 5, 5), (Color{76, 76, 76, 255}));
}

TEST_F(AssetBuilderTest, PicturesKeepTheirDistance) {
    WriteEmoji("1f7e5", std::vector<std::string>(64, std::string(64, 'r')));
    std::string list;
    for (int i = 0; i < 60; ++i) list += fmt::format("p{} emoji=1f7e5 size={}x{}\n", i, 5 + i * 7 % 40, 5 + i * 11 % 30);
    source.Write("art/Kit/pictures.list", list);
    ASSERT_TRUE(Build()) << said;
    const Atlas atlas(target.path, "Kit");
    ASSERT_EQ(atlas.sprites.size(), 60u);

    int covered = 0;
    for (auto& [name, sprite] : atlas.sprites.items()) {
        const std::array<int, 4> a = sprite.at("at");
        covered += a[2] * a[3];
        // Their own edge goes on around them: half a pixel beside a picture is not its neighbour's yet.
        EXPECT_EQ(atlas.At(name, -1, -1), kRed) << name;
        EXPECT_EQ(atlas.At(name, a[2], a[3]), kRed) << name;
        for (auto& [otherName, other] : atlas.sprites.items()) {
            const std::array<int, 4> b = other.at("at");
            const bool isApart =
                a[0] + a[2] + 2 <= b[0] || b[0] + b[2] + 2 <= a[0] || a[1] + a[3] + 2 <= b[1] || b[1] + b[3] + 2 <= a[1];
            EXPECT_TRUE(isApart || name == otherName) << name << " and " << otherName;
        }
    }
    EXPECT_GT(covered, atlas.pixels->w * atlas.pixels->h * 3 / 4) << "packed tightly";
}

TEST_F(AssetBuilderTest, NoTextureHasAPowerOfTwoAsItsSide) {
    source.Write("art/Kit/red.svg", Svg(62, 30, "<rect width='62' height='30' fill='#f00'/>"));
    ASSERT_TRUE(Build()) << said;
    const Atlas atlas(target.path, "Kit");
    EXPECT_EQ(std::pair(atlas.pixels->w, atlas.pixels->h), std::pair(65, 33));
    EXPECT_EQ(atlas.At("red", 61, 29), kRed);
}

// Pictures of 370 pixels: four to a page, neighbours together, and what is too large for a page has one of its size.
TEST_F(AssetBuilderTest, LargeAtlasesHaveSeveralPages) {
    const auto square = [](int width, int height) {
        return Svg(width, height, fmt::format("<rect width='{}' height='{}' fill='#f00'/>", width, height));
    };
    source.Write("art/Kit/_square.svg", square(370, 370));
    std::string list;
    for (int i = 0; i < 6; ++i) list += fmt::format("{} svg=_square\n", "fbdace"[i]);
    source.Write("art/Kit/pictures.list", list);
    source.Write("art/Kit/wide.svg", square(1500, 900));
    ASSERT_TRUE(Build()) << said;

    const Json atlas = Json::parse(target.Read("Kit.atlas"));
    EXPECT_EQ(atlas.at("more"), Json({"Kit-2.png", "Kit-3.png"}));
    std::map<int, std::string> pages;
    for (auto& [name, sprite] : atlas.at("sprites").items()) pages[sprite.value("page", 1)] += name;
    EXPECT_EQ(pages, (std::map<int, std::string>{{1, "wide"}, {2, "abdf"}, {3, "ce"}}));
    const auto sizeOf = [&](const char* page) {
        const Surface pixels(IMG_Load((target.path / page).c_str()), SDL_FreeSurface);
        return pixels ? std::pair(pixels->w, pixels->h) : std::pair(0, 0);
    };
    EXPECT_EQ(sizeOf("Kit.png"), std::pair(1502, 902));
    EXPECT_EQ(sizeOf("Kit-2.png"), std::pair(744, 744));
    const auto [width, height] = sizeOf("Kit-3.png");
    EXPECT_EQ(width * height, 744 * 372) << "no larger than needed";

    const auto written = fs::last_write_time(target.path / "Kit-3.png");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(fs::last_write_time(target.path / "Kit-3.png"), written);
    fs::remove(target.path / "Kit-3.png");
    ASSERT_TRUE(Build()) << said;
    EXPECT_TRUE(fs::exists(target.path / "Kit-3.png")) << "what was lost is made again";

    source.Write("art/Kit/broken.svg", "<svg");
    EXPECT_FALSE(Build());
    EXPECT_FALSE(Build());
    EXPECT_TRUE(fs::exists(target.path / "Kit-3.png")) << "the last good atlas stays whole";
    fs::remove(source.path / "art/Kit/broken.svg");

    fs::remove(source.path / "art/Kit/wide.svg");
    ASSERT_TRUE(Build()) << said;
    EXPECT_TRUE(fs::exists(target.path / "Kit-2.png"));
    EXPECT_FALSE(fs::exists(target.path / "Kit-3.png")) << "nothing lies on it any more";

    source.Write("art/Kit-2/square.svg", square(4, 4));
    EXPECT_FALSE(Build());
    EXPECT_NE(said.find("Kit-2: is named like a page of Kit"), std::string::npos) << said;

    fs::remove_all(source.path / "art");
    ASSERT_TRUE(Build()) << said;
    EXPECT_FALSE(fs::exists(target.path / "Kit-2.png"));
}

TEST_F(AssetBuilderTest, PackagePicturesAreAveragedAndLaidOverDrawings) {
    WriteEmoji("1f34e", {"r r r r ", " r r r r", "r r r r ", " r r r r", "rrrrrrrr", "rrrrrrrr", "rrrrrrrr", "rrrrrrrr"});
    source.Write("art/Tiles/tile.svg", Svg(10, 10, "<rect width='10' height='10' fill='#00f'/>"));
    source.Write("art/Tiles/pictures.list", "apple emoji=1f34e size=4\ntile_apple on=tile emoji=1f34e size=4 at=2,-1\n");
    ASSERT_TRUE(Build()) << said;
    const Atlas atlas(target.path, "Tiles");

    EXPECT_EQ(atlas.sprites.at("apple").at("size"), Json({4, 4}));
    EXPECT_EQ(atlas.At("apple", 1, 1), (Color{255, 0, 0, 128})) << "clear pixels add no black";
    EXPECT_EQ(atlas.At("apple", 1, 3), kRed);

    // From (5, 4) to (9, 8): the middle, moved right and down.
    EXPECT_EQ(atlas.sprites.at("tile_apple").at("size"), Json({10, 10}));
    EXPECT_EQ(atlas.At("tile_apple", 5, 4), (Color{128, 0, 127, 255}));
    EXPECT_EQ(atlas.At("tile_apple", 8, 7), kRed);
    EXPECT_EQ(atlas.At("tile_apple", 4, 7), kBlue);
    EXPECT_EQ(atlas.At("tile_apple", 8, 8), kBlue);
}

TEST_F(AssetBuilderTest, StylesColorDrawings) {
    source.Write("art/Kit/_button.svg", Svg(6, 6, "<rect class='face' width='6' height='6'/>"));
    source.Write("art/Kit/red.css", ".face { fill: #f00 }");
    source.Write("art/Other/pictures.list", "button svg=Kit/_button style=Kit/red size=12x6\n");
    ASSERT_TRUE(Build()) << said;
    const Atlas atlas(target.path, "Other");
    EXPECT_EQ(atlas.sprites.at("button").at("size"), Json({12, 6}));
    EXPECT_EQ(atlas.At("button", 4, 3), kRed) << "keeps its shape, in the middle";
    EXPECT_EQ(atlas.At("button", 0, 3).a, 0);
    EXPECT_FALSE(fs::exists(target.path / "Kit.atlas")) << "drawings for others make no atlas";
}

TEST_F(AssetBuilderTest, AGameBringsPicturesIntoAnAtlasOfOthers) {
    source.Write("art/Tiles/pictures.list", "first svg=Shells/_shell size=4\ninclude tile.list\n");
    source.Write("art/Shells/_shell.svg", Svg(8, 8, "<rect width='8' height='8' fill='#f00'/>"));
    source.Write("art/Shells/tile.list", "shell svg=_shell size=6\n");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(Atlas(target.path, "Tiles").sprites.at("shell").at("size"), Json({6, 6}));
    EXPECT_FALSE(fs::exists(target.path / "Shells.atlas"));

    source.Write("art/Shells/tile.list", "shell svg=_shell size=7\n");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(Atlas(target.path, "Tiles").sprites.at("shell").at("size"), Json({7, 7})) << "a change there is seen";
    source.Write("art/Wheel/tile.list", "shell svg=Shells/_shell\n");
    EXPECT_FALSE(Build());
    EXPECT_NE(said.find("Wheel/tile.list:1: shell has a line already: "), said.npos) << said;
}

TEST_F(AssetBuilderTest, MapsBecomeNumbers) {
    source.Write("levels/Maps/1.map", "# Two layers\n[]..[]\n..[]..\n\n[][]\n\n.[].\n");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(target.Read("Maps/1.map"), R"({"p":[0,50,0],"l":[{"p":[0,0,-100],"t":[[-100,50,0],[100,50,0],[0,-50,0]]},)"
                                         R"({"p":[0,0,-200],"t":[[-50,0,0],[50,0,0]]},{"p":[0,0,-300],"t":[[0,0,0]]}]})");

    source.Write("levels/Maps/1.map", "# A letter\nnever mirrored\n[][][]\n");
    ASSERT_TRUE(Build()) << said;
    EXPECT_EQ(target.Read("Maps/1.map"),
              R"({"p":[0,50,0],"mirror":0,"l":[{"p":[0,0,-100],"t":[[-100,0,0],[0,0,0],[100,0,0]]}]})");
}

TEST_F(AssetBuilderTest, MistakesNameTheirPlace) {
    struct Case {
        const char *file, *content, *expected;
    };
    const std::string font = Svg(9, 9, "<text font-family=\"Comic Sans MS\">hi</text>"),
                      picture = Svg(9, 9, "<image href='a.webp'/>"), broken = "<svg",
                      large = Svg(3000, 9, "<rect width='3000' height='9'/>");
    const Case cases[]{
        {"art/Kit/pictures.list", "\nicon colour=red", "pictures.list:2: colour"},
        {"art/Kit/pictures.list", "icon size=big svg=fine", "pictures.list:1: size"},
        {"art/Kit/pictures.list", "icon size=1e30 svg=fine", "pictures.list:1: size: must be from 1 to 2046"},
        {"art/Kit/pictures.list", "fine gray\nfine gray", "pictures.list:2: fine"},
        {"art/Kit/pictures.list", "icon", "pictures.list:1: there is no icon.svg"},
        {"art/Kit/pictures.list", "icon emoji=1f34f size=9", "pictures.list:1: the picture package has no 1f34f"},
        {"art/Kit/pictures.list", "icon emoji=1f34e", "pictures.list:1: a picture of the package needs a size"},
        {"art/Kit/pictures.list", "icon emoji=1f34e size=99", "pictures.list:1: the package's picture is only 1 pixel"},
        {"art/Kit/pictures.list", "icon svg=fine on=icon", "pictures.list:1: the line of icon must stand above"},
        {"art/Kit/letters.svg", font.c_str(), "letters.svg:2: the game has no font named 'Comic Sans MS'"},
        {"art/Kit/inside.svg", picture.c_str(), "inside.svg:2: pictures inside drawings"},
        {"art/Kit/broken.svg", broken.c_str(), "broken.svg:1: cannot be drawn"},
        {"art/Kit/large.svg", large.c_str(), "large is 3000x9, but a picture may have at most 2046x2046"},
        {"pages/Note.txt", "", "Note.txt: has the same key as"},
        {"levels/1.map", "# a note\n[][]\n[][]..", "1.map:3: is not as wide"},
        {"levels/1.map", "[]\n\n[].[", "1.map:3: column 4: only [] and . are known"},
        {"levels/1.map", "[]\n# a note\n.[", "1.map:3: column 2: only [] and . are known"},
        {"levels/1.map", "[][]\n\n[]..[]..[]..[]..", "1.map:3: column 1: a map is at most 7 tiles wide and high"},
        {"levels/1.map", "[][][]\n\n..[]..", "1.map:3: column 3: the tile lies exactly on one of the layer below"},
        {"levels/1.map", "[][]\n[][]", "1.map: tiles that make no whole triple: 1"},
    };
    WriteEmoji("1f34e", {"r"});
    source.Write("art/Kit/fine.svg", Svg(4, 4, ""));
    source.Write("levels/Note.txt", "");
    ASSERT_TRUE(Build()) << said;
    const std::string before = target.Read("Kit.atlas");

    for (auto& mistake : cases) {
        source.Write(mistake.file, mistake.content);
        EXPECT_FALSE(Build()) << mistake.expected;
        EXPECT_NE(said.find(mistake.expected), std::string::npos) << "expected: " << mistake.expected << "\nsaid: " << said;
        EXPECT_FALSE(Build()) << "a mistake stays one until it is mended";
        EXPECT_EQ(target.Read("Kit.atlas"), before) << "the last good atlas stays";
        fs::remove(source.path / mistake.file);
    }
    EXPECT_TRUE(Build()) << said;
}

// Its second sentence speaks of dark tiles that wait until nothing lies on them.
TEST(FirstMapTest, EachTileThatTheGuidePicksSetsADarkOneFree) {
    const auto map = Taplo::MapConfig::Read(builder::MapFromDrawing("assets/levels/TileMatchGame/MapConfigs/1.map"));
    const Taplo::TileStack stack(map.tiles);
    for (const int fromEnd : {6, 2, 4}) {
        const int tile = stack.Count() - fromEnd;
        EXPECT_EQ(stack.CoverCount(tile), 0);
        ASSERT_EQ(stack.Below(tile).size(), 1u);
        EXPECT_EQ(stack.CoverCount(stack.Below(tile).front()), 1);
    }
}

TEST(BrokenFilesTest, WhatDesignersDrawAndList) {
    const TempFolder folder;
    BrokenFiles::Try("a map", BrokenFiles::ReadSource("levels/TileMatchGame/MapConfigs/20.map"), [&](const std::string& text) {
        folder.Write("20.map", text);
        builder::MapFromDrawing(folder.path / "20.map");
    });
    BrokenFiles::Try("pictures", BrokenFiles::ReadSource("art/Kit/pictures.list"), [&](const std::string& text) {
        folder.Write("pictures.list", text);
        builder::ReadPictureList(folder.path / "pictures.list", folder.path);
    });
}

}  // namespace
