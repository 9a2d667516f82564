/*
 * Three queued changes to the player's consumables: one credits a balance, one debits it, and one
 * trades the price of a product for its items. The first two share a base that carries the name of
 * the consumable. Each can be built empty, for the JSON reader to fill through the described
 * members, or with arguments, which stamp type, version and time by way of MetaGameOperation.
 */
#pragma once

#include "core/board/config/consumable_balance.h"
#include "core/meta/operations/meta_game_operation.h"

#include <cstdint>
#include <string>
#include <utility>

namespace Core::GameShared {

struct ConsumableState;

// An operation on the balance of one consumable.
struct InventoryOperation : MetaGameOperation {
    std::string consumable;

    // Leaves the type empty and the version 0 until a reader fills them;
    // MetaGameOperationManager::Apply refuses an operation whose type is still empty.
    InventoryOperation() = default;
    InventoryOperation(OperationType operationType, std::string type)
        : MetaGameOperation(operationType), consumable(std::move(type)) {}

    static ConsumableState& GetOrCreateConsumableState(IMetaGameSyncedSaveData& saveData, const std::string& type);
};
BOOST_DESCRIBE_STRUCT(InventoryOperation, (MetaGameOperation), (consumable))

// Adds to a balance.
struct InventoryDepositOperation : InventoryOperation {
    int64_t amount = 0;
    ConsumableGainType gainType = ConsumableGainType::Free;

    InventoryDepositOperation() = default;
    InventoryDepositOperation(std::string type, int64_t units, ConsumableGainType gain)
        : InventoryOperation(OperationType::InventoryDeposit, std::move(type)), amount(units), gainType(gain) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(InventoryDepositOperation, (InventoryOperation), (amount, gainType))

// Takes nothing when the player holds less, and succeeds all the same.
struct InventoryWithdrawOperation : InventoryOperation {
    int64_t amount = 0;

    InventoryWithdrawOperation() = default;
    InventoryWithdrawOperation(std::string type, int64_t units)
        : InventoryOperation(OperationType::InventoryWithdraw, std::move(type)), amount(units) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(InventoryWithdrawOperation, (InventoryOperation), (amount))

// Pays the price of a product in consumables and gives its items.
struct SoftIAPPurchaseOperation : MetaGameOperation {
    // Only the id is stored, so price and items have to be found through the context when the
    // operation is applied.
    std::string productId;

    SoftIAPPurchaseOperation() = default;
    explicit SoftIAPPurchaseOperation(std::string product)
        : MetaGameOperation(OperationType::SoftIAPPurchase), productId(std::move(product)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(SoftIAPPurchaseOperation, (MetaGameOperation), (productId))

} // namespace Core::GameShared
