#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Kesmar {

// The hash of each bundle, in the order in which they were added. As JSON it is one object.
class BundleHashMap {
public:
    using key_type = std::string;
    using mapped_type = std::string;

    std::string& operator[](const std::string& name) { // adds it when there is none
        const auto [place, isNew] = m_places.emplace(name, m_entries.size());
        if (isNew) m_entries.emplace_back(name, "");
        return m_entries[place->second].second;
    }
    const std::string* Find(const std::string& name) const { // null when there is none
        const auto place = m_places.find(name);
        return place != m_places.end() ? &m_entries[place->second].second : nullptr;
    }
    void clear() { *this = {}; }

    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<std::pair<std::string, std::string>> m_entries;
    std::unordered_map<std::string, std::size_t> m_places;
};

} // namespace Kesmar
