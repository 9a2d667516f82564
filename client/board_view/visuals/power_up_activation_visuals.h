/*
 * Declares the behaviour that shows one power-up and tells its caller when it strikes. Activate
 * takes the cells and a callback for the hit, while IsBlockingFlow can be asked at any time
 * whether the board should still wait.
 */
#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/motion/clip_player.h"

#include <functional>
#include <memory>
#include <string>

namespace Dunmere {

class GridView;

// Shows a power-up on the board. Its clip calls `AnimationHit` when the power-up strikes.
class PowerUpActivationVisuals : public Kesmar::Behaviour {
public:
    // Point is the target cell, Cross its row and column, Swap the target and the starting cell.
    enum class EffectShape : int { None = 0, Point = 1, Cross = 2, Swap = 3 }; // which cells light up
    BOOST_DESCRIBE_NESTED_ENUM(EffectShape, None, Point, Cross, Swap)

    using Callback = std::function<void()>;
    Running Activate(Ref<GridView> gridView, int x, int y, Callback hitCallback);
    // The task ends after the effect and the last delay, so use the callback for the moment of the
    // strike.
    Running Activate(Ref<GridView> gridView, int fromX, int fromY, int toX, int toY, Callback hitCallback);
    bool IsBlockingFlow() const { return m_isBlockingFlow; } // until a while after the hit

    void AnimationHit();

private:
    Task CoActivate();
    void HighlightCell(int x, int y);
    void HighlightCross();

    // Set by the template
    EffectShape m_effectShape = EffectShape::None;
    Ref<Engine::ClipPlayer> m_animator;
    Ref<Engine::SceneObject> m_hitFx;
    std::string m_activationAudioEvent, m_hitAudioEvent;
    float m_destroyDelay = 0;
    float m_flowBlockingDuration = 0;

    Callback m_hitCallback;
    Ref<Engine::SceneObject> m_fx;
    // True from creation on, even before Activate; only a hit lifts it.
    bool m_isBlockingFlow = true;
    Ref<GridView> m_gridView;
    int m_fromX = 0, m_fromY = 0, m_x = 0, m_y = 0;

    // A new field for the template has to be listed here too, or the description lacks it.
    BOOST_DESCRIBE_CLASS(PowerUpActivationVisuals, (Kesmar::Behaviour), (AnimationHit), (),
                         (m_effectShape, m_animator, m_hitFx, m_activationAudioEvent, m_hitAudioEvent, m_destroyDelay,
                          m_flowBlockingDuration))
};

} // namespace Dunmere
