#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

class GridObjectInstance;
class LayerInstance;
class LevelHeap;
class TileInstance;
struct GroupedTileType;

// One field of the board: a tile or none, and a stack of layers, the bottom one first.
class Cell {
public:
    Cell(const Point& position, bool exists, bool isPassThrough, bool isCascadeSource)
        : m_position(position), m_exists(exists), m_isPassThrough(isPassThrough), m_isCascadeSource(isCascadeSource) {}
    Cell(int32_t x, int32_t y, bool exists, bool isPassThrough, bool isCascadeSource)
        : Cell(Point(x, y), exists, isPassThrough, isCascadeSource) {}
    // A copy with copies of its tile and layers, made in the given heap. No hook runs.
    Cell(const Cell& other, LevelHeap& heap);
    Cell(const Cell&) = delete;
    Cell& operator=(const Cell&) = delete;

    const Point& Position() const { return m_position; }
    int32_t X() const { return m_position.x; }
    int32_t Y() const { return m_position.y; }
    // Part of the playing field. Cells that do not exist hold no tile, but layers may lie there.
    bool Exists() const { return m_exists; }
    void SetExisting(bool exists) { m_exists = exists; }
    // For a cell that does not exist: tiles fall through it.
    bool IsPassThrough() const { return m_isPassThrough; }
    bool IsCascadeSource() const { return m_isCascadeSource; }
    // The random tile group of tiles created here at the first fill; -1 is none.
    int32_t InitTileGroup() const { return m_initTileGroup; }
    void SetInitTileGroup(int32_t group) { m_initTileGroup = group; }
    // What new tiles come from here in a cascade; -1 is nothing.
    int32_t SpawnerGroup() const { return m_spawnerGroup; }
    void SetSpawnerGroup(int32_t group) { m_spawnerGroup = group; }

    TileInstance* Tile() const { return m_tile; }
    void SetTile(TileInstance* tile) { m_tile = tile; }
    GenericList<LayerInstance*>& Layers() { return m_layers; }
    const GenericList<LayerInstance*>& Layers() const { return m_layers; }

    // The highest layer that counts as one: neither ignored nor a wall.
    LayerInstance* TopLayer() const { return HasAnyLayer() ? FindTopLayer() : nullptr; }
    bool HasLayer() const { return TopLayer() != nullptr; }
    LayerInstance* AnyTopLayer() const { return HasAnyLayer() ? m_layers[m_layers.Count() - 1] : nullptr; }
    bool HasAnyLayer() const { return !m_layers.IsEmpty(); }
    // 0 at the bottom, -1 for a layer that is not here.
    int32_t GetLayerIndex(const LayerInstance* layer) const;
    LayerInstance* GetLayerInstanceByObjectiveAlias(LayerType type) const;

    // Input. Asked with the cell itself, the last two mean a tap or the start of a move.
    bool LayerAllowsTileInput() const;
    bool InputBlockedByLayerFrom(const Cell& from) const; // true when the input may pass
    bool LayerAllowsTileInputFrom(const Cell& from) const;
    static bool LayerAllowsInput(const Cell* from, const Cell* to);

    // Which object of the cell takes the next hit
    LayerInstance* HitAbsorbingLayerAboveTile() const;
    LayerInstance* HitConsumingLayer() const;
    LayerInstance* NextHitReceivingLayer() const;
    bool CanHitTileDirectly() const;
    bool ReceivesHits() const { return HasHitAbsorbingLayerAboveTile() || CanHitTileDirectly(); }
    bool HasHitAbsorbingLayerAboveTile() const { return HitAbsorbingLayerAboveTile() != nullptr; }
    bool HasHitConsumingLayer() const { return HitConsumingLayer() != nullptr; }

    // What the layers of the cell forbid. Without a top layer, nothing.
    bool LayerPreventsMatching() const;
    bool LayerPreventsTargeting() const;
    bool LayerPreventsCarpetSpreadFromCell() const;
    bool LayerPreventsBoosterBlock() const;

    // Appends the walls that the cell hosts and tells whether there are any.
    bool GetWalls(GenericList<LayerInstance*>& walls) const;
    bool HasHostedWalls() const;
    bool WaterCanPassThrough() const;

    LayerType GetCarpetType() const;
    static LayerType GetCarpetType(const Cell* cell) { return cell ? cell->GetCarpetType() : LayerType::None; }
    bool HasCarpet() const { return GetCarpetType() != LayerType::None; }
    static bool HasCarpet(const Cell* cell) { return GetCarpetType(cell) != LayerType::None; }
    bool HasObjectiveCarpet() const;
    bool CanReceiveCarpet() const;

    // A breakable tile that still stands.
    static bool HasBlock(const Cell* cell);

    // Does the way to the other cell cross an edge of something in this one?
    bool CrossesEdge(const Cell& to) const;
    static bool CrossesEdge(const GridObjectInstance& instance, int32_t dx, int32_t dy);

    // What a level's descriptor makes of a cell; `hidden` while an expansion area covers it.
    static bool TileTypeToExists(const GroupedTileType* descriptor, bool hidden);
    static bool TileTypeToIsPassThrough(const GroupedTileType* descriptor, bool hidden);
    static bool TileTypeToIsCascadeSource(const GroupedTileType* descriptor, bool hidden);

    std::string ToString() const;
    std::string LayersToString() const;

private:
    LayerInstance* FindTopLayer() const;

    Point m_position;
    bool m_exists;
    bool m_isPassThrough;
    bool m_isCascadeSource;
    int32_t m_initTileGroup = -1;
    int32_t m_spawnerGroup = -1;
    TileInstance* m_tile = nullptr;
    GenericList<LayerInstance*> m_layers;
};

} // namespace Core::GameShared
