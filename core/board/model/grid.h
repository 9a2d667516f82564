#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/model/cell.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/level_heap.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Core::GameShared {

class Gamelogic;
enum class DamageType : int32_t;
enum class ObjectiveType : int32_t;
struct Objective;

// The board: cells by column and row, the bottom row first. Searches visit the cells in this order and return them
// in it; random choices are made over such lists, so the order is part of the game. A band of rows includes both ends.
class Grid {
public:
    Grid(int32_t width, int32_t height);
    // A picture of a board, with its own cells, tiles and layers but without their behaviour. It still uses the type
    // records of the level, so it goes before the level does.
    explicit Grid(const Grid& other);
    Grid& operator=(const Grid&) = delete;

    int32_t Width() const { return m_width; }
    int32_t Height() const { return m_height; }

    // None outside the board.
    Cell* Get(int32_t x, int32_t y) const {
        const bool inside = x >= 0 && x < m_width && y >= 0 && y < m_height;
        return inside ? m_items[static_cast<size_t>(ToIndex(x, y))] : nullptr;
    }
    Cell* Get(const Point& point) const { return Get(point.x, point.y); }
    Cell* Get(int32_t index) const {
        return index >= 0 && index < m_width * m_height ? m_items[static_cast<size_t>(index)] : nullptr;
    }
    void Set(int32_t x, int32_t y, Cell* cell);
    void Set(const Point& point, Cell* cell) { Set(point.x, point.y, cell); }
    bool Exists(int32_t x, int32_t y) const {
        const Cell* cell = Get(x, y);
        return cell && cell->Exists();
    }
    bool Exists(const Point& point) const { return Exists(point.x, point.y); }
    void Clear();

    int32_t ToIndex(int32_t x, int32_t y) const { return x + y * m_width; }
    Point ToPoint(int32_t index) const { return {index % m_width, index / m_width}; }
    int32_t ConvertIndex(int32_t index, int32_t newWidth) const;
    int32_t CountExistingCells() const;

    // Boosters that a swap or a tap can trigger.
    GenericList<TileInstance*> GetBoosters(int32_t minY, int32_t maxY) const;
    void GetBoosters(GenericList<TileInstance*>& boosters, int32_t minY, int32_t maxY) const;

    int32_t CountTiles(TileType type, bool checkInsideFrames = false) const;
    bool HasTile(TileType type, bool checkInsideFrames = false) const;
    // Does the tile hold the type, or a type with the objective alias, somewhere inside?
    static bool IsFramedTile(const TileInstance& tile, TileType type);
    static bool IsFramedTileAlias(const TileInstance& tile, TileType aliasType, Gamelogic* gamelogic);
    int32_t CountLayers(LayerType type) const;
    bool HasLayer(LayerType type) const;
    int32_t CountObjectiveTiles(TileType aliasType, bool checkInsideFrames, Gamelogic* gamelogic, int32_t yMin,
                                int32_t yMax) const;
    int32_t CountObjectiveLayers(LayerType aliasType, int32_t yMin, int32_t yMax) const;
    int32_t CountCellsWithNoLayer(int32_t yMin, int32_t yMax) const;
    static int32_t CountNonIgnoredLayers(const GenericList<LayerInstance*>& layers);

    // These append to the list.
    void FindCellsWithBlocks(bool canBeDamagedOnly, GenericList<Cell*>& result) const;
    void FindCellsWithBlocks(bool canBeDamagedOnly, int32_t yMin, int32_t yMax, GenericList<Cell*>& result) const;
    void FindCellsWithConsumables(Gamelogic* gamelogic, int32_t yMin, int32_t yMax, GenericList<Cell*>& result) const;
    void FindCellsWithCollectableTiles(GenericList<Cell*>& result) const;
    void FindCellsWithCollectableTiles(int32_t yMin, int32_t yMax, GenericList<Cell*>& result) const;

    TileInstance* GetTileById(int32_t id) const;
    LayerInstance* GetLayerById(int32_t id) const;

