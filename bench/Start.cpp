#include "bench/Start.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>

#include <SDL.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include "bench/AllocationCount.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SceneDrawer.h"
#include "engine/loop/Loop.h"
#include "game/app/Game.h"
#include "game/app/GameLaunch.h"
#include "game/effects/UIParticleMove.h"
#include "game/platform/SdkManager.h"

namespace {

using Time = std::chrono::steady_clock;
double MillisecondsSince(Time::time_point start) {
    return std::chrono::duration<double, std::milli>(Time::now() - start).count();
}

// What this thread has worked, whatever else the machine does.
double ThreadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

// What the program takes of the main memory, and the most that it ever took.
struct Memory {
    double now = 0, most = 0;  // MB
};
Memory TakenMemory() {
    Memory memory;
    std::ifstream status("/proc/self/status");
    for (std::string key; status >> key; status.ignore(1000, '\n')) {
        if (key == "VmRSS:") status >> memory.now;
        if (key == "VmHWM:") status >> memory.most;
    }
    return {memory.now / 1024, memory.most / 1024};
}

// The same for a program that only opens the window, which may cost much where the main memory serves as the graphics card's.
Memory MemoryOfEmptyWindow(const engine::WindowSettings& settings) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no second program can be started");
    const pid_t child = fork();
    if (child == 0) {
        Memory memory;
        {
            engine::Window window(settings);
            engine::Painter painter(window.Renderer());
            for (int i = 0; i < 10; ++i) {
                painter.BeginFrame(engine::Color::Hex(0));
                painter.EndFrame();
            }
            painter.Finish();
            memory = TakenMemory();
        }
        _exit(write(ends[1], &memory, sizeof memory) == sizeof memory ? 0 : 1);
    }
    close(ends[1]);
    Memory memory;
    const bool isTold = child > 0 && read(ends[0], &memory, sizeof memory) == sizeof memory;
    close(ends[0]);
    if (child > 0) waitpid(child, nullptr, 0);
    if (!isTold) throw std::runtime_error("an empty window cannot be measured");
    return memory;
}

// A reward of a hundred icons on its way over the board, when an earlier one has found room for all.
void MeasureFlight() {
    constexpr int kIcons = 100, kFrames = 80, kEarlier = 240;
    auto& painter = engine::The<engine::Painter>();
    std::vector<double> work;
    work.reserve(kFrames);
    long calls = 0;
    for (int frame = -kEarlier; frame < kFrames; ++frame) {
        if (frame == -kEarlier || frame == 0) Taplo::UIParticleMove::FlySingleCoin(kIcons, {}, 1.5f, Taplo::ItemType::Diamond);
        if (frame == 1) calls = -AllocationCount();
        const double start = ThreadMilliseconds();
        engine::The<engine::Loop>().Step(1.0f / 60);
        painter.BeginFrame({});
        engine::The<engine::SceneDrawer>().Draw(painter);
        painter.Flush();
        if (frame >= 0) work.push_back(ThreadMilliseconds() - start);
        painter.EndFrame();
        painter.Finish();
    }
    calls += AllocationCount();
    std::ranges::sort(work);
    fmt::print("a frame with {} icons     {:12.2f} ms of our thread, at most {:.2f} ms, {} calls of operator new\n", kIcons,
               work[kFrames / 2], work.back(), calls);
}

}  // namespace

void MeasureStart(const std::string& assetFolder) {
    std::string folder = (std::filesystem::temp_directory_path() / "plumora-bench-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder can be made");

    engine::AppSettings settings;
    // Pictures go up in slices only where somebody sees the frames: measure on a display, if need be a virtual one.
    settings.window = {.title = "Plumora", .width = 1080, .height = 1920, .isVisible = std::getenv("DISPLAY") != nullptr};
    settings.assetFolder = assetFolder;
    settings.saveFolder = folder;
    const Memory empty = MemoryOfEmptyWindow(settings.window);
    {
        const auto start = Time::now();
        Taplo::Game game(settings);
        game.OpenFirstScene();
        Taplo::SdkManager::SetConsent(true);
        double firstPicture = 0, longest = 0, longestWork = 0;
        auto before = Time::now();
        while (MillisecondsSince(start) < 8000) {
            const auto now = Time::now();
            const double work = ThreadMilliseconds();
            game.Frame(std::min(0.1f, std::chrono::duration<float>(now - before).count()));
            engine::The<engine::Painter>().Finish();
            before = now;
            if (firstPicture == 0) {
                firstPicture = MillisecondsSince(start);
                continue;
            }
            longest = std::max(longest, MillisecondsSince(now));
            longestWork = std::max(longestWork, ThreadMilliseconds() - work);
        }
        if (!Taplo::GameLaunch::Instance().HasInitGame()) throw std::runtime_error("the game does not start");
        fmt::print("first picture             {:12.0f} ms after the start\n", firstPicture);
        fmt::print("longest frame of loading  {:12.1f} ms, of which our thread worked {:.1f} ms\n", longest, longestWork);
        MeasureFlight();
        const Memory memory = TakenMemory();
        fmt::print("memory                    {:12.0f} MB above an empty window, at most {:.0f} MB\n", memory.now - empty.now,
                   memory.most - empty.now);
    }
    std::filesystem::remove_all(folder);
}
