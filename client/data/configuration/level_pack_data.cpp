/*
 * Treats an ordered list of packs as one long run of levels, and reports null entries in that
 * list.
 */
#include "client/data/configuration/level_pack_data.h"

namespace Dunmere::Data {

int LevelPackOrderData::LevelCount() const {
    int count = 0;
    for (const auto& pack : m_levelPacks) count += pack->LevelCount();
    return count;
}

// The index counts from zero, and each pack passed over takes its count off. With packs of 10 and
// 5 levels, index 12 becomes 2 in the second pack, and 15 gives none.
std::optional<std::string> LevelPackOrderData::GetLevel(int index) const {
    for (const auto& pack : m_levelPacks) {
        if (index < pack->LevelCount()) return pack->Levels()[std::size_t(index)].level;
        index -= pack->LevelCount();
    }
    return std::nullopt;
}

void LevelPackOrderData::Validate(ValidationReport& report) {
    for (const auto& pack : m_levelPacks) {
        report.Step(pack ? pack->name() : "");
        if (!pack) report.LogError("Level pack is null in: " + name(), this);
    }
}

Core::GameShared::LevelDifficultyPool LevelPoolData::BuildLevelDifficultyConfig(const GameData&) const {
    Core::GameShared::LevelDifficultyPool pool;
    // One empty entry for each difficulty from 0 to 5, six in all.
    for (int difficulty = 0; difficulty <= 5; ++difficulty) pool.levels.Add({});
    return pool;
}

} // namespace Dunmere::Data
