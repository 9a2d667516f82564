/*
 * Declares a cell component that reacts to lifecycle calls, cell moves and game events, and
 * remembers the game, a cell and the attached modifiers between those calls.
 */
#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/game_event_manager.h"

namespace Core::GameShared {

// A forward declaration is enough, since this header only holds pointers to the type.
class GridObjectModifier;

// Whatever stands in the cell counts twice for its objective.
class DoublerComponent final : public GameComponent, public GameEventManager::IEventListener {
public:
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void OnMovedToCell(Cell* cell, bool evaluationMove) override;
    ComponentType GetComponentType() const override { return ComponentType::Doubler; }
    void OnEvent(const GameEventManager::Event& event) override;

private:
    void AddTile(TileInstance* tile);
    void AddTileOfCell();
    void RemoveTile(const TileInstance* tile);
    void ClearEffects(const TileInstance* except = nullptr);
    void ForgetDetached();

    // Starts null, as does the cell, so neither can be used straight after construction.
    Gamelogic* m_gamelogic = nullptr;
    Cell* m_currentCell = nullptr;
    GenericList<GridObjectModifier*> m_modifiers; // those attached here
};

} // namespace Core::GameShared
