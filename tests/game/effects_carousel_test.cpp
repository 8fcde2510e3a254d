// Guards that decorations take turns, and that one which is hidden or gone holds nobody up.
#include <gtest/gtest.h>

#include "engine/anim/SkeletonView.h"
#include "game/effects/AnimatorCarouselCtrl.h"
#include "tests/game/FrameworkStage.h"

namespace Taplo {
namespace {

class CarouselTest : public testing::Test, protected FrameworkStage {
protected:
    CarouselTest() {
        engine::RegisterPictureFiles<engine::Skeleton>(assets);
        folder.Write("assets/Hop.skeleton", "Hop\n  parts\n    box at=0,0\n  hop\n    box\n      + 0.5 at=0,50\n");
        hop = assets.LoadNow<engine::Skeleton>("Hop");
    }
    engine::SkeletonView& Add(const char* name) {
        auto& view = engine::SceneObject::Create(name).Add<engine::SkeletonView>();
        view.animation = "hop";
        view.SetSkeleton(hop);
        view.Object().Add<CarouselTurn>();
        return view;
    }
    // Who begins to play, and how many seconds from now.
    std::string Watch(float seconds) {
        constexpr float kStep = 0.125f;
        std::string begun;
        std::vector<engine::SkeletonView*> playing;
        for (float time = kStep; time <= seconds; time += kStep) {
            loop.Step(kStep);
            for (auto* view : scene.FindAll<engine::SkeletonView>()) {
                const bool wasPlaying = std::erase(playing, view) > 0;
                if (view->HasPlayed(0)) continue;
                playing.push_back(view);
                if (!wasPlaying) begun += fmt::format("{}{} ", view->Object().Name(), time);
            }
        }
        return begun;
    }
    engine::AssetPtr<engine::Skeleton> hop;
};

TEST_F(CarouselTest, OnePlaysAfterTheOther) {
    auto &a = Add("a"), &b = Add("b"), &c = Add("c");
    Watch(1);  // each has shown itself once
    The<AnimatorCarouselCtrl>().delayTime = 3;
    EXPECT_EQ(Watch(13), "a2 b5.875 c9.75 ") << "3 s after the last one, and another one in which it has rested";
    EXPECT_EQ(Watch(4), "a0.625 ");

    b.SetEnabled(false);
    EXPECT_EQ(Watch(4), "c0.5 ") << "who is switched off is passed over";
    b.SetEnabled(true);
    EXPECT_EQ(Watch(1.25f), "b0.125 a0.375 ");
    a.Object().SetActive(false);  // in the middle of its turn
    EXPECT_EQ(Watch(4), "b3 ");

    c.Object().Destroy();
    a.Object().SetActive(true);
    EXPECT_EQ(Watch(1), "a0.125 ") << "to show that it is there";
    EXPECT_EQ(Watch(7), "a1.875 b5.75 ");
}

TEST_F(CarouselTest, WhatMovesAlreadyComesToItsEnd) {
    auto& a = Add("a");
    int ends = 0;
    for (int taps = 1; taps <= 40; ++taps) {  // each at another moment of its turn
        Watch(0.625f);
        a.SetAnimation(0, "hop", false).OnComplete([&] { ++ends; });
        Watch(0.625f);
        EXPECT_EQ(ends, taps);
    }
}

}  // namespace
}  // namespace Taplo
