#pragma once

#include "core/board/runtime/generic_list.h"

namespace Core::GameShared {

// A queue that grows when it is full and never shrinks: first in, first out.
template<class T> class RingBuffer {
public:
    explicit RingBuffer(int32_t capacity) : m_items(GenericList<T>::Filled(capacity, T{})) {}
    // Holds the given items, the first of them the oldest.
    explicit RingBuffer(GenericList<T> items) : m_items(std::move(items)), m_numItems(m_items.Count()) {}

    int32_t Count() const { return m_numItems; }

    void Put(T item) {
        if (m_numItems == m_items.Count()) Resize(std::max(2, 2 * m_items.Count()));
        m_items[m_writeIndex] = std::move(item);
        m_writeIndex = (m_writeIndex + 1) % m_items.Count();
        ++m_numItems;
    }

    T Get() {
        DebugUtil::AssertTrue(m_numItems > 0, "Trying to get item from an empty RingBuffer");
        T item = std::move(m_items[m_readIndex]);
        m_readIndex = (m_readIndex + 1) % m_items.Count();
        --m_numItems;
        return item;
    }

    void Clear() { m_readIndex = m_writeIndex = m_numItems = 0; }

    // The capacity must have room for more than the items held.
    void Resize(int32_t capacity) {
        DebugUtil::AssertTrue(capacity > m_numItems, "A RingBuffer cannot shrink below its items");
        auto items = GenericList<T>::Filled(capacity, T{});
        for (int32_t i = 0; i < m_numItems; ++i) items[i] = std::move(m_items[IndexOfAge(i)]);
        m_items = std::move(items);
        m_readIndex = 0;
        m_writeIndex = m_numItems;
    }

    bool Contains(const T& item) const {
        for (int32_t i = 0; i < m_numItems; ++i)
            if (ItemEquality<T>::Equal(m_items[IndexOfAge(i)], item)) return true;
        return false;
    }

private:
    int32_t IndexOfAge(int32_t age) const { return (m_readIndex + age) % m_items.Count(); }

    GenericList<T> m_items;
    int32_t m_readIndex = 0;
    int32_t m_writeIndex = 0;
    int32_t m_numItems = 0;
};

} // namespace Core::GameShared
