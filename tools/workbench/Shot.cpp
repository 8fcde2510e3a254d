#include <cstdlib>
#include <nlohmann/json.hpp>

#include "engine/platform/Window.h"
#include "game/app/UILoading.h"
#include "game/framework/core/Dador.h"
#include "tools/workbench/Commands.h"

namespace workbench {

namespace {

constexpr auto kArgsUse = "--args takes a JSON list of numbers, texts, true and false";

Taplo::Arg ToArg(const nlohmann::json& value) {
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_number_integer()) return value.get<std::int64_t>();
    if (value.is_number()) return value.get<double>();
    if (value.is_string()) return value.get<std::string>();
    throw WrongUse(kArgsUse);
}

std::vector<Taplo::Arg> ToArgs(const std::string& text) {
    std::vector<Taplo::Arg> args;
    if (text.empty()) return args;
    const auto list = nlohmann::json::parse(text, nullptr, false);
    if (!list.is_array()) throw WrongUse(kArgsUse);
    for (auto& value : list) args.push_back(ToArg(value));
    return args;
}

// Where the device says that it is at home, and what it speaks: by itself what they speak there.
void SetLocale(const std::string& region, const std::string& language) {
    setenv("LANG", fmt::format("{}_{}", language.empty() ? "xx" : language, region.empty() ? "US" : region).c_str(), 1);
    unsetenv("LANGUAGE");
}

}  // namespace

int Shot(Options options) {
    const auto [width, height] = options.Size({1080, 1920});
    const float after = options.Seconds("--after", 2);
    std::string region = options.Text("--region"), language = options.Text("--language");
    std::vector<Taplo::Arg> args = ToArgs(options.Text("--args"));
    const std::string page = options.Next("a page"), file = options.Next("a file");
    options.End();

    if (!(region + language).empty()) SetLocale(region, language);
    Stage stage(width, height);
    if (page != Taplo::UILoading::Path) stage.WaitForGame();
    engine::The<engine::Loop>().Await(engine::The<Taplo::PageManager>().OpenPage(page, Taplo::PageArgs(args)));
    engine::The<engine::Loop>().StepUntil([] { return false; }, after);
    stage.game->App().Draw();
    engine::The<engine::Window>().SavePicture(file);
    return 0;
}

}  // namespace workbench
