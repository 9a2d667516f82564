#pragma once

#include "client/common.h"
#include "client/data/configuration/level_ab_test_data.h"
#include "client/data/configuration/static_data.h"
#include "client/data/configuration/story_assets.h"
#include "client/data/configuration/validation_report.h"
#include "client/data/progression_data.h"
#include "client/framework/components/data_assets.h"
#include "client/level_ui/inventory/consumable_data.h"
#include "core/meta/config/master_configuration.h"
#include "core/rules/bot/tessik.h"
#include "engine/loop/per_run.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace LocalNotifications {
class NotificationsConfig;
}
namespace Dunmere {
class FTUEData;
class MapView;
} // namespace Dunmere

namespace Highfold {
class StoryData;
}

namespace Dunmere::Data {

// What things cost and give.
class EconomyData {
public:
    std::vector<Ref<ConsumableData>> consumables;

    void Load(EconomyConfiguration config);
    const EconomyConfiguration& BuildConfig() const { return m_config; }
    Ref<ConsumableData> GetConsumableData(std::string_view id) const; // these are none for an unknown one
    Ref<Engine::Sprite> GetConsumableIcon(std::string_view id) const;
    int ValidationStepCount() const;

private:
    EconomyConfiguration m_config;
};

// The client configuration that ships: hints, timing, unlock levels.
class ClientData {
public:
    ClientData() = default;
    explicit ClientData(ClientConfiguration config) : m_config(std::move(config)) { m_config.ftueTriggers.Clear(); }
    const ClientConfiguration& BuildConfig() const { return m_config; } // its tutorials are delivered, never shipped

private:
    ClientConfiguration m_config;
};

// One behaviour of the test bot.
class TessikData : public Kesmar::Data::InheritableData<Core::GameShared::Tessik::BehaviourConfig> {
    BOOST_DESCRIBE_CLASS(TessikData, (Kesmar::Data::InheritableData<Core::GameShared::Tessik::BehaviourConfig>), (), (),
                         ())
};

// The data that the app ships with: the looks of the pieces, and the configuration that counts until another one is
// delivered. The records of the configuration lie in `content/configuration/`.
class GameData : public Engine::DataAsset {
public:
    using TessikConfiguration = Core::GameShared::Tessik::BehaviourConfig;
    using ValidationReport = Data::ValidationReport;

    static constexpr const char* LEVELS_PARENT_PATH = "Assets/GameData/";
    static constexpr const char* LEVELS_PATH = "Assets/GameData/Levels";
    static constexpr const char* HIDE_CHEATS_TOGGLE = "Game/Debug/UA/Hide Cheats";

    // For the tools: which parts of the configuration go to which place of the backend.
    struct VelcorRules {
        std::string progression, story, economy, client;
        bool progressionUpload = true, storyUpload = true, economyUpload = true, clientUpload = true;

        void Clear() { progression = story = economy = client = ""; }
    };
    struct LevelPoolGenerationConfig {
        int sagaLevelsToSkip = 0;
        int sagaPacksToSkip = 15;
    };

    static Ref<GameData> Get(); // read when it is asked for first

    VelcorRules velcorRulesDev, velcorRulesStaging, velcorRulesProd;
    std::string velcorChapterAssetTagId, velcorCutsceneAssetTagId, velcorLevelAssetTagId, velcorStringsAssetTagId;
    LevelPoolGenerationConfig levelPoolGenerationConfig;

    Ref<Highfold::StoryData> storyData;
    Ref<LocalNotifications::NotificationsConfig> notificationsConfig;
    Ref<FTUEData> ftueData;
    Ref<LevelABTestData> levelABTestData;
    Ref<StaticData> staticConfig;
    EconomyData economyConfig;
    ProgressionData progressionConfig;
    ClientData clientConfig;
    std::vector<Ref<TessikData>> tessikConfigs; // one for each entry of "bots.json"
    CoreConfiguration analyzerCoreConfig;       // for the tools that analyse levels
    std::vector<Ref<LocationData>> locations;   // `ContentDatabase` finds these two by their ids
    std::vector<Ref<CharacterData>> characters;
    Ref<Engine::Texture> locationPlaceholderBackground;
    Ref<MapView> mapViewBlueprint;

    // Those of the player's configuration, or without one those that ship. Whoever keeps one keeps it alive.
    std::shared_ptr<const ProgressionConfiguration> GetProgressionConfig() const;
    std::shared_ptr<const StaticConfiguration> GetStaticConfiguration() const;
    std::shared_ptr<const EconomyConfiguration> GetEconomyConfiguration() const;
    std::shared_ptr<const ClientConfiguration> GetClientConfiguration() const; // none without a player
    const LuckConfiguration* GetTournamentLuckConfiguration(std::string_view id, bool isLevelEditor) const;
    const TessikConfiguration& GetTessikConfiguration(int index) const;
    const CoreConfiguration& GetAnalyzerCoreConfiguration() const { return analyzerCoreConfig; }

    std::shared_ptr<const StaticConfiguration> GetBundledStaticConfiguration() const { return m_bundledStatic; }
    std::shared_ptr<const MasterConfiguration> GetMasterConfiguration() const; // a new one, of what ships

    // A file of the project in the developer's own folder, if it is there.
    static std::string GetDunmerePath(const std::string& resourcePath);

private:
    void LoadConfiguration();

    std::shared_ptr<const StaticConfiguration> m_bundledStatic;

    static inline Engine::PerRun<Ref<GameData>> s_instance;

    BOOST_DESCRIBE_CLASS(GameData, (Engine::DataAsset),
                         (staticConfig, velcorRulesDev, velcorRulesStaging, velcorRulesProd, velcorChapterAssetTagId,
                          velcorCutsceneAssetTagId, velcorLevelAssetTagId, velcorStringsAssetTagId,
                          levelPoolGenerationConfig, levelABTestData, locations, characters, storyData, ftueData,
                          notificationsConfig, mapViewBlueprint, locationPlaceholderBackground),
                         (), ())
};
BOOST_DESCRIBE_STRUCT(GameData::VelcorRules, (),
                      (progression, story, economy, client, progressionUpload, storyUpload, economyUpload,
                       clientUpload))
BOOST_DESCRIBE_STRUCT(GameData::LevelPoolGenerationConfig, (), (sagaLevelsToSkip, sagaPacksToSkip))

// Paths of levels as the tools show them.
class GameDataUtil {
public:
    static std::optional<std::string> ExtractLevelPath(std::string_view levelPath); // without the parent's
    static std::string TryExtractLevelPath(std::string_view levelPath); // the path itself when that is not there
};

} // namespace Dunmere::Data
