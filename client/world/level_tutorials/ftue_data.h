#pragma once

#include "client/common.h"
#include "client/world/level_tutorials/ftue_tutorial.h"
#include "client/world/level_tutorials/tutorial.h"
#include "core/meta/config/client_configuration.h"
#include "engine/content/asset.h"

#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

// Which tutorials there are, when each of them comes, and the panels that they use.
class FTUEData : public Engine::DataAsset {
public:
    using FTUEStep = Core::GameShared::FTUEStep;

    // A tutorial and what starts it.
    struct FTUEConfig {
        std::string id = NewId();
        ClientConfiguration::FTUETrigger trigger;
        Ref<FTUETutorial> tutorial;
        std::string triggerLevelAsset; // for the tools

        FTUEConfig Copy() const { return {NewId(), trigger, tutorial, triggerLevelAsset}; }
    };
    // A step of a new player's first minutes, for the analytics.
    struct FTUEStepInfo {
        enum class OrderType : int { After = 0, Before = 1 };
        BOOST_DESCRIBE_NESTED_ENUM(OrderType, After, Before)

        FTUEStep step = FTUEStep::SplashPressPlay;
        int index = 0;
        bool isOptional = false;
        OrderType orderType = OrderType::After;
        Ref<FTUETutorial> orderTutorial;
    };
    struct BlueprintMapping {
        ClientConfiguration::FTUEBlueprint type = ClientConfiguration::FTUEBlueprint::None;
        Ref<Tutorial> blueprint;
    };
    struct InfoGraphicMapping {
        ClientConfiguration::FTUEInfoGraphic type = ClientConfiguration::FTUEInfoGraphic::None;
        Ref<Engine::Sprite> sprite;
    };

    const std::vector<FTUEConfig>& AllConfigs() const { return m_configs; }
    void SetConfigs(std::vector<FTUEConfig> configs) { m_configs = std::move(configs); }
    const std::vector<FTUEStepInfo>& FTUESteps() const { return m_ftueSteps; }
    const std::vector<BlueprintMapping>& Blueprints() const { return m_blueprintMapping; }
    const std::vector<InfoGraphicMapping>& InfoGraphics() const { return m_infoGraphicMapping; }

    // Under which the client configuration has the step's place in the funnel.
    static std::optional<std::string> GetFTUEStepIndexKey(FTUEStep step, int level);
    // What triggers call the level that the editor has opened from that file.
    static std::string GetTutorialLevelPath(std::string levelAssetPath);

private:
    static std::string NewId(); // a random GUID

    std::vector<FTUEConfig> m_configs;
    std::vector<FTUEStepInfo> m_ftueSteps;
    std::vector<BlueprintMapping> m_blueprintMapping;
    std::vector<InfoGraphicMapping> m_infoGraphicMapping;

    BOOST_DESCRIBE_CLASS(FTUEData, (Engine::DataAsset), (), (),
                         (m_configs, m_ftueSteps, m_blueprintMapping, m_infoGraphicMapping))
};
BOOST_DESCRIBE_STRUCT(FTUEData::FTUEConfig, (), (id, trigger, tutorial, triggerLevelAsset))
BOOST_DESCRIBE_STRUCT(FTUEData::FTUEStepInfo, (), (step, index, isOptional, orderType, orderTutorial))
BOOST_DESCRIBE_STRUCT(FTUEData::BlueprintMapping, (), (type, blueprint))
BOOST_DESCRIBE_STRUCT(FTUEData::InfoGraphicMapping, (), (type, sprite))

} // namespace Dunmere
