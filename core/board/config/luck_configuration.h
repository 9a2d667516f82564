#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/range.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// How lucky a board is: what a fill plants for the player to find, and how long the refills of a move stay random.
// Probabilities are weights where nothing else is said. The settings of spins and fever belong to other kinds of
// level; the rules do not read them.
struct LuckConfiguration {
    // Weights of the three behaviours, one entry for each slice of the level's progress.
    struct LuckCurves {
        GenericList<int32_t> goalMatches;
        GenericList<int32_t> nonGoalMatches;
        GenericList<int32_t> noMatches;
    };

    struct MatchSizeProbability {
        int32_t matchSize = 0;
        int32_t probability = 0;
    };

    struct CountProbability {
        int32_t count = 0;
        int32_t probability = 0;
    };

    struct CascadeLimitGroup {
        int32_t minMatchables = 0;
        int32_t maxMatchables = 0;
        int32_t probability = 0;
    };

    struct FeverProbability {
        int32_t feverObjects = 0;
        int32_t probability = 0;
    };

    struct FeverTile {
        TileType tile = TileType::None;
        int32_t probability = 0;
    };

    std::string id;
    int32_t fullRandomProbability = 0; // percent
    bool preventExtraMoveOpportunities = false;
    GenericList<int32_t> moveRefillLuckModifiers;
    GenericList<CascadeLimitGroup> cascadeLimitsOnSpin;
    GenericList<CascadeLimitGroup> cascadeLimitsOnMove;
    int32_t maxGoalSpinMatches = 0;
    LuckCurves spinMatches;
    GenericList<MatchSizeProbability> spinMatchSizeProbabilities;
    GenericList<CountProbability> spinMatchCountProbabilities;
    int32_t maxGoalMatchOpportunities = 0;
    LuckCurves matchOpportunities;
    GenericList<MatchSizeProbability> matchOpportunitySizeProbabilities;
    GenericList<CountProbability> matchOpportunityCountProbabilities;
    int64_t feverPerFeverObject = 0;
    Range spinsBetweenFever;
    GenericList<FeverProbability> feverProbabilities;
    GenericList<FeverTile> feverTiles;
};
BOOST_DESCRIBE_STRUCT(LuckConfiguration::LuckCurves, (), (goalMatches, nonGoalMatches, noMatches))
BOOST_DESCRIBE_STRUCT(LuckConfiguration::MatchSizeProbability, (), (matchSize, probability))
BOOST_DESCRIBE_STRUCT(LuckConfiguration::CountProbability, (), (count, probability))
BOOST_DESCRIBE_STRUCT(LuckConfiguration::CascadeLimitGroup, (), (minMatchables, maxMatchables, probability))
BOOST_DESCRIBE_STRUCT(LuckConfiguration::FeverProbability, (), (feverObjects, probability))
BOOST_DESCRIBE_STRUCT(LuckConfiguration::FeverTile, (), (tile, probability))
BOOST_DESCRIBE_STRUCT(LuckConfiguration, (),
                      (id, fullRandomProbability, preventExtraMoveOpportunities, moveRefillLuckModifiers,
                       cascadeLimitsOnSpin, cascadeLimitsOnMove, maxGoalSpinMatches, spinMatches,
                       spinMatchSizeProbabilities, spinMatchCountProbabilities, maxGoalMatchOpportunities,
                       matchOpportunities, matchOpportunitySizeProbabilities, matchOpportunityCountProbabilities,
                       feverPerFeverObject, spinsBetweenFever, feverProbabilities, feverTiles))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::LuckConfiguration>();
