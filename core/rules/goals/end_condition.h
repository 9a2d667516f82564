#pragma once

#include "core/board/config/objective.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/event_args.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

enum class LayerType : int32_t;
enum class MatchGroup : int32_t;
enum class TileType : int32_t;
struct LevelConfiguration;
struct StaticConfiguration;
class Economy;
class FNVHash32;
class Gamelogic;
class Grid;
class LayerInstance;
class TileInstance;

// How far a count has come towards its target.
struct ConditionStatus {
    int64_t target = 0;
    int64_t current = 0;
};

// How far one objective has come.
struct ObjectiveStatus : ConditionStatus {
    ObjectiveType type{};
};

// One of the things that decide whether a level is won or lost. Counts what the engine tells it.
class EndCondition {
public:
    virtual ~EndCondition() = default;

    virtual bool IsCompleted() const { return true; }
    virtual bool IsFailed() const { return false; }
    virtual void ScoreAdded(int64_t) {}
    virtual void TurnConsumed() {}
    virtual void TurnsAdded(int32_t) {}
    virtual void TileDamaged(TileInstance*) {}
    virtual void TileCollected(TileInstance*) {}
    virtual void LayerCollected(LayerInstance*) {}
    virtual void LayerCreated(LayerInstance*) {}
    virtual void Hash(FNVHash32&) const {}
    // Stops counting for good; a group that ends before its level must be told.
    virtual void Dispose() {}
};

// Conditions that must all hold. The conditions live in the level's heap.
class EndConditionGroup : public EndCondition {
public:
    const GenericList<EndCondition*>& List() const { return m_endConditions; }
    void Add(EndCondition* condition);
    // Counts the targets that are to be counted and writes them into the objectives.
    void AddObjectives(GenericList<Objective>& objectives, Gamelogic& gamelogic);

    static void AutoCountObjectives(Gamelogic& gamelogic, Objective& objective);
    // Counts without a running engine, as the popup before a level does.
    static void AutoCountObjectives(Objective& objective, const LevelConfiguration& level,
                                    const StaticConfiguration& staticConfig);
    static void AutoCountObjectives(Gamelogic* gamelogic, Objective& objective, const LevelConfiguration& level,
                                    const StaticConfiguration& staticConfig);
    // Cells of a live board that carpet of this type has yet to reach.
    static int32_t CountSpreadObjectives(Gamelogic& gamelogic, const Grid& grid, LayerType layerType);

    // The first condition of a class or of one derived from it.
    template<class T> T* Find() const {
        for (EndCondition* condition : m_endConditions) {
            if (T* found = dynamic_cast<T*>(condition)) return found;
        }
        return nullptr;
    }
    template<class T> GenericList<T*> FindAll() const {
        GenericList<T*> all;
        for (EndCondition* condition : m_endConditions) {
            if (T* found = dynamic_cast<T*>(condition)) all.Add(found);
        }
        return all;
    }

    bool IsCompleted() const override;
    bool IsFailed() const override;
    void ScoreAdded(int64_t amount) override;
    void TurnConsumed() override;
    void TurnsAdded(int32_t turns) override;
    void TileDamaged(TileInstance* tile) override;
    void TileCollected(TileInstance* tile) override;
    void LayerCollected(LayerInstance* layer) override;
    void LayerCreated(LayerInstance* layer) override;
    void Hash(FNVHash32& hash) const override;
    void Dispose() override;

private:
    GenericList<EndCondition*> m_endConditions;
};

// A condition that is met when a count reaches its target.
class CountableCondition : public EndCondition {
public:
    explicit CountableCondition(int32_t target) : m_target(target) {}

    int64_t GetTargetAmount() const { return m_target; }
    int64_t GetCurrentAmount() const { return m_current; }
    bool IsCompleted() const override { return m_current >= m_target; }

protected:
    int64_t m_target;
    int64_t m_current = 0;
};

