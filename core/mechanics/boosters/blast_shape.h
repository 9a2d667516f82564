#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <map>

namespace Core::GameShared {

class BoosterComponent;
class Cell;
class Gamelogic;
class Grid;
class GridObjectInstance;

// The cells that a blast reaches past booster blockers, and the carpet that it brings to each.
class BlastShape {
public:
    // Carpet, or None, by grid index.
    using Hits = std::map<int32_t, LayerType>;

    // The booster's own tile does not stand in its way.
    BlastShape(Gamelogic* gamelogic, const BoosterComponent* booster);

    // A rounded square: the centre with 2 or 3 rings around it.
    void AddSquare(const Point& centre, int32_t rings);
    // One of its quadrants, without the centre's row and column.
    void DamageCorner(const Point& centre, const Point& direction, int32_t rings);
    // A single cell, unless something stands on the straight line to it.
    void AddLine(const Point& from, const Point& to);

    const Hits& GetHits() const { return m_hits; }

    // The cells right around a piece, or further out, in the order in which blasts hit them.
    static GenericList<Point> RingAround(const GridObjectInstance& piece, int32_t distance);

private:
    void AddArm(const Point& centre, const Point& step, int32_t length);
    void AddCell(const Point& point, LayerType carpetType);
    bool IsBlocker(const Point& point) const;
    LayerType CarpetAt(const Point& point) const;

    Gamelogic* m_gamelogic;
    const BoosterComponent* m_booster;
    const Grid& m_grid;
    Hits m_hits;
    GenericList<Cell*> m_line;
};

} // namespace Core::GameShared
