#pragma once

#include "core/board/config/consumable_balance.h"
#include "core/board/config/piece_types.h"
#include "core/board/model/game_component.h"
#include "core/board/model/grid_object_edges.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

class GridObject;
class GridObjectModifier;
struct OverrideField;

// A tile or layer on the board. The level's heap owns it; only the factory makes it and only the factory ends it.
// From then on its id is -1, and nothing but the id may be asked. It never comes back as another object.
class GridObjectInstance {
public:
    GridObjectInstance() = default;
    GridObjectInstance(const GridObjectInstance&) = delete;
    GridObjectInstance& operator=(const GridObjectInstance&) = delete;
    virtual ~GridObjectInstance() = default;

    int32_t Id() const { return m_id; }
    GameShared::Cell* Cell() const { return Alive(m_cell); }
    // None off the board. `X` and `Y` need a cell.
    std::optional<Point> Position() const;
    int32_t X() const;
    int32_t Y() const;
    int32_t HitPoints() const { return Alive(m_hitPoints); }
    bool IsDestroyed() const { return Alive(m_hitPoints) <= 0; }
    // Cells covered, from the anchor cell to the right and downward.
    int32_t Width() const { return Alive(m_width); }
    int32_t Height() const { return Alive(m_height); }
    // The id of the object that this one is a covered part of, or -1.
    int32_t Reference() const { return Alive(m_reference); }
    bool IsBreakable() const { return Alive(m_isBreakable); }
    const GridObjectEdges& Edges() const { return Alive(m_edges); }

    // Reported as created. Changes before that go into that report.
    bool IsCreated() const { return Alive(m_isCreated); }

    int32_t ObjectiveValue() const;
    int32_t ComboAffectingObjectiveValue() const;
    bool IsBoosterBlocker() const;
    bool IsValidDamageTarget() const;

    void SetId(int32_t id) { m_id = id; }
    void SetHitPoints(int32_t hitPoints) { m_hitPoints = hitPoints; }
    void SetObjectiveValue(int32_t value) { m_objectiveValue = value; }
    void SetReference(int32_t id) { m_reference = id; }
    void SetIsBreakable(bool breakable) { m_isBreakable = breakable; }
    // Sets the cell and nothing else: no hook runs and the cell does not learn of it.
    void ResetCell(GameShared::Cell* cell) { m_cell = cell; }
    // Reported when the object belongs to a level.
    void SetEdges(const GridObjectEdges& edges);

    virtual void ApplyOverrides(const GenericList<OverrideField>& fields);
    virtual void Dispose(Gamelogic* gamelogic);
    virtual void OnPreCreated(Gamelogic* gamelogic);
    virtual void OnCreated(Gamelogic* gamelogic);
    virtual void OnSpawnedFromMatch(Gamelogic* gamelogic, const MatchFinder::Match& match);
    virtual void OnHitByBooster(Gamelogic* gamelogic, BoosterComponent* booster);
    virtual void OnDamaged(Gamelogic* gamelogic);
    virtual void OnLeaveCell(GameShared::Cell* cell, bool triggerEvents) = 0;
    virtual void OnEnterCell(GameShared::Cell* cell, bool triggerEvents) = 0;
    virtual void OnCollect(Gamelogic* gamelogic);
    virtual void OnBeforeDispose(Gamelogic* gamelogic);
    // False when the hit was refused.
    virtual bool Damage(Gamelogic* gamelogic, int32_t amount, MatchGroup damageGroup);

    // A null cell takes the object off the board.
    void MoveTo(GameShared::Cell* cell, bool triggerEvents = true, bool evaluationMove = false);
    void OnSwapped();
    void SendMessage(GameComponent::MessageType messageType);
    void EditorInit(Grid* grid);

    const GenericList<GameComponent*>& Components() const { return Alive(m_components); }
    void AddComponent(GameComponent* component) { m_components.Add(component); }
    void RemoveComponent(GameComponent* component) { m_components.Remove(component); }
    // Empties the list; disposes nothing.
    void RemoveComponents() { m_components.Clear(); }
    // The first component that reports this type, or none. A lollipop reports itself as lightning.
    GameComponent* GetComponent(ComponentType type) const;
    // The first component of this class or of one derived from it, or none.
    template<class T> T* GetComponent() const {
        for (GameComponent* component : Components()) {
            if (T* found = dynamic_cast<T*>(component)) return found;
        }
        return nullptr;
    }

    void AddModifier(Gamelogic* gamelogic, GridObjectModifier* modifier);
    void RemoveModifier(GridObjectModifier* modifier);
    // Takes over the other object's base objective value and all its modifiers, the last one first.
    void TransferModifiers(GridObjectInstance* other);

    // An object carries one at most.
    void AddMetaCollectible(const std::string& type, int64_t amount);
    void GiveMetaCollectibles(Gamelogic* gamelogic);
    void RemoveMetaCollectibles(Gamelogic* gamelogic);
    bool HasMetaCollectible(const std::string& type) const;

    bool temporarilyIndestructible = false; // refuses all damage
    bool isSpawning = false;                // made by a match of the running phase

protected:
    // Copies for a board that is only looked at: no components, no game logic.
    void CopyStateFrom(const GridObjectInstance& other);
    void SetGridObject(Gamelogic* gamelogic, const GridObject& type);

    // Guards every accessor. The memory of an object stays when the object is gone, so the address checker sees no
    // mistake there; the checked build looks at the id instead.
    template<class T> const T& Alive(const T& value) const {
#ifdef CHECKED
        if (m_id < 0) FailAsGone();
#endif
        return value;
    }
    [[noreturn]] static void FailAsGone();

    int32_t m_id = -1;
    int32_t m_hitPoints = 0;
    Gamelogic* m_gamelogic = nullptr;
    GameShared::Cell* m_cell = nullptr;
    int32_t m_objectiveValue = 0;
    int32_t m_width = 1;
    int32_t m_height = 1;
    int32_t m_reference = -1;
    bool m_takesZeroDamage = false;
    bool m_isBreakable = false;
    bool m_isCreated = false;
    GridObjectEdges m_edges;
    GenericList<GameComponent*> m_components;
    GenericList<GridObjectModifier*> m_modifiers;
    GenericList<ConsumableBalance> m_metaCollectibles;
};

} // namespace Core::GameShared
