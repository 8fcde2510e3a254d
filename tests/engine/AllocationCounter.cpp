#include "tests/engine/AllocationCounter.h"

#include <cstdlib>
#include <new>

// Of this thread: workers may write and decode meanwhile.
static thread_local long total = 0;

long AllocationCounter::Total() { return total; }

#if !__has_feature(thread_sanitizer)  // which has its own
void* operator new(std::size_t size) {
    ++total;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++total;
    return std::malloc(size ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
#endif
