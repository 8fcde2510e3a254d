#include "game/debug/DeviceInfo.h"

#include <fstream>
#include <string_view>

#include <SDL_cpuinfo.h>
#include <SDL_video.h>
#include <fmt/format.h>
#include <sys/utsname.h>

#include "game/framework/util/CryptoUtil.h"

namespace Taplo {

// What stands behind the name, in files such as "model name : Cortex" or PRETTY_NAME="Debian".
static std::string Entry(const char* path, std::string_view name) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(name)) continue;
        const std::size_t from = line.find_first_not_of("\t :=\"", name.size()), to = line.find_last_not_of("\" ");
        return from == line.npos ? "" : line.substr(from, to + 1 - from);
    }
    return "";
}

namespace {

// Of the graphics driver, whose window is the current one.
struct Graphics {
    static constexpr unsigned kVendor = 0x1F00, kRenderer = 0x1F01, kVersion = 0x1F02, kExtensions = 0x1F03;
    static constexpr unsigned kVideoMemory = 0x9047;  // kilobytes, of drivers that know GL_NVX_gpu_memory_info

    static std::string Text(unsigned which) {
        using GetString = const char* (*)(unsigned);
        const auto get = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
        const char* text = get && SDL_GL_GetCurrentContext() ? get(which) : nullptr;
        return text ? text : "";
    }
    static int Megabytes() {
        if (Text(kExtensions).find("GL_NVX_gpu_memory_info") == std::string::npos) return 0;
        using GetNumbers = void (*)(unsigned, int*);
        int kilobytes = 0;
        reinterpret_cast<GetNumbers>(SDL_GL_GetProcAddress("glGetIntegerv"))(kVideoMemory, &kilobytes);
        return kilobytes / 1024;
    }
};

}  // namespace

std::string DeviceLine() {
    utsname system{};
    uname(&system);
    const std::string name = Entry("/etc/os-release", "PRETTY_NAME"), model = Entry("/proc/cpuinfo", "model name");
    return fmt::format("{} {} {} {} memorySize:{} Graphics: {} vendor: {} memorySize: {} {}", name, system.release,
                       model.empty() ? system.machine : model, SDL_GetCPUCount(), SDL_GetSystemRAM(),
                       Graphics::Text(Graphics::kRenderer), Graphics::Text(Graphics::kVendor), Graphics::Megabytes(),
                       Graphics::Text(Graphics::kVersion));
}

std::string DeviceIdentifier() {
    std::string machine;
    std::getline(std::ifstream("/etc/machine-id"), machine);
    return CryptoUtil::Md5Hex("Plumora test device " + machine);
}

}  // namespace Taplo
