/*
 * Runs the rules engine for one level and keeps it in step with the board on screen. Moves, taps
 * and purchases become commands that run at once, or wait in m_pendingCommands while the action
 * handler is busy showing earlier results. Step feeds waiting commands to the engine and steps it;
 * when the engine rests and nothing is left to show, it reopens the input and tells the handler.
 * Input locks are tags held by the scene, so several reasons can close the input together.
 * InitGamelogic must succeed before commands or queries that read m_gamelogic are used, and an
 * exception from the engine stops all stepping.
 */
#include "client/level/game_state_manager.h"

#include "base/fields.h"
#include "client/board_view/grid_view.h"
#include "client/data/player.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level/grid_input.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/playback/game_action_handler.h"
#include "client/services/events/event_signals.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/board/config/booster_types.h"
#include "core/board/config/forced_move.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/board/model/grid.h"
#include "core/board/runtime/enum_text.h"
#include "core/rules/bot/level_analyzer_inventory.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/end_condition.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

GameStateManager::GameStateManager() = default;
GameStateManager::~GameStateManager() = default;

// Init and the input locks reach everything through m_scene, so this has to run before them.
void GameStateManager::OnAwake() { m_scene = get<GameScene>(); }

void GameStateManager::Init() {
    // Taken over once, so the scene must have its action handler by now; InitGamelogic later hands
    // this pointer to the engine.
    m_actionHandler = m_scene->GameActionHandler();
    SetInputEnabled(false, INPUT_LOCK_TAG);
    GameTimeManager::Reset();

    Signals::Register<Ingame::RunActionsStarted, &GameStateManager::RunActionsStarted>(this);
    Signals::Register<Ingame::RunActionsEnded, &GameStateManager::RunActionsEnded>(this);
    Signals::Register<Ingame::LevelCompleted, &GameStateManager::LevelCompleteStarted>(this);
    Signals::Register<GameEvents::SceneStarted, &GameStateManager::SceneStart>(this);
    Signals::Register<Ingame::SwapStarted, &GameStateManager::SwapStart>(this);
    Signals::Register<Ingame::SwapCanceled, &GameStateManager::SwapCancel>(this);

    const Ref<GameStateManager> self = this;
    Kesmar::Invoke(
        object(), [self] { self->SuggestMove(); }, 1, GameTimeManager::GameUIClock());
}

void GameStateManager::OnDestroy() {
    // Signals forget listeners that are gone.
    PrintInputs(false);
    // m_inputLog dies with this object, so the player gets a copy of its own. The player may
    // already be gone at this point, hence the test.
    if (Player::IsInstantiated()) Player::Instance()->LastLevelInputLog = std::make_shared<InputLog>(m_inputLog);
    GameTimeManager::Reset();
    FTUE::ResetHighlightSystem();
    Behaviour::OnDestroy();
}

// What a log needs to be played again with the same rules.
static std::shared_ptr<const MasterConfiguration> Trimmed(const MasterConfiguration& master) {
    auto trimmed = std::make_shared<MasterConfiguration>();
    trimmed->version = master.version;
    trimmed->timestamp = master.timestamp;
    trimmed->staticConfig = master.staticConfig;
    trimmed->economyConfig = master.economyConfig;
    // Only the core part of the client configuration is taken over; its other parts stay at their
    // defaults in the log.
    trimmed->clientConfig.core = master.clientConfig.core;
    return trimmed;
}

