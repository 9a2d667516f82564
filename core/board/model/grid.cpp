/*
 * Keeps the cells of a board in one array, row by row from y = 0, and answers searches over them.
 * Much of the counting and finding goes through one walk over the existing cells in a span of
 * rows. A tile or layer can be part of another, named by id in its reference, so damage rules look
 * at the resolved whole. The objective search gathers facts about the whole board once and then
 * tests cell by cell. Lists passed in for results are appended to, not emptied.
 */
#include "core/board/model/grid.h"

#include "core/board/config/damage_type.h"
#include "core/board/config/objective.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/enum_text.h"
#include "core/mechanics/pieces/consumer.h"
#include "core/mechanics/terrain/breakable_layer_component.h"
#include "core/mechanics/terrain/conveyor_belt_control.h"
#include "core/mechanics/terrain/walls.h"
#include "core/mechanics/terrain/water.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

#include <algorithm>

namespace Core::GameShared {

namespace {

constexpr Point NeighborSteps[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

// Does the test hold for a level of the descriptor below the outermost one?
template<class Test> bool AnyLevelInside(const TileInstance& tile, const Test& test) {
    // Starts at the outermost descriptor but tests only the levels below it, so the tile's own
    // level never matches. A tile without a descriptor gives false.
    const GroupedTileType* level = tile.GroupedTile().get();
    while (level && level->child) {
        level = level->child.get();
        if (test(level->type)) return true;
    }
    return false;
}

// Without a game logic every objective counts as open, but with one, an objective that has no
// status counts as closed. A status of 7 out of 10 is open, 10 out of 10 is not.
bool IsOpen(Gamelogic* gamelogic, ObjectiveType type) {
    if (!gamelogic) return true;
    const ObjectiveStatus* status = gamelogic->GetObjectiveStatus(type);
    return status && status->current < status->target;
}

// A tile that a match beside it, or a fall, takes out of the way.
bool CanGiveWay(const TileInstance* tile) {
    // An empty cell passes. A tile that cannot cascade passes only if a hit really takes something
    // from it, so one that takes zero damage stays out.
    return !tile || tile->Tile()->CanCascade() || (tile->Tile()->CanBeDamaged() && !tile->Tile()->TakesZeroDamage());
}

} // namespace

Grid::Grid(int32_t width, int32_t height) : m_width(width), m_height(height) {
    DebugUtil::AssertTrue(width > 0 && height > 0, "Invalid grid size");
    m_items.resize(static_cast<size_t>(width) * static_cast<size_t>(height));
}

Grid::Grid(const Grid& other)
    : m_width(other.m_width), m_height(other.m_height), m_items(other.m_items),
      m_copies(std::make_unique<LevelHeap>()) {
    // The array first holds the source's pointers, and each is then replaced by a copy from this
    // grid's own heap, which keeps the copies alive as long as the grid. Empty slots stay null.
    for (Cell*& cell : m_items) {
        if (cell) cell = m_copies->Make<Cell>(*cell, *m_copies);
    }
}

void Grid::Set(int32_t x, int32_t y, Cell* cell) {
    if (x < 0 || x >= m_width || y < 0 || y >= m_height) {
        throw Exception("Trying to set an invalid cell at " + Point(x, y).ToString() +
                        ", grid size: " + Point(m_width, m_height).ToString());
    }
    m_items[static_cast<size_t>(ToIndex(x, y))] = cell;
}

void Grid::Clear() { std::fill(m_items.begin(), m_items.end(), nullptr); }

// Each cell keeps its x and y while the width changes. With width 5, index 7 is (2, 1), and at
// newWidth 6 it becomes 2 + 1 * 6 = 8. An x that does not fit into newWidth would land in another
// row.
int32_t Grid::ConvertIndex(int32_t index, int32_t newWidth) const {
    const Point point = ToPoint(index);
    return point.x + point.y * newWidth;
}

template<class Visit> void Grid::VisitExistingCells(int32_t yMin, int32_t yMax, const Visit& visit) const {
    // Rows lie one after the other, so a span of them is one index range: with width 9, rows 2 to
    // 3 are indexes 18 to 35. Both ends are included and nothing is clamped, so callers must pass
    // rows of the board.
    for (int32_t i = yMin * m_width; i < (yMax + 1) * m_width; ++i) {
        Cell* cell = Get(i);
        if (cell && cell->Exists()) visit(*cell);
    }
}

int32_t Grid::CountExistingCells() const {
    int32_t count = 0;
    VisitExistingCells(0, m_height - 1, [&](const Cell&) { ++count; });
    return count;
}

GenericList<TileInstance*> Grid::GetBoosters(int32_t minY, int32_t maxY) const {
    GenericList<TileInstance*> boosters;
    GetBoosters(boosters, minY, maxY);
    return boosters;
}

void Grid::GetBoosters(GenericList<TileInstance*>& boosters, int32_t minY, int32_t maxY) const {
    VisitExistingCells(minY, maxY, [&](const Cell& cell) {
        TileInstance* tile = cell.Tile();
        if (!tile || !tile->IsBooster()) return;
        if (tile->Tile()->CanTriggerBySwap() || tile->Tile()->CanTriggerByTap()) boosters.Add(tile);
    });
}

int32_t Grid::CountTiles(TileType type, bool checkInsideFrames) const {
    int32_t count = 0;
    VisitExistingCells(0, m_height - 1, [&](const Cell& cell) {
        const TileInstance* tile = cell.Tile();
        if (tile && (tile->Type() == type || (checkInsideFrames && IsFramedTile(*tile, type)))) ++count;
    });
    return count;
}

bool Grid::HasTile(TileType type, bool checkInsideFrames) const { return CountTiles(type, checkInsideFrames) > 0; }

bool Grid::IsFramedTile(const TileInstance& tile, TileType type) {
    return AnyLevelInside(tile, [&](TileType inside) { return inside == type; });
}

// The game logic may be null only if no level inside names a tile, because the alias is looked up
// through its factory.
bool Grid::IsFramedTileAlias(const TileInstance& tile, TileType aliasType, Gamelogic* gamelogic) {
    return AnyLevelInside(tile, [&](TileType inside) {
        if (inside == TileType::None) return false;
        return gamelogic->GridControl().GridObjectFactory().GetTile(inside)->ObjectiveAlias() == aliasType;
    });
}

int32_t Grid::CountLayers(LayerType type) const {
    int32_t count = 0;
    VisitExistingCells(0, m_height - 1, [&](const Cell& cell) {
        for (const LayerInstance* layer : cell.Layers()) count += layer->Type() == type;
    });
    return count;
}

bool Grid::HasLayer(LayerType type) const {
    for (const Cell* cell : m_items) {
        // Unlike in CountLayers, a cell outside the playing field takes part if it hosts walls, so
        // this can be true where the count is 0.
        if (!cell || !(cell->Exists() || cell->HasHostedWalls())) continue;
        for (const LayerInstance* layer : cell->Layers()) {
            if (layer->Type() == type) return true;
        }
    }
    return false;
}

int32_t Grid::CountObjectiveTiles(TileType aliasType, bool checkInsideFrames, Gamelogic* gamelogic, int32_t yMin,
                                  int32_t yMax) const {
    int32_t count = 0;
    VisitExistingCells(yMin, yMax, [&](const Cell& cell) {
        const TileInstance* tile = cell.Tile();
        if (!tile) return;
        // A reference of 0 or more marks a part of another tile. Only a tile without one counts as
        // itself, so a piece made of several parts is not counted once for each.
        const bool isItself = tile->Reference() < 0 && tile->Tile()->ObjectiveAlias() == aliasType;
        if (!isItself && !(checkInsideFrames && IsFramedTileAlias(*tile, aliasType, gamelogic))) return;
        if (aliasType == TileType::WaterDrain) {
            const auto* drain = tile->GetComponent<WaterDrainComponent>();
            if (drain && drain->IsConnected()) return;
        }
        // A tile whose damage is the objective adds its hit points, so one with 3 adds 3, while
        // other tiles add 1.
        count += tile->Tile()->DamageIsObjectiveValue() ? tile->HitPoints() : 1;
    });
    return count;
}

int32_t Grid::CountObjectiveLayers(LayerType aliasType, int32_t yMin, int32_t yMax) const {
    int32_t count = 0;
    VisitExistingCells(yMin, yMax, [&](const Cell& cell) {
        for (const LayerInstance* layer : cell.Layers()) {
            count += layer->Reference() < 0 && layer->Layer()->ObjectiveAlias() == aliasType;
        }
    });
    return count;
}

int32_t Grid::CountCellsWithNoLayer(int32_t yMin, int32_t yMax) const {
    int32_t count = 0;
    VisitExistingCells(yMin, yMax, [&](const Cell& cell) { count += !cell.HasLayer(); });
    return count;
}

int32_t Grid::CountNonIgnoredLayers(const GenericList<LayerInstance*>& layers) {
    int32_t count = 0;
    for (const LayerInstance* layer : layers) count += !layer->Layer()->IsIgnored();
    return count;
}

void Grid::FindCellsWithBlocks(bool canBeDamagedOnly, GenericList<Cell*>& result) const {
    FindCellsWithBlocks(canBeDamagedOnly, 0, m_height - 1, result);
}

void Grid::FindCellsWithBlocks(bool canBeDamagedOnly, int32_t yMin, int32_t yMax, GenericList<Cell*>& result) const {
    VisitExistingCells(yMin, yMax, [&](Cell& cell) {
        const TileInstance* tile = cell.Tile();
        if (!tile || !(tile->Tile()->BlocksCascade() || tile->IsBreakable())) return;
        if (!canBeDamagedOnly || tile->Tile()->CanBeDamaged()) result.Add(&cell);
    });
}

void Grid::FindCellsWithConsumables(Gamelogic* gamelogic, int32_t yMin, int32_t yMax,
                                    GenericList<Cell*>& result) const {
    const ConsumerControl& consumers = gamelogic->GridControl().ConsumerControl();
    VisitExistingCells(yMin, yMax, [&](Cell& cell) {
        if (cell.Tile() && consumers.HasConsumer(cell.Tile()->Type())) result.Add(&cell);
    });
}

void Grid::FindCellsWithCollectableTiles(GenericList<Cell*>& result) const {
    FindCellsWithCollectableTiles(0, m_height - 1, result);
}

void Grid::FindCellsWithCollectableTiles(int32_t yMin, int32_t yMax, GenericList<Cell*>& result) const {
    VisitExistingCells(yMin, yMax, [&](Cell& cell) {
        const TileInstance* tile = cell.Tile();
        if (tile && !tile->IsBooster() && tile->Tile()->CanBeDamaged()) result.Add(&cell);
    });
}

TileInstance* Grid::GetTileById(int32_t id) const {
    for (const Cell* cell : m_items) {
        if (cell && cell->Tile() && cell->Tile()->Id() == id) return cell->Tile();
    }
    return nullptr;
}

LayerInstance* Grid::GetLayerById(int32_t id) const {
    for (const Cell* cell : m_items) {
        if (!cell) continue;
        for (LayerInstance* layer : cell->Layers()) {
            if (layer->Id() == id) return layer;
        }
    }
    return nullptr;
}

// A chain of references that is longer than the board has cells is a ring, which only a broken level makes.
TileInstance* Grid::ResolveTile(TileInstance* tile) const {
    // Follows references until a tile has none: a part that refers to 7 leads to the tile with id
    // 7. An id that is not on the board ends in null, which callers must expect. On a 9 by 9 board
    // the check fails once steps reaches 82.
    for (int32_t steps = 0; tile && tile->Reference() >= 0; ++steps) {
        DebugUtil::AssertTrue(steps <= m_width * m_height, "Tiles are parts of each other");
        tile = GetTileById(tile->Reference());
    }
    return tile;
}

LayerInstance* Grid::ResolveLayer(LayerInstance* layer) const {
    for (int32_t steps = 0; layer && layer->Reference() >= 0; ++steps) {
        DebugUtil::AssertTrue(steps <= m_width * m_height, "Layers are parts of each other");
        layer = GetLayerById(layer->Reference());
    }
    return layer;
}

// Objectives

ObjectiveType Grid::GetObjective(const TileInstance& tile, const GenericList<Objective>& objectives,
                                 bool checkInsideFrames, Gamelogic* gamelogic) {
    const ObjectiveType own = Objective::ObjectiveFromTile(tile.Tile()->ObjectiveAlias());
    // The order of the list decides: the first open objective that fits the tile or something
    // framed in it wins, so framed content can come before the tile's own objective.
    for (const Objective& objective : objectives) {
        if (gamelogic) {
            const ObjectiveStatus* status = gamelogic->GetObjectiveStatus(objective.type);
            if (status && status->current >= objective.target) continue;
        }
        if (objective.type == own) return own;
        if (checkInsideFrames && IsFramedTileAlias(tile, Objective::TileFromObjective(objective.type), gamelogic)) {
            return objective.type;
        }
    }
    return ObjectiveType::None;
}

// Progress is not looked at here, unlike for tiles, so the caller has to do it. A Reveal layer
// alone in its stack gives None, and with a second layer that is not ignored it gives Reveal.
ObjectiveType Grid::GetObjective(const GenericList<LayerInstance*>& layers, int32_t index,
                                 const GenericList<Objective>& objectives) const {
    const LayerInstance* layer = ResolveLayer(layers[index]);
    if (!layer) return ObjectiveType::None;
    const ObjectiveType own = Objective::ObjectiveFromLayer(layer->Layer()->ObjectiveAlias());
    for (const Objective& objective : objectives) {
        // Carpet is wanted where it does not lie yet, so a carpet layer does not make its cell a
        // target. IsObjectiveCell looks for such cells through search.spread.
        if (objective.type == ObjectiveType::Carpet || objective.type == ObjectiveType::DoubleCarpet) continue;
        if (objective.type != own) continue;
        // What is to be revealed must lie under or over something.
        if (own != ObjectiveType::Reveal || CountNonIgnoredLayers(layers) >= 2) return own;
    }
    return ObjectiveType::None;
}

bool Grid::HasSpreadObjective(const GenericList<Objective>& objectives) const {
    for (const Objective& objective : objectives) {
        if (objective.type == ObjectiveType::Carpet || objective.type == ObjectiveType::DoubleCarpet) {
            // The first carpet objective in the list settles the answer. Carpet needs a layer of
            // its type on the board to spread from.
            return HasLayer(Objective::LayerFromObjective(objective.type));
        }
    }
    return false;
}

bool Grid::HasWaterObjective(const GenericList<Objective>& objectives) const {
    const auto isWater = [](const Objective& objective) { return objective.type == ObjectiveType::Water; };
    return objectives.FindIndex(isWater) >= 0 && HasTile(TileType::WaterSource);
}

bool Grid::HasWallObjective(const GenericList<Objective>& objectives) const {
    const auto isWall = [](const Objective& objective) { return objective.type == ObjectiveType::ThreadWall; };
    return objectives.FindIndex(isWall) >= 0 &&
           (HasLayer(LayerType::ThreadWallVtLeft) || HasLayer(LayerType::ThreadWallHzBottom));
}

// Holds what stays the same for all cells of one search. The last three flags can need a scan of
// the whole board, so they are worked out once and not for each cell.
struct Grid::ObjectiveSearch {
    const GenericList<Objective>& objectives;
    bool checkInsideFrames;
    bool includeOnlyIncomplete;
    bool canBeDamagedOnly;
    Gamelogic* gamelogic;
    bool spread; // carpet can still spread
    bool water;
    bool wall;

