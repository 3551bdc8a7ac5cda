#include "platform/memory.h"
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <malloc.h>
#include <sys/mman.h>

void useLargePages() {
    // One heap for everything, which keeps what it has
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());

    // The part of it that is taken next. Pages that nobody touches cost nothing.
    const uintptr_t size = 256 << 20, page = 2 << 20;
    void* const room = std::malloc(size);
    if (!room) return;
    const uintptr_t first = (uintptr_t(room) + page - 1) / page * page;
    madvise(reinterpret_cast<void*>(first), size - page, MADV_HUGEPAGE);
    std::free(room);
}