// Sets the level up and returns true, or returns false when the engine refuses the level by
// throwing. In that case m_gamelogic and m_initialized keep their former values,
// GamelogicInitialized is not fired, and a popup leads the player back to the map.
bool GameStateManager::InitGamelogic(LevelConfig levelConfig, const SessionConfiguration& sessionConfig,
                                     const LuckConfiguration& luckConfig, MasterConfig masterConfigOverride,
                                     std::shared_ptr<IMetaGameInventory> inventoryOverride) {
    const Ref<Player> player = Player::Instance();
    m_currentLevelConfig = levelConfig;
    m_currentLuckConfig = luckConfig;
    m_hasFailed = false;
    m_playbackWaitForStep = 0;
    SetActivePowerUp(nullptr);

    // The log is filled before the engine is created, because Fail writes it out if the creation
    // throws.
    m_inputLog.sessionConfig = sessionConfig;
    m_inputLog.levelConfig = levelConfig;
    m_inputLog.masterConfig = Trimmed(masterConfigOverride ? *masterConfigOverride : *player->MasterConfig());

    const int visibleHeight = levelConfig->visibleHeight;
    const bool isSliding = visibleHeight > 0;
    m_scene->PrepareBackground(isSliding);
    // A visibleHeight above 0 makes the level slide. A level 9 wide and 20 high with a
    // visibleHeight of 8 gets a view of 9 by 8; with a visibleHeight of 0 the view has all 20
    // rows.
    m_scene->GridView()->Resize(levelConfig->width, isSliding ? visibleHeight : levelConfig->height, isSliding);

    // The engine reads all of this for as long as it lives, and it may outlive this scene.
    struct Play {
        LevelConfig level;
        SessionConfiguration session;
        LuckConfiguration luck;
        MasterConfig master;
        MasterConfig playersMaster; // has the static configuration, also in a replay
        std::shared_ptr<IMetaGameInventory> inventory;
        // Stays the last member: members are destroyed in reverse order, so the engine goes first,
        // while the configurations and the inventory it reads still exist.
        std::unique_ptr<::Gamelogic> gamelogic;
    };
    const auto play = std::make_shared<Play>();
    play->level = levelConfig;
    play->session = sessionConfig;
    play->luck = m_currentLuckConfig;
    play->master = masterConfigOverride ? masterConfigOverride : player->MasterConfig();
    play->playersMaster = player->MasterConfig();
    // An inventory given by the caller wins. Without one, the level editor gets an analyzer
    // inventory built on this play's economy, which is why master is set first, and a normal game
    // uses the player's own.
    if (!inventoryOverride && IsLevelEditor()) {
        inventoryOverride =
            std::make_shared<Core::GameShared::LevelAnalyzerMetaGameInventory>(play->master->economyConfig);
    }
    play->inventory = inventoryOverride ? std::move(inventoryOverride) : player->GetMetaGame();
    try {
        play->gamelogic =
            ::Gamelogic::Create(play->playersMaster->staticConfig, play->master->economyConfig, play->luck,
                                &play->master->clientConfig.core, play->session, *play->level, m_actionHandler.get(),
                                m_actionHandler.get(), play->inventory.get(), &player->HardIAPFinder());
    } catch (const std::exception& error) {
        Fail(error);
        // The scene is told that it has loaded even though there is no engine for this level; the
        // coroutine then waits for the transition to end before it shows its popup.
        m_scene->SceneLoaded();
        RunGameUICoroutine(object(), CoLeaveRefusedLevel());
        return false;
    }
    // This pointer points to the engine but shares ownership of the whole Play, so whoever holds a
    // copy also keeps the configurations and the inventory alive.
    m_gamelogic = {play, play->gamelogic.get()};

    // Waiting commands carry tile ids of the engine they were given for, so none of them may reach
    // a new one.
    m_pendingCommands.clear();
    m_nextMove = nullptr;
    m_initialized = true;
    // Fired only after m_gamelogic is in place and the queue is empty, so that listeners can query
    // the engine at once.
    Signals::Fire<Ingame::GamelogicInitialized>(Ref<GameStateManager>(this));
    m_clientLevelInfo.levelStartTime = float(Engine::Time::now());
    return true;
}

Task GameStateManager::CoLeaveRefusedLevel() {
    while (m_isTransitioningToScene) co_yield nullptr;
    const auto popup = Kesmar::UI::PopupHost::Show<MessagePopup>("LEVEL/brokenTitle", "LEVEL/broken");
    // The popup can outlast this manager, so the callback checks its reference before it uses it.
    popup->onClose.push_back([self = Ref<GameStateManager>(this)] {
        if (self) self->ReturnToMap(nullptr);
    });
}

// Changes just the one tag: if RUN_COMMAND_INPUT_LOCK and FORCED_MOVE_INPUT_LOCK_TAG are both set,
// enabling the first still leaves the input locked. While m_isRunningInputs or m_tessikEnabled is
// set, a call to enable sets the tag instead of removing it.
void GameStateManager::SetInputEnabled(bool enabled, const std::string& tag) {
    if (enabled && !m_isRunningInputs && !m_tessikEnabled) {
        m_scene->RemoveInputLock(tag);
    } else {
        m_scene->SetInputLock(tag);
    }
}

