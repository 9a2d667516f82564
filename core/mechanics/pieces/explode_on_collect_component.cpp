/*
 * Works out the reach of a blast once, when the activation starts, and then damages the cells ring
 * by ring. InitHits combines the four corners of the piece with straight lines and stores the
 * result by grid index; each Step moves one ring outwards and hits the cells found there.
 */
#include "core/mechanics/pieces/explode_on_collect_component.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/rules/gamelogic.h"

#include <algorithm>

namespace Core::GameShared {

static constexpr const char* KEY_RADIUS = "radius";
static constexpr const char* KEY_SHAPE = "shape";

namespace {

constexpr int32_t CornerRings = 3;

} // namespace

void ExplodeOnCollectComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (config.Has(KEY_RADIUS)) m_radius = config.GetCount(KEY_RADIUS);
    // Any text other than "Diamond" gives the normal shape.
    if (config.Has(KEY_SHAPE)) m_shape = config.GetString(KEY_SHAPE) == "Diamond" ? Shape::Diamond : Shape::Normal;
}

void ExplodeOnCollectComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterComponent::StartActivation(gamelogic);
    m_activationStep = 0;
    m_hits.Clear();
    InitHits(gamelogic);
}

void ExplodeOnCollectComponent::InitHits(Gamelogic* gamelogic) {
    const Grid& grid = gamelogic->GridControl().Grid();
    m_radius = std::min(m_radius, grid.Width() + grid.Height()); // more would only take time
    // The position is the top left cell and y grows upwards: a piece of 2 by 2 at (3, 5) has its
    // right edge at 4 and its bottom at 4.
    const int32_t left = m_parent->X();
    const int32_t top = m_parent->Y();
    const int32_t right = left + m_parent->Width() - 1;
    const int32_t bottom = top - m_parent->Height() + 1;

    BlastShape blast(gamelogic, this);
    blast.DamageCorner({left, top}, {-1, 1}, CornerRings);
    blast.DamageCorner({right, top}, {1, 1}, CornerRings);
    blast.DamageCorner({right, bottom}, {1, -1}, CornerRings);
    blast.DamageCorner({left, bottom}, {-1, -1}, CornerRings);
    // The corners have decided about the cells near them; a straight line decides about all others.
    const auto isNearCorner = [&](int32_t x, int32_t y) {
        const int32_t dx = std::abs(x - left);
        const int32_t dy = std::abs(y - top);
        if ((x >= left && x <= right) || (y >= bottom && y <= top)) return false;
        return dx <= CornerRings && dy <= CornerRings && dx + dy < 2 * CornerRings;
    };
    for (int32_t y = bottom - m_radius; y <= top + m_radius; ++y) {
        for (int32_t x = left - m_radius; x <= right + m_radius; ++x) {
            if (isNearCorner(x, y)) continue;
            // Each line starts at the cell of the piece that is nearest to its goal. For a piece
            // over x 3 to 4 and y 4 to 5, the goal (6, 4) gets (4, 4) as its start.
            const Point from(std::clamp(x, left, right), std::clamp(y, bottom, top));
            const bool isTooFar = Point::ManhattanDistance(from, {x, y}) > m_radius;
            // With radius 2, a cell two columns and two rows away has distance 4: the diamond
            // leaves it out, the normal shape includes it.
            if (m_shape == Shape::Normal || !isTooFar) blast.AddLine(from, {x, y});
        }
    }
    m_blast = blast.GetHits();
}

bool ExplodeOnCollectComponent::Step(BoosterChainResolver* chainResolver) {
    // Counting up first means that ring 0, the piece itself, is not hit. Radius 2 takes two calls,
    // and the second answers true; radius 0 ends at once without a hit.
    if (m_activationStep < m_radius) HitRing(*chainResolver, ++m_activationStep);
    return m_activationStep >= m_radius;
}

void ExplodeOnCollectComponent::HitRing(BoosterChainResolver& chainResolver, int32_t ring) {
    const Grid& grid = chainResolver.Gamelogic()->GridControl().Grid();
    for (const Point& point : BlastShape::RingAround(*m_parent, ring)) {
        // Rings can reach over the edge, so this comes before the index is computed and the cell
        // is fetched.
        if (!grid.Exists(point)) continue;
        const Point position = m_parent->Position().value();
        if (m_shape == Shape::Diamond && Point::ManhattanDistance(point, position) > m_radius) continue;
        const auto hit = m_blast.find(grid.ToIndex(point.x, point.y));
        if (hit == m_blast.end()) continue;
        // The carpet setting comes from the entry of this one cell, so it has to be renewed before
        // each damage call.
        SetSpreadsCarpet(hit->second, true);
        chainResolver.DamageCell(this, grid.Get(point), m_hits.Options());
    }
}

} // namespace Core::GameShared
