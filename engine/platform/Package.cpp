#include "engine/platform/Package.h"

#include <algorithm>
#include <filesystem>
#include <memory>
#include <mutex>
#include <stdexcept>

#include <SDL_error.h>
#include <SDL_rwops.h>

namespace engine::package {

namespace fs = std::filesystem;

using Stream = std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)>;

// Workers ask for it, too.
static std::map<std::string, std::string> replaced;
static std::mutex replacedLock;

static Stream TryOpenOriginal(const std::string& file) { return {SDL_RWFromFile(file.c_str(), "rb"), &SDL_RWclose}; }

static std::string PlaceOf(const std::string& file) {
    const std::lock_guard guard(replacedLock);
    const auto found = replaced.find(file);
    return found == replaced.end() ? file : found->second;
}

static Stream TryOpen(const std::string& file) { return TryOpenOriginal(PlaceOf(file)); }

static std::optional<std::string> ReadAll(const Stream& stream) {
    if (!stream) return std::nullopt;
    std::string content(std::size_t(std::max<Sint64>(SDL_RWsize(stream.get()), 0)), '\0');
    content.resize(SDL_RWread(stream.get(), content.data(), 1, content.size()));
    return content;
}

void Replace(std::map<std::string, std::string> files) {
    const std::lock_guard guard(replacedLock);
    replaced = std::move(files);
}

bool Has(const std::string& file) { return TryOpen(file) != nullptr; }
std::optional<std::string> Read(const std::string& file) { return ReadAll(TryOpen(file)); }
std::optional<std::string> ReadOriginal(const std::string& file) { return ReadAll(TryOpenOriginal(file)); }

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
    const std::lock_guard guard(replacedLock);
    for (auto& [file, replacement] : replaced) {
        const std::string name = fs::path(file).lexically_relative(folder).generic_string();
        if (!name.starts_with("..") && !std::ranges::count(files, name)) files.push_back(name);
    }
    return files;
}

}  // namespace engine::package
