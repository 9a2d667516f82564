#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/interface/ui_rect.h"

#include <deque>
#include <string>
#include <vector>

namespace Dunmere {

// Marks where on a location's background the hotspot of a quest belongs. Quests know it by the name of its object.
class QuestHotspotPlaceholder : public Kesmar::Behaviour {
public:
    Vector2 TargetPosition() const { return m_targetPosition; } // of what the quest is about, seen from here
    void SetTargetPosition(Vector2 offset) { m_targetPosition = offset; }
    Vector3 Position() const { return transform()->toWorld().point(m_targetPosition); } // the same in the world
    Ref<Engine::UiRect> ContentRect() const { return m_contentRect; }
    const std::string& CompletionFxOverride() const { return m_completionFxOverride; }

private:
    Vector2 m_targetPosition;
    Ref<Engine::UiRect> m_contentRect;
    std::string m_completionFxOverride;

    BOOST_DESCRIBE_CLASS(QuestHotspotPlaceholder, (Kesmar::Behaviour), (), (),
                         (m_targetPosition, m_contentRect, m_completionFxOverride))
};

// The background of a location, with the placeholders for its quests.
class LocationVisuals : public Kesmar::Behaviour {
public:
    using Placeholders = std::vector<Ref<QuestHotspotPlaceholder>>;

    const Placeholders& LineUpHotspots(); // in the order of their names
    // None when there is no such one. Fallback visuals give the name to a free one while they have any.
    Ref<QuestHotspotPlaceholder> FindHotspot(const std::string& name);
    void RefreshHotspots(); // finds only active ones, and waking up deactivates them all

    void OnAwake() override;

private:
    Ref<Engine::UiRect> m_hotspotRoot, m_lineUpHotspotRoot;
    bool m_fallback = true; // they serve any location

    bool m_hasHotspots = false;
    Placeholders m_hotspots, m_lineUpHotspots;
    std::deque<Ref<QuestHotspotPlaceholder>> m_availableHotspots;

    BOOST_DESCRIBE_CLASS(LocationVisuals, (Kesmar::Behaviour), (), (), (m_hotspotRoot, m_lineUpHotspotRoot, m_fallback))
};

} // namespace Dunmere
