#pragma once

#include "client/common.h"
#include "client/level/game_state_manager.h"
#include "client/online/enter_level_response.h"
#include "client/services/analytics/analytics.h"
#include "engine/objects/event.h"

namespace Dunmere {

class ILevelFlow;

// All that is needed to start a level. A level flow or a developer tool fills it in.
struct LevelEntryData {
    Network::Data::EnterLevelResponse entryResponse;
    std::shared_ptr<ILevelFlow> levelFlow; // none when a developer starts a level
    Analytics::LevelEntryScreen entryScreen = Analytics::LevelEntryScreen::None;
    Analytics::LevelStartInfo levelStartInfo;
    std::shared_ptr<InputLog> inputLogToRun; // the level is played back instead
};

// Plays a level of the world map.
class LevelStateManager : public GameStateManager {
public:
    using Data = LevelEntryData;

    void Init() override;
    void OnDestroy() override;
    void LogLevelSummary() override;
    void OutOfMoves() override;
    void ExitLevel() override;
    void ReturnToMap(std::shared_ptr<WorldSceneData> data) override;

    void SetData(std::shared_ptr<Data> data) { m_data = std::move(data); }
    const std::shared_ptr<Data>& SessionData() const { return m_data; }
    const ::SessionConfiguration& SessionConfiguration() const { return m_data->entryResponse.sessionConfig; }
    int ProgressOnStart() const { return m_progressOnStart; } // the player's level number when the level began
    int ProgressIncrease() const;
    void StartLevel();

    Engine::Event<> OnRunInputsEnded; // a level that was played back is won

protected:
    void LevelCompleted() override;
    void LevelFailed() override;
    void LevelExited() override;

private:
    void GamelogicInitialized(Ref<GameStateManager>) { m_isEnding = false; }
    void LevelLoad();
    void LevelWillBeCompleted();
    void CheatLevelCompleted() { LevelCompleted(); }
    Task CoShowLevelEnd();
    void CheckScoreMismatch() const;
    void LevelFailedGiveUp(Dunmere::LevelEndReason reason); // offers to play it again
    void Leave(Dunmere::LevelEndReason reason);
    void TellLevelEnd(); // reports the win or loss to the meta game
    void BookWin();      // now, if the running turn comes to one
    void appPaused(bool isPaused) override {
        if (isPaused) BookWin();
    }
    void appQuits() override { BookWin(); }
    Task CoExitScene(std::shared_ptr<WorldSceneData> data);

    std::shared_ptr<Data> m_data;
    int m_progressOnStart = -1;
    bool m_isEoCLevel = false; // after the end of the content

    BOOST_DESCRIBE_CLASS(LevelStateManager, (GameStateManager), (), (), ())
};

} // namespace Dunmere
