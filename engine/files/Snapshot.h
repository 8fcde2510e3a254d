// Everything that is saved, as one text under a checksum.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace engine {

struct Snapshot {
    std::uint64_t number = 0;                  // of the commit that wrote it
    std::map<std::string, std::string> files;  // their contents by name

    bool IsNewerThan(const Snapshot& other) const { return std::int64_t(number - other.number) > 0; }  // also past the largest

    std::string Text() const;
    static Snapshot Parse(std::string_view text);  // throws std::runtime_error when as little as one bit of it is wrong
};

}  // namespace engine
