// An environment variable for the length of a test.
#pragma once

#include <cstdlib>
#include <optional>
#include <string>

class Variable {
public:
    explicit Variable(const char* name) : _name(name) {
        if (const char* before = std::getenv(name)) _before = before;
    }
    Variable(const Variable&) = delete;
    ~Variable() { _before ? Set(*_before) : void(unsetenv(_name)); }
    void Set(const std::string& value) const { setenv(_name, value.c_str(), 1); }

private:
    const char* _name;
    std::optional<std::string> _before;
};
