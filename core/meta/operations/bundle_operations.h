#pragma once

#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

namespace Core::GameShared {

struct GiftBoxRewards;

// Puts a bundle's consumables into the player's inventory.
struct ClaimItemBundleOperation : MetaGameOperation {
    std::string bundleId;

    ClaimItemBundleOperation() = default;
    explicit ClaimItemBundleOperation(std::string bundle)
        : ClaimItemBundleOperation(OperationType::ClaimBundle, std::move(bundle)) {}
    OperationResult Apply(const Context& context) override;

    // There are two ways to give items that the player has earned; they treat energy and unlimited time differently.
    // `GiveReward` is for what was claimed: energy by the amount, and minutes for every "UL_" item.
    static void GiveReward(IMetaGameSyncedSaveData& saveData, const ConsumableBalance& reward,
                           ConsumableGainType gainType = ConsumableGainType::Free);
    // `GainItems` is for purchases and won levels: a full tank of energy whatever the amount, minutes of unlimited
    // energy, and units of all else.
    static void GainItems(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                          const GenericList<ConsumableBalance>& items, ConsumableGainType gainType);
    static void GainItem(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                         const ConsumableBalance& item, ConsumableGainType gainType);
    static int64_t GetMaxEnergy(const MasterConfiguration& masterConfig, int32_t xpLevel);

protected:
    ClaimItemBundleOperation(OperationType operationType, std::string bundle)
        : MetaGameOperation(operationType), bundleId(std::move(bundle)) {}
};
BOOST_DESCRIBE_STRUCT(ClaimItemBundleOperation, (MetaGameOperation), (bundleId))

// Draws the content of a gift box.
struct GiftBoxOperation : MetaGameOperation {
    std::string sourceId;

    GiftBoxOperation() = default;
    explicit GiftBoxOperation(std::string source)
        : MetaGameOperation(OperationType::GiftBox), sourceId(std::move(source)) {}
    OperationResult Apply(const Context& context) override;
    std::string BundleId() const { return "GiftBox-" + std::to_string(timestamp); }

    // The same timestamp always draws the same. None when there is nothing to draw.
    static const GenericList<ConsumableBalance>* GetRandomRewards(const MasterConfiguration& masterConfig,
                                                                  const GiftBoxRewards* table, int32_t sagaProgress,
                                                                  int64_t timestamp);
    static std::optional<MetaGameRewards> GetRewards(const MasterConfiguration& masterConfig,
                                                     const GiftBoxRewards* table, int32_t sagaProgress,
                                                     int64_t timestamp);
};
BOOST_DESCRIBE_STRUCT(GiftBoxOperation, (MetaGameOperation), (sourceId))

// Rewards the end of the first tutorial, once.
struct FtueEndOperation : MetaGameOperation {
    FtueEndOperation() : MetaGameOperation(OperationType::FtueEndReward) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(FtueEndOperation, (MetaGameOperation), ())

} // namespace Core::GameShared
