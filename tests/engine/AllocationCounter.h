// How often `operator new` was called since the counter was made: steady frames must not call it at all.
#pragma once

class AllocationCounter {
public:
    AllocationCounter() : _before(Total()) {}
    long Count() const { return Total() - _before; }

private:
    static long Total();
    long _before;
};
