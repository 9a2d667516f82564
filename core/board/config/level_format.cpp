// What level files and static rules leave out, member by member. Lists that a file does not have are null there.

#include "base/fields.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/object_config.h"

namespace Core::GameShared {

// A boost with a threshold below 1 counts the same as none at all, so it is left out along with
// its amount.
static bool NeverBoosts(const std::optional<LevelObjectiveBoost>& boost) { return !boost || boost->threshold < 1; }

static bool PlacesNothing(const GenericList<PreGameBoosterPlacement>& placements) {
    return placements.FindIndex([](const auto& placement) { return !placement.points.IsEmpty(); }) < 0;
}

static bool HasNoPoints(const PreGameBoosterPlacement& placement) { return placement.points.IsEmpty(); }

// An empty list passes: only an absent one or a value of another kind is refused.
static Base::JsonView RequiredList(Base::JsonView json, const std::string& name) {
    const Base::JsonView list = json[name];
    if (!list || !list.isList()) json.fail("missing list: " + name);
    return list;
}

// Conditions without entries put no limit on a group, so their operation is lost when they are
// left out.
static bool HoldsAlways(const std::optional<TileSpawnConditions>& conditions) {
    return !conditions || conditions->conditions.IsEmpty();
}

void LevelConfiguration::describe(Base::Record& record) {
    // These strings repeat the names of members, so a renamed member must be changed here as well.
    record.emptyAsNull({"name", "tileTypes", "layerTypes", "objectives"});
    // The default of such a member is part of the file format: a file without loopToGrid means 0,
    // so another initialiser in the header would change what existing files say.
    record.leftOutAtDefault({"revision", "difficultyLabel", "subGrids", "fixedSeeds", "loopToGrid", "visibleHeight",
                             "slideSteps", "tuningSessions"});
    // Both rules are needed: this one drops the list when no placement has points, the next drops
    // single placements without points from a list that stays.
    record.leftOutWhen<PlacesNothing>("preGameBoosterPlacement");
    record.itemsLeftOutWhen<HasNoPoints>("preGameBoosterPlacement");
    record.leftOutWhen<NeverBoosts>("objectiveBoost");
}

void SubGrid::describe(Base::Record& record) {
    // The layout, grid, is in neither list; CheckStructure refuses a sub-grid that has none.
    record.emptyAsNull({"cascade", "forcedMoves", "multiGridTiles", "multiGridLayers"});
    record.leftOutAtDefault({"conveyorBelts", "expansionAreas"});
}

void GridLayout::describe(Base::Record& record) {
    record.emptyAsNull({"spawners", "tiles", "layerStacks"});
    record.leftOutAtDefault({"tileOverrides", "componentOverrides"});
}

void GroupedTileType::describe(Base::Record& record) {
    // The type is not listed, so it is written even when it is None, which marks a gap in the
    // board.
    record.leftOutAtDefault({"group", "hp", "tileGroup", "consumes", "path", "itemGroups", "effectDirection"});
}

void AllowedNewTile::describe(Base::Record& record) {
    record.leftOutAtDefault(
        {"totalLimit", "onGridLimit", "initialMin", "spawnType", "strictComposition", "showInGenerator"});
}

void TileSpawnCondition::describe(Base::Record& record) { record.leftOutAtDefault({"tileType", "layerType"}); }

void TileSpawnConditions::describe(Base::Record& record) { record.leftOutAtDefault({"operation"}); }

void RandomTileGroup::describe(Base::Record& record) {
    record.leftOutWhen<HoldsAlways>("conditions");
    record.checkedBy([](Base::JsonView json) { RequiredList(json, "tiles"); });
}

void ExpansionArea::describe(Base::Record& record) {
    record.checkedBy([](Base::JsonView json) {
        const Base::JsonView cells = RequiredList(json, "area");
        // Objectives are required only for an area with cells: an empty area may stand alone,
        // while one with cell 5 needs them.
        if (cells.begin() != cells.end()) RequiredList(json, "objectives");
    });
}

// A spawner can draw from groups, from its own tiles or from both, so either list may be absent.
void TileSpawnerGroup::describe(Base::Record& record) { record.leftOutAtDefault({"tileGroups", "tiles"}); }

void Objective::describe(Base::Record& record) { record.leftOutAtDefault({"autoCount", "autoCountType"}); }

void ForcedMove::describe(Base::Record& record) {
    record.emptyAsNull({"higlightedCells"});
    // twoWay starts as true, so it is written only for one-way moves. A start at 0, 0 is left out,
    // but a start at -1 is written.
    record.leftOutAtDefault({"powerUp", "fromX", "fromY", "toX", "toY", "twoWay"});
}

void ForcedMoveGroup::describe(Base::Record& record) { record.leftOutAtDefault({"disabled"}); }

void ConveyorBelt::describe(Base::Record& record) {
    record.leftOutAtDefault({"warpIn", "warpOut", "feedTiles", "feedLayers"});
}

// x and y are not listed: each flow tile states its own cell, even 0, 0.
void ConveyorBelt::FlowTile::describe(Base::Record& record) { record.leftOutAtDefault({"inX", "inY", "outX", "outY"}); }

void ConveyorBelt::AllowedFeedLayer::describe(Base::Record& record) { record.leftOutAtDefault({"limit"}); }

void GridObjectConfig::describe(Base::Record& record) {
    // maxHitPoints, which Validate reads from a TileObjectConfig, is listed here and not with the
    // tile members below.
    record.leftOutAtDefault({"hitPoints", "maxHitPoints", "objectiveValue", "isBreakable", "canBeDamaged",
                             "delayedCollect", "takesZeroDamage", "damageIsObjectiveValue", "width", "height",
                             "alwaysHitReferencedInstance", "scoringGroup"});
}

void TileObjectConfig::describe(Base::Record& record) {
    record.leftOutAtDefault({"matchGroup", "canBeMatched", "isMovableDuringMatch", "canGenerateMatch",
                             "damagesNeighborsOnMatch", "blocksCascade", "canCascade", "canChangeGroup",
                             "manuallyRemovedFromGrid", "canTriggerByTap", "canTriggerBySwap",
                             "canTriggerByGroupedSwap", "canTriggerCombo", "canSwapWithEmpty", "affectedByDoubler",
                             "childAffectedByDoubler", "onlyDamagedBySameGroupMatches", "preventsLayerDamage",
                             "matchCanSpreadCarpetFromUnderneath"});
}

void LayerObjectConfig::describe(Base::Record& record) {
    record.leftOutAtDefault({"ignored", "mayExistOutsideBounds", "preventsTileSwap", "preventsTileMatch",
                             "absorbsDamageFromTile", "hidesTileFromTargeting", "disablesTileBoosterBlock",
                             "layerPreventsCarpetSpread", "sortingOrder"});
}

} // namespace Core::GameShared
