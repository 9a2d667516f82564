/*
 * Works out an endless, repeatable sequence of levels from a seed and a pattern of difficulties.
 * Prepare checks the pattern against the pool and draws one step for each difficulty in it;
 * GetLevelId then computes any entry from its index alone. Until Prepare has succeeded,
 * m_levelCount is 0, which the getters take as having no list.
 */
#include "core/meta/events/event_level_list.h"

#include "core/meta/config/level_packs.h"

#include <algorithm>

namespace Core::GameShared {

bool EventLevelList::Prepare(const LevelDifficultyPool* pool, const GenericList<int32_t>& difficultyPattern,
                             int32_t seed, int32_t levelCount) {
    if (m_levelCount > 0) return true;
    if (!pool || difficultyPattern.IsEmpty()) return false;

    GameRandom random(seed);
    GenericList<int32_t> pattern;
    std::map<int32_t, Difficulty> difficulties;
    for (const int32_t wanted : difficultyPattern.Range(0, levelCount)) {
        // A difficulty beyond the pool falls back to the last one: with three difficulties, 5
        // becomes 2.
        const int32_t difficulty = std::min(wanted, pool->levels.Count() - 1);
        const GenericList<int32_t>* levels = pool->GetLevels(difficulty);
        if (!levels || levels->IsEmpty()) return false;
        pattern.Add(difficulty);
        // A difficulty that comes again keeps its first step. Drawing again would also shift the
        // random numbers for the difficulties after it.
        if (difficulties.contains(difficulty)) continue;
        const auto& primes = ShuffleState::SHUFFLE_PRIMES;
        difficulties[difficulty] = {*levels, primes[random.Range(0, static_cast<int32_t>(primes.size()))]};
    }
    // The members are set only after the whole pattern has passed, so a failed call leaves no
    // half-built list and a later one can try again.
    m_pattern = std::move(pattern);
    m_difficulties = std::move(difficulties);
    m_levelCount = std::max(levelCount, 0);
    return m_levelCount > 0;
}

int32_t EventLevelList::GetLevelId(int64_t index) const {
    if (m_levelCount == 0) return -1;
    const int64_t entry = index % m_levelCount;
    const auto place = static_cast<int32_t>(entry % m_pattern.Count());
    const int32_t difficulty = m_pattern[place];
    const auto& [levels, step] = m_difficulties.at(difficulty);

    // How many levels of this difficulty the list has up to here.
    const int64_t inPattern = std::count(m_pattern.begin(), m_pattern.end(), difficulty);
    const int64_t inLastRound = std::count(m_pattern.begin(), m_pattern.begin() + place + 1, difficulty);
    // With the pattern 0, 1, 0 and entry 5, the place is 2 and the difficulty 0. One full round
    // holds two such levels and the last round two more, so drawn is 4. With a step of 7 and five
    // levels, 28 % 5 picks the level at index 3.
    const int64_t drawn = entry / m_pattern.Count() * inPattern + inLastRound;
    return levels[static_cast<int32_t>(drawn * step % levels.Count())];
}

GenericList<int32_t> EventLevelList::GetLevelIds(int32_t index, int32_t count) const {
    GenericList<int32_t> levels;
    // The index is widened before the addition, so that a start near the 32-bit limit does not
    // overflow.
    for (int32_t i = 0; m_levelCount > 0 && i < count; ++i) levels.Add(GetLevelId(int64_t{index} + i));
    return levels;
}

} // namespace Core::GameShared
