/*
 * Decides whether a hit on one cell damages a wall on one of that cell's edges. FilterDamage first
 * rules out walls at hidden cells and hits that something in the damaged cell blocks. It then asks
 * ReachOf which kinds of wall the hit can damage, given its direction or its booster, and finally
 * compares positions. A wall belongs to one cell only, so the top and right edges of a cell are
 * found as walls of its neighbours.
 */
#include "core/mechanics/terrain/walls.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_line_cleaner_component.h"
#include "core/mechanics/pieces/blinders.h"

#include <cstdlib>

namespace Core::GameShared {

namespace {

using Direction = MatchConfig::Direction;

// Which walls a hit reaches.
struct Reach {
    bool left;
    bool bottom;
};

// Horizontal hits cross left walls and vertical ones cross bottom walls; a direction that is
// neither reaches both.
Reach ReachOf(Direction direction) { return {direction != Direction::Vertical, direction != Direction::Horizontal}; }

Reach ReachOf(const BoosterLineCleanerComponent& cleaner, const LayerInstance& wall) {
    using CombinationType = BoosterLineCleanerComponent::CombinationType;
    const Point offset = wall.Cell()->Position() - cleaner.Parent()->Cell()->Position();
    const CombinationType combination = cleaner.GetCombinationType();
    if (combination == CombinationType::Wide) {
        // A wall stands on the near edge of its cell, so above and to the right the band ends one wall later.
        const bool isInBand = offset.x == 0 || offset.x == 1 || offset.y == 0 || offset.y == 1;
        // The band covers offsets -1 to 1 around the booster, and only walls inside it count. At
        // height offset 5, a left wall at x 1 stands between two band columns and is reached,
        // while those at x -1 and x 2 stand on the band's outer edges and are not.
        return {isInBand || offset.y == -1, isInBand || offset.x == -1};
    }
    const BoosterActivationDirection direction = cleaner.ActivationDirection();
    const bool isCross = combination == CombinationType::Cross;
    // A single line reaches only walls across its own path: left walls in its row or bottom walls
    // in its column. A cross does both.
    return {offset.y == 0 && (isCross || direction == BoosterActivationDirection::Horizontal),
            offset.x == 0 && (isCross || direction == BoosterActivationDirection::Vertical)};
}

Reach ReachOf(const BoosterComponent* source, const LayerInstance& wall, Direction direction) {
    // Without a booster the direction of the hit decides alone, as it does for boosters that have
    // no rule of their own below.
    if (!source) return ReachOf(direction);
    const BoosterType type = source->GetBoosterType();
    if (type == BoosterType::Lightning || type == BoosterType::DamageRandom) return {false, false};
    if (const auto* cleaner = dynamic_cast<const BoosterLineCleanerComponent*>(source)) return ReachOf(*cleaner, wall);
    return ReachOf(direction);
}

// The cell on the other side of the wall.
const Cell* CellBehind(const LayerInstance& wall, const Grid& grid) {
    const Cell& cell = *wall.Cell();
    return wall.Type() == LayerType::ThreadWallVtLeft ? grid.Get(cell.X() - 1, cell.Y())
                                                      : grid.Get(cell.X(), cell.Y() - 1);
}

} // namespace

bool Walls::IsWall(const Layer& layer) {
    return layer.Type() == LayerType::ThreadWallVtLeft || layer.Type() == LayerType::ThreadWallHzBottom;
}

bool Walls::FilterDamage(const Cell& damagedCell, const LayerInstance& wall, const BoosterComponent* source,
                         Direction direction, const GridControl& gridControl) {
    if (IsUnderExpansionArea(wall, gridControl) || DamageBlocked(damagedCell, wall)) return false;

    const Reach reach = ReachOf(source, wall, direction);
    const Point offset = wall.Cell()->Position() - damagedCell.Position();
    if (wall.Type() == LayerType::ThreadWallHzBottom) {
        // The second offset is the wall of the cell above, which is the damaged cell's top edge. A
        // hit on (3, 4) can thus damage the bottom walls of (3, 4) and (3, 5), and by the line
        // below the left walls of (3, 4) and (4, 4).
        return reach.bottom && (offset == Point(0, 0) || offset == Point(0, 1));
    }
    return reach.left && (offset == Point(0, 0) || offset == Point(1, 0));
}

bool Walls::IsUnderExpansionArea(const LayerInstance& wall, const GridControl& gridControl) {
    const Cell* behind = CellBehind(wall, gridControl.Grid());
    // Hiding either side is enough to protect the wall. At the board's edge there may be no cell
    // behind it, hence the null check.
    return gridControl.IsHiddenByExpansionArea(*wall.Cell()) ||
           (behind && gridControl.IsHiddenByExpansionArea(*behind));
}

bool Walls::DamageBlocked(const Cell& damagedCell, const LayerInstance& wall) {
    if (damagedCell.Tile() && damagedCell.Tile()->IsBoosterBlocker()) return true;

    // A left wall is crossed by horizontal hits, so only a horizontal blinder in the damaged cell
    // shields it; a bottom wall needs a vertical one.
    const auto crossing =
        wall.Type() == LayerType::ThreadWallVtLeft ? Blinders::Direction::Horizontal : Blinders::Direction::Vertical;
    return damagedCell.Layers().FindIndex([crossing](const LayerInstance* layer) {
        const std::string& name = layer->Layer()->TypeStringLowered();
        return Blinders::IsBlinder(name) && Blinders::GetBlinderDirection(name) == crossing;
    }) >= 0;
}

bool Walls::HasAdjacentWall(const Cell& cell, const Grid& grid, Direction direction) {
    const auto [left, bottom] = ReachOf(direction);
    // The neighbours are asked for one kind of wall only, since their other walls do not touch
    // this cell.
    return HasWall(&cell, left, bottom) || HasWall(grid.Get(cell.X(), cell.Y() + 1), false, bottom) ||
           HasWall(grid.Get(cell.X() + 1, cell.Y()), left, false);
}

bool Walls::HasWall(const Cell* cell, bool left, bool down) {
    // Lets HasAdjacentWall pass neighbours beyond the board's edge.
    if (!cell) return false;
    return cell->Layers().FindIndex([left, down](const LayerInstance* layer) {
        // A destroyed wall can still be in the cell's list and must not count as standing.
        if (layer->IsDestroyed()) return false;
        return (left && layer->Type() == LayerType::ThreadWallVtLeft) ||
               (down && layer->Type() == LayerType::ThreadWallHzBottom);
    }) >= 0;
}

} // namespace Core::GameShared
