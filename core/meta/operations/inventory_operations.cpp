/*
 * Changes the player's inventory by deposit, withdrawal or a purchase paid with another
 * consumable. All three reach the state to change through GetOrCreateConsumableState, and a
 * purchase adds its items through ClaimItemBundleOperation.
 */
#include "core/meta/operations/inventory_operations.h"

#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/state/consumable_state.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

ConsumableState& InventoryOperation::GetOrCreateConsumableState(IMetaGameSyncedSaveData& saveData,
                                                                const std::string& type) {
    // The list is created on first use, and a type without a state gets one, so callers need no
    // null check. The reference is to the object that the list's shared pointer owns, and stays
    // valid while the list grows.
    auto& consumables = saveData.Consumables ? *saveData.Consumables : saveData.Consumables.emplace();
    for (const auto& state : consumables)
        if (state->type == type) return *state;
    consumables.Add(std::make_shared<ConsumableState>(type));
    return *consumables[consumables.Count() - 1];
}

OperationResult InventoryDepositOperation::Apply(const Context& context) {
    // An amount of 0 or less succeeds without effect and does not even create a state.
    if (amount > 0) GetOrCreateConsumableState(context.saveData, consumable).Gain(amount, gainType);
    return OperationResult::Success;
}

OperationResult InventoryWithdrawOperation::Apply(const Context& context) {
    if (amount > 0) GetOrCreateConsumableState(context.saveData, consumable).Consume(amount);
    return OperationResult::Success;
}

OperationResult SoftIAPPurchaseOperation::Apply(const Context& context) {
    const SoftIAP* product = context.masterConfig.economyConfig.GetSoftIAP(productId);
    // Checked before the price is taken, so an unknown product or one without a price leaves the
    // inventory unchanged.
    if (!product || !product->price) {
        context.logger.LogError("Missing soft iap: " + productId);
        return OperationResult::Failure;
    }
    InventoryOperation::GetOrCreateConsumableState(context.saveData, product->price->type)
        .Consume(product->price->amount);
    ClaimItemBundleOperation::GainItems(context.masterConfig, context.saveData, product->items,
                                        ConsumableGainType::Paid);
    return OperationResult::Success;
}

} // namespace Core::GameShared
