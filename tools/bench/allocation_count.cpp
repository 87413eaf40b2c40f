/*
 * Replaces the global allocation operators with malloc and free, counting per thread; the
 * difference between two readings gives the allocations in between.
 */
#include "allocation_count.h"

#include <cstdlib>
#include <new>

namespace {

thread_local std::int64_t t_allocations = 0;

} // namespace

std::int64_t AllocationCount() {
    return t_allocations;
}

void* operator new(std::size_t size) {
    ++t_allocations;
    // Zero bytes become one, because malloc(0) may return null without having failed.
    if (void* memory = std::malloc(std::max<std::size_t>(size, 1)))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, std::size_t /*size*/) noexcept {
    std::free(memory);
}
