#pragma once

#include "client/board_view/effects/move.h"
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "core/board/config/booster_types.h"

#include <memory>

namespace Dunmere {

// The look of a booster, and how it goes off: its picture vanishes and effects leave it, as its combination asks.
// For now the picture is a plain drawing.
class BoosterAnimationVisuals : public SpriteVisuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    struct FX {
        SceneObject blueprint;
        float delay = 0;              // in seconds
        int xOffset = 0, yOffset = 0; // in cells
    };
    struct ActivationFX {
        BoosterCombinations combination{};
        std::vector<FX> fx;
        std::string audioEvent;
        bool waitToFinish = true;
        int delayBoosterSteps = 0;
        bool useCache = false; // for plain particles
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    Task CoCreated() override;
    Task CoMatched(int indexInMatch) override; // it becomes one with another booster, which goes off
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    void Rotate();                  // it would clear the other way, and back
    void CreatedByLightningCombo(); // one of many, whose effects must not crowd the board

    // How far effects can fly from a cell along its row and its column, in the space of the board, until a piece that
    // blocks boosters stops them.
    static MoveStopper::Bounds GetActivationBounds(const GridView& gridView, Point position);

private:
    const ActivationFX* FindActivationFX(BoosterCombinations combination) const;
    Task CoPlayActivationFX(const ActivationFX* activationFx);
    Task CoPlayActivationFX(FX fx, bool useCache);

    // Set by the template
    Effects m_creationFx;
    std::vector<ActivationFX> m_activationFx;
    std::string m_activationAudioEvent;
    bool m_askLightningEffectPermission = false;
    bool m_useActivationBounds = false;

    std::shared_ptr<GridView::IEffectPermission> m_effectPermission;

    BOOST_DESCRIBE_CLASS(BoosterAnimationVisuals, (SpriteVisuals), (), (),
                         (m_creationFx, m_activationFx, m_activationAudioEvent, m_askLightningEffectPermission,
                          m_useActivationBounds))
};
BOOST_DESCRIBE_STRUCT(BoosterAnimationVisuals::FX, (), (blueprint, delay, xOffset, yOffset))
BOOST_DESCRIBE_STRUCT(BoosterAnimationVisuals::ActivationFX, (),
                      (combination, fx, audioEvent, waitToFinish, delayBoosterSteps, useCache))

} // namespace Dunmere
