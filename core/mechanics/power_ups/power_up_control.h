#pragma once

#include "core/board/config/power_up_config.h"
#include "core/board/runtime/enum_dictionary.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

class Gamelogic;

// A tool that the player pays for. It acts on one cell, or on a swap. Activated only where it can be.
class IPowerUp {
public:
    virtual ~IPowerUp() = default;

    virtual PowerUpType Type() const = 0;
    virtual bool CanActivate(Gamelogic&, int32_t /*x*/, int32_t /*y*/) const { return false; }
    virtual bool CanActivate(Gamelogic&, int32_t /*fromX*/, int32_t /*fromY*/, int32_t /*toX*/, int32_t /*toY*/) const {
        return false;
    }
    virtual void Activate(Gamelogic&, int32_t /*x*/, int32_t /*y*/) {}
    virtual void Activate(Gamelogic&, int32_t /*fromX*/, int32_t /*fromY*/, int32_t /*toX*/, int32_t /*toY*/) {}
};

// Checks, takes payment for and applies the power-ups. They cost no move.
class PowerUpControl {
public:
    explicit PowerUpControl(Gamelogic& gamelogic);

    void AddPowerUp(std::unique_ptr<IPowerUp> powerUp);
    // None for a type without one.
    const PowerUpConfig* GetPowerUpConfig(PowerUpType type) const;
    IPowerUp* GetPowerUp(PowerUpType type) const;

    bool CanActivatePowerUp(PowerUpType type, int32_t x, int32_t y) const;
    bool CanActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) const;
    // False, and nothing is paid, where the power-up can do nothing. Throws when it may not be used or paid at all.
    bool ActivatePowerUp(PowerUpType type, int32_t x, int32_t y);
    bool ActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY);

private:
    bool IsFree(PowerUpType type) const;
    bool IsAvailable(PowerUpType type, PowerUpActivationType activationType) const;
    void CheckUse(PowerUpType type, PowerUpActivationType activationType) const;
    void ConsumePowerUp(PowerUpType type);
    void PowerUpActivated(PowerUpType type);

    Gamelogic& m_gamelogic;
    SortedEnumDictionary<PowerUpType, const PowerUpConfig*> m_powerUpConfigs;
    SortedEnumDictionary<PowerUpType, std::unique_ptr<IPowerUp>> m_powerUps;
};

} // namespace Core::GameShared
