#include "engine/files/Preferences.h"

#include <cstdlib>
#include <nlohmann/json.hpp>
#include <optional>

#include <fmt/format.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace engine {

namespace {

using Value = std::variant<std::int64_t, float, std::string>;

Json ToJson(const Value& value) {
    // The shortest number that reads back as the same float: 0.1 instead of 0.10000000149011612.
    if (const float* number = std::get_if<float>(&value)) return std::strtod(fmt::format("{}", *number).c_str(), nullptr);
    if (const auto* number = std::get_if<std::int64_t>(&value)) return *number;
    return std::get<std::string>(value);
}

std::optional<Value> FromJson(const Json& json) {
    try {
        if (json.is_string()) return json.get<std::string>();
        if (json.is_number_float()) return json.get<float>();
        return json.get<std::int64_t>();
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

template <class T>
const T* ValueOf(const std::map<std::string, Value, std::less<>>& values, std::string_view key) {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace

void Preferences::Load() {
    _values.clear();
    const auto text = The<Store>().Read(SaveFile());
    if (!text || text->empty()) return;
    const Json json = Json::parse(*text, nullptr, false);
    bool isReadable = json.is_object();
    if (isReadable) {
        for (const auto& [key, entry] : json.items()) {
            if (auto value = FromJson(entry))
                _values.emplace(key, std::move(*value));
            else
                isReadable = false;
        }
    }
    if (isReadable) return;
    LogWarning("{} has parts that cannot be read: it is kept under another name", SaveFile());
    The<Store>().SetAside(SaveFile());
    The<Store>().Mark(*this);
}

bool Preferences::Has(std::string_view key) const { return _values.find(key) != _values.end(); }

void Preferences::Delete(std::string_view key) {
    const auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    The<Store>().Mark(*this);
}

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t otherwise) const {
    const std::int64_t value = GetLong(key, otherwise);
    return std::in_range<std::int32_t>(value) ? std::int32_t(value) : otherwise;
}

std::int64_t Preferences::GetLong(std::string_view key, std::int64_t otherwise) const {
    const auto* value = ValueOf<std::int64_t>(_values, key);
    return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
    const auto* value = ValueOf<float>(_values, key);
    return value ? *value : otherwise;
}

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) const {
    const auto* value = ValueOf<std::string>(_values, key);
    return value ? *value : std::string(otherwise);
}

void Preferences::SetLong(std::string_view key, std::int64_t value) { Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
void Preferences::SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Preferences::Set(std::string_view key, Value value) {
    const auto found = _values.find(key);
    if (found == _values.end())
        _values.emplace(key, std::move(value));
    else if (found->second == value)
        return;
    else
        found->second = std::move(value);
    The<Store>().Mark(*this);
}

std::string Preferences::SaveFile() const { return "preferences.json"; }

std::string Preferences::SaveText() const {
    Json json = Json::object();
    for (const auto& [key, value] : _values) json[key] = ToJson(value);
    return json.dump(2, ' ', false, Json::error_handler_t::replace) + "\n";
}

}  // namespace engine
