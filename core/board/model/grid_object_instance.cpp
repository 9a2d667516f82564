/*
 * Carries a tile or layer instance through its life: it takes starting values from the type
 * record, moves between cells, takes damage and is disposed of. Events are passed on to the
 * components in list order, while modifiers form a chain that alters the objective value. Edge and
 * meta collectible changes are reported to the action handler, each report closed by EndAction.
 * SetGridObject comes first, since it supplies the game logic and the starting values; at the end
 * OnBeforeDispose has to run before Dispose, which empties the lists.
 */
#include "core/board/model/grid_object_instance.h"

#include "core/board/config/override.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid_object.h"
#include "core/board/model/grid_object_modifier.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/rules/game_event_manager.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

std::optional<Point> GridObjectInstance::Position() const {
    return Cell() ? std::optional(m_cell->Position()) : std::nullopt;
}

// X and Y need the object to be in a cell. Where it may have none, ask Position, which then
// returns an empty optional.
int32_t GridObjectInstance::X() const { return Cell()->X(); }

int32_t GridObjectInstance::Y() const { return Cell()->Y(); }

// Each modifier gets the result of the one before, so their order in the list matters. From a
// value of 1, adding 2 and then doubling gives 6; doubling first gives 4. The stored value itself
// stays unchanged.
int32_t GridObjectInstance::ObjectiveValue() const {
    int32_t value = Alive(m_objectiveValue);
    for (const GridObjectModifier* modifier : m_modifiers) value = modifier->ModifyObjectiveValue(value);
    return value;
}

int32_t GridObjectInstance::ComboAffectingObjectiveValue() const {
    int32_t value = Alive(m_objectiveValue);
    for (const GridObjectModifier* modifier : m_modifiers) {
        // Modifiers that don't affect combos are left out of the chain, so the value passes by
        // them unchanged.
        if (modifier->AffectsCombos()) value = modifier->ModifyObjectiveValue(value);
    }
    return value;
}

bool GridObjectInstance::IsBoosterBlocker() const { return BoosterComponent::IsBoosterBlocker(m_gamelogic, Cell()); }

// One blocking component is enough to refuse, and an object without components is a valid target.
// Hit points and temporarilyIndestructible are not looked at; Damage checks the latter itself.
bool GridObjectInstance::IsValidDamageTarget() const {
    for (const GameComponent* component : Components()) {
        if (component->BlocksDamage()) return false;
    }
    return true;
}

void GridObjectInstance::SetEdges(const GridObjectEdges& edges) {
    m_edges = edges;
    // Without game logic there is nobody to report to, but the edges are already stored.
    if (!m_gamelogic) return;
    IGridActionHandler& report = m_gamelogic->GridActionHandler();
    report.GridObjectEdgesUpdated(m_id, m_edges);
    report.EndAction();
}

// Has to come after SetGridObject, which would overwrite the values with those of the type. Fields
// with other names are passed over, and if a name occurs twice, the later one wins.
void GridObjectInstance::ApplyOverrides(const GenericList<OverrideField>& fields) {
    for (const OverrideField& field : fields) {
        if (field.name == "hitPoints") m_hitPoints = PortableCompatibility::ParseInt(field.value);
        if (field.name == "objectiveValue") m_objectiveValue = PortableCompatibility::ParseInt(field.value);
    }
}

// Hooks may add components, which are then called too. So all walks over them read the length each time.

void GridObjectInstance::Dispose(Gamelogic* gamelogic) {
    // Components go first, while the cell, the modifiers and the collectibles are still in place
    // for them to use.
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->Dispose(gamelogic);
    m_components.Clear();
    // Objects that go without their last hook still carry them.
    for (GridObjectModifier* modifier : m_modifiers) modifier->Dispose();
    m_modifiers.Clear();
    // Collectibles still held here are dropped without an event. To be given out, they need
    // OnCollect before this.
    m_metaCollectibles.Clear();
    // Cleared directly and not through MoveTo, so OnLeaveCell is not called from here.
    m_cell = nullptr;
    m_reference = -1;
}

void GridObjectInstance::OnPreCreated(Gamelogic* gamelogic) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnPreCreated(gamelogic);
}

void GridObjectInstance::OnCreated(Gamelogic* gamelogic) {
    // Set before the hooks run, so that a component already finds the object created.
    m_isCreated = true;
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnCreated(gamelogic);
}

void GridObjectInstance::OnSpawnedFromMatch(Gamelogic* gamelogic, const MatchFinder::Match& match) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnSpawnedFromMatch(gamelogic, match);
}

void GridObjectInstance::OnHitByBooster(Gamelogic* gamelogic, BoosterComponent* booster) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnHitByBooster(gamelogic, booster);
}

void GridObjectInstance::OnDamaged(Gamelogic* gamelogic) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnDamaged(gamelogic);
}

void GridObjectInstance::OnCollect(Gamelogic* gamelogic) { GiveMetaCollectibles(gamelogic); }

// Components get their last hook while the modifiers are still active. The modifiers are then
// removed from the last to the first, the loop reading the count anew because RemoveModifier
// shortens the list.
void GridObjectInstance::OnBeforeDispose(Gamelogic* gamelogic) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnBeforeDispose(gamelogic);
    while (!m_modifiers.IsEmpty()) RemoveModifier(m_modifiers[m_modifiers.Count() - 1]);
}

// The result says whether the hit was accepted, not whether the object is used up. The match group
// plays no part here.
bool GridObjectInstance::Damage(Gamelogic* gamelogic, int32_t amount, MatchGroup) {
    if (temporarilyIndestructible) return false;
    // Stops at zero: 2 hit points and an amount of 3 leave 0, not -1. Objects that take zero
    // damage skip this but still get OnDamaged.
    if (!m_takesZeroDamage) m_hitPoints = std::max(0, m_hitPoints - amount);
    OnDamaged(gamelogic);
    return true;
}

