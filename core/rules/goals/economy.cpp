/*
 * Keeps the level's move count and settles prices, purchases and rewards for one attempt. Moves
 * are held here in a Consumable, while other items are checked and paid through the inventory, so
 * most calls first ask IsHeldByLevel which side a type belongs to. Treasure and booster events
 * arrive in OnEvent between Init and Dispose, lead to a reward, and end in GainItem or in an event
 * for other listeners. Reward draws use the engine's shared random, so their number and order are
 * part of what makes a replay match.
 */
#include "core/rules/goals/economy.h"

#include "base/fields.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/fnv_hash32.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/weighted_draw.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/meta/config/economy_configuration.h"
#include "core/meta/managers/i_meta_game_inventory.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>
#include <limits>

namespace Core::GameShared {

using EventType = GameEventManager::EventType;

// A negative cap means no limit. Otherwise the gain is cut to the room left: with a cap of 5 and 3
// held, a gain of 4 becomes 2. The event and the handler get the cut amount, and they are called
// even when it is 0.
void Consumable::Gain(int64_t amount) {
    if (m_cap >= 0) amount = std::min(amount, m_cap - m_amount);
    m_amount += amount;
    m_amountChange += amount;
    // The event carries a pointer to this local, so a listener must copy what it wants to keep.
    const EventData gained{m_type, amount};
    m_gamelogic.EventManager().FireWithParameter(EventType::ConsumablesGained, &gained);
    m_gamelogic.ConsumableActionHandler().Gained(m_type, amount, m_amount);
}

// All or nothing: when too little is held, the amount stays as it was and neither listeners nor
// the handler hear of it.
bool Consumable::Consume(int64_t amount) {
    if (m_amount < amount) return false;
    m_amount -= amount;
    m_amountChange -= amount;
    const EventData consumed{m_type, amount};
    m_gamelogic.EventManager().FireWithParameter(EventType::ConsumablesConsumed, &consumed);
    m_gamelogic.ConsumableActionHandler().Consumed(m_type, amount, m_amount);
    return true;
}

void Consumable::Fill() {
    // A negative cap stands for no limit, so the subtraction below would give a meaningless
    // negative gain.
    DebugUtil::AssertTrue(m_cap >= 0, "Tried to fill a non-capped consumable");
    Gain(m_cap - m_amount);
}

Economy::Economy(Gamelogic& gamelogic, IMetaGameInventory& inventory, const EconomyConfiguration& config,
                 IHardIAPFinder* hardIapFinder)
    : m_gamelogic(gamelogic), m_inventory(inventory), m_config(config), m_hardIapFinder(hardIapFinder),
      m_moves(gamelogic, ConsumableType::Moves, 0) {}

void Economy::Init() {
    m_gamelogic.EventManager().RegisterEventCallback(EventType::TreasureCollected, this);
    m_gamelogic.EventManager().RegisterEventCallback(EventType::BoosterTriggered, this);
}

// Must mirror Init: an event registered there and not removed here would leave the manager with a
// pointer to this object.
void Economy::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(EventType::TreasureCollected, this);
    m_gamelogic.EventManager().UnregisterEventCallback(EventType::BoosterTriggered, this);
}

void Economy::RefillMoves() {
    // Cleared first so that leftover moves don't add to the new turns.
    m_moves.Clear();
    m_moves.Gain(m_gamelogic.LevelConfiguration().turns);
}

int64_t Economy::GetConsumableAmount(const std::string& type) const {
    return IsHeldByLevel(type) ? m_moves.Amount() : m_inventory.GetConsumables(type);
}

// With no moves left Consume refuses, and the count stays at 0.
void Economy::ConsumeMove() { m_moves.Consume(1); }

// Only a move has a price here; other price types throw, which ends the engine instance.
const ConsumableBalance& Economy::GetPrice(PriceType priceType) const {
    if (priceType != PriceType::Move) {
        const auto name = Base::enumerationOf<PriceType>().name(static_cast<int64_t>(priceType));
        throw Exception("Price not found: " + std::string(name));
    }
    return m_config.move;
}

bool Economy::CanConsume(PriceType priceType) const { return CanConsume(GetPrice(priceType)); }

bool Economy::CanConsume(const ConsumableBalance& price) const {
    return IsHeldByLevel(price.type) ? m_moves.Amount() >= price.amount : m_inventory.CanPay(price.type, price.amount);
}

