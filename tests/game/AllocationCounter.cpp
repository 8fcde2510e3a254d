#include "tests/engine/AllocationCounter.cpp"
