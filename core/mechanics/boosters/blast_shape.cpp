/*
 * Works out which cells a blast reaches and which carpet it carries to each, collecting both in
 * one map by grid index. A square is made of its centre, four arms that walk outwards until a
 * blocker stops them, and four corners that follow a table of rules. The first entry for a cell
 * stays, as later ones do not replace it. A line adds just its far cell, provided that nothing
 * blocks the way.
 */
#include "core/mechanics/boosters/blast_shape.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/grid_object_instance.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"

#include <array>
#include <iterator>
#include <span>

namespace Core::GameShared {

namespace {

// A set of cells in one corner of a blast, by their distance from the centre.
using CornerCells = uint32_t;
// Gives each cell of a 4 by 4 corner its own bit, so that groups of cells are tested with one
// mask: (2, 1) becomes bit 2 + 4 * 1 = 6.
constexpr CornerCells At(int32_t x, int32_t y) { return 1U << (x + 4 * y); }

// How a blast turns around blockers on its way to a cell of the corner.
struct CornerRule {
    int32_t x;
    int32_t y;
    CornerCells anyBlocks;  // one blocker here is enough
    CornerCells bothBlock;  // blockers in all of these close the way
    CornerCells carpetFrom; // besides the centre and the cell itself
};

// For the cell (1, 2), a blocker at (0, 1) is enough to close the way, while (0, 2) and (1, 1)
// close it only together. The first three rules must stay in front, because a blast of two rings
// uses just these.
constexpr CornerRule CornerRules[] = {
    {1, 1, 0, At(0, 1) | At(1, 0), At(0, 1) | At(1, 0)},
    {1, 2, At(0, 1), At(0, 2) | At(1, 1), At(0, 1) | At(1, 1)},
    {2, 1, At(1, 0), At(2, 0) | At(1, 1), At(1, 0) | At(1, 1)},
    {1, 3, At(0, 1) | At(0, 2) | At(1, 1), At(1, 2) | At(0, 3), At(0, 1) | At(0, 2) | At(1, 1) | At(1, 2)},
    {3, 1, At(1, 0) | At(2, 0) | At(1, 1), At(2, 1) | At(3, 0), At(1, 0) | At(2, 0) | At(1, 1) | At(2, 1)},
    {2, 2, At(1, 1), At(1, 2) | At(2, 1), At(0, 1) | At(1, 0) | At(1, 1) | At(1, 2) | At(2, 1)},
    {2, 3, At(0, 1) | At(1, 1) | At(1, 2), At(2, 2) | At(1, 3), At(0, 1) | At(1, 1) | At(1, 2) | At(2, 2)},
    {3, 2, At(1, 0) | At(1, 1) | At(2, 1), At(2, 2) | At(3, 1), At(1, 0) | At(1, 1) | At(2, 1) | At(2, 2)},
};
constexpr size_t RulesOfTwoRings = 3;

} // namespace

BlastShape::BlastShape(Gamelogic* gamelogic, const BoosterComponent* booster)
    : m_gamelogic(gamelogic), m_booster(booster), m_grid(gamelogic->GridControl().Grid()) {}

void BlastShape::AddSquare(const Point& centre, int32_t rings) {
    AddCell(centre, CarpetAt(centre));
    // A blocker in the centre closes the row but not the column.
    if (!IsBlocker(centre)) {
        AddArm(centre, {-1, 0}, rings);
        AddArm(centre, {1, 0}, rings);
    }
    AddArm(centre, {0, -1}, rings);
    AddArm(centre, {0, 1}, rings);
    for (const Point direction : {Point(1, 1), Point(1, -1), Point(-1, -1), Point(-1, 1)}) {
        DamageCorner(centre, direction, rings);
    }
}

void BlastShape::AddArm(const Point& centre, const Point& step, int32_t length) {
    LayerType carpet = CarpetAt(centre);
    Point point = centre;
    for (int32_t i = 0; i < length; ++i) {
        point = point + step;
        // The blocker itself is still hit; only the cells behind it are spared.
        AddCell(point, carpet);
        if (IsBlocker(point)) return;
        // Merged after the cell was added, so a cell on an arm gets the carpet found before it and
        // not its own.
        carpet = Carpet::GetCarpetSpreadPrecedence(carpet, CarpetAt(point));
    }
}

void BlastShape::DamageCorner(const Point& centre, const Point& direction, int32_t rings) {
    // The rules are written for positive offsets and mirrored here: with direction (1, -1), the
    // cell (1, 2) lies at the centre plus (1, -2).
    const auto pointAt = [&](int32_t x, int32_t y) { return centre + Point(x * direction.x, y * direction.y); };
    CornerCells blockers = 0;
    std::array<LayerType, 16> carpets{};
    for (int32_t i = 0; i < 16; ++i) {
        const Point point = pointAt(i % 4, i / 4);
        if (IsBlocker(point)) blockers |= 1U << i;
        carpets[i] = CarpetAt(point);
    }
    constexpr CornerCells Gate = At(0, 1) | At(1, 0);
    // The rule for (2, 2) does not look at these two cells, so without this return it could be hit
    // although both ways into the corner are closed.
    if ((blockers & Gate) == Gate) return;

    for (const CornerRule& rule : std::span(CornerRules).first(rings < 3 ? RulesOfTwoRings : std::size(CornerRules))) {
        if ((blockers & rule.anyBlocks) || (blockers & rule.bothBlock) == rule.bothBlock) continue;
        const CornerCells carpetFrom = rule.carpetFrom | At(0, 0) | At(rule.x, rule.y);
        LayerType carpet = LayerType::None;
        for (int32_t i = 0; i < 16; ++i) {
            if (carpetFrom >> i & 1) carpet = Carpet::GetCarpetSpreadPrecedence(carpet, carpets[i]);
        }
        AddCell(pointAt(rule.x, rule.y), carpet);
    }
}

void BlastShape::AddLine(const Point& from, const Point& to) {
    const int32_t index = m_grid.ToIndex(to.x, to.y);
    if (!m_grid.Exists(to) || m_hits.contains(index)) return;
    m_line.Clear();
    m_grid.GetCellsOverlappedByLine(from.x, from.y, to.x, to.y, m_line);
    LayerType carpet = LayerType::None;
    for (const Cell* cell : m_line) {
        // Ends before the target, so a blocker standing on the target itself does not prevent the
        // hit.
        if (cell->Position() == to) break;
        if (IsBlocker(cell->Position())) return;
        carpet = Carpet::GetCarpetSpreadPrecedence(carpet, cell->GetCarpetType());
    }
    m_hits.emplace(index, carpet);
}

GenericList<Point> BlastShape::RingAround(const GridObjectInstance& piece, int32_t distance) {
    // A piece extends right and down from its position. One of 2 by 2 at (4, 4) covers columns 4
    // to 5 and rows 3 to 4, so distance 1 gives columns 3 to 6 and rows 2 to 5.
    const int32_t left = piece.X() - distance;
    const int32_t right = piece.X() + piece.Width() - 1 + distance;
    const int32_t top = piece.Y() + distance;
    const int32_t bottom = piece.Y() - piece.Height() + 1 - distance;
    GenericList<Point> ring;
    // Leaves out the corners, which the next loop adds, so from distance 1 on no cell comes twice.
    for (int32_t x = left + 1; x < right; ++x) {
        ring.Add({x, bottom});
        ring.Add({x, top});
    }
    for (int32_t y = bottom; y <= top; ++y) {
        ring.Add({left, y});
        ring.Add({right, y});
    }
    return ring;
}

void BlastShape::AddCell(const Point& point, LayerType carpetType) {
    if (m_grid.Exists(point)) m_hits.emplace(m_grid.ToIndex(point.x, point.y), carpetType);
}

bool BlastShape::IsBlocker(const Point& point) const {
    return BoosterComponent::IsBoosterBlocker(m_gamelogic, m_grid.Get(point), m_booster);
}

LayerType BlastShape::CarpetAt(const Point& point) const { return Cell::GetCarpetType(m_grid.Get(point)); }

} // namespace Core::GameShared
