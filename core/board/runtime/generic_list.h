#pragma once

#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/list_sort.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <type_traits>
#include <utility>
#include <vector>

namespace Core::GameShared {

// Small values are handed to filters and comparers as they are, records by reference.
template<class T> using ItemArgument =
    std::conditional_t<std::is_trivially_copyable_v<T> && sizeof(T) <= 2 * sizeof(void*), T, const T&>;

// Accepts or refuses the items of a list.
template<class T> class IFilter {
public:
    virtual ~IFilter() = default;
    virtual bool Filter(ItemArgument<T> item) const = 0;
};

// An order for sorting a list.
template<class T> class ICompare {
public:
    virtual ~ICompare() = default;
    // Negative when a goes before b, 0 when their order does not matter, positive when a goes after b.
    virtual int32_t Compare(ItemArgument<T> a, ItemArgument<T> b) const = 0;
};

// What lists take as a filter of T: an object with `Filter`, or anything that can be called like it.
template<class F, class T>
concept ItemFilter = requires(const F& filter, const T& item) {
    { filter.Filter(item) } -> std::convertible_to<bool>;
}
|| std::is_invocable_r_v<bool, const F&, const T&>;

// When two items are the same: pointers when they name the same object, all else by ==. A type that is shared but
// compared by value specialises this.
template<class T> struct ItemEquality {
    static bool Equal(const T& a, const T& b) { return a == b; }
};

[[noreturn]] void FailListIndex(int32_t index, int32_t count);

// The growable list of the core: contiguous, with checked access and one order of everything it does.
template<class T> class GenericList {
public:
    using value_type = T;
    using iterator = typename std::vector<T>::iterator;
    using const_iterator = typename std::vector<T>::const_iterator;
    using reference = typename std::vector<T>::reference;
    using const_reference = typename std::vector<T>::const_reference;

    GenericList() = default;
    GenericList(std::initializer_list<T> items) : m_list(items) {}
    explicit GenericList(std::vector<T> items) : m_list(std::move(items)) {}
    static GenericList WithCapacity(int32_t capacity) {
        GenericList list;
        list.Reserve(capacity);
        return list;
    }
    static GenericList Filled(int32_t count, const T& item) { return GenericList(std::vector<T>(count, item)); }

    int32_t Count() const { return static_cast<int32_t>(m_list.size()); }
    bool IsEmpty() const { return m_list.empty(); }
    void Reserve(int32_t capacity) { m_list.reserve(capacity); }

    reference operator[](int32_t index) {
        CheckIndex(index, Count());
        return m_list[index];
    }
    const_reference operator[](int32_t index) const {
        CheckIndex(index, Count());
        return m_list[index];
    }

    void Add(T item) { m_list.push_back(std::move(item)); }
    void AddRange(const GenericList& other) { InsertRange(Count(), other); }
    void Insert(int32_t index, T item) {
        CheckIndex(index, Count() + 1);
        m_list.insert(m_list.begin() + index, std::move(item));
    }
    void InsertRange(int32_t index, const GenericList& other) {
        CheckIndex(index, Count() + 1);
        DebugUtil::AssertTrue(&other != this, "A list cannot be added to itself");
        m_list.insert(m_list.begin() + index, other.begin(), other.end());
    }

    // Removes the first of the items that equal this one.
    bool Remove(const T& item) { return RemoveFound(IndexOf(item)); }
    bool RemoveLast(const T& item) {
        return RemoveFound(LastIndexWhere([&](const T& other) { return ItemEquality<T>::Equal(other, item); }));
    }
    void Remove(const GenericList& items) {
        DebugUtil::AssertTrue(&items != this, "A list cannot be removed from itself");
        for (const T& item : items) Remove(item);
    }
    void RemoveAt(int32_t index) {
        CheckIndex(index, Count());
        m_list.erase(m_list.begin() + index);
    }
    template<ItemFilter<T> F> void KeepAll(const F& filter) {
        std::erase_if(m_list, [&](const T& item) { return !Accepts(filter, item); });
    }
    void Clear() { m_list.clear(); }

    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    int32_t IndexOf(const T& item) const {
        return IndexWhere([&](const T& other) { return ItemEquality<T>::Equal(other, item); });
    }

    // The first accepted item, or the empty value (no object, 0) when there is none. Where an empty value could be
    // an item, or copying one costs too much, ask for the index.
    template<ItemFilter<T> F> T Find(const F& filter) const { return ItemOrEmpty(FindIndex(filter)); }
    template<ItemFilter<T> F> T FindLast(const F& filter) const { return ItemOrEmpty(FindLastIndex(filter)); }
    template<ItemFilter<T> F> int32_t FindIndex(const F& filter) const {
        return IndexWhere([&](const T& item) { return Accepts(filter, item); });
    }
    template<ItemFilter<T> F> int32_t FindLastIndex(const F& filter) const {
        return LastIndexWhere([&](const T& item) { return Accepts(filter, item); });
    }
    template<ItemFilter<T> F> GenericList FindAll(const F& filter) const {
        GenericList accepted;
        for (const T& item : m_list)
            if (Accepts(filter, item)) accepted.Add(item);
        return accepted;
    }

    // Up to `count` items from the index on, fewer where the list ends.
    GenericList Range(int32_t index, int32_t count) const {
        GenericList range;
        for (int32_t i = index; i < Count() && i - index < count; ++i) range.Add((*this)[i]);
        return range;
    }

    // Takes an `ICompare` or a function like its `Compare`. Equal items can change places, always in the same way.
    template<class Order> void Sort(const Order& order) {
        const auto compare = [&](const T& a, const T& b) -> int32_t {
            if constexpr (std::is_invocable_v<const Order&, const T&, const T&>)
                return order(a, b);
            else
                return order.Compare(a, b);
        };
        ListSort(m_list.data(), compare).Run(Count());
    }
    void Reverse() { std::reverse(begin(), end()); }
    void Shuffle(GameRandom& random) {
        for (int32_t i = 0; i < Count() - 1; ++i) {
            const int32_t other = random.Range(i, Count());
            std::swap(m_list[i], m_list[other]);
        }
    }

    // Walking with these must not change the length; where the list can grow meanwhile, walk by index.
    iterator begin() { return m_list.begin(); }
    iterator end() { return m_list.end(); }
    const_iterator begin() const { return m_list.begin(); }
    const_iterator end() const { return m_list.end(); }

    // The names that general code for containers expects.
    size_t size() const { return m_list.size(); }
    bool empty() const { return m_list.empty(); }
    void clear() { m_list.clear(); }
    void push_back(T item) { m_list.push_back(std::move(item)); }

    bool operator==(const GenericList&) const = default;

private:
    static void CheckIndex(int32_t index, int32_t count) {
        if (static_cast<uint32_t>(index) >= static_cast<uint32_t>(count)) [[unlikely]]
            FailListIndex(index, count);
    }
    template<class F> static bool Accepts(const F& filter, const T& item) {
        if constexpr (std::is_invocable_v<const F&, const T&>)
            return filter(item);
        else
            return filter.Filter(item);
    }
    template<class F> int32_t IndexWhere(const F& accepts) const {
        for (int32_t i = 0; i < Count(); ++i)
            if (accepts(m_list[i])) return i;
        return -1;
    }
    template<class F> int32_t LastIndexWhere(const F& accepts) const {
        for (int32_t i = Count() - 1; i >= 0; --i)
            if (accepts(m_list[i])) return i;
        return -1;
    }
    T ItemOrEmpty(int32_t index) const { return index < 0 ? T{} : m_list[index]; }
    bool RemoveFound(int32_t index) {
        if (index < 0) return false;
        RemoveAt(index);
        return true;
    }

    std::vector<T> m_list;
};

} // namespace Core::GameShared
