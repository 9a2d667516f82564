#pragma once

#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <map>

namespace Core::GameShared {

struct LevelDifficultyPool;

// The levels of an event, drawn from a pool by a seed: the same everywhere. Each difficulty goes through all its levels
// before one comes again.
class EventLevelList {
public:
    // The first time decides; later calls change nothing. Without a pool, or where the pattern names a difficulty that
    // has no levels, there is no list.
    bool Prepare(const LevelDifficultyPool* pool, const GenericList<int32_t>& difficultyPattern, int32_t seed,
                 int32_t levelCount);

    // The list begins again after its end. -1 and nothing as long as there is no list.
    int32_t GetLevelId(int64_t index) const;
    GenericList<int32_t> GetLevelIds(int32_t index, int32_t count) const;

private:
    struct Difficulty {
        GenericList<int32_t> levels;
        int32_t step = 0; // from one level to the next; a prime
    };

    // Entries are worked out when they are asked for: a delivery may want more levels than fit in memory.
    GenericList<int32_t> m_pattern;
    std::map<int32_t, Difficulty> m_difficulties;
    int32_t m_levelCount = 0;
};

} // namespace Core::GameShared
