/*
 * Carries out the strokes of a level designer on one board: it lays and removes tiles, frames,
 * layers, belts, hidden areas and booster places. A stroke starts with Begin and goes on with
 * DrawOn for each further cell, and Paint chooses the method for the kind of brush. A large piece
 * stands in its first cell, while its other cells hold references that do not say whose they are;
 * so removing searches the whole board for the owner. New pieces clear their cells first, which
 * keeps half pieces from staying behind.
 */
#include "client/devtools/level_editor/board_painter.h"

#include "client/data/configuration/game_data.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/runtime/level_heap.h"
#include "core/mechanics/paths/path_component.h"
#include "core/mechanics/pieces/blinders.h"

#include <algorithm>

namespace Dunmere::LevelEditor {

using Core::GameShared::PathComponent;

// The rules of pieces. A type without any counts as a plain piece of one cell.

static const TileObjectConfig& RulesOf(TileType type) {
    // Static, because a reference to it is returned.
    static const TileObjectConfig plain;
    const auto data = Data::GameData::Get()->staticConfig->GetTileData(type);
    return data ? data->data : plain;
}

static const LayerObjectConfig& RulesOf(LayerType type) {
    static const LayerObjectConfig plain;
    const auto data = Data::GameData::Get()->staticConfig->GetLayerData(type);
    return data ? data->data : plain;
}

// The anchor is the top left cell, as y grows upwards: 2 by 2 at (3, 5) covers (3, 5), (4, 5), (3,
// 4) and (4, 4). The anchor comes first, and RemoveLayers relies on that.
static GenericList<Point> CoveredCells(const GridObjectConfig& rules, Point anchor) {
    GenericList<Point> cells;
    for (int row = 0; row < rules.height; ++row) {
        for (int column = 0; column < rules.width; ++column) cells.Add({anchor.x + column, anchor.y - row});
    }
    return cells;
}

static bool LieWithin(const LevelEditorLevelData::Grid& grid, const GenericList<Point>& cells) {
    return std::ranges::all_of(cells, [&grid](Point cell) { return grid.Contains(cell); });
}

// The first setting with this key decides, whichever component has it. None means that there is no
// such setting or that its value names no tile type.
static TileType PathSetting(TileType head, std::string_view key) {
    for (const auto& component : RulesOf(head).components) {
        for (const auto& setting : component.config) {
            if (setting.key == key) return Base::enumValue<TileType>(setting.value).value_or(TileType::None);
        }
    }
    return TileType::None;
}

static bool IsFrame(TileType type) { return RulesOf(type).HasComponent(ComponentType::FramedTile); }

static bool CanBeFramed(TileType type) {
    using enum TileType;
    for (const TileType other : {None, Empty, EmptyCascadeBlocker, CascadeSource, Reference}) {
        if (type == other) return false;
    }
    const TileObjectConfig& rules = RulesOf(type);
    return rules.width == 1 && rules.height == 1 && !rules.HasComponent(ComponentType::ShrinkingTilePath) &&
           !rules.HasComponent(ComponentType::TilePathBlock);
}

// A frame of the same type is replaced, so that a second stroke only changes the hit points.
static CompositeGroupedTileType Framed(const CompositeGroupedTileType& frame, CompositeGroupedTileType content) {
    // What cannot be framed is not kept: the frame comes back as it was, without content.
    if (!IsFrame(OuterType(frame)) || !CanBeFramed(OuterType(content))) return frame;
    CompositeGroupedTileType framed = frame;
    framed.tiles[0].tileGroup = std::exchange(content.tiles[0].tileGroup, -1); // the outermost level says it
    // With the old frame gone, a frame of 2 hit points put on the same frame of 1 around a red
    // tile gives the frame of 2 around the red tile, and not two frames.
    if (OuterType(content) == OuterType(frame)) content.tiles.RemoveAt(0);
    framed.tiles.AddRange(content.tiles);
    return framed;
}

// The board is one of the level's, but the respawning cells and the booster places belong to the
// level itself.
BoardPainter::BoardPainter(LevelEditorLevelData& level, int board)
    : m_level(level), m_grid(level.grid), m_board(level.subGrids[board]), m_layout(m_board.grid.value()) {}

// Strokes

void BoardPainter::Begin(const Brush& brush, Point cell) {
    if (m_grid.Contains(cell)) Paint(brush, cell);
}

void BoardPainter::DrawOn(const Brush& brush, Point start, Point from, Point to) {
    // Belts come before the check of the grid, since drawing one over the edge is how its exit is
    // turned that way.
    if (brush.kind == Brush::Kind::Belt) return ExtendBelt(start, from, to);
    if (!m_grid.Contains(to)) return;
    if (brush.kind == Brush::Kind::Path) return ExtendPath(start, from, to);

    // Large pieces are laid side by side; else each would wipe out the one before.
    const GridObjectConfig& rules = brush.kind == Brush::Kind::Layer
                                        ? static_cast<const GridObjectConfig&>(RulesOf(brush.layer))
                                        : RulesOf(OuterType(brush.tile));
    // Measured from the start of the stroke in both directions: a piece 2 wide begun at x = 3 is
    // laid again at 5 and 7, and also at 1, as -2 % 2 is 0 too.
    if ((to.x - start.x) % rules.width == 0 && (to.y - start.y) % rules.height == 0) Paint(brush, to);
}

void BoardPainter::Paint(const Brush& brush, Point cell) {
    switch (brush.kind) {
    case Brush::Kind::Tile:
    case Brush::Kind::Path:
        // A path brush begins with its head alone; ExtendPath adds the cells that follow.
        return PutTile(brush.tile, cell);
    case Brush::Kind::Frame:
        return PutFrame(brush.tile, cell);
    case Brush::Kind::Layer:
        return PutLayer(IsBlinder(brush.layer) ? FittingBlinder(brush.layer, cell) : brush.layer, cell);
    case Brush::Kind::Area:
        return PutArea(brush.area, cell);
    case Brush::Kind::Placement:
        return PutPlacement(brush.booster, cell);
    case Brush::Kind::Respawning:
        // A cell is listed once, however often the stroke crosses it.
        if (!m_level.respawningTiles.Contains(cell)) m_level.respawningTiles.Add(cell);
        return;
    case Brush::Kind::Belt: // begins with the second cell, which gives it a direction
    case Brush::Kind::Select:
        return;
    }
}

void BoardPainter::Erase(const Brush& brush, Point cell) {
    if (!m_grid.Contains(cell)) return;
    switch (brush.kind) {
    case Brush::Kind::Frame:
        // Only the frame goes and its content stays. The outermost level holds the group, so it is
        // handed to the next one before the frame is removed. A tile of a single level has nothing
        // inside and is removed as a whole below.
        if (auto& tiles = TileAt(cell).tiles; tiles.Count() > 1) {
            tiles[1].tileGroup = tiles[0].tileGroup;
            return tiles.RemoveAt(0);
        }
        [[fallthrough]];
    case Brush::Kind::Tile:
    case Brush::Kind::Path:
        return RemoveTile(cell);
    case Brush::Kind::Layer:
        return RemoveLayers(cell, [](LayerType) { return true; });
    case Brush::Kind::Belt:
        return RemoveBelt(cell);
    case Brush::Kind::Area:
        return RemoveArea(cell);
    case Brush::Kind::Placement:
        return RemovePlacement(cell);
    case Brush::Kind::Respawning:
        m_level.respawningTiles.Remove(cell);
        return;
    case Brush::Kind::Select:
        return;
    }
}

// Tiles

GenericList<Point> BoardPainter::CellsOfTile(Point anchor) {
    // The cells of its size and then those of its path. A plain tile or a reference gives just its
    // own cell.
    const CompositeGroupedTileType& tile = TileAt(anchor);
    GenericList<Point> cells = CoveredCells(RulesOf(OuterType(tile)), anchor);
    if (!tile.tiles.IsEmpty()) cells.AddRange(tile.tiles[0].path);
    return cells;
}

// A piece that would stick out of the grid is not laid at all, and nothing is cleared for it.
void BoardPainter::PutTile(const CompositeGroupedTileType& tile, Point cell) {
    const GenericList<Point> cells = CoveredCells(RulesOf(OuterType(tile)), cell);
    if (!LieWithin(m_grid, cells)) return;
    // Clearing each covered cell removes any large piece that reaches into it, including its parts
    // outside the new one.
    for (const Point covered : cells) RemoveTile(covered);
    for (const Point covered : cells) TileAt(covered) = CompositeGroupedTileType(TileType::Reference);
    // Comes last, because the loop has put a reference into the first cell too.
    TileAt(cell) = tile;
}

// Any cell of a large piece or of its path takes the whole piece away. The cell must lie within
// the grid. What is removed becomes a random tile.
void BoardPainter::RemoveTile(Point cell) {
    for (int i = 0; i < m_layout.tiles.Count(); ++i) {
        const GenericList<Point> cells = CellsOfTile(m_grid.ToPoint(i));
        // Pieces of one cell need no search; the last line replaces them.
        if (cells.Count() == 1 || !cells.Contains(cell)) continue;
        for (const Point part : cells) {
            // A path may name cells outside the grid, which have no tile to replace.
            if (m_grid.Contains(part)) TileAt(part) = RandomTile();
        }
    }
    TileAt(cell) = RandomTile();
}

void BoardPainter::PutFrame(const CompositeGroupedTileType& frame, Point cell) {
    // The framed tile is put together before PutTile clears the cell, otherwise the content would
    // already be gone.
    PutTile(Framed(frame, TileAt(cell)), cell);
}

// A path that has an end piece is a line, and drawing back shortens it. One without is a shape of any form.
void BoardPainter::ExtendPath(Point head, Point from, Point to) {
    if (!m_grid.Contains(head) || TileAt(head).tiles.IsEmpty()) return;
    // A copy, because LayPath still needs the old path in the head to know which cells to clear.
    GenericList<Point> path = TileAt(head).tiles[0].path;
    const bool isLine = PathSetting(OuterType(TileAt(head)), PathComponent::END_TILE_TYPE_KEY) != TileType::None;
    if (to == head || path.Contains(to)) {
        // With the path a, b, c, drawing back to a keeps one cell, and drawing back to the head
        // keeps none. A shape ignores cells that it already has.
        if (isLine) LayPath(head, path.Range(0, path.IndexOf(to) + 1));
        return;
    }
    // A line grows only from its last cell, or from the head while it has none. A shape may grow
    // from anywhere within the grid.
    const bool goesOn = isLine ? from == (path.IsEmpty() ? head : path[path.Count() - 1]) : m_grid.Contains(from);
    if (!goesOn) return;
    RemoveTile(to);
    path.Add(to);
    LayPath(head, std::move(path));
}

// Replaces the path of a head. The old cells are cleared before the new ones are laid; the other
// way round, cells that are in both would be wiped out again.
void BoardPainter::LayPath(Point head, GenericList<Point> path) {
    GroupedTileType& tile = TileAt(head).tiles[0];
    for (const Point cell : tile.path) {
        if (m_grid.Contains(cell)) TileAt(cell) = RandomTile();
    }
    const TileType piece = PathSetting(tile.type, PathComponent::PATH_TILE_TYPE_KEY);
    const TileType end = PathSetting(tile.type, PathComponent::END_TILE_TYPE_KEY);
    for (int i = 0; i < path.Count(); ++i) {
        // Only the last cell becomes the end piece, if the head has one: three cells are laid as
        // piece, piece, end. The former end turns into a plain piece when the line grows.
        const TileType type = i == path.Count() - 1 && end != TileType::None ? end : piece;
        TileAt(path[i]) = {type, MatchGroup::None, RulesOf(type).hitPoints};
    }
    tile.path = std::move(path);
}

// Layers

// Layers of the same sorting order take each other's place, but for the walls, which stand on different edges.
void BoardPainter::PutLayer(LayerType type, Point cell) {
    // Like a tile, a layer that would stick out changes nothing.
    const LayerObjectConfig& rules = RulesOf(type);
    const GenericList<Point> cells = CoveredCells(rules, cell);
    if (!LieWithin(m_grid, cells)) return;
    const auto givesWay = [&](LayerType other) {
        // The same type is always replaced, even for walls, so a second stroke does not pile it
        // up.
        return other == type || (RulesOf(other).sortingOrder == rules.sortingOrder && !rules.mayExistOutsideBounds);
    };
    for (const Point covered : cells) RemoveLayers(covered, givesWay);
    for (const Point covered : cells) {
        GenericList<LayerType>& stack = LayersAt(covered);
        // Only the first cell names the layer; the others get a reference, as with tiles.
        stack.Add(covered == cell ? type : LayerType::Reference);
        // Keeps each stack in sorting order, lowest first. Being stable, the sort leaves layers of
        // equal order as they were placed.
        std::ranges::stable_sort(stack, {}, [](LayerType layer) { return RulesOf(layer).sortingOrder; });
    }
}

// The rules say which way it must hang to join its neighbours; they are asked on a board that has only those.
LayerType BoardPainter::FittingBlinder(LayerType type, Point cell) {
    using namespace Core::GameShared;
    LevelHeap heap;
    ::Grid neighbours(m_grid.width, m_grid.height);
    // Only the four direct neighbours count. Those outside the grid or without a blinder stay
    // empty on the small board.
    for (const Point step : {Point(-1, 0), Point(1, 0), Point(0, -1), Point(0, 1)}) {
        const Point point = cell + step;
        const LayerType blinder = m_grid.Contains(point) ? LayersAt(point).Find(IsBlinder) : LayerType::None;
        if (blinder == LayerType::None) continue;
        LayerInstance* instance = heap.Make<LayerInstance>();
        instance->SetId(m_grid.ToIndex(point));
        instance->SetLayer(nullptr, heap.Make<Layer>(blinder, RulesOf(blinder)));
        neighbours.Set(point, heap.Make<Cell>(point, true, false, false));
        neighbours.Get(point)->Layers().Add(instance);
    }
    return Blinders::GetEditorOverrideLayerType(neighbours, Cell(cell, true, false, false), type);
}

// Files do not store the references of a large layer, so it is found by its size.
template<class Test> void BoardPainter::RemoveLayers(Point cell, const Test& isMeant) {
    for (int i = 0; i < m_layout.layers.Count(); ++i) {
        // Goes through a copy, since the loop removes from the list itself.
        for (const LayerType type : GenericList<LayerType>(m_layout.layers[i])) {
            const GenericList<Point> cells = CoveredCells(RulesOf(type), m_grid.ToPoint(i));
            if (!cells.Contains(cell) || !isMeant(type)) continue;
            m_layout.layers[i].Remove(type);
            // Skips the first cell, which held the layer itself and not a reference.
            for (const Point part : cells.Range(1, cells.Count())) {
                if (m_grid.Contains(part)) LayersAt(part).Remove(LayerType::Reference);
            }
        }
    }
}

// Belts

static Point PlaceOf(const ConveyorBelt::FlowTile& tile) { return {tile.x, tile.y}; }

// The column decides first, and only within the same column the row: from (2, 3) to (2, 4) is
// Above.
static WarpDirection SideOf(Point cell, Point neighbour) {
    if (neighbour.x != cell.x) return neighbour.x > cell.x ? WarpDirection::Right : WarpDirection::Left;
    return neighbour.y > cell.y ? WarpDirection::Above : WarpDirection::Below;
}

// The index of the belt that has this cell, negative for none. ExtendBelt and RemoveBelt rely on a
// cell being in one belt at most.
int BoardPainter::FindBelt(Point cell) const {
    return m_board.conveyorBeltConfigs.FindIndex(
        [cell](const Belt& belt) { return std::ranges::find(belt.flowTiles, cell, PlaceOf) != belt.flowTiles.end(); });
}

// A belt has a warp straight on at both ends, until it is drawn back to its first cell and closes.
void BoardPainter::ExtendBelt(Point start, Point from, Point to) {
    if (!m_grid.Contains(start) || !m_grid.Contains(from)) return;
    auto& belts = m_board.conveyorBeltConfigs;
    if (from == start && m_grid.Contains(to)) {
        // A stroke that leaves its first cell starts a new belt, so the one that was there is
        // removed.
        RemoveBelt(start);
        // The opposite side of the first step: from (2, 2) to (3, 2) the belt comes in from (1,
        // 2), on the Left.
        const Point before = from + (from - to);
        belts.Add({.flowTiles = {{from.x, from.y, before.x, before.y}}, .warpIn = SideOf(from, before)});
    }
    // So far there may be no belt, as when the first step already left the grid.
    if (FindBelt(start) < 0) return;
    // Drawing into another belt removes that one entirely.
    if (const int other = FindBelt(to); other >= 0 && other != FindBelt(start)) belts.RemoveAt(other);

    // Looked up only now, because removing another belt may have shifted the indexes.
    Belt& belt = belts[FindBelt(start)];
    ConveyorBelt::FlowTile& last = belt.flowTiles[belt.flowTiles.Count() - 1];
    // With two cells, returning to the start is only a step back and closes nothing.
    const bool closes = to == start && belt.flowTiles.Count() > 2;
    // The stroke must go on from the last cell. A closed belt, known by its missing warp, takes no
    // more cells, and a belt may not cross itself.
    if (PlaceOf(last) != from || belt.warpIn == WarpDirection::None || (FindBelt(to) >= 0 && !closes)) return;

    // Set even if the next cell is outside the grid; then nothing is added, and the belt just
    // leaves on that side.
    last.outX = to.x;
    last.outY = to.y;
    belt.warpOut = SideOf(from, to);
    if (closes) {
        belt.flowTiles[0].inX = from.x;
        belt.flowTiles[0].inY = from.y;
        belt.warpIn = belt.warpOut = WarpDirection::None;
    } else if (m_grid.Contains(to)) {
        // The new end leads straight on until the next step corrects it: from (2, 2) to (3, 2) it
        // goes out at (4, 2). The warp set above stays right, since the direction is the same.
        const Point beyond = to + (to - from);
        belt.flowTiles.Add({to.x, to.y, from.x, from.y, beyond.x, beyond.y});
    }
}

void BoardPainter::RemoveBelt(Point cell) {
    if (const int belt = FindBelt(cell); belt >= 0) m_board.conveyorBeltConfigs.RemoveAt(belt);
}

// Hidden areas and the places of boosters. A cell belongs to one of each at most.

void BoardPainter::PutArea(int area, Point cell) {
    // Any number past the last area adds just one: with three areas, 7 creates the fourth and the
    // cell goes there.
    auto& areas = m_board.expansionAreas;
    if (area >= areas.Count()) areas.Add({.objectives = {{ObjectiveType::Red, 10}}}); // without any it hides nothing
    RemoveArea(cell);
    areas[std::min(area, areas.Count() - 1)].area.Add(cell);
}

void BoardPainter::RemoveArea(Point cell) {
    // An area that loses its last cell stays in the list, so the numbers of the others do not
    // change during a stroke.
    for (auto& area : m_board.expansionAreas) area.area.Remove(cell);
}

void BoardPainter::PutPlacement(const std::string& booster, Point cell) {
    RemovePlacement(cell);
    auto& placements = m_level.config.preGameBoosterPlacement;
    const auto isIt = [&booster](const auto& placement) { return placement.id == booster; };
    // The entry of a booster is created with its first cell.
    if (placements.FindIndex(isIt) < 0) placements.Add({booster, {}});
    // Searched again, since the entry may just have been added. Places are stored as cell indexes
    // and not as points.
    placements[placements.FindIndex(isIt)].points.Add(m_grid.ToIndex(cell));
}

void BoardPainter::RemovePlacement(Point cell) {
    for (auto& placement : m_level.config.preGameBoosterPlacement) placement.points.Remove(m_grid.ToIndex(cell));
}

// The rigged refill

void BoardPainter::PaintRefill(const Brush& brush, int place) {
    auto& row = m_board.cascade;
    if (brush.tile.tiles.IsEmpty() || place < 0 || place > row.Count()) return;
    // One place behind the end lengthens the row. The random tile makes that place exist and gives
    // a frame something to hold; places further out are ignored, so the row has no gaps.
    if (place == row.Count()) row.Add(RandomTile());
    row[place] = brush.kind == Brush::Kind::Frame ? Framed(brush.tile, row[place]) : brush.tile;
}

void BoardPainter::EraseRefill(int place) {
    // The tiles behind it move up by one place.
    if (place >= 0 && place < m_board.cascade.Count()) m_board.cascade.RemoveAt(place);
}

// Whole boards

// Where the play had no cell the designer's stays: sources, gaps, and what an area still hid.
void BoardPainter::PutPlayedBoard(const LevelEditorLevelData::GridLayout& played) {
    for (int i = 0; i < m_layout.tiles.Count(); ++i) {
        if (OuterType(played.tiles[i]) == TileType::None) continue;
        m_layout.tiles[i] = played.tiles[i];
        m_layout.layers[i] = played.layers[i];
        // A cell that the play shows is no longer hidden.
        RemoveArea(m_grid.ToPoint(i));
    }
    // Only after all cells are done is it clear which areas have lost every cell.
    m_board.expansionAreas.KeepAll([](const auto& area) { return !area.area.IsEmpty(); });

    // Needs a loop of its own, because the end piece may lie in a cell that comes after the head
    // and must have been copied already.
    for (CompositeGroupedTileType& tile : m_layout.tiles) { // a hose that has shrunk still has its whole path
        if (tile.tiles.IsEmpty() || tile.tiles[0].path.IsEmpty()) continue;
        const TileType end = PathSetting(OuterType(tile), PathComponent::END_TILE_TYPE_KEY);
        GenericList<Point>& path = tile.tiles[0].path;
        const int last = path.FindIndex([&](Point cell) { return OuterType(TileAt(cell)) == end; });
        // Cuts the path behind the end piece: found at index 2 of five cells, it leaves three. If
        // no end piece is found, the path stays whole.
        if (last >= 0) path = path.Range(0, last + 1);
    }
}

// Afterwards nothing would say to which piece a part belonged whose first cell is cut off.
void BoardPainter::DropWhatSticksOut(const LevelEditorLevelData::Grid& size) {
    for (int i = 0; i < m_layout.tiles.Count(); ++i) {
        const Point cell = m_grid.ToPoint(i);
        if (const auto cells = CellsOfTile(cell); cells.Count() > 1 && !LieWithin(size, cells)) RemoveTile(cell);
        m_layout.layers[i].KeepAll([&](LayerType type) { return LieWithin(size, CoveredCells(RulesOf(type), cell)); });
    }
    const auto stays = [&size](Point cell) { return size.Contains(cell); };
    // One cell outside is enough to drop the whole belt. The neighbours to which its ends lead are
    // not tested, so a belt may still lead over the new edge.
    m_board.conveyorBeltConfigs.KeepAll(
        [&](const Belt& belt) { return std::ranges::all_of(belt.flowTiles, stays, PlaceOf); });
    m_level.respawningTiles.KeepAll(stays);
}

} // namespace Dunmere::LevelEditor
