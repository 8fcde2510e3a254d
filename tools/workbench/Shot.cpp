#include <cstdio>
#include <cstdlib>

#include <nlohmann/json.hpp>

#include "engine/loop/Loop.h"
#include "engine/platform/Window.h"
#include "game/app/UILoading.h"
#include "game/framework/core/Dador.h"
#include "tools/workbench/Commands.h"

namespace workbench {

namespace {

Taplo::Arg ToArg(const nlohmann::json& value) {
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_number_integer()) return value.get<std::int64_t>();
    if (value.is_number()) return value.get<double>();
    if (value.is_string()) return value.get<std::string>();
    throw WrongUse("--args takes a JSON list of numbers, texts, true and false");
}

}  // namespace

int Shot(Words words) {
    if (words.size() < 2) throw WrongUse("shot needs a page and a file");
    const std::string page = words[0], file = words[1];
    int width = 1080, height = 1920;
    float after = 2;
    std::vector<Taplo::Arg> args;
    for (std::size_t i = 2; i + 1 < words.size(); i += 2) {
        const std::string& value = words[i + 1];
        if (words[i] == "--size") {
            if (std::sscanf(value.c_str(), "%dx%d", &width, &height) != 2) throw WrongUse("--size is like 1080x2400");
        } else if (words[i] == "--region") {
            setenv("LC_ALL", ("xx_" + value + ".UTF-8").c_str(), 1);  // where the device says that it is at home
        } else if (words[i] == "--after") {
            after = std::strtof(value.c_str(), nullptr);
        } else if (words[i] == "--args") {
            for (auto& arg : nlohmann::json::parse(value)) args.push_back(ToArg(arg));
        } else {
            throw WrongUse("shot does not know " + words[i]);
        }
    }

    Stage stage(width, height);
    auto& loop = engine::The<engine::Loop>();
    if (page != Taplo::UILoading::Path) stage.WaitForGame();
    auto opening = engine::The<Taplo::PageManager>().OpenPage(page, Taplo::PageArgs(args));
    loop.StepUntil([&] { return !opening.IsPending(); });
    opening.Get();
    loop.StepUntil([] { return false; }, after);
    stage.game->App().Draw();
    engine::The<engine::Window>().SavePicture(file);
    return 0;
}

}  // namespace workbench
