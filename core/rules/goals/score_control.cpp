/*
 * Keeps the running score of a play. Matches, collected items and Score rewards all pass through
 * AddToScore, which raises the total and then tells the event listeners and the action handler.
 * Prices come from the static configuration, which must outlive this object.
 */
#include "core/rules/goals/score_control.h"

#include "core/board/config/static_configuration.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/fnv_hash32.h"
#include "core/meta/rewards/gameplay_reward.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

using EventType = GameEventManager::EventType;

ScoreControl::ScoreControl(Gamelogic& gamelogic)
    : m_gamelogic(gamelogic), m_scoring(gamelogic.StaticConfiguration().scoring) {
    m_gamelogic.EventManager().RegisterEventCallback(EventType::GameplayRewardCollected, this);
}

// Has to run while the gamelogic still exists, as it takes back the registration made in the
// constructor.
void ScoreControl::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(EventType::GameplayRewardCollected, this);
}

int64_t ScoreControl::AddMatchScore(const MatchFinder::Match& match) {
    int64_t score = 0;
    for (const TileInstance* tile : match.Tiles()) {
        // At a price of 20, three tiles with objective values 1, 1 and 3 give 20 + 20 + 60 = 100,
        // announced as one addition.
        score += GetCollectScore(tile->Tile()->ScoringGroup()) * tile->ObjectiveValue();
    }
    AddToScore(score);
    return score;
}

int64_t ScoreControl::AddCollectScore(const GridObjectInstance& instance, const GridObject& gridObject) {
    const int64_t score = GetCollectScore(gridObject.ScoringGroup()) * instance.ObjectiveValue();
    AddToScore(score);
    return score;
}

int64_t ScoreControl::GetCollectScore(ScoringGroup group) const {
    for (const Scoring::GroupScore& entry : m_scoring.collectScores) {
        if (entry.group == group) return entry.score;
    }
    // A group without a price is worth nothing, and AddToScore then stays silent.
    return 0;
}

int64_t ScoreControl::GetMatchGroupMultiplier(MatchGroup group) const {
    for (const Scoring::MatchGroupMultiplier& entry : m_scoring.matchGroupMultipliers) {
        if (entry.group == group) return entry.multiplier;
    }
    // A group without an entry gets 1, which changes nothing when multiplied.
    return 1;
}

int64_t ScoreControl::GetObjectiveScore(ScoringGroup group) const {
    // Objectives advance by the item's points or, without score objectives, by one per item.
    return m_scoring.useScoreObjectives ? GetCollectScore(group) : 1;
}

void ScoreControl::AddToScore(int64_t score) {
    if (score == 0) return;
    // The total is raised before anyone hears of it, so listeners that ask for TotalScore get the
    // new value.
    m_totalScore += score;
    // Lives only for this call, so a listener must copy what it wants to keep.
    const ScoreUpdateEventArgs update{m_totalScore, score};
    m_gamelogic.EventManager().FireWithParameter(EventType::ScoreUpdate, &update);
    m_gamelogic.GridActionHandler().ScoreUpdated(m_totalScore);
    m_gamelogic.GridActionHandler().EndAction();
}

void ScoreControl::OnEvent(const GameEventManager::Event& event) {
    const auto* collected = event.Get<const GameplayRewardCollectedEventArgs*>();
    if (collected->gameplayReward->gameplayType == GameplayRewardType::Score) AddToScore(collected->amount);
}

void ScoreControl::Hash(FNVHash32& hash) const { hash.InputLong(m_totalScore); }

} // namespace Core::GameShared
