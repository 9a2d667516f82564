#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/animation_visuals.h"
#include "client/piece_visuals/effects/piece_effects.h"

#include <string>

namespace Dunmere {

class HudObjectiveItem;

// The look of what a detector looks for. It is seen through when it crosses one; when it is collected it springs open,
// flies to its objective, counts there and removes its view.
class DetectableAnimationVisuals : public AnimationVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void Dispose(bool immediate) override;
    Task CoDetected() override;
    void CascadeStarted() override;
    Task CoCascaded() override;
    Task CoCollected() override;
    bool DelayDuplicateCollect() const override { return m_isPlayingDetected; }
    bool KeepPositionForCollectDuplicate() const override { return true; }

private:
    using SkeletonListener = Engine::Event<Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event&>::Listener;

    Task CoRunDetected();
    Task CoFinishCollected(Running activatedCo);
    Task CoTweenToHud(Ref<HudObjectiveItem> objectiveItem);
    void HandleAnimationStateEvent(Engine::TrackEntry::Ptr trackEntry, const Engine::SkeletonData::Event& event);

    // Set by the template
    float m_collectDelay = 0.5f; // it lies open for so long before it flies
    Effects m_activationFx;
    Ref<Engine::SkeletonAnimation> m_skeletonAnimation;
    std::string m_eventName; // of the skeleton; it marks the explosion
    Ref<Engine::SceneObject> m_explosionFx;

    bool m_isPlayingDetected = false;

    BOOST_DESCRIBE_CLASS(DetectableAnimationVisuals, (AnimationVisuals), (), (),
                         (m_collectDelay, m_activationFx, m_skeletonAnimation, m_eventName, m_explosionFx))
};

} // namespace Dunmere
