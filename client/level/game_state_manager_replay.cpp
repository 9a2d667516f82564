/*
 * Plays a level without the player's touches: from a recorded log, by the test bot, or by cheats
 * that change the running engine. A replay and an editor reset tear the old engine down with
 * `ClearLevel` before `InitGamelogic` builds the next; the replay then feeds its commands in by
 * step count or by the end of a turn. The bot works on the engine in place and reports back
 * through two callbacks. These coroutines share `m_turnEnded` and `m_tessikTurnEnded` with
 * `TurnEnded`, which sets them once the board rests.
 */
#include "base/fields.h"
#include "base/pack/crypto.h"
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/devtools/automation/tessik_automation_hud.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/support/gzip_stream_util.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/playback/game_action_handler.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/rules/bot/level_analyzer_inventory.h"
#include "core/rules/goals/end_condition.h"
#include "engine/math/random.h"

#include <algorithm>
#include <limits>

// Recorded levels, the test bot and cheats.

namespace Dunmere {

using Core::GameShared::GameCommand;
using Core::GameShared::LevelAnalyzerMetaGameInventory;
namespace Ingame = GameEvents::Ingame;

static constexpr float PauseBetweenCommands = 0.5f;

void GameStateManager::PrintInputs(bool isError) const {
    const BuildInfo* build = BuildInfo::Get();
    if (!build || !build->cheats) return;
    const std::string text = m_inputLog.ToJson();
    Analytics::LogLevelInputs(text);
    if (isError) Engine::Log::warning("INPUT LOG:\n" + text);
}

std::string GameStateManager::GetCompressedMinimalInputLogBase64() const {
    // The configurations of level and rules stay empty here. `Run` then falls back on the level
    // that is loaded now, so such a log has to be played on the level of its name.
    const InputLog log{
        .levelName = m_inputLog.levelName, .sessionConfig = m_inputLog.sessionConfig, .inputs = m_inputLog.inputs};
    return Base::Pack::base64(GZipStreamUtil::Compress(log.ToJson()));
}

// Makes room for another engine. It counts its ids from 1 again, so nothing that belongs to the old one may stay.
void GameStateManager::ClearLevel() {
    StopSuggest();
    DestroyTutorialFinger();
    // These coroutines read `m_gamelogic` after their waits, so they must be stopped before it is
    // reset.
    Kesmar::StopAllCoroutines(object(), TurnEnd);
    Kesmar::StopAllCoroutines(object(), RunInputs);
    Kesmar::StopAllCoroutines(object(), RunTessik);
    m_tessikEnabled = false;
    m_actionHandler->Abandon();
    m_actionHandler->SetBlockActions(false);
    m_scene->GridView()->Clear();
    FTUE::Clear();
    m_gamelogic.reset();
    // A recorded command between turns waits for this flag. Left true, it would let the first one
    // out before the new board has come to rest.
    m_turnEnded = false;
    m_isSteppingGamelogic = false;
    m_newSwaps.clear();
    m_forcedMoveSuggestion.reset();
    m_previousGridNumber = 0;
    m_hasPlayedAllGrids = false;
    // No turn has these numbers, so the first turn of the next engine gets its tutorial even if
    // the old one stopped at the same grid and move.
    m_gridIndexWhereTutorialShown = m_lastMovesWhereTutorialShown = -1;
    m_previousMovesLeft = -1;
}

// Replay

bool GameStateManager::Run(const InputLog& inputLog) {
    if (!BuildInfo::HasCheats("Run")) return false;
    const auto gameData = Data::GameData::Get();
    const Ref<Player> player = Player::Instance();
    const MasterConfig& master = inputLog.masterConfig;
    const LevelConfig level = inputLog.levelConfig ? inputLog.levelConfig : m_currentLevelConfig;
    const auto* luck = master ? master->GetLuckConfiguration(MasterConfiguration::LevelType::Tournament, "")
                              : gameData->GetTournamentLuckConfiguration("", false);
    if (!level || !luck) {
        Engine::Log::error(level ? "The input log has no luck configuration" : "The input log has no level");
        return false;
    }

    const InputLog log = inputLog; // it may be the one that is written here
    ClearLevel();
    // `CoRunInputs` does not take this back when the log is through: the board goes on refusing
    // hints and touches until `StopRunningInputs`.
    m_isRunningInputs = true;
    Engine::Log::info("Running inputs:\n" + log.ToJson());
    Engine::destroy(Kesmar::SceneObjectPool::Instance()->object());
    const auto& economy = master ? master->economyConfig : player->MasterConfig()->economyConfig;
    const auto inventory = std::make_shared<LevelAnalyzerMetaGameInventory>(economy);
    // Still true: the old board is gone by now, and false would promise that nothing has changed.
    if (!InitGamelogic(level, log.sessionConfig, *luck, master, inventory)) return true;
    // These coins go to the player's own meta game, not to the inventory of the replay;
    // `BuyPowerUp` buys its packages there.
    player->GetMetaGame()->Cheats().SetConsumables(ConsumableType::Coins, 1000);
    for (const PowerUpConfig& powerUp : StaticConfiguration().powerUps) m_gamelogic->AddFreePowerUp(powerUp.type);
    RunGameCoroutine(object(), CoRunInputs(log.inputs), RunInputs);
    return true;
}

void GameStateManager::StopRunningInputs() {
    if (!m_isRunningInputs) return;
    Kesmar::StopAllCoroutines(object(), RunInputs);
    m_isRunningInputs = false;
    m_playbackWaitForStep = 0;
}

// Gives each command when the board has come to where it was given.
Task GameStateManager::CoRunInputs(GenericList<InputLog::Input> inputs) {
    // Such commands are tied to no step: they wait for the end of the turn, the others for the
    // step count of their recording.
    const auto isBetweenTurns = [](const InputLog::Input& input) {
        return input.step <= 0 || input.command->command == GameCommand::MovesPurchased;
    };
    for (int i = 0; i < inputs.Count(); ++i) {
        const InputLog::Input& input = inputs[i];
        const bool isInTurn = !isBetweenTurns(input);
        // A command recorded at step 7 goes out once the engine has made 7 steps and the playback
        // is idle. If the turn ends at step 6, no seventh step will come by itself, so the replay
        // gives up instead of waiting for ever.
        while (m_actionHandler->IsBusy() || (isInTurn ? m_gamelogic->StepCount() < input.step : !m_turnEnded)) {
            if (isInTurn && m_turnEnded) {
                Engine::Log::error("The board rests before step " + std::to_string(input.step) + " of the input log");
                m_scene->OpenButtons();
                co_return;
            }
            co_yield nullptr;
        }
        co_yield Co::Wait(PauseBetweenCommands);
        DestroyTutorialFinger();
        const bool isLast = i + 1 == inputs.Count();
        // The stop for the next command: with a next step of 9, the board halts there for it. 0
        // means no stop, for the last command and for one that waits for the end of the turn.
        const int nextStep = isLast || isBetweenTurns(inputs[i + 1]) ? 0 : inputs[i + 1].step;
        const auto running = RunGameCoroutine(object(), CoRunPlaybackCommand(input.command, nextStep), RunInputs);
        co_yield Co::WaitOrContinue(running);
    }
    while (!m_turnEnded) co_yield nullptr;
    m_scene->OpenButtons(); // the board stays locked, but one can leave
}

Task GameStateManager::CoRunPlaybackCommand(Command command, int nextStepToWait) {
    const Kesmar::Awaited<> isMade;
    m_scene->GridView()->ShowPlaybackFinger(*command, isMade);
    while (!isMade) co_yield nullptr;
    RunPlaybackCommand(command, nextStepToWait);
}

void GameStateManager::RunPlaybackCommand(const Command& command, int nextStepToWait) {
    if (command->command == GameCommand::ActivatePowerUp) {
        BuyPowerUp(static_cast<const Core::GameShared::ActivatePowerUpCommand&>(*command).powerUp);
    }
    // The tiles are read before `RunCommand`, which may move them; `m_newSwaps` lists the swap as
    // one that the board has already shown.
    if (command->command == GameCommand::Move) m_newSwaps.push_back({command, TilesOf(*command)});
    // Must be read before `RunCommand`, which may step the engine, and before the stop is
    // overwritten. With the stop and the step count both at 7, the board was held for this
    // command, so `Step` has to set it going again; a stop of 0 is never a hold.
    const bool wasPaused = m_playbackWaitForStep > 0 && m_playbackWaitForStep == m_gamelogic->StepCount();
    RunCommand(command, true);
    m_playbackWaitForStep = nextStepToWait;
    if (wasPaused) Step();
}

// The buttons of the power-ups show what the player has.
void GameStateManager::BuyPowerUp(PowerUpType type) const {
    const auto& powerUps = StaticConfiguration().powerUps;
    const auto powerUp =
        std::find_if(powerUps.begin(), powerUps.end(), [type](const PowerUpConfig& each) { return each.type == type; });
    MetaGame& metaGame = *Player::Instance()->GetMetaGame();
    if (powerUp == powerUps.end() || metaGame.CanPay(powerUp->price)) return;
    for (const auto& package : Player::Instance()->MasterConfig()->economyConfig.iapItemConfig.inventoryPackages) {
        const auto holdsIt = [&](const auto& item) { return item.type == powerUp->price.type; };
        if (std::none_of(package.items.begin(), package.items.end(), holdsIt)) continue;
        if (metaGame.Inventory().CanPurchaseSoftIAP(package.id)) metaGame.PurchaseSoftIAP(package.id);
        return;
    }
}

void GameStateManager::EditorResetLevel(LevelConfig levelConfig, const SessionConfiguration& sessionConfig) {
    if (!BuildInfo::HasCheats("EditorResetLevel")) return;
    const MasterConfig master = Player::Instance()->MasterConfig();
    ClearLevel();
    const auto inventory = std::make_shared<LevelAnalyzerMetaGameInventory>(master->economyConfig);
    const auto* luck = Data::GameData::Get()->GetTournamentLuckConfiguration("", false);
    if (!InitGamelogic(std::move(levelConfig), sessionConfig, *luck, master, inventory)) return;
    if (const auto list = HudObjectiveList::Instance()) list->SetObjectives(GetObjectiveStatus(), true);
    const auto& level = m_scene->SceneData().levelData;
    if (level && level->levelFlow)
        level->levelFlow->InitIngameLevelNumberBadge(m_scene->UIManager()->LevelNumberBadge());
}

// The test bot

void GameStateManager::SetIsTessikEnabled(bool enabled) {
    // Switching off only lowers the flag. The coroutine sees it before its next command, so a turn
    // under way is played to its end, and gives the input locks back itself.
    if (enabled == m_tessikEnabled || !BuildInfo::HasCheats("IsTessikEnabled")) return;
    m_tessikEnabled = enabled;
    if (enabled) RunGameCoroutine(object(), CoRunTessik(), RunTessik);
}

Task GameStateManager::CoRunTessik() {
    using Hud = TessikAutomationHUD;
    const Ref<Player> player = Player::Instance();
    if (player->TessikConfigurations().empty()) {
        Engine::Log::error("Missing Tessik configurations");
        co_return;
    }
    // A stored index beyond the list falls on its nearest end: with 3 configurations, 5 becomes 2
    // and -1 becomes 0. The list must not be empty here, or the upper bound would lie below the
    // lower one.
    const int index = std::clamp(player->LocalData().tessikIndex, 0, int(player->TessikConfigurations().size()) - 1);
    const auto& behaviour = Data::GameData::Get()->GetTessikConfiguration(index);
    const int seed = m_tessikSeed != 0 ? m_tessikSeed : Engine::Random::range(1, std::numeric_limits<int>::max());
    Core::GameShared::Tessik bot(behaviour.configuration, behaviour, seed);
    bot.Init(m_gamelogic.get());
    bot.eventHandler = this;

    SetInputEnabled(false, TESSIK_INPUT_LOCK);
    StopSuggest();
    // Switched on at rest, the bot would wait in vain for a turn to end, so an idle playback
    // counts as an ended turn.
    m_tessikTurnEnded = !m_actionHandler->IsBusy();
    for (int steps = 0; !bot.IsDone();) {
        while (m_actionHandler->IsBusy() || !m_tessikTurnEnded) co_yield nullptr;
        co_yield Co::Wait(PauseBetweenCommands);
        while (Hud::IsInstantiated() && Hud::Instance()->IsPaused()) co_yield nullptr;
        if (!m_tessikEnabled) {
            SetInputEnabled(true, TESSIK_INPUT_LOCK);
            SetInputEnabled(true, INPUT_LOCK_TAG);
            co_return;
        }
        DestroyTutorialFinger();
        StopSuggest();
        if (!bot.IsDone()) {
            while (m_actionHandler->IsBusy()) co_yield nullptr;
            bot.SetFollowForcedMoves(CanShowForcedMove());
            // Cleared before the command, not after it: `TurnEnded` sets the flag, and a late
            // clearing could wipe out the end that the loop waits for.
            m_tessikTurnEnded = false;
            bot.Step();
            // The bot hands its command to the engine past `RunCommand`, so the manager has to
            // start the playback itself.
            Step();
            ++steps;
        }
        if (!Hud::IsInstantiated()) continue;
        if (steps >= Hud::IMPOSSIBLE_LEVEL_MOVE_COUNT && !bot.IsDone()) {
            Engine::Log::error("Maximum move count reached, " + LevelConfiguration().name +
                               " may be impossible to complete");
        }
        if (m_gamelogic->IsLevelFailed()) {
            while (m_gamelogic->IsLevelFailed()) co_yield nullptr; // the HUD buys moves
            m_tessikTurnEnded = m_turnEnded;                       // and the purchase is a turn of its own
        }
    }
}

// Does the logging that `RunCommand` does for the player. The step count is taken before the
// command runs, as `CoRunInputs` compares against it.
void GameStateManager::OnBeforeTessikCommandRun(const Command& input) {
    m_inputLog.inputs.Add({input, m_gamelogic->StepCount()});
    Engine::Log::info("RunCommand: " + Base::toJson(input));
}

void GameStateManager::OnTessikCommandRun(const Command& input, int, int) {
    m_lastInput = input;
    FTUE::ResetHighlightSystem();
    if (m_gamelogic->IsLevelCompleted()) Signals::Fire<Ingame::LevelWillBeCompleted>();
}

// Cheats

void GameStateManager::WaitForTurnEnd(std::function<void()> callback) {
    // Before the first move no turn may have ended yet, and waiting for one could last as long as
    // the player does nothing.
    if (m_turnEnded || m_gamelogic->MovesMade() == 0) {
        callback();
    } else {
        // Runs without a name, so `ClearLevel` leaves it alone; the callback of `CheatSetSeed`
        // calls `ClearLevel` from inside this coroutine.
        RunGameCoroutine(object(), CoWaitForTurnEnd(std::move(callback)));
    }
}

Task GameStateManager::CoWaitForTurnEnd(std::function<void()> callback) {
    while (!m_turnEnded) co_yield nullptr;
    callback();
}

void GameStateManager::CheatWin() {
    if (!BuildInfo::HasCheats("CheatWin") || !m_gamelogic || m_gamelogic->IsLevelCompleted()) return;
    Engine::Log::info("Cheat: Win");
    StopSuggest();
    if (!std::exchange(m_levelStarted, true)) Signals::Fire<Ingame::LevelStarted>();
    OnCheated();
    WaitForTurnEnd([this] {
        StopSuggest();
        SetInputEnabled(false, INPUT_LOCK_TAG);
        m_actionHandler->SetBlockActions(true);
        m_lastInput = nullptr;
        m_gamelogic->CheatWin();
        Signals::Fire<Ingame::LevelWillBeCompleted>();
    });
}

void GameStateManager::CheatLose() {
    if (!BuildInfo::HasCheats("CheatLose")) return;
    WaitForTurnEnd([this] {
        StopSuggest();
        // A leftover command that may run after a failure would keep `TurnEnded` from calling
        // `OutOfMoves`.
        m_lastInput = nullptr;
        m_gamelogic->CheatLose();
    });
}

void GameStateManager::CheatSetSeed(int seed) {
    if (!BuildInfo::HasCheats("CheatSetSeed")) return;
    Engine::Log::info("Cheat: Set Seed");
    OnCheated();
    WaitForTurnEnd([this, seed] {
        // A copy, since `ClearLevel` drops the engine that holds the original.
        SessionConfiguration session = m_gamelogic->SessionConfiguration();
        session.randomSeed = seed;
        ClearLevel();
        if (InitGamelogic(m_currentLevelConfig, session, m_currentLuckConfig)) m_gamelogic->CheatSeed();
    });
}

void GameStateManager::CheatDamage(Point position) {
    if (!BuildInfo::HasCheats("CheatDamage")) return;
    Engine::Log::info("Cheat: Damage");
    OnCheated();
    StopSuggest();
    m_gamelogic->CheatDamage(position);
}

void GameStateManager::HardIAPPurchased(const std::string&, const std::string&, bool isCheat) {
    if (!isCheat || !BuildInfo::HasCheats("HardIAPPurchased")) return;
    OnCheated();
    m_gamelogic->CheatInventory();
}

} // namespace Dunmere
