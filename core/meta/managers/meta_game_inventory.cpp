/*
 * Holds the rules for the player's balances, prices, purchases and bundles, working on the
 * consumable states kept in the host. Energy is changed directly in its state, together with a
 * timer and the time of the last step; deposits and withdrawals of other types go through the
 * operation manager. Payments first check the balance, which for energy means catching up with the
 * clock, and then take the amount. Claiming a bundle checks its consumables before the operation
 * is applied.
 */
#include "core/meta/managers/meta_game_inventory.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"

#include <algorithm>

namespace Core::GameShared {

MetaGameInventory::MetaGameInventory(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_logger(metaGame.Logger()),
      m_masterConfig(m_state.MasterConfig()) {}

ConsumableState& MetaGameInventory::State(const std::string& type) const {
    return InventoryOperation::GetOrCreateConsumableState(m_state, type);
}

// Energy. What changes it reads the state itself: asking for the amount brings energy up to date, and with a stopped
// timer that would fill it.

int64_t MetaGameInventory::UpdateEnergy() {
    const EconomyConfiguration& economy = m_masterConfig->economyConfig;
    const Base::Date now = m_state.Now();
    // After the clock is set back, the next step would otherwise be further away than one
    // interval.
    if (m_state.LastEnergySpent > now) {
        m_state.LastEnergySpent = now;
        m_logger.LogError("Last energy spent was in the future");
    }

    const int64_t max = m_metaGame.MaxEnergy();
    const int64_t held = State(ConsumableType::Energy).Amount();
    // A stopped timer stands for full energy, so whatever amount is held gives way to the maximum.
    int64_t energy = max;
    if (m_state.IsEnergyTimerRunning) {
        energy = std::max<int64_t>(held, 0);
        // Without a time to wait, the steps would only count up to the full amount.
        if (economy.energyRegenSeconds <= 0 && economy.energyRegenAmount > 0) energy = max;
        // Each pass grants one step that is due. With a maximum of 5, 2 held, 1 per 600 seconds
        // and 1500 seconds gone, two steps give 4.
        while (energy < max && economy.energyRegenAmount > 0 && NextEnergyTime() <= now) {
            m_logger.Log("Regenerated energy");
            energy = BoundedSum(energy, economy.energyRegenAmount);
            // The time moves by one interval and not to the present, so waiting time already
            // served is kept: in the example 300 seconds still count towards the next step. It
            // also brings the loop to its end.
            m_state.LastEnergySpent = NextEnergyTime();
        }
        // The last step may overshoot when it grants more than is missing, so the amount is cut to
        // the maximum.
        if (energy >= max) {
            energy = max;
            StopEnergyTimer();
            m_logger.Log("Energy full, stopping timer");
        }
    }
    // Writing back through SetConsumables does not recurse, because its energy branch works on the
    // state without asking for the up-to-date amount.
    if (energy != held) {
        m_logger.Log("Updated energy: " + std::to_string(energy));
        SetConsumables(ConsumableType::Energy, energy, ConsumableGainType::Free);
    }
    return energy;
}

// Has a meaning only while the timer runs, since stopping the timer clears the time it is based
// on.
Base::Date MetaGameInventory::NextEnergyTime() const {
    return m_state.LastEnergySpent + m_masterConfig->economyConfig.energyRegenSeconds * Base::Second;
}

void MetaGameInventory::StopEnergyTimer() {
    m_state.LastEnergySpent = {};
    m_state.IsEnergyTimerRunning = false;
}

void MetaGameInventory::TakeEnergy(int64_t amount) {
    // Steps that are due are granted first, so they count towards what can be taken.
    if (UpdateEnergy() < amount) return;
    ConsumableState& energy = State(ConsumableType::Energy);
    energy.Consume(amount);
    // A running timer keeps its start, so spending again does not put off the next step.
    if (energy.Amount() >= m_metaGame.MaxEnergy() || m_state.IsEnergyTimerRunning) return;
    m_state.LastEnergySpent = m_state.Now();
    // Without the running timer, the next update would bring the energy just taken back to the
    // maximum.
    m_state.IsEnergyTimerRunning = true;
    m_logger.Log("Started energy timer with energy: " + std::to_string(energy.Amount()));
}

void MetaGameInventory::GiveEnergy(int64_t amount, ConsumableGainType gainType) {
    const int64_t max = m_metaGame.MaxEnergy();
    // Only the gap is filled: with a maximum of 5 and 4 held, giving 3 adds 1. The update inside
    // also settles the timer before the state is changed.
    amount = std::min(amount, BoundedDifference(max, UpdateEnergy()));
    if (amount <= 0) return;
    ConsumableState& energy = State(ConsumableType::Energy);
    energy.Gain(amount, gainType);
    if (energy.Amount() < max) return;
    StopEnergyTimer();
    m_logger.Log("Energy full after give, stopping timer");
}

void MetaGameInventory::RefillEnergy(ConsumableGainType gainType) {
    // The gap is worked out here, and GiveEnergy then adds it and stops the timer.
    GiveEnergy(BoundedDifference(m_metaGame.MaxEnergy(), UpdateEnergy()), gainType);
}

void MetaGameInventory::AddEnergyULTime(int64_t minutes) { AddULTime(ConsumableType::Energy, minutes); }

void MetaGameInventory::AddULTime(const std::string& type, int64_t minutes) {
    State(type).AddInifiniteTimeMin(minutes);
}

// Balances

std::shared_ptr<ConsumableState> MetaGameInventory::GetConsumableState(const std::string& type, bool createIfMissing) {
    // The call is made for its side effect: it creates the entry that the search below then finds.
    if (createIfMissing) State(type);
    if (!m_state.Consumables) return nullptr;
    return m_state.Consumables->Find(
        [&](const std::shared_ptr<ConsumableState>& state) { return state->type == type; });
}

int64_t MetaGameInventory::GetConsumables(const std::string& type) {
    // Reading energy can change the state, as steps that are due are granted and the timer may
    // stop.
    if (type == ConsumableType::Energy) return UpdateEnergy();
    // Other types without an entry count as 0, and asking for them creates none.
    const auto state = GetConsumableState(type, false);
    return state ? state->Amount() : 0;
}

int64_t MetaGameInventory::GainConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType) {
    if (type == ConsumableType::Energy) {
        State(type).Gain(amount, gainType);
    } else {
        // Comes before the deposit, so an undefined type throws while the balance is still
        // unchanged.
        ActivateConsumableTemporaryEffect(type, amount);
        m_metaGame.OperationManager().Apply<InventoryDepositOperation>(type, amount, gainType);
    }
    // For energy this read applies the maximum again. With a maximum of 5 and a running timer, 4
    // held plus 3 gained comes back as 5, and the timer stops.
    return GetConsumables(type);
}

void MetaGameInventory::LoseConsumables(const std::string& type, int64_t amount) {
    if (type == ConsumableType::Energy) {
        State(type).Consume(amount);
    } else {
        m_metaGame.OperationManager().Apply<InventoryWithdrawOperation>(type, amount);
    }
}

void MetaGameInventory::SetConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType) {
    if (amount < 0) {
        throw Exception("Trying to set negative consumable balance: " + type + ", amount: " + std::to_string(amount));
    }
    ConsumableState& state = State(type);
    // The target becomes a difference, because states and operations take only gains and losses.
    // From a balance of 30, a target of 50 deposits 20 and a target of 10 withdraws 20; an equal
    // target applies no operation.
    const int64_t delta = BoundedDifference(amount, state.Amount());
    if (type == ConsumableType::Energy) {
        if (delta < 1) {
            state.Consume(BoundedDifference<int64_t>(0, delta));
        } else {
            state.Gain(delta, gainType);
        }
    } else if (delta > 0) {
        ActivateConsumableTemporaryEffect(type, delta);
        m_metaGame.OperationManager().Apply<InventoryDepositOperation>(type, delta, gainType);
    } else if (delta < 0) {
        // The negation cannot overflow: the target is at least 0, so the difference is never below
        // -INT64_MAX.
        m_metaGame.OperationManager().Apply<InventoryWithdrawOperation>(type, -delta);
    }
    m_logger.Log("Set consumable " + type + ": " + std::to_string(amount));
}

