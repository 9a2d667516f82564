#pragma once

#include "client/level/game_state_manager.h"

namespace Dunmere {

class ILevelFlow;

// With what a level is entered.
struct LevelEntryData {
    int levelNumber = 0; // in the saga
    GameStateManager::LevelConfig levelConfig;
    Core::GameShared::SessionConfiguration sessionConfig;
    std::shared_ptr<ILevelFlow> levelFlow;                     // none when a developer starts a level
    std::shared_ptr<Core::GameShared::InputLog> inputLogToRun; // the level is played back instead
};

// Plays a level of the world map. For now its end is plain: after a moment the next level follows, or the same again.
class LevelStateManager : public GameStateManager {
public:
    using Data = LevelEntryData;

    void Init() override;

    void SetData(std::shared_ptr<Data> data) { m_data = std::move(data); }
    const std::shared_ptr<Data>& SessionData() const { return m_data; }
    void StartLevel();

    void OutOfMoves() override;

protected:
    void LevelCompleted() override;

private:
    void ReturnToWorld(int nextLevel);

    std::shared_ptr<Data> m_data;
    bool m_isEnding = false;

    BOOST_DESCRIBE_CLASS(LevelStateManager, (GameStateManager), (), (), ())
};

} // namespace Dunmere
