/*
 * Guards and runs the use of power-ups. CanActivatePowerUp only answers, from the scripted move,
 * the configured gesture, the price and the power-up's own check. ActivatePowerUp goes through
 * CheckUse, the power-up's CanActivate, ConsumePowerUp, Activate and PowerUpActivated in that
 * order, so nothing is paid for a use that the board refuses. Configs and power-ups are kept in
 * separate tables by type, and a type needs an entry in both to be usable.
 */
#include "core/mechanics/power_ups/power_up_control.h"

#include "core/board/config/forced_move.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/enum_text.h"
#include "core/mechanics/power_ups/power_ups.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"

namespace Core::GameShared {

namespace {

bool IsSet(const std::optional<ForcedMove>& move) { return move && move->HasPlace(); }

bool IsValidForcedMoveSwap(const ForcedMove& move, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    const Point from(fromX, fromY);
    const Point to(toX, toY);
    const Point moveFrom(move.fromX, move.fromY);
    const Point moveTo(move.toX, move.toY);
    // The direction of the swap does not matter: a scripted (2,3) to (3,3) is also met by (3,3) to
    // (2,3).
    return (from == moveFrom && to == moveTo) || (from == moveTo && to == moveFrom);
}

} // namespace

PowerUpControl::PowerUpControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {
    for (const PowerUpConfig& config : gamelogic.StaticConfiguration().powerUps) {
        if (config.type == PowerUpType::None) continue;
        // Keeps a pointer into the static configuration, whose list must therefore stay in place
        // as long as this object is used.
        if (!m_powerUpConfigs.emplace(config.type, &config).second) {
            throw Exception("Two power-up configs of type: " + EnumText(config.type));
        }
    }
    AddPowerUp(std::make_unique<HammerPowerUp>());
    AddPowerUp(std::make_unique<SledgehammerPowerUp>());
    AddPowerUp(std::make_unique<GlovePowerUp>());
}

void PowerUpControl::AddPowerUp(std::unique_ptr<IPowerUp> powerUp) {
    // The type has to be read before the move, which leaves powerUp null. A later power-up of the
    // same type replaces the earlier one.
    const PowerUpType type = powerUp->Type();
    m_powerUps[type] = std::move(powerUp);
}

const PowerUpConfig* PowerUpControl::GetPowerUpConfig(PowerUpType type) const {
    const auto config = m_powerUpConfigs.find(type);
    return config == m_powerUpConfigs.end() ? nullptr : config->second;
}

IPowerUp* PowerUpControl::GetPowerUp(PowerUpType type) const {
    const auto powerUp = m_powerUps.find(type);
    return powerUp == m_powerUps.end() ? nullptr : powerUp->second.get();
}

bool PowerUpControl::CanActivatePowerUp(PowerUpType type, int32_t x, int32_t y) const {
    const std::optional<ForcedMove> move = m_gamelogic.GridControl().GetForcedMove();
    // A scripted tap names its cell in toX and toY.
    if (IsSet(move) && (move->powerUp != type || move->toX != x || move->toY != y)) return false;
    return IsAvailable(type, PowerUpActivationType::Tap) && GetPowerUp(type) &&
           GetPowerUp(type)->CanActivate(m_gamelogic, x, y);
}

bool PowerUpControl::CanActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX,
                                        int32_t toY) const {
    const std::optional<ForcedMove> move = m_gamelogic.GridControl().GetForcedMove();
    if (IsSet(move) && (move->powerUp != type || !IsValidForcedMoveSwap(*move, fromX, fromY, toX, toY))) return false;
    return IsAvailable(type, PowerUpActivationType::Swipe) && GetPowerUp(type) &&
           GetPowerUp(type)->CanActivate(m_gamelogic, fromX, fromY, toX, toY);
}

bool PowerUpControl::IsFree(PowerUpType type) const {
    // A scripted move makes any type free here, so the callers rule out the wrong type before they
    // ask.
    return IsSet(m_gamelogic.GridControl().GetForcedMove()) || m_gamelogic.FreePowerUps().contains(type);
}

bool PowerUpControl::IsAvailable(PowerUpType type, PowerUpActivationType activationType) const {
    const PowerUpConfig* config = GetPowerUpConfig(type);
    return config && config->activationType == activationType &&
           (IsFree(type) || m_gamelogic.Economy().GetConsumableAmount(config->price.type) >= config->price.amount);
}

bool PowerUpControl::ActivatePowerUp(PowerUpType type, int32_t x, int32_t y) {
    CheckUse(type, PowerUpActivationType::Tap);
    IPowerUp* powerUp = GetPowerUp(type);
    // Has to come before ConsumePowerUp: a false here leaves both the balance and the scripted
    // move untouched.
    if (!powerUp || !powerUp->CanActivate(m_gamelogic, x, y)) return false;
    ConsumePowerUp(type);
    powerUp->Activate(m_gamelogic, x, y);
    PowerUpActivated(type);
    return true;
}

bool PowerUpControl::ActivatePowerUp(PowerUpType type, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    CheckUse(type, PowerUpActivationType::Swipe);
    IPowerUp* powerUp = GetPowerUp(type);
    if (!powerUp || !powerUp->CanActivate(m_gamelogic, fromX, fromY, toX, toY)) return false;
    // Payment can throw, so it comes before the board is changed.
    ConsumePowerUp(type);
    powerUp->Activate(m_gamelogic, fromX, fromY, toX, toY);
    PowerUpActivated(type);
    return true;
}

void PowerUpControl::CheckUse(PowerUpType type, PowerUpActivationType activationType) const {
    const std::optional<ForcedMove> move = m_gamelogic.GridControl().GetForcedMove();
    if (IsSet(move) && move->powerUp != type) {
        throw Exception("Activating power-up during forced move: " + EnumText(type));
    }
    if (!GetPowerUpConfig(type)) throw Exception("Missing power-up config: " + EnumText(type));
    // What a power-up can do is its own nature; the configuration only says how the player is offered it.
    const bool isTap = activationType == PowerUpActivationType::Tap;
    // Tapping is for every type but the glove, swiping for the glove alone. A tapped hammer gives
    // true != false and passes, a tapped glove gives true != true and goes on to the throw.
    if (isTap != (type == PowerUpType::Glove)) return;
    throw Exception((isTap ? "Cannot activate by tapping: " : "Cannot activate by swiping: ") + EnumText(type));
}

// Takes the price and the scripted move that asked for this use.
void PowerUpControl::ConsumePowerUp(PowerUpType type) {
    // IsFree looks at the scripted move, so it must be asked before PopForcedMove; the other way
    // round a scripted use could be charged for. CheckUse has already made sure that the config
    // exists.
    if (!IsFree(type) && !m_gamelogic.Economy().TryConsume(GetPowerUpConfig(type)->price)) {
        throw Exception("Cannot pay to activate power-up");
    }
    m_gamelogic.GridControl().PopForcedMove();
}

void PowerUpControl::PowerUpActivated(PowerUpType type) {
    // Comes after Activate, so this protection is not lifted here while the power-up is still
    // acting, and before the event, so listeners find it already cleared.
    m_gamelogic.GridControl().ClearTemporarilyIndestructible();
    m_gamelogic.EventManager().FireWithParameter(GameEventType::PowerUpActivated, type);
}

} // namespace Core::GameShared
