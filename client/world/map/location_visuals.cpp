/*
 * Gathers the quest placeholders below two roots and hands them out by name. Waking up collects
 * them first and deactivates them afterwards, because the search finds only active objects. A
 * lookup that comes before that collects them itself.
 */
#include "client/world/map/location_visuals.h"

#include "base/text.h"

#include <algorithm>

namespace Dunmere {

void LocationVisuals::OnAwake() {
    RefreshHotspots();
    for (const auto& placeholder : m_hotspots) placeholder->object()->setActive(false);
    for (const auto& placeholder : m_lineUpHotspots) placeholder->object()->setActive(false);
}

void LocationVisuals::RefreshHotspots() {
    m_hasHotspots = true;
    if (m_hotspotRoot) m_hotspots = m_hotspotRoot->getAllInChildren<QuestHotspotPlaceholder>();
    if (m_lineUpHotspotRoot) {
        m_lineUpHotspots = m_lineUpHotspotRoot->getAllInChildren<QuestHotspotPlaceholder>();
        std::ranges::stable_sort(m_lineUpHotspots, {}, [](const auto& one) { return Base::lower(one->name()); });
    }
    // Only fallback visuals have placeholders to give away, as theirs are not named after
    // particular quests.
    if (m_fallback) m_availableHotspots.assign(m_hotspots.begin(), m_hotspots.end());
}

const LocationVisuals::Placeholders& LocationVisuals::LineUpHotspots() {
    if (!m_hasHotspots) RefreshHotspots();
    return m_lineUpHotspots;
}

Ref<QuestHotspotPlaceholder> LocationVisuals::FindHotspot(const std::string& name) {
    if (!m_hasHotspots) RefreshHotspots();
    const auto named = std::ranges::find_if(m_hotspots, [&](const auto& one) { return one->name() == name; });
    if (named != m_hotspots.end()) return *named;
    if (m_availableHotspots.empty()) return nullptr;

    // Renaming makes the choice last. The first request for "a" takes the front placeholder, a
    // second one finds it by name above, and "b" then takes the next.
    const auto free = m_availableHotspots.front();
    m_availableHotspots.pop_front();
    free->setName(name);
    return free;
}

} // namespace Dunmere
