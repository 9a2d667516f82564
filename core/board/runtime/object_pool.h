#pragma once

#include "core/board/runtime/ring_buffer.h"

#include <memory>

namespace Core::GameShared {

// Lends out reusable objects, the longest returned first. The memory stays the pool's own; whoever returns an object
// has set it back to its initial state.
template<class T> class ObjectPool {
public:
    ObjectPool(int32_t initialCapacity, int32_t initialItems) : m_items(std::max(initialCapacity, initialItems)) {
        for (int32_t i = 0; i < initialItems; ++i) m_items.Put(CreateItem());
    }

    T* New() { return m_items.Count() > 0 ? m_items.Get() : CreateItem(); }

    void Dispose(T* item) {
        DebugUtil::AssertTrue(!m_items.Contains(item), "Trying to pool an object twice");
        m_items.Put(item);
    }

private:
    T* CreateItem() {
        m_created.Add(std::make_unique<T>());
        return m_created[m_created.Count() - 1].get();
    }

    GenericList<std::unique_ptr<T>> m_created;
    RingBuffer<T*> m_items;
};

} // namespace Core::GameShared