const ConsumableConfig* MetaGameInventory::FindConsumable(const std::string& type) const {
    return m_masterConfig->economyConfig.FindConsumable(type);
}

void MetaGameInventory::ActivateConsumableTemporaryEffect(const std::string& type, int64_t amount) {
    // Amounts of 0 or less return before the type is checked, so they do not throw even for an
    // undefined type.
    if (amount <= 0) return;
    if (!FindConsumable(type)) throw Exception("Missing consumable: " + type);
    UpdateEnergy();
}

// Prices

static std::string PriceText(const ConsumableBalance& price, int64_t balance) {
    return price.ToString() + " -- bal: " + std::to_string(balance);
}

bool MetaGameInventory::CanPay(const ConsumableBalance& price) {
    // Unlimited time is looked at before the balance, and the search creates no entry for a type
    // the player never had.
    const auto state = GetConsumableState(price.type, false);
    if (state && state->IsUnlimited()) return true;
    const int64_t balance = GetConsumables(price.type);
    if (balance >= price.amount) return true;
    m_logger.Log("Cannot pay: " + PriceText(price, balance));
    return false;
}

bool MetaGameInventory::CanPay(const GenericList<ConsumableBalance>& prices) {
    GenericList<ConsumableBalance> sums = prices;
    // Entries of one type must be judged by their sum. With a balance of 100, two prices of 60
    // each pass alone, but together they need 120. An empty list can always be paid.
    MetaGameRewardManager::MergeDuplicates(sums);
    return std::all_of(sums.begin(), sums.end(), [this](const ConsumableBalance& sum) { return CanPay(sum); });
}

