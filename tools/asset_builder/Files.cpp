#include "tools/asset_builder/Files.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "engine/core/Digest.h"

namespace builder {

std::string ReadFile(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::string content(fs::file_size(file), '\0');
    if (!stream.read(content.data(), std::streamsize(content.size())))
        throw std::runtime_error(file.string() + ": cannot be read");
    return content;
}

void WriteFile(const fs::path& file, std::string_view content) {
    fs::create_directories(file.parent_path());
    fs::path part = file;
    part += ".part";
    std::ofstream stream(part, std::ios::binary);
    stream.write(content.data(), std::streamsize(content.size()));
    stream.close();
    if (!stream) throw std::runtime_error(file.string() + ": cannot be written");
    fs::rename(part, file);
}

std::vector<fs::path> FilesBelow(const fs::path& folder) {
    std::vector<fs::path> files;
    for (auto entry = fs::recursive_directory_iterator(folder); entry != fs::recursive_directory_iterator(); ++entry) {
        if (entry->path().filename().string().starts_with('.')) {
            entry.disable_recursion_pending();
        } else if (entry->is_regular_file()) {
            files.push_back(entry->path());
        }
    }
    std::sort(files.begin(), files.end());
    return files;
}

Fingerprint& Fingerprint::Add(std::string_view content) {
    constexpr std::size_t kDigits = 32;  // are enough
    _text = engine::Sha256(_text + std::string(content)).substr(0, kDigits);
    return *this;
}

}  // namespace builder
