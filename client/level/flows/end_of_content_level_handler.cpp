/*
 * Picks the next level ids once the regular levels are used up. Requests are served first from the
 * pool's ftueLevels, by the progress kept in the meta game, and then from a cycle indexed by a
 * counter in the player's local data. The cycle is drawn from the seed on first need and kept in
 * m_levelList, so later calls read the same list even if they bring another pool.
 */
#include "client/level/flows/end_of_content_level_handler.h"

#include "client/data/cache/file_cache.h"
#include "client/data/player.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/shuffle_state.h"

#include <algorithm>

using namespace Core::GameShared;
using Dunmere::FileCache;
using Dunmere::Player;

static std::size_t CycleProgress() { return std::size_t(Player::Instance()->LocalData().endOfLevelContentProgress); }

int EndOfContentLevelHandler::GetProgress() const { return Player::Instance()->GetMetaGame()->SeamProgress(); }

int EndOfContentLevelHandler::GetNextLevelId(const std::optional<LevelPool>& pool) {
    if (!pool) return -1;
    const std::vector<int> next = GetNextLevelIds(*pool, 1);
    return next.empty() ? -1 : next.front();
}

std::vector<int> EndOfContentLevelHandler::GetNextLevelIds(const LevelPool& pool, int numLevelsToGet) {
    std::vector<int> ids;
    // With progress 3, five ftueLevels and four levels wanted, this takes entries 3 and 4, and the
    // cycle supplies the other two from its own counter.
    for (int i = GetProgress(); i < pool.ftueLevels.Count() && int(ids.size()) < numLevelsToGet; ++i) {
        ids.push_back(pool.ftueLevels[i]);
    }
    if (int(ids.size()) >= numLevelsToGet || !PrepareLevelCache(pool.pool)) return ids;
    for (std::size_t next = CycleProgress(); int(ids.size()) < numLevelsToGet; ++next) {
        ids.push_back(m_levelList[next % m_levelList.size()]);
    }
    return ids;
}

LevelDifficultyLabel EndOfContentLevelHandler::GetNextLevelDifficultyLabel() {
    const auto pool = FileCache::GetSecretsLevelPool();
    if (!pool) return LevelDifficultyLabel::None;
    const int progress = GetProgress();
    if (progress < pool->ftueLabels.Count()) return LevelDifficultyLabel(pool->ftueLabels[progress]);
    return FileCache::GetLevelDifficultyLabel(GetNextLevelId(pool)); // a group may hold levels of several difficulties
}

void EndOfContentLevelHandler::EnsureLevelPoolExists() {
    if (FileCache::GetSecretsLevelPool()) return;
    FileCache::CacheSecretsLevelPool(FileCache::ShippedLevelPoolFile(), "1");
}

bool EndOfContentLevelHandler::PrepareLevelCache(const LevelDifficultyPool& pool) {
    if (m_levelList.empty()) {
        PrepareLevelCache(pool, m_data.levelDifficultyPattern, m_data.seed, m_data.levelCount, m_levelList);
    }
    return !m_levelList.empty();
}

void EndOfContentLevelHandler::PrepareLevelCache(const LevelDifficultyPool& pool,
                                                 const std::vector<int>& levelDifficultyPattern, int seed,
                                                 int levelCount, std::vector<int>& levelList) {
    if (pool.levels.IsEmpty()) return;
    GameRandom random(seed);
    std::vector<std::optional<ShuffleState>> shuffles(std::size_t(pool.levels.Count()));
    for (int i = 0; i < levelCount; ++i) {
        // Entries past the last group are clamped to it: with four groups, a 5 in the pattern
        // draws from group 3.
        const int difficulty =
            std::min(levelDifficultyPattern[std::size_t(i) % levelDifficultyPattern.size()], pool.levels.Count() - 1);
        const GenericList<int32_t>& levels = pool.levels[difficulty];
        std::optional<ShuffleState>& shuffle = shuffles[std::size_t(difficulty)];
        // A group gets its prime on first use, even if it is empty. Checking for empty groups
        // before this would shift the primes of later groups and change the cycle that a given
        // seed yields.
        if (!shuffle) {
            const auto& primes = ShuffleState::SHUFFLE_PRIMES;
            shuffle.emplace(primes[std::size_t(random.Range(0, int(primes.size())))]);
        }
        // Skipped turns are not made up for, so the list can end up shorter than levelCount.
        if (levels.IsEmpty()) continue;
        levelList.push_back(levels[shuffle->GetCurrent(levels.Count())]);
        shuffle->Next(levels.Count());
    }
}
