/*
 * Joins an objective type with an amount per hit, both read from the instance config, and reports
 * them on damage.
 */
#pragma once

#include "core/board/config/objective.h"
#include "core/board/model/game_component.h"

#include <cstdint>

namespace Core::GameShared {

// Every hit on the tile counts for an objective.
class ObjectiveIncrementComponent final : public GameComponent {
public:
    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void OnDamaged(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::ObjectiveIncrement; }

private:
    ObjectiveType m_objectiveType = ObjectiveType::None;
    // Stays 0 until SetInstanceConfig runs, and has no effect while score objectives are on.
    int64_t m_amountPerHit = 0;
};

} // namespace Core::GameShared
