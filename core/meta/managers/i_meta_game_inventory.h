#pragma once

#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/purchases.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

struct ConsumableState;

// The player's consumables as a level sees them.
class IMetaGameInventory {
public:
    virtual ~IMetaGameInventory() = default;

    virtual void GainConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType) = 0;
    virtual void LoseConsumables(const std::string& type, int64_t amount) = 0;
    // 0 for a type that the player never held.
    virtual int64_t GetConsumables(const std::string& type) = 0;
    virtual std::shared_ptr<ConsumableState> GetConsumableState(const std::string& type, bool createIfMissing) = 0;
    virtual bool CanPay(const std::string& type, int64_t amount) = 0;
    virtual bool CanPay(const ConsumableBalance& price) = 0;
    virtual bool CanPay(const GenericList<ConsumableBalance>& prices) = 0;
    // Takes the price. The caller puts what the bundle holds to use; nothing when the player cannot pay.
    virtual std::optional<ItemBundle> PurchaseSoftIAP(const std::string& productId) = 0;
    virtual void ActivateConsumables() = 0;
};

// Looks up the products that are sold for real money.
class IHardIAPFinder {
public:
    virtual ~IHardIAPFinder() = default;

    virtual const HardIAP* GetHardIAP(const std::string& productId, bool isCheatShop) = 0;
};

} // namespace Core::GameShared
