#pragma once

#include "core/mechanics/power_ups/power_up_control.h"

#include <cstdint>

namespace Core::GameShared {

class Cell;

// One hit on one cell.
class HammerPowerUp final : public IPowerUp {
public:
    PowerUpType Type() const override { return PowerUpType::Hammer; }
    bool CanActivate(Gamelogic& gamelogic, int32_t x, int32_t y) const override;
    void Activate(Gamelogic& gamelogic, int32_t x, int32_t y) override;
};

// One hit on every cell of a row and of the visible column.
class SledgehammerPowerUp final : public IPowerUp {
public:
    PowerUpType Type() const override { return PowerUpType::Sledgehammer; }
    bool CanActivate(Gamelogic& gamelogic, int32_t x, int32_t y) const override;
    void Activate(Gamelogic& gamelogic, int32_t x, int32_t y) override;
};

// Exchanges two neighbouring tiles. Boosters among them do not fire.
class GlovePowerUp final : public IPowerUp {
public:
    PowerUpType Type() const override { return PowerUpType::Glove; }
    bool CanActivate(Gamelogic& gamelogic, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) const override;
    void Activate(Gamelogic& gamelogic, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) override;
};

} // namespace Core::GameShared
