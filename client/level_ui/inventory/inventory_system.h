#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/services/analytics.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/state/consumable_state.h"

#include <functional>

namespace Dunmere {

// What the player has and can pay. Nothing that is used or bought is reported yet, and of the offers that follow a
// price that is too high there is only the one for energy.
class InventorySystem : public Kesmar::SingletonBehaviour<InventorySystem, Kesmar::SingletonScopeGame> {
public:
    using Prices = GenericList<ConsumableBalance>;

    // In a level that has not ended, what the level counts; energy is always that of the player.
    std::int64_t GetAmount(const std::string& type) const;
    bool HasEnergy() const;

    // Whether the player can pay. It takes nothing: that is up to who sells. A failure (true) may be followed by a
    // success, when the player gets energy in the popup.
    void TryPurchase(Prices prices, std::function<void()> onSuccess, std::function<void(bool)> onFailure = {});

    // Reports that something was used that the player had paid for.
    void LogItemUse(const ConsumableBalance&, const Core::GameShared::ConsumableConsumptionSummary&,
                    Analytics::CurrencyUseTarget) {}

private:
    BOOST_DESCRIBE_CLASS(InventorySystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