bool Economy::TryConsume(PriceType priceType) { return TryConsume(GetPrice(priceType)); }

bool Economy::TryConsume(const ConsumableBalance& price) {
    if (IsHeldByLevel(price.type)) return m_moves.Consume(price.amount);
    if (!m_inventory.CanPay(price)) return false;
    m_inventory.LoseConsumables(price.type, price.amount);
    return true;
}

const SoftIAP* Economy::GetSoftIAP(const std::string& id) const { return m_config.GetSoftIAP(id); }

// Null both for an unknown product and for one without a price, so CanPurchaseSoftIAP refuses
// either. The pointer leads into the product's own data and is not a copy.
const ConsumableBalance* Economy::GetSoftIAPPrice(const std::string& id) const {
    const SoftIAP* product = GetSoftIAP(id);
    return product && product->price ? &*product->price : nullptr;
}

bool Economy::CanPurchaseSoftIAP(const std::string& id) const {
    const ConsumableBalance* price = GetSoftIAPPrice(id);
    return price && CanConsume(*price);
}

bool Economy::TryPurchaseSoftIAP(const std::string& id) {
    const SoftIAP* product = GetSoftIAP(id);
    if (!product) return false;
    // The inventory decides whether the purchase goes through. Without a bundle nothing is
    // counted, gained or reported.
    const std::optional<ItemBundle> bundle = m_inventory.PurchaseSoftIAP(id);
    if (!bundle) return false;

    if (id == "MoveRefill") {
        // Counted before the event, so the first refill is reported as 1.
        ++m_numMoveRefillPurchases;
        m_gamelogic.EventManager().FireWithParameter(EventType::MoveRefillPurchased, m_numMoveRefillPurchases);
    }
    if (bundle->consumables) GainItems(*bundle->consumables, ConsumableGainType::Paid);
    m_gamelogic.EventManager().FireWithParameter(EventType::SoftIAPPurchased, product);
    m_gamelogic.GridActionHandler().SoftIAPPurchased(id, *product);
    m_gamelogic.GridActionHandler().EndAction();
    return true;
}

// Only announces the purchase: unlike TryPurchaseSoftIAP, it neither asks the inventory nor gains
// the items.
void Economy::OnSoftIAPPurchased(const std::string& id) {
    if (const SoftIAP* product = GetSoftIAP(id)) {
        m_gamelogic.EventManager().FireWithParameter(EventType::SoftIAPPurchased, product);
    }
}

void Economy::OnHardIAPPurchased(const std::string& id) {
    // The finder is optional; without one, or with an unknown id, no event is fired.
    const HardIAP* product = m_hardIapFinder ? m_hardIapFinder->GetHardIAP(id, false) : nullptr;
    if (product) m_gamelogic.EventManager().FireWithParameter(EventType::HardIAPPurchased, product);
}

void Economy::GainItems(const GenericList<ConsumableBalance>& items, ConsumableGainType gainType) {
    for (const ConsumableBalance& item : items) GainItem(item.type, item.amount, gainType);
}

void Economy::GainItem(const std::string& type, int64_t amount, ConsumableGainType) {
    if (IsHeldByLevel(type)) {
        m_moves.Gain(amount);
    } else {
        // No running total is kept here for such items, so the gained amount also stands in as the
        // total.
        m_gamelogic.ConsumableActionHandler().Gained(type, amount, amount);
    }
}

// The first table for the source is used. The result refers into the configuration, and the draw
// advances the engine's random.
const GameplayReward& Economy::DrawGameplayReward(GameplayRewardSource source) {
    const GenericList<GameplayRewardConfig>& tables = m_config.gameplayRewardConfigs;
    const int32_t table = tables.FindIndex([source](const GameplayRewardConfig& t) { return t.source == source; });
    DebugUtil::AssertTrue(table >= 0, "Random gameplay reward not found");

    const GenericList<GameplayReward>& rewards = tables[table].gameplayRewards;
    const auto weight = [](const GameplayReward& reward) { return reward.probability; };
    const int32_t drawn = DrawByWeight(rewards, m_gamelogic.Random(), weight);
    DebugUtil::AssertTrue(drawn >= 0, "Random gameplay reward not found");
    return rewards[drawn];
}

