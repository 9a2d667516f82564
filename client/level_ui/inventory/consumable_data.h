#pragma once

#include "client/common.h"
#include "core/meta/config/economy_configuration.h"
#include "core/meta/rewards/purchases.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"

#include <string>
#include <string_view>

namespace Dunmere {

// What the player can own, with its icon. Its asset is called like it.
class ConsumableData : public Engine::DataAsset {
public:
    static constexpr std::string_view LOCALIZATION_FORMAT = "CONSUMABLES/{id}/";

    const std::string& Id() const { return name(); }
    const std::string& AnalyticsAlias() const { return m_analyticsAlias; }
    Ref<Engine::Sprite> Icon() const { return m_icon; }
    Core::GameShared::InventoryGroup InventoryGroup() const { return m_config.group; }

    static const std::string& GetLocalizationId(const ConsumableData& data) { return data.Id(); }
    static std::string GetLocalizationName(const std::string& id) { return Key(id, "name"); }
    static std::string GetLocalizationDescription(const std::string& id) { return Key(id, "description"); }
    static std::string GetLocalizationQuestDescription(const std::string& id) { return Key(id, "questStart"); }
    static std::string GetLocalizationQuestCompletion(const std::string& id) { return Key(id, "questEnd"); }

    // Both ask the configuration that counts now, and throw for a type that it has not got.
    static ConsumableConfig GetConfig(const std::string& type);
    static bool IsCurrency(const std::string& type);

    const ConsumableConfig& BuildConfig() const { return m_config; }
    void SetConfig(ConsumableConfig config) { m_config = std::move(config); } // from the configuration

private:
    static std::string Key(const std::string& id, const char* what);

    std::string m_analyticsAlias;
    Ref<Engine::Sprite> m_icon;
    ConsumableConfig m_config;

    BOOST_DESCRIBE_CLASS(ConsumableData, (Engine::DataAsset), (), (), (m_analyticsAlias, m_icon))
};

// The icons of the consumables.
class ConsumableSprites {
public:
    static Ref<Engine::Sprite> Get(const std::string& type); // none for an unknown one
};

} // namespace Dunmere
