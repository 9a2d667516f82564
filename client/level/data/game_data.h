#pragma once

#include "client/data/progression_data.h"
#include "client/level/data/static_data.h"
#include "client/level/data/validation_report.h"
#include "client/level_ui/consumable_data.h"
#include "core/meta/master_configuration.h"
#include "core/rules/tessik.h"
#include "engine/loop/per_run.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Dunmere::Data {

// What things cost and give.
class EconomyData {
public:
    using EconomyConfiguration = Core::GameShared::EconomyConfiguration;

    std::vector<Engine::Ref<ConsumableData>> consumables;

    void Load(EconomyConfiguration config);
    const EconomyConfiguration& BuildConfig() const { return m_config; }
    Engine::Ref<ConsumableData> GetConsumableData(std::string_view id) const; // these are none for an unknown one
    Engine::Ref<Engine::Sprite> GetConsumableIcon(std::string_view id) const;
    int ValidationStepCount() const;

private:
    EconomyConfiguration m_config;
};

// The data that the app ships with: the looks of the pieces, and the configuration that counts until another one is
// delivered. The records of the configuration lie in `content/configuration/`.
class GameData : public Engine::DataAsset {
public:
    using ClientConfiguration = Core::GameShared::ClientConfiguration;
    using CoreConfiguration = Core::GameShared::CoreConfiguration;
    using EconomyConfiguration = Core::GameShared::EconomyConfiguration;
    using LuckConfiguration = Core::GameShared::LuckConfiguration;
    using MasterConfiguration = Core::GameShared::MasterConfiguration;
    using ProgressionConfiguration = Core::GameShared::ProgressionConfiguration;
    using StaticConfiguration = Core::GameShared::StaticConfiguration;
    using TessikConfiguration = Core::GameShared::Tessik::BehaviourConfig;
    using ValidationReport = Data::ValidationReport;

    static Engine::Ref<GameData> Get(); // read when it is asked for first

    Engine::Ref<StaticData> staticConfig;
    EconomyData economyConfig;
    ProgressionData progressionConfig;
    ClientConfiguration clientConfig;
    std::vector<TessikConfiguration> tessikConfigs; // how the test bot behaves

    // Those of the player's configuration, or without one those that ship. Whoever keeps one keeps it alive.
    std::shared_ptr<const ProgressionConfiguration> GetProgressionConfig() const;
    std::shared_ptr<const StaticConfiguration> GetStaticConfiguration() const;
    std::shared_ptr<const EconomyConfiguration> GetEconomyConfiguration() const;
    std::shared_ptr<const ClientConfiguration> GetClientConfiguration() const; // none without a player
    const LuckConfiguration* GetTournamentLuckConfiguration(std::string_view id, bool isLevelEditor) const;
    const TessikConfiguration& GetTessikConfiguration(int index) const;

    std::shared_ptr<const StaticConfiguration> GetBundledStaticConfiguration() const { return m_bundledStatic; }
    std::shared_ptr<const MasterConfiguration> GetMasterConfiguration() const; // a new one, of what ships

    // A file of the project in the developer's own folder, if it is there.
    static std::string GetDunmerePath(const std::string& resourcePath);

private:
    void LoadConfiguration();

    std::shared_ptr<const StaticConfiguration> m_bundledStatic;

    static inline Engine::PerRun<Engine::Ref<GameData>> s_instance;

    BOOST_DESCRIBE_CLASS(GameData, (Engine::DataAsset), (staticConfig), (), ())
};

} // namespace Dunmere::Data
