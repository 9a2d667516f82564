#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>

namespace Core::GameShared {

// The score table. Where a group has several entries, the first one counts.
struct Scoring {
    struct GroupScore {
        ScoringGroup group = ScoringGroup::None;
        int64_t score = 0;
    };

    struct MatchGroupMultiplier {
        MatchGroup group = MatchGroup::None;
        int64_t multiplier = 0;
    };

    int64_t matchBaseScore = 0;
    int64_t matchScorePerExtraMatchable = 0;
    GenericList<GroupScore> collectScores;
    GenericList<MatchGroupMultiplier> matchGroupMultipliers;
    int64_t levelCompletedScoreMultiplier = 0; // percent
    int64_t chainBreakScore = 0;
    bool useScoreObjectives = false; // objectives count score instead of items
};
BOOST_DESCRIBE_STRUCT(Scoring::GroupScore, (), (group, score))
BOOST_DESCRIBE_STRUCT(Scoring::MatchGroupMultiplier, (), (group, multiplier))
BOOST_DESCRIBE_STRUCT(Scoring, (),
                      (matchBaseScore, matchScorePerExtraMatchable, collectScores, matchGroupMultipliers,
                       levelCompletedScoreMultiplier, chainBreakScore, useScoreObjectives))

// By how much the score of a match of this length is multiplied. Only the client holds it.
struct MatchScoreMultiplierConfig {
    int32_t matchLength = 0;
    int32_t scoreMultiplier = 0;
};
BOOST_DESCRIBE_STRUCT(MatchScoreMultiplierConfig, (), (matchLength, scoreMultiplier))

} // namespace Core::GameShared
