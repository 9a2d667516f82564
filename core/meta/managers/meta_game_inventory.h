#pragma once

#include "base/date.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/purchases.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
class MetaGameLogger;
struct ConsumableConfig;
struct ConsumableState;

// Keeps the player's consumables. All changes are operations, but for energy and unlimited time: these belong to the
// device.
//
// Energy comes back by steps while its timer runs; while the timer stands, the player has exactly the maximum.
class MetaGameInventory {
public:
    explicit MetaGameInventory(MetaGame& metaGame);

    // Energy with what has come back until now.
    int64_t UpdateEnergy();
    Base::Date NextEnergyTime() const;
    void GiveEnergy(int64_t amount, ConsumableGainType gainType); // up to the maximum
    void TakeEnergy(int64_t amount);                              // nothing when there is less
    void RefillEnergy(ConsumableGainType gainType);
    void AddEnergyULTime(int64_t minutes);
    void AddULTime(const std::string& type, int64_t minutes);

    std::shared_ptr<ConsumableState> GetConsumableState(const std::string& type, bool createIfMissing);
    int64_t GetConsumables(const std::string& type);
    int64_t GainConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType); // the new balance
    void LoseConsumables(const std::string& type, int64_t amount);
    void SetConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType);
    const ConsumableConfig* FindConsumable(const std::string& type) const;

    // A consumable that is unlimited now can pay any price.
    bool CanPay(const ConsumableBalance& price);
    bool CanPay(const std::string& type, int64_t amount) { return CanPay(ConsumableBalance(type, amount)); }
    bool CanPay(const GenericList<ConsumableBalance>& prices);
    bool Pay(const ConsumableBalance& price);
    bool Pay(const std::string& type, int64_t amount) { return Pay(ConsumableBalance(type, amount)); }
    bool Pay(const GenericList<ConsumableBalance>& prices);

    bool CanPurchaseSoftIAP(const std::string& productId);
    std::optional<ItemBundle> PurchaseSoftIAP(const std::string& productId);
    GenericList<const SoftIAP*> GetConsumableInventoryIAPs(const std::string& type) const;

    // Bundles that wait to be claimed.
    std::shared_ptr<ItemBundle> GetBundle(const std::string& bundleId) const;
    std::shared_ptr<ItemBundle> GetBundle(ItemBundle::SourceType source) const; // the first
    GenericList<std::shared_ptr<ItemBundle>> GetBundles(ItemBundle::SourceType source) const;
    std::shared_ptr<ItemBundle> ClaimBundle(const std::string& bundleId);

    // Checks that the type is defined, and brings energy up to date.
    void ActivateConsumableTemporaryEffect(const std::string& type, int64_t amount);
    void ActivateConsumables() {} // no consumable needs activating

private:
    ConsumableState& State(const std::string& type) const;
    void StopEnergyTimer();

    MetaGame& m_metaGame;
    MetaGameHost& m_state;
    MetaGameLogger& m_logger;
    std::shared_ptr<const MasterConfiguration> m_masterConfig;
};

} // namespace Core::GameShared
