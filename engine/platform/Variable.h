// An environment variable that reads otherwise for as long as the object lives. It holds for the whole process: not for use
// while other threads ask for variables.
#pragma once

#include <cstdlib>
#include <optional>
#include <string>
#include <utility>

namespace engine {

class Variable {
public:
    explicit Variable(std::string name, const std::optional<std::string>& value = {}) : _name(std::move(name)) {
        if (const char* before = std::getenv(_name.c_str())) _before = before;
        if (value) Set(*value);
    }
    Variable(const Variable&) = delete;
    ~Variable() { _before ? Set(*_before) : Unset(); }

    void Set(const std::string& value) const { setenv(_name.c_str(), value.c_str(), 1); }
    void Unset() const { unsetenv(_name.c_str()); }

private:
    std::string _name;
    std::optional<std::string> _before;
};

}  // namespace engine