void GameStateManager::Move(Point from, Point to) {
    const auto command = std::make_shared<Core::GameShared::MoveCommand>(from.x, from.y, to.x, to.y);
    // Noted before the command is run, because RunOrKeep can step the engine or refuse the command
    // before it returns, and ReturnRefusedSwaps has to find the swap in this list by then.
    m_newSwaps.push_back({command, TilesOf(*command)});
    RunOrKeep(command);
}

// Unlike Move, this adds nothing to m_newSwaps, so a refused tap has no tiles to put back.
void GameStateManager::TriggerTile(Point point) {
    RunOrKeep(std::make_shared<Core::GameShared::TriggerTileCommand>(point.x, point.y));
}

void GameStateManager::HardIAPPurchased(const std::string& id) {
    RunOrKeep(std::make_shared<Core::GameShared::HardIAPPurchasedCommand>(id));
}

// Gives the ids of the tiles that lie on the command's cells right now, in the order from, to.
// Asked again later, it may give other ids, and RunPendingCommands relies on that. Commands
// without cells give an empty list, which always equals itself, so they are never dropped for lost
// tiles.
std::vector<int> GameStateManager::TilesOf(const CommandInput& command) const {
    if (const auto* move = dynamic_cast<const Core::GameShared::MoveCommand*>(&command)) {
        return {GetTileId({move->fromX, move->fromY}), GetTileId({move->toX, move->toY})};
    }
    if (const auto* tap = dynamic_cast<const Core::GameShared::TriggerTileCommand*>(&command)) {
        return {GetTileId({tap->x, tap->y})};
    }
    return {};
}

// The engine throws at a command that comes after the level's end. A power-up that it has still to run may win it.
bool GameStateManager::CanRun(const CommandInput& command) const {
    // m_isEnding and a win refuse everything, even commands that may run after a failed level.
    if (m_isEnding || m_gamelogic->IsLevelCompleted()) return false;
    if (m_nextMove && m_nextMove->command == Core::GameShared::GameCommand::ActivatePowerUp) return false;
    return command.CanRunAfterLevelFailed() || !m_gamelogic->IsLevelFailed();
}

// Takes one of three ways: a busy handler means the command waits, a command that can run is run
// and stepped at once, and a refused one gives its swapped tiles back.
void GameStateManager::RunOrKeep(Command command) {
    if (command->IsGameplayMove()) {
        DestroyTutorialFinger();
        StopSuggest();
    }
    // Read before the command runs, since the run may put other tiles on these cells.
    const std::vector<int> tiles = TilesOf(*command);
    m_scene->GridView()->LockedTiles().insert(tiles.begin(), tiles.end());
    if (m_actionHandler->IsBusy()) {
        m_pendingCommands.push_back({std::move(command), tiles});
    } else if (CanRun(*command)) {
        RunCommand(std::move(command), true);
    } else {
        ReturnRefusedSwaps();
    }
}

// Logs the command and hands it to the engine. With canStep set and an idle engine it also steps;
// RunPendingCommands passes false because its caller, Step, does the stepping right afterwards.
void GameStateManager::RunCommand(Command command, bool canStep) {
    // Asked again here because a command may have waited in the queue while the level ended. One
    // dropped here has already left the queue, so the next ReturnRefusedSwaps puts its tiles back.
    if (!CanRun(*command)) return;
    m_levelStarted = true;
    FTUE::ResetHighlightSystem();
    if (command->IsGameplayMove()) {
        m_hadForcedMoves = m_hadForcedMoves || m_forcedMoveSuggestion;
        const auto& level = m_scene->SceneData().levelData;
        // Checked before the engine gets the command, so the count is still 0 when the first
        // gameplay move comes in.
        if (m_gamelogic->GamePlayMovesMade == 0 && level && level->levelFlow) {
            level->levelFlow->OnLevelStarted(*m_gamelogic);
        }
    }
    SetInputEnabled(false, RUN_COMMAND_INPUT_LOCK);
    m_turnEnded = false;
    const BuildInfo* build = BuildInfo::Get();
    if (build && build->cheats) Engine::Log::info("RunCommand: " + Base::toJson(command));
    // Stored with the step count from before the run, which tells at which point between the
    // engine's steps the command came.
    m_inputLog.inputs.Add({command, m_gamelogic->StepCount()});

    // The state is read before the command is handed over, as that may end the idleness. If the
    // engine is already at work, the command only joins in and a later step takes it up.
    const bool steps = canStep && m_gamelogic->State() == Core::GameShared::GamelogicState::Idle;
    m_gamelogic->RunCommand(command);
    // Marks a move that the engine has but has not stepped yet. RunPendingCommands holds back the
    // rest of the queue until StepGamelogic clears it.
    if (command->IsGameplayMove()) m_nextMove = command;
    if (steps) Step();

    const bool isTurnOver = steps && !m_actionHandler->IsBusy(); // the engine has refused the command
    // The lock for a forced move is set only when a playback can follow. After a refusal or a
    // failure there is none, and the lock would stay on.
    if (!m_hasFailed && !isTurnOver && m_gamelogic->GetForcedMove()) SetInputEnabled(false, FORCED_MOVE_INPUT_LOCK_TAG);
    m_lastInput = std::move(command);
    OnCommandRun();
}

