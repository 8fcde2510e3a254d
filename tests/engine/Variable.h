// An environment variable for the length of a test.
#pragma once

#include <cstdlib>
#include <string>

class Variable {
public:
    explicit Variable(const char* name) : _name(name), _before(std::getenv(name) ? std::getenv(name) : "") {}
    Variable(const Variable&) = delete;
    ~Variable() { Set(_before); }
    void Set(const std::string& value) const { setenv(_name, value.c_str(), 1); }

private:
    const char* _name;
    std::string _before;
};
