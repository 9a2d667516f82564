#pragma once

#include "client/common.h"
#include "client/data/configuration/validation_report.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/level_packs.h"
#include "engine/content/asset.h"

#include <optional>
#include <string>
#include <vector>

// How packs and pools of levels are put together, for the tools that make them. The game reads what they make.
namespace Dunmere::Data {

class GameData;

// The levels that are delivered together in one archive.
class LevelPackData : public Engine::DataAsset {
public:
    struct LevelData {
        using LevelDifficulty = Core::GameShared::LevelDifficulty;
        using Label = LevelDifficultyLabel;

        std::string level; // its file
        Label label = Label::None;

        LevelData() = default;
        LevelData(std::string level, const LevelConfiguration& configuration)
            : level(std::move(level)), label(LevelDifficultyToLabel(LevelDifficulty(configuration.difficulty))) {}
        static Label LevelDifficultyToLabel(LevelDifficulty levelDifficulty) {
            return LevelConfiguration::LevelDifficultyToLabel(levelDifficulty);
        }
    };

    const std::string& Id() const { return name(); }
    bool IsPlaceholder() const { return m_isPlaceholder; }
    const std::vector<LevelData>& Levels() const { return m_levelData; }
    void SetLevels(std::vector<LevelData> levels) { m_levelData = std::move(levels); }
    int LevelCount() const { return int(m_levelData.size()); }

private:
    std::vector<LevelData> m_levelData;
    bool m_isPlaceholder = false;

    BOOST_DESCRIBE_CLASS(LevelPackData, (Engine::DataAsset), (), (), (m_levelData, m_isPlaceholder))
};
BOOST_DESCRIBE_STRUCT(LevelPackData::LevelData, (), (level, label))

// The packs of one family in the order of play.
class LevelPackOrderData : public Engine::DataAsset {
public:
    int Id() const { return m_id; }
    const std::string& OverrideBase() const { return m_overrideBase; }
    const std::vector<Ref<LevelPackData>>& LevelPacks() const { return m_levelPacks; }
    int LevelCount() const;
    std::optional<std::string> GetLevel(int index) const; // counted over all packs
    int ValidationStepCount() const { return int(m_levelPacks.size()); }
    void Validate(ValidationReport& report);

private:
    int m_id = 0;
    std::string m_overrideBase;
    std::vector<Ref<LevelPackData>> m_levelPacks;

    BOOST_DESCRIBE_CLASS(LevelPackOrderData, (Engine::DataAsset), (), (), (m_id, m_overrideBase, m_levelPacks))
};

// Levels outside of the packs' order: some that come first, and the others.
class LevelPoolData : public Engine::DataAsset {
public:
    using LevelList = std::vector<LevelPackData::LevelData>;

    const std::string& Id() const { return name(); }
    const LevelList& FTUELevels() const { return m_ftueLevels; }
    void SetFTUELevels(LevelList levels) { m_ftueLevels = std::move(levels); }
    const LevelList& Levels() const { return m_levels; }
    void SetLevels(LevelList levels) { m_levels = std::move(levels); }
    int LevelCount() const { return int(m_ftueLevels.size() + m_levels.size()); }

    // Both are empty in the game; the tools fill them.
    Core::GameShared::LevelPool BuildConfig(const GameData&) const { return {}; }
    Core::GameShared::LevelDifficultyPool BuildLevelDifficultyConfig(const GameData&) const;

private:
    LevelList m_ftueLevels, m_levels;

    BOOST_DESCRIBE_CLASS(LevelPoolData, (Engine::DataAsset), (), (), (m_ftueLevels, m_levels))
};

} // namespace Dunmere::Data