// Steps the engine once, and again as long as it comes to rest with commands still waiting. If
// swaps A and B wait and the engine refuses A, the second round runs B; otherwise B would lie
// there with no playback to call for it.
void GameStateManager::Step() {
    do {
        if (m_hasFailed) return;
        // During a playback of inputs, 0 means no wait. With a value of 5, the method returns at
        // step count 5 before any waiting command or further step runs.
        if (m_playbackWaitForStep > 0 && m_playbackWaitForStep == m_gamelogic->StepCount()) return;
        RunPendingCommands();
        if (!StepGamelogic()) return;
    } while (!m_pendingCommands.empty()); // the engine has refused a move, and others wait
    // When StepGamelogic gives false, the method has left before this line, so the flag stays set
    // until a later step comes to rest.
    m_isSteppingGamelogic = false;
    if (m_actionHandler->IsBusy()) return; // it steps once more when it has shown everything
    // A command that the engine has refused reports nothing, so no playback follows that would unlock.
    SetInputEnabled(true, RUN_COMMAND_INPUT_LOCK);
    // Has to come last: it can lead back into Step, so the flag and the lock must be settled
    // before.
    m_actionHandler->SteppingEnded(); // the turn may end and the next step begin in there
}

// A move may win on the spot, so what came after it waits until the engine has run it.
void GameStateManager::RunPendingCommands() {
    while (!m_pendingCommands.empty() && !m_nextMove) {
        const GivenCommand next = m_pendingCommands.front();
        // Taken off the queue before it is judged, because ReturnRefusedSwaps spares swaps that
        // are still in the queue. A dropped swap must no longer be found there, or its tiles would
        // not go back.
        m_pendingCommands.pop_front();
        // A swap given for tiles 17 and 24 is dropped when its cells now hold 17 and 31, since the
        // player meant other tiles.
        const bool hasLostTiles = TilesOf(*next.command) != next.tiles; // others have come to their cells meanwhile
        if (!hasLostTiles) RunCommand(next.command, false);
    }
}

// Runs one step and returns whether the engine rests afterwards. If it throws, the result is true
// only for a level already won, so that Step carries on to SteppingEnded.
bool GameStateManager::StepGamelogic() {
    m_nextMove = nullptr; // it is run now
    m_isSteppingGamelogic = true;
    bool rests = false;
    try {
        rests = m_gamelogic->Step();
    } catch (const std::exception& error) {
        Fail(error);
        m_actionHandler->Abandon(); // it has heard only a part of the step
        // If the queue kept anything after a win, Step would start another round and leave at its
        // m_hasFailed test, before it reaches SteppingEnded.
        m_pendingCommands.clear();
        return HasLevelCompleted(); // then the win shows, without its finale
    }
    // Swaps the step has carried out should have left m_newSwaps through TilesSwapped by now; what
    // remains and does not wait in the queue counts as refused.
    ReturnRefusedSwaps();
    if (m_gamelogic->IsLevelCompleted() || m_gamelogic->IsLevelFailed()) {
        SetInputEnabled(false, INPUT_LOCK_TAG);
        m_scene->UnselectPowerUp(); // nothing is left to aim at
    }
    // Another step after the win fires this again, so listeners have to bear repeats.
    if (m_gamelogic->IsLevelCompleted()) Signals::Fire<Ingame::LevelWillBeCompleted>();
    return rests;
}

