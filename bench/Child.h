// A process of its own for what must begin anew: a game that has shown a page once knows its words and pictures.
#pragma once

#include <functional>
#include <string>

#include <sys/types.h>

class Child {
public:
    explicit Child(const std::function<std::string()>& work);
    Child(Child&& other) noexcept;
    ~Child();

    std::string Answer();  // waits for it; throws what the work failed with

private:
    pid_t _process = -1;
    int _answer = -1;
};
