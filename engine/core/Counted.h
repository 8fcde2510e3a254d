// Counts up, and down again when it goes, however that comes.
#pragma once

namespace engine {

class Counted {
public:
    explicit Counted(int& count) : _count(count) { ++_count; }
    Counted(const Counted&) = delete;
    ~Counted() { --_count; }

private:
    int& _count;
};

}  // namespace engine