// Drives the engine to its end without waiting for the board to show each step. Does nothing
// without an engine, while inputs are being replayed, or before the first gameplay move.
void GameStateManager::FinishTurn() {
    if (!m_gamelogic || m_isRunningInputs || m_gamelogic->GamePlayMovesMade == 0) return;
    const auto isPlaying = [this] {
        return m_gamelogic->State() != Core::GameShared::GamelogicState::Idle || !m_pendingCommands.empty();
    };
    while (isPlaying() && !m_hasFailed) Step();
    // Steps are done but not yet shown, so the input stays closed while the handler works through
    // them.
    if (m_actionHandler->IsBusy()) SetInputEnabled(false, RUN_COMMAND_INPUT_LOCK);
}

// An engine that has thrown cannot be trusted any more: the board stays as it is, and the player can leave.
void GameStateManager::Fail(const std::exception& error) {
    // From here on Step returns at once, until InitGamelogic clears the flag for a new level.
    m_hasFailed = true;
    Engine::Log::error("The rules have failed: " + std::string(error.what()) +
                       "\nInput log: " + GetCompressedMinimalInputLogBase64());
    SetInputEnabled(false, INPUT_LOCK_TAG);
    // The lock above would also take away the buttons, so they are opened expressly for the player
    // to leave.
    m_scene->OpenButtons();
}

// Takes a swap that has happened off the list, so that ReturnRefusedSwaps leaves its tiles alone.
// The ids may come in either order: a swap noted as 17, 24 is also removed by 24, 17.
void GameStateManager::TilesSwapped(int id1, int id2) {
    std::erase_if(m_newSwaps, [=](const GivenCommand& swap) {
        return swap.tiles == std::vector{id1, id2} || swap.tiles == std::vector{id2, id1};
    });
}

// The tiles of a swap change places on the screen before the engine has its say. It refuses one that came too late.
void GameStateManager::ReturnRefusedSwaps() {
    const Ref<GridInput> input = m_scene->GridInput();
    std::erase_if(m_newSwaps, [&](const GivenCommand& swap) {
        // Compares the command pointers and not the cells, so two separate swaps of the same cells
        // are told apart.
        if (std::ranges::find(m_pendingCommands, swap.command, &GivenCommand::command) != m_pendingCommands.end()) {
            return false;
        }
        for (const int tile : swap.tiles) input->ReturnTile(tile);
        return true;
    });
}

// Called whenever a run of actions has been shown. Normally that ends the turn; during the scene
// transition it is the level's opening, which takes the longer way through CoOpenLevel.
void GameStateManager::RunActionsEnded() {
    if (!m_isTransitioningToScene) {
        OnRunActionsEnded();
        return;
    }
    // The opening: it rests before the scene has started.
    SetInputEnabled(false, INPUT_LOCK_TAG);
    RunGameUICoroutine(object(), CoOpenLevel(), TurnEnd);
}

Task GameStateManager::CoOpenLevel() {
    co_yield Co::Wait(3.f);
    m_levelStarted = true;
    Signals::Fire<Ingame::LevelStarted>();
    // The turn ends after both waits, 3.5 in all, or when the transition ends if that is later.
    // LevelStarted does not wait for the transition.
    co_yield Co::Wait(0.5f);
    while (m_isTransitioningToScene) co_yield nullptr;
    OnRunActionsEnded();
}

void GameStateManager::OnRunActionsEnded() { RunGameUICoroutine(object(), CoTurnEnded(), TurnEnd); }

void GameStateManager::LevelLoaded() {
    m_scene->GridView()->PreLoad();
    m_levelLoaded = true;
    // A level loaded again in the same scene replaces its counter, so there are never two on the
    // object.
    if (m_fpsCounter) Engine::destroy(m_fpsCounter);
    m_fpsCounter = object()->add<Kesmar::FPSCounter>();
    Signals::Fire<Ingame::LevelLoaded>();
    // Not the same event as Ingame::LevelStarted, which CoOpenLevel fires after its first wait.
    Signals::Fire<Highfold::Events::LevelStarted>();
}

