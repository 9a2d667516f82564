#pragma once

#include "core/mechanics/boosters/booster_component.h"

namespace Core::GameShared {

// Clears its whole row and column at once.
class BoosterCrossComponent final : public BoosterComponent {
public:
    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterCross; }
    BoosterType GetBoosterType() const override { return BoosterType::Cross; }
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;
};

// Clears its own cell.
class BoosterHammerComponent final : public BoosterComponent {
public:
    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterHammer; }
    BoosterType GetBoosterType() const override { return BoosterType::Hammer; }
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;
};

// No booster: its presence on a tile, or on one inside that tile, stops the effects of boosters at the tile's cell.
class BoosterBlockerComponent final : public GameComponent {
public:
    using GameComponent::GameComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterBlocker; }
};

} // namespace Core::GameShared
