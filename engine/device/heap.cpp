/*
 * Reads the statistics of glibc's malloc and asks it to return free memory.
 */
#include "engine/device/heap.h"

#include <malloc.h>

namespace Engine {

HeapMemory heapMemory() {
    // Blocks that were mapped on their own lie outside the arena, so they are added to both sums.
    const auto heap = ::mallinfo2();
    return {std::int64_t(heap.uordblks + heap.hblkhd), std::int64_t(heap.arena + heap.hblkhd)};
}

void trimHeap() { ::malloc_trim(0); }

} // namespace Engine
