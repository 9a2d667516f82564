#pragma once

#include "client/board_view/visuals/power_up_activation_visuals.h"
#include "client/common.h"
#include "core/board/config/power_up_config.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"

namespace Dunmere {
class ConsumableData;
}

namespace Dunmere::Data {

class ValidationReport;

// A power-up that the player buys and aims in a level.
class PowerUpData : public Engine::DataAsset {
public:
    using PowerUpActivationType = Core::GameShared::PowerUpActivationType;

    static Ref<PowerUpData> Find(PowerUpType type); // throws for an unknown one
    PowerUpType Type() const { return m_config.type; }
    PowerUpActivationType ActivationType() const { return m_config.activationType; }
    Ref<Engine::Sprite> Icon() const { return m_icon; }
    Ref<ConsumableData> Consumable() const;                             // what pays for one use
    Ref<PowerUpActivationVisuals> Visuals() const { return m_visuals; } // what shows it on the board, or none
    void Validate(ValidationReport& report);

    static std::string GetLocalizationName(PowerUpType type) { return Key(type) + "/name"; }
    static std::string GetLocalizationDescription(PowerUpType type) { return Key(type) + "/description"; }

    const PowerUpConfig& GetConfig() const { return m_config; }
    void SetConfig(PowerUpConfig config) { m_config = std::move(config); } // from the configuration

private:
    static std::string Key(PowerUpType type);

    Ref<Engine::Sprite> m_icon;
    Ref<PowerUpActivationVisuals> m_visuals;
    PowerUpConfig m_config;

    BOOST_DESCRIBE_CLASS(PowerUpData, (Engine::DataAsset), (), (), (m_icon, m_visuals))
};

} // namespace Dunmere::Data
