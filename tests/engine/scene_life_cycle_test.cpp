// Guards the order of life-cycle calls, also when components change the scene from inside them.
#include <functional>
#include <map>
#include <stdexcept>

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/scene/Scene.h"
#include "tests/engine/AllocationCounter.h"

using namespace engine;

namespace {

std::vector<std::string> calls;

std::string Taken() {
    std::string all;
    for (auto& call : calls) all += (all.empty() ? "" : " ") + call;
    calls.clear();
    return all;
}

// Notes each of its calls and does what the test tells it to do in them.
class Probe : public Component {
public:
    explicit Probe(std::string name = "") : name(std::move(name)) {}
    ~Probe() override { --alive; }

    void Created() override { Note("created"); }
    void Enabled() override { Note("enabled"); }
    void Started() override { Note("started"); }
    void FixedUpdate() override { Note("fixed"); }
    void Update() override { Note("update"); }
    void LateUpdate() override { Note("late"); }
    void Disabled() override { Note("disabled"); }
    void Destroyed() override { Note("destroyed"); }

    Probe& On(const std::string& step, std::function<void()> action) {
        _actions[step] = std::move(action);
        return *this;
    }

    void Forget() { _actions.clear(); }

    std::string name;
    static inline int alive = 0;

private:
    void Note(const std::string& step) {
        calls.push_back((name.empty() ? Object().Name() : name) + "." + step);
        if (auto found = _actions.find(step); found != _actions.end()) found->second();
    }
    std::map<std::string, std::function<void()>> _actions;
    int _count = ++alive;
};

class SceneLife : public testing::Test {
protected:
    SceneLife() { calls.clear(), Probe::alive = 0; }

    void TearDown() override {
        for (auto* probe : scene.FindAll<Probe>(true)) probe->Forget();  // what they do needs the test's variables
    }

    void Frame() {
        scene.StartNew();
        scene.Update();
        scene.DestroyDoomed();
    }
    // a > b > c, switched off until the test lets them begin.
    void MakeChain() {
        for (std::string name : {"a", "b", "c"}) {
            SceneObject& object = SceneObject::Create(name, chain.empty() ? nullptr : chain.back());
            if (chain.empty()) object.SetActive(false);
            object.Add<Probe>();
            chain.push_back(&object);
        }
    }
    Probe& At(int i) { return *chain[std::size_t(i)]->Get<Probe>(); }

    Scheduler scheduler;
    Scene scene;
    std::vector<SceneObject*> chain;
};

}  // namespace

TEST_F(SceneLife, RunsFromCreationToDestruction) {
    MakeChain();
    EXPECT_EQ(Taken(), "");
    chain[0]->SetActive(true);
    EXPECT_EQ(Taken(), "a.created b.created c.created a.enabled b.enabled c.enabled");
    Frame();
    EXPECT_EQ(Taken(), "a.started b.started c.started a.update b.update c.update");
    At(1).SetEnabled(false);
    chain[0]->SetActive(false);
    EXPECT_EQ(Taken(), "b.disabled a.disabled c.disabled");
    chain[0]->SetActive(true);
    Frame();
    EXPECT_EQ(Taken(), "a.enabled c.enabled a.update c.update");
    chain[0]->Destroy();
    chain[0]->Destroy();
    EXPECT_EQ(Taken(), "");
    Frame();
    EXPECT_EQ(Taken(), "a.update c.update a.disabled c.disabled a.destroyed b.destroyed c.destroyed");
    EXPECT_EQ(Probe::alive, 0);
}

TEST_F(SceneLife, NeverTellsWhatWasNeverActive) {
    MakeChain();
    chain[0]->Destroy();
    scene.DestroyDoomed();
    EXPECT_EQ(Taken(), "");
    EXPECT_EQ(Probe::alive, 0);
}

