/*
 * Turns the configuration of a tile or layer type into the record that its instances share. The
 * base constructor takes over what both kinds have in common, then the Tile or Layer constructor
 * adds its own part. Most values are copied as they are, but an absent objective alias is filled
 * in, some layer flags are turned round, and the lowered type name is worked out in advance.
 */
#include "core/board/model/grid_object.h"

#include "base/text.h"
#include "core/board/runtime/enum_text.h"

namespace Core::GameShared {

// Hit points and objective value are starting values here. An instance takes its own copies in
// SetGridObject and changes those, not the record.
GridObject::GridObject(const GridObjectConfig& config)
    : m_maxHitPoints(config.hitPoints), m_objectiveValue(config.objectiveValue), m_isBreakable(config.isBreakable),
      m_canBeDamaged(config.canBeDamaged), m_delayedCollect(config.delayedCollect),
      m_takesZeroDamage(config.takesZeroDamage), m_damageIsObjectiveValue(config.damageIsObjectiveValue),
      m_scoringGroup(config.scoringGroup), m_width(config.width), m_height(config.height),
      m_alwaysHitReferencedInstance(config.alwaysHitReferencedInstance) {}

// An alias of None means that the tile counts as itself: MatchableRed without an alias gets
// MatchableRed, so callers can compare the alias without a special case for None.
Tile::Tile(TileType type, const TileObjectConfig& config)
    : GridObject(config), m_type(type),
      m_objectiveAlias(config.objectiveAlias == TileType::None ? type : config.objectiveAlias),
      m_matchGroup(config.matchGroup), m_canBeMatched(config.canBeMatched),
      m_isMovableDuringMatch(config.isMovableDuringMatch), m_canGenerateMatch(config.canGenerateMatch),
      m_damagesNeighborsOnMatch(config.damagesNeighborsOnMatch), m_blocksCascade(config.blocksCascade),
      m_canCascade(config.canCascade), m_canChangeGroup(config.canChangeGroup),
      m_manuallyRemovedFromGrid(config.manuallyRemovedFromGrid), m_canTriggerByTap(config.canTriggerByTap),
      m_canTriggerBySwap(config.canTriggerBySwap), m_canTriggerCombo(config.canTriggerCombo),
      m_canTriggerByGroupedSwap(config.canTriggerByGroupedSwap), m_canSwapWithEmpty(config.canSwapWithEmpty),
      m_affectedByDoubler(config.affectedByDoubler), m_childAffectedByDoubler(config.childAffectedByDoubler),
      m_onlyDamagedBySameGroupMatches(config.onlyDamagedBySameGroupMatches),
      m_preventsLayerDamage(config.preventsLayerDamage),
      m_matchCanSpreadCarpetFromUnderneath(config.matchCanSpreadCarpetFromUnderneath) {}

std::string Tile::ToString() const { return "{Tile: " + EnumText(m_type) + "}"; }

// The alias falls back to the type as for tiles. The configuration says what a layer prevents or
// hides, while the record says what it allows, hence the negations: preventsTileSwap = true
// becomes IsTileInputAllowed() = false.
Layer::Layer(LayerType type, const LayerObjectConfig& config)
    : GridObject(config), m_type(type),
      m_objectiveAlias(config.objectiveAlias == LayerType::None ? type : config.objectiveAlias),
      m_isIgnored(config.ignored), m_isTileInputAllowed(!config.preventsTileSwap),
      m_isTileMatchAllowed(!config.preventsTileMatch), m_takesDamageBeforeTile(config.absorbsDamageFromTile),
      m_tileBoosterBlockPrevented(config.disablesTileBoosterBlock),
      m_tileVisibleForTargeting(!config.hidesTileFromTargeting),
      m_layerPreventsCarpetSpreadFromCell(config.layerPreventsCarpetSpread),
      m_preventedTileInputs(config.preventsTileInput), m_typeStringLowered(Base::lower(EnumText(type))) {}

std::string Layer::ToString() const { return "{Layer: " + EnumText(m_type) + "}"; }

} // namespace Core::GameShared
