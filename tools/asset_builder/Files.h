// Whole files in and out, and a fingerprint that tells whether contents changed.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace builder {

namespace fs = std::filesystem;

std::string ReadFile(const fs::path& file);
// The old file stays until the new one is complete.
void WriteFile(const fs::path& file, std::string_view content);
// Every file below the folder, sorted; hidden ones are left out.
std::vector<fs::path> FilesBelow(const fs::path& folder);

// Raise it when the same source makes other files than before: everything is built anew.
inline constexpr auto kRecipe = "2";

class Fingerprint {
public:
    Fingerprint& Add(std::string_view content);
    const std::string& Text() const { return _text; }

private:
    std::string _text = kRecipe;
};

}  // namespace builder
