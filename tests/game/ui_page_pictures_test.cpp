// Guards how a page comes while its pictures are on their way: as a whole, and in the end also without one that is damaged.
#include <SDL.h>
#include <SDL_image.h>

#include "engine/app/Window.h"
#include "engine/core/Worker.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/ComponentType.h"
#include "game/ui/widgets/ButtonUtil.h"
#include "tests/engine/LogWatch.h"
#include "tests/game/PageStage.h"

namespace Taplo {
namespace {

struct PicturePage : PageBase {};
const auto type = engine::Describe<PicturePage>("PicturePage").Is<PageBase>().Page();

// In a window that somebody sees, a green ground with a red picture of an atlas in its middle.
class PagePicturesTest : public PageStage {
protected:
    PagePicturesTest() {
        engine::RegisterPictures(assets);
        SDL_ShowWindow(SDL_RenderGetWindow(window.Renderer()));
        SDL_Surface* red = SDL_CreateRGBSurfaceWithFormat(0, 48, 48, 32, SDL_PIXELFORMAT_RGBA32);
        SDL_FillRect(red, nullptr, SDL_MapRGBA(red->format, 255, 0, 0, 255));
        folder.Write("Kit.atlas", R"({"image": "Kit.png", "sprites": {"red": {"at": [8, 8, 32, 32], "size": [32, 32]}}})");
        IMG_SavePNG(red, Picture().c_str());
        SDL_FreeSurface(red);
        WritePage("Page",
                  "Page stretch\n  + Canvas order=200\n  + PicturePage _isPopup\n  + Image color=#00ff00\n"
                  "  picture size=400x400\n    + Image sprite=Kit/red\n");
    }
    std::string Picture() const { return (folder.path / "Kit.png").string(); }

    // From 0xff000000 on: blue, green, red.
    Uint32 Frame(int x) {
        loop.Step(0.01f);
        painter.BeginFrame({});
        drawer.Draw(painter);
        painter.EndFrame();
        Uint32 pixel = 0;
        const SDL_Rect area{540 + x, 960, 1, 1};
        SDL_RenderReadPixels(window.Renderer(), &area, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
        return pixel;
    }

    static constexpr Uint32 kWhite = 0xffffffff, kGreen = 0xff00ff00, kRed = 0xff0000ff;
    engine::Window window{{"test", 1080, 1920, false}};
    engine::Painter painter{window.Renderer()};
    engine::Workers workers;
};

TEST_F(PagePicturesTest, ItComesWithThem) {
    const auto opening = Dador::OpenPage("Page");
    int empty = 0;
    Uint32 middle;
    for (; (middle = Frame(0)) == kWhite && empty < 1000; ++empty) SDL_Delay(1);
    EXPECT_EQ(middle, kRed);
    EXPECT_GT(empty, 0);
    EXPECT_EQ(Frame(300), kGreen);
}

TEST_F(PagePicturesTest, ItHearsNothingAndHidesWhatLiesBelowUntilItCanBeSeen) {
    int below = 0, taps = 0;
    ButtonUtil::SetBtnFunc(AddNode<Button>(MakeTouchable("below", {}, {900, 900})), [&] { ++below; });
    engine::Completion<> late;
    const auto open = [&] {
        const auto opening = Dador::OpenPage("Page");
        for (int frame = 0; frame < 1000 && opening.IsPending(); ++frame) Frame(0);
        const auto page = opening.Get();
        page->Get<engine::Canvas>()->pictures = late.GetTask();
        ButtonUtil::SetBtnFunc(AddNode<Button>(*page->Object().Find("picture")), [&] { ++taps; });
        for (int frame = 0; frame < 20; ++frame) {
            EXPECT_EQ(Frame(0), kWhite);
            input.Tap(Pixel(0, 0));
        }
        EXPECT_EQ(taps + below, 0);
    };
    open();
    input.Press(engine::Key::Back);
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(std::exchange(below, 0), 1) << "the back key takes it away at once";

    open();
    late.Set();
    for (int frame = 0; frame < 1000 && Frame(0) != kRed; ++frame) SDL_Delay(1);
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(below, 0);
}

// He has tapped where he sees nothing yet, and taps once more just as it comes.
TEST_F(PagePicturesTest, WhoeverTapsOnWhileItIsAwaitedBuysNothing) {
    constexpr float kWait = 2, kLook = 0.5f;  // seconds
    engine::Completion<> late;
    PageBase* page = Open("Page");
    page->Get<engine::Canvas>()->pictures = late.GetTask();
    auto& buy = *page->Object().Find("picture");
    buy.Add<Costs>();
    int bought = 0;
    ButtonUtil::SetBtnFunc(AddNode<Button>(buy), [&] { ++bought; });
    const auto rest = [&](float seconds) {
        for (int frames = int(seconds * 100); frames > 0; --frames) Frame(0);
    };
    rest(kWait);
    input.Tap(Pixel(0, 0));
    late.Set();
    for (int frame = 0; frame < 1000 && Frame(0) != kRed; ++frame) SDL_Delay(1);
    rest(kLook);
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(bought, 0);
    rest(1);
    input.Tap(Pixel(0, 0));
    EXPECT_EQ(bought, 1);
}

TEST_F(PagePicturesTest, ItComesWithoutADamagedOne) {
    std::filesystem::resize_file(Picture(), 60);  // its size can still be read
    const LogWatch log(engine::LogLevel::Error);
    ASSERT_TRUE(Open("Page"));
    for (int frame = 0; frame < 10; ++frame) loop.WaitForLoads(), Frame(0);
    EXPECT_EQ(Frame(0), kGreen);
    EXPECT_EQ(log.Count("asset Kit: a picture is damaged"), 1);
    EXPECT_EQ(log.lines.size(), 1U);
}

}  // namespace
}  // namespace Taplo
