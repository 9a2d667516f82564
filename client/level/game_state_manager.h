#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/framework/widgets/fps_counter.h"
#include "client/level/level_end_reason.h"
#include "client/services/analytics/analytics.h"
#include "core/board/config/luck_configuration.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "core/rules/bot/tessik.h"
#include "core/rules/gamelogic.h"
#include "core/rules/input_log.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Core::GameShared {
class IMetaGameInventory;
} // namespace Core::GameShared

namespace Dunmere {

class GameActionHandler;
class GameScene;
class OutOfMovesPopup;
class TutorialFinger;
struct WorldSceneData;

// Plays one level. It has the rules engine, turns what the player does into commands, and steps the engine in turn with
// the playback: the engine resolves one phase, the playback shows it and then asks for the next `Step`, until the
// engine rests. Then the turn ends: with the next move, a win or a loss.
//
// A command that comes while the playback is busy waits for a later step; no step takes two moves. The same log of
// commands gives the same play.
class GameStateManager : public Kesmar::Behaviour, public Core::GameShared::Tessik::IEventHandler {
public:
    using Command = std::shared_ptr<const CommandInput>;
    using IMetaGameInventory = Core::GameShared::IMetaGameInventory;
    using LevelConfig = std::shared_ptr<const ::LevelConfiguration>;
    using MasterConfig = std::shared_ptr<const MasterConfiguration>;
    using Suggestion = MoveSuggestionFinder::Suggestion;

    // Tags of input locks
    static constexpr const char* INPUT_LOCK_TAG = "GameStateManager_SetInputEnabled";
    static constexpr const char* FORCED_MOVE_INPUT_LOCK_TAG = "GameStateManager_ForcedMove";
    static constexpr const char* RUN_COMMAND_INPUT_LOCK = "GameStateManager_RunCommand";
    static constexpr const char* TESSIK_INPUT_LOCK = "Tessik";

    GameStateManager();
    ~GameStateManager() override;

    bool HasLevelEnded() const;
    bool HasLevelCompleted() const;
    void OnAwake() override;
    virtual void Init();
    void OnDestroy() override;

    // Builds a new engine; the rules and the inventory are those of the player if nothing else is given. False when the
    // rules refuse the level: then the player is told and leaves.
    bool InitGamelogic(LevelConfig levelConfig, const SessionConfiguration& sessionConfig,
                       const LuckConfiguration& luckConfig, MasterConfig masterConfigOverride = {},
                       std::shared_ptr<IMetaGameInventory> inventoryOverride = {});

    // What the player does
    void Move(Point from, Point to);
    void TriggerTile(Point point);
    void HardIAPPurchased(const std::string& id);
    void HardIAPPurchased(const std::string& id, const std::string& voucherId, bool isCheat); // acts only for a cheat
    void SetActivePowerUp(const PowerUpConfig* powerUp); // the one that touches now aim; null: normal input
    bool PowerUpTargeted(Point target);
    bool PowerUpTargeted(Point start, Point end);
    // Logs the command and hands it to the engine, which may also step if it rests. One that would meet
    // the end of the level is dropped.
    virtual void RunCommand(Command command, bool canStep);
    virtual void OnCommandRun() {}

    // What the playback and the scene tell
    void Step();
    void LevelLoaded();
    void TilesSwapped(int id1, int id2); // the engine has accepted a swap
    void GridChanging(int gridNumber, bool isPreview);
    void SetInputEnabled(bool enabled, const std::string& tag); // stays locked while a log or the bot plays
    Task CoTransitionOutGame();
    Task CoTransitionInGame();
    virtual void ObjectiveBannerHiding() {}

