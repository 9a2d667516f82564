#pragma once

#include <cstddef>
#include <memory_resource>
#include <type_traits>
#include <utility>
#include <vector>

namespace Core::GameShared {

// The memory of one level: every cell, tile, layer, component and modifier that ever stood on its board.
// Nothing in it is freed before the heap itself goes; then the newest object is destroyed first.
class LevelHeap {
public:
    LevelHeap() = default;
    LevelHeap(const LevelHeap&) = delete;
    LevelHeap& operator=(const LevelHeap&) = delete;
    ~LevelHeap() {
        while (!m_objects.empty()) {
            const Object last = m_objects.back();
            m_objects.pop_back();
            last.destroy(last.address);
        }
    }

    template<class T, class... Arguments> T* Make(Arguments&&... arguments) {
        void* memory = m_memory.allocate(sizeof(T), alignof(T));
        if constexpr (std::is_trivially_destructible_v<T>) {
            return new (memory) T(std::forward<Arguments>(arguments)...);
        } else {
            T* object = new (memory) T(std::forward<Arguments>(arguments)...);
            m_objects.push_back({object, [](void* address) { static_cast<T*>(address)->~T(); }});
            return object;
        }
    }

private:
    struct Object {
        void* address;
        void (*destroy)(void*);
    };

    static constexpr size_t FirstBlock = 64 * 1024;

    std::pmr::monotonic_buffer_resource m_memory{FirstBlock};
    std::vector<Object> m_objects;
};

} // namespace Core::GameShared