void GameStateManager::GridChanging(int gridNumber, bool isPreview) {
    if (isPreview) return;
    // A number lower than the last one means the grids have started over: after 0, 1, 2 a change
    // to 0 sets the flag. It stays set, and each further change drops the forced move. Previews
    // return earlier so that they do not disturb the count.
    m_hasPlayedAllGrids = m_hasPlayedAllGrids || gridNumber < m_previousGridNumber;
    m_previousGridNumber = gridNumber;
    if (m_hasPlayedAllGrids) m_forcedMoveSuggestion.reset();
}

Task GameStateManager::CoTransitionOutGame() {
    const Ref<GridView> board = m_scene->GridView();
    co_yield Co::WaitOrContinue(Kesmar::RunCoroutine(board->object(), board->CoTransitionOut()));
    // Switched off only after the transition has been waited for, as the coroutine runs on this
    // very object.
    board->object()->setActive(false);
}

Task GameStateManager::CoTransitionInGame() {
    const Ref<GridView> board = m_scene->GridView();
    board->object()->setActive(true);
    co_yield Co::WaitOrContinue(Kesmar::RunCoroutine(board->object(), board->CoTransitionIn()));
}

// Selects a power-up, or none with null, and sets how the board reads touches. Activations other
// than tap and swipe leave the normal input. Only the pointer is kept, so the configuration must
// live as long as the selection.
void GameStateManager::SetActivePowerUp(const PowerUpConfig* powerUp) {
    using Core::GameShared::PowerUpActivationType;
    m_activePowerUp = powerUp;
    const auto activation = powerUp ? powerUp->activationType : PowerUpActivationType::None;
    m_scene->GridInput()->SetInputType(activation == PowerUpActivationType::Tap     ? GridInput::InputType::PowerUpTap
                                       : activation == PowerUpActivationType::Swipe ? GridInput::InputType::PowerUpSwap
                                                                                    : GridInput::InputType::Normal);
}

bool GameStateManager::PowerUpTargeted(Point target) {
    Core::GameShared::DebugUtil::AssertTrue(m_activePowerUp, "Active power-up is null when targeting");
    const auto type = m_activePowerUp->type;
    auto command = std::make_shared<Core::GameShared::ActivatePowerUpCommand>(type, target.x, target.y);
    // A refused target returns false and keeps the power-up selected, so the player can aim again.
    if (!CanRun(*command) || !m_gamelogic->CanActivatePowerUp(type, target.x, target.y)) return false;
    Engine::Log::info("Activating power-up " + Core::GameShared::EnumText(type) + " at " + target.ToString());
    // Goes straight to RunCommand and does not queue, even while the handler is busy.
    UsePowerUp(std::move(command));
    Signals::Fire<Ingame::PowerUpTapActivated>(type, target.x, target.y);
    // Cleared only now, because UsePowerUp still reads the price and type from m_activePowerUp.
    SetActivePowerUp(nullptr);
    return true;
}

// The same for power-ups that need two cells; the engine checks start and end together.
bool GameStateManager::PowerUpTargeted(Point start, Point end) {
    Core::GameShared::DebugUtil::AssertTrue(m_activePowerUp, "Active power-up is null when targeting");
    const auto type = m_activePowerUp->type;
    auto command = std::make_shared<Core::GameShared::ActivatePowerUpCommand>(type, start.x, start.y, end.x, end.y);
    if (!CanRun(*command) || !m_gamelogic->CanActivatePowerUp(type, start.x, start.y, end.x, end.y)) return false;
    Engine::Log::info("Activating power-up " + Core::GameShared::EnumText(type) + " from " + start.ToString() + " to " +
                      end.ToString());
    UsePowerUp(std::move(command));
    Signals::Fire<Ingame::PowerUpSwapActivated>(type, start.x, start.y, end.x, end.y);
    SetActivePowerUp(nullptr);
    return true;
}

void GameStateManager::UsePowerUp(Command command) {
    DestroyTutorialFinger();
    StopSuggest();
    const auto price = m_activePowerUp->price;
    // Whether it is free, and the consumption summary, are read before the command runs, since the
    // run charges the price and may change both. A free use has no summary and is not logged.
    const bool isFree = m_gamelogic->FreePowerUps().contains(m_activePowerUp->type);
    const auto summary = isFree ? std::nullopt : Player::Instance()->GetConsumptionSummary(price.type, price.amount);
    RunCommand(std::move(command), true); // the engine charges the price
    if (summary) {
        InventorySystem::Instance()->LogItemUse(price, *summary, Analytics::CurrencyUseTarget::Activation);
    }
}

