#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/system_dependency_manager.h"
#include "client/services/analytics/analytics.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/state/consumable_state.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

// How much of a consumable the player holds, and whether a price can be paid. It has no amounts of its own and takes
// nothing: who sells does that. Every use and gain is reported through it.
class InventorySystem : public Kesmar::SingletonBehaviour<InventorySystem, Kesmar::SingletonScopeGame>, public ISystem {
public:
    using Balances = GenericList<ConsumableBalance>;
    using Summary = Core::GameShared::ConsumableConsumptionSummary;
    using GainType = Core::GameShared::ConsumableGainType;
    using UseTarget = Analytics::CurrencyUseTarget;
    using GainAction = Analytics::CurrencyGainAction;
    using GainSource = Analytics::CurrencyGainSource;

    using LogDelegate = std::function<void()>; // reports the purchase; to be called once it is paid
    using OnSuccess = std::function<void(const LogDelegate& log)>;
    using OnFailure = std::function<void(bool hasFailed)>;

    void OnAwake() override;
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override { gate.InitializeFinished(); }

    // In a level that has not ended, what the level counts; energy is always that of the player.
    std::int64_t GetAmount(const std::string& type) const;
    bool HasEnergy() const;

    // When the player can pay: `onFailure(false)`, then `onSuccess`. Otherwise it offers the energy or the item that is
    // missing, and calls `onFailure(true)`. After energy has been bought there, the same purchase is tried again.
    void TryPurchase(Balances price, UseTarget target, std::int64_t amountToGain, Analytics::ShopOpenSource source,
                     std::string detail, OnSuccess onSuccess, OnFailure onFailure = {});
    void TryPurchase(const ConsumableBalance& price, UseTarget target, std::int64_t amountToGain,
                     Analytics::ShopOpenSource source, std::string detail, OnSuccess onSuccess,
                     OnFailure onFailure = {});

    void LogItemUse(const ConsumableBalance& price, const Summary& summary, UseTarget target);
    void LogPurchase(const ConsumableBalance& price, const Summary& summary, UseTarget target,
                     std::int64_t amountToGain, const std::string& detail);
    void LogPurchase(const Balances& price, const std::vector<Summary>& summaries, UseTarget target,
                     std::int64_t amountToGain, const std::string& detail);
    void LogGained(const ConsumableBalance& item, GainType gainType, GainAction action, GainSource source,
                   const std::string& detail);
    void LogGained(const Balances& items, GainType gainType, GainAction action, GainSource source,
                   const std::string& detail);
    // Throws for a kind of bundle that analytics has no source for.
    void LogGained(const Balances& items, GainType gainType, GainAction action, ItemBundle::SourceType sourceType,
                   const std::string& detail);

    void NotifyConsumablesUpdated();

private:
    struct PurchaseAttempt;

    void Try(const std::shared_ptr<PurchaseAttempt>& attempt);
    void OfferWhatIsMissing(const ConsumableBalance& price, const std::shared_ptr<PurchaseAttempt>& attempt);

    std::optional<SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(InventorySystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
