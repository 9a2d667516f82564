#pragma once

#include "client/common.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/level_packs.h"

#include <cstdint>
#include <optional>
#include <vector>

// Chooses the levels after the end of the content: first some that teach, then a cycle of a hundred that goes up and
// down in difficulty. The cycle is drawn once a run.
class EndOfContentLevelHandler {
public:
    using LevelDifficultyPool = Core::GameShared::LevelDifficultyPool;
    using LevelPool = Core::GameShared::LevelFTUEDifficultyPool;

    struct Data {
        int levelCount = 100;
        std::vector<int> levelDifficultyPattern = {1, 1, 2, 3, 4, 3, 4, 5, 4, 3, 2, 5, 3, 4, 5};
        int seed = 0;
    };

    explicit EndOfContentLevelHandler(int seed) { m_data.seed = seed; }

    int GetProgress() const;
    int GetNextLevelId(const std::optional<LevelPool>& pool); // -1: there is none
    std::vector<int> GetNextLevelIds(const LevelPool& pool, int numLevelsToGet);
    LevelDifficultyLabel GetNextLevelDifficultyLabel();
    void EnsureLevelPoolExists();                            // at least the one that ships
    bool PrepareLevelCache(const LevelDifficultyPool& pool); // whether there are levels

    static void PrepareLevelCache(const LevelDifficultyPool& pool, const std::vector<int>& levelDifficultyPattern,
                                  int seed, int levelCount, std::vector<int>& levelList);

private:
    std::vector<int> m_levelList;
    Data m_data;
};
