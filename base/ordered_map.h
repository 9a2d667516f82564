#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Base {

// Values by name, in the order in which they were added. As JSON it is one object.
template<class Value> class OrderedMap {
public:
    using key_type = std::string;
    using mapped_type = Value;

    Value& operator[](const std::string& name) { // adds it when there is none
        const auto [place, isNew] = m_places.emplace(name, m_entries.size());
        if (isNew) m_entries.emplace_back(name, Value());
        return m_entries[place->second].second;
    }
    const Value* find(const std::string& name) const { // null when there is none
        const auto place = m_places.find(name);
        return place != m_places.end() ? &m_entries[place->second].second : nullptr;
    }
    void clear() { *this = {}; }

    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<std::pair<std::string, Value>> m_entries;
    std::unordered_map<std::string, std::size_t> m_places;
};

} // namespace Base
