/*
 * Decides whether a layer takes damage from a hit on a given cell, by the configured heuristic
 * and, for blinds next to or under the hit, by how many pieces are already among the damaged
 * layers.
 */
#include "core/mechanics/terrain/breakable_layer_component.h"

#include "core/board/model/cell.h"
#include "core/board/model/layer_instance.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/pieces/blinders.h"

namespace Core::GameShared {

void BreakableLayerComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (config.Has("heuristic")) m_heuristic = config.GetInt("heuristic");
}

bool BreakableLayerComponent::CanBeDamagedBy(const Cell& source, const GenericList<LayerInstance*>& damagedLayers,
                                             DamageType damageType) const {
    const Cell* cell = Parent()->Cell();
    if (m_heuristic == OwnCell) return cell == &source;
    if (m_heuristic != Neighbors) return false;
    const bool comesFromBeside = damageType == DamageType::Match || damageType == DamageType::BoosterNeighbor;
    // A match or a neighbouring booster must be exactly one step away: (3,4) reaches (3,5) but not
    // (4,5), whose distance is 2. Other damage must strike the layer's own cell.
    return Point::ManhattanDistance(source.Position(), cell->Position()) == (comesFromBeside ? 1 : 0) &&
           IsWithinBlinderLimit(damagedLayers, damageType);
}

// A match takes one piece of a blind, a booster two.
bool BreakableLayerComponent::IsWithinBlinderLimit(const GenericList<LayerInstance*>& damagedLayers,
                                                   DamageType damageType) const {
    const LayerInstance* blinder = Parent()->Cell()->GetLayerInstanceByObjectiveAlias(LayerType::BlindersHz);
    const auto* component = blinder ? blinder->GetComponent<BlinderComponent>() : nullptr;
    if (!component) return true;

    int32_t left = damageType == DamageType::Booster ? 2 : 1;
    for (const LayerInstance* damaged : damagedLayers) {
        const auto* other = damaged->GetComponent<BlinderComponent>();
        // Only pieces with the same root count together. For a booster, left goes from 2 to 1 to
        // 0, so a third piece is refused; for a match, one damaged piece is already the limit.
        if (other && other->RootReference() == component->RootReference() && --left == 0) return false;
    }
    return true;
}

} // namespace Core::GameShared