    bool Counts(ObjectiveType type) const { return !includeOnlyIncomplete || IsOpen(gamelogic, type); }
    bool HasBelt(const Cell& cell) const {
        return gamelogic && gamelogic->GridControl().ConveyorBeltControl().HasBelt(cell);
    }
};

void Grid::FindCellsWithObjectives(const GenericList<Objective>& objectives, const ObjectiveQuery& query,
                                   GenericList<Cell*>& result) const {
    const int32_t yMin = query.yMin;
    // Only the upper row is clamped, so a query may reach past the top of the board, but yMin must
    // not be negative.
    const int32_t yMax = std::min(query.yMax, m_height - 1);
    const ObjectiveSearch search = {
        .objectives = objectives,
        .checkInsideFrames = query.checkInsideFrames,
        .includeOnlyIncomplete = query.includeOnlyIncomplete,
        .canBeDamagedOnly = query.canBeDamagedOnly,
        .gamelogic = query.gamelogic,
        .spread = HasSpreadObjective(objectives),
        .water = HasWaterObjective(objectives),
        .wall = HasWallObjective(objectives),
    };
    VisitExistingCells(yMin, yMax, [&](Cell& cell) {
        if (IsObjectiveCell(cell, search)) result.Add(&cell);
    });
    // Cells that the caller already had in the list count here too, so the fallback below needs a
    // list that was passed in empty.
    if (!search.spread || !result.IsEmpty()) return;

    // Nothing serves the carpet directly, so open up the ground for it.
    VisitExistingCells(yMin, yMax, [&](Cell& cell) {
        const bool canBeOpened =
            !cell.HasLayer() || cell.HasHitConsumingLayer() || cell.HasHitAbsorbingLayerAboveTile();
        if (canBeOpened && !search.HasBelt(cell) && CanGiveWay(cell.Tile())) result.Add(&cell);
    });
}

bool Grid::IsObjectiveCell(const Cell& cell, const ObjectiveSearch& search) const {
    TileInstance* tile = cell.Tile();
    if (tile) {
        // A part is judged by the damage rules of the tile it belongs to, while its objective is
        // still read from the part itself. If the whole cannot be found, the tile gives no reason,
        // but the tests below still run.
        const TileInstance* whole = search.canBeDamagedOnly ? ResolveTile(tile) : tile;
        if (whole && (!search.canBeDamagedOnly || whole->Tile()->CanBeDamaged())) {
            const ObjectiveType type =
                GetObjective(*tile, search.objectives, search.checkInsideFrames, search.gamelogic);
            if (type != ObjectiveType::None && search.Counts(type)) return true;
        }
    }

    for (int32_t i = 0; i < cell.Layers().Count(); ++i) {
        const ObjectiveType type = GetObjective(cell.Layers(), i, search.objectives);
        if (type != ObjectiveType::None && search.Counts(type)) return true;
    }

    if (search.wall && Walls::HasAdjacentWall(cell, *this, MatchConfig::Direction::AnyDirection)) return true;

    if (search.spread && !cell.HasObjectiveCarpet() && cell.CanReceiveCarpet() && !search.HasBelt(cell) &&
        CanGiveWay(tile)) {
        return true;
    }

    // Without a water objective top stays null, which ends the test. Mud counts only as the top
    // layer, and only if the cell has no tile or one that a hit really damages.
    const LayerInstance* top = search.water ? cell.TopLayer() : nullptr;
    return top && top->Layer()->ObjectiveAlias() == LayerType::Mud &&
           (!tile || (tile->Tile()->CanBeDamaged() && !tile->Tile()->TakesZeroDamage())) &&
           search.Counts(ObjectiveType::Water);
}

// Areas, neighbours and lines

GenericList<Cell*> Grid::GetFloodFillArea(const Point& start, const IFilter<Cell*>& filter) const {
    return GetFloodFillArea(start.x, start.y, filter);
}

GenericList<Cell*> Grid::GetFloodFillArea(int32_t x, int32_t y, const IFilter<Cell*>& filter) const {
    GenericList<Cell*> area;
    FloodFill(area, x, y, filter);
    return area;
}

// Spreads to the four sides, not diagonally. The area doubles as the record of visited cells:
// without the Contains test, two neighbours would add each other forever. Cells already in the
// list on entry therefore act as a border.
void Grid::FloodFill(GenericList<Cell*>& area, int32_t x, int32_t y, const IFilter<Cell*>& filter) const {
    // The last one waiting is visited next.
    std::vector<Point> waiting = {{x, y}};
    while (!waiting.empty()) {
        const Point point = waiting.back();
        waiting.pop_back();
        Cell* cell = Get(point);
        if (!cell || !cell->Exists() || area.Contains(cell) || !filter.Filter(cell)) continue;
        area.Add(cell);
        // Pushed without a check, because each point is tested when it is taken out. The area
        // grows towards lower y first, as that point is pushed last.
        waiting.insert(waiting.end(),
                       {point + Point(1, 0), point + Point(0, 1), point - Point(1, 0), point - Point(0, 1)});
    }
}

void Grid::FindBreakableNeighbors(const Cell& cell, GenericList<TileInstance*>& neighbors, MatchGroup matchedGroup,
                                  bool allowNonBlockers) const {
    FindBreakableNeighbors(cell, neighbors, matchedGroup, allowNonBlockers, 0, m_height - 1, nullptr);
}

void Grid::FindBreakableNeighbors(const Cell& cell, GenericList<TileInstance*>& neighbors, MatchGroup matchedGroup,
                                  bool allowNonBlockers, int32_t yMin, int32_t yMax,
                                  GenericList<TileInstance*>* hitTiles) const {
    for (const Point& step : NeighborSteps) {
        const Cell* neighbor = Get(cell.Position() + step);
        if (!neighbor || neighbor->Y() < yMin || neighbor->Y() > yMax || !neighbor->Tile()) continue;
        AddBreakableNeighbor(neighbor->Tile(), neighbors, matchedGroup, allowNonBlockers, hitTiles);
    }
}

void Grid::AddBreakableNeighbor(TileInstance* tile, GenericList<TileInstance*>& neighbors, MatchGroup matchedGroup,
                                bool allowNonBlockers, GenericList<TileInstance*>* hitTiles) const {
    // The conditions are checked on the whole tile, yet the list gets the part that lies beside
    // the cell.
    TileInstance* whole = ResolveTile(tile);
    if (!whole || !whole->IsBreakable()) return;
    if (!allowNonBlockers && !whole->Tile()->BlocksCascade()) return;
    if (matchedGroup != MatchGroup::None && whole->Tile()->OnlyDamagedBySameGroupMatches() &&
        whole->Group() != matchedGroup) {
        return;
    }
    if (neighbors.Contains(tile)) return;
    // Two parts of one tile are different entries in neighbors, so only hitTiles keeps the whole
    // from being hit twice. If parts 12 and 13 both belong to 7, the first is listed and the
    // second dropped, also across calls that share the list.
    if (hitTiles) {
        if (hitTiles->Contains(whole)) return;
        hitTiles->Add(whole);
    }
    neighbors.Add(tile);
}

void Grid::FindBreakableNeighborLayers(const Cell& cell, GenericList<LayerInstance*>& damagedLayers,
                                       DamageType damageType) const {
    for (const Point& step : NeighborSteps) {
        const Cell* neighbor = Get(cell.Position() + step);
        if (!neighbor) continue;
        for (LayerInstance* layer : neighbor->Layers()) {
            if (PassBreakableLayerHeuristic(*layer, &cell, damagedLayers, damageType)) damagedLayers.Add(layer);
        }
    }
}

bool Grid::PassBreakableLayerHeuristic(const LayerInstance& layer, const Cell* source,
                                       const GenericList<LayerInstance*>& damagedLayers, DamageType damageType) {
    if (!source) return false;
    // A component of this type has the last word and is given the source, the layers found so far
    // and the damage type. Without one, being breakable is enough.
    const GameComponent* component = layer.GetComponent(ComponentType::BreakableLayer);
    if (!component) return layer.IsBreakable();
    return static_cast<const BreakableLayerComponent*>(component)->CanBeDamagedBy(*source, damagedLayers, damageType);
}

namespace {
struct LineSteps {
    int32_t dx, dy;
    int32_t stepX, stepY;
};
} // namespace

// Equal coordinates give a step of -1, but both line walks leave it untaken, because a distance of
// 0 keeps the error from choosing that axis.
static LineSteps StepsBetween(int32_t x0, int32_t y0, int32_t x1, int32_t y1) {
    return {std::abs(x1 - x0), std::abs(y1 - y0), x1 > x0 ? 1 : -1, y1 > y0 ? 1 : -1};
}

// Lists the cells a straight line touches. The sign of error tells what is crossed next: positive
// a step in x, negative a step in y, 0 a corner. From (0, 0) to (2, 1) it starts at 1 and gives
// (0, 0), (1, 0), (1, 1) and (2, 1).
void Grid::GetCellsOverlappedByLine(int32_t x0, int32_t y0, int32_t x1, int32_t y1, GenericList<Cell*>& cells) const {
    const auto [dx, dy, stepX, stepY] = StepsBetween(x0, y0, x1, y1);
    int32_t x = x0;
    int32_t y = y0;
    int32_t error = dx - dy;
    for (int32_t left = 1 + dx + dy; left > 0; --left) {
        AddCell(cells, x, y);
        if (error > 0) {
            x += stepX;
            error -= 2 * dy;
        } else if (error < 0) {
            y += stepY;
            error += 2 * dx;
        } else if (left > 1) { // exactly through a corner: both cells beside it are touched
            // From (0, 0) to (1, 1) this adds (0, 1) and (1, 0) before moving on. The move covers
            // two steps, hence the extra decrement, and left > 1 keeps the last cell from adding
            // neighbours past the end.
            AddCell(cells, x, y + stepY);
            AddCell(cells, x + stepX, y);
            x += stepX;
            y += stepY;
            error += 2 * dx - 2 * dy;
            --left;
        }
    }
}

// Gives a thinner line than GetCellsOverlappedByLine, since x and y can step together. From (0, 0)
// to (3, 1) error starts at 1 and the cells are (0, 0), (1, 0), (2, 1) and (3, 1).
void Grid::GetBresenhamLine(int32_t x0, int32_t y0, int32_t x1, int32_t y1, GenericList<Cell*>& cells) const {
    const auto [dx, dy, stepX, stepY] = StepsBetween(x0, y0, x1, y1);
    int32_t x = x0;
    int32_t y = y0;
    int32_t error = (dx > dy ? dx : -dy) / 2;
    while (true) {
        AddCell(cells, x, y);
        if (x == x1 && y == y1) return;
        // Both tests must see the same value. If the second used the error already lowered by dy,
        // the line to (3, 1) would rise in its first step.
        const int32_t before = error;
        if (before > -dx) {
            error -= dy;
            x += stepX;
        }
        if (before < dy) {
            error += dx;
            y += stepY;
        }
    }
}

// Positions without a cell are skipped, so a line may cross gaps. Cells outside the playing field
// are still added.
void Grid::AddCell(GenericList<Cell*>& cells, int32_t x, int32_t y) const {
    if (Cell* cell = Get(x, y)) cells.Add(cell);
}

std::string Grid::ToString() const {
    std::string text;
    // Rows are written from the highest y down, so the text shows the board the right way up.
    for (int32_t y = m_height - 1; y >= 0; --y) {
        for (int32_t x = 0; x < m_width; ++x) {
            if (!Exists(x, y)) {
                text += '#';
            } else {
                const TileInstance* tile = Get(x, y)->Tile();
                // Only the first letter of the group's text is shown, so groups that share it look
                // alike.
                text += tile ? EnumText(tile->Group())[0] : '-';
            }
        }
        text += '\n';
    }
    return text;
}

} // namespace Core::GameShared
