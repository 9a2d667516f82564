/*
 * Runs a bomb's blast over several chain steps, one ring per step outwards from its own tile. Each
 * of these steps works out the blast shape around the activation point, and the ring then hits
 * only cells that the shape contains. Combined settles whether the bomb blasts wide or not at all.
 * StartActivation clears the lists of damaged tiles and layers, which the rings of one activation
 * share.
 */
#include "core/mechanics/boosters/booster_bomb_component.h"

#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/blast_shape.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

BoosterCombinations BoosterBombComponent::GetCombination() const {
    return m_combination == CombinationType::Wide ? BoosterCombinations::BombDouble : BoosterCombinations::None;
}

void BoosterBombComponent::SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) {
    m_delay.SetConfig(coreConfig, config);
}

void BoosterBombComponent::Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) {
    BoosterComponent::Combined(gamelogic, booster, isSelected);
    m_activationPoint = (isSelected ? m_parent : booster->Parent())->Position();
    if (!gamelogic->StaticConfiguration().useBoosterCombos) return;
    // Of two bombs the selected one blasts wide and the other gets Destroy. With a partner of
    // another type the bomb gets Destroy even when it is selected.
    const bool isWide = isSelected && booster->GetBoosterType() == BoosterType::Bomb;
    m_combination = isWide ? CombinationType::Wide : CombinationType::Destroy;
}

void BoosterBombComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    if (m_combination == CombinationType::Destroy) return;
    // The shape is rebuilt for each ring, so without clearing the same carpet cells would pile up.
    m_carpetSpreadCells.Clear();
    const Point centre = m_activationPoint ? *m_activationPoint : m_parent->Position().value();
    BlastShape blast(gamelogic, this);
    blast.AddSquare(centre,
                    m_combination == CombinationType::Wide ? COMBO_EXPLOSION_DIMENSION : DEFAULT_EXPLOSION_DIMENSION);
    for (const auto& [index, carpet] : blast.GetHits()) {
        Cell* cell = gamelogic->GridControl().Grid().Get(index);
        DamageCell(gamelogic, cell, affected, false);
        if (carpet != LayerType::None) m_carpetSpreadCells.Add({centre, cell, carpet});
    }
}

void BoosterBombComponent::Reset() {
    BoosterComponent::Reset();
    m_combination = CombinationType::None;
    m_activationPoint.reset();
    // Loads the first wait, so a configured delay counts only if SetInstanceConfig ran before
    // this.
    m_delay.Start();
}

void BoosterBombComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterComponent::StartActivation(gamelogic);
    m_activationStep = 0;
    m_damagedTiles.Clear();
    m_damagedLayers.Clear();
}

bool BoosterBombComponent::EndActivation() {
    const bool activatesAgain = BoosterComponent::EndActivation();
    if (activatesAgain) m_delay.StartAgain();
    return activatesAgain;
}

// Always three rings around its own tile: the third completes a wide blast, and it reaches the far side of a blast
// whose centre is the cell next to it. The shape is new in every step, because a ring can clear the way for the next.
bool BoosterBombComponent::Step(BoosterChainResolver* chainResolver) {
    // Waiting does not move the ring counter. With a delay of 2, the first two calls wait, the
    // next three hit rings 1 to 3, and the fifth returns true.
    if (m_delay.Wait()) return false;
    AffectedObjects blast;
    GetAffectedObjects(chainResolver->Gamelogic(), blast);
    ++m_activationStep;
    HitRing(*chainResolver, blast.cells, m_activationStep);
    if (m_activationStep < COMBO_EXPLOSION_DIMENSION) return false;
    // The combined centre serves one activation; a further one centres on the bomb's own cell.
    m_activationPoint.reset();
    return true;
}

void BoosterBombComponent::HitRing(BoosterChainResolver& chainResolver, const GenericList<Cell*>& blast, int32_t ring) {
    const Grid& grid = chainResolver.Gamelogic()->GridControl().Grid();
    const auto hit = [&](const Point& point) {
        Cell* cell = grid.Get(point);
        if (!blast.Contains(cell)) return;
        chainResolver.DamageCell(this, cell,
                                 {.carpetSpreadCells = &m_carpetSpreadCells,
                                  .damagedTiles = &m_damagedTiles,
                                  .damagedLayers = &m_damagedLayers});
    };
    // The rings begin one cell out, so the bomb's own cell is hit along with the first.
    if (ring == 1) hit(m_parent->Position().value());
    for (const Point& point : BlastShape::RingAround(*m_parent, ring)) hit(point);
}

} // namespace Core::GameShared
