// Each test program needs its own `operator new`.
#include "tests/engine/AllocationCounter.cpp"
