/*
 * Holds the fixed properties of tile and layer types, set once by the constructors and read
 * through const getters, as there are no setters. GridObject carries what both kinds share; Tile
 * and Layer add their own rules for matching, falling, triggering and blocking. Values that change
 * in play, such as hit points, are copied into an instance by its SetGridObject, so damage to one
 * instance leaves the others of its type alone. A few answers, such as PreventsLayerDamage, are
 * worked out from several fields at the call.
 */
#pragma once

#include "core/board/config/object_config.h"
#include "core/board/config/piece_types.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

// What all tiles or layers of one type have in common. One record a type, shared by its instances.
class GridObject {
public:
    // The hit points an instance starts with. Overrides can replace them for a single instance, so
    // this need not be the most that one can have.
    int32_t MaxHitPoints() const { return m_maxHitPoints; }
    int32_t ObjectiveValue() const { return m_objectiveValue; }
    bool IsBreakable() const { return m_isBreakable; }
    bool CanBeDamaged() const { return m_canBeDamaged; }
    bool DelayedCollect() const { return m_delayedCollect; }
    // Despite a hit, the hit points of such an object stay as they are; GridObjectInstance::Damage
    // still calls the damage hooks and reports success.
    bool TakesZeroDamage() const { return m_takesZeroDamage; }
    bool DamageIsObjectiveValue() const { return m_damageIsObjectiveValue; }
    // The return type is written in full because the method has the same name and hides the enum
    // inside the class. The field below needs the same.
    Core::GameShared::ScoringGroup ScoringGroup() const { return m_scoringGroup; }
    int32_t Width() const { return m_width; }
    int32_t Height() const { return m_height; }
    bool AlwaysHitReferencedInstance() const { return m_alwaysHitReferencedInstance; }

protected:
    // Protected, so that a record is created as a Tile or a Layer, which know their type, and not
    // as a bare GridObject.
    explicit GridObject(const GridObjectConfig& config);

private:
    int32_t m_maxHitPoints;
    int32_t m_objectiveValue;
    bool m_isBreakable;
    bool m_canBeDamaged;
    bool m_delayedCollect;
    bool m_takesZeroDamage;
    bool m_damageIsObjectiveValue;
    Core::GameShared::ScoringGroup m_scoringGroup;
    int32_t m_width;
    int32_t m_height;
    bool m_alwaysHitReferencedInstance;
};

// A tile type.
class Tile : public GridObject {
public:
    Tile(TileType type, const TileObjectConfig& config);

    TileType Type() const { return m_type; }
    // What the tile counts as for objectives.
    TileType ObjectiveAlias() const { return m_objectiveAlias; }
    MatchGroup Group() const { return m_matchGroup; }
    // Compares the group, not the type, so it holds for whichever tile type is configured with the
    // MultiColor group.
    bool IsMultiColor() const { return m_matchGroup == MatchGroup::MultiColor; }

    bool CanBeMatched() const { return m_canBeMatched; }
    bool IsMovableDuringMatch() const { return m_isMovableDuringMatch; }
    bool CanGenerateMatch() const { return m_canGenerateMatch; }
    bool DamagesNeighborsOnMatch() const { return m_damagesNeighborsOnMatch; }
    bool BlocksCascade() const { return m_blocksCascade; }
    bool CanCascade() const { return m_canCascade; }
    bool CanChangeGroup() const { return m_canChangeGroup; }
    bool ManuallyRemovedFromGrid() const { return m_manuallyRemovedFromGrid; }
    bool CanTriggerByTap() const { return m_canTriggerByTap; }
    bool CanTriggerBySwap() const { return m_canTriggerBySwap; }
    bool CanTriggerCombo() const { return m_canTriggerCombo; }
    bool CanTriggerByGroupedSwap() const { return m_canTriggerByGroupedSwap; }
    bool CanSwapWithEmpty() const { return m_canSwapWithEmpty; }
    bool AffectedByDoubler() const { return m_affectedByDoubler; }
    bool ChildAffectedByDoubler() const { return m_childAffectedByDoubler; }
    bool OnlyDamagedBySameGroupMatches() const { return m_onlyDamagedBySameGroupMatches; }
    // A tile that blocks the cascade also protects layers, even if its own flag is off:
    // preventsLayerDamage = false with blocksCascade = true gives true. Ask this method rather
    // than the field, which holds just the configured flag.
    bool PreventsLayerDamage() const { return m_preventsLayerDamage || m_blocksCascade; }
    bool MatchCanSpreadCarpetFromUnderneath() const { return m_matchCanSpreadCarpetFromUnderneath; }