// The progress of one objective of the level or of a hidden area.
class ObjectiveCondition : public CountableCondition {
public:
    // The condition that counts this objective, made in the level's heap.
    static ObjectiveCondition* Create(const Objective& objective, Gamelogic& gamelogic);

    ObjectiveCondition(const Objective& objective, Gamelogic& gamelogic);

    GameShared::ObjectiveType ObjectiveType() const { return m_objective.type; }
    // Always the same record, brought up to date: copy it to keep it.
    const ObjectiveStatus& GetStatus();
    void ObjectiveUpdated();
    void Hash(FNVHash32& hash) const override;

protected:
    void Add(int64_t amount);

    Objective m_objective;
    Gamelogic& m_gamelogic;
    GameEventManager& m_eventManager;
    ObjectiveStatus m_status;
};

// Counts items of the board by their objective values, or, when the rules are set so, all score instead.
class ItemCondition : public ObjectiveCondition {
public:
    using ObjectiveCondition::ObjectiveCondition;

    void ScoreAdded(int64_t amount) override;

protected:
    bool CountsItems() const;
};

// Met when enough tiles of a type are collected.
class CollectTileCondition : public ItemCondition {
public:
    CollectTileCondition(const Objective& objective, Gamelogic& gamelogic, TileType type);

    static bool IsMatchable(TileType type);

    void TileDamaged(TileInstance* tile) override;
    void TileCollected(TileInstance* tile) override;

private:
    bool Counts(const TileInstance& tile) const;

    TileType m_type;
    MatchGroup m_group;
};

// Met when enough layers of a type are collected.
class CollectLayerCondition : public ItemCondition {
public:
    CollectLayerCondition(const Objective& objective, Gamelogic& gamelogic, LayerType type)
        : ItemCondition(objective, gamelogic), m_type(type) {}

    void LayerCollected(LayerInstance* layer) override;

private:
    LayerType m_type;
};

// Counts the pieces of a layer that spreads over the board.
class SpreadLayerCondition : public ItemCondition {
public:
    SpreadLayerCondition(const Objective& objective, Gamelogic& gamelogic, LayerType type)
        : ItemCondition(objective, gamelogic), m_type(type) {}

    void LayerCreated(LayerInstance* layer) override;

private:
    LayerType m_type;
};

// Met when the score reaches a target.
class CollectScoreCondition : public ObjectiveCondition {
public:
    using ObjectiveCondition::ObjectiveCondition;

    void SetTarget(int64_t target) { m_target = target; }
    void ScoreAdded(int64_t amount) override;
};

// Counts what board mechanics announce by themselves.
class EventObjectiveCondition : public ObjectiveCondition, public GameEventManager::IEventListener {
public:
    using EventArgs = IncrementObjectiveEventArgs;

    EventObjectiveCondition(const Objective& objective, Gamelogic& gamelogic);

    void OnEvent(const GameEventManager::Event& event) override;
    void Dispose() override;
};

// Watches a consumable that the player may run out of.
class ConsumableCondition : public EndCondition {
public:
    enum class ConditionType : int32_t {
        Fail = 0,
        Complete = 1,
    };

    ConsumableCondition(const Economy& economy, const std::string& consumableType, ConditionType conditionType)
        : m_economy(economy), m_consumableType(consumableType), m_conditionType(conditionType) {}

    // Nothing is left.
    bool IsReached() const;
    bool IsCompleted() const override { return m_conditionType == ConditionType::Fail || IsReached(); }
    bool IsFailed() const override { return m_conditionType == ConditionType::Fail && IsReached(); }

private:
    const Economy& m_economy;
    std::string m_consumableType;
    ConditionType m_conditionType;
};

// Watches the moves left.
class LevelFailCondition : public ConsumableCondition {
public:
    LevelFailCondition(const Economy& economy, ConditionType conditionType);
};

} // namespace Core::GameShared
