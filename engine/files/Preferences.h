// Single values by key that outlive the game: the preference store.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/Service.h"
#include "engine/files/Store.h"

namespace engine {

class Preferences : public Saved, public Service<Preferences> {
public:
    Preferences() { Load(); }
    void Load();  // what was last saved

    bool Has(std::string_view key) const;
    void Delete(std::string_view key);

    // A value of another kind counts as absent, and so does a number that is too large for the result.
    std::int32_t GetInt(std::string_view key, std::int32_t otherwise = 0) const;
    std::int64_t GetLong(std::string_view key, std::int64_t otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetString(std::string_view key, std::string_view otherwise = "") const;
    void SetInt(std::string_view key, std::int32_t value) { SetLong(key, value); }
    void SetLong(std::string_view key, std::int64_t value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);

    std::string SaveFile() const override;
    std::string SaveText() const override;

private:
    using Value = std::variant<std::int64_t, float, std::string>;
    void Set(std::string_view key, Value value);
    std::map<std::string, Value, std::less<>> _values;
};

}  // namespace engine
