#pragma once

#include "core/board/generic_list.h"
#include "core/board/point.h"
#include "core/board/ring_buffer.h"
#include "core/rules/turn_events.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_set>

namespace Core::GameShared {

class Cell;
class Gamelogic;
class Grid;
class GridObjectFactory;
class TileInstance;
enum class SpawnType : int32_t;
struct GroupedTileType;

// The board's gravity and refill: tiles fall one row a step, slide into cells that nothing reaches from straight
// above, and new ones come in where the board is open to its spawners. The fall is worked out silently first and
// then reported step by step, with the board's events.
class Cascader {
public:
    class INewTilePicker {
    public:
        virtual ~INewTilePicker() = default;
        // Types to hand out before any random choice.
        virtual void SetPreDefinedTiles(std::shared_ptr<RingBuffer<std::shared_ptr<const GroupedTileType>>> tiles) = 0;
        // One type for each cell, none or None where there is none to give. `sources` are the cells where the new
        // tiles came in; it may be empty.
        virtual GenericList<std::shared_ptr<const GroupedTileType>>
        GetNewTileTypes(Grid& grid, const GenericList<Cell*>& cells, const GenericList<Cell*>& sources,
                        SpawnType spawnType, Gamelogic& gamelogic) = 0;
    };

    Cascader(Gamelogic& gamelogic, Grid& grid, GridObjectFactory& factory, INewTilePicker& newTilePicker);

    // Runs until the board is settled and every new tile has a type.
    void Cascade();

private:
    struct NewTile {
        TileInstance* tile = nullptr;
        Cell* source = nullptr;
    };
    struct CascadeStepMovement {
        TileInstance* tile = nullptr;
        Point position;
        std::optional<EdgeCrossingArg> edgeCrossing;
    };
    struct CascadeStepData {
        GenericList<NewTile> newTiles;
        GenericList<CascadeStepMovement> movement;
    };
    // Whether a column is asked about for a cell to fill, or for a tile that could leave it sideways.
    enum class DoneTest { Target, LaneChanger };

    bool CascadeStep();
    bool LinearCascade(int32_t x, int32_t fromY);
    bool SidewaysCascade(int32_t x, int32_t fromY);

    Gamelogic& m_gamelogic;
    Grid& m_grid;
    GridObjectFactory& m_factory;
    INewTilePicker& m_newTilePicker;
    int32_t m_currentCascadeStep = 0;
};

} // namespace Core::GameShared
