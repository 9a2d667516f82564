#pragma once

#include "core/mechanics/boosters/booster_component.h"
#include "core/rules/matching/move_finder.h"

#include <array>
#include <cstdint>
#include <map>

namespace Core::GameShared {

enum class ObjectiveType : int32_t;
class Gamelogic;
struct TessikConfiguration;

// What a move is worth to the test bot: its matches, blockers, boosters and way to the objectives, weighted by the
// bot's configuration. Scoring leaves the board and the game's random source as they were.
class MoveScorer {
public:
    MoveScorer(Gamelogic& gamelogic, const TessikConfiguration& config);

    // Call it before the moves of a board are scored: takes in the rows in play and what is left to collect.
    void Update(int32_t yMin, int32_t yMax);
    int64_t GetMoveScore(const MoveFinder::Move& move);

private:
    void InitGoals();
    int64_t GetMatchScore(const MoveFinder::Move& move) const;
    int64_t GetNeighborScore(const MatchFinder::Match& match);
    int64_t GetBoosterScore(const MoveFinder::Move& move);
    int64_t GetCombinationScore(const MoveFinder::Move& move) const;
    int64_t GetBoosterScore(const TileInstance& tile, bool chain);
    int64_t GetAffectedTileScore(const TileInstance& tile, bool chain);
    int64_t GetCellScore(const Cell& cell) const;
    int64_t GetObjectiveDistanceScore(const MatchFinder::Match& match);
    int64_t GetRescueScore(const TileInstance& tile, const Cell& start) const;

    // How hard the cell is to reach: more for each neighbour that it lacks.
    int64_t GoalDifficulty(const Cell& cell) const;
    bool IsGoal(const TileInstance& tile) const;
    bool IsGoal(const LayerInstance& layer) const;
    bool HoldsBooster(const TileInstance& tile) const;
    bool SpreadsCarpet(const MatchFinder::Match& match) const;

    Gamelogic& m_gamelogic;
    const TessikConfiguration& m_config;
    Grid& m_grid;
    bool m_hasSpreadLayerObjective = false;
    int32_t m_yMin = 0;
    int32_t m_yMax = 0;
    std::map<ObjectiveType, int64_t> m_objectiveStatus;    // what is left of the level's objectives
    std::map<ObjectiveType, int64_t> m_subObjectiveStatus; // and of those that uncover hidden areas

    bool m_spreadsCarpet = false; // the move being scored
    GenericList<Cell*> m_objectiveCells;
    GenericList<TileInstance*> m_neighbors;
    GenericList<LayerInstance*> m_neighborLayers;
    std::array<AffectedObjects, 2> m_affected; // of a booster, and of one that it sets off
};

} // namespace Core::GameShared
