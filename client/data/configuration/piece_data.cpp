/*
 * Picks the looks of a piece and checks that they are complete. Tiles choose their visuals by
 * match group, while a layer has one set and can point to variants with other hit points. The
 * Validate methods carry on after a problem, so one piece can log two errors.
 */
#include "client/data/configuration/piece_data.h"

#include "client/data/configuration/validation_report.h"

#include <algorithm>

namespace Dunmere::Data {

// An empty list counts as incomplete, and so does a single null among good entries.
static bool IsIncomplete(const VisualsBlueprints& visuals) {
    return visuals.empty() || std::any_of(visuals.begin(), visuals.end(), [](const auto& one) { return !one; });
}

// Order matters: an entry for None fits every group, so a specific entry has to stand before it to
// be found. The pointer leads into m_groupVisuals and holds only while that vector is unchanged.
const VisualsBlueprints* TileObjectData::GetTileVisuals(MatchGroup group) const {
    const auto found = std::find_if(m_groupVisuals.begin(), m_groupVisuals.end(), [group](const GroupVisuals& one) {
        return one.group == MatchGroup::None || one.group == group;
    });
    return found != m_groupVisuals.end() ? &found->visuals : nullptr;
}

void TileObjectData::Validate(ValidationReport& report) {
    if (data.type == TileType::Placeholder || data.type == TileType::Reference) return; // they are never seen
    if (!m_view) report.LogError("Missing tile view: " + name(), this);
    if (m_groupVisuals.empty() || std::any_of(m_groupVisuals.begin(), m_groupVisuals.end(),
                                              [](const auto& group) { return IsIncomplete(group.visuals); })) {
        report.LogError("Invalid tile visuals: " + name(), this);
    }
}

void LayerObjectData::Validate(ValidationReport& report) {
    if (data.type == LayerType::Reference) return;
    if (!m_view) report.LogError("Missing layer view: " + name(), this);
    if (IsIncomplete(m_visuals)) report.LogError("Invalid layer visuals: " + name(), this);
}

Ref<LayerData> LayerData::GetHitPointVariant(int hp) const {
    // If two variants have the same hit points, the first one listed wins.
    const auto found = std::find_if(m_hitPointVariants.begin(), m_hitPointVariants.end(),
                                    [hp](const auto& variant) { return variant->data.hitPoints == hp; });
    return found != m_hitPointVariants.end() ? *found : nullptr;
}

} // namespace Dunmere::Data
