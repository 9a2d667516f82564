/*
 * Turns the id of an item that makes something free into the id of what it makes free, so
 * "UL_UnlimitedDisco" gives "BST_Disco".
 */
#include "core/board/config/consumable_type.h"

namespace Core::GameShared {

std::optional<std::string> ConsumableType::MadeUnlimitedBy(const std::string& item) {
    static const std::string UnlimitedPrefix = "UL_Unlimited";
    static const std::string BoosterPrefix = "BST_";

    // Must precede the prefix rule, which would give "BST_Lives".
    if (item == UL_Lives) return Energy;
    if (item.find("UL_") == std::string::npos) return {};
    std::string consumable = item;
    for (size_t at = 0; (at = consumable.find(UnlimitedPrefix, at)) != std::string::npos; at += BoosterPrefix.size())
        consumable.replace(at, UnlimitedPrefix.size(), BoosterPrefix);
    return consumable;
}

} // namespace Core::GameShared
