#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace Kesmar {

// A list in the order of priorities, the lowest first. Entries of priority 0 stand in the order in which they came.
template<class T> class PriorityQueue {
public:
    struct ListItem {
        int Priority;
        int Count; // order of arrival
        T Value;
    };

    void Add(T item, int priority) {
        m_list.push_back({priority, m_count++, std::move(item)});
        // Priorities of 0 and others can contradict each other; a sort by insertion then still gives one certain order.
        for (std::size_t end = 1; end < m_list.size(); ++end) {
            for (std::size_t i = end; i > 0 && IsBefore(m_list[i], m_list[i - 1]); --i) {
                std::swap(m_list[i], m_list[i - 1]);
            }
        }
    }

    // The first value, or an empty one.
    T Remove() {
        if (m_list.empty()) return T();
        T value = std::move(m_list.front().Value);
        m_list.erase(m_list.begin());
        return value;
    }
    bool Remove(const T& item) {
        const auto found = Find(item);
        if (found == m_list.end()) return false;
        m_list.erase(found);
        return true;
    }

    int Count() const { return int(m_list.size()); }
    bool Contains(const T& item) const { return Find(item) != m_list.end(); }
    T Get(const T& item) const {
        const auto found = Find(item);
        return found == m_list.end() ? T() : found->Value;
    }
    void Clear() { m_list.clear(); }

private:
    static bool IsBefore(const ListItem& a, const ListItem& b) {
        return a.Priority != 0 ? a.Priority < b.Priority : a.Count < b.Count;
    }
    auto Find(const T& item) const {
        return std::find_if(m_list.begin(), m_list.end(), [&](const ListItem& one) { return one.Value == item; });
    }

    std::vector<ListItem> m_list;
    int m_count = 0;
};

} // namespace Kesmar
