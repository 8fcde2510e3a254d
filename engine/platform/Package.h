// The files that came with the game, all read only. On a phone they lie inside its package, so nothing else opens them.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

struct SDL_RWops;

namespace engine::package {

bool Has(const std::string& file);
std::optional<std::string> Read(const std::string& file);  // empty when there is no such file
// For SDL's libraries, which take the whole stream over. Throws std::runtime_error when there is no such file.
SDL_RWops* Open(const std::string& file);
std::vector<std::string> FilesBelow(const std::string& folder);  // relative to it

// From now on, other files are read in place of these, or as if they had come with the game. What is loading meanwhile may get
// some of both.
void Replace(std::map<std::string, std::string> files);
std::optional<std::string> ReadOriginal(const std::string& file);

}  // namespace engine::package
