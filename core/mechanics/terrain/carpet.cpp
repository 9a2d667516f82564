/*
 * Ranks the carpet types against one another and works out how carpet travels over the grid. The
 * class keeps no state: a booster passes its carried type and origin into SetSpreadsCarpet and
 * takes the returned type on to the next cell. Spreads are queued through GridControl, not applied
 * here.
 */
#include "core/mechanics/terrain/carpet.h"

#include "core/board/config/piece_types.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/rules/gamelogic.h"

#include <cmath>

namespace Core::GameShared {

bool Carpet::IsCarpet(LayerType type) {
    return type == LayerType::Carpet || type == LayerType::DoubleCarpet1 || type == LayerType::DoubleCarpet2;
}

LayerType Carpet::FilterCarpetType(LayerType type) { return IsCarpet(type) ? type : LayerType::None; }

LayerType Carpet::GetCarpetSpreadPrecedence(LayerType a, LayerType b) {
    // The order of this list is the ranking, so DoubleCarpet2 beats DoubleCarpet1 and Carpet beats
    // both. Types that are no carpet match nothing and can't win.
    for (const LayerType carpet : {LayerType::Carpet, LayerType::DoubleCarpet2, LayerType::DoubleCarpet1}) {
        if (a == carpet || b == carpet) return carpet;
    }
    return LayerType::None;
}

LayerType Carpet::GetCarpetSpreadPrecedence(const GenericList<LayerType>& types) {
    LayerType strongest = LayerType::None;
    for (const LayerType type : types) strongest = GetCarpetSpreadPrecedence(strongest, type);
    return strongest;
}

LayerType Carpet::GetCarpetSpreadPrecedence(const Cell& cell, const GenericList<CarpetSpread>& spreads) {
    LayerType strongest = LayerType::None;
    for (const CarpetSpread& spread : spreads) {
        if (spread.cell == &cell) strongest = GetCarpetSpreadPrecedence(strongest, spread.carpetType);
    }
    return strongest;
}

LayerType Carpet::SetSpreadsCarpet(Gamelogic& gamelogic, LayerType carried, Cell* next,
                                   const GenericList<Cell*>& damagedCells, std::optional<Point>& origin) {
    const LayerType present = Cell::GetCarpetType(next);
    const LayerType strongest = GetCarpetSpreadPrecedence(carried, present);
    if (!next) return strongest;

    // The carpet already in the cell outranks the carried one, so nothing is laid and the walk
    // goes on with the stronger type from here.
    if (carried != strongest) {
        origin = next->Position();
        return strongest;
    }
    // Past the check above, carried is the strongest, so a difference means that the cell has a
    // weaker carpet or none.
    const bool bringsNewCarpet = carried != LayerType::None && carried != present;
    if (bringsNewCarpet && next->Exists() && damagedCells.Contains(next) &&
        !(next->Tile() && BoosterChainResolver::PreventsCarpetSpread(next->Tile()))) {
        gamelogic.GridControl().SpreadCarpet({origin, next, carried});
    }
    return strongest;
}

Point Carpet::ResolveFrom(const std::optional<Point>& origin, const Point& sample) {
    if (!origin) return sample;
    // An axis takes no step when its distance is less than half the other. From origin (0, 0),
    // sample (4, 1) steps only in x and gives (3, 1), while (3, 2) steps in both and gives (2, 1).
    const Point offset = sample - *origin;
    const auto distanceX = static_cast<float>(std::abs(offset.x));
    const auto distanceY = static_cast<float>(std::abs(offset.y));
    const int32_t stepX = distanceY * 0.5F > distanceX ? 0 : (offset.x < 0 ? -1 : 1);
    const int32_t stepY = distanceX * 0.5F > distanceY ? 0 : (offset.y < 0 ? -1 : 1);
    return sample - Point(stepX, stepY);
}

int32_t Carpet::ResolveSquareDistance(const std::optional<Point>& origin, const Point& sample) {
    return origin ? Point::SquareDistance(*origin, sample) : 0;
}

} // namespace Core::GameShared
