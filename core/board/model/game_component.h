#pragma once

#include "core/board/config/piece_types.h"
#include "core/rules/matching/match_finder.h"

#include <cstdint>

namespace Core::GameShared {

class BoosterComponent;
class Cell;
class Gamelogic;
class Grid;
class GridObjectInstance;
class PrimitiveHashtable;
struct CoreConfiguration;
struct GroupedTileType;

// The base of everything that gives a tile or layer a behaviour of its own. The owner calls the hooks, in the order
// in which its components were added. The level editor calls them without a game logic.
class GameComponent {
public:
    using ComponentType = Core::GameShared::ComponentType;
    enum class MessageType : int32_t { BoosterActivationEnded = 0 };

    GameComponent() = default;
    GameComponent(const GameComponent&) = delete;
    GameComponent& operator=(const GameComponent&) = delete;
    virtual ~GameComponent() = default;

    // None once the component was disposed. Events may still arrive then, and are to be ignored.
    GridObjectInstance* Parent() const { return m_parent; }

    // While a component is made: its settings, if its type record lists any; the descriptor, if a tile is made from
    // one; then its owner.
    virtual void SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable&) {}
    virtual void SetGroupedTileType(const GroupedTileType&) {}
    virtual void Init(GridObjectInstance* parent, Gamelogic*) { m_parent = parent; }
    virtual void Dispose(Gamelogic*) { m_parent = nullptr; }

    // The owner stands in its cell: before and inside the report of its creation.
    virtual void OnPreCreated(Gamelogic*) {}
    virtual void OnCreated(Gamelogic*) {}
    virtual void OnSpawnedFromMatch(Gamelogic*, const MatchFinder::Match&) {}

    virtual void OnSwapped() {}
    virtual void OnMovedToCell(Cell*, bool /*evaluationMove*/) {}
    virtual void OnDamaged(Gamelogic*) {}
    virtual void OnBeforeDispose(Gamelogic*) {}
    virtual void OnHitByBooster(Gamelogic*, BoosterComponent*) {}
    virtual void OnMessage(Gamelogic*, MessageType) {}
    virtual void EditorInit(Grid*) {}

    virtual ComponentType GetComponentType() const = 0;
    // The owner is no target for damage.
    virtual bool BlocksDamage() const { return false; }

protected:
    GridObjectInstance* m_parent = nullptr;
};

} // namespace Core::GameShared
