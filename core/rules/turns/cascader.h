#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/board/runtime/ring_buffer.h"
#include "core/rules/turn_events.h"

#include <cstdint>
#include <memory>
#include <optional>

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
        using Descriptor = std::shared_ptr<const GroupedTileType>;

        virtual ~INewTilePicker() = default;
        // Types to hand out before any random choice.
        virtual void SetPreDefinedTiles(std::shared_ptr<RingBuffer<Descriptor>> tiles) = 0;
        // Fills the list with one type for each cell, none or None where there is none to give. `sources` are the
        // cells where the new tiles came in.
        virtual void GetNewTileTypes(const GenericList<Cell*>& cells, const GenericList<Cell*>& sources,
                                     SpawnType spawnType, GenericList<Descriptor>& types) = 0;
    };

    Cascader(Gamelogic& gamelogic, Grid& grid, GridObjectFactory& factory, INewTilePicker& newTilePicker);

    // Runs until the board is settled and every new tile has a type.
    void Cascade();

private:
    // What a falling tile meets in a place.
    enum class Content : uint8_t {
        Wall,   // the end of every fall
        Gap,    // no cell, but tiles fall through
        Source, // no cell; new tiles come in below
        Empty,
        Blocking,
        Falling,
        Passive, // a tile that neither falls nor stops others
    };
    struct Place {
        Cell* cell = nullptr;
        Content content = Content::Wall;
        bool isLinearDone = false; // nothing more comes from straight above in this step
        int32_t arrivalStep = 0;   // of the tile that stands here; 0 for one that has not moved
    };

    struct NewTile {
        TileInstance* tile = nullptr;
        Cell* source = nullptr;
    };
    struct CascadeStepMovement {
        TileInstance* tile = nullptr; // none when it has gone before it arrived
        Cell* cell = nullptr;
        std::optional<EdgeCrossingArg> edgeCrossing;
    };
    // Where the records of a step end.
    struct Step {
        int32_t newTiles;
        int32_t movements;
    };

    static bool StopsFall(Content content) {
        return content == Content::Blocking || content == Content::Wall || content == Content::Source;
    }
    Place& At(int32_t x, int32_t y) { return m_places[x + y * m_width]; }
    Content ReadContent(const Cell& cell) const;
    void ReadBoard();

    bool CascadeStep();
    bool LinearCascadeSegment(int32_t x, int32_t fromY);
    bool FillFromAbove(int32_t x, int32_t y);
    bool IsLinearCascadeDone(int32_t x, int32_t y, bool isLaneChanger);
    bool SidewaysCascadeLane(int32_t x, int32_t fromY);
    bool Slide(int32_t x, int32_t y, int32_t laneX, int32_t laneY);
    // These answer a row, or None.
    int32_t GetBlockerAbove(int32_t x, int32_t y);
    int32_t GetLaneChanger(int32_t x, int32_t blockerY, int32_t y);
    int32_t FindCascadeTargetBelow(int32_t x, int32_t y);
    void Move(Place& from, Place& to);
    void Enter(Place& place, TileInstance* tile);

    bool CreateNewTiles();
    void CallActionHandler();
    void ReportNewTile(const NewTile& newTile);
    void ReportMovement(int32_t index);
    void ReplaceCascadingTile(int32_t fromIndex, TileInstance* tile, TileInstance* replacement);

    Gamelogic& m_gamelogic;
    Grid& m_grid;
    GridObjectFactory& m_factory;
    INewTilePicker& m_newTilePicker;
    const int32_t m_width;
    const int32_t m_height;

    // One pass. The lists keep their memory.
    GenericList<Place> m_places;
    GenericList<int32_t> m_emptyCounts; // of each column; one without empty cells is settled
    int32_t m_currentCascadeStep = 0;
    GenericList<NewTile> m_newTiles;
    GenericList<CascadeStepMovement> m_movements;
    GenericList<Step> m_steps;
    GenericList<Cell*> m_newTileCells;
    GenericList<Cell*> m_newTileSources;
    GenericList<INewTilePicker::Descriptor> m_newTileTypes;
};

} // namespace Core::GameShared
