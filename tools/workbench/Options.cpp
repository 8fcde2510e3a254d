#include "tools/workbench/Options.h"

#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "engine/core/Number.h"

namespace workbench {

template <class Number>
static Number Parse(std::string_view name, const std::string& value, Number least) {
    Number number{};
    if (!engine::ReadNumber(value, number) || number < least)
        throw WrongUse(fmt::format("{} needs a number from {} on, not '{}'", name, least, value));
    return number;
}

std::optional<std::string> Options::Take(std::string_view name) {
    const auto found = std::ranges::find(_words, name);
    if (found == _words.end()) return std::nullopt;
    if (found + 1 == _words.end()) throw WrongUse(fmt::format("{} needs a value", name));
    std::string value = std::move(found[1]);
    _words.erase(found, found + 2);
    return value;
}

bool Options::Flag(std::string_view name) { return std::erase(_words, name) > 0; }

std::string Options::Text(std::string_view name) { return Take(name).value_or(""); }

int Options::Number(std::string_view name, int otherwise) {
    const auto value = Take(name);
    return value ? Parse(name, *value, 1) : otherwise;
}

float Options::Seconds(std::string_view name, float otherwise) {
    const auto value = Take(name);
    return value ? Parse(name, *value, 0.0f) : otherwise;
}

void Options::Size(int& width, int& height) {
    const auto value = Take("--size");
    if (!value) return;
    const std::size_t cross = std::min(value->find('x'), value->size());
    width = Parse("--size", value->substr(0, cross), 1);
    height = Parse("--size", value->substr(std::min(cross + 1, value->size())), 1);
}

std::string Options::Next(std::string_view what) {
    if (_words.empty()) throw WrongUse(fmt::format("{} is missing", what));
    if (_words.front().starts_with("--")) End();
    std::string next = std::move(_words.front());
    _words.erase(_words.begin());
    return next;
}

int Options::NextNumber(std::string_view what, int least) { return Parse(what, Next(what), least); }

float Options::NextSeconds() { return Parse("a time", Next("a time"), 0.0f); }

std::string Options::Rest() { return fmt::format("{}", fmt::join(std::exchange(_words, {}), " ")); }

void Options::End() const {
    if (!_words.empty()) throw WrongUse("this command does not know " + _words.front());
}

}  // namespace workbench
