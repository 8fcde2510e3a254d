#include "tools/workbench/Usage.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include <malloc.h>
#include <unistd.h>

namespace workbench {

constexpr std::size_t kMegabyte = 1 << 20;

std::size_t ResidentBytes() {
    std::size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * std::size_t(sysconf(_SC_PAGESIZE));
}

std::string Usage(const std::string& saveFolder) {
    const struct mallinfo2 heap = mallinfo2();
    nlohmann::json files;
    for (auto& file : std::filesystem::recursive_directory_iterator(saveFolder))
        if (file.is_regular_file()) files[file.path().lexically_relative(saveFolder)] = file.file_size();
    return nlohmann::json{
        {"resident_mb", ResidentBytes() / kMegabyte}, {"heap_kb", (heap.uordblks + heap.hblkhd) / 1024}, {"files", files}}
        .dump();
}

}  // namespace workbench
