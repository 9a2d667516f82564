#pragma once

#include "core/board/runtime/debug_util.h"

#include <cstdint>
#include <map>
#include <type_traits>
#include <utility>
#include <vector>

namespace Core::GameShared {

// Walked in ascending numbers of the keys, whatever the order of adding.
template<class Key, class Value> using SortedEnumDictionary = std::map<Key, Value>;

// Walked in the order in which the keys were added, except that a new key takes the place of the one removed last.
// A look-up is one read of an array, so keys are small numbers. Written to be used like std::map.
template<class Key, class Value> class EnumDictionary {
    static_assert(std::is_enum_v<Key>);

    struct Entry {
        Key first;
        Value second;
    };

    template<class Dictionary, class Item> class Iterator {
    public:
        Iterator(Dictionary* dictionary, int32_t place) : m_dictionary(dictionary), m_place(place) { SkipFree(); }

        Item& operator*() const { return m_dictionary->m_entries[m_place]; }
        Item* operator->() const { return &**this; }
        Iterator& operator++() {
            ++m_place;
            SkipFree();
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        void SkipFree() {
            while (m_place < m_dictionary->EndPlace() && m_dictionary->IsFree(m_place)) ++m_place;
        }

        Dictionary* m_dictionary;
        int32_t m_place;
    };

public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = Entry;
    using iterator = Iterator<EnumDictionary, Entry>;
    using const_iterator = Iterator<const EnumDictionary, const Entry>;

    // Adds the key with an empty value when it is missing.
    Value& operator[](Key key) {
        const int32_t place = PlaceOf(key);
        return m_entries[place != None ? place : AddPlace(key)].second;
    }
    Value& at(Key key) { return m_entries[ExistingPlace(key)].second; }
    const Value& at(Key key) const { return m_entries[ExistingPlace(key)].second; }

    iterator find(Key key) { return {this, PlaceOrEnd(key)}; }
    const_iterator find(Key key) const { return {this, PlaceOrEnd(key)}; }
    bool contains(Key key) const { return PlaceOf(key) != None; }

    // Returns how many were removed, 0 or 1.
    size_t erase(Key key) {
        const int32_t place = PlaceOf(key);
        if (place == None) return 0;
        m_places[Number(key)] = None;
        m_entries[place].second = Value{};
        m_free.push_back(place);
        return 1;
    }
    void clear() {
        m_places.clear();
        m_entries.clear();
        m_free.clear();
    }

    size_t size() const { return m_entries.size() - m_free.size(); }
    bool empty() const { return size() == 0; }

    iterator begin() { return {this, 0}; }
    iterator end() { return {this, EndPlace()}; }
    const_iterator begin() const { return {this, 0}; }
    const_iterator end() const { return {this, EndPlace()}; }

private:
    static constexpr int32_t None = -1;
    static constexpr uint32_t MaximumKeys = 4096;

    static uint32_t Number(Key key) { return static_cast<uint32_t>(key); }

    int32_t PlaceOf(Key key) const { return Number(key) < m_places.size() ? m_places[Number(key)] : None; }
    int32_t ExistingPlace(Key key) const {
        const int32_t place = PlaceOf(key);
        if (place == None) throw Exception("Missing key: " + std::to_string(static_cast<int32_t>(key)));
        return place;
    }
    int32_t PlaceOrEnd(Key key) const {
        const int32_t place = PlaceOf(key);
        return place != None ? place : EndPlace();
    }
    int32_t AddPlace(Key key) {
        DebugUtil::AssertTrue(Number(key) < MaximumKeys, "Enumeration value out of range");
        int32_t place = EndPlace();
        if (m_free.empty()) {
            m_entries.push_back({key, Value{}});
        } else {
            place = m_free.back();
            m_free.pop_back();
            m_entries[place].first = key;
        }
        if (Number(key) >= m_places.size()) m_places.resize(Number(key) + 1, None);
        m_places[Number(key)] = place;
        return place;
    }

    int32_t EndPlace() const { return static_cast<int32_t>(m_entries.size()); }
    // A free entry keeps the key it had, whose own place is none or another one.
    bool IsFree(int32_t place) const { return PlaceOf(m_entries[place].first) != place; }

    std::vector<int32_t> m_places; // by the number of the key
    std::vector<Entry> m_entries;
    std::vector<int32_t> m_free; // the last one is used first
};

} // namespace Core::GameShared
