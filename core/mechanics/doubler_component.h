/*
 * Declares a component that remembers its current cell and keeps a list of tiles, each with the
 * modifier that belongs to it. Creation, a move to a cell and game events are its ways in.
 */
#pragma once

#include "core/board/game_component.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <utility>

namespace Core::GameShared {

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
    // An entry names its tile by id, which RemoveTile also takes, so finding one needs no pointer
    // to the tile.
    struct ModifiedTile {
        int32_t id;
        GridObjectModifier* modifier;
    };

    void AddTile(TileInstance* tile);
    void AddTileOfCell();
    bool RemoveTile(int32_t id);
    void ClearEffects(int32_t exceptId = -1);

    Gamelogic* m_gamelogic = nullptr;
    Cell* m_currentCell = nullptr;
    GenericList<ModifiedTile> m_modifiedTiles; // in the order of arrival
};

} // namespace Core::GameShared
