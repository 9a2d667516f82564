#pragma once

#include "base/describe.h"
#include "core/board/config/forced_move.h"
#include "core/board/config/objective.h"
#include "core/board/config/override.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/mechanics/terrain/conveyor_belt.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Base {
class Record;
}

namespace Core::GameShared {

class Cell;
class EndConditionGroup;
class FNVHash32;

// The layers of one cell as positions among the level's layer types, bottom layer first.
using LayerStack = GenericList<int32_t>;

// The same with the types looked up.
struct LayerTypeStack : GenericList<LayerType> {
    using GenericList<LayerType>::GenericList;
};

// The starting layout of a board. `tiles` and `layerStacks` list the cells from the top row down, left to right:
// the cell (x, y) stands at x + width * (height - 1 - y).
struct GridLayout {
    GenericList<int32_t> spawners; // spawner group of each column
    GenericList<int32_t> tiles;    // positions among the level's tile descriptors
    GenericList<LayerStack> layerStacks;
    GenericList<Override> tileOverrides;
    GenericList<Override> componentOverrides;

    const Override* GetComponentOverrides(const Cell& cell) const;
    void Hash(FNVHash32& hash) const;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(GridLayout, (), (spawners, tiles, layerStacks, tileOverrides, componentOverrides))

// A hidden part of a board, revealed once its own objectives are met.
struct ExpansionArea {
    GenericList<int32_t> area; // cells as x + y * width, bottom row first
    GenericList<Objective> objectives;

    bool IsOnScreen(int32_t gridWidth, int32_t yMin, int32_t yMax) const;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(ExpansionArea, (), (area, objectives))

// An area that is still hidden, with the count of what reveals it.
struct ExpansionAreaState {
    std::shared_ptr<const ExpansionArea> expansionArea;
    std::shared_ptr<EndConditionGroup> revealCondition;
};

// One board of a level. Levels with several play them one after another.
struct SubGrid {
    int32_t number = 0; // 1 for the first board
    std::optional<GridLayout> grid;
    GenericList<int32_t> cascade; // rigged refill: positions among the level's tile descriptors
    GenericList<ForcedMoveGroup> forcedMoves;
    GenericList<TileType> multiGridTiles; // what must be gone before the next board comes
    GenericList<LayerType> multiGridLayers;
    GenericList<ConveyorBelt> conveyorBelts;
    GenericList<ExpansionArea> expansionAreas;

    void Hash(FNVHash32& hash) const;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(SubGrid, (),
                      (number, grid, cascade, forcedMoves, multiGridTiles, multiGridLayers, conveyorBelts,
                       expansionAreas))

} // namespace Core::GameShared