TEST_F(SceneLife, SwitchingOffInsideCreatedStopsTheRest) {
    MakeChain();
    At(1).On("created", [&] { chain[0]->SetActive(false); });
    chain[0]->SetActive(true);
    EXPECT_EQ(Taken(), "a.created b.created");
    chain[0]->SetActive(true);
    EXPECT_EQ(Taken(), "c.created a.enabled b.enabled c.enabled");
}

TEST_F(SceneLife, SwitchingOffAndOnInsideEnabledStaysBalanced) {
    MakeChain();
    int turns = 0;
    At(0).On("enabled", [&] {
        if (turns++ > 0) return;
        chain[0]->SetActive(false);
        chain[0]->SetActive(true);
    });
    chain[0]->SetActive(true);
    EXPECT_EQ(Taken(), "a.created b.created c.created a.enabled a.disabled a.enabled b.enabled c.enabled");
    Frame();
    EXPECT_EQ(Taken(), "a.started b.started c.started a.update b.update c.update");
}

TEST_F(SceneLife, WhatIsMadeInAWalkJoinsTheNext) {
    SceneObject& maker = SceneObject::Create("maker");
    bool isMade = false;
    maker.Add<Probe>().On("update", [&] {
        if (std::exchange(isMade, true)) return;
        SceneObject::Create("made").Add<Probe>();
    });
    Frame();
    EXPECT_EQ(Taken(), "maker.created maker.enabled maker.started maker.update made.created made.enabled");
    scene.LateUpdate();
    EXPECT_EQ(Taken(), "maker.late") << "an update must not come before 'Started'";
    Frame();
    EXPECT_EQ(Taken(), "made.started maker.update made.update");
}

TEST_F(SceneLife, WhoIsSwitchedOffInAWalkIsPassedOver) {
    for (std::string name : {"a", "b", "c"}) SceneObject::Create(name).Add<Probe>();
    auto& b = *scene.Root().Find("b");
    scene.Root().Find("a")->Get<Probe>()->On("update", [&] { b.SetActive(!b.IsActiveSelf()); });
    Frame();
    Taken();
    EXPECT_FALSE(b.IsActive());
    Frame();
    EXPECT_EQ(Taken(), "a.update b.enabled c.update") << "who returns in the middle of a walk waits for the next";
    Frame();
    EXPECT_EQ(Taken(), "a.update b.disabled c.update");
}

TEST_F(SceneLife, DestructionMayDestroyCreateAndRescue) {
    MakeChain();
    SceneObject& other = SceneObject::Create("other");
    other.Add<Probe>();
    chain[0]->SetActive(true);
    Taken();
    At(0).On("disabled", [&] { other.Destroy(); });
    At(0).On("destroyed", [&] {
        SceneObject::Create("late", chain[0]).Add<Probe>();
        chain[2]->SetParent(nullptr);
    });
    Ref<SceneObject> rescued = chain[2], lost = chain[1];
    chain[0]->Destroy();
    scene.DestroyDoomed();
    EXPECT_EQ(Taken(), "a.disabled b.disabled c.disabled a.destroyed c.enabled b.destroyed other.disabled other.destroyed");
    EXPECT_FALSE(lost);
    ASSERT_TRUE(rescued);
    EXPECT_EQ(Probe::alive, 1);
    Frame();
    EXPECT_EQ(Taken(), "c.started c.update");
}

TEST_F(SceneLife, WhoLeavesADyingTreeAfterItsEndBeginsAnew) {
    MakeChain();
    chain[0]->SetActive(true);
    Frame();
    Taken();
    bool isOut = false;
    At(1).On("destroyed", [&] {
        if (!std::exchange(isOut, true)) chain[1]->SetParent(nullptr);
    });
    chain[0]->Destroy();
    scene.DestroyDoomed();
    EXPECT_EQ(Taken(), "a.disabled b.disabled c.disabled a.destroyed b.destroyed b.created b.enabled c.enabled");
    Frame();
    EXPECT_EQ(Taken(), "b.started c.update b.update");
}

