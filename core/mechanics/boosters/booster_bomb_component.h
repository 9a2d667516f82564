/*
 * Holds what a bomb must remember while its blast is spread over several steps: how it was
 * combined, where it is centred, how many rings are done and what was damaged. Reset clears the
 * combination and the centre, while StartActivation clears the ring count and the damage lists.
 */
#pragma once

#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/terrain/carpet.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

// Blasts a rounded square, ring by ring. Booster blockers shield what stands behind them.
class BoosterBombComponent final : public BoosterComponent {
public:
    enum class CombinationType : int32_t { None = 0, Wide = 1, Destroy = 2 };

    // Counts rings around the centre, not the width: 2 rings span up to 5 cells, 3 rings up to 7.
    static constexpr int32_t DEFAULT_EXPLOSION_DIMENSION = 2;
    static constexpr int32_t COMBO_EXPLOSION_DIMENSION = 3;

    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::BoosterBomb; }
    BoosterType GetBoosterType() const override { return BoosterType::Bomb; }
    BoosterCombinations GetCombination() const override;
    bool DestroyedByCombination() const override { return m_combination == CombinationType::Destroy; }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) override;
    void GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) override;

    void Reset() override;
    void StartActivation(Gamelogic* gamelogic) override;
    // False while the bomb waits or has rings left, true with the last ring.
    bool Step(BoosterChainResolver* chainResolver) override;
    bool EndActivation() override;

private:
    void HitRing(BoosterChainResolver& chainResolver, const GenericList<Cell*>& blast, int32_t ring);

    CombinationType m_combination = CombinationType::None;
    std::optional<Point> m_activationPoint; // centre of the blast; none: the owner's cell
    int32_t m_activationStep = 0;
    ActivationDelay m_delay;
    // Refilled with each new shape, unlike the two lists below, which last for the whole
    // activation.
    GenericList<CarpetSpread> m_carpetSpreadCells;
    GenericList<TileInstance*> m_damagedTiles;
    GenericList<LayerInstance*> m_damagedLayers;
};

} // namespace Core::GameShared
