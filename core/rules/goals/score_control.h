#pragma once

#include "core/rules/event_args.h"
#include "core/rules/game_event_manager.h"
#include "core/rules/matching/match_finder.h"

#include <cstdint>

namespace Core::GameShared {

enum class MatchGroup : int32_t;
enum class ScoringGroup : int32_t;
struct Scoring;
class FNVHash32;
class Gamelogic;
class GridObject;
class GridObjectInstance;

// The score of one play: prices matches and collected items and announces every addition.
class ScoreControl : public GameEventManager::IEventListener {
public:
    using ScoreUpdateEventArgs = GameShared::ScoreUpdateEventArgs;

    explicit ScoreControl(Gamelogic& gamelogic);
    void Dispose();

    int64_t TotalScore() const { return m_totalScore; }
    int64_t TotalBaseScore() const { return m_totalScore; } // nothing multiplies scores

    // Both answer the amount that they added.
    int64_t AddMatchScore(const MatchFinder::Match& match);
    int64_t AddCollectScore(const GridObjectInstance& instance, const GridObject& gridObject);

    int64_t GetCollectScore(ScoringGroup group) const;
    int64_t GetMatchGroupMultiplier(MatchGroup group) const;
    // What one collected item adds to its objective.
    int64_t GetObjectiveScore(ScoringGroup group) const;
    int64_t ApplyMultiplier(int64_t score) const { return score; }
    void AddToScore(int64_t score);

    void OnEvent(const GameEventManager::Event& event) override;
    void Hash(FNVHash32& hash) const;

private:
    int64_t m_totalScore = 0;
    Gamelogic& m_gamelogic;
    const Scoring& m_scoring;
};

} // namespace Core::GameShared