void Economy::GiveGameplayReward(GameplayRewardSource source, int32_t sourceObjectId) {
    const GameplayReward& reward = DrawGameplayReward(source);
    // Drawn after the reward itself, from the same random; swapping the two draws would change
    // replays.
    int64_t amount = reward.RandomizeAmount(m_gamelogic.Random());
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    if (reward.IsConsumable()) {
        GainItem(reward.type, amount, ConsumableGainType::Free);
        report.TreasureCollected(reward.type, amount);
        report.EndAction();
    } else if (reward.IsGameplay()) {
        // Scores are rounded down to whole hundreds: 1250 becomes 1200, and 99 becomes 0.
        if (reward.gameplayType == GameplayRewardType::Score) amount -= amount % 100;
        const GameplayRewardCollectedEventArgs collected{&reward, amount, sourceObjectId};
        m_gamelogic.EventManager().FireWithParameter(EventType::GameplayRewardCollected, &collected);
        // The score is read after the event has fired, not before.
        report.GameplayRewardCollected(reward.gameplayType, reward.tileType, amount, m_gamelogic.GetScore());
        report.EndAction();
    }
}

void Economy::GiveLevelCompleteBoosterCoins(const BoosterComponent& booster) {
    const TileType type = static_cast<const TileInstance*>(booster.Parent())->Type();
    for (const LevelCompleteBooster& entry : m_config.levelCompleteBoosters) {
        if (entry.type != type) continue;
        // Compared in 64 bits before anything changes, so the 32-bit sum can't overflow. With
        // 2147483600 already given there is room for 47, and an entry of 50 throws.
        if (entry.coins > std::numeric_limits<int32_t>::max() - int64_t{m_boosterAmount}) {
            throw Exception("Too many coins for level-complete boosters: " + std::to_string(entry.coins));
        }
        m_boosterAmount += static_cast<int32_t>(entry.coins);
        GainItem(ConsumableType::Coins, entry.coins, ConsumableGainType::Free);
    }
}

// Works from its arguments alone with a random of its own, so the same seed gives the same list
// and the level's random is left untouched.
GenericList<TileType> Economy::RandomizeLevelCompleteBoosters(const EconomyConfiguration& config, int32_t boosterCount,
                                                              int32_t randomSeed) {
    GenericList<TileType> boosters;
    GameRandom random(randomSeed);
    int64_t percentages = 0;
    for (const LevelCompleteBooster& entry : config.levelCompleteBoosters) {
        // Rounds down, and the loop below draws the rest. For 10 boosters at 25 and 75 percent, 2
        // and 7 are guaranteed and one is drawn.
        const int64_t guaranteed = int64_t{boosterCount} * entry.percentage / 100;
        for (int64_t i = 0; i < guaranteed; ++i) boosters.Add(entry.type);
        percentages += entry.percentage;
    }
    // Percentages that are all 0 could never add a booster, so the first check keeps the loop from
    // running forever.
    while (percentages > 0 && boosters.Count() < boosterCount) {
        int32_t drawn = random.Range(0, 100);
        for (const LevelCompleteBooster& entry : config.levelCompleteBoosters) {
            if (drawn < entry.percentage) {
                boosters.Add(entry.type);
                break;
            }
            // Walks the entries as adjoining ranges: with 25 and 75 percent, a draw of 30 misses
            // the first, becomes 5 and hits the second. If the percentages sum to less than 100, a
            // draw can pass them all, and the outer loop draws again.
            drawn -= entry.percentage;
        }
    }
    // The guaranteed boosters were added grouped by type.
    boosters.Shuffle(random);
    return boosters;
}

void Economy::OnEvent(const GameEventManager::Event& event) {
    if (event.Type == EventType::TreasureCollected) {
        const auto* treasure = event.Get<const TreasureCollectedEventArgs*>();
        // Each event type has its own payload, and the type asked of Get must match it.
        GiveGameplayReward(treasure->source, treasure->sourceObjectId);
    } else if (event.Type == EventType::BoosterTriggered && m_gamelogic.IsRunningLevelComplete()) {
        GiveLevelCompleteBoosterCoins(*event.Get<BoosterComponent*>());
    }
}

// Of the economy's own state, only the moves enter the hash; the refill count and the booster
// coins do not.
void Economy::Hash(FNVHash32& hash) const { hash.InputLong(m_moves.Amount()); }

} // namespace Core::GameShared
