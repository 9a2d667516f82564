/*
 * Looks a product up by its id: three fixed ids lead to members of the configuration, and other
 * ids are searched among the inventory packages.
 */
#include "core/meta/economy_configuration.h"

namespace Core::GameShared {

const SoftIAP* EconomyConfiguration::GetSoftIAP(std::string_view productId) const {
    if (productId == "MoveRefill") return &moveRefill;
    if (productId == "MoveRefillFromAd") return &moveRefillFromAd;
    if (productId == "EnergyRefill") return &energyRefill;
    // The fixed ids come first, so a package with one of those ids is not reached. Among packages
    // with equal ids the first wins.
    for (const SoftIAP& package : iapItemConfig.inventoryPackages)
        if (package.id == productId) return &package;
    return nullptr;
}

} // namespace Core::GameShared
