/*
 * Answers questions about the economy data: which consumable, product, reward list or gift table
 * fits a given name or difficulty. The look-ups walk their lists from the front, so the first
 * match wins. They return pointers or references into the configuration itself, which stay good
 * only while it lives and its lists are unchanged.
 */
#include "core/meta/config/economy_configuration.h"

#include "base/fields.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"

namespace Core::GameShared {

// Currencies are left out, with the secret token as the one exception.
bool ConsumableConfig::IsItemForAnalytics() const {
    return group != InventoryGroup::Currency || type == ConsumableType::SecretToken;
}

const ConsumableConfig* EconomyConfiguration::FindConsumable(std::string_view type) const {
    for (const ConsumableConfig& consumable : consumables)
        if (consumable.type == type) return &consumable;
    return nullptr;
}

const SoftIAP* EconomyConfiguration::GetSoftIAP(std::string_view productId) const {
    // Takes the refill by reference because its address is returned. A refill with neither price
    // nor id counts as not configured and gives null.
    const auto configured = [](const SoftIAP& refill) {
        return refill.price || !refill.id.empty() ? &refill : nullptr;
    };
    // These three names are fixed and tested before the packages, so a package with the same id is
    // not reached.
    if (productId == "MoveRefill") return configured(moveRefill);
    if (productId == "MoveRefillFromAd") return configured(moveRefillFromAd);
    if (productId == "EnergyRefill") return configured(energyRefill);
    for (const SoftIAP& package : iapItemConfig.inventoryPackages)
        if (package.id == productId) return &package;
    return nullptr;
}

const GenericList<ConsumableBalance>& EconomyConfiguration::GetLevelRewards(LevelDifficultyLabel label) const {
    return ChooseLevelRewards(label, levelRewards, levelRewardsHard, levelRewardsExtreme);
}

const GenericList<ConsumableBalance>& EconomyConfiguration::GetLevelRewards(LevelDifficulty difficulty) const {
    return GetLevelRewards(LevelConfiguration::LevelDifficultyToLabel(difficulty));
}

const GiftBoxRewards* EconomyConfiguration::FindGiftBoxRewards(std::string_view categoryId) const {
    for (const GiftBoxRewardsCategory& category : giftBoxRewardsCategories)
        if (category.id == categoryId) return &category.rewards;
    return giftBoxRewards ? &*giftBoxRewards : nullptr;
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::EconomyConfiguration>();
