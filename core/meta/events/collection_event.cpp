/*
 * Connects a level session to the level's event manager, stores the event's configuration and
 * picks the level threshold that applies.
 */
#include "core/meta/events/collection_event.h"

#include "base/fields.h"
#include "core/meta/meta_game_exception.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

std::string CollectionEvent::Data::Serialize() const { return Base::toJson(*this); }

CollectionEvent::LevelPlaySession::LevelPlaySession(const Gamelogic& gamelogic)
    : m_subscription(gamelogic.EventManager().Subscribe(GameEventType::TileCollected, this)) {}

void CollectionEvent::SetConfig(std::shared_ptr<const Event> config) {
    // The cast gives null for an event of another type, so such a configuration replaces the old
    // one with none.
    m_data = std::dynamic_pointer_cast<const Data>(std::move(config));
}

int32_t CollectionEvent::LevelThreshold() const {
    // A forced threshold wins only when it is above zero; then the configuration is not looked at.
    return m_forcedLevelThreshold > 0 ? m_forcedLevelThreshold : Required(m_data, "event configuration").levelThreshold;
}

} // namespace Core::GameShared
