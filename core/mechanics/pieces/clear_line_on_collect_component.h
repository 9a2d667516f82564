#pragma once

#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/boosters/line_arm.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>

namespace Core::GameShared {

// Clears lines outwards from a piece after the cascade in which it was collected, or each time it is damaged.
class ClearLineOnCollectComponent final : public BoosterComponent, public GameEventManager::IEventListener {
public:
    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::ClearLineOnCollect; }
    BoosterType GetBoosterType() const override { return BoosterType::ClearLineOnCollect; }
    // Several lines in one chain run one after another.
    int32_t DeferActivationBy() const override { return 8; }
    bool CanBeActivatedByBooster() const override { return false; }
    bool ActivatesAfterCascade() const override { return true; }
    bool ShouldCollectAfterActivation() const override;

    GameShared::EffectDirection EffectDirection() const { return m_effectDirection; }
    // None means up.
    void SetEffectDirection(GameShared::EffectDirection direction);

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void SetGroupedTileType(const GroupedTileType& descriptor) override;
    void Init(GridObjectInstance* parent, Gamelogic* gamelogic) override;
    void Dispose(Gamelogic* gamelogic) override;
    void OnDamaged(Gamelogic* gamelogic) override;
    void OnEvent(const GameEventManager::Event& event) override;

    void Reset() override;
    void StartActivation(Gamelogic* gamelogic) override;
    bool Step(BoosterChainResolver* chainResolver) override;

private:
    bool RunsHorizontally() const;
    bool RunsVertically() const;

    GameShared::EffectDirection m_effectDirection = GameShared::EffectDirection::Horizontal;
    int32_t m_effectRange = -1; // last distance that is hit; -1: up to the edges
    bool m_shouldActivateOnDamage = false;
    ActivationDelay m_delay;
    int32_t m_activationStep = 0; // how far the arms have come
    LineArm m_right;
    LineArm m_left;
    LineArm m_up;
    LineArm m_down;
    BoosterHits m_hits;
};

} // namespace Core::GameShared
