#pragma once

#include "client/board_view/effects/move.h"
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/piece_visuals/animation/animation_visuals.h"
#include "core/board/config/booster_types.h"

#include <memory>

class ShockwaveEffectArmature;

namespace Dunmere {

// The look of a booster, and how it goes off: it winds up, bursts, and sends the effects of its combination over the
// board. One that will go off again stays, with its partner beside it. It removes its view when it is collected.
class BoosterAnimationVisuals : public AnimationVisuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    static constexpr int BOOSTER_SORTING_OFFSET = 50; // above the colours of a match

    struct FX {
        SceneObject blueprint;
        float delay = 0;              // in seconds
        int xOffset = 0, yOffset = 0; // in cells
    };
    struct ActivationFX {
        BoosterCombinations combination{};
        std::vector<FX> fx;
        std::string audioEvent; // in place of the usual one
        bool waitToFinish = true;
        int delayBoosterSteps = 0, delayBoosterStepsHalfDuration = 0, delayBoosterStepsImmediate = 0;
        bool useCache = false; // for plain particles
    };
    // What stands behind the booster between two activations of a combination.
    struct ComboVisualConfig {
        BoosterCombinations combo{};
        Ref<Visuals> blueprint;
    };

    void OnAwake() override;
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoSuggest(std::optional<Point> target) override;
    Task CoCreated() override;
    Task CoMatched(int indexInMatch) override { return CoMatched(indexInMatch, false); }
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    Task CoCollected() override;
    void CascadeStarted() override;
    Task CoCascaded() override;

    void Rotate();                  // the look that clears the other way takes its place
    void CreatedByLightningCombo(); // one of many, whose effects must not crowd the board

    // How far effects can fly from a cell along its row and its column, in the space of the board, until a piece that
    // blocks boosters stops them.
    static MoveStopper::Bounds GetActivationBounds(const GridView& gridView, Point position);

protected:
    // Where it went off. Its effects may begin when its look already serves another booster.
    struct Origin {
        Ref<GridView> board;
        Point cell;
        Vector3 middle; // in the world
    };

    Task CoMatched(int indexInMatch, bool clearTracks);
    virtual Task CoPlayActivationFX(const FX* fx, Origin origin, bool useCache);

private:
    Running StartActivationFX(BoosterCombinations combination); // with its sound
    Task CoPlayActivationFX(const ActivationFX* activationFx, Origin origin);
    Task CoPlayActivationAnimations();
    Task CoRemoveView();
    const ActivationFX* FindActivationFX(BoosterCombinations combination) const;
    const Animation* GetTriggerAnimation() const; // none when boosters go off at once
    const Animation& GetActivationAnimation() const;
    static float GetSecondActivationDelay(const BoosterView& view); // in seconds
    bool MayPlayEffects() const { return !m_effectPermission || m_effectPermission->IsAllowed(); }
    bool IsActivationRunning() const;
    void SetComboVisuals(BoosterCombinations combo);
    void RemoveComboVisuals();
    void SwingIn(); // from the way that it has cleared until now

    // Set by the template
    SceneObject m_creationFx;
    std::vector<ActivationFX> m_activationFx;
    bool m_hideRendererOnCreate = false;
    bool m_hideRendererOnActivate = false;
    bool m_playActivation = false;
    bool m_waitActivationAnimation = true;
    bool m_disposeAfterActivation = true;
    bool m_hideRendererOnCleared = true; // at its activation, unless it is wanted by an objective or a consumer
    bool m_autoSkin = false;             // called after the colour of the tile: "red"
    Ref<Visuals> m_rotatedVisuals;
    std::string m_activationAudioEvent;
    bool m_askLightningEffectPermission = false;
    bool m_useActivationBounds = false;
    Ref<Engine::Transform> m_comboAnchor;
    std::vector<ComboVisualConfig> m_comboVisualConfigs;
    SceneObject m_bombParticles; // only on a bomb that waits behind another booster

    bool m_isActivationEnded = false;
    bool m_willActivateAgain = false;
    int m_activationCount = 0;
    int m_sortingOrder = 0;
    SceneObject m_createdFx;
    Tween m_turn;
    Ref<Visuals> m_comboVisuals;
    Ref<ShockwaveEffectArmature> m_shockwaveEffect;
    std::shared_ptr<GridView::IEffectPermission> m_effectPermission;

    BOOST_DESCRIBE_CLASS(BoosterAnimationVisuals, (AnimationVisuals), (), (),
                         (m_creationFx, m_activationFx, m_hideRendererOnCreate, m_hideRendererOnActivate,
                          m_playActivation, m_waitActivationAnimation, m_disposeAfterActivation,
                          m_hideRendererOnCleared, m_autoSkin, m_rotatedVisuals, m_activationAudioEvent,
                          m_askLightningEffectPermission, m_useActivationBounds, m_comboAnchor, m_comboVisualConfigs,
                          m_bombParticles))
};
BOOST_DESCRIBE_STRUCT(BoosterAnimationVisuals::FX, (), (blueprint, delay, xOffset, yOffset))
BOOST_DESCRIBE_STRUCT(BoosterAnimationVisuals::ActivationFX, (),
                      (combination, fx, audioEvent, waitToFinish, delayBoosterSteps, delayBoosterStepsHalfDuration,
                       delayBoosterStepsImmediate, useCache))
BOOST_DESCRIBE_STRUCT(BoosterAnimationVisuals::ComboVisualConfig, (), (combo, blueprint))

} // namespace Dunmere
