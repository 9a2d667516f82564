#pragma once

#include <cstdint>

namespace Engine {

// What the allocator holds, in bytes.
struct HeapMemory {
    std::int64_t used = 0, size = 0;
};
HeapMemory heapMemory();

void trimHeap(); // gives what is free back to the system

} // namespace Engine
