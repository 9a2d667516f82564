#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/armature_records.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"

#include <string>
#include <vector>

namespace Dunmere {

// Plays the animations of a piece on its skeleton. If asked to, it switches the skeleton off while nothing moves, so
// that a piece at rest costs nothing.
class ArmaturePlayer {
public:
    // Begins a life in the set-up pose. Its tasks belong to `host`, which the skeleton does not outlive.
    void Init(Ref<Engine::SceneObject> host, Ref<DunmereSkeletonAnimation> animator, bool disableWhenNotAnimating);
    void Dispose();

    // `delay` is what the caller has waited before.
    PlayedAnimation Play(const ArmatureVisualsAnimation& animation, bool clearTracks, float delay);
    void SetSkin(const std::vector<ArmatureVisualsSkinConfig>& skins, const std::string& name); // if it is listed
    bool IsAnimating() const;

    // Until the entry is complete or has left its track, or the skeleton is off.
    static Task CoWaitAnimation(Ref<Engine::SkeletonAnimation> animator, Engine::TrackEntry::Ptr trackEntry);

private:
    void CheckAnimationEnd(Engine::TrackEntry::Ptr);
    void ForceAnimationUpdate(); // shows its pose although it is switched off

    Ref<Engine::SceneObject> m_host;
    Ref<DunmereSkeletonAnimation> m_animator;
    bool m_disableWhenNotAnimating = false;
    bool m_isStartingAnimation = false;
};

} // namespace Dunmere
