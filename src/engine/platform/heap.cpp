#include "engine/platform/heap.h"

#include <cstddef>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

void UseLargePages() {
#ifdef __GLIBC__
    constexpr int kReservedBytes = 512 << 20; // Addresses only, until they are used.
    // Every thread and blocks of any size use the heap at the program's break, which grows by the whole reserve at
    // once.
    if (!mallopt(M_ARENA_MAX, 1) || !mallopt(M_MMAP_MAX, 0) || !mallopt(M_TOP_PAD, kReservedBytes))
        return;
    auto* const oldEnd = static_cast<std::byte*>(sbrk(0));
    void* volatile const moreThanIsLeft = std::malloc(mallinfo2().arena + 1);
    std::free(moreThanIsLeft);
    // It is only advice: where it is not taken, everything works as before.
    madvise(oldEnd, static_cast<std::byte*>(sbrk(0)) - oldEnd, MADV_HUGEPAGE);
#endif
}
