/*
 * Keeps the record of one play by turning game events into counters. Two pieces of state decide
 * where an event is counted. The move state goes to Move when a move starts and to Cascade when
 * tiles fall, which separates the player's own results from what follows. The completed flag, set
 * by LevelCompleted, freezes the counters that describe regular play while others run on. Counting
 * lasts from construction to Dispose, and the counters stay readable afterwards.
 */
#include "core/rules/goals/game_stats.h"

#include "core/board/config/consumable_type.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/meta/rewards/purchases.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/end_condition.h"
#include "core/rules/goals/score_control.h"

#include <algorithm>
#include <array>

namespace Core::GameShared {

namespace {

// Registering and unregistering both walk this list, so they cannot drift apart. A new event needs
// an entry here and a case in OnEvent.
constexpr std::array CountedEvents = {
    GameEventType::LevelCompleted,   GameEventType::LevelEnded,        GameEventType::MatchCollected,
    GameEventType::TileCollected,    GameEventType::LayerCollected,    GameEventType::BoosterTriggered,
    GameEventType::BoosterActivated, GameEventType::ConsumablesGained, GameEventType::ConsumablesConsumed,
    GameEventType::MoveStarted,      GameEventType::MoveEnded,         GameEventType::CascadeStarted,
    GameEventType::ObjectiveUpdated, GameEventType::SoftIAPPurchased,  GameEventType::GridCleared,
    GameEventType::PowerUpActivated, GameEventType::GridReshuffled,    GameEventType::MetaCollectibleCollected,
};

// The cast is unchecked: the booster's parent must be a tile.
TileType TypeOf(const BoosterComponent& booster) { return static_cast<const TileInstance*>(booster.Parent())->Type(); }

} // namespace

// Sizes that never came read as 0. The total adds only the sizes named here, so a match of 16
// tiles is in none of them. It has to stay declared after them, because members are initialised in
// the order of declaration.
GameStats::MatchSizes::MatchSizes(const Counters<int32_t, int32_t>& sizes)
    : match3(sizes[3]), match4(sizes[4]), match5(sizes[5]), match5cross(sizes[1005]), match6(sizes[6]),
      match7(sizes[7]), match8(sizes[8]), match9(sizes[9]), match10(sizes[10]), match11(sizes[11]), match12(sizes[12]),
      match13(sizes[13]), match14(sizes[14]), match15(sizes[15]),
      total(match3 + match4 + match5 + match5cross + match6 + match7 + match8 + match9 + match10 + match11 + match12 +
            match13 + match14 + match15) {}

GameStats::BoosterActivations::BoosterActivations(const Counters<TileType, int32_t>& activations)
    : horzLineCleaner(activations[TileType::BoosterLineCleanerHorizontal]),
      vertLineCleaner(activations[TileType::BoosterLineCleanerVertical]), bomb(activations[TileType::BoosterBomb]),
      lightning(activations[TileType::BoosterLightning]), butterfly(activations[TileType::BoosterButterfly]),
      total(horzLineCleaner + vertLineCleaner + bomb + lightning + butterfly) {}

// The game logic must already have its event manager when this runs.
GameStats::GameStats(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {
    for (const GameEventType type : CountedEvents) gamelogic.EventManager().RegisterEventCallback(type, this);
}

void GameStats::Dispose() {
    for (const GameEventType type : CountedEvents) m_gamelogic.EventManager().UnregisterEventCallback(type, this);
}

// The type asked of Get has to be the one the event was fired with; most events carry a pointer,
// PowerUpActivated a plain value.
void GameStats::OnEvent(const GameEventManager::Event& event) {
    switch (event.Type) {
    case GameEventType::LevelCompleted:
        completed = true;
        // Taken at the moment of completion, so score added later shows up only in totalScore.
        gameplayScore = m_gamelogic.ScoreControl().TotalScore();
        break;
    case GameEventType::LevelEnded:
        totalScore = m_gamelogic.ScoreControl().TotalScore();
        break;
    case GameEventType::MoveStarted:
        OnMoveStarted();
        break;
    case GameEventType::MoveEnded:
        OnMoveEnded(*event.Get<const MoveStats*>());
        break;
    case GameEventType::CascadeStarted:
        // Holds until the next MoveStarted, however many cascades follow.
        m_state = State::Cascade;
        break;
    case GameEventType::MatchCollected:
        OnMatchCollected(*event.Get<const MatchFinder::Match*>());
        break;
    case GameEventType::TileCollected:
        OnTileCollected(*event.Get<TileInstance*>());
        break;
    case GameEventType::LayerCollected:
        layersCollected.Add(event.Get<LayerInstance*>()->Type(), 1);
        break;
    case GameEventType::BoosterTriggered:
        OnBoosterTriggered(*event.Get<BoosterComponent*>());
        break;
    case GameEventType::BoosterActivated:
        OnBoosterActivated(*event.Get<BoosterComponent*>());
        break;
    case GameEventType::ConsumablesGained:
        OnConsumablesGained(*event.Get<const ConsumableEventData*>());
        break;
    case GameEventType::ConsumablesConsumed:
        OnConsumablesConsumed(*event.Get<const ConsumableEventData*>());
        break;
    case GameEventType::ObjectiveUpdated:
        OnObjectiveUpdated(*event.Get<ObjectiveCondition*>());
        break;
    case GameEventType::SoftIAPPurchased:
        OnSoftIAPPurchased(*event.Get<const SoftIAP*>());
        break;
    case GameEventType::GridCleared:
        ++gridsCleared;
        break;
    case GameEventType::PowerUpActivated:
        powerUpActivations.Add(event.Get<PowerUpType>(), 1);
        break;
    case GameEventType::GridReshuffled:
        reshuffles += completed ? 0 : 1;
        break;
    case GameEventType::MetaCollectibleCollected:
        OnMetaCollectibleCollected(*event.Get<const ConsumableBalance*>());
        break;
    default:
        break;
    }
}

// With 40 tiles collected, 10 of them in the Move state, this gives 30 / 40 = 0.75.
float GameStats::Explosiveness() const {
    if (matchablesCollected == 0) return 0;
    return static_cast<float>(matchablesCollected - matchablesCollectedDuringPlayerAction) /
           static_cast<float>(matchablesCollected);
}

void GameStats::OnMoveStarted() {
    ++moves;
    m_state = State::Move;
    // Both are kept per move and start over here.
    m_boosterTriggerCounter = 0;
    moveCollectedObjectivesDirectly = false;
}

void GameStats::OnMoveEnded(const MoveStats& moveStats) {
    numPossibleMatches += moveStats.numAvailableMoves;
    // A running average over the moves so far: 6 possible matches after the first move and 4 after
    // the second give 10 / 2 = 5. The cast keeps the fraction, and the check on moves avoids
    // dividing by zero.
    if (numPossibleMatches > 0 && moves > 0) numAverageMatches = static_cast<double>(numPossibleMatches) / moves;
    if (moveStats.DidExpandPlayArea()) ++numAreaExpandingMoves;
}

void GameStats::OnMatchCollected(const MatchFinder::Match& match) {
    if (completed) return;
    const int32_t size = match.Tiles().Count();
    // Matches made by boosters stay out of the matchable totals but still count among the match
    // sizes below.
    if (match.Type() != MatchType::BoosterCombo && match.Type() != MatchType::BoosterTrigger) {
        matchablesCollectedByMatches += size;
        if (m_state == State::Move) matchablesCollectedByPlayerMatches += size;
    }
    matchSizes.Add(size, 1);
    (m_state == State::Move ? moveMatchSizes : cascadeMatchSizes).Add(size, 1);
}

void GameStats::OnTileCollected(const TileInstance& tile) {
    tilesCollected.Add(tile.Type(), 1);
    // The count by type above goes on after completion; the matchable counts do not.
    if (completed || !tile.IsRegularMatchable()) return;
    ++matchablesCollected;
    if (m_state == State::Move) ++matchablesCollectedDuringPlayerAction;
}

void GameStats::OnBoosterTriggered(const BoosterComponent& booster) {
    // Covers the phase that OnBoosterActivated leaves out once the level is completed.
    if (m_gamelogic.IsRunningLevelComplete()) levelCompleteBoosters.Add(TypeOf(booster), 1);
}

void GameStats::OnBoosterActivated(const BoosterComponent& booster) {
    if (completed) return;
    using ActivationType = BoosterComponent::ActivationType;
    // The counter is not reset by cascades, so boosters set off later in the same move add to it.
    // With a best of 4, a third booster leaves 4 and a fifth makes it 5.
    maxBoostersTriggeredByMove = std::max(maxBoostersTriggeredByMove, ++m_boosterTriggerCounter);
    boosterActivations.Add(TypeOf(booster), 1);
    const ActivationType activation = booster.Activation();
    if (m_state == State::Move) {
        moveBoosterActivations.Add(TypeOf(booster), 1);
        if (activation == ActivationType::SwapCombo) ++boosterSwapCombinations;
        if (activation == ActivationType::Swap) ++boosterSwapActivations;
        if (activation == ActivationType::Tap) ++boosterTapActivations;
    } else {
        cascadeBoosterActivations.Add(TypeOf(booster), 1);
    }
    // Combinations are counted in either state, unlike the swap and tap counters above.
    if (activation == ActivationType::SwapCombo) comboBoosterActivations.Add(booster.GetInitialCombination(), 1);
}

void GameStats::OnConsumablesGained(const ConsumableEventData& gained) {
    // Gained moves go into neither counter below; they only change how many are left.
    if (gained.type == ConsumableType::Moves) {
        UpdateUnusedMoves();
        return;
    }
    if (!completed) consumablesGainedGameplay.Add(gained.type, gained.amount);
    consumablesGainedTotal.Add(gained.type, gained.amount);
}

void GameStats::OnConsumablesConsumed(const ConsumableEventData& consumed) {
    if (consumed.type == ConsumableType::Moves) UpdateUnusedMoves();
    // Moves are included here, and spending after completion still counts.
    consumablesUsed.Add(consumed.type, consumed.amount);
}

void GameStats::UpdateUnusedMoves() {
    // Frozen at completion: a level completed with 5 moves left keeps 5, even if they are spent
    // afterwards.
    if (!completed) unusedMoves = static_cast<int32_t>(m_gamelogic.MovesLeft());
}

void GameStats::OnObjectiveUpdated(const ObjectiveCondition& objective) {
    if (m_state != State::Cascade) moveCollectedObjectivesDirectly = true;
    // The condition reports its running total, so it replaces the old value: reports of 3 and then
    // 5 leave 5, not 8.
    objectivesCollected.Set(objective.ObjectiveType(), objective.GetCurrentAmount());
}

void GameStats::OnSoftIAPPurchased(const SoftIAP& product) {
    // A refill from an ad only marks the source of the first extra moves; the next check returns
    // before any purchase is counted.
    if (product.id == "MoveRefillFromAd") NoteFirstExtraMoves(ExtraMovesSource::VideoAd);
    if (product.id != "MoveRefill") return;
    ++movePurchases;
    for (const ConsumableBalance& item : product.items) {
        // A product may hold other items too; only its moves add to extraMoveCount.
        if (item.type != ConsumableType::Moves) continue;
        extraMoveCount += static_cast<int32_t>(item.amount);
        NoteFirstExtraMoves(ExtraMovesSource::Purchase);
    }
}

void GameStats::NoteFirstExtraMoves(ExtraMovesSource source) {
    // Having a value marks that the first time has passed, even if the copied counters were empty.
    // The copy keeps the progress of that moment while objectivesCollected moves on.
    if (objectivesCollectedAtFirstMovePurchase) return;
    firstExtraMovesSource = source;
    objectivesCollectedAtFirstMovePurchase = objectivesCollected;
}

void GameStats::OnMetaCollectibleCollected(const ConsumableBalance& collected) {
    // Amounts of a known type are merged, so 2 and then 3 of one type make a single entry of 5.
    for (ConsumableBalance& known : metaCollectiblesCollected) {
        if (known.type != collected.type) continue;
        known.amount += collected.amount;
        return;
    }
    metaCollectiblesCollected.Add(collected);
}

} // namespace Core::GameShared
