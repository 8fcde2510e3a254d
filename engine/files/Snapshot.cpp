#include "engine/files/Snapshot.h"

#include <stdexcept>

#include <fmt/format.h>

#include "engine/core/Digest.h"
#include "engine/core/Number.h"

namespace engine {

namespace {

// Takes one after the other off the beginning. What a stranger has written can have a sound checksum, and lie about its lengths.
struct Parts {
    std::string_view rest;

    std::string_view Next(std::size_t length) {
        if (length > rest.size()) throw std::runtime_error("something is missing");
        const std::string_view part = rest.substr(0, length);
        rest.remove_prefix(length);
        return part;
    }
    std::string_view Line() {
        const std::string_view line = Next(rest.find('\n'));
        Next(1);
        return line;
    }
    std::uint64_t Number() {
        std::uint64_t number = 0;
        if (!ReadNumber(Line(), number)) throw std::runtime_error("a number is needed");
        return number;
    }
};

}  // namespace

std::string Snapshot::Text() const {
    std::string text = fmt::format("{}\n", number);
    for (const auto& [name, content] : files) text += fmt::format("{}\n{}{}\n{}", name.size(), name, content.size(), content);
    return Sha256(text) + "\n" + text;
}

Snapshot Snapshot::Parse(std::string_view text) {
    Parts parts{text};
    if (parts.Line() != Sha256(parts.rest)) throw std::runtime_error("it does not fit its checksum");
    Snapshot snapshot{parts.Number(), {}};
    while (!parts.rest.empty()) {
        const std::string_view name = parts.Next(parts.Number()), content = parts.Next(parts.Number());
        snapshot.files.emplace(name, content);
    }
    return snapshot;
}

}  // namespace engine
