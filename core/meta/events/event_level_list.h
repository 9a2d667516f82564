#pragma once

#include "core/board/generic_list.h"

#include <cstdint>

namespace Core::GameShared {

struct LevelDifficultyPool;

// The endless levels of an event, drawn from a pool by a seed: the same everywhere.
class EventLevelList {
public:
    // Builds the list the first time and keeps it. Without a pool, or where the pattern names a difficulty that has no
    // levels, there is no list.
    bool Prepare(const LevelDifficultyPool* pool, const GenericList<int32_t>& difficultyPattern, int32_t seed,
                 int32_t levelCount);

    // The list begins again after its end. -1 and nothing as long as it is empty.
    int32_t GetLevelId(int32_t index) const;
    GenericList<int32_t> GetLevelIds(int32_t index, int32_t count) const;

private:
    GenericList<int32_t> m_levels;
    bool m_isPrepared = false;
};

} // namespace Core::GameShared
