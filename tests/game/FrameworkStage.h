// The engine services that the framework's plain parts need, stepped by the test.
#pragma once

#include <cstdlib>
#include <ctime>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/core/Random.h"
#include "engine/files/Preferences.h"
#include "engine/files/Store.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/loop/Task.h"
#include "engine/scene/Scene.h"
#include "tests/engine/TempFolder.h"

struct FrameworkStage {
    explicit FrameworkStage(double unixSeconds = 1'700'000'000) : clock(unixSeconds) {}
    ~FrameworkStage() { store.Commit(); }

    void Run(double seconds, float step = 0.1f) {
        for (int frames = int(seconds / step + 0.5); frames > 0; --frames) loop.Step(step);
    }

    TempFolder folder;
    engine::Clock clock;
    engine::Scheduler scheduler;
    engine::Loop loop;
    engine::Random random{1};
    engine::Store store{(folder.path / "save").string()};
    engine::Preferences preferences;
    engine::Assets assets{(folder.path / "assets").string()};
    engine::Scene scene;
};

// The device's time zone, for as long as the object lives.
class TimeZone {
public:
    explicit TimeZone(const std::string& zone) {
        if (const char* before = std::getenv("TZ")) _before = before;
        Set(zone);
    }
    ~TimeZone() { Set(_before); }
    TimeZone(const TimeZone&) = delete;

private:
    static void Set(const std::string& zone) {
        zone.empty() ? unsetenv("TZ") : setenv("TZ", zone.c_str(), 1);
        tzset();
    }
    std::string _before;
};
