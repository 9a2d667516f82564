#pragma once

#include <bit>
#include <cstdint>
#include <utility>

namespace Core::GameShared {

// The sort of the core. It is not stable, but the board depends on where equal items end, so every step of it is
// fixed. `order(a, b)` is negative when a goes before b. An order that contradicts itself gives some order of the
// same items and never leaves the range.
template<class T, class Order> class ListSort {
public:
    ListSort(T* items, const Order& order) : m_items(items), m_order(order) {}

    void Run(int32_t count) {
        if (count < 2) return;
        const int32_t floorLog2 = std::bit_width(static_cast<uint32_t>(count)) - 1;
        SortRange(0, count - 1, 2 * floorLog2);
    }

private:
    static constexpr int32_t SmallRange = 16;

    void SortRange(int32_t low, int32_t high, int32_t depthLeft) {
        while (high - low >= SmallRange) {
            if (depthLeft == 0) return HeapSort(low, high);
            --depthLeft;
            const int32_t pivot = Partition(low, high);
            SortRange(pivot + 1, high, depthLeft);
            high = pivot - 1;
        }
        SortSmallRange(low, high);
    }

    void SortSmallRange(int32_t low, int32_t high) {
        switch (high - low) {
        case 1:
            OrderPair(low, high);
            break;
        case 2:
            OrderPair(low, low + 1);
            OrderPair(low, high);
            OrderPair(low + 1, high);
            break;
        default:
            InsertionSort(low, high);
        }
    }

    void OrderPair(int32_t first, int32_t second) {
        if (m_order(m_items[first], m_items[second]) > 0) Exchange(first, second);
    }

    void InsertionSort(int32_t low, int32_t high) {
        for (int32_t next = low + 1; next <= high; ++next) {
            T item = std::move(m_items[next]);
            int32_t place = next;
            for (; place > low && m_order(item, m_items[place - 1]) < 0; --place)
                m_items[place] = std::move(m_items[place - 1]);
            m_items[place] = std::move(item);
        }
    }

    // Returns where the pivot, the median of first, middle and last, has come to stand.
    int32_t Partition(int32_t low, int32_t high) {
        const int32_t middle = low + (high - low) / 2;
        OrderPair(low, middle);
        OrderPair(low, high);
        OrderPair(middle, high);

        const int32_t pivot = high - 1;
        Exchange(middle, pivot);
        int32_t left = low;
        int32_t right = pivot;
        while (true) {
            do ++left;
            while (left < pivot && m_order(m_items[left], m_items[pivot]) < 0);
            do --right;
            while (right > low && m_order(m_items[pivot], m_items[right]) < 0);
            if (left >= right) break;
            Exchange(left, right);
        }
        Exchange(left, pivot);
        return left;
    }

    void HeapSort(int32_t low, int32_t high) {
        const int32_t count = high - low + 1;
        T* heap = m_items + low;
        for (int32_t root = count / 2 - 1; root >= 0; --root) SiftDown(heap, root, count);
        for (int32_t last = count - 1; last > 0; --last) {
            std::swap(heap[0], heap[last]);
            SiftDown(heap, 0, last);
        }
    }

    void SiftDown(T* heap, int32_t root, int32_t count) {
        T item = std::move(heap[root]);
        while (true) {
            int32_t child = 2 * root + 1;
            if (child >= count) break;
            if (child + 1 < count && m_order(heap[child], heap[child + 1]) < 0) ++child;
            if (m_order(item, heap[child]) >= 0) break;
            heap[root] = std::move(heap[child]);
            root = child;
        }
        heap[root] = std::move(item);
    }

    void Exchange(int32_t a, int32_t b) { std::swap(m_items[a], m_items[b]); }

    T* m_items;
    const Order& m_order;
};

} // namespace Core::GameShared
