/*
 * Converts between level ids, pack names and positions in a pool, and works out which pool level
 * comes next. A pool is treated as one sequence, with the introductory levels first and the
 * repeating ones after them. LevelPoolState applies its count of played levels to a pool that the
 * caller passes in or that it finds by its id.
 */
#include "core/meta/config/level_packs.h"

#include "core/board/runtime/debug_util.h"
#include "core/meta/config/progression_configuration.h"

namespace Core::GameShared {

const std::map<int32_t, std::string>& LevelPackOrderId::Names() {
    static const std::map<int32_t, std::string> names = {
        {Master, "Master"}, {None, ""}, {Saga, "SagaPack"}, {Marketing, "MarketingPack"}};
    return names;
}

// Id 1000025 has family 1 and index 24. With 20 levels in a pack that is pack 24 / 20 + 1 = 2, so
// the name is "SagaPack2".
std::string LevelId::GetLevelPackName(int32_t levelId) {
    return GetNameForLevelPack(GetLevelPackOrderId(levelId), GetLevelPackNumber(levelId));
}

// The family None has an empty name, so its packs are named by the number alone. An unknown family
// throws.
std::string LevelId::GetNameForLevelPack(int32_t levelPackOrderId, int32_t packNumber) {
    const auto family = LevelPackOrderId::Names().find(levelPackOrderId);
    if (family == LevelPackOrderId::Names().end()) throw Exception("Key not found:" + std::to_string(levelPackOrderId));
    return family->second + std::to_string(packNumber);
}

// With two introductory levels, the first of the others has number 3. A level in both lists gets
// its introductory number.
int32_t LevelPool::GetLevelNumber(int32_t levelId) const {
    if (const int32_t index = ftueLevels.IndexOf(levelId); index >= 0) return index + 1;
    if (const int32_t index = levels.IndexOf(levelId); index >= 0) return ftueLevels.Count() + index + 1;
    return 0;
}

int32_t LevelPool::GetLevelId(int32_t levelNumber) const {
    if (levelNumber < 1 || levelNumber > LevelCount()) return -1;
    const int32_t index = levelNumber - 1;
    return index < ftueLevels.Count() ? ftueLevels[index] : levels[index - ftueLevels.Count()];
}

int32_t LevelPoolState::GetNextLevelId(const LevelPool& pool) const {
    if (levelsPlayed < pool.ftueLevels.Count()) return pool.ftueLevels[levelsPlayed];
    if (pool.levels.IsEmpty()) return -1;
    // With 3 introductory levels, 5 others and 9 played, the index is (9 - 3) % 5 = 1. The empty
    // check above also keeps this from dividing by zero.
    return pool.levels[(levelsPlayed - pool.ftueLevels.Count()) % pool.levels.Count()];
}

LevelPoolState::ValidLevels LevelPoolState::GetValidLevels(int32_t sagaLevelNumber,
                                                           const ProgressionConfiguration& progression) const {
    const LevelPool* pool = progression.FindLevelPool(id);
    if (!pool) throw Exception("Key not found:" + id);
    // A level of another family never counts as passed, whatever its number.
    const auto isPassed = [&](int32_t level) {
        return LevelId::GetLevelPackOrderId(level) == LevelPackOrderId::Saga &&
               LevelId::GetLevelNumber(level) < sagaLevelNumber;
    };
    const int32_t firstAhead = pool->levels.FindIndex([&](int32_t level) { return !isPassed(level); });
    const int32_t limit = firstAhead < 0 ? pool->levels.Count() : firstAhead - 1;
    return {pool->levels.FindAll(isPassed), pool->ftueLevels.Count() + limit};
}

const GenericList<int32_t>* LevelDifficultyPool::GetLevels(int32_t difficultyIndex) const {
    return difficultyIndex >= 0 && difficultyIndex < levels.Count() ? &levels[difficultyIndex] : nullptr;
}

} // namespace Core::GameShared
