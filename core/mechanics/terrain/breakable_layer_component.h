#pragma once

#include "core/board/config/damage_type.h"
#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>

namespace Core::GameShared {

class Cell;
class LayerInstance;

// Decides which hits on its surroundings damage a layer.
class BreakableLayerComponent : public GameComponent {
public:
    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    ComponentType GetComponentType() const override { return ComponentType::BreakableLayer; }

    // `damagedLayers` are the layers that the same hit damages already.
    bool CanBeDamagedBy(const Cell& source, const GenericList<LayerInstance*>& damagedLayers,
                        DamageType damageType) const;

private:
    // The kinds of "heuristic" that the settings name; without one, only boosters damage the layer directly.
    static constexpr int32_t Neighbors = 0;
    static constexpr int32_t OwnCell = 1;

    bool IsWithinBlinderLimit(const GenericList<LayerInstance*>& damagedLayers, DamageType damageType) const;

    int32_t m_heuristic = -1;
};

} // namespace Core::GameShared
