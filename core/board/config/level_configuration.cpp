/*
 * Checks a level against the static rules and converts between difficulties and their labels.
 * Validate goes through the tile types, layer types, objectives, groups and sub-grids in that
 * order and returns at the first problem, so a level with several problems shows one at a time.
 * The FindProblem overloads work the same way on smaller parts, from a list of descriptors down to
 * a single tile.
 */
#include "core/board/config/level_configuration.h"

#include "base/fields.h"
#include "core/board/config/static_configuration.h"
#include "core/board/runtime/enum_text.h"

namespace Core::GameShared {

bool LevelConfiguration::HasForcedMoves() const {
    return subGrids.FindIndex([](const SubGrid& subGrid) { return !subGrid.forcedMoves.IsEmpty(); }) >= 0;
}

// Hard and Extreme have labels of their own; the other four grades share None.
LevelDifficultyLabel LevelConfiguration::LevelDifficultyToLabel(LevelDifficulty difficulty) {
    if (difficulty == LevelDifficulty::Hard) return LevelDifficultyLabel::Hard;
    if (difficulty == LevelDifficulty::Extreme) return LevelDifficultyLabel::Extreme;
    return LevelDifficultyLabel::None;
}

// Not an exact inverse: Tough becomes None above and comes back as Average.
LevelDifficulty LevelConfiguration::LevelLabelToDifficulty(LevelDifficultyLabel label) {
    if (label == LevelDifficultyLabel::Hard) return LevelDifficulty::Hard;
    if (label == LevelDifficultyLabel::Extreme) return LevelDifficulty::Extreme;
    return LevelDifficulty::Average;
}

namespace {

using Problem = std::optional<std::string>;

// Looks at the whole descriptor, not just its first tile. An empty descriptor has no type, which
// is why HasEmptyTile is asked separately.
bool HasType(const CompositeGroupedTileType& descriptor, TileType type) {
    return descriptor.tiles.FindIndex([&](const GroupedTileType& level) { return level.type == type; }) >= 0;
}

// Does one of the entries, which each hold a descriptor in `tile`, name no tile at all?
template<class Entries> bool HasNoneTile(const Entries& entries) {
    for (const auto& entry : entries)
        if (HasType(entry.tile, TileType::None)) return true;
    return false;
}

template<class Entries> bool HasEmptyTile(const Entries& entries) {
    for (const auto& entry : entries)
        if (entry.tile.tiles.IsEmpty()) return true;
    return false;
}

bool HasNoneObjective(const GenericList<Objective>& objectives) {
    return objectives.FindIndex([](const Objective& objective) { return objective.type == ObjectiveType::None; }) >= 0;
}

Problem FindProblem(const GroupedTileType& level, const StaticConfiguration& rules) {
    const int32_t index = rules.tiles.FindIndex([&](const TileObjectConfig& tile) { return tile.type == level.type; });
    if (index < 0) return "Invalid tile type: " + EnumText(level.type);
    if (level.hp < 0) return "Tile has negative hit points: " + EnumText(level.type);
    const int32_t maxHitPoints = rules.tiles[index].maxHitPoints;
    // A maxHitPoints below 1 sets no upper limit. With a maximum of 3, hp 3 passes and hp 4 is
    // reported as (4/3).
    if (maxHitPoints >= 1 && level.hp > maxHitPoints)
        return "Tile exceeds max hit points: " + EnumText(level.type) + " (" + std::to_string(level.hp) + "/" +
               std::to_string(maxHitPoints) + ")";
    return {};
}

Problem FindProblem(const GenericList<CompositeGroupedTileType>& tileTypes, const StaticConfiguration& rules) {
    int32_t nones = 0;
    for (const CompositeGroupedTileType& descriptor : tileTypes) {
        // Has to come before the look at tiles[0], which an empty descriptor does not have.
        if (descriptor.tiles.IsEmpty()) return "Empty composite tile";
        if (descriptor.tiles[0].type == TileType::None) {
            ++nones; // a gap in the board, whatever else it says
            continue;
        }
        for (const GroupedTileType& level : descriptor.tiles) {
            // None below the first tile is passed over without counting as a gap.
            if (level.type == TileType::None) continue;
            if (auto problem = FindProblem(level, rules)) return problem;
        }
    }
    // One gap descriptor is enough, since layouts refer to tile types by position and can repeat
    // it.
    if (nones > 1) return "More than one None-type tile";
    return {};
}

Problem FindProblem(const ConveyorBelt& belt, const std::string& number) {
    if (belt.feedTiles) {
        if (HasEmptyTile(*belt.feedTiles)) return "Sub-grid has empty tile as conveyor feed tile: " + number;
        if (HasNoneTile(*belt.feedTiles)) return "Sub-grid has None-type tile as conveyor feed tile: " + number;
    }
    if (belt.feedLayers) {
        for (const ConveyorBelt::AllowedFeedLayer& layer : *belt.feedLayers)
            if (layer.layerType == LayerType::None)
                return "Sub-grid has None-type layer as conveyor feed layer: " + number;
    }
    return {};
}

Problem FindProblem(const SubGrid& subGrid, const std::string& number) {
    if (subGrid.multiGridTiles.Contains(TileType::None)) return "Sub-grid has None-type tile as goal: " + number;
    if (subGrid.multiGridLayers.Contains(LayerType::None)) return "Sub-grid has None-type layer as goal: " + number;
    for (const ConveyorBelt& belt : subGrid.conveyorBelts)
        if (auto problem = FindProblem(belt, number)) return problem;
    // Objectives of an area without cells are not looked at, which matches the check on reading in
    // ExpansionArea::describe.
    for (const ExpansionArea& area : subGrid.expansionAreas)
        if (!area.area.IsEmpty() && HasNoneObjective(area.objectives))
            return "Sub-grid has None-type objective in an expansion area: " + number;
    return {};
}

} // namespace

std::optional<std::string> LevelConfiguration::Validate(const StaticConfiguration& rules) const {
    if (tileTypes.IsEmpty()) return "Empty tile types";
    if (auto problem = FindProblem(tileTypes, rules)) return problem;

    const auto isNone = [](LayerType type) { return type == LayerType::None; };
    // Both searches find the same place when there is one None layer, and they agree too when
    // there is none; they differ only from two on.
    if (layerTypes.FindIndex(isNone) != layerTypes.FindLastIndex(isNone)) return "More than one None-type layer";

    if (objectives.IsEmpty()) return "Missing objectives";
    if (HasNoneObjective(objectives)) return "None-type objective";

    // A null list is refused but an empty one passes. The test also guards the dereference below.
    if (!tileGroups) return "Missing tile groups";
    for (int32_t i = 0; i < tileGroups->Count(); ++i) {
        const GenericList<AllowedNewTile>& tiles = (*tileGroups)[i].tiles;
        // Messages count groups from 1, so index 0 is reported as 1.
        if (HasEmptyTile(tiles)) return "Tile group has empty tile: " + std::to_string(i + 1);
        if (HasNoneTile(tiles)) return "Tile group has None-type tile: " + std::to_string(i + 1);
    }

    if (!spawnerGroups) return "Missing spawner groups";
    for (int32_t i = 0; i < spawnerGroups->Count(); ++i) {
        const GenericList<AllowedNewTile>& tiles = (*spawnerGroups)[i].tiles;
        if (HasEmptyTile(tiles)) return "Spawner group has empty tile: " + std::to_string(i + 1);
        if (HasNoneTile(tiles)) return "Spawner group has None-type tile: " + std::to_string(i + 1);
    }

    if (subGrids.IsEmpty()) return "Missing sub-grids";
    // The number in the message is the place in the list plus 1, not the sub-grid's own number
    // field.
    for (int32_t i = 0; i < subGrids.Count(); ++i)
        if (auto problem = FindProblem(subGrids[i], std::to_string(i + 1))) return problem;
    return {};
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::LevelConfiguration>();
