// How often this thread called `operator new` since the counter was made: steady frames must not call it at all.
#pragma once

class AllocationCounter {
public:
    AllocationCounter() : _before(Total()) {}
    long Count() const { return Total() - _before; }

private:
    static long Total();
    long _before;
};
