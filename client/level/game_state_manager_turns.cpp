/*
 * Decides what follows once the engine and the playback rest. `CoTurnEnded` lets the tutorial and
 * the forced move of the turn have their say, waits until no popup is open, and hands over to
 * `TurnEnded`, which starts the pre-game boosters, ends the level, reports that the moves are out,
 * or gives the board back with a hint. The fields with the last grid, move and number of moves
 * left carry over from one end of turn to the next. The rest buys more moves from the popup,
 * pauses, and fills in the summary of the level.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/level_ui/popups/pause_popup.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/services/shop/shop_controller.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/forced_move.h"
#include "core/board/config/level_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/meta/rewards/purchases.h"
#include "engine/loop/time.h"

// The end of a turn: hints, tutorials and what follows. The turn may end twice for one command, so every step stands
// being repeated.

namespace Dunmere {

using Core::GameShared::GameCommand;
namespace Ingame = GameEvents::Ingame;

Task GameStateManager::CoTurnEnded() {
    while (m_isSteppingGamelogic) co_yield nullptr;
    co_yield Co::WaitOrContinue(RunGameUICoroutine(object(), CoTurnEndedEvents(), TurnEnd));
    while (!Kesmar::UI::PopupHost::Empty()) co_yield nullptr;
    // A command may have set the engine going again during the waits. This end is then out of
    // date, and the end of the newer turn calls `TurnEnded`.
    if (!m_isSteppingGamelogic) TurnEnded();
}

Task GameStateManager::CoTurnEndedEvents() {
    if (m_gamelogic->IsLevelCompleted()) co_return;
    // Read once, before the waits. They are stored as shown only at the very end, so a turn end
    // that is stopped halfway is taught again.
    const int grid = m_gamelogic->CurrentGrid();
    const int move = m_gamelogic->MovesDuringCurrentGrid();
    const bool notShownTutorialsDuringThisTurn =
        grid != m_gridIndexWhereTutorialShown || move != m_lastMovesWhereTutorialShown;
    while (m_scene->IsObjectivesBannerVisible()) co_yield nullptr;

    const std::int64_t movesLeft = GetConsumableAmount(ConsumableType::Moves);
    // The warning comes when the number falls to 3 or less: from 4 to 3 it fires, while a repeated
    // end of turn at 3 does not. A previous number of -1 means the first turn, which may warn as
    // well. At 0 the signal carries false instead.
    if (movesLeft <= 0) {
        Signals::Fire<Ingame::MovesLow>(false);
    } else if (movesLeft <= 3 && (movesLeft < m_previousMovesLeft || m_previousMovesLeft < 0)) {
        Signals::Fire<Ingame::MovesLow>(true);
    }

    const std::string levelName = LevelConfiguration().name;
    if (!m_hasPlayedAllGrids && !m_isRunningInputs && notShownTutorialsDuringThisTurn) {
        const bool isTaught = FTUE::HasLevelTutorial(levelName, grid, move);
        if (isTaught) {
            while (m_scene->GridView()->IsTweeningObjectives() || m_actionHandler->IsBusy()) co_yield nullptr;
            FTUE::Level(levelName, grid, move);
        }
        while (FTUE::ShowsTitle()) co_yield nullptr; // what is lifted would shine through behind it
        m_forcedMoveSuggestion = ForcedMove();
        if (m_forcedMoveSuggestion) {
            while (!FTUE::IsAllowedAction(Core::GameShared::UIAction::None)) co_yield nullptr;
            HighlightForcedMove(*m_forcedMoveSuggestion);
        }
        // Without a word or a move that goes with them, lifted cells would only darken the others.
        const auto forcedMove = m_gamelogic->GetForcedMove();
        if (forcedMove && (isTaught || m_forcedMoveSuggestion)) {
            FTUE::RegisterHighlightedCells(forcedMove->higlightedCells);
            FTUE::ShowHighlights();
        }
    }
    while (FTUE::IsBlocking() && !Player::Instance()->Data().runtime.cheatHideInLevelTutorials) co_yield nullptr;
    // Who has skipped the lesson does not hold the tool yet that its move needs.
    if (m_forcedMoveSuggestion && !m_activePowerUp && FTUE::Instance()->IsSkipping()) {
        FTUE::Instance()->PerformAction(PowerUpButtonView::ActionOf(m_forcedMoveSuggestion->powerUp));
    }

    const auto& level = m_scene->SceneData().levelData;
    const bool showsFinger = !level || !level->levelFlow || level->levelFlow->ShowTutorialFinger();
    if (m_forcedMoveSuggestion && showsFinger) {
        // A second end of the same turn would otherwise leave two fingers and register the signal
        // twice.
        DestroyTutorialFinger();
        m_tutorialFinger = m_scene->GridView()->ShowTutorialFinger(*m_forcedMoveSuggestion);
        SetTutorialFingerVisible(!FTUE::IsHidden());
        Signals::Register<GameEvents::FTUEVisibilityChanged, &GameStateManager::SetTutorialFingerVisible>(this);
    }
    // The boosters wait for a turn without a forced move and without a lesson on the next move.
    // With lessons for moves 0 and 1 only, and no forced move, the flag is first set at the end of
    // move 1, and `TurnEnded` acts on it.
    if (!m_forcedMoveSuggestion && !m_gamelogic->GridControl().HasSpawnedPreGameBoosters() &&
        !FTUE::HasLevelTutorial(levelName, grid, move + 1)) {
        m_canTriggerPreGameBoosters = true;
    }
    m_gridIndexWhereTutorialShown = grid;
    m_lastMovesWhereTutorialShown = move;
    m_previousMovesLeft = movesLeft;
}

void GameStateManager::HighlightForcedMove(const Suggestion& suggestion) {
    auto tiles = suggestion.matchTileIds;
    // A plain move and the Glove also lift the source tile; for the other power-ups the target and
    // the tiles of the match are enough.
    if (suggestion.powerUp == PowerUpType::None || suggestion.powerUp == PowerUpType::Glove) {
        tiles.Add(suggestion.sourceId);
    }
    tiles.Add(suggestion.targetId);
    FTUE::RegisterHiglightedMatchables(tiles, false);
}

bool GameStateManager::ShouldHandleTurnEnd() const { return !m_isRunningInputs; }

void GameStateManager::TurnEnded() {
    m_scene->GridView()->SetScoreMaterial(nullptr);
    SetInputEnabled(true, FORCED_MOVE_INPUT_LOCK_TAG);
    // In a replay the next command comes from the log, so there is no hint, no offer of moves and
    // no booster. `m_turnEnded` must still be set, as `CoRunInputs` waits for it.
    if (!ShouldHandleTurnEnd()) {
        if (m_isRunningInputs && m_gamelogic->IsLevelCompleted()) LevelCompleted();
        m_turnEnded = true;
        return;
    }
    const bool hasFailed = m_gamelogic->IsLevelFailed();
    const bool isOver = hasFailed || m_gamelogic->IsLevelCompleted(); // then no command would bring another end of turn
    if (m_canTriggerPreGameBoosters && !isOver && !m_gamelogic->GridControl().HasSpawnedPreGameBoosters()) {
        m_canTriggerPreGameBoosters = false;
        StopSuggest();
        // The turn of this command passes through `CoTurnEndedEvents` too. By then the grid must
        // report its boosters as spawned, or the flag would be raised again and the command sent
        // once more.
        RunCommand(std::make_shared<Core::GameShared::ActivatePreGameBoostersCommand>(), true);
        return; // the end of that turn comes back to here
    }

    const bool wasPurchase = m_lastInput && (m_lastInput->command == GameCommand::HardIAPPurchased ||
                                             m_lastInput->command == GameCommand::SoftIAPPurchased);
    // A failed level calls `OutOfMoves` only if it has no results yet and the last command was not
    // one that may run after a failure. If that command was a purchase of this kind and the level
    // is still failed, none of the branches applies, and the input is not unlocked here. In the
    // other cases the player gets a hint and the board.
    if (m_gamelogic->IsLevelCompleted()) {
        LevelCompleted();
    } else if (hasFailed && !m_levelResults && !(m_lastInput && m_lastInput->CanRunAfterLevelFailed())) {
        OutOfMoves();
    } else if (!hasFailed || !wasPurchase) {
        SuggestMove();
        SetInputEnabled(true, INPUT_LOCK_TAG);
    }
    m_tessikTurnEnded = true;
    m_turnEnded = true;
    ++m_turnsPlayed;
}

// Moves that the level prescribes, and the finger that shows them

bool GameStateManager::CanShowForcedMove() const {
    return !m_isRunningInputs && !m_hasPlayedAllGrids && FTUE::CanShowForcedMove(LevelConfiguration().name);
}

std::optional<GameStateManager::Suggestion> GameStateManager::ForcedMove() const {
    return m_gamelogic && CanShowForcedMove() ? m_gamelogic->GetForcedMoveSuggestion() : std::nullopt;
}

// More than a question: it also refreshes the stored suggestion, which the end of the turn reads.
bool GameStateManager::HasForcedMoves() {
    m_forcedMoveSuggestion = ForcedMove();
    return m_forcedMoveSuggestion.has_value();
}

void GameStateManager::DestroyTutorialFinger() {
    if (!m_tutorialFinger) return;
    Engine::destroy(m_tutorialFinger->object());
    m_tutorialFinger = nullptr;
    // `SetTutorialFingerVisible` dereferences the finger, so the registration must not outlast it.
    Signals::Unregister<GameEvents::FTUEVisibilityChanged, &GameStateManager::SetTutorialFingerVisible>(this);
}

void GameStateManager::SetTutorialFingerVisible(bool visible) { m_tutorialFinger->object()->setActive(visible); }

Task GameStateManager::CoWaitFTUE(std::function<void()> callback) {
    while (FTUE::IsRunning()) co_yield nullptr;
    callback();
}

// The hint for a player who does nothing

void GameStateManager::SuggestMove() {
    StopSuggest();
    m_moveSuggestionCoroutine = RunGameGridCoroutine(object(), CoSuggestMove());
}

void GameStateManager::StopSuggest() {
    // Comes before the early return, so that a drag that was cut short cannot hold back the next
    // hint.
    m_pauseSuggest = false;
    if (!m_moveSuggestionCoroutine) return;
    m_moveSuggestionCoroutine->Stop();
    m_moveSuggestionCoroutine = nullptr;
    // Each tile runs its suggestion in a coroutine of its own, which stopping the one above does
    // not end.
    for (const auto& tile : m_scene->GridView()->GetGridObjectViews<TileView>()) tile->StopSuggest();
}

Task GameStateManager::CoSuggestMove() {
    // The suggestion is worked out once, so it holds only while the board stays as it is; whatever
    // starts a turn has to call `StopSuggest`.
    if (!m_gamelogic || m_gamelogic->State() != Core::GameShared::GamelogicState::Idle) co_return;
    // A scripted move that only lifts cells has no hint of its own.
    const std::optional<Suggestion> suggestion = m_gamelogic->GetSuggestedMove(ForcedMove().has_value());
    const float delay = Data::GameData::Get()->GetClientConfiguration()->moveSuggestionDelay;
    const Ref<GridView> board = m_scene->GridView();
    for (;;) {
        while (m_pauseSuggest || !suggestion) co_yield nullptr;
        co_yield Co::Wait(delay);
        for (const int id : suggestion->matchTileIds) {
            const auto tile = board->GetGridObjectView<TileView>(id);
            if (!tile) {
                // A tile of the hint is gone, so the hint is out of date. The handle is dropped
                // here because the coroutine ends itself and `StopSuggest` must find nothing to
                // stop.
                m_moveSuggestionCoroutine = nullptr;
                co_return;
            }
            std::optional<Point> target;
            // The two tiles that would swap are each given the other's cell: for a move from (2,3)
            // to (3,3), the tile at (2,3) gets (3,3) and the other gets (2,3). Further tiles of
            // the match get no target.
            if (tile->Position() == suggestion->source) target = suggestion->target;
            if (tile->Position() == suggestion->target) target = suggestion->source;
            RunGameGridCoroutine(tile->object(), tile->CoSuggest(target));
        }
        co_yield Co::Wait(3.f);
    }
}

// The end of the level

void GameStateManager::LevelCompleteStarted(int) {
    Signals::Fire<Ingame::LevelEnded>(true);
    if (m_hadForcedMoves && !m_isRunningInputs) FTUE::ForcedMovesShown(LevelConfiguration().name);
}

void GameStateManager::LevelCompleted() {
    if (!m_isRunningInputs) m_clientLevelInfo.levelEndTime = float(Engine::Time::now());
    Signals::Fire<Ingame::LevelEnded>(true);
}

void GameStateManager::LevelFailed() {
    m_clientLevelInfo.levelEndTime = float(Engine::Time::now());
    Signals::Fire<Ingame::LevelEnded>(false);
}

// The qualified call goes past any override, so a subclass that handles a lost level in
// `LevelFailed` does not do so when the player leaves.
void GameStateManager::LevelExited() { GameStateManager::LevelFailed(); }

Task GameStateManager::CoLevelCompletedEvents() { co_return; }

void GameStateManager::OutOfMoves() { Signals::Fire<Ingame::OutOfMoves>(Player::Instance()->CurrentLevelNumber()); }

void GameStateManager::PurchaseMoveRefill(Ref<OutOfMovesPopup> popup) {
    const auto* product = GetSoftIAP("MoveRefill");
    if (product && product->price) {
        HandleMoveRefill(popup, *product, std::make_shared<Core::GameShared::MovesPurchasedCommand>());
    }
}

// Nothing is taken here: the engine takes the price with the command.
void GameStateManager::HandleMoveRefill(Ref<OutOfMovesPopup> popup, const SoftIAP& product, Command command) {
    const auto buy = [self = Ref<GameStateManager>(this), command] {
        // Only reported. `RunOrKeep` takes the command anyway and can keep it for a later step.
        if (self->m_actionHandler->IsBusy()) {
            Engine::Log::error("Purchasing / acquiring moves while game action handler is busy");
        }
        Signals::Fire<Ingame::MovesLow>(false);
        self->RunOrKeep(command);
        Engine::Log::info("Moves purchased / acquired");
        Player::Instance()->Save();
        Signals::Fire<Ingame::MovesPurchased>();
    };
    const std::string detail = product.analyticsAlias.empty() ? product.id : product.analyticsAlias;
    const auto accepted = [popup, buy](const InventorySystem::LogDelegate& log) {
        popup->OnPurchased(true, buy);
        log();
    };
    const auto refused = [popup, detail](bool hasFailed) {
        // A refusal without a failure changes nothing: the popup gets no answer and the shop stays
        // shut.
        if (!hasFailed) return;
        popup->OnPurchased(false, {});
        Analytics::ShopOpened(Analytics::ShopOpenSource::OutOfMoves, detail);
        Highfold::Shop::ShopController::OpenShop(Analytics::ShopOpenSource::OutOfMoves);
    };
    const std::int64_t moves = product.items.Count() > 0 ? product.items[0].amount : 0;
    InventorySystem::Instance()->TryPurchase(*product.price, Analytics::CurrencyUseTarget::Moves, moves,
                                             Analytics::ShopOpenSource::OutOfMoves, detail, accepted, refused);
}

void GameStateManager::Pause() {
    if (SceneManager::Instance()->IsChangingScene()) return; // the popup would come along into the next scene
    const auto exit = [self = Ref<GameStateManager>(this)] { self->ExitLevel(); };
    Kesmar::UI::PopupHost::Show<PausePopup>(Kesmar::ContentTable{{"OnGiveUp", exit}, {"endGameVisible", CanEndGame()}});
}

void GameStateManager::ExitLevel() {
    if (auto* clock = GameTimeManager::GameClock()) clock->SetIsPaused(true);
    m_clientLevelInfo.levelEndTime = float(Engine::Time::now());
}

void GameStateManager::PrepareLevelSummary() {
    Analytics::ClientLevelInfo& info = m_clientLevelInfo;
    if (m_fpsCounter) m_fpsCounter->GetValues(info.avgFps, info.medianFps, info.minFps, info.maxFps);
    using ExitScreen = Analytics::LevelExitScreen;
    if (m_levelEndReason == Dunmere::LevelEndReason::Exited) info.exitScreen = ExitScreen::LevelExitToMap;
    if (m_levelEndReason == Dunmere::LevelEndReason::Failed) info.exitScreen = ExitScreen::LevelFailedToMap;
    if (m_levelEndReason == Dunmere::LevelEndReason::Completed) info.exitScreen = ExitScreen::LevelCompleted;
    // Comes last, so that the overrides find the summary filled in.
    LogLevelSummary();
}

} // namespace Dunmere
