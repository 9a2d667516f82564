/*
 * Keeps a second board in m_pieces, built only from the reports, and writes both it and the
 * engine's grid in the same form for comparison. Each override brings its own state up to date and
 * then passes the report on to Recorder; without that call the node would not be opened and its
 * EndAction would unbalance the depth. Pieces leave only through GridObjectDisposed, so a
 * collected or replaced object stays until its disposal is reported.
 */
#include "core/support/shadow_board.h"

#include "base/fields.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"

#include <tuple>
#include <utility>

namespace Core::GameShared {

namespace {

std::string TileName(TileType type, MatchGroup group) {
    return std::string(Base::enumName(type)) + "," + std::string(Base::enumName(group));
}

// The covered parts of large objects are never reported. They refer to the whole and share its type; other references
// only say who takes the hits.
bool IsCoveredPart(const Grid& grid, const TileInstance& tile) {
    if (tile.Reference() < 0) return false;
    const TileInstance* whole = grid.GetTileById(tile.Reference());
    // A part whose whole is no longer in the grid counts as covered too. A tile that refers to one
    // of another type is a piece of its own.
    return !whole || whole->Type() == tile.Type();
}

bool IsCoveredPart(const Grid& grid, const LayerInstance& layer) {
    if (layer.Reference() < 0) return false;
    const LayerInstance* whole = grid.GetLayerById(layer.Reference());
    return !whole || whole->Type() == layer.Type();
}

} // namespace

std::string ShadowBoard::TextOf(const Grid& grid) {
    std::map<int32_t, Piece> pieces;
    // Counts layers across the whole grid from 1, so that 0 stays free for tiles. The numbers may
    // differ from those of m_layersSeen, but Text uses only their order within a cell.
    int64_t order = 0;
    for (int32_t i = 0; i < grid.Width() * grid.Height(); ++i) {
        const Cell* cell = grid.Get(i);
        if (const TileInstance* tile = cell->Tile(); tile && !IsCoveredPart(grid, *tile))
            pieces[tile->Id()] = {TileName(tile->Type(), tile->Group()), tile->HitPoints(), cell->Position(), 0};
        for (const LayerInstance* layer : cell->Layers())
            if (!IsCoveredPart(grid, *layer))
                pieces[layer->Id()] = {std::string(Base::enumName(layer->Layer()->Type())), layer->HitPoints(),
                                       cell->Position(), ++order};
    }
    return Text(pieces);
}

std::string ShadowBoard::Text(const std::map<int32_t, Piece>& pieces) {
    // Sorted by row, column, order and id, so the tile stands before the layers of its cell. The
    // id settles ties and keeps two pieces with the same place and order from overwriting each
    // other.
    std::map<std::tuple<int32_t, int32_t, int64_t, int32_t>, const Piece*> sorted;
    for (const auto& [id, piece] : pieces) sorted[{piece.position.y, piece.position.x, piece.order, id}] = &piece;

    std::string text;
    const Point* cell = nullptr;
    for (const auto& [key, piece] : sorted) {
        // A new line starts when the position changes. Tile 5 with 1 hit point and layer 9 with 2
        // in one cell give the position, then " 5:A,B*1 9:C*2".
        if (!cell || *cell != piece->position) text += "\n" + piece->position.ToString();
        cell = &piece->position;
        text += " " + std::to_string(std::get<3>(key)) + ":" + piece->type + "*" + std::to_string(piece->hitPoints);
    }
    return text;
}

void ShadowBoard::Move(int32_t id, const Point& position) {
    const auto found = m_pieces.find(id);
    if (found == m_pieces.end()) return; // the recorder has complained, or it is a covered part
    found->second.position = position;
    // A layer that moves goes on top of those already in the new cell, so it takes the next
    // number. A tile keeps its 0.
    if (found->second.order > 0) found->second.order = ++m_layersSeen;
}

void ShadowBoard::SetHitPoints(int32_t id, int32_t hitPoints) {
    const auto found = m_pieces.find(id);
    if (found != m_pieces.end()) found->second.hitPoints = hitPoints;
}

void ShadowBoard::TileCreated(int32_t id, const std::shared_ptr<const GroupedTileType>& groupedTile,
                              TileType objectiveAlias, MatchGroup group, int32_t hitPoints, Point position,
                              int32_t objectiveValue, int32_t childObjectiveValue, bool isBoosterBlocker) {
    if (groupedTile->type != TileType::SpawnGroupGenerator) // it stands in no cell
        m_pieces[id] = {TileName(groupedTile->type, group), hitPoints, position, 0};
    // Recorder learns of a generator too, so later reports may name it; Move and SetHitPoints then
    // find no piece and do nothing.
    Recorder::TileCreated(id, groupedTile, objectiveAlias, group, hitPoints, position, objectiveValue,
                          childObjectiveValue, isBoosterBlocker);
}

void ShadowBoard::LayerCreated(int32_t id, LayerType type, LayerType objectiveAlias, int32_t hitPoints, Point position,
                               int32_t objectiveValue, int32_t indexInCell) {
    m_pieces[id] = {std::string(Base::enumName(type)), hitPoints, position, ++m_layersSeen};
    Recorder::LayerCreated(id, type, objectiveAlias, hitPoints, position, objectiveValue, indexInCell);
}

void ShadowBoard::GridObjectDisposed(int32_t id) {
    m_pieces.erase(id);
    Recorder::GridObjectDisposed(id);
}

void ShadowBoard::TileDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                              int64_t totalScore) {
    // A tile that has eaten another one reports how much it still wants.
    if (std::exchange(m_eater, -1) != id) SetHitPoints(id, hitPointsLeft);
    Recorder::TileDamaged(id, hitPointsLeft, damageGroup, score, totalScore);
}

void ShadowBoard::TileConsumed(int32_t id, int32_t consumerId) {
    // Holds for the next TileDamaged only, whichever tile that names. After tile 9 eats, a
    // TileDamaged for 9 leaves its hit points alone, and the one after that sets them again.
    m_eater = consumerId;
    Recorder::TileConsumed(id, consumerId);
}

void ShadowBoard::LayerDamaged(int32_t id, int32_t hitPointsLeft, MatchGroup damageGroup, int64_t score,
                               int64_t totalScore) {
    SetHitPoints(id, hitPointsLeft);
    Recorder::LayerDamaged(id, hitPointsLeft, damageGroup, score, totalScore);
}

void ShadowBoard::TileCascaded(int32_t id, Point newPosition) {
    Move(id, newPosition);
    Recorder::TileCascaded(id, newPosition);
}

void ShadowBoard::TilesSwapped(int32_t id1, Point p1, int32_t id2, Point p2, bool triggerBoosters) {
    Move(id1, p1);
    Move(id2, p2);
    Recorder::TilesSwapped(id1, p1, id2, p2, triggerBoosters);
}

void ShadowBoard::ConveyorBeltGridObjectMoved(int32_t id, Point newPosition, std::optional<Point> warpIn) {
    Move(id, newPosition);
    Recorder::ConveyorBeltGridObjectMoved(id, newPosition, warpIn);
}

void ShadowBoard::TilePathShrunk(int32_t shrinkingTileId, int32_t endPieceId, int32_t x, int32_t y) {
    // Only the end piece changes its place; the shrinking tile stays where it is.
    Move(endPieceId, {x, y});
    Recorder::TilePathShrunk(shrinkingTileId, endPieceId, x, y);
}

} // namespace Core::GameShared
