/*
 * Lets a butterfly take off, wait and land on chosen target cells, where it does damage and may
 * set off another booster. Configuration gives the counts and delays, Combined notes the partner,
 * and Step counts towards take-off and landing. Cells already spoken for are kept in lists that
 * the chain resolver hands out by id. Reset copies the normal target count into use, so it has to
 * run after the configuration and before a combination changes that count.
 */
#include "core/mechanics/boosters/booster_butterfly_component.h"

#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/level_heap.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/boosters/booster_spawning.h"
#include "core/mechanics/boosters/butterfly_targets.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/objective_value_modifier.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

std::string BoosterButterflyComponent::GetExplodeDelayStepsKey(const CoreConfiguration& coreConfig) {
    return BoosterTimingKey(EXPLODE_DELAY_STEPS_CONFIG, coreConfig);
}

BoosterCombinations BoosterButterflyComponent::GetCombination() const {
    // Checked first, because Combined sets the replacement booster of a double butterfly back to
    // None.
    if (m_isDoubleButterfly) return BoosterCombinations::ButterflyDouble;
    if (m_replacementBooster == BoosterType::LineCleaner) return BoosterCombinations::ButterflyLineClear;
    return m_replacementBooster == BoosterType::Bomb ? BoosterCombinations::ButterflyBomb : BoosterCombinations::None;
}

void BoosterButterflyComponent::SetInstanceConfig(const CoreConfiguration& coreConfig,
                                                  const PrimitiveHashtable& config) {
    m_normalTargetCount = config.GetCount("count");
    m_comboTargetCount = config.GetCount("comboCount");
    m_doubleComboTargetCount = config.GetCount("doubleComboCount");
    m_explodeDelay = config.GetSteps(GetExplodeDelayStepsKey(coreConfig));
    m_hitDelay = config.GetSteps(HIT_DELAY_STEPS_CONFIG);
}

void BoosterButterflyComponent::OnPreCreated(Gamelogic* gamelogic) {
    // The flag has an effect only if it is set before this call; Reset turns it off again.
    if (!gamelogic || ignoreButterflyMultiplier) return;
    const int32_t multiplier = gamelogic->GridControl().ButterflyMultiplier();
    if (multiplier <= 1) return;
    m_parent->AddModifier(gamelogic, gamelogic->Heap().Make<ObjectiveValueModifier>(multiplier, 0, 0, false));
}

void BoosterButterflyComponent::OnCreated(Gamelogic* gamelogic) {
    // Kept for GetTargetObjects, which adds the butterfly's place to it and so seeds the choice of
    // targets.
    if (gamelogic) m_randomSeed = gamelogic->Random().GetSeed();
}

void BoosterButterflyComponent::Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) {
    BoosterComponent::Combined(gamelogic, booster, isSelected);
    if (!gamelogic->StaticConfiguration().useBoosterCombos) return;
    m_activationPoint = (isSelected ? m_parent : booster->Parent())->Position();
    // The partner's cell is reserved when targets are chosen, and Land spawns nothing on it.
    m_combinedLocation = booster->Parent()->Position();
    m_replacementBooster = booster->GetBoosterType();
    if (m_replacementBooster == BoosterType::LineCleaner) {
        m_lineCleaneredReplacementDirection = booster->ActivationDirection();
    }
    const bool isPair = m_replacementBooster == BoosterType::Butterfly;
    // No effect means neither take-off damage nor targets. Of two butterflies only the selected
    // one acts, for both.
    m_noEffect = m_replacementBooster == BoosterType::Lightning || (isPair && !isSelected);
    if (isPair && isSelected) {
        // Left at Butterfly, this would make Land spawn combo butterflies at the targets of a
        // pair.
        m_replacementBooster = BoosterType::None;
        m_isDoubleButterfly = true;
        m_targetCount = m_doubleComboTargetCount;
    }
}

void BoosterButterflyComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    if (m_noEffect) return;
    const auto [x, y] = m_activationPoint ? *m_activationPoint : m_parent->Position().value();
    DamageHorizontal(x, y, DAMAGE_DISTANCE, gamelogic, affected, true);
    // A double butterfly damages three rows, y - 1 to y + 1, where a single one damages its row
    // and its column.
    if (m_isDoubleButterfly) {
        DamageHorizontal(x, y - 1, DAMAGE_DISTANCE, gamelogic, affected, true);
        DamageHorizontal(x, y + 1, DAMAGE_DISTANCE, gamelogic, affected, true);
    } else {
        DamageVertical(x, y, DAMAGE_DISTANCE, gamelogic, affected, true);
    }
}

void BoosterButterflyComponent::Reset() {
    BoosterComponent::Reset();
    skipActivationDamage = false;
    lowerDetectablePriority = false;
    ignoreButterflyMultiplier = false;
    m_activationStep = 0;
    m_replacementBooster = BoosterType::None;
    m_lineCleaneredReplacementDirection = BoosterActivationDirection::None;
    m_noEffect = false;
    m_combinedLocation.reset();
    m_isDoubleButterfly = false;
    m_activationPoint.reset();
    m_targetCount = m_normalTargetCount;
    m_targetMultiplier = 1;
    m_triggerId = 0;
}

// All activations fly at once.
void BoosterButterflyComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterComponent::StartActivation(gamelogic);
    // With 2 activations left the multiplier becomes 3, and nothing is left to run afterwards.
    m_targetMultiplier = m_activationsLeft + 1;
    m_activationsLeft = 0;
}

bool BoosterButterflyComponent::Step(BoosterChainResolver* chainResolver) {
    // The counter is 0 in the first call. With an explode delay of 2 and a hit delay of 5, the
    // fourth call does the take-off damage and the eighth lands. With a hit delay of 0 the counter
    // stops at 2, so the take-off does no damage.
    if (!skipActivationDamage && m_activationStep == m_explodeDelay + 1) DoActivationDamage(*chainResolver);
    if (m_activationStep < m_explodeDelay + m_hitDelay) {
        ++m_activationStep;
        return false;
    }
    for (Cell* cell : GetTargetObjects(chainResolver->Gamelogic())) Land(*chainResolver, cell);
    return true;
}

void BoosterButterflyComponent::DoActivationDamage(BoosterChainResolver& chainResolver) {
    AffectedObjects affected;
    GetAffectedObjects(chainResolver.Gamelogic(), affected);
    // Taking off beside a balloon does not make it climb.
    const auto isHit = [](const Cell* cell) {
        // Cells whose tile cannot be hit directly stay in the list without a look at the tile.
        return !cell->CanHitTileDirectly() || cell->Tile()->Type() != TileType::ElevatingBalloon;
    };
    chainResolver.DamageCells(this, affected.cells.FindAll(isHit));
}

void BoosterButterflyComponent::Land(BoosterChainResolver& chainResolver, Cell* cell) {
    Gamelogic& gamelogic = *chainResolver.Gamelogic();
    // Returns before any action is opened, so there is none to end.
    if (!cell->Exists() || gamelogic.GridControl().IsOffScreen(cell->Position())) return;
    // The action stays open so that what is spawned below still falls within it; EndAction closes
    // it.
    chainResolver.DamageCell(this, cell, {.leaveActionOpen = true});
    if (m_replacementBooster != BoosterType::None && cell != m_parent->Cell() &&
        cell->Position() != m_combinedLocation) {
        // Read after the damage, so this is the tile that outlived the hit, if there is one. It
        // goes back into the cell once the spawned boosters are done with it.
        TileInstance* survivor = cell->Tile();
        SpawnComboButterfly(gamelogic, cell);
        SpawnBooster(gamelogic, cell);
        if (survivor) cell->SetTile(survivor);
    }
    gamelogic.GridActionHandler().EndAction();
}

