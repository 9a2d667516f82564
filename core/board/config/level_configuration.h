#pragma once

#include "base/describe.h"
#include "core/board/config/objective.h"
#include "core/board/config/piece_types.h"
#include "core/board/config/pre_game_booster.h"
#include "core/board/config/sub_grid.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/config/tile_groups.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Base {
class Record;
}

namespace Core::GameShared {

struct StaticConfiguration;

enum class LevelDifficulty : int32_t { VeryEasy = -2, Easy = -1, Average = 0, Tough = 1, Hard = 2, Extreme = 3 };
BOOST_DESCRIBE_ENUM(LevelDifficulty, VeryEasy, Easy, Average, Tough, Hard, Extreme)

enum class LevelDifficultyLabel : int32_t { None = 0, Hard = 1, Extreme = 2 };
BOOST_DESCRIBE_ENUM(LevelDifficultyLabel, None, Hard, Extreme)

// Play-tests that the level editor keeps with a level. The game does not read them.
struct LevelTuningAttempt {
    int32_t moves = 0;
    float explosiveness = 0;
    int32_t reshuffles = 0;
};
BOOST_DESCRIBE_STRUCT(LevelTuningAttempt, (), (moves, explosiveness, reshuffles))

// The play-tests of one version of a level.
struct LevelTuningSession {
    std::string description;
    int32_t movesGiven = 0;
    GenericList<LevelTuningAttempt> attempts;
};
BOOST_DESCRIBE_STRUCT(LevelTuningSession, (), (description, movesGiven, attempts))

// One level as files store it: the boards with what they are made of, the objectives and the moves.
struct LevelConfiguration {
    std::string name;
    int32_t revision = 0;
    int32_t difficulty = 0;      // number of a LevelDifficulty
    int32_t difficultyLabel = 0; // number of a LevelDifficultyLabel
    int32_t width = 0;
    int32_t height = 0; // all rows, also those below a sliding view
    GenericList<CompositeGroupedTileType> tileTypes;
    GenericList<LayerType> layerTypes;
    std::optional<GenericList<RandomTileGroup>> tileGroups;
    std::optional<GenericList<TileSpawnerGroup>> spawnerGroups;
    GenericList<SubGrid> subGrids;
    int32_t turns = 0;
    GenericList<Objective> objectives;
    GenericList<PreGameBoosterPlacement> preGameBoosterPlacement;
    std::optional<LevelObjectiveBoost> objectiveBoost;
    GenericList<int32_t> fixedSeeds; // each play takes one of them, if there are any
    int32_t loopToGrid = 0;          // board that follows the last one; 0 or less for none
    int32_t visibleHeight = 0;       // above 0: a sliding board that shows this many rows
    int32_t slideSteps = 0;          // rows of one slide
    GenericList<LevelTuningSession> tuningSessions;

    bool HasFixedSeed() const { return !fixedSeeds.empty(); }
    bool HasForcedMoves() const;

    // Is the content consistent with the static rules? Gives the first problem, nothing when there is none.
    std::optional<std::string> Validate(const StaticConfiguration& rules) const;
    // Can the numbers of this level, which may come from anywhere, be loaded safely? Gives the first problem too.
    std::optional<std::string> CheckStructure() const;

    // Brings older documents up to date after reading. So far there is nothing to do.
    void Upgrade() {}

    static LevelDifficultyLabel LevelDifficultyToLabel(LevelDifficulty difficulty);
    static LevelDifficulty LevelLabelToDifficulty(LevelDifficultyLabel label);

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(LevelConfiguration, (),
                      (name, revision, difficulty, difficultyLabel, width, height, tileTypes, layerTypes, tileGroups,
                       spawnerGroups, subGrids, turns, objectives, preGameBoosterPlacement, objectiveBoost, fixedSeeds,
                       loopToGrid, visibleHeight, slideSteps, tuningSessions))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::LevelConfiguration>();
