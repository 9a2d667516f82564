/*
 * Keeps the state of one blast between its steps: the reach worked out at the start, the ring
 * reached so far and the hits shared by all rings. StartActivation has to run before Step, since
 * it fills the reach and rewinds the ring.
 */
#pragma once

#include "core/mechanics/boosters/blast_shape.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/boosters/line_arm.h"

#include <cstdint>

namespace Core::GameShared {

// Blasts the cells around a piece, ring by ring, after the cascade in which it was collected.
class ExplodeOnCollectComponent final : public BoosterComponent {
public:
    // Normal fills the whole square of rings, while Diamond limits the cells by Manhattan
    // distance.
    enum class Shape : int32_t { Normal = 0, Diamond = 1 };

    using BoosterComponent::BoosterComponent;

    ComponentType GetComponentType() const override { return ComponentType::ExplodeOnCollect; }
    BoosterType GetBoosterType() const override { return BoosterType::ExplodeOnCollect; }
    bool CanBeActivatedByBooster() const override { return false; }
    bool ActivatesAfterCascade() const override { return true; }

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void StartActivation(Gamelogic* gamelogic) override;
    bool Step(BoosterChainResolver* chainResolver) override;

private:
    void InitHits(Gamelogic* gamelogic);
    void HitRing(BoosterChainResolver& chainResolver, int32_t ring);

    // InitHits lowers it to the width plus the height of the grid if it is larger.
    int32_t m_radius = 0; // rings around the piece
    Shape m_shape = Shape::Normal;
    // The last ring that was hit, 0 before the first.
    int32_t m_activationStep = 0;
    // Looked up by grid index; a cell without an entry is not damaged.
    BlastShape::Hits m_blast;
    BoosterHits m_hits;
};

} // namespace Core::GameShared
