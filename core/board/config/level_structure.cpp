/*
 * Checks that the numbers of a level stay within the sizes, positions and weights set here.
 * CheckStructure runs a StructureCheck, whose checks throw through Fail at the first problem, and
 * turns that exception into the returned text. The order inside Run matters: sizes come first
 * because later checks allocate and count by width times height, and descriptors come before
 * sub-grids because layouts are followed into tileTypes. The sub-grid checks likewise test
 * positions before another check uses them as indices.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/model/cell.h"
#include "core/board/runtime/portable_compatibility.h"

#include <algorithm>

namespace Core::GameShared {

namespace {

// Keeps width times height at 4,096 or less, so products and cell numbers fit int32_t with ease.
constexpr int32_t MaxSize = 64;
constexpr int32_t MaxTurns = 9999;
constexpr int32_t MaxHitPoints = 9999;
constexpr int32_t MaxObjectiveValue = 9999;
constexpr int32_t MaxDescriptorDepth = 16;
constexpr int32_t MaxLayersOfCell = 64;
constexpr int32_t MaxObjectives = 20; // each can add to the weights of a draw
constexpr int64_t MaxWeight = 30000;  // a draw spans at most 32,767

// Walks the whole level and throws the first thing that loading or playing could not cope with.
class StructureCheck {
public:
    explicit StructureCheck(const LevelConfiguration& level) : m_level(level) {}

    void Run() const {
        if (m_level.width > MaxSize || m_level.height > MaxSize) Fail("board too large");
        if (m_level.visibleHeight > m_level.height) Fail("more visible rows than rows");
        if (m_level.turns > MaxTurns) Fail("too many turns");
        if (m_level.objectives.Count() > MaxObjectives) Fail("too many objectives");
        if (m_level.subGrids.IsEmpty()) Fail("no sub-grid");
        // Exists later reads tiles[0] of these descriptors, so none may be empty by then.
        for (const CompositeGroupedTileType& descriptor : m_level.tileTypes) CheckDescriptor(descriptor);
        CheckGroups();
        for (const PreGameBoosterPlacement& placement : m_level.preGameBoosterPlacement)
            CheckCells(placement.points, "pre-game booster");
        for (const SubGrid& subGrid : m_level.subGrids) CheckSubGrid(subGrid);
        CheckFirstSubGrid();
    }

private:
    // Throws, so code after a call of it can rely on the tested condition, as CheckOverride does
    // when it reads *number.
    [[noreturn]] static void Fail(const std::string& problem) {
        throw Exception("Invalid level structure: " + problem);
    }

    bool IsOnBoard(int32_t x, int32_t y) const { return x >= 0 && y >= 0 && x < m_level.width && y < m_level.height; }

    // Cells are numbered x + y * width from the bottom row, unlike the entries of a layout. On a
    // board of 9 by 10 they run from 0 to 89.
    void CheckCells(const GenericList<int32_t>& cells, const char* what) const {
        for (const int32_t cell : cells)
            if (cell < 0 || cell >= m_level.width * m_level.height)
                Fail(std::string(what) + " outside the board: " + std::to_string(cell));
    }

    static void CheckPositions(const GenericList<int32_t>& positions, int32_t count, const char* what) {
        for (const int32_t position : positions)
            if (position < 0 || position >= count)
                Fail(std::string(what) + " out of range: " + std::to_string(position));
    }

    void CheckDescriptor(const CompositeGroupedTileType& descriptor) const {
        if (descriptor.tiles.IsEmpty()) Fail("empty tile descriptor");
        if (descriptor.tiles.Count() > MaxDescriptorDepth) Fail("tile descriptor too deep");
        for (const GroupedTileType& tile : descriptor.tiles) {
            if (tile.hp > MaxHitPoints || tile.hp < -MaxHitPoints) Fail("hit points out of range: " + tile.ToString());
            for (const Point& point : tile.path)
                if (!IsOnBoard(point.x, point.y)) Fail("path point outside the board: " + point.ToString());
        }
    }

    static void AddWeight(int64_t& sum, int32_t weight) {
        if (weight < 0) Fail("negative weight: " + std::to_string(weight));
        // The 64-bit sum is tested after each addition, so it cannot overflow before the limit
        // stops it.
        sum += weight;
        if (sum > MaxWeight) Fail("weights add up to more than " + std::to_string(MaxWeight));
    }

    bool IsObjective(TileType type) const {
        return m_level.objectives.FindIndex([type](const Objective& objective) {
            return Objective::TileFromObjective(objective.type) == type;
        }) >= 0;
    }

    // Adds to the caller's sum, so several lists can share one limit.
    void AddTiles(int64_t& sum, const GenericList<AllowedNewTile>& tiles) const {
        for (const AllowedNewTile& allowed : tiles) {
            CheckDescriptor(allowed.tile);
            AddWeight(sum, allowed.probability);
            // Counts the weight with the boost on top: probability 100 and amount 50 add 150, and
            // a negative amount adds nothing. Reading tiles[0] relies on CheckDescriptor above.
            if (m_level.objectiveBoost && IsObjective(allowed.tile.tiles[0].type))
                AddWeight(sum, std::max(m_level.objectiveBoost->amount, 0));
        }
    }

    void CheckGroups() const {
        // Two groups of 20,000 each pass alone but fail together, at 40,000.
        int64_t all = 0; // some draws go over the tiles of every group
        if (m_level.tileGroups)
            for (const RandomTileGroup& group : *m_level.tileGroups) AddTiles(all, group.tiles);
        if (!m_level.spawnerGroups) return;
        for (const TileSpawnerGroup& spawner : *m_level.spawnerGroups) {
            // Starts at 0 for each spawner. A group counts with its own weight here, not with the
            // weights of its tiles.
            int64_t sum = 0; // its groups and its own tiles are drawn together
            AddTiles(sum, spawner.tiles);
            for (const AllowedRandomTileGroup& group : spawner.tileGroups) AddWeight(sum, group.weight);
        }
    }

    void CheckSubGrid(const SubGrid& subGrid) const {
        if (!subGrid.grid) Fail("sub-grid without layout");
        CheckPositions(subGrid.grid->tiles, m_level.tileTypes.Count(), "tile of the layout");
        for (const LayerStack& stack : subGrid.grid->layerStacks) {
            if (stack.Count() > MaxLayersOfCell) Fail("too many layers in a cell");
            CheckPositions(stack, m_level.layerTypes.Count(), "layer of the layout");
        }
        CheckPositions(subGrid.cascade, m_level.tileTypes.Count(), "tile of the cascade");
        for (const ExpansionArea& area : subGrid.expansionAreas) {
            CheckCells(area.area, "expansion area");
            // Made anew for each area, so a cell may belong to two areas but not twice to one.
            auto isTaken = GenericList<bool>::Filled(m_level.width * m_level.height, false);
            for (const int32_t cell : area.area) {
                if (isTaken[cell]) Fail("cell twice in an expansion area: " + std::to_string(cell));
                isTaken[cell] = true;
            }
        }
        CheckVisibleCells(subGrid);
        // Follows layout positions into tileTypes and layerTypes, so both CheckPositions calls on
        // the layout must come first.
        CheckElevatorSpawners(*subGrid.grid);
        for (const Override& entry : subGrid.grid->tileOverrides) CheckOverride(entry);
        for (const ConveyorBelt& belt : subGrid.conveyorBelts) CheckBelt(belt);
        for (const ForcedMoveGroup& group : subGrid.forcedMoves)
            for (const ForcedMove& move : group.moves) CheckForcedMove(move);
    }

    // One that stands beside the board only lifts its cells.
    static void CheckForcedMove(const ForcedMove& move) {
        const auto check = [](int32_t x, int32_t y) {
            // A coordinate of -1 passes and 65 does not; the limit is 64 whatever the size of this
            // board.
            if (std::min(x, y) < -MaxSize || std::max(x, y) > MaxSize)
                Fail("forced move far from the board: " + Point(x, y).ToString());
        };
        check(move.fromX, move.fromY);
        check(move.toX, move.toY);
        for (const Point& cell : move.higlightedCells) check(cell.x, cell.y);
    }

    // A reveal finds its layout by the number of the board being played, and play begins with 1.
    void CheckFirstSubGrid() const {
        const bool hasAreas =
            m_level.subGrids.FindIndex([](const SubGrid& subGrid) { return !subGrid.expansionAreas.IsEmpty(); }) >= 0;
        if (hasAreas && m_level.subGrids.FindIndex([](const SubGrid& subGrid) { return subGrid.number == 1; }) < 0)
            Fail("expansion area without a sub-grid of number 1");
    }

    static void CheckOverride(const Override& entry) {
        for (const OverrideField& field : entry.fields) {
            // Other fields are passed over, so their text need not be a number.
            if (field.name != "hitPoints" && field.name != "objectiveValue") continue;
            const auto number = PortableCompatibility::TryParseInt(field.value);
            if (!number) Fail("override is no number: " + field.name);
            if (field.name == "hitPoints" && *number > MaxHitPoints) Fail("too many hit points: " + field.value);
            if (field.name == "objectiveValue" && (*number > MaxObjectiveValue || *number < -MaxObjectiveValue))
                Fail("objective value out of range: " + field.value);
        }
    }

    // Only cells that an area hides may lie beyond the end of the layout.
    void CheckVisibleCells(const SubGrid& subGrid) const {
        auto isHidden = GenericList<bool>::Filled(m_level.width * m_level.height, false);
        // An area without objectives hides nothing, so its cells need a tile like the others.
        for (const ExpansionArea& area : subGrid.expansionAreas)
            if (!area.objectives.IsEmpty())
                for (const int32_t cell : area.area) isHidden[cell] = true;
        for (int32_t entry = subGrid.grid->tiles.Count(); entry < m_level.width * m_level.height; ++entry) {
            const int32_t x = entry % m_level.width;
            // Turns the row around, as entries start at the top and y at the bottom. With width 9,
            // height 10 and 81 tiles, entry 81 is x 0, y 9 - 81 / 9 = 0, the first cell of the
            // bottom row.
            const int32_t y = m_level.height - 1 - entry / m_level.width;
            if (!isHidden[x + y * m_level.width]) Fail("no tile for the cell " + Point(x, y).ToString());
        }
    }

    // Entries of a layout: the top left cell is the first.
    bool Exists(const GridLayout& layout, int32_t entry) const {
        // The count is tested first, so an entry past the end counts as a missing cell and is not
        // read.
        return entry < layout.tiles.Count() &&
               Cell::TileTypeToExists(&m_level.tileTypes[layout.tiles[entry]].tiles[0], false);
    }

    bool HasLayer(const GridLayout& layout, int32_t entry, LayerType type) const {
        // A stack list shorter than the board means no layers for the rest, and layers on a
        // missing cell do not count.
        return entry < layout.layerStacks.Count() && Exists(layout, entry) &&
               layout.layerStacks[entry].FindIndex([&](int32_t layer) { return m_level.layerTypes[layer] == type; }) >=
                   0;
    }

    // A balloon that appears where balloons are collected goes at once, and the next one comes, without an end.
    void CheckElevatorSpawners(const GridLayout& layout) const {
        const int32_t count = m_level.width * m_level.height;
        bool hasTarget = false;
        for (int32_t entry = 0; entry < count; ++entry)
            hasTarget = hasTarget || HasLayer(layout, entry, LayerType::ElevatorTarget);
        // There are two rules for the collecting place: with an ElevatorTarget anywhere it is the
        // cells with a target layer, otherwise the topmost existing cell of each column.
        // ElevatorTargetThunder alone does not switch to the first rule.
        const auto isTop = [&](int32_t entry) {
            if (hasTarget)
                return HasLayer(layout, entry, LayerType::ElevatorTarget) ||
                       HasLayer(layout, entry, LayerType::ElevatorTargetThunder);
            // Subtracting the width goes up one row, for example from entry 20 with width 9 to 11
            // and then 2.
            for (int32_t above = entry - m_level.width; above >= 0; above -= m_level.width)
                if (Exists(layout, above)) return false;
            return true;
        };
        for (int32_t entry = 0; entry < count; ++entry) {
            if (!HasLayer(layout, entry, LayerType::ElevatorSpawner) || !isTop(entry)) continue;
            const Point cell(entry % m_level.width, m_level.height - 1 - entry / m_level.width);
            Fail("balloons appear where they are collected: " + cell.ToString());
        }
    }

    void CheckBelt(const ConveyorBelt& belt) const {
        for (const ConveyorBelt::FlowTile& tile : belt.flowTiles)
            if (!IsOnBoard(tile.x, tile.y))
                Fail("conveyor belt outside the board: " + Point(tile.x, tile.y).ToString());
        // Tiles and layers are summed apart, so each may reach the limit by itself.
        int64_t tiles = 0;
        if (belt.feedTiles) {
            for (const ConveyorBelt::AllowedFeedTile& feed : *belt.feedTiles) {
                CheckDescriptor(feed.tile);
                AddWeight(tiles, feed.probability);
            }
        }
        int64_t layers = 0;
        if (belt.feedLayers)
            for (const ConveyorBelt::AllowedFeedLayer& feed : *belt.feedLayers) AddWeight(layers, feed.probability);
    }

    // A reference, so the level must outlive the check; CheckStructure uses the check as a
    // temporary only.
    const LevelConfiguration& m_level;
};

} // namespace

std::optional<std::string> LevelConfiguration::CheckStructure() const {
    // Two negative sizes would multiply to a positive number of cells, and Run tests only the
    // upper limits.
    if (width < 1 || height < 1) return {}; // the grid itself refuses such a size
    try {
        StructureCheck(*this).Run();
        return {};
    } catch (const Exception& problem) {
        return problem.what();
    }
}

} // namespace Core::GameShared
