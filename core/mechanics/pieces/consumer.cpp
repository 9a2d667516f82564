/*
 * Feeds collected tiles to consumers and lets the satisfied ones cause random damage.
 * ConsumerControl files consumers by the tile type they eat, lowers the counter of one of them for
 * a suitable collected tile and remembers it once nothing is missing. At the end of the cascade it
 * takes the remembered ones out of the file and calls TargetCompleted, which hands the damage
 * component to the booster chain. A BoosterActivationEnded message then moves a consumer to its
 * next target and files it again.
 */
#include "core/mechanics/pieces/consumer.h"

#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/pieces/damage_random_component.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

#include <algorithm>

namespace Core::GameShared {

// Without the key the earlier percentages stay in force.
void ConsumerComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (!config.Has(DAMAGE_RANDOM_PERCENTAGE_KEY)) return;
    m_damagePercentages = PortableCompatibility::ParseInts(config.GetString(DAMAGE_RANDOM_PERCENTAGE_KEY));
    // The lower bound keeps a negative entry from producing a negative number of cells: -5 becomes
    // 0.
    for (int32_t& percentage : m_damagePercentages)
        percentage = PortableCompatibility::Clamp(percentage, 0, PrimitiveHashtable::MaxCount);
}

void ConsumerComponent::SetGroupedTileType(const GroupedTileType& groupedTile) { m_targets = groupedTile.consumes; }

void ConsumerComponent::Dispose(Gamelogic* gamelogic) {
    // The control finds the consumer's list through its current target, so this has to happen
    // while the component is still intact.
    if (gamelogic) gamelogic->GridControl().ConsumerControl().ConsumerDisposed(this);
    GameComponent::Dispose(gamelogic);
}

void ConsumerComponent::OnCreated(Gamelogic* gamelogic) {
    if (!gamelogic) return;
    // Files the consumer under its first target. With no targets it sets the counter to 0 and
    // files nothing.
    SetTarget(gamelogic, 0);
    m_damageRandomComponent = m_parent->GetComponent<DamageRandomComponent>();
    m_damagePercentageIndex = 0;
}

void ConsumerComponent::OnMessage(Gamelogic* gamelogic, MessageType messageType) {
    // The test for an empty list is needed: the minimum below would be -1, and Target only checks
    // the upper bound.
    if (messageType != MessageType::BoosterActivationEnded || m_targets.IsEmpty()) return;
    // The last target repeats: with three targets the index runs 0, 1, 2, 2.
    SetTarget(gamelogic, std::min(m_targetIndex + 1, m_targets.Count() - 1));
}

// The pointer leads into m_targets, so it must not be kept across a change of that list.
const Objective* ConsumerComponent::Target() const {
    return m_targetIndex < m_targets.Count() ? &m_targets[m_targetIndex] : nullptr;
}

void ConsumerComponent::SetTarget(Gamelogic* gamelogic, int32_t index) {
    ConsumerControl& control = gamelogic->GridControl().ConsumerControl();
    control.ConsumerDisposed(this); // a booster that fires twice asks for two targets, but only one is filed
    // The index may change only between the two calls to the control: ConsumerDisposed looks under
    // the old target, ConsumerCreated under the new one. In another order the consumer would stay
    // filed under a type that it no longer eats.
    m_targetIndex = index;
    const Objective* target = Target();
    // The counter starts afresh, so whatever was eaten beyond the previous goal is not credited to
    // this one.
    m_counter = target ? target->target : 0;
    if (!target) return;
    control.ConsumerCreated(this);
    gamelogic->GridActionHandler().ConsumerTargetChanged(m_parent->Id(), target->type, target->target);
    gamelogic->GridActionHandler().EndAction();
}

// Percentages of 20 and 50 give 20 at the first opening and 50 at each later one. The value is set
// before the component joins the chain, because its Step works out the number of cells from it.
// Without a damage component or percentages nothing is started.
void ConsumerComponent::TargetCompleted(Gamelogic* gamelogic) {
    if (!m_damageRandomComponent || m_damagePercentages.IsEmpty()) return;
    m_damageRandomComponent->SetTargetPercentage(m_damagePercentages[m_damagePercentageIndex]);
    m_damagePercentageIndex = std::min(m_damagePercentages.Count() - 1, m_damagePercentageIndex + 1);
    gamelogic->GridControl().BoosterChainResolver().Add(m_damageRandomComponent, false);
}

// The control

ConsumerControl::ConsumerControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {
    m_gamelogic.EventManager().RegisterEventCallback(GameEventType::TileCollected, this);
    m_gamelogic.EventManager().RegisterEventCallback(GameEventType::CascadeEnded, this);
}

// Takes back both registrations of the constructor, so the gamelogic must still exist when this is
// called.
void ConsumerControl::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::TileCollected, this);
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::CascadeEnded, this);
}

// The consumer must have a target, as it is used without a check. An objective that stands for no
// tile throws, since there would be no type to file it under.
TileType ConsumerControl::EatenType(const ConsumerComponent& consumer) {
    const ObjectiveType objective = consumer.Target()->type;
    const TileType type = Objective::TileFromObjective(objective);
    if (type == TileType::None) throw Exception("Consumer has a non-tile objective: " + EnumText(objective));
    return type;
}