    // How things are
    const std::shared_ptr<::Gamelogic>& Gamelogic() const { return m_gamelogic; }
    const InputLog& Inputs() const { return m_inputLog; }
    const Analytics::ClientLevelInfo& ClientLevelInfo() const { return m_clientLevelInfo; }
    Dunmere::LevelEndReason LevelEndReason() const { return m_levelEndReason; }
    bool Initialized() const { return m_initialized; }
    bool IsLevelLoaded() const { return m_levelLoaded; }
    bool IsLevelStarted() const { return m_levelStarted; }
    bool IsTurnEnded() const { return m_turnEnded; }
    int TurnsPlayed() const { return m_turnsPlayed; }
    bool IsRunningInputs() const { return m_isRunningInputs; }
    virtual bool IsLevelEditor() const { return false; } // this is a test play of the editor
    const ::LevelConfiguration& LevelConfiguration() const;
    const ::StaticConfiguration& StaticConfiguration() const;
    int RandomSeed() const;
    bool IsMultiGrid() const;
    bool CanMakeMove() const { return true; } // always: the engine takes moves from its start
    bool CanMove(Point from, Point to) const;
    bool CanStartMove(int x, int y) const;
    bool IsValidMove(Point from, Point to) const;
    bool CanTriggerTile(Point point) const;
    bool HasMoves() const;
    void TryMakeMove(const std::function<void()>& onSuccess, const std::function<void()>& onFail) const;
    std::int64_t GetTurnsLeft() const;
    int GetTileId(Point point) const; // -1 for none
    BoosterType GetBoosterType(int id) const;
    GenericList<Point> GetBoosterAffectedCells(int id, int x, int y) const;
    std::optional<GenericList<GenericList<int>>> GetPotentialSwapMatches(Point source, Point target) const;
    int GetPotentialSwapRotatedBooster(Point source, Point target) const;
    std::int64_t GetConsumableAmount(const std::string& type) const;
    std::int64_t GetBoosterCoinsEndLevel() const;
    const SoftIAP* GetSoftIAP(const std::string& id) const;
    GenericList<ObjectiveStatus> GetObjectiveStatus() const;
    std::unique_ptr<Grid> GetGridCopy() const;
    bool IsPowerUpTutorialActive() const;

    // The end of a turn and of the level
    virtual void OutOfMoves();
    virtual void ExitLevel();
    virtual bool CanEndGame() const { return true; }
    virtual void ReturnToMap(std::shared_ptr<WorldSceneData>) {}
    virtual void LogLevelSummary() {}
    void Pause();
    void PurchaseMoveRefill(Ref<OutOfMovesPopup> popup); // more moves, if the player can pay
    void VideoRewardMoveRefill(Ref<OutOfMovesPopup>) {}
    void SuggestMove();
    void StopSuggest();
    std::optional<Suggestion> ForcedMove() const;
    bool HasForcedMoves();
    Task CoWaitFTUE(std::function<void()> callback); // until no tutorial runs

    // Plays a recorded level on the board. The player can do nothing meanwhile. False, with the reason in the log, when
    // it cannot be played; then nothing has changed.
    bool Run(const InputLog& inputLog);
    void StopRunningInputs();
    void PrintInputs(bool isError) const;
    // The log without its level and rules, small enough for the report of an error.
    std::string GetCompressedMinimalInputLogBase64() const;

    // The test bot plays on, until the level is over or it is switched off.
    bool IsTessikEnabled() const { return m_tessikEnabled; }
    void SetIsTessikEnabled(bool enabled);
    int TessikSeed() const { return m_tessikSeed; }
    void SetTessikSeed(int seed) { m_tessikSeed = seed; } // 0: a random one
    void OnBeforeTessikCommandRun(const Command& input) override;
    void OnTessikCommandRun(const Command& input, int spin, int move) override;

    // For developers. What would disturb a turn waits for its end.
    void CheatWin();
    void CheatLose();
    void CheatSetSeed(int seed);
    void CheatDamage(Point position);
    void EditorResetLevel(LevelConfig levelConfig, const SessionConfiguration& sessionConfig);
    void WaitForTurnEnd(std::function<void()> callback);

protected:
    void DestroyTutorialFinger();
    virtual void RunActionsStarted() {}
    virtual void OnRunActionsEnded();
    virtual Task CoTurnEnded();
    virtual Task CoTurnEndedEvents();
    virtual Task CoLevelCompletedEvents();
    virtual bool ShouldHandleTurnEnd() const;
    virtual void LevelCompleteStarted(int levelNumber);
    virtual void LevelCompleted();
    virtual void LevelFailed();
    virtual void LevelExited();
    virtual void OnCheated() { m_hasCheated = true; }
    virtual Task CoRunPlaybackCommand(Command command, int nextStepToWait);
    void FinishTurn(); // in the rules, at once. The board shows it afterwards, and takes no touches until then
    void PrepareLevelSummary();

