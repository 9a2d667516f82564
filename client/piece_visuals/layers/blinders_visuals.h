#pragma once

#include "client/common.h"
#include "client/piece_visuals/layers/blinders_layer_view.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "engine/motion/clip_player.h"

namespace Dunmere {

// The look of one cell of a blind. It points along its chain, shows the tail if it is the last one, and folds when its
// turn has come: the slats slide out of a mask.
class BlindersVisuals : public SpriteVisuals {
public:
    using Clip = Ref<Engine::Clip>;

    // Each begins in the pose of a blinder at rest.
    struct Animations {
        Clip cascading, hit, destroy, folding;
    };

    void OnAwake() override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    Task CoCollected() override;

    Ref<BlindersLayerView> BlinderView() const { return Engine::as<BlindersLayerView>(m_view); }
    bool HasFolded() const { return m_hasFolded; }

    void UpdateVisuals();
    void UpdateAdjacentRootVisuals();
    void PlayCascadedAnimation() { PlayAtRest(m_animations.cascading); }
    void PlayDamagedAnimation() { PlayAtRest(m_animations.hit); }
    void PlayDestroyAnimation() { PlayAtRest(m_animations.destroy); }
    void PlayFolding();

private:
    bool ComputeRootInvertDirection(Core::GameShared::Blinders::Direction direction) const;
    void PlayAtRest(const Clip& clip);
    void SetMasked(bool masked);
    Task CoFold();

    // Set by the template
    Ref<Engine::Transform> m_pivot; // unturned, the chain goes upwards
    Ref<Engine::Transform> m_mask;
    Ref<Engine::SceneObject> m_tail;
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;

    Vector3 m_initialAngles; // of the pivot
    Running m_coroutine;     // that folds it
    bool m_hasFolded = false;

    BOOST_DESCRIBE_CLASS(BlindersVisuals, (SpriteVisuals), (UpdateAdjacentRootVisuals, PlayDestroyAnimation), (),
                         (m_pivot, m_mask, m_tail, m_animator, m_animations))
};
BOOST_DESCRIBE_STRUCT(BlindersVisuals::Animations, (), (cascading, hit, destroy, folding))

} // namespace Dunmere
