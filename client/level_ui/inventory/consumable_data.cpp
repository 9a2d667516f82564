/*
 * Builds the localization keys of consumables and looks up their configuration and icon, where a
 * missing configuration throws but a missing icon is logged and gives null.
 */
#include "client/level_ui/inventory/consumable_data.h"

#include "client/data/configuration/game_data.h"
#include "client/data/content_database.h"
#include "engine/log/log.h"

#include <stdexcept>

namespace Dunmere {

std::string ConsumableData::Key(const std::string& id, const char* what) {
    constexpr std::string_view placeholder = "{id}";
    // The constant is copied before the id goes in: "hat" with "name" gives CONSUMABLES/hat/name.
    return std::string(LOCALIZATION_FORMAT).replace(LOCALIZATION_FORMAT.find(placeholder), placeholder.size(), id) +
           what;
}

ConsumableConfig ConsumableData::GetConfig(const std::string& type) {
    const auto economy = Data::GameData::Get()->GetEconomyConfiguration();
    // Returned as a copy, so the caller does not depend on how long the economy configuration
    // lives.
    if (const auto* config = economy->FindConsumable(type)) return *config;
    throw std::runtime_error("Missing consumable: " + type);
}

bool ConsumableData::IsCurrency(const std::string& type) {
    return GetConfig(type).group == Core::GameShared::InventoryGroup::Currency;
}

Ref<Engine::Sprite> ConsumableSprites::Get(const std::string& type) {
    if (const auto data = ContentDatabase::FindConsumable(type)) return data->Icon();
    Engine::Log::info("Missing consumable sprite: " + type);
    return nullptr;
}

} // namespace Dunmere
