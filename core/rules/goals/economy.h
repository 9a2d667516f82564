#pragma once

#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/event_args.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

enum class TileType : int32_t;
struct EconomyConfiguration;
struct SoftIAP;
class BoosterComponent;
class FNVHash32;
class Gamelogic;
class IHardIAPFinder;
class IMetaGameInventory;

// Something countable that the level itself holds. Every change is reported and fired as an event.
class Consumable {
public:
    using EventData = ConsumableEventData;

    // A cap below 0 is none.
    Consumable(Gamelogic& gamelogic, const std::string& type, int64_t amount, int64_t cap = -1)
        : m_gamelogic(gamelogic), m_type(type), m_amount(amount), m_cap(cap) {}

    const std::string& Type() const { return m_type; }
    int64_t Cap() const { return m_cap; }
    int64_t Amount() const { return m_amount; }
    int64_t AmountChangeSinceStart() const { return m_amountChange; }
    bool IsCapped() const { return m_cap >= 0 && m_amount >= m_cap; }

    // Up to the cap.
    void Gain(int64_t amount);
    // False, and nothing happens, when less is left.
    bool Consume(int64_t amount);
    void Fill();
    void Clear() { Consume(m_amount); }

private:
    Gamelogic& m_gamelogic;
    std::string m_type;
    int64_t m_amount;
    int64_t m_cap;
    int64_t m_amountChange = 0;
};

// The player's consumables as one play of a level sees them. The level holds "Moves"; everything else is
// read from and paid by the player's inventory, and gains of it are only reported.
class Economy : public GameEventManager::IEventListener {
public:
    using TreasureCollectedEventArgs = GameShared::TreasureCollectedEventArgs;
    using GameplayRewardCollectedEventArgs = GameShared::GameplayRewardCollectedEventArgs;

    Economy(Gamelogic& gamelogic, IMetaGameInventory& inventory, const EconomyConfiguration& config,
            IHardIAPFinder* hardIapFinder);
    void Init();
    void Dispose();

    const EconomyConfiguration& Config() const { return m_config; }
    // Coins paid for the boosters fired after the level was won.
    int32_t BoosterAmount() const { return m_boosterAmount; }

    void RefillMoves();
    int64_t GetConsumableAmount(const std::string& type) const;
    void ConsumeMove();

    const ConsumableBalance& GetPrice(PriceType priceType) const;
    bool CanConsume(PriceType priceType) const;
    bool CanConsume(const ConsumableBalance& price) const;
    bool TryConsume(PriceType priceType);
    bool TryConsume(const ConsumableBalance& price);

    // None for an unknown product, which cannot be bought either.
    const SoftIAP* GetSoftIAP(const std::string& id) const;
    const ConsumableBalance* GetSoftIAPPrice(const std::string& id) const;
    bool CanPurchaseSoftIAP(const std::string& id) const;
    bool TryPurchaseSoftIAP(const std::string& id);
    // Purchases made outside the level, which the level only hears of.
    void OnSoftIAPPurchased(const std::string& id);
    void OnHardIAPPurchased(const std::string& id);

    void GainItems(const GenericList<ConsumableBalance>& items, ConsumableGainType gainType);
    void GainItem(const std::string& type, int64_t amount, ConsumableGainType gainType);
    void GiveGameplayReward(GameplayRewardSource source, int32_t sourceObjectId);
    void GiveLevelCompleteBoosterCoins(const BoosterComponent& booster);
    // The boosters that leftover moves turn into; may hold more than asked for.
    static GenericList<TileType> RandomizeLevelCompleteBoosters(const EconomyConfiguration& config,
                                                                int32_t boosterCount, int32_t randomSeed);

    void OnEvent(const GameEventManager::Event& event) override;
    void Hash(FNVHash32& hash) const;

private:
    const GameplayReward& DrawGameplayReward(GameplayRewardSource source);
    bool IsHeldByLevel(const std::string& type) const { return type == m_moves.Type(); }

    Gamelogic& m_gamelogic;
    IMetaGameInventory& m_inventory;
    const EconomyConfiguration& m_config;
    IHardIAPFinder* m_hardIapFinder;
    Consumable m_moves;
    int32_t m_numMoveRefillPurchases = 0;
    int32_t m_boosterAmount = 0;
};

} // namespace Core::GameShared
