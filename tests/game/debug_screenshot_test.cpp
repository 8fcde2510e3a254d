// Guards the pictures that the C key keeps: twice as fine as the screen, and never in place of an older one.
#include <SDL_image.h>

#include "engine/draw/Text.h"
#include "engine/files/Store.h"
#include "engine/ui/Input.h"
#include "game/debug/CaptureScreenshot.h"
#include "tests/engine/DrawStage.h"
#include "tests/engine/TempFolder.h"
#include "tests/engine/TextFontFolder.h"

namespace Taplo {
namespace {

class ScreenshotTest : public engine::DrawStage {
protected:
    TempFolder folder;
    engine::Store store{folder.path.string()};
    engine::TextPainter texts{TextFontFolder()};
    engine::Input input;
};

TEST_F(ScreenshotTest, KeepsTheScreenTwiceAsFineUnderANameThatIsFree) {
    MakeImage({-50.25f, 0}, {99.5f, 200}, engine::Color::Hex(0xff0000));
    folder.Write("IMG0.PNG", "an older one");
    engine::SceneObject::Create("keys").Add<CaptureScreenshot>();
    input.Press(engine::Key::Other, 'x');
    input.Press(engine::Key::Other, 'c');
    input.Press(engine::Key::Other, 'c');
    EXPECT_EQ(folder.Read("IMG0.PNG"), "an older one");
    EXPECT_TRUE(exists(folder.path / "IMG2.PNG"));
    EXPECT_FALSE(exists(folder.path / "IMG3.PNG"));

    SDL_Surface* picture = IMG_Load((folder.path / "IMG1.PNG").c_str());
    ASSERT_NE(picture, nullptr);
    EXPECT_EQ(picture->w, 2 * kSize);
    EXPECT_EQ(picture->h, 2 * kSize);
    const auto redAt = [&](int x) {
        return int(static_cast<Uint8*>(picture->pixels)[kSize * picture->pitch + x * picture->format->BytesPerPixel]);
    };
    EXPECT_EQ(redAt(198), 255) << "half a pixel of the screen";
    EXPECT_EQ(redAt(199), 0);
    SDL_FreeSurface(picture);

    Draw();
    EXPECT_EQ(At(-50, 0), engine::kRed) << "the screen is as it was";
}

}  // namespace
}  // namespace Taplo
