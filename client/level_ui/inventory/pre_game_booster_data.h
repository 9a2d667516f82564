#pragma once

#include "client/common.h"
#include "client/level_ui/hud/pre_game_booster_activation.h"
#include "core/board/config/pre_game_booster.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"

namespace Dunmere {
class ConsumableData;
}

namespace Dunmere::Data {

class ValidationReport;

// Boosters that the player takes into a level. The asset is called like them.
class PreGameBoosterData : public Engine::DataAsset {
public:
    static Ref<PreGameBoosterData> Find(const std::string& id); // throws for an unknown one
    const std::string& Id() const { return name(); }
    Ref<Engine::Sprite> Icon() const { return m_icon; }
    bool isReward() const { return m_config.isReward; } // it is only ever given, never offered
    Ref<ConsumableData> Consumable() const;             // what one use costs; none without a price
    // What shows how they come to the board.
    Ref<PreGameBoosterActivation> ActivationBlueprint() const { return m_activationBlueprint; }
    void Validate(ValidationReport& report);

    const PreGameBoosterConfig& GetConfig() const { return m_config; }
    void SetConfig(PreGameBoosterConfig config) { m_config = std::move(config); } // from the configuration

private:
    Ref<Engine::Sprite> m_icon;
    Ref<PreGameBoosterActivation> m_activationBlueprint;
    PreGameBoosterConfig m_config;

    BOOST_DESCRIBE_CLASS(PreGameBoosterData, (Engine::DataAsset), (), (), (m_icon, m_activationBlueprint))
};

} // namespace Dunmere::Data
