#pragma once

#include "base/describe.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/shuffle_state.h"

#include <cstdint>
#include <map>
#include <string>

namespace Core::GameShared {

struct ProgressionConfiguration;

// The families of level packs.
class LevelPackOrderId {
public:
    static constexpr int32_t Master = -1;
    static constexpr int32_t None = 0;
    static constexpr int32_t Saga = 1;
    static constexpr int32_t Marketing = 2;

    static const std::map<int32_t, std::string>& Names();
};

// A level is named by its family and its index there: family * 1,000,000 + index + 1. Packs hold 20 levels each.
class LevelId {
public:
    static constexpr int32_t LEVELS_PER_PACK = 20;
    static constexpr int32_t PACK_ORDER_OFFSET = 1000000;

    static int32_t Make(int32_t levelPackOrderId, int32_t index) {
        return BoundedSum(BoundedProduct(levelPackOrderId, PACK_ORDER_OFFSET), BoundedSum(index, 1));
    }
    static int32_t GetLevelPackOrderId(int32_t levelId) { return levelId / PACK_ORDER_OFFSET; }
    static int32_t GetLevelIndex(int32_t levelId) { return BoundedDifference(levelId, 1) % PACK_ORDER_OFFSET; }
    static int32_t GetLevelNumber(int32_t levelId) { return GetLevelIndex(levelId) + 1; }
    static int32_t GetLevelPackNumber(int32_t levelId) { return GetLevelIndex(levelId) / LEVELS_PER_PACK + 1; }
    static int32_t GetIndexInLevelPack(int32_t levelId) { return GetLevelIndex(levelId) % LEVELS_PER_PACK; }
    static std::string GetLevelPackName(int32_t levelId);
    static std::string GetNameForLevelPack(int32_t levelPackOrderId, int32_t packNumber);
    static std::string GetLevelPackAssetName(const std::string& packName) { return packName + ".zip"; }
};

// The manifest in the archive of a level pack.
struct LevelPack {
    int32_t levelPackOrderId = 0;
    int32_t packNumber = 0; // counted from 1
    // Names of the level files in the archive. They come from outside: look them up in the archive, never build a
    // path on a disk from them.
    GenericList<std::string> levels;
    GenericList<int32_t> labels; // numbers of LevelDifficultyLabel
};
BOOST_DESCRIBE_STRUCT(LevelPack, (), (levelPackOrderId, packNumber, levels, labels))

// The file that names a delivery of level packs by its tag and its hash.
struct LevelTagMeta {
    static constexpr const char* FILE_NAME = "LevelTagMeta.json";

    std::string tag;
    std::string hash;
};
BOOST_DESCRIBE_STRUCT(LevelTagMeta, (), (tag, hash))

// Levels outside the saga: some that come first, and some that repeat in a cycle.
struct LevelPool {
    GenericList<int32_t> ftueLevels;
    GenericList<int32_t> levels;

    int32_t LevelCount() const { return ftueLevels.Count() + levels.Count(); }
    // Numbers count from 1; 0 for a level that is not in the pool, -1 for a number that has no level.
    int32_t GetLevelNumber(int32_t levelId) const;
    int32_t GetLevelId(int32_t levelNumber) const;
};
BOOST_DESCRIBE_STRUCT(LevelPool, (), (ftueLevels, levels))

// How far the player is in a pool.
struct LevelPoolState {
    struct ValidLevels {
        GenericList<int32_t> levels;
        int32_t shuffleLimitIndex = 0;
    };

    std::string id;
    int32_t levelsPlayed = 0;
    int32_t linearProgress = 0;
    ShuffleState shuffleState;

    // -1 when the levels that come first are played and the pool has no others.
    int32_t GetNextLevelId(const LevelPool& pool) const;
    // The saga levels of the pool that the player has passed.
    ValidLevels GetValidLevels(int32_t sagaLevelNumber, const ProgressionConfiguration& progression) const;
};
BOOST_DESCRIBE_STRUCT(LevelPoolState, (), (id, levelsPlayed, linearProgress, shuffleState))

// The ids of levels, sorted into one list for each difficulty.
struct LevelDifficultyPool {
    GenericList<GenericList<int32_t>> levels; // by difficulty index

    const GenericList<int32_t>* GetLevels(int32_t difficultyIndex) const;
};
BOOST_DESCRIBE_STRUCT(LevelDifficultyPool, (), (levels))

// The levels that follow when the content has ended.
struct LevelFTUEDifficultyPool {
    GenericList<int32_t> ftueLevels;
    GenericList<int32_t> ftueLabels;
    LevelDifficultyPool pool;
};
BOOST_DESCRIBE_STRUCT(LevelFTUEDifficultyPool, (), (ftueLevels, ftueLabels, pool))

} // namespace Core::GameShared
