#pragma once

#include "core/board/config/objective.h"
#include "core/board/model/game_component.h"
#include "core/board/runtime/enum_dictionary.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>

namespace Core::GameShared {

class BoosterChainResolver;
class DamageRandomComponent;

// Eats collected tiles of one kind after another. Each time it has had enough, its tile hits random cells.
class ConsumerComponent final : public GameComponent {
public:
    static constexpr const char* DAMAGE_RANDOM_PERCENTAGE_KEY = "damageRandomPercentage";

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void SetGroupedTileType(const GroupedTileType& groupedTile) override;
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void OnMessage(Gamelogic* gamelogic, MessageType messageType) override;
    ComponentType GetComponentType() const override { return ComponentType::Consumer; }

    const GenericList<Objective>& Targets() const { return m_targets; }
    void SetTargets(const GenericList<Objective>& targets) { m_targets = targets; }
    // What it eats now, none without targets.
    const Objective* Target() const;
    // How much of it is still missing.
    int32_t Counter() const { return m_counter; }
    void DecrementCounter(int32_t amount) { m_counter -= amount; }

    void SetTarget(Gamelogic* gamelogic, int32_t index);
    void TargetCompleted(Gamelogic* gamelogic);

private:
    GenericList<Objective> m_targets;
    int32_t m_targetIndex = 0;
    int32_t m_counter = 0;
    DamageRandomComponent* m_damageRandomComponent = nullptr;
    GenericList<int32_t> m_damagePercentages; // for each opening in turn; the last one repeats
    int32_t m_damagePercentageIndex = 0;
};

// Hands every collected tile to the consumer that is nearest to its goal, and opens those that have had enough once
// the cascade is over.
class ConsumerControl final : public GameEventManager::IEventListener {
public:
    explicit ConsumerControl(Gamelogic& gamelogic);
    void Dispose();

    // Files the consumer under the tile type that it eats now, or takes it out there.
    void ConsumerCreated(ConsumerComponent* consumer);
    void ConsumerDisposed(ConsumerComponent* consumer);

    bool HasConsumer(TileType type) const;
    // What all consumers of the type still miss.
    int32_t GetConsumerTypeHitpoints(TileType type) const;
    void OnEvent(const GameEventManager::Event& event) override;

private:
    static TileType EatenType(const ConsumerComponent& consumer);
    const GenericList<ConsumerComponent*>* FindConsumers(TileType type) const;
    void Collect(const TileInstance& tile);
    ConsumerComponent* GetTargetConsumer(const TileInstance& tile) const;
    void CollectConsumers();

    Gamelogic& m_gamelogic;
    EnumDictionary<TileType, GenericList<ConsumerComponent*>> m_consumers; // by what they eat
    GenericList<ConsumerComponent*> m_finishedConsumers;                   // in the order in which they had enough
};

} // namespace Core::GameShared