// The old cell is left while m_cell still points to it, and the new one is entered once m_cell is
// set, so both hooks see a matching state. The evaluation flag goes to the components alone.
void GridObjectInstance::MoveTo(GameShared::Cell* cell, bool triggerEvents, bool evaluationMove) {
    if (m_cell) OnLeaveCell(m_cell, triggerEvents);
    m_cell = cell;
    // Moving to null takes the object off its cell; there is nothing to enter and the components
    // are not told.
    if (!cell) return;
    OnEnterCell(cell, triggerEvents);
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnMovedToCell(cell, evaluationMove);
}

void GridObjectInstance::OnSwapped() {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnSwapped();
}

// Uses the stored game logic, whereas hooks such as OnDamaged get theirs from the caller.
void GridObjectInstance::SendMessage(GameComponent::MessageType messageType) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->OnMessage(m_gamelogic, messageType);
}

void GridObjectInstance::EditorInit(Grid* grid) {
    for (int32_t i = 0; i < m_components.Count(); ++i) m_components[i]->EditorInit(grid);
}

// With several components of the type, the first in the list is returned; null if there is none.
GameComponent* GridObjectInstance::GetComponent(ComponentType type) const {
    for (GameComponent* component : Components()) {
        if (component->GetComponentType() == type) return component;
    }
    return nullptr;
}

void GridObjectInstance::AddModifier(Gamelogic* gamelogic, GridObjectModifier* modifier) {
    // Listed before Init, so anything Init reads from the object, such as ObjectiveValue, already
    // includes the modifier.
    m_modifiers.Add(modifier);
    modifier->Init(gamelogic, this);
}

void GridObjectInstance::RemoveModifier(GridObjectModifier* modifier) {
    // Off the list before Dispose, so the objective value no longer counts a modifier that is
    // being disposed of.
    m_modifiers.Remove(modifier);
    modifier->Dispose();
}

// Takes over the plain objective value and then the modifiers, which get Transfer instead of
// Dispose and Init, so they live on with a new owner. Walking from the end keeps the remaining
// indexes valid after RemoveAt. It also turns the order round: A, B, C arrive as C, B, A, behind
// the modifiers already here.
void GridObjectInstance::TransferModifiers(GridObjectInstance* other) {
    m_objectiveValue = other->m_objectiveValue;
    for (int32_t i = other->m_modifiers.Count() - 1; i >= 0; --i) {
        GridObjectModifier* modifier = other->m_modifiers[i];
        other->m_modifiers.RemoveAt(i);
        m_modifiers.Add(modifier);
        modifier->Transfer(this);
    }
}

void GridObjectInstance::AddMetaCollectible(const std::string& type, int64_t amount) {
    DebugUtil::AssertTrue(m_metaCollectibles.IsEmpty(), "Max one meta collectible per tile");
    m_metaCollectibles.Add(ConsumableBalance(type, amount));
    // Needs the stored game logic, so SetGridObject must have run with one.
    IGridActionHandler& report = m_gamelogic->GridActionHandler();
    report.MetaCollectibleCreated(m_id, type, amount);
    report.EndAction();
}

void GridObjectInstance::GiveMetaCollectibles(Gamelogic* gamelogic) {
    for (const ConsumableBalance& collectible : m_metaCollectibles) {
        // The event carries the address of the list item, which is valid until the list is cleared
        // below. A listener that needs the data later has to copy it.
        gamelogic->EventManager().FireWithParameter(GameEventType::MetaCollectibleCollected, &collectible);
    }
    // Emptied so that a second collect gives nothing again.
    m_metaCollectibles.Clear();
}

// Takes the collectibles away without giving them: each removal is reported as an action of its
// own, but no collected event is fired.
void GridObjectInstance::RemoveMetaCollectibles(Gamelogic* gamelogic) {
    IGridActionHandler& report = gamelogic->GridActionHandler();
    for (const ConsumableBalance& collectible : m_metaCollectibles) {
        report.MetaCollectibleRemoved(m_id, collectible.type);
        report.EndAction();
    }
    m_metaCollectibles.Clear();
}

bool GridObjectInstance::HasMetaCollectible(const std::string& type) const {
    return Alive(m_metaCollectibles).FindIndex([&](const ConsumableBalance& item) { return item.type == type; }) >= 0;
}

// Copies values only and runs no hooks. Both objects then list the same modifiers, with neither
// Init nor Transfer called for the copy. Cell, components, size and game logic are not taken over
// here.
void GridObjectInstance::CopyStateFrom(const GridObjectInstance& other) {
    m_id = other.m_id;
    m_reference = other.m_reference;
    m_hitPoints = other.m_hitPoints;
    m_takesZeroDamage = other.m_takesZeroDamage;
    m_objectiveValue = other.m_objectiveValue;
    m_isBreakable = other.m_isBreakable;
    m_modifiers = other.m_modifiers;
    m_metaCollectibles = other.m_metaCollectibles;
}

// Also resets hit points and objective value to those of the type, undoing earlier damage and
// overrides. Components, modifiers and the cell stay as they are.
void GridObjectInstance::SetGridObject(Gamelogic* gamelogic, const GridObject& type) {
    m_gamelogic = gamelogic;
    m_hitPoints = type.MaxHitPoints();
    m_takesZeroDamage = type.TakesZeroDamage();
    m_objectiveValue = type.ObjectiveValue();
    m_width = type.Width();
    m_height = type.Height();
    m_isBreakable = type.IsBreakable();
}

void GridObjectInstance::FailAsGone() { throw Exception("A grid object is used after its end"); }

} // namespace Core::GameShared