    // The regular colours bring their own group; the one in their descriptor means nothing.
    static bool ShouldIgnoreGroup(TileType type) {
        // Relies on the order of the enum: both ends count, and so does whatever stands between
        // them. A new type placed between MatchableRed and MatchableWhite would have the group in
        // its descriptor ignored as well.
        return type >= TileType::MatchableRed && type <= TileType::MatchableWhite;
    }

    std::string ToString() const;

private:
    TileType m_type;
    // Equals m_type when the configuration names no alias.
    TileType m_objectiveAlias;
    MatchGroup m_matchGroup;
    bool m_canBeMatched;
    bool m_isMovableDuringMatch;
    bool m_canGenerateMatch;
    bool m_damagesNeighborsOnMatch;
    bool m_blocksCascade;
    bool m_canCascade;
    bool m_canChangeGroup;
    bool m_manuallyRemovedFromGrid;
    bool m_canTriggerByTap;
    bool m_canTriggerBySwap;
    bool m_canTriggerCombo;
    bool m_canTriggerByGroupedSwap;
    bool m_canSwapWithEmpty;
    bool m_affectedByDoubler;
    bool m_childAffectedByDoubler;
    bool m_onlyDamagedBySameGroupMatches;
    bool m_preventsLayerDamage;
    bool m_matchCanSpreadCarpetFromUnderneath;
};

// A layer type.
class Layer : public GridObject {
public:
    Layer(LayerType type, const LayerObjectConfig& config);

    LayerType Type() const { return m_type; }
    // What the layer counts as for objectives.
    LayerType ObjectiveAlias() const { return m_objectiveAlias; }

    bool IsIgnored() const { return m_isIgnored; }
    // The opposite of the configured preventsTileSwap. PreventedTileInputs is a separate setting,
    // copied from preventsTileInput, and neither is derived from the other.
    bool IsTileInputAllowed() const { return m_isTileInputAllowed; }
    bool IsTileMatchAllowed() const { return m_isTileMatchAllowed; }
    bool TakesDamageBeforeTile() const { return m_takesDamageBeforeTile; }
    bool TileBoosterBlockPrevented() const { return m_tileBoosterBlockPrevented; }
    bool TileVisibleForTargeting() const { return m_tileVisibleForTargeting; }
    bool LayerPreventsCarpetSpreadFromCell() const { return m_layerPreventsCarpetSpreadFromCell; }
    // This and the lowered name are returned by reference into the record, so a caller that keeps
    // the reference must not outlive the record.
    const TileInputFlags& PreventedTileInputs() const { return m_preventedTileInputs; }
    const std::string& TypeStringLowered() const { return m_typeStringLowered; }

    std::string ToString() const;

private:
    LayerType m_type;
    LayerType m_objectiveAlias;
    bool m_isIgnored;
    bool m_isTileInputAllowed;
    bool m_isTileMatchAllowed;
    bool m_takesDamageBeforeTile;
    bool m_tileBoosterBlockPrevented;
    bool m_tileVisibleForTargeting;
    bool m_layerPreventsCarpetSpreadFromCell;
    TileInputFlags m_preventedTileInputs;
    // Worked out once in the constructor, so that reading it builds no new string, unlike
    // ToString.
    std::string m_typeStringLowered;
};

} // namespace Core::GameShared
