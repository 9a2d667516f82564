/*
 * Turns a level's objectives into conditions that count progress, and lets a group of them answer
 * as one whether the level is won or lost. What happens on the board is passed to the group, which
 * hands it to its conditions; one that recognises its item raises its count and fires
 * ObjectiveUpdated. Event objectives subscribe to the event manager instead, so they must be
 * disposed. Consumable conditions keep no count and ask the economy each time.
 */
#include "core/rules/goals/end_condition.h"

#include "core/board/config/consumable_type.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/fnv_hash32.h"
#include "core/board/runtime/level_heap.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/economy.h"

namespace Core::GameShared {

void EndConditionGroup::Add(EndCondition* condition) { m_endConditions.Add(condition); }

void EndConditionGroup::AddObjectives(GenericList<Objective>& objectives, Gamelogic& gamelogic) {
    for (Objective& objective : objectives) {
        // Counting has to come first: Create copies the objective and its target into the
        // condition, so a target written later would not reach it.
        if (objective.autoCount) AutoCountObjectives(gamelogic, objective);
        Add(ObjectiveCondition::Create(objective, gamelogic));
    }
}

// An empty group is completed, since no unmet condition is found.
bool EndConditionGroup::IsCompleted() const {
    return m_endConditions.FindIndex([](const EndCondition* condition) { return !condition->IsCompleted(); }) < 0;
}

// One failed condition is enough. When the last move also reaches the last target, a group with a
// move limit of the Fail kind is both completed and failed, so the order of asking matters.
bool EndConditionGroup::IsFailed() const {
    return m_endConditions.FindIndex([](const EndCondition* condition) { return condition->IsFailed(); }) >= 0;
}

void EndConditionGroup::ScoreAdded(int64_t amount) {
    for (EndCondition* condition : m_endConditions) condition->ScoreAdded(amount);
}

void EndConditionGroup::TurnConsumed() {
    for (EndCondition* condition : m_endConditions) condition->TurnConsumed();
}

void EndConditionGroup::TurnsAdded(int32_t turns) {
    for (EndCondition* condition : m_endConditions) condition->TurnsAdded(turns);
}

void EndConditionGroup::TileDamaged(TileInstance* tile) {
    for (EndCondition* condition : m_endConditions) condition->TileDamaged(tile);
}

void EndConditionGroup::TileCollected(TileInstance* tile) {
    for (EndCondition* condition : m_endConditions) condition->TileCollected(tile);
}

void EndConditionGroup::LayerCollected(LayerInstance* layer) {
    for (EndCondition* condition : m_endConditions) condition->LayerCollected(layer);
}

void EndConditionGroup::LayerCreated(LayerInstance* layer) {
    for (EndCondition* condition : m_endConditions) condition->LayerCreated(layer);
}

// Goes in list order, so the order of adding shapes the result; consumable conditions add nothing.
void EndConditionGroup::Hash(FNVHash32& hash) const {
    for (const EndCondition* condition : m_endConditions) condition->Hash(hash);
}

// Ends subscriptions only: the conditions stay in the list and their counts can still be read.
void EndConditionGroup::Dispose() {
    for (EndCondition* condition : m_endConditions) condition->Dispose();
}

ObjectiveCondition* ObjectiveCondition::Create(const Objective& objective, Gamelogic& gamelogic) {
    LevelHeap& heap = gamelogic.Heap();
    switch (objective.type) {
    case ObjectiveType::Score:
        return heap.Make<CollectScoreCondition>(objective, gamelogic);
    case ObjectiveType::Camera:
    case ObjectiveType::Water:
        return heap.Make<EventObjectiveCondition>(objective, gamelogic);
    // Carpet counts when it is laid, not when collected, so it must be caught before the general
    // layer lookup below.
    case ObjectiveType::Carpet:
        return heap.Make<SpreadLayerCondition>(objective, gamelogic, LayerType::Carpet);
    // These have items on the board, but nothing counts them.
    case ObjectiveType::ElevatingBalloon:
    case ObjectiveType::Hedgehog:
    case ObjectiveType::DoubleCarpet:
    case ObjectiveType::ThreadWall:
        throw Exception("Invalid objective type");
    default:
        break;
    }
    if (const TileType tile = Objective::TileFromObjective(objective.type); tile != TileType::None) {
        return heap.Make<CollectTileCondition>(objective, gamelogic, tile);
    }
    if (const LayerType layer = Objective::LayerFromObjective(objective.type); layer != LayerType::None) {
        return heap.Make<CollectLayerCondition>(objective, gamelogic, layer);
    }
    throw Exception("Invalid objective type");
}

ObjectiveCondition::ObjectiveCondition(const Objective& objective, Gamelogic& gamelogic)
    : CountableCondition(objective.target), m_objective(objective), m_gamelogic(gamelogic),
      m_eventManager(gamelogic.EventManager()) {}

const ObjectiveStatus& ObjectiveCondition::GetStatus() {
    m_status = {{m_target, m_current}, m_objective.type};
    return m_status;
}

void ObjectiveCondition::ObjectiveUpdated() { m_eventManager.FireWithParameter(GameEventType::ObjectiveUpdated, this); }

void ObjectiveCondition::Hash(FNVHash32& hash) const {
    hash.InputLong(m_target);
    hash.InputLong(m_current);
}

// The count is raised before the event, so listeners read the new value. It may pass the target: 9
// of 10 plus 3 gives 12.
void ObjectiveCondition::Add(int64_t amount) {
    m_current += amount;
    ObjectiveUpdated();
}

bool ItemCondition::CountsItems() const { return !m_gamelogic.StaticConfiguration().scoring.useScoreObjectives; }

// Items and score never both feed the count. Unlike Add, this fires no ObjectiveUpdated.
void ItemCondition::ScoreAdded(int64_t amount) {
    if (!CountsItems()) m_current += amount;
}

CollectTileCondition::CollectTileCondition(const Objective& objective, Gamelogic& gamelogic, TileType type)
    : ItemCondition(objective, gamelogic), m_type(type), m_group(Objective::MatchGroupFromObjective(objective.type)) {}

// Relies on the coloured types lying side by side in TileType, from red to white.
bool CollectTileCondition::IsMatchable(TileType type) {
    return type >= TileType::MatchableRed && type <= TileType::MatchableWhite;
}

// For a colour, every coloured tile that has it now counts, whatever it was made as.
bool CollectTileCondition::Counts(const TileInstance& tile) const {
    // The group test also needs a coloured alias, so another tile that merely carries the group
    // does not count.
    const TileType alias = tile.Tile()->ObjectiveAlias();
    return alias == m_type || (m_group != MatchGroup::None && IsMatchable(alias) && tile.Group() == m_group);
}

// Tiles whose damage is the value count 1 for each hit and nothing on collection, so three hits
// add 3. TileCollected handles the others.
void CollectTileCondition::TileDamaged(TileInstance* tile) {
    if (!CountsItems() || tile->IsBooster() || !tile->Tile()->DamageIsObjectiveValue()) return;
    if (Counts(*tile)) Add(1);
}

void CollectTileCondition::TileCollected(TileInstance* tile) {
    if (!CountsItems() || tile->Tile()->DamageIsObjectiveValue()) return;
    // Keeps a booster from counting through its alias or colour unless its own type is an
    // objective.
    if (tile->IsBooster() && Objective::ObjectiveFromTile(tile->Type()) == ObjectiveType::None) return;
    if (Counts(*tile)) Add(tile->ObjectiveValue());
}

void CollectLayerCondition::LayerCollected(LayerInstance* layer) {
    if (CountsItems() && layer->Layer()->ObjectiveAlias() == m_type) Add(layer->ObjectiveValue());
}

void SpreadLayerCondition::LayerCreated(LayerInstance* layer) {
    // What a board starts with was never spread.
    if (m_gamelogic.GridControl().IsLoadingGrid()) return;
    if (CountsItems() && layer->Layer()->ObjectiveAlias() == m_type) Add(layer->ObjectiveValue());
}

void CollectScoreCondition::ScoreAdded(int64_t amount) { Add(amount); }

EventObjectiveCondition::EventObjectiveCondition(const Objective& objective, Gamelogic& gamelogic)
    : ObjectiveCondition(objective, gamelogic) {
    // The manager knows this object from here on, so Dispose must run before the object goes away.
    m_eventManager.RegisterEventCallback(GameEventType::IncrementObjective, this);
}

void EventObjectiveCondition::Dispose() {
    m_eventManager.UnregisterEventCallback(GameEventType::IncrementObjective, this);
}

void EventObjectiveCondition::OnEvent(const GameEventManager::Event& event) {
    const auto* increment = event.Get<const EventArgs*>();
    // Each event condition hears all increments, so water progress must be kept out of a camera
    // objective.
    if (increment->type == m_objective.type) Add(increment->amount);
}

// Read afresh each time, so a refill undoes it: 0 moves is reached, 5 after a refill is not.
bool ConsumableCondition::IsReached() const { return m_economy.GetConsumableAmount(m_consumableType) <= 0; }

LevelFailCondition::LevelFailCondition(const Economy& economy, ConditionType conditionType)
    : ConsumableCondition(economy, ConsumableType::Moves, conditionType) {}

} // namespace Core::GameShared
