#pragma once

#include "base/describe.h"
#include "core/board/config/booster_types.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/primitive_hashtable.h"

#include <cstdint>

namespace Base {
class Record;
}

namespace Core::GameShared {

// A behaviour component and its settings.
struct ComponentConfig {
    ComponentType type = ComponentType::None;
    GenericList<KeyValue> config;
};
BOOST_DESCRIBE_STRUCT(ComponentConfig, (), (type, config))

// The static rules of a kind of tile or layer.
struct GridObjectConfig {
    int32_t hitPoints = 0;    // of a new instance
    int32_t maxHitPoints = 1; // highest number that a level may give; 0 or less for no limit
    int32_t objectiveValue = 1;
    bool isBreakable = false;
    bool canBeDamaged = true;
    bool delayedCollect = false;
    bool takesZeroDamage = false; // hits count, but take no hit points
    bool damageIsObjectiveValue = false;
    int32_t width = 1;  // covers cells to the right of its anchor
    int32_t height = 1; // and below it
    bool alwaysHitReferencedInstance = false;
    ScoringGroup scoringGroup = ScoringGroup::None;
    GenericList<ComponentConfig> components;

    bool HasComponent(ComponentType type) const;
    GameShared::BoosterType BoosterType() const;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(GridObjectConfig, (),
                      (hitPoints, maxHitPoints, objectiveValue, isBreakable, canBeDamaged, delayedCollect,
                       takesZeroDamage, damageIsObjectiveValue, width, height, alwaysHitReferencedInstance,
                       scoringGroup, components))

// The static rules of a kind of tile.
struct TileObjectConfig : GridObjectConfig {
    TileType type = TileType::None;
    TileType objectiveAlias = TileType::None; // what it counts as for objectives, if not itself
    MatchGroup matchGroup = MatchGroup::None;
    bool canBeMatched = false;
    bool isMovableDuringMatch = false;
    bool canGenerateMatch = false;
    bool damagesNeighborsOnMatch = true;
    bool blocksCascade = false;
    bool canCascade = false;
    bool canChangeGroup = false;
    bool manuallyRemovedFromGrid = false;
    bool canTriggerByTap = false;
    bool canTriggerBySwap = false;
    bool canTriggerByGroupedSwap = false;
    bool canTriggerCombo = false;
    bool canSwapWithEmpty = true;
    bool affectedByDoubler = false;
    bool childAffectedByDoubler = false;
    bool onlyDamagedBySameGroupMatches = false;
    bool preventsLayerDamage = false;
    bool matchCanSpreadCarpetFromUnderneath = true;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(TileObjectConfig, (GridObjectConfig),
                      (type, objectiveAlias, matchGroup, canBeMatched, isMovableDuringMatch, canGenerateMatch,
                       damagesNeighborsOnMatch, blocksCascade, canCascade, canChangeGroup, manuallyRemovedFromGrid,
                       canTriggerByTap, canTriggerBySwap, canTriggerByGroupedSwap, canTriggerCombo, canSwapWithEmpty,
                       affectedByDoubler, childAffectedByDoubler, onlyDamagedBySameGroupMatches, preventsLayerDamage,
                       matchCanSpreadCarpetFromUnderneath))

// Which input to the tile under a layer is refused: at the cell itself, and from the neighbour on each side.
struct TileInputFlags {
    bool direct = false;
    bool left = false;
    bool right = false;
    bool up = false;
    bool down = false;
};
BOOST_DESCRIBE_STRUCT(TileInputFlags, (), (direct, left, right, up, down))

// The static rules of a kind of layer.
struct LayerObjectConfig : GridObjectConfig {
    LayerType type = LayerType::None;
    LayerType objectiveAlias = LayerType::None;
    bool ignored = false; // never the visible top layer of its cell
    bool mayExistOutsideBounds = false;
    bool preventsTileSwap = false;
    bool preventsTileMatch = false;
    bool absorbsDamageFromTile = false;
    bool hidesTileFromTargeting = false;
    bool disablesTileBoosterBlock = false;
    bool layerPreventsCarpetSpread = false;
    int32_t sortingOrder = 0; // the level editor sorts the layers of a cell by it
    TileInputFlags preventsTileInput;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(LayerObjectConfig, (GridObjectConfig),
                      (type, objectiveAlias, ignored, mayExistOutsideBounds, preventsTileSwap, preventsTileMatch,
                       absorbsDamageFromTile, hidesTileFromTargeting, disablesTileBoosterBlock,
                       layerPreventsCarpetSpread, sortingOrder, preventsTileInput))

} // namespace Core::GameShared
