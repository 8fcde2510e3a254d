#include "tools/asset_builder/Svg.h"

#include <algorithm>
#include <cstdio>
#include <memory>
#include <set>

#include <SDL_ttf.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/scene/ComponentType.h"

extern char** environ;

namespace builder {

namespace {

fs::path fontFolder;

const std::set<std::string>& FontFamilies() {
    static const std::set<std::string> families = [] {
        std::set<std::string> names;
        TTF_Init();
        for (auto& file : fs::exists(fontFolder) ? FilesBelow(fontFolder) : std::vector<fs::path>())
            if (TTF_Font* font = TTF_OpenFont(file.c_str(), 16)) {
                names.insert(TTF_FontFaceFamilyName(font));
                TTF_CloseFont(font);
            }
        TTF_Quit();
        return names;
    }();
    return families;
}

// The renderer draws something else, or nothing, and reports success.
void RefuseWhatIsLeftOut(const fs::path& file, const std::string& drawing) {
    const auto fail = [&](std::size_t place, const std::string& what) {
        throw engine::FileMistake(file, 1 + int(std::count(drawing.begin(), drawing.begin() + std::ptrdiff_t(place), '\n')),
                                  what);
    };
    if (const auto place = drawing.find("<image"); place != std::string::npos)
        fail(place, "pictures inside drawings are left out; lay them over each other in pictures.list");
    constexpr std::string_view kFont = "font-family=\"";
    for (std::size_t place = 0; (place = drawing.find(kFont, place)) != std::string::npos; place += kFont.size()) {
        const auto start = place + kFont.size();
        const std::string family = drawing.substr(start, drawing.find('"', start) - start);
        if (!FontFamilies().contains(family)) fail(place, "the game has no font named '" + family + "'");
    }
}

struct Output {
    std::string out, errors;
    int exitCode = -1;
};

// Runs a program without a shell.
Output Run(std::vector<std::string> arguments) {
    using File = std::unique_ptr<FILE, decltype(&std::fclose)>;
    File out(std::tmpfile(), std::fclose), errors(std::tmpfile(), std::fclose);
    if (!out || !errors) throw std::runtime_error("there is no room for temporary files");

    std::vector<char*> pointers;
    for (auto& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, fileno(out.get()), STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&actions, fileno(errors.get()), STDERR_FILENO);
    pid_t process = 0;
    const int problem = posix_spawnp(&process, pointers[0], &actions, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (problem != 0) throw std::runtime_error(arguments[0] + " cannot be started; it comes with the package librsvg2-bin");

    int status = 0;
    while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
    }
    const auto contentOf = [](FILE* file) {
        std::string content(std::size_t(std::max(0l, (std::fseek(file, 0, SEEK_END), std::ftell(file)))), '\0');
        std::rewind(file);
        content.resize(std::fread(content.data(), 1, content.size(), file));
        return content;
    };
    return {contentOf(out.get()), contentOf(errors.get()), WIFEXITED(status) ? WEXITSTATUS(status) : -1};
}

}  // namespace

void UseFonts(const fs::path& folder) {
    fontFolder = fs::absolute(folder);
    const fs::path config = fontFolder.parent_path() / ".fonts.conf";
    const std::string text = "<fontconfig><dir>" + fontFolder.string() + "</dir><cachedir>" +
                             (fontFolder.parent_path() / ".fontcache").string() + "</cachedir></fontconfig>\n";
    if (!fs::exists(config) || ReadFile(config) != text) WriteFile(config, text);
    setenv("FONTCONFIG_FILE", config.c_str(), 1);
}

Bitmap DrawSvg(const fs::path& file, const fs::path& style, int width, int height) {
    RefuseWhatIsLeftOut(file, ReadFile(file));
    std::vector<std::string> command{"rsvg-convert", "--format=png"};
    if (width > 0)
        command.insert(command.end(),
                       {"--keep-aspect-ratio", "--width=" + std::to_string(width), "--height=" + std::to_string(height)});
    if (!style.empty()) command.push_back("--stylesheet=" + style.string());
    command.push_back(file.string());
    const Output drawn = Run(command);
    if (drawn.exitCode != 0 || drawn.out.empty()) throw engine::FileMistake(file, 1, "cannot be drawn: " + drawn.errors);
    return Bitmap::Decode(drawn.out);
}

}  // namespace builder
