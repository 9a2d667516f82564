#pragma once

#include "client/common.h"
#include "client/data/configuration/luck_data.h"
#include "client/data/configuration/piece_data.h"
#include "client/level_ui/inventory/power_up_data.h"
#include "client/level_ui/inventory/pre_game_booster_data.h"
#include "core/board/config/static_configuration.h"
#include "core/meta/config/game_version.h"

#include <map>

namespace Dunmere {

// A helper of the story.
class FixerData : public Engine::DataAsset {
public:
    static constexpr const char* FIXED_FIXER_TYPE = "FIX_Conclusion";

    const std::string& Id() const { return m_id; }
    Ref<Engine::Sprite> Icon() const { return m_icon; }
    static Ref<Engine::Sprite> GetIcon(const std::string& id); // or none
    static std::string GetLocalizationName(const std::string& id) { return "FIXERS/" + id + "/name"; }
    static std::string GetLocalizationDescription(const std::string& id) { return "FIXERS/" + id + "/description"; }
    Core::GameShared::FixerConfig GetConfig() const;

private:
    std::string m_id;
    Ref<Engine::Sprite> m_icon;

    BOOST_DESCRIBE_CLASS(FixerData, (Engine::DataAsset), (), (), (m_id, m_icon))
};

namespace Data {

// All kinds of pieces, and the rules that all levels share. The rules come from the configuration, and each of their
// records finds the asset with its looks by its name: "Brick" that in `content/pieces/tiles/Brick`.
class StaticData : public Engine::DataAsset {
public:
    std::vector<Ref<TileData>> tileData;
    std::vector<Ref<LayerData>> layerData;
    std::vector<Ref<PreGameBoosterData>> preGameBoosterData;
    std::vector<Ref<PowerUpData>> powerUpData;
    std::vector<Ref<FixerData>> fixerData;
    std::vector<Ref<LuckData>> luckConfigs; // given as curves; added to those of the configuration
    std::vector<Core::GameShared::MatchScoreMultiplierConfig> matchScoreMultipliers; // for the tools, not for the rules

    void Load(StaticConfiguration rules);
    StaticConfiguration GetConfiguration() const;

    Ref<TileData> GetTileData(TileType type) const; // these are none for an unknown type
    Ref<LayerData> GetLayerData(LayerType type) const;
    std::map<TileType, const TileObjectConfig*> GetTileConfigs() const;
    // The oldest version of the game that can play the level.
    Core::GameShared::GameVersion GetRequiredVersionForLevel(const LevelConfiguration& level) const;
    const LuckConfiguration* GetLuckConfiguration(std::string_view id) const; // whatever its case

    int ValidationStepCount() const;
    void Validate(ValidationReport& report);

private:
    StaticConfiguration m_rules; // without the records that the assets hold

    BOOST_DESCRIBE_CLASS(StaticData, (Engine::DataAsset), (fixerData, luckConfigs, matchScoreMultipliers), (), ())
};

} // namespace Data
} // namespace Dunmere
