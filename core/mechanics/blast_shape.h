#pragma once

#include "core/board/generic_list.h"
#include "core/board/point.h"
#include "core/board/types.h"

#include <cstdint>
#include <map>

namespace Core::GameShared {

class BoosterComponent;
class Cell;
class Gamelogic;
class Grid;

// The cells that a blast reaches past booster blockers, and the carpet that it brings to each.
class BlastShape {
public:
    struct HitResult {
        bool hit = false;
        LayerType carpetSpreadType = LayerType::None;
    };
    // By grid index.
    using Hits = std::map<int32_t, HitResult>;

    // The booster's own tile does not stand in its way.
    BlastShape(Gamelogic* gamelogic, const BoosterComponent* booster) : m_gamelogic(gamelogic), m_booster(booster) {}

    // A rounded square with the centre and so many rings around it.
    void AddSquare(const Point& centre, int32_t rings);
    // One of its quadrants, without the centre's row and column.
    void AddCorner(const Point& centre, const Point& direction, int32_t rings);
    // What is in the way of a straight line from the piece that explodes.
    void AddLine(const Point& from, const Point& to);

    const Hits& GetHits() const { return m_hits; }

private:
    // False when the walk ends at this cell.
    bool WalkTo(const Point& point, LayerType& carpetOnTheWay);
    void AddCell(const Point& point, LayerType carpetType);
    bool IsBlocker(const Point& point) const;
    LayerType CarpetAt(const Point& point) const;

    Gamelogic* m_gamelogic;
    const BoosterComponent* m_booster;
    Hits m_hits;
};

} // namespace Core::GameShared
