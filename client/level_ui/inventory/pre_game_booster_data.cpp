/*
 * Finds booster assets in the static configuration by id, which is the asset's name, and resolves
 * the consumable that pays for them.
 */
#include "client/level_ui/inventory/pre_game_booster_data.h"

#include "client/data/configuration/game_data.h"
#include "client/data/configuration/validation_report.h"
#include "client/data/content_database.h"

#include <stdexcept>

namespace Dunmere::Data {

Ref<PreGameBoosterData> PreGameBoosterData::Find(const std::string& id) {
    for (const auto& data : GameData::Get()->staticConfig->preGameBoosterData) {
        // Renaming an asset changes its id, so configurations that use the old one end in the
        // exception below.
        if (data && data->Id() == id) return data;
    }
    throw std::invalid_argument("Missing pre-game booster data: " + id);
}

Ref<ConsumableData> PreGameBoosterData::Consumable() const {
    return m_config.price ? ContentDatabase::FindConsumable(m_config.price->type) : nullptr;
}

void PreGameBoosterData::Validate(ValidationReport& report) {
    // A reward may lack a consumable, since it is not sold.
    if (!Consumable() && !isReward()) {
        report.LogWarning("Missing pre-game booster consumable: " + name(), this);
    }
    if (!m_icon) report.LogWarning("Missing pre-game booster icon: " + name(), this);
}

} // namespace Dunmere::Data
