/*
 * Runs a turn as a state machine: a call of Step works through one phase and picks the next. The
 * matching phase collects matches, rescued and tapped tiles and queued boosters, the cascading
 * phase lets tiles fall, and the two alternate until nothing is left to collect. The updating
 * phase then works belts, shrinking tiles, water and expansion areas, and sends the board back, to
 * rest or to a reshuffle. Flags set by events during a cascade tell whether another one is needed.
 */
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/fnv_hash32.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/paths/shrinking_tile_path.h"
#include "core/mechanics/pieces/consumer.h"
#include "core/mechanics/pieces/meta_collectible_control.h"
#include "core/mechanics/terrain/conveyor_belt_control.h"
#include "core/mechanics/terrain/elevator.h"
#include "core/mechanics/terrain/reveal.h"
#include "core/mechanics/terrain/water.h"
#include "core/meta/rewards/gameplay_reward.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"
#include "core/rules/grid_action_handler.h"
#include "core/rules/luck/dynamic_tuner.h"
#include "core/rules/luck/luck_control.h"

namespace Core::GameShared {

// The phases of a turn, and the queues in which boosters and tapped tiles wait for them.

void GridControl::Dispose() {
    // The callbacks go first, so that no such event fired while the controls are disposed reaches
    // OnEvent.
    GameEventManager& events = m_gamelogic.EventManager();
    events.UnregisterEventCallback(GameEventType::GameplayRewardCollected, this);
    events.UnregisterEventCallback(GameEventType::TileCollected, this);
    events.UnregisterEventCallback(GameEventType::TileDetected, this);
    m_waterControl->Dispose();
    m_revealControl->Dispose();
    m_luckControl->Dispose();
    m_consumerControl->Dispose();
    m_conveyorBeltControl->Dispose();
    m_dynamicTuner->Dispose();
    m_elevatorControl->Dispose();
    m_metaCollectibleControl->Dispose();
}

void GridControl::Step(GameState state) {
    switch (state) {
    case GameState::Idle:
        break;
    case GameState::Cascading:
        StepCascading();
        break;
    case GameState::Matching:
        StepMatching();
        break;
    case GameState::Updating:
        StepUpdating();
        break;
    case GameState::Reshuffling:
        Reshuffle();
        m_gamelogic.ChangeState(GameState::Matching);
        break;
    }
    // Asks for the state anew, since the step may have changed it. EndMove clears isStarted, so a
    // move ends once, however long the board stays idle.
    if (m_gamelogic.State() == GameState::Idle && m_gamelogic.MovesMade() > 0 && m_moveStats.isStarted) EndMove();
}

// Has to run before the move changes the board. The -1 marks a count that EndMove has yet to fill
// in.
void GridControl::StartMove() {
    m_moveStats = {.isStarted = true,
                   .numAvailableMoves = AvailableMoves().Count(),
                   .numBlockingTilesBefore = GetNumBlockingTiles(),
                   .numBlockingTilesAfter = -1};
}

void GridControl::EndMove() {
    m_moveStats.isStarted = false;
    m_moveStats.numBlockingTilesAfter = GetNumBlockingTiles();
    m_gamelogic.EventManager().FireWithParameter(GameEventType::MoveEnded, &m_moveStats);
}

void GridControl::StepCascading() {
    m_tilesShrunk = false;
    m_expansionAreasWereRevealed = false;
    RunCascader();
    // RunCascader resets the flag before tiles fall, so it speaks of this cascade alone. If it is
    // set, the state stays Cascading and the next Step lets tiles fall again.
    if (m_tileWasCollected) {
        ClearTemporarilyIndestructible();
    } else {
        m_gamelogic.ChangeState(GameState::Matching);
    }
}

void GridControl::StepMatching() {
    // These go off before matches are looked for, and the cascade that follows brings the board
    // back here.
    if (!m_postCascadeBoosterTriggerQueue.IsEmpty()) {
        TriggerPostCascadeBoosters();
        m_gamelogic.ChangeState(GameState::Cascading);
        return;
    }

    const GenericList<TileInstance*> rescuedTiles = FindRescuedTiles();
    m_matchFinder->FindMatches(m_matchCache);
    if (!m_matchCache.IsEmpty() || !m_boosterTriggerQueue.IsEmpty() || !rescuedTiles.IsEmpty() ||
        !m_tileTriggerQueue.IsEmpty() || m_conveyorBeltsWereUpdated) {
        m_conveyorBeltsWereUpdated = false;
        CollectMatches(rescuedTiles);
        m_gamelogic.ChangeState(GameState::Cascading);
        return;
    }

    // LoadNextGrid runs only if both tests before it hold. A new board goes through matching again
    // before Updating, unless something collected or detected calls for a cascade first.
    const bool isNextGridLoaded = m_gamelogic.IsMultiGrid() && ShouldLoadNextGrid() && LoadNextGrid();
    // What was collected or detected since may have made room.
    if (m_tileWasCollected || m_tileWasDetected) {
        m_tileWasCollected = false;
        m_tileWasDetected = false;
        m_gamelogic.ChangeState(GameState::Cascading);
    } else {
        m_gamelogic.ChangeState(isNextGridLoaded ? GameState::Matching : GameState::Updating);
    }
}

GenericList<TileInstance*> GridControl::FindRescuedTiles() const {
    GenericList<TileInstance*> tiles;
    for (int32_t x = 0; x < m_grid->Width(); ++x) {
        for (int32_t y = 0; y < m_grid->Height(); ++y) {
            const Cell* cell = m_grid->Get(x, y);
            if (!cell || !cell->Tile() || cell->Tile()->Type() != TileType::RescueItem) continue;
            if (!HasCellBelow(*cell)) tiles.Add(cell->Tile());
        }
    }
    return tiles;
}

void GridControl::CollectMatches(const GenericList<TileInstance*>& rescuedTiles) {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.CollectMatches();
    for (TileInstance* tile : rescuedTiles) DestroyTile(tile, true);

    // No match may harm the tiles of another one. Each loses the mark when its own match is collected.
    for (const auto& match : m_matchCache) {
        for (TileInstance* tile : match->Tiles()) {
            // A tapped tile that is also matched goes with its match. With A and B queued and B
            // matched, only A becomes a match of one tile below.
            m_tileTriggerQueue.Remove(tile);
            tile->temporarilyIndestructible = true;
        }
    }
    while (!m_tileTriggerQueue.IsEmpty()) {
        TileInstance* tile = m_tileTriggerQueue[0];
        // Taken off before it is collected, and the queue is read afresh each time, so tiles
        // queued meanwhile are handled in the same run.
        m_tileTriggerQueue.RemoveAt(0);
        CollectMatch(std::make_shared<const MatchFinder::Match>(GenericList<TileInstance*>{tile}, MatchGroup::None,
                                                                MatchType::BoosterTrigger));
    }
    for (const auto& match : m_matchCache) CollectMatch(match);
    ClearTemporarilyIndestructible();
    TriggerQueuedBoosters();
    m_matchCache.Clear();
    report.EndAction();
    m_gamelogic.EventManager().Fire(GameEventType::CascadeStepEnded);

    // This waits until the first boosters have fired and the listeners of CascadeStepEnded have
    // run. Boosters queued since then go off in the second call below.
    for (TileInstance* tile : m_spawnedMatchTiles) {
        tile->temporarilyIndestructible = false;
        tile->isSpawning = false;
    }
    m_spawnedMatchTiles.Clear();
    TriggerQueuedBoosters();
}

void GridControl::StepUpdating() {
    ClearTemporarilyIndestructible(); // the hits of this turn are over
    Update();
    // The first case that holds wins. Putting belts first loses nothing: StepMatching sees their
    // flag and goes on to a cascade, which shrunk tiles and revealed areas need as well.
    if (m_conveyorBeltsWereUpdated) {
        m_gamelogic.ChangeState(GameState::Matching);
    } else if (m_tilesShrunk || m_expansionAreasWereRevealed) {
        m_gamelogic.ChangeState(GameState::Cascading);
    } else if (m_waterSpread && m_gamelogic.IsMultiGrid() && !m_gamelogic.IsLevelCompleted() && ShouldLoadNextGrid()) {
        // StepMatching is what loads the next board, so one finished by spreading water has to
        // pass through it.
        m_waterSpread = false;
        m_gamelogic.ChangeState(GameState::Matching);
    } else if (m_gamelogic.IsLevelCompleted()) {
        m_gamelogic.ChangeState(GameState::Idle);
    } else if (!AvailableMoves().IsEmpty()) {
        m_gamelogic.ChangeState(GameState::Idle);
        if (!m_gamelogic.IsLevelCompleted()) UpdateSlide(); // an elevator can win the level as the board comes to rest
    } else {
        m_gamelogic.ChangeState(GameState::Reshuffling);
    }
}

void GridControl::Update() {
    m_conveyorBeltsWereUpdated = m_conveyorBeltControl->UpdateBelts();
    m_tilesShrunk = m_shrinkingControl->UpdateShrinkingTiles();
    m_waterSpread = m_waterControl->Spread();
    RevealExpansionAreas();
    FillLayers();
    m_gamelogic.EventManager().Fire(GameEventType::Update);
}

void GridControl::RevealExpansionAreas() {
    m_gamelogic.GridActionHandler().GroupActions();
    // Runs backwards because RemoveAt shifts later entries: if 1 is removed from 0, 1 and 2, the
    // old 2 becomes 1 and has been seen already.
    for (int32_t i = m_expansionAreaStates.Count() - 1; i >= 0; --i) {
        const ExpansionAreaState state = m_expansionAreaStates[i];
        if (!state.revealCondition->IsCompleted()) continue;
        RevealExpansionArea(state);
        m_expansionAreaStates.RemoveAt(i);
        // Stays set until StepCascading clears it, while Update overwrites the flags for belts,
        // shrinking and water on each run.
        m_expansionAreasWereRevealed = true;
    }
    m_gamelogic.GridActionHandler().EndAction();
}

void GridControl::RunCascader() {
    ClearTileMovement();
    DisposeObjects();
    m_gamelogic.EventManager().Fire(GameEventType::CascadeStarted);
    // Reset after CascadeStarted and before the fall, so what listeners of that event collect is
    // not counted, while collections during the cascade or in CascadeEnded are.
    m_tileWasCollected = false;
    m_tileWasDetected = false;
    m_cascader->Cascade();

    m_gamelogic.GridActionHandler().GroupActions();
    m_gamelogic.EventManager().Fire(GameEventType::CascadeEnded);
    m_gamelogic.GridActionHandler().EndAction();
    DisposeObjects();
}

void GridControl::ClearTileMovement() {
    for (int32_t i = 0; i < m_grid->Width() * m_grid->Height(); ++i) {
        const Cell* cell = m_grid->Get(i);
        if (cell && cell->Tile()) cell->Tile()->ClearMovement();
    }
}

void GridControl::Reshuffle() {
    // The bound is included, so a limit of 10 would give 11 tries. Only a shuffle that leaves a
    // move is announced.
    for (int32_t i = 0; i <= MAX_RESHUFFLE_ITERATIONS; ++i) {
        m_luckControl->Shuffle();
        if (!HasMoves()) continue;
        m_gamelogic.EventManager().Fire(GameEventType::GridReshuffled);
        return;
    }
    throw Exception("Unable to shuffle");
}

bool GridControl::HasMoves() { return m_moveFinder->HasAvailableMoves(); }

const GenericList<std::shared_ptr<const MoveFinder::Move>>& GridControl::AvailableMoves() {
    // Whatever changes the board ends its rest.
    const bool isListed = m_gamelogic.State() == GameState::Idle && !m_availableMoves.IsEmpty();
    if (!isListed) {
        m_availableMoves.Clear();
        m_moveFinder->FindAvailableMoves(m_availableMoves);
    }
    return m_availableMoves;
}

// Queues

void GridControl::QueueTriggeredTile(TileInstance* tile) {
    if (!m_tileTriggerQueue.Contains(tile)) m_tileTriggerQueue.Add(tile);
}

void GridControl::QueueBooster(BoosterComponent* booster) {
    // A booster that is going off must not be queued again, say by its own blast. One already
    // waiting is reported again but listed once.
    if (booster->IsActivating()) return;
    m_gamelogic.GridActionHandler().BoosterQueued(booster->Parent()->Id());
    m_gamelogic.GridActionHandler().EndAction();
    booster->Parent()->temporarilyIndestructible = true;
    if (!m_boosterTriggerQueue.Contains(booster)) m_boosterTriggerQueue.Add(booster);
}

void GridControl::QueuePostCascadeBooster(BoosterComponent* booster) {
    booster->Parent()->temporarilyIndestructible = true;
    if (!m_postCascadeBoosterTriggerQueue.Contains(booster)) m_postCascadeBoosterTriggerQueue.Add(booster);
}

void GridControl::RemoveBoosterFromQueues(BoosterComponent* booster) {
    // The queues hold plain pointers, and each checks only itself for duplicates, so a booster may
    // sit in both and must leave both.
    m_boosterTriggerQueue.Remove(booster);
    m_postCascadeBoosterTriggerQueue.Remove(booster);
}

void GridControl::TriggerQueuedBoosters() {
    m_gamelogic.GridActionHandler().SequenceActions();
    // The queue is emptied first, so boosters set off by this wave gather in it for the recursive
    // call. If A and B are queued and A's blast queues C, the first wave is A and B, the second C.
    const GenericList<BoosterComponent*> boosters = std::exchange(m_boosterTriggerQueue, {});
    for (BoosterComponent* booster : boosters) booster->Parent()->isSpawning = false;
    for (BoosterComponent* booster : boosters) m_boosterChainResolver->Add(booster, false);
    m_boosterChainResolver->Activate();
    if (!m_boosterTriggerQueue.IsEmpty()) TriggerQueuedBoosters();
    m_gamelogic.GridActionHandler().EndAction();
}

void GridControl::TriggerMatchedBoosters() { TriggerBoosters(std::exchange(m_boosterTriggerQueue, {}), false); }

void GridControl::TriggerPostCascadeBoosters() {
    TriggerBoosters(std::exchange(m_postCascadeBoosterTriggerQueue, {}), true);
}

void GridControl::TriggerBoosters(const GenericList<BoosterComponent*>& boosters, bool afterCascade) {
    m_gamelogic.GridActionHandler().SequenceActions();
    for (BoosterComponent* booster : boosters) m_boosterChainResolver->Add(booster, afterCascade);
    m_boosterChainResolver->Activate();
    m_gamelogic.GridActionHandler().EndAction();
    // Unlike TriggerQueuedBoosters, this fires a single wave. Boosters queued by it wait for a
    // later firing, such as the next CollectMatches.
    for (BoosterComponent* booster : m_boosterTriggerQueue) booster->Parent()->isSpawning = false;
}

// Events

void GridControl::OnEvent(const GameEventManager::Event& event) {
    if (event.Type == GameEventType::TileCollected) m_tileWasCollected = true;
    if (event.Type == GameEventType::TileDetected) m_tileWasDetected = true;
    if (event.Type == GameEventType::GameplayRewardCollected) {
        const auto& collected = *event.Get<const GameplayRewardCollectedEventArgs*>();
        const GameplayReward& reward = *collected.gameplayReward;
        if (reward.gameplayType == GameplayRewardType::SpawnTile && reward.tileType != TileType::None) {
            SpawnRewardTiles(reward.tileType, collected.amount);
        }
    }
}

void GridControl::SpawnRewardTiles(TileType type, int64_t amount) {
    const int64_t cellCount = int64_t{m_grid->Width()} * m_grid->Height();
    // Clamped in 64 bits before the cast: on a 9 by 9 board an amount of 500 becomes 81, and -3
    // becomes 0.
    const auto count = static_cast<int32_t>(std::clamp<int64_t>(amount, 0, cellCount));
    for (Cell* cell : GetRandomEmptyOrMatchableCells(count, m_gamelogic.Random())) {
        ReplaceTile(cell);
        MatchGroup group = m_tileFactory->GetNonMatchingAllowedMatchGroup(*cell, false, false, SpawnType::Init);
        if (group == MatchGroup::None) group = m_tileFactory->GetRandomAllowedMatchGroup();
        TileInstance* tile = CreateTile(cell, type);
        if (tile->Tile()->CanChangeGroup()) tile->SetGroup(group);
        TileCreated(tile, cell->Position());
        TileAdded(*tile->GroupedTile());
    }
}

void GridControl::Hash(FNVHash32& hash) const {
    const auto feed = [&hash](const GridObjectInstance& object) {
        hash.InputInt(object.Id());
        if (object.IsBreakable()) hash.InputInt(object.HitPoints());
    };
    // The order of columns, rows, tile and then layers is part of the result, since FNV depends on
    // the order of its input. Cells without content add nothing.
    for (int32_t x = 0; x < m_grid->Width(); ++x) {
        for (int32_t y = 0; y < m_grid->Height(); ++y) {
            const Cell* cell = m_grid->Get(x, y);
            if (!cell) continue;
            if (cell->Tile()) feed(*cell->Tile());
            for (const LayerInstance* layer : cell->Layers()) feed(*layer);
        }
    }
}

} // namespace Core::GameShared