    std::shared_ptr<::Gamelogic> m_gamelogic;
    LevelConfig m_currentLevelConfig;
    InputLog m_inputLog;
    Analytics::ClientLevelInfo m_clientLevelInfo;
    bool m_isRunningInputs = false;
    bool m_hasCheated = false;
    bool m_isEnding = false; // the level is won or left, and takes no more commands
    Dunmere::LevelEndReason m_levelEndReason = Dunmere::LevelEndReason::Exited;
    std::optional<MetaGameLevelManager::Results> m_levelResults;

private:
    // Names of the tasks that `ClearLevel` stops
    static constexpr const char* TurnEnd = "TurnEnd";
    static constexpr const char* RunInputs = "RunInputs";
    static constexpr const char* RunTessik = "RunTessik";

    // A command, and the tiles that it was given for.
    struct GivenCommand {
        Command command;
        std::vector<int> tiles; // as `TilesOf` gives them
    };

    void RunActionsEnded();
    void SceneStart() { m_isTransitioningToScene = false; }
    void SwapStart() { m_pauseSuggest = true; }
    void SwapCancel() { m_pauseSuggest = false; }
    std::vector<int> TilesOf(const CommandInput& command) const; // ids, in the cells of a swap or a tap
    bool CanRun(const CommandInput& command) const;              // without meeting the end of the level
    void RunOrKeep(Command command);
    void RunPendingCommands();
    bool StepGamelogic(); // true when it rests
    void TurnEnded();
    bool CanShowForcedMove() const;
    void HighlightForcedMove(const Suggestion& suggestion);
    void SetTutorialFingerVisible(bool visible);
    void HandleMoveRefill(Ref<OutOfMovesPopup> popup, const SoftIAP& product, Command command);
    Task CoSuggestMove();
    void UsePowerUp(Command command);
    void Fail(const std::exception& error);
    Task CoLeaveRefusedLevel();
    void ReturnRefusedSwaps();
    Task CoOpenLevel();
    void ClearLevel();
    Task CoRunInputs(GenericList<InputLog::Input> inputs);
    void RunPlaybackCommand(const Command& command, int nextStepToWait);
    void BuyPowerUp(PowerUpType type) const;
    Task CoRunTessik();
    Task CoWaitForTurnEnd(std::function<void()> callback);

    Ref<GameScene> m_scene; // that it belongs to
    Ref<GameActionHandler> m_actionHandler;
    Command m_lastInput;
    std::deque<GivenCommand> m_pendingCommands; // came while the playback was busy
    Command m_nextMove;                         // the engine has it and runs it in its next step
    std::vector<GivenCommand> m_newSwaps;       // shown before the engine has agreed
    const PowerUpConfig* m_activePowerUp = nullptr;
    LuckConfiguration m_currentLuckConfig;
    Ref<Kesmar::FPSCounter> m_fpsCounter;

    bool m_initialized = false;
    bool m_levelLoaded = false;
    bool m_levelStarted = false;
    bool m_isTransitioningToScene = true; // until the scene manager says that the scene has started
    bool m_isSteppingGamelogic = false;
    bool m_hasFailed = false;      // the engine threw: it takes no more steps
    int m_playbackWaitForStep = 0; // where a log that is played back gives its next command
    bool m_turnEnded = false;
    int m_turnsPlayed = 0;

    int m_previousGridNumber = 0;
    bool m_hasPlayedAllGrids = false; // a level of several boards began again with the first
    bool m_canTriggerPreGameBoosters = false;
    bool m_hadForcedMoves = false;
    std::optional<Suggestion> m_forcedMoveSuggestion;
    int m_gridIndexWhereTutorialShown = -1;
    int m_lastMovesWhereTutorialShown = -1;
    std::int64_t m_previousMovesLeft = -1;
    Ref<TutorialFinger> m_tutorialFinger;

    Running m_moveSuggestionCoroutine;
    bool m_pauseSuggest = false; // while the player drags

    bool m_tessikEnabled = false;
    bool m_tessikTurnEnded = false;
    int m_tessikSeed = 0;

    BOOST_DESCRIBE_CLASS(GameStateManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
