/*
 * Answers what may happen in one field of the board by searching its stack of layers and, for some
 * questions, looking at its tile. Many answers are one test run over the stack from the bottom,
 * while the searches for the top layer and for carpet run from the top down. Several first ask for
 * a top layer, so a stack of nothing but walls and ignored layers then counts as empty. No answer
 * is cached, so it holds only until the tile or the stack changes.
 */
#include "core/board/model/cell.h"

#include "core/board/config/objective.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/level_heap.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/mechanics/terrain/walls.h"

namespace Core::GameShared {

namespace {

// The lowest layer of the stack for which the test holds.
template<class Test> LayerInstance* FindLayer(const GenericList<LayerInstance*>& layers, const Test& test) {
    for (LayerInstance* layer : layers) {
        if (test(*layer)) return layer;
    }
    return nullptr;
}

// The flags name the side the input comes from, with y growing upwards. For a cell at (2, 3),
// input from (3, 3) is refused by right and input from (2, 4) by up. A diagonal source is checked
// against both of its sides.
bool RefusesInput(const TileInputFlags& flags, const Point& cell, const Point& from) {
    if (from == cell && flags.direct) return true;
    if (from.x > cell.x && flags.right) return true;
    if (from.x < cell.x && flags.left) return true;
    if (from.y > cell.y && flags.up) return true;
    return from.y < cell.y && flags.down;
}

} // namespace

Cell::Cell(const Cell& other, LevelHeap& heap)
    : m_position(other.m_position), m_exists(other.m_exists), m_isPassThrough(other.m_isPassThrough),
      m_isCascadeSource(other.m_isCascadeSource), m_initTileGroup(other.m_initTileGroup),
      m_spawnerGroup(other.m_spawnerGroup) {
    if (other.m_tile) {
        m_tile = heap.Make<TileInstance>(*other.m_tile);
        // Ties the copy to the new cell, because it was made from an instance that belongs to the
        // source cell.
        m_tile->ResetCell(this);
    }
    for (const LayerInstance* layer : other.m_layers) {
        auto* copy = heap.Make<LayerInstance>(*layer);
        copy->ResetCell(this);
        m_layers.Add(copy);
    }
}

LayerInstance* Cell::FindTopLayer() const {
    for (int32_t i = m_layers.Count() - 1; i >= 0; --i) {
        const Layer& type = *m_layers[i]->Layer();
        if (!type.IsIgnored() && !Walls::IsWall(type)) return m_layers[i];
    }
    return nullptr;
}

// Matches by id and not by pointer. The layer passed in must not be null.
int32_t Cell::GetLayerIndex(const LayerInstance* layer) const {
    return m_layers.FindIndex([&](const LayerInstance* other) { return other->Id() == layer->Id(); });
}

LayerInstance* Cell::GetLayerInstanceByObjectiveAlias(LayerType type) const {
    return FindLayer(m_layers, [&](const LayerInstance& layer) { return layer.Layer()->ObjectiveAlias() == type; });
}

// Walls and ignored layers alone do not block input, but once there is a top layer the whole stack
// is asked, those layers included.
bool Cell::LayerAllowsTileInput() const {
    return !HasLayer() ||
           !FindLayer(m_layers, [](const LayerInstance& layer) { return !layer.Layer()->IsTileInputAllowed(); });
}

// A layer that forbids tile input in either cell closes the way before directions are looked at.
// An empty stack here returns true at once, whatever lies in the other cell, so a full answer
// needs the question asked both ways.
bool Cell::InputBlockedByLayerFrom(const Cell& from) const {
    if (!HasAnyLayer()) return true;
    if (!LayerAllowsTileInput() || !from.LayerAllowsTileInput()) return false;
    return !FindLayer(m_layers, [&](const LayerInstance& layer) {
        return RefusesInput(layer.Layer()->PreventedTileInputs(), m_position, from.m_position);
    });
}

// Each cell's flags guard only its own sides: between (2, 3) and (3, 3), right must be free on the
// first and left on the second. The result is the same whichever cell asks.
bool Cell::LayerAllowsTileInputFrom(const Cell& from) const {
    return InputBlockedByLayerFrom(from) && from.InputBlockedByLayerFrom(*this);
}

bool Cell::LayerAllowsInput(const Cell* from, const Cell* to) {
    return from && to && from->LayerAllowsTileInputFrom(*to);
}

LayerInstance* Cell::HitAbsorbingLayerAboveTile() const {
    if (!HasLayer()) return nullptr;
    return FindLayer(m_layers, [](const LayerInstance& layer) { return layer.Layer()->TakesDamageBeforeTile(); });
}

LayerInstance* Cell::HitConsumingLayer() const {
    if (!HasLayer()) return nullptr;
    return FindLayer(m_layers, [](const LayerInstance& layer) {
        const Layer& type = *layer.Layer();
        return type.IsBreakable() && type.CanBeDamaged() && !Walls::IsWall(type);
    });
}

// The order is the rule: a layer that takes damage before the tile comes first, then one that can
// be broken, then the top layer. Null when there is no top layer, since all three searches then
// find nothing.
LayerInstance* Cell::NextHitReceivingLayer() const {
    if (LayerInstance* absorbing = HitAbsorbingLayerAboveTile()) return absorbing;
    if (LayerInstance* consuming = HitConsumingLayer()) return consuming;
    return TopLayer();
}

bool Cell::CanHitTileDirectly() const {
    return !HasHitAbsorbingLayerAboveTile() && m_tile && m_tile->Tile()->CanBeDamaged();
}

bool Cell::LayerPreventsMatching() const {
    return HasLayer() &&
           FindLayer(m_layers, [](const LayerInstance& layer) { return !layer.Layer()->IsTileMatchAllowed(); });
}

bool Cell::LayerPreventsTargeting() const {
    return HasLayer() &&
           FindLayer(m_layers, [](const LayerInstance& layer) { return !layer.Layer()->TileVisibleForTargeting(); });
}

bool Cell::LayerPreventsCarpetSpreadFromCell() const {
    return HasLayer() && FindLayer(m_layers, [](const LayerInstance& layer) {
               return layer.Layer()->LayerPreventsCarpetSpreadFromCell();
           });
}

bool Cell::LayerPreventsBoosterBlock() const {
    return HasLayer() &&
           FindLayer(m_layers, [](const LayerInstance& layer) { return layer.Layer()->TileBoosterBlockPrevented(); });
}

bool Cell::GetWalls(GenericList<LayerInstance*>& walls) const {
    // The list may already hold walls of other cells, so the answer comes from its growth and not
    // from its being non-empty.
    const int32_t before = walls.Count();
    for (LayerInstance* layer : m_layers) {
        if (Walls::IsWall(*layer->Layer())) walls.Add(layer);
    }
    return walls.Count() > before;
}

bool Cell::HasHostedWalls() const {
    return FindLayer(m_layers, [](const LayerInstance& layer) { return Walls::IsWall(*layer.Layer()); });
}

bool Cell::WaterCanPassThrough() const {
    return !HasLayer() || !FindLayer(m_layers, [](const LayerInstance& layer) {
        return !Walls::IsWall(*layer.Layer()) && layer.IsBreakable() && !layer.Layer()->TakesDamageBeforeTile();
    });
}

LayerType Cell::GetCarpetType() const {
    if (!m_exists || LayerPreventsCarpetSpreadFromCell()) return LayerType::None;
    for (int32_t i = m_layers.Count() - 1; i >= 0; --i) {
        const LayerType carpet = Carpet::FilterCarpetType(m_layers[i]->Type());
        if (carpet != LayerType::None) return carpet;
    }
    return LayerType::None;
}

bool Cell::HasObjectiveCarpet() const { return Objective::ObjectiveFromLayer(GetCarpetType()) != ObjectiveType::None; }

// An empty stack qualifies. DoubleCarpet1 is the one layer type let through by name, so a cell
// that carries it can still take carpet.
bool Cell::CanReceiveCarpet() const {
    return !FindLayer(m_layers, [](const LayerInstance& layer) {
        const Layer& type = *layer.Layer();
        return !type.IsIgnored() && type.Type() != LayerType::DoubleCarpet1 && !Walls::IsWall(type);
    });
}

bool Cell::HasBlock(const Cell* cell) {
    return cell && cell->m_exists && cell->m_tile && cell->m_tile->IsBreakable() && !cell->m_tile->IsDestroyed();
}

bool Cell::CrossesEdge(const Cell& to) const {
    const Point step = to.m_position - m_position;
    if (m_tile && CrossesEdge(*m_tile, step.x, step.y)) return true;
    return FindLayer(m_layers, [&](const LayerInstance& layer) { return CrossesEdge(layer, step.x, step.y); });
}

// Only the signs of the step matter: (0, 1) tests the top edge, (1, 1) tests right and top, and
// (0, 0) crosses nothing.
bool Cell::CrossesEdge(const GridObjectInstance& instance, int32_t dx, int32_t dy) {
    const GridObjectEdges& edges = instance.Edges();
    return (dx > 0 && edges.right) || (dx < 0 && edges.left) || (dy > 0 && edges.top) || (dy < 0 && edges.bottom);
}

bool Cell::TileTypeToExists(const GroupedTileType* descriptor, bool hidden) {
    return !hidden && descriptor && descriptor->type != TileType::None &&
           descriptor->type != TileType::EmptyCascadeBlocker && descriptor->type != TileType::CascadeSource;
}

// True for ordinary tiles as well, so it has to be read together with TileTypeToExists.
// TileType::None gives false there and true here, a gap that tiles fall through, while
// EmptyCascadeBlocker gives false for both.
bool Cell::TileTypeToIsPassThrough(const GroupedTileType* descriptor, bool hidden) {
    return !hidden && descriptor && descriptor->type != TileType::EmptyCascadeBlocker &&
           descriptor->type != TileType::CascadeSource;
}

bool Cell::TileTypeToIsCascadeSource(const GroupedTileType* descriptor, bool hidden) {
    return !hidden && descriptor && descriptor->type == TileType::CascadeSource;
}

std::string Cell::ToString() const {
    return "{Cell " + m_position.ToString() + ": " + (m_tile ? m_tile->ToString() : "null") + ", " + LayersToString() +
           "}";
}

std::string Cell::LayersToString() const {
    if (!HasAnyLayer()) return "none";
    std::string text = m_layers[0]->ToString();
    for (int32_t i = 1; i < m_layers.Count(); ++i) text += "\n, " + m_layers[i]->ToString();
    return text;
}

} // namespace Core::GameShared
