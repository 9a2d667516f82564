#pragma once

#include "client/common.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"

namespace Dunmere {

// Marks the cell that elevators rise to. Below the sign of a generator it shows another picture.
class ElevatorTargetVisuals : public SpriteVisuals {
public:
    void PostInit(MatchGroup group) override;
    bool SetupAlternativeSprite(); // false while its cell has no view

private:
    Task CoSetUp();

    // Set by the template
    Ref<Engine::Sprite> alternativeSprite;
    Ref<Engine::SpriteRenderer> alternativeSpriteRenderer;

    BOOST_DESCRIBE_CLASS(ElevatorTargetVisuals, (SpriteVisuals), (), (), (alternativeSprite, alternativeSpriteRenderer))
};

} // namespace Dunmere