bool MetaGameInventory::Pay(const ConsumableBalance& price) {
    if (!CanPay(price)) return false;
    // Energy is paid through TakeEnergy because that also starts the timer, while LoseConsumables
    // only lowers the amount.
    if (price.type == ConsumableType::Energy) {
        TakeEnergy(price.amount);
    } else {
        LoseConsumables(price.type, price.amount);
    }
    return true;
}

bool MetaGameInventory::Pay(const GenericList<ConsumableBalance>& prices) {
    // The whole list is checked before the first part is taken, so a total that is too high costs
    // nothing.
    if (!CanPay(prices)) return false;
    for (const ConsumableBalance& price : prices) {
        if (Pay(price)) continue;
        m_logger.Log("Can't pay part of price: " + PriceText(price, GetConsumables(price.type)));
        return false;
    }
    return true;
}

// Purchases and bundles

bool MetaGameInventory::CanPurchaseSoftIAP(const std::string& productId) {
    const SoftIAP* product = m_masterConfig->economyConfig.GetSoftIAP(productId);
    // A product without a price cannot be bought, here as in PurchaseSoftIAP.
    return product && product->price && CanPay(*product->price);
}

std::optional<ItemBundle> MetaGameInventory::PurchaseSoftIAP(const std::string& productId) {
    const SoftIAP* product = m_masterConfig->economyConfig.GetSoftIAP(productId);
    if (!product) throw MetaGameException(404, "Soft IAP missing: " + productId);
    // Too low a balance is an ordinary outcome and gives an empty result, while an unknown product
    // throws.
    if (!product->price || !CanPay(*product->price)) return {};
    m_metaGame.OperationManager().Apply<SoftIAPPurchaseOperation>(productId);
    return ItemBundle{.id = productId, .source = ItemBundle::SourceType::SoftIAP, .consumables = product->items};
}

GenericList<const SoftIAP*> MetaGameInventory::GetConsumableInventoryIAPs(const std::string& type) const {
    GenericList<const SoftIAP*> products;
    for (const SoftIAP& product : m_masterConfig->economyConfig.iapItemConfig.inventoryPackages) {
        const auto isWanted = [&](const ConsumableBalance& item) { return item.type == type; };
        // The pointers lead into the master configuration and are valid only as long as it lives.
        if (product.items.FindIndex(isWanted) >= 0) products.Add(&product);
    }
    return products;
}

std::shared_ptr<ItemBundle> MetaGameInventory::GetBundle(const std::string& bundleId) const {
    return MetaGameRewardManager::GetBundle(m_state, bundleId);
}

static auto IsFrom(ItemBundle::SourceType source) {
    // The source is captured by value, since the predicate outlives this call.
    return [source](const std::shared_ptr<ItemBundle>& bundle) { return bundle->source == source; };
}

std::shared_ptr<ItemBundle> MetaGameInventory::GetBundle(ItemBundle::SourceType source) const {
    return m_state.Bundles.Find(IsFrom(source));
}

GenericList<std::shared_ptr<ItemBundle>> MetaGameInventory::GetBundles(ItemBundle::SourceType source) const {
    return m_state.Bundles.FindAll(IsFrom(source));
}

std::shared_ptr<ItemBundle> MetaGameInventory::ClaimBundle(const std::string& bundleId) {
    // This shared pointer keeps the bundle alive for the caller after the claim has removed it
    // from the state.
    const auto bundle = GetBundle(bundleId);
    if (!bundle) throw Exception("Trying to claim non-existing bundle: " + bundleId);
    if (bundle->consumables) {
        // All types are checked before anything is claimed, so an undefined one throws and leaves
        // the bundle waiting.
        for (const ConsumableBalance& consumable : *bundle->consumables)
            ActivateConsumableTemporaryEffect(consumable.type, consumable.amount);
    }
    if (bundle->source == ItemBundle::SourceType::HardIAP) m_state.LastPurchaseTime = m_state.Now();
    // The id may be the bundle's own, which goes with it.
    m_metaGame.OperationManager().Apply<ClaimItemBundleOperation>(std::string(bundleId));
    return bundle;
}

} // namespace Core::GameShared
