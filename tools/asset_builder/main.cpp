// asset-builder SOURCE TARGET [--packages FOLDER]
#include <cstdio>
#include <exception>
#include <string_view>
#include <vector>

#include <fmt/format.h>

#include "tools/asset_builder/AssetBuilder.h"

int main(int count, char** arguments) {
    std::vector<std::string_view> paths;
    std::string_view packages = "tools/art/node_modules";
    for (int i = 1; i < count; ++i) {
        const std::string_view argument = arguments[i];
        if (argument == "--packages" && i + 1 < count)
            packages = arguments[++i];
        else
            paths.push_back(argument);
    }
    if (paths.size() != 2 || paths[0].starts_with('-')) {
        fmt::print(stderr, "usage: asset-builder SOURCE TARGET [--packages FOLDER]\n");
        return 2;
    }
    try {
        const auto report = builder::BuildAssets(paths[0], paths[1], packages);
        for (auto& mistake : report.mistakes) fmt::print(stderr, "{}\n", mistake);
        if (report.built + report.removed > 0) fmt::print("assets: {} built, {} removed\n", report.built, report.removed);
        return report.mistakes.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
