#pragma once

#include "core/board/damage_type.h"
#include "core/board/game_component.h"
#include "core/board/generic_list.h"

#include <cstdint>

namespace Core::GameShared {

class Cell;
class LayerInstance;

// Decides which hits on its surroundings damage a layer.
class BreakableLayerComponent : public GameComponent {
public:
    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    ComponentType GetComponentType() const override;

    // `damagedLayers` are the layers that the same hit damages already.
    bool CanBeDamagedBy(const Cell& source, const GenericList<LayerInstance*>& damagedLayers,
                        DamageType damageType) const;

private:
    bool IsWithinBlinderLimit(const GenericList<LayerInstance*>& damagedLayers, DamageType damageType) const;

    int32_t m_heuristic = -1;
};

} // namespace Core::GameShared
