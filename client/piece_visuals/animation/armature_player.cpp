/*
 * Plays clips on the tracks of a skeleton and tells the caller when each is over. Play starts an
 * entry and returns a task that watches it, or none for an endless loop. If switching off is
 * wanted, the skeleton's own notices lead to CheckAnimationEnd, which disables it once no track
 * moves; the next Play enables it again. Init must come before Play, since it supplies the host
 * and the skeleton.
 */
#include "client/piece_visuals/animation/armature_player.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"

#include <algorithm>

namespace Dunmere {

using Engine::TrackEntry;

using TrackListener = Engine::Event<TrackEntry::Ptr>::Listener;

void ArmaturePlayer::Init(Ref<Engine::SceneObject> host, Ref<DunmereSkeletonAnimation> animator,
                          bool disableWhenNotAnimating) {
    // Takes the listener off the former skeleton before m_animator changes; a second Init would
    // otherwise leave it there or add it twice.
    Dispose();
    m_host = host;
    m_animator = animator;
    m_disableWhenNotAnimating = disableWhenNotAnimating;
    m_animator->setEnabled(true);
    m_animator->clearState();
    m_animator->update();
    if (!m_disableWhenNotAnimating) return;
    for (auto* notices : {&m_animator->state().completed, &m_animator->state().ended}) {
        notices->add(TrackListener::of<&ArmaturePlayer::CheckAnimationEnd>(this));
    }
}

void ArmaturePlayer::Dispose() {
    if (!m_animator) return;
    for (auto* notices : {&m_animator->state().completed, &m_animator->state().ended}) {
        notices->remove(TrackListener::of<&ArmaturePlayer::CheckAnimationEnd>(this));
    }
}

PlayedAnimation ArmaturePlayer::Play(const ArmatureVisualsAnimation& animation, bool clearTracks, float delay) {
    if (animation.clip.empty()) return {};
    // While this is set CheckAnimationEnd does nothing, so a notice about the entry being replaced
    // cannot switch the skeleton off again.
    m_isStartingAnimation = true;
    if (m_disableWhenNotAnimating) m_animator->setEnabled(true);
    if (clearTracks) m_animator->clearState();
    // A loop with a delay plays one round at a time. With maxDelay 4, syncLoopWithMaxDelay and a
    // delay of 1.5, the clip plays once and the result asks for the next round 4 - 1.5 = 2.5
    // seconds after its end.
    const bool loops = animation.loop && delay <= 0;
    const TrackEntry::Ptr entry = m_animator->state().setAnimation(animation.track, animation.clip, loops);
    if (clearTracks) { // else this frame would show the set-up pose; `advance` would count as the first step
        m_animator->state().pose(m_animator->skeleton());
        m_animator->skeleton().placeBones();
    }
    m_isStartingAnimation = false;
    if (loops) return {};
    return PlayedAnimation::Of(animation, delay, RunGameGridCoroutine(m_host, CoWaitAnimation(m_animator, entry)));
}

Task ArmaturePlayer::CoWaitAnimation(Ref<Engine::SkeletonAnimation> animator, TrackEntry::Ptr trackEntry) {
    const auto isOver = [animator, trackEntry] {
        return !animator || !animator->isActive() || trackEntry->isComplete() ||
               animator->state().current(trackEntry->track()) != trackEntry;
    };
    co_yield Co::WaitUntil(isOver);
}

void ArmaturePlayer::SetSkin(const std::vector<ArmatureVisualsSkinConfig>& skins, const std::string& name) {
    const auto found = std::find_if(skins.begin(), skins.end(), [&](const auto& skin) { return skin.name == name; });
    if (found == skins.end() || !m_animator) return;
    m_animator->SetSkin(found->skin);
    if (!m_animator->enabled()) m_animator->lateUpdate();
}

bool ArmaturePlayer::IsAnimating() const {
    const auto& tracks = m_animator->state().tracks();
    return std::any_of(tracks.begin(), tracks.end(),
                       [](const TrackEntry::Ptr& track) { return track && (track->loops || !track->isComplete()); });
}

void ArmaturePlayer::CheckAnimationEnd(TrackEntry::Ptr) {
    // The end of one track is not enough: while another still moves, the skeleton stays on.
    if (m_isStartingAnimation || IsAnimating()) return;
    const auto show = [this] { ForceAnimationUpdate(); };
    Kesmar::Invoke(m_host, show, 0);
    m_animator->setEnabled(false);
}

void ArmaturePlayer::ForceAnimationUpdate() {
    m_animator->advance(0); // what has begun since must not get the time of this frame twice
    m_animator->lateUpdate();
}

} // namespace Dunmere
