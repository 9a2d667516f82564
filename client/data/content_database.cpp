#include "client/data/content_database.h"

#include "client/level/data/game_data.h"

namespace Dunmere {

Ref<ConsumableData> ContentDatabase::FindConsumable(const std::string& type) {
    return Data::GameData::Get()->economyConfig.GetConsumableData(type);
}

} // namespace Dunmere
