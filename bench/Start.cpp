#include "bench/Start.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include <SDL.h>
#include <fmt/format.h>

#include "engine/draw/Painter.h"
#include "engine/loop/Loop.h"
#include "game/app/Game.h"
#include "game/app/GameLaunch.h"

namespace {

using Time = std::chrono::steady_clock;
double MillisecondsSince(Time::time_point start) { return std::chrono::duration<double, std::milli>(Time::now() - start).count(); }

// What this thread has worked, whatever else the machine does.
double ThreadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

}  // namespace

void FinishPicture() {
    Uint32 pixel;
    SDL_Rect corner{0, 0, 1, 1};
    SDL_RenderReadPixels(engine::The<engine::Painter>().Handle(), &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
}

void MeasureStart(const std::string& assetFolder) {
    std::string folder = (std::filesystem::temp_directory_path() / "plumora-bench-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder can be made");

    engine::AppSettings settings;
    settings.window = {.title = "Plumora", .width = 1080, .height = 1920, .isVisible = false};
    settings.assetFolder = assetFolder;
    settings.saveFolder = folder;
    {
        const auto start = Time::now();
        Taplo::Game game(settings);
        double firstPicture = 0, longest = 0, longestWork = 0;
        auto before = Time::now();
        while (MillisecondsSince(start) < 8000) {
            const auto now = Time::now();
            const double work = ThreadMilliseconds();
            game.Frame(std::min(0.1f, std::chrono::duration<float>(now - before).count()));
            FinishPicture();
            before = now;
            // The scene stands as soon as the launcher exists; everything before that frame belongs to the first picture.
            if (!Taplo::GameLaunch::IsHasInstance()) continue;
            if (firstPicture == 0) {
                firstPicture = MillisecondsSince(start);
                continue;
            }
            longest = std::max(longest, MillisecondsSince(now));
            longestWork = std::max(longestWork, ThreadMilliseconds() - work);
        }
        fmt::print("first picture             {:12.0f} ms after the start\n", firstPicture);
        fmt::print("longest frame of loading  {:12.1f} ms, of which our thread worked {:.1f} ms\n", longest, longestWork);
    }
    std::filesystem::remove_all(folder);
}
