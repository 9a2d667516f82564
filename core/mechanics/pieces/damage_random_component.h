#pragma once

#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"

#include <cstdint>

namespace Core::GameShared {

// Hits a share of the cells on screen, chosen as a butterfly chooses. The piece that owns it stays on the board.
class DamageRandomComponent final : public BoosterButterflyComponent {
public:
    using BoosterButterflyComponent::BoosterButterflyComponent;

    ComponentType GetComponentType() const override { return ComponentType::DamageRandom; }
    BoosterType GetBoosterType() const override { return BoosterType::DamageRandom; }
    bool CanBeActivatedByBooster() const override { return false; }
    bool ActivatesAfterCascade() const override { return true; }
    bool ShouldCollectAfterActivation() const override { return false; }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void StartActivation(Gamelogic* gamelogic) override;
    bool Step(BoosterChainResolver* chainResolver) override;
    int32_t GetTargetCount(Gamelogic*) const override { return m_targetCount; }

    // Of the existing cells on screen.
    void SetTargetPercentage(int32_t percentage) { m_targetPercentage = percentage; }

private:
    int32_t m_targetPercentage = 0;
    ActivationDelay m_delay;
};

} // namespace Core::GameShared
