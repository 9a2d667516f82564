#include "client/level_ui/inventory/power_up_data.h"

#include "base/fields.h"
#include "client/level/data/game_data.h"

#include <stdexcept>

namespace Dunmere::Data {

Ref<PowerUpData> PowerUpData::Find(PowerUpType type) {
    for (const auto& data : GameData::Get()->staticConfig->powerUpData) {
        if (data && data->Type() == type) return data;
    }
    throw std::invalid_argument("Missing power-up data: " + std::string(Base::enumName(type)));
}

std::string PowerUpData::Key(PowerUpType type) { return "CONSUMABLES/PWR_" + std::string(Base::enumName(type)); }

} // namespace Dunmere::Data