void BoosterButterflyComponent::SpawnComboButterfly(Gamelogic& gamelogic, Cell* cell) {
    if (m_comboTargetCount <= 0) return;
    GridControl& gridControl = gamelogic.GridControl();
    const MatchGroup group = static_cast<const TileInstance*>(m_parent)->Group();
    TileInstance* tile = SpawnBoosterTile(gridControl, cell, TileType::BoosterButterfly, group);
    if (auto* butterfly = tile->GetComponent<BoosterButterflyComponent>()) {
        // Replaces the count that the new butterfly started with, and has to happen before the
        // tile is destroyed below.
        butterfly->m_targetCount = m_comboTargetCount;
    }
    gridControl.DestroyTile(tile, true);
}

// The new booster fires from the cell without taking the place of the tile there.
void BoosterButterflyComponent::SpawnBooster(Gamelogic& gamelogic, Cell* cell) {
    const TileType type = SpawnedTileType();
    if (type == TileType::None) return;
    GridControl& gridControl = gamelogic.GridControl();
    TileInstance* previousTile = cell->Tile();
    const MatchGroup group = static_cast<const TileInstance*>(m_parent)->Group();
    TileInstance* tile = SpawnBoosterTile(gridControl, cell, type, group);
    if (auto* booster = tile->GetComponent<BoosterComponent>()) {
        // Hands on the carpet that this butterfly spreads, before the new booster is destroyed.
        booster->SetSpreadsCarpet(m_spreadsCarpetType);
        if (!tile->IsDestroyed()) gridControl.DestroyTile(tile, true);
    }
    if (previousTile) cell->SetTile(previousTile);
}

TileType BoosterButterflyComponent::SpawnedTileType() const {
    switch (m_replacementBooster) {
    case BoosterType::Cross:
        return TileType::BoosterCross;
    case BoosterType::Bomb:
        return TileType::BoosterBomb;
    case BoosterType::LineCleaner:
        // A direction other than Horizontal, None included, gives the vertical one.
        return m_lineCleaneredReplacementDirection == BoosterActivationDirection::Horizontal
                   ? TileType::BoosterLineCleanerHorizontal
                   : TileType::BoosterLineCleanerVertical;
    // Butterfly and Lightning end here as well, so SpawnBooster leaves the cell alone for them.
    default:
        return TileType::None;
    }
}

void BoosterButterflyComponent::SpawnedByLightning(const BoosterComponent& lightningBooster) {
    // Butterflies from the same lightning get the same id here and so share one list of reserved
    // cells in GetTargetObjects.
    m_triggerId = lightningBooster.Parent()->Id();
}

int32_t BoosterButterflyComponent::GetTargetCount(Gamelogic*) const {
    // A count of 3 with 2 activations left over at the start gives 3 * 3 = 9 targets.
    return BoundedProduct(m_targetCount, m_targetMultiplier);
}

GenericList<Cell*> BoosterButterflyComponent::GetTargetObjects(Gamelogic* gamelogic) {
    if (m_noEffect) return {};
    const GridControl& gridControl = gamelogic->GridControl();
    const Grid& grid = gridControl.Grid();
    // An id of 0 stands for no lightning; the butterfly then uses a list under its own id.
    GenericList<Cell*>& reserved = gridControl.BoosterChainResolver().GetReservedButterflyTargetCells(
        m_triggerId > 0 ? m_triggerId : m_parent->Id());
    // The butterfly's own cell and its partner's are reserved before the choice is made.
    reserved.Add(m_parent->Cell());
    Cell* combinedCell = m_combinedLocation ? grid.Get(*m_combinedLocation) : nullptr;
    if (combinedCell) reserved.Add(combinedCell);

    const int32_t place = grid.ToIndex(m_parent->X(), m_parent->Y());
    // Added as unsigned numbers, because a large seed may wrap around, which is undefined for
    // signed ones. Butterflies with equal seeds still get different sums on different cells.
    const auto seed = static_cast<int32_t>(static_cast<uint32_t>(m_randomSeed) + static_cast<uint32_t>(place));
    return ButterflyTargets(*gamelogic, *this, reserved, seed).Choose(GetTargetCount(gamelogic));
}

} // namespace Core::GameShared
