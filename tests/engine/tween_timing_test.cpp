// Guards the timing of tweens: where a value stands after each frame, in chains and loops, whatever the frames are like.
#include <vector>

#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Scene.h"
#include "tests/engine/TweenStage.h"

using namespace engine;

namespace {

struct TimingCase {
    const char* name;
    void (*start)(Slide&);
    std::vector<float> frames;
    std::vector<float> places;  // after each frame
};

void PrintTo(const TimingCase& c, std::ostream* out) { *out << c.name; }

class TweenTiming : public testing::TestWithParam<TimingCase> {};

TEST_P(TweenTiming, PutsTheValueWhereItBelongsInEveryFrame) {
    TweenStage stage;
    Slide slide;
    GetParam().start(slide);
    EXPECT_EQ(slide.x, 0) << "moved before the first update";
    for (std::size_t i = 0; i < GetParam().frames.size(); ++i) {
        stage.Advance(GetParam().frames[i]);
        EXPECT_NEAR(slide.x, GetParam().places[i], 1e-3f) << "after frame " << i;
    }
}

const TimingCase kTimings[] = {
    {"single", [](Slide& s) { s.To(10, 1); }, {0.25f, 0.25f, 0.25f, 0.25f, 0.25f}, {2.5f, 5, 7.5f, 10, 10}},
    {"ends_at_a_frame_in_spite_of_rounding",
     [](Slide& s) { s.To(3, 0.3f).SetLoops(-1); },
     {0.1f, 0.1f, 0.1f, 0.1f},
     {1, 2, 0, 1}},
    {"delay_hands_on_the_rest_of_its_frame", [](Slide& s) { s.To(10, 1).SetDelay(0.3f); }, {0.2f, 0.2f, 0.4f, 1}, {0, 1, 5, 10}},
    {"no_duration", [](Slide& s) { s.To(10, 0); }, {0.1f}, {10}},
    {"from", [](Slide& s) { s.To(10, 1).From({20, 0, 0, 0}); }, {0.5f, 0.5f}, {15, 10}},
    {"restart", [](Slide& s) { s.To(10, 1).SetLoops(2); }, {0.75f, 0.5f, 0.5f, 0.5f}, {7.5f, 2.5f, 7.5f, 10}},
    {"yoyo", [](Slide& s) { s.To(10, 1).SetLoops(2, LoopType::Yoyo); }, {0.75f, 0.5f, 0.5f, 0.5f}, {7.5f, 7.5f, 2.5f, 0}},
    {"incremental",
     [](Slide& s) { s.To(10, 1).SetLoops(3, LoopType::Incremental); },
     {0.75f, 0.5f, 1, 1},
     {7.5f, 12.5f, 22.5f, 30}},
    {"many_loops_in_one_frame", [](Slide& s) { s.To(10, 0.1f).SetLoops(-1, LoopType::Incremental); }, {1.05f, 1}, {105, 205}},
    {"blended_changes_add_up",
     [](Slide& s) {
         s.To(10, 1);
         s.By(100, 1);
         s.By(-50, 0.5f);
     },
     // The plain one decides anew each frame; the others add what has come since.
     {0.5f},
     {5 + 50 - 50}},
    {"blended_loops", [](Slide& s) { s.By(10, 1).SetLoops(-1, LoopType::Incremental); }, {0.5f, 1, 10}, {5, 15, 115}},

    {"chain_starts_each_step_where_the_last_one_ended",
     [](Slide& s) { Sequence().Append(s.To(10, 0.1f)).AppendInterval(0.1f).Append(s.To(0, 0.2f)); },
     {0.05f, 0.1f, 0.1f, 0.05f, 0.1f},
     {5, 10, 7.5f, 5, 0}},
    {"chain_in_one_frame", [](Slide& s) { Sequence().Append(s.To(10, 0.1f)).Append(s.By(5, 0.1f)); }, {1}, {15}},
    {"join",
     [](Slide& s) { Sequence().AppendInterval(1).Append(s.By(10, 1)).Join(s.By(100, 0.5f)).Append(s.To(0, 1)); },
     {1.25f, 0.25f, 0.5f, 0.5f},
     {2.5f + 50, 5 + 100, 110, 55}},
    {"insert", [](Slide& s) { Sequence().Append(s.By(10, 1)).Insert(0.5f, s.By(10, 1)); }, {0.5f, 0.5f, 0.5f}, {5, 15, 20}},
    {"a_step_with_delay_and_loops_takes_its_whole_time",
     [](Slide& s) {
         Sequence chain;
         Tween step = s.To(10, 1);
         chain.Append(step);
         step.SetDelay(0.5f).SetLoops(2, LoopType::Yoyo);  // as the steps of nodes are set: after they were appended
         chain.Append(s.To(-10, 1));
     },
     {0.5f, 1, 0.5f, 0.5f, 0.5f},
     {0, 10, 5, 0, -5}},
    {"restarted_chain_goes_back_to_where_it_began",
     [](Slide& s) { Sequence().AppendInterval(0.5f).Append(s.To(10, 0.5f)).Append(s.By(5, 0.5f)).SetLoops(-1); },
     {0.75f, 0.5f, 0.5f, 0.5f, 3},
     {5, 12.5f, 0, 5, 5}},
    {"yoyo_chain",
     [](Slide& s) { Sequence().Append(s.To(10, 1)).AppendInterval(1).Append(s.To(30, 1)).SetLoops(3, LoopType::Yoyo); },
     {1.5f, 1, 1, 1, 1, 1, 1, 2},
     {10, 20, 20, 10, 5, 5, 10, 30}},
    {"incremental_chain_goes_on_from_where_it_ended",
     [](Slide& s) { Sequence().Append(s.To(10, 1)).Append(s.To(5, 1)).SetLoops(3, LoopType::Incremental); },
     {1, 1, 1, 1, 1, 0.5f, 1},
     {10, 5, 15, 10, 20, 17.5f, 15}},
    {"incremental_chain_in_one_frame",
     [](Slide& s) { Sequence().Append(s.By(10, 1)).Append(s.To(15, 1)).SetLoops(3, LoopType::Incremental); },
     {100},
     {45}},
    {"a_looping_chain_within_a_yoyo_chain_runs_all_its_way_back",
     [](Slide& s) {
         Sequence inner;
         inner.Append(s.To(10, 1)).SetLoops(2, LoopType::Incremental);
         Sequence().Append(inner).SetLoops(2, LoopType::Yoyo);
     },
     {1.5f, 0.5f, 0.5f, 1, 0.5f},
     {15, 20, 15, 5, 0}},
    {"steps_without_length_loop_back_and_forth",
     [](Slide& s) { Sequence().AppendInterval(1).Append(s.To(10, 0)).AppendInterval(1).SetLoops(2, LoopType::Yoyo); },
     {0.5f, 1, 1, 1},
     {0, 10, 10, 0}},
};

INSTANTIATE_TEST_SUITE_P(Cases, TweenTiming, testing::ValuesIn(kTimings), [](const auto& info) { return info.param.name; });

struct EaseCase {
    const char* name;
    EaseSettings settings;
    float duration;
    float quarter, half, threeQuarters;
};

TEST(Eases, FollowTheirFormulas) {
    const EaseCase cases[] = {
        {"default is out-quad", {}, 1, 0.4375f, 0.75f, 0.9375f},
        {"linear", {.ease = Ease::Linear}, 1, 0.25f, 0.5f, 0.75f},
        {"in-sine", {.ease = Ease::InSine}, 1, 0.07612f, 0.29289f, 0.61732f},
        {"out-sine", {.ease = Ease::OutSine}, 1, 0.38268f, 0.70711f, 0.92388f},
        {"in-out-cubic", {.ease = Ease::InOutCubic}, 1, 0.0625f, 0.5f, 0.9375f},
        {"in-expo", {.ease = Ease::InExpo}, 1, 0.00552f, 0.03125f, 0.17678f},
        {"out-back", {.ease = Ease::OutBack}, 1, 0.81741f, 1.08770f, 1.06413f},
        {"out-bounce", {.ease = Ease::OutBounce}, 1, 0.47266f, 0.765625f, 0.97266f},
        // 2^(-10u)·sin((u·D - p/4)·2π/p) + 1
        {"out-elastic, amplitude 0",
         {.ease = Ease::OutElastic, .amplitude = 0, .period = 0.6f},
         1.2f,
         1.17678f,
         0.96875f,
         1.00552f},
        // The same with height 2, where the shift is a twelfth of the period.
        {"out-elastic, amplitude 2",
         {.ease = Ease::OutElastic, .amplitude = 2, .period = 0.6f},
         1.2f,
         1.17678f,
         0.96875f,
         1.00552f},
        {"a drawn curve", {.curve = std::make_shared<EaseCurve>(EaseCurve{{{0, 0}, {0.5f, 2}, {1, 1}}})}, 1, 1.25f, 2, 1.625f},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(EaseAt(c.settings, 0, c.duration), 0) << c.name;
        EXPECT_NEAR(EaseAt(c.settings, c.duration / 4, c.duration), c.quarter, 1e-4f) << c.name;
        EXPECT_NEAR(EaseAt(c.settings, c.duration / 2, c.duration), c.half, 1e-4f) << c.name;
        EXPECT_NEAR(EaseAt(c.settings, c.duration * 3 / 4, c.duration), c.threeQuarters, 1e-4f) << c.name;
        EXPECT_EQ(EaseAt(c.settings, c.duration, c.duration), 1) << c.name;
    }
}

TEST(Eases, CurvesAreWrittenInTemplates) {
    auto read = [](const char* text) {
        std::shared_ptr<const EaseCurve> curve;
        ReadValue(Attribute{.key = "curve", .value = text, .hasValue = true, .file = "test"}, curve);
        return curve;
    };
    EXPECT_EQ(read("0,0 0.5,1.25 1,1")->At(0.5f), 1.25f);
    for (const char* wrong : {"", " ", "0,0", "0,0 1,1 2", "0,0 1", "0,0 1,1 0.5,1", "0 0 1 1", "0,0 1,x", "0,0 1,1 and more"})
        EXPECT_THROW(read(wrong), FileMistake) << wrong;
}

TEST(Eases, AllRunFromStartToEndWithoutAJump) {
    for (int ease = 0; ease <= int(Ease::InOutBounce); ++ease) {
        const EaseSettings settings{.ease = Ease(ease), .amplitude = 1.2f};
        float before = 0;
        for (int i = 1; i <= 1000; ++i) {
            const float now = EaseAt(settings, float(i) / 1000, 1);
            EXPECT_LT(std::abs(now - before), 0.05f) << "ease " << ease << " at " << i;
            before = now;
        }
        EXPECT_EQ(before, 1) << "ease " << ease;
    }
}

TEST(TweenActions, MoveTheObjectsOfTheScene) {
    Scene scene;
    Random random(1);
    TweenStage stage;
    auto& object = SceneObject::Create("object");

    object.SetWorldEuler({0, 0, 350});
    TweenWorldRotation(object, {0, 0, 10}, 1).SetEase(Ease::Linear);
    stage.Advance(0.5f);
    EXPECT_NEAR(std::remainder(object.WorldEuler().z, 360.0f), 0, 1e-3f) << "not the shortest way";
    stage.Advance(0.5f);
    EXPECT_EQ(object.WorldEuler().z, 10);

    TweenRotateBy(object, {0, 0, 720}, 1);
    stage.Advance(1);
    EXPECT_EQ(object.LocalEuler().z, 730);

    // Two equally long legs, and a rounded way that still passes all points.
    for (bool isSmooth : {false, true}) {
        object.SetWorldPosition({0, 0, 0});
        TweenPath(object, {{100, 0}, {100, 100}}, 1, isSmooth).SetEase(Ease::Linear);
        stage.Advance(0.5f);
        EXPECT_NEAR((object.WorldPosition() - Vec3(100, 0)).Length(), 0, 1e-2f);
        stage.Advance(0.25f);
        EXPECT_NEAR(object.WorldPosition().x, isSmooth ? 106 : 100, 1);
        stage.Advance(0.25f);
        EXPECT_EQ(object.WorldPosition(), Vec3(100, 100));
    }

    TweenShake(object, 0.5f, {30, 10, 0});
    float farthest = 0;
    for (int i = 0; i < 30; ++i) {
        stage.Advance(1 / 60.0f);
        const Vec3 offset = object.WorldPosition() - Vec3(100, 100);
        farthest = std::max(farthest, offset.Length());
        EXPECT_LE(std::abs(offset.y), 10.1f);
    }
    EXPECT_GT(farthest, 5);
    EXPECT_NEAR((object.WorldPosition() - Vec3(100, 100)).Length(), 0, 1e-3f);
    EXPECT_EQ(stage.tweens.Count(), 0);
}

TEST(TweenNumbers, LargeOnesArriveExactly) {
    TweenStage stage;
    double shown = 0;
    TweenNumber(16'777'217, 2'000'000'001, 1, [&](double number) { shown = number; }).SetEase(Ease::Linear);
    stage.Advance(0);
    EXPECT_EQ(shown, 16'777'217);
    stage.Advance(0.5f);
    EXPECT_EQ(shown, 1'008'388'609);
    stage.Advance(0.5f);
    EXPECT_EQ(shown, 2'000'000'001);
}

}  // namespace
