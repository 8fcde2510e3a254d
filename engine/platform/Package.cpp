#include "engine/platform/Package.h"

#include <algorithm>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include <SDL_error.h>
#include <SDL_rwops.h>

namespace engine::package {

namespace fs = std::filesystem;

using Stream = std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)>;

static Stream TryOpen(const std::string& file) { return {SDL_RWFromFile(file.c_str(), "rb"), &SDL_RWclose}; }

bool Has(const std::string& file) { return TryOpen(file) != nullptr; }

std::optional<std::string> Read(const std::string& file) {
    const Stream stream = TryOpen(file);
    if (!stream) return std::nullopt;
    std::string content(std::size_t(std::max<Sint64>(SDL_RWsize(stream.get()), 0)), '\0');
    content.resize(SDL_RWread(stream.get(), content.data(), 1, content.size()));
    return content;
}

SDL_RWops* Open(const std::string& file) {
    Stream stream = TryOpen(file);
    if (!stream) throw std::runtime_error(file + " cannot be read: " + SDL_GetError());
    return stream.release();
}

std::vector<std::string> FilesBelow(const std::string& folder) {
    std::vector<std::string> files;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (entry->is_regular_file()) files.push_back(entry->path().lexically_relative(folder).generic_string());
    return files;
}

}  // namespace engine::package
