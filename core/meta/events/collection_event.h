/*
 * Keeps a listener for collected tiles while a level is being played. OnLevelStarted creates the
 * session, whose constructor subscribes it, and completing or failing the level destroys it
 * together with its subscription. The configuration is kept apart from the session, and its level
 * threshold applies unless a positive one is forced.
 */
#pragma once

#include "base/describe.h"
#include "core/meta/events/scheduled_event.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Core::GameShared {

class GameStats;
class Gamelogic;

// Watches what a level collects. Nothing uses it yet, and no delivery has such events.
class CollectionEvent : public ScheduledEvent {
public:
    struct Data : Schedule {
        int32_t levelThreshold = 0;

        std::string Serialize() const override;
    };

    class LevelPlaySession : public GameEventManager::IEventListener {
    public:
        explicit LevelPlaySession(const Gamelogic& gamelogic);
        void OnEvent(const GameEventManager::Event&) override {}

    private:
        // Belongs to the session because the session is the registered listener, and the two have
        // to end together.
        GameEventManager::Subscription m_subscription;
    };

    explicit CollectionEvent(MetaGame& metaGame) : ScheduledEvent(metaGame) {}

    const Data* Config() const override { return m_data.get(); }
    void SetConfig(std::shared_ptr<const Event> config) override;

    int32_t LevelThreshold() const;
    void SetLevelThreshold(int32_t levelNumber) { m_forcedLevelThreshold = levelNumber; } // 0: the delivered one

    void OnLevelStarted(const Gamelogic& gamelogic) {
        // A second start without an end replaces the session. The new one subscribes before the
        // old one is destroyed.
        m_levelPlaySession = std::make_unique<LevelPlaySession>(gamelogic);
    }
    void OnLevelCompleted(const GameStats*) { m_levelPlaySession.reset(); }
    void OnLevelFailed(const GameStats*) { m_levelPlaySession.reset(); }

private:
    // Null until SetConfig receives a Data.
    std::shared_ptr<const Data> m_data;
    std::unique_ptr<LevelPlaySession> m_levelPlaySession;
    int32_t m_forcedLevelThreshold = 0;
};
BOOST_DESCRIBE_STRUCT(CollectionEvent::Data, (ScheduledEvent::Schedule), (levelThreshold))

} // namespace Core::GameShared