TEST_F(SceneLife, ComponentsComeAndGoOneByOne) {
    SceneObject& object = SceneObject::Create("o");
    Probe& first = object.Add<Probe>("1");
    object.Add<Probe>("2").On("update", [&] { first.Remove(), first.Remove(); });
    Frame();
    EXPECT_EQ(Taken(), "1.created 1.enabled 2.created 2.enabled 1.started 2.started 1.update 2.update 1.disabled 1.destroyed");
    EXPECT_EQ(object.Get<Probe>()->name, "2");
    EXPECT_EQ(object.Components().size(), 1u);
}

TEST_F(SceneLife, AMistakeIsLoggedWithItsPlaceAndStopsNobody) {
    std::string log;
    const int listener = AddLogListener([&](const LogLine& line) { log += line.text; });
    MakeChain();
    for (std::string step : {"created", "enabled", "started", "update", "disabled", "destroyed"})
        At(1).On(step, [step] { throw std::runtime_error("no " + step); });
    chain[0]->SetActive(true);
    Frame();
    Frame();
    chain[0]->Destroy();
    scene.DestroyDoomed();
    RemoveLogListener(listener);
    EXPECT_EQ(Taken(),
              "a.created b.created c.created a.enabled b.enabled c.enabled a.started b.started c.started "
              "a.update b.update c.update a.update b.update c.update "
              "a.disabled b.disabled c.disabled a.destroyed b.destroyed c.destroyed");
    EXPECT_NE(log.find("a/b: "), std::string::npos) << log;
    for (std::string step : {"created", "enabled", "started", "update", "disabled", "destroyed"}) {
        const auto place = log.find("no " + step);
        ASSERT_NE(place, std::string::npos) << step;
        EXPECT_EQ(log.find("no " + step, place + 1), std::string::npos) << step << " is logged twice";
    }
}

TEST_F(SceneLife, UnloadingKeepsWhatSurvives) {
    SceneObject& kept = SceneObject::Create("kept");
    kept.Add<Probe>();
    kept.SurviveSceneLoads();
    SceneObject::Create("gone").Add<Probe>();
    struct Listener {
        void Hear() { ++told; }
        int told = 0;
    } listener;
    scene.onUnloaded.Add(Bind<&Listener::Hear>(&listener));
    scene.Unload();
    EXPECT_EQ(listener.told, 1);
    EXPECT_EQ(scene.FindAll<Probe>(true).size(), 1u) << "the next scene must not meet the last one's objects";
    scene.DestroyDoomed();
    EXPECT_EQ(Probe::alive, 1);
    EXPECT_EQ(scene.FindFirst<Probe>()->Object().Name(), "kept");
}

TEST_F(SceneLife, CoroutinesEndBeforeTheirComponentDoes) {
    struct Waiting : Component {
        std::string word = "still here";
        Task<> Run() {
            struct AtEnd {
                Waiting& self;
                ~AtEnd() { calls.push_back(self.word); }
            } atEnd{*this};
            co_await NextFrame();
        }
    };
    SceneObject& object = SceneObject::Create("o");
    object.Add<Waiting>().Run().Forget();
    object.Destroy();
    scene.DestroyDoomed();
    EXPECT_EQ(Taken(), "still here");
}

TEST_F(SceneLife, SteadyFramesAllocateNothing) {
    struct Mover : Component {
        void Update() override { Object().SetLocalPosition(Object().LocalPosition() + Vec3(1, 0)); }
    };
    std::vector<SceneObject*> pool;
    for (int i = 0; i < 500; ++i) pool.push_back(&SceneObject::Create("mover", i % 5 ? pool.back() : nullptr));
    for (auto* object : pool) object->Add<Mover>();
    const auto frame = [&](int number) {
        for (std::size_t i = 0; i < pool.size(); i += 7) pool[i]->SetActive((number + int(i)) % 2);  // as pools do
        Frame();
        scene.LateUpdate();
    };
    for (int i = 0; i < 4; ++i) frame(i);
    const AllocationCounter allocations;
    for (int i = 0; i < 10; ++i) frame(i);
    EXPECT_EQ(allocations.Count(), 0);
}