// Queries

const LevelConfiguration& GameStateManager::LevelConfiguration() const { return m_gamelogic->LevelConfiguration(); }
// Queries that read m_gamelogic directly, like this one, do not test it, so they need an
// InitGamelogic that has succeeded.
const StaticConfiguration& GameStateManager::StaticConfiguration() const { return m_gamelogic->StaticConfiguration(); }
// Goes by the recorded end reason and not by the engine, so it can still be false when
// HasLevelCompleted is already true.
bool GameStateManager::HasLevelEnded() const {
    return m_levelEndReason == Dunmere::LevelEndReason::Completed ||
           m_levelEndReason == Dunmere::LevelEndReason::Failed;
}
bool GameStateManager::HasLevelCompleted() const { return m_gamelogic && m_gamelogic->IsLevelCompleted(); }
int GameStateManager::RandomSeed() const { return m_gamelogic->SessionConfiguration().randomSeed; }
bool GameStateManager::IsMultiGrid() const { return m_gamelogic->IsMultiGrid(); }
// The engine is also told whether a forced move is being suggested. IsValidMove asks neither this
// nor CanMakeMove, so it cannot stand in for this check.
bool GameStateManager::CanMove(Point from, Point to) const {
    return CanMakeMove() && m_gamelogic->CanSwap(from.x, from.y, to.x, to.y, m_forcedMoveSuggestion.has_value());
}
bool GameStateManager::CanStartMove(int x, int y) const { return CanMakeMove() && m_gamelogic->CanStartMove(x, y); }
bool GameStateManager::IsValidMove(Point from, Point to) const {
    return m_gamelogic->IsValidMove(from.x, from.y, to.x, to.y);
}
bool GameStateManager::CanTriggerTile(Point point) const {
    return m_gamelogic->CanTriggerObject(point.x, point.y, m_forcedMoveSuggestion.has_value());
}
bool GameStateManager::HasMoves() const { return m_gamelogic->Economy().CanConsume(Core::GameShared::PriceType::Move); }
// Calls exactly one of the two before it returns. It only asks whether a move can be paid for and
// consumes none.
void GameStateManager::TryMakeMove(const std::function<void()>& onSuccess, const std::function<void()>& onFail) const {
    HasMoves() ? onSuccess() : onFail();
}
std::int64_t GameStateManager::GetTurnsLeft() const { return m_gamelogic->MovesLeft(); }
int GameStateManager::GetTileId(Point point) const { return m_gamelogic->GetTileId(point.x, point.y); }
BoosterType GameStateManager::GetBoosterType(int id) const { return m_gamelogic->GetBoosterType(id); }
GenericList<Point> GameStateManager::GetBoosterAffectedCells(int id, int x, int y) const {
    return m_gamelogic->GetBoosterAffectedCells(id, x, y);
}
std::optional<GenericList<GenericList<int>>> GameStateManager::GetPotentialSwapMatches(Point source,
                                                                                       Point target) const {
    return m_gamelogic->GetPotentialSwapMatches(source, target);
}
int GameStateManager::GetPotentialSwapRotatedBooster(Point source, Point target) const {
    return m_gamelogic->GetPotentialSwapRotatedBooster(source, target);
}
std::int64_t GameStateManager::GetConsumableAmount(const std::string& type) const {
    return m_gamelogic->Economy().GetConsumableAmount(type);
}
std::int64_t GameStateManager::GetBoosterCoinsEndLevel() const { return m_gamelogic->Economy().BoosterAmount(); }
const SoftIAP* GameStateManager::GetSoftIAP(const std::string& id) const {
    return m_gamelogic->Economy().GetSoftIAP(id);
}
GenericList<ObjectiveStatus> GameStateManager::GetObjectiveStatus() const { return m_gamelogic->GetObjectiveStatus(); }
// The caller owns the returned grid.
std::unique_ptr<Grid> GameStateManager::GetGridCopy() const { return m_gamelogic->GetGridCopy(); }
// True only while the selected power-up is the one that the forced move asks for; another
// selection or no forced move gives false.
bool GameStateManager::IsPowerUpTutorialActive() const {
    return m_activePowerUp && m_forcedMoveSuggestion && m_forcedMoveSuggestion->powerUp == m_activePowerUp->type;
}

} // namespace Dunmere
