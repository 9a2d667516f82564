// Stands in for controls that are still being written, so that the engine can load and step a plain board. The linker
// names a duplicate as soon as the real one is there: delete its section here then, and this file with the last one.

#include "core/mechanics/consumer.h"
#include "core/mechanics/meta_collectible_control.h"
#include "core/mechanics/power_up_control.h"

namespace Core::GameShared {

ConsumerControl::ConsumerControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {}
void ConsumerControl::Dispose() {}
void ConsumerControl::OnEvent(const GameEventManager::Event&) {}
bool ConsumerControl::HasConsumer(TileType) const { return false; }

MetaCollectibleControl::MetaCollectibleControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic), m_random(0) {}
void MetaCollectibleControl::Dispose() {}
void MetaCollectibleControl::OnEvent(const GameEventManager::Event&) {}
void MetaCollectibleControl::LevelCompleted() {}

PowerUpControl::PowerUpControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {}
bool PowerUpControl::CanActivatePowerUp(PowerUpType, int32_t, int32_t) const { return false; }
bool PowerUpControl::CanActivatePowerUp(PowerUpType, int32_t, int32_t, int32_t, int32_t) const { return false; }
bool PowerUpControl::ActivatePowerUp(PowerUpType, int32_t, int32_t) { return false; }
bool PowerUpControl::ActivatePowerUp(PowerUpType, int32_t, int32_t, int32_t, int32_t) { return false; }

} // namespace Core::GameShared
