#pragma once

#include "client/devtools/level_editor/level_editor_level_data.h"

#include <string>

namespace Dunmere::LevelEditor {

// What a stroke on the board does.
struct Brush {
    enum class Kind { Select, Tile, Frame, Path, Layer, Belt, Area, Placement, Respawning };

    Kind kind = Kind::Select;
    CompositeGroupedTileType tile; // Tile, Frame, Path
    LayerType layer = LayerType::None;
    int area = 0;        // a position behind the last one begins a new area
    std::string booster; // Placement

    bool operator==(const Brush&) const = default;
};

// Changes one board of a level in the editor's form. Large pieces, paths and belts stay whole or go whole.
class BoardPainter {
public:
    BoardPainter(LevelEditorLevelData& level, int board);

    // A stroke begins at a cell, and is drawn on to neighbours. Cells beside the board end a belt in a warp; other
    // brushes pass over them.
    void Begin(const Brush& brush, Point cell);
    void DrawOn(const Brush& brush, Point start, Point from, Point to);
    void Erase(const Brush& brush, Point cell); // what such a brush paints

    // The rigged refill as a row: the place behind its end adds a tile.
    void PaintRefill(const Brush& brush, int place);
    void EraseRefill(int place);

    void PutPlayedBoard(const LevelEditorLevelData::GridLayout& played);
    void DropWhatSticksOut(const LevelEditorLevelData::Grid& size); // before the board gets that size

    int FindBelt(Point cell) const; // -1 for none

    static CompositeGroupedTileType RandomTile() { return {TileType::MatchableRandom, 0}; }

private:
    using Belt = LevelEditorLevelData::ConveyorBeltConfig;

    void Paint(const Brush& brush, Point cell);
    CompositeGroupedTileType& TileAt(Point cell) { return m_layout.tiles[m_grid.ToIndex(cell)]; }
    GenericList<LayerType>& LayersAt(Point cell) { return m_layout.layers[m_grid.ToIndex(cell)]; }

    GenericList<Point> CellsOfTile(Point anchor); // with those of its path
    void PutTile(const CompositeGroupedTileType& tile, Point cell);
    void RemoveTile(Point cell);
    void PutFrame(const CompositeGroupedTileType& frame, Point cell);
    void ExtendPath(Point head, Point from, Point to);
    void LayPath(Point head, GenericList<Point> path);

    void PutLayer(LayerType type, Point cell);
    LayerType FittingBlinder(LayerType type, Point cell);
    template<class Test> void RemoveLayers(Point cell, const Test& isMeant);

    void ExtendBelt(Point start, Point from, Point to);
    void RemoveBelt(Point cell);

    void PutArea(int area, Point cell);
    void RemoveArea(Point cell);
    void PutPlacement(const std::string& booster, Point cell);
    void RemovePlacement(Point cell);

    LevelEditorLevelData& m_level;
    const LevelEditorLevelData::Grid& m_grid;
    LevelEditorLevelData::SubGrid& m_board;
    LevelEditorLevelData::GridLayout& m_layout;
};

} // namespace Dunmere::LevelEditor