void ConsumerControl::ConsumerCreated(ConsumerComponent* consumer) { m_consumers[EatenType(*consumer)].Add(consumer); }

// Clears both lists, so that the end of the cascade does not reach a consumer that is gone.
// SetTarget also calls this for consumers that are not filed at the moment, so finding nothing is
// no error here.
void ConsumerControl::ConsumerDisposed(ConsumerComponent* consumer) {
    m_finishedConsumers.Remove(consumer);
    if (consumer->Target()) m_consumers[EatenType(*consumer)].Remove(consumer);
}

const GenericList<ConsumerComponent*>* ConsumerControl::FindConsumers(TileType type) const {
    // A lookup with find adds no entry for an unknown type. A list that was emptied stays in the
    // dictionary, which is why HasConsumer tests for both cases.
    const auto consumers = m_consumers.find(type);
    return consumers == m_consumers.end() ? nullptr : &consumers->second;
}

bool ConsumerControl::HasConsumer(TileType type) const {
    const auto* consumers = FindConsumers(type);
    return consumers && !consumers->IsEmpty();
}

int32_t ConsumerControl::GetConsumerTypeHitpoints(TileType type) const {
    int32_t hitPoints = 0;
    if (const auto* consumers = FindConsumers(type)) {
        for (const ConsumerComponent* consumer : *consumers) hitPoints += consumer->Counter();
    }
    return hitPoints;
}

void ConsumerControl::OnEvent(const GameEventManager::Event& event) {
    if (event.Type == GameEventType::TileCollected) {
        Collect(*event.Get<TileInstance*>());
    } else if (event.Type == GameEventType::CascadeEnded) {
        CollectConsumers();
    }
}

void ConsumerControl::Collect(const TileInstance& tile) {
    if (m_gamelogic.IsLevelCompleted() || !tile.Tile()->CanBeMatched()) return;
    ConsumerComponent* consumer = GetTargetConsumer(tile);
    if (!consumer) return;

    const int32_t consumerId = consumer->Parent()->Id();
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.TileConsumed(tile.Id(), consumerId);
    consumer->DecrementCounter(tile.ObjectiveValue());
    // The consumer opens only when the cascade ends. Until then it stays filed, but
    // GetTargetConsumer passes over it. A tile worth more than what is missing takes the counter
    // below zero: 1 - 3 = -2.
    if (consumer->Counter() <= 0 && !m_finishedConsumers.Contains(consumer)) m_finishedConsumers.Add(consumer);
    report.TileDamaged(consumerId, consumer->Counter(), MatchGroup::None, 0, 0);
    // The damage is reported inside the consumption, so two ends are needed, the inner one first.
    report.EndAction();
    report.EndAction();
}

// The one that needs least; among several the nearest.
ConsumerComponent* ConsumerControl::GetTargetConsumer(const TileInstance& tile) const {
    const auto* consumers = FindConsumers(tile.Type());
    if (!consumers) return nullptr;
    const GridControl& gridControl = m_gamelogic.GridControl();
    ConsumerComponent* best = nullptr;
    int32_t bestDistance = 0;
    for (ConsumerComponent* consumer : *consumers) {
        const GridObjectInstance& owner = *consumer->Parent();
        // Consumers that have had enough or stand in a row off screen get nothing; the rows at
        // both limits still count as visible.
        if (consumer->Counter() <= 0 || owner.Y() < gridControl.VisibleGridMinY() ||
            owner.Y() > gridControl.VisibleGridMaxY()) {
            continue;
        }
        const int32_t distance = Point::ManhattanDistance(owner.X(), owner.Y(), tile.X(), tile.Y());
        // Of three consumers that miss 4 at distance 1, 2 at distance 6 and 2 at distance 3, the
        // third wins. With equal need and distance the one filed earlier stays, because of >=.
        if (best && (consumer->Counter() > best->Counter() ||
                     (consumer->Counter() == best->Counter() && distance >= bestDistance))) {
            continue;
        }
        best = consumer;
        bestDistance = distance;
    }
    return best;
}

void ConsumerControl::CollectConsumers() {
    if (m_finishedConsumers.IsEmpty()) return;
    m_gamelogic.GridActionHandler().GroupActions();
    // The loop runs over a list of its own, so calls made from it can change m_finishedConsumers
    // without disturbing it. Clear gives the moved-from member a definite state.
    const GenericList<ConsumerComponent*> finished = std::move(m_finishedConsumers);
    m_finishedConsumers.Clear();
    for (ConsumerComponent* consumer : finished) {
        // Once out of the file, the consumer gets no more tiles until SetTarget files it again.
        const bool wasFiled = m_consumers[EatenType(*consumer)].Remove(consumer);
        DebugUtil::AssertTrue(wasFiled, "Opening consumer twice");
        consumer->TargetCompleted(&m_gamelogic);
    }
    m_gamelogic.GridActionHandler().EndAction();
}

} // namespace Core::GameShared
