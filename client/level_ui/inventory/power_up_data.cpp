/*
 * Looks up power-up assets in the static configuration by type, and ties each to the consumable in
 * its price and to its localization keys.
 */
#include "client/level_ui/inventory/power_up_data.h"

#include "base/fields.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/validation_report.h"
#include "client/data/content_database.h"
#include "client/level_ui/inventory/consumable_data.h"

#include <stdexcept>

namespace Dunmere::Data {

Ref<PowerUpData> PowerUpData::Find(PowerUpType type) {
    for (const auto& data : GameData::Get()->staticConfig->powerUpData) {
        // Empty entries in the list are skipped, and the first match wins.
        if (data && data->Type() == type) return data;
    }
    throw std::invalid_argument("Missing power-up data: " + std::string(Base::enumName(type)));
}

Ref<ConsumableData> PowerUpData::Consumable() const { return ContentDatabase::FindConsumable(m_config.price.type); }

void PowerUpData::Validate(ValidationReport& report) {
    if (!Consumable()) report.LogWarning("Missing power-up consumable: " + name(), this);
    if (!m_icon) report.LogWarning("Missing power-up icon: " + name(), this);
}

// The enumerator's name is part of the key, so renaming one also changes the texts that are looked
// up.
std::string PowerUpData::Key(PowerUpType type) { return "CONSUMABLES/PWR_" + std::string(Base::enumName(type)); }

} // namespace Dunmere::Data
