#include "client/level_ui/inventory/consumable_data.h"

#include "client/level/data/game_data.h"

namespace Dunmere {

bool ConsumableData::IsCurrency(const std::string& type) {
    const auto* config = Data::GameData::Get()->GetEconomyConfiguration()->FindConsumable(type);
    return config && config->group == Core::GameShared::InventoryGroup::Currency;
}

} // namespace Dunmere