    // The whole object that this one is a covered part of, or the object itself. None when that is gone.
    TileInstance* ResolveTile(TileInstance* tile) const;
    LayerInstance* ResolveLayer(LayerInstance* layer) const;

    // The first objective that the tile, or the layer at the index of a stack, counts for. With game logic, objectives
    // already met are passed over for tiles.
    static ObjectiveType GetObjective(const TileInstance& tile, const GenericList<Objective>& objectives,
                                      bool checkInsideFrames, Gamelogic* gamelogic);
    ObjectiveType GetObjective(const GenericList<LayerInstance*>& layers, int32_t index,
                               const GenericList<Objective>& objectives) const;
    bool HasSpreadObjective(const GenericList<Objective>& objectives) const;
    bool HasWaterObjective(const GenericList<Objective>& objectives) const;
    bool HasWallObjective(const GenericList<Objective>& objectives) const;
    // Where and how FindCellsWithObjectives looks.
    struct ObjectiveQuery {
        bool checkInsideFrames = false;
        bool includeOnlyIncomplete = true;
        bool canBeDamagedOnly = false;
        Gamelogic* gamelogic = nullptr; // without it every objective counts as open
        int32_t yMin = 0;               // the rows, both included
        int32_t yMax = INT32_MAX;
    };
    // Appends the cells that help to reach an objective.
    void FindCellsWithObjectives(const GenericList<Objective>& objectives, const ObjectiveQuery& query,
                                 GenericList<Cell*>& result) const;

    // The connected existing cells that the filter accepts, depth first: down, left, up, right.
    GenericList<Cell*> GetFloodFillArea(const Point& start, const IFilter<Cell*>& filter) const;
    GenericList<Cell*> GetFloodFillArea(int32_t x, int32_t y, const IFilter<Cell*>& filter) const;
    void FloodFill(GenericList<Cell*>& area, int32_t x, int32_t y, const IFilter<Cell*>& filter) const;

    // What a match in the cell hits around it. With a set of hit tiles, a tile of several cells is found once.
    void FindBreakableNeighbors(const Cell& cell, GenericList<TileInstance*>& neighbors, MatchGroup matchedGroup,
                                bool allowNonBlockers) const;
    void FindBreakableNeighbors(const Cell& cell, GenericList<TileInstance*>& neighbors, MatchGroup matchedGroup,
                                bool allowNonBlockers, int32_t yMin, int32_t yMax,
                                GenericList<TileInstance*>* hitTiles) const;
    void FindBreakableNeighborLayers(const Cell& cell, GenericList<LayerInstance*>& damagedLayers,
                                     DamageType damageType) const;
    static bool PassBreakableLayerHeuristic(const LayerInstance& layer, const Cell* source,
                                            const GenericList<LayerInstance*>& damagedLayers, DamageType damageType);

    // Appends every cell that the straight line between the centres of two cells passes, from the start on.
    void GetCellsOverlappedByLine(int32_t x0, int32_t y0, int32_t x1, int32_t y1, GenericList<Cell*>& cells) const;
    void GetBresenhamLine(int32_t x0, int32_t y0, int32_t x1, int32_t y1, GenericList<Cell*>& cells) const;

    // One line a row, the top row first.
    std::string ToString() const;

private:
    struct ObjectiveSearch;

    template<class Visit> void VisitExistingCells(int32_t yMin, int32_t yMax, const Visit& visit) const;
    bool IsObjectiveCell(const Cell& cell, const ObjectiveSearch& search) const;
    void AddBreakableNeighbor(TileInstance* tile, GenericList<TileInstance*>& neighbors, MatchGroup matchedGroup,
                              bool allowNonBlockers, GenericList<TileInstance*>* hitTiles) const;
    void AddCell(GenericList<Cell*>& cells, int32_t x, int32_t y) const;

    int32_t m_width;
    int32_t m_height;
    std::vector<Cell*> m_items;
    std::unique_ptr<LevelHeap> m_copies; // the cells of a copied board; those of a played one belong to the level
};

} // namespace Core::GameShared
