/*
 * Links the moments in a piece's life to clips set in its template. Each accessor of the nested
 * record names the enum value for a moment, and GetAnimation turns that value into the clip record
 * or null. InitAnimations hands the address of m_animations to the base class, so the records
 * belong to this object.
 */
#pragma once

#include "client/board_view/visuals/armature_visuals.h"

namespace Dunmere {

// GetAnimation uses these values as indexes, so a new one needs its entry at the same place in
// that table.
enum class PieceAnimations : int { None, Idle, Damaged, Collected, Cleared, Replaced, Cascading, Cascaded };

// The look of a living piece. Its template says what it plays when, and its skins are called after the hit points that
// are left: "1", "2" ...
class ArmaturePieceVisuals : public ArmatureVisuals<PieceAnimations> {
public:
    struct Animations final : IAnimations {
        // The only one that loops unless the template says otherwise.
        ArmatureVisualsAnimation idle{true};
        ArmatureVisualsAnimation damaged, collected, cleared, replaced, cascading, cascaded; // no clip: changes nothing

        const ArmatureVisualsAnimation* GetAnimation(PieceAnimations type) const override;
        PieceAnimations Idle() const override { return PieceAnimations::Idle; }
        PieceAnimations Damaged() const override { return PieceAnimations::Damaged; }
        PieceAnimations Collected() const override { return PieceAnimations::Collected; }
        PieceAnimations Cleared() const override { return PieceAnimations::Cleared; }
        PieceAnimations Replaced() const override { return PieceAnimations::Replaced; }
        PieceAnimations Cascading() const override { return PieceAnimations::Cascading; }
        PieceAnimations Cascaded() const override { return PieceAnimations::Cascaded; }
    };

    void SetHitPoints(int hitPointsLeft) override;
    Task CoCascaded() override;

private:
    void InitAnimations() override;

    Animations m_animations;

    BOOST_DESCRIBE_CLASS(ArmaturePieceVisuals, (ArmatureVisuals), (), (), (m_animations))
};
BOOST_DESCRIBE_STRUCT(ArmaturePieceVisuals::Animations, (),
                      (idle, damaged, collected, cleared, replaced, cascading, cascaded))

} // namespace Dunmere
