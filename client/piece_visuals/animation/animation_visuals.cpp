/*
 * Shows a piece of the board through one of three players, tried in this order: the armature
 * overrides, an Engine::Animator, an Engine::ClipPlayer. Init finds the players and takes the idle
 * pose, and PostInit starts the idle. Board events then ask SetAnimation for an entry of
 * m_animations, and Play turns a queued request into something the caller can wait for. Several
 * coroutines note CurrentAnimation() or Life() before they wait and compare it afterwards, so that
 * a late ending does not disturb newer state. The last two classes adapt set-up and collection for
 * special pieces.
 */
#include "client/piece_visuals/animation/animation_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "engine/log/log.h"

namespace Dunmere {

// A disabled component counts as absent, so the rest of the class needs no more than a null check.
template<class Overrides> static Ref<Overrides> IfEnabled(Ref<Overrides> overrides) {
    return overrides && overrides->enabled() ? overrides : nullptr;
}

void AnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    m_visible = true;
    Visuals::Init(view, visualsRoot, isOverlay);
    // The two engine players are looked up only while unset, whereas the override components are
    // fetched at each Init, so a change of their enabled state takes effect then.
    if (!m_animator) m_animator = getInChildren<Engine::ClipPlayer>(Engine::See::All);
    if (!m_newAnimator) m_newAnimator = getInChildren<Engine::Animator>();
    m_spineSpriteOverrides = IfEnabled(get<ArmatureSpriteOverrides>());
    if (m_spineSpriteOverrides) m_spineSpriteOverrides->Init();
    m_spineOverrides = IfEnabled(get<ArmatureAnimationOverrides>());
    if (m_spineOverrides) m_spineOverrides->Init();
    AddAnimations();
    m_idleAnimation = &m_animations.idle;
    TakeIdlePose();
    FollowBoardClock();
    CreateIdleFx();
}

void AnimationVisuals::AddAnimations() {
    if (!m_animator || !m_spineOverrides) return;
    m_animator->removeAll();
    for (const auto& [key, animation] : m_animations.Entries()) {
        if (animation->clip && !m_animator->has(animation->clip->name())) m_animator->add(animation->clip);
    }
}

// The idle may begin late, and until then the pose of the last life would show.
void AnimationVisuals::TakeIdlePose() {
    if (m_animator) TakeFirstPose(*m_animator, m_animations.idle.ClipName());
}

void AnimationVisuals::PostInit(MatchGroup group) {
    if (m_spineSpriteOverrides) {
        m_spineSpriteOverrides->PostInit(group);
        // Only a GridObjectView supplies hit points here; with other views the sprites keep what
        // their own PostInit has set.
        if (const auto view = Engine::as<GridObjectView>(m_view)) SetHitPoints(view->HitPoints());
    }
    SetAnimation(*m_idleAnimation, true);
}

void AnimationVisuals::Dispose(bool immediate) {
    // Puts the root back where it stood before a hop, while this life still owns it.
    CancelHop();
    if (m_spineOverrides) m_spineOverrides->Dispose();
    QueuedVisuals::Dispose(immediate);
}

const std::vector<Ref<Engine::Renderer>>& AnimationVisuals::Renderers() {
    // The list is kept once it has found something, so renderers added below this object later are
    // not in it. An empty result is searched for again at the next call.
    if (m_renderers.empty()) m_renderers = getAllInChildren<Engine::Renderer>(Engine::See::All);
    return m_renderers;
}

void AnimationVisuals::SetVisible(bool visible) {
    if (!m_visible) return;
    for (const auto& renderer : Renderers()) renderer->setEnabled(visible);
}

void AnimationVisuals::SetHitPoints(int hitPointsLeft) {
    QueuedVisuals::SetHitPoints(hitPointsLeft);
    // Passes on what HitPointsLeft() says after the base call, not the raw argument.
    if (m_spineSpriteOverrides) m_spineSpriteOverrides->SetHitPoints(HitPointsLeft());
}

void AnimationVisuals::SetSortingLayer(const std::string& layer) {
    // While the tutorial lifts the piece, a new layer is dropped and not remembered. The sorting
    // order below has no such exception.
    if (IsLiftedByTutorial()) return;
    for (const auto& renderer : Renderers()) renderer->setSortingLayer(layer);
}

void AnimationVisuals::SetSortingOrder(int order) {
    for (const auto& renderer : Renderers()) {
        // The offset of each renderer keeps the parts of a piece in order among themselves: order
        // 10 with offsets 0 and 2 gives 10 and 12.
        renderer->setSortingOrder(order + Kesmar::SortingOrderOffset::Of(*renderer));
    }
}

void AnimationVisuals::SetSkin(const std::string& skinName) {
    m_skinName = skinName;
    if (const auto* skin = SkinnedSprite::Skin::Find(m_skins, skinName)) skin->Apply();
    if (m_spineOverrides) m_spineOverrides->SetSkin(skinName);
}

// The three players

void AnimationVisuals::UpdateTimeScale(float timeScale) {
    if (m_animator) {
        for (const auto& state : m_animator->states()) state->speed = timeScale;
    }
    if (m_newAnimator) m_newAnimator->speed = timeScale;
    if (m_spineOverrides) m_spineOverrides->SetSpeed(timeScale);
}

// The answer depends on the player. Overrides are asked by key, so the argument must be a field of
// m_animations and not a copy; an Engine::Animator counts as having everything; a clip player must
// hold the clip by name.
bool AnimationVisuals::HasAnimation(const Animation& animation) const {
    if (m_spineOverrides) return m_spineOverrides->HasAnimation(m_animations.KeyOf(animation));
    return m_newAnimator || (m_animator && animation.clip && m_animator->has(animation.clip->name()));
}

PlayedAnimation AnimationVisuals::Play(const QueuedAnimation& request) {
    const Animation& animation = request.animation;
    if (m_spineOverrides) {
        const std::string_view key = m_animations.KeyOf(animation);
        // Logs and goes on: the overrides still receive the request, with an empty key.
        if (key.empty()) Engine::Log::error("Missing animation mapping: " + animation.ClipName(), this);
        return m_spineOverrides->Play(key, request.clearTracks, request.delay);
    }
    if (!m_newAnimator && !m_animator) {
        Engine::Log::error("Nothing plays the animations of " + name(), this);
        return {};
    }
    return PlayedAnimation::Of(animation, request.delay, PlayClip(request));
}

// Returns null when there is no clip, or when the clip player does not know its name. Otherwise
// the result ends with the animation, as CoWaitAnimation decides.
Running AnimationVisuals::PlayClip(const QueuedAnimation& request) {
    const Animation& animation = request.animation;
    if (!animation.clip) return nullptr;
    const std::string& clipName = animation.clip->name();
    const bool loops = animation.loop && request.delay <= 0; // with a delay each round is played for itself
    if (m_newAnimator) {
        m_newAnimator->play(clipName);
    } else if (const auto state = m_animator->state(clipName)) {
        state->loops = loops;
        // Without clearTracks the clip is blended in by its weight and does not simply replace
        // what plays.
        request.clearTracks ? m_animator->play(clipName) : m_animator->blend(clipName, animation.blendWeight);
    } else {
        return nullptr;
    }
    return RunGameGridCoroutine(object(), CoWaitAnimation(animation.clip, loops));
}

// A single round on the Engine::Animator is waited out by the length of its clip. The other cases
// ask the player whether it has left the clip, and a loop also ends once another request has
// become current.
Task AnimationVisuals::CoWaitAnimation(Ref<Engine::Clip> clip, bool loops) {
    if (m_newAnimator && !loops) {
        co_yield Co::Wait(clip->length());
        co_return;
    }
    // The same loop may begin anew without a pause, and would then have two tasks.
    const Request begun = CurrentAnimation();
    const auto isOver = [this, clip, loops, begun] {
        if (loops && CurrentAnimation() != begun) return true;
        return m_newAnimator ? m_newAnimator->state() != clip->name() : !m_animator->isPlaying(clip->name());
    };
    co_yield Co::WaitUntil(isOver);
}

// The board

Task AnimationVisuals::CoInterlude(const Animation& animation, bool clearTracks) {
    const Running playing = SetAnimation(animation, clearTracks);
    // Must be read after SetAnimation, so that it names this request and not the one before. If
    // another request takes over during the wait, the two differ and the idle does not cut it off.
    const Request begun = CurrentAnimation();
    co_yield Co::WaitOrContinue(playing);
    if (CurrentAnimation() == begun) SetAnimation(*m_idleAnimation, true); // also ends a loop that led here
}

Task AnimationVisuals::CoStartGlow() {
    if (!HasAnimation(m_animations.startGlow) && !HasAnimation(m_animations.glowing)) co_return;
    const Running starting = SetAnimation(m_animations.startGlow, false);
    const Request begun = CurrentAnimation();
    co_yield Co::WaitOrContinue(starting);
    // The steady glow follows only if nothing else has begun during the start.
    if (CurrentAnimation() == begun) SetAnimation(m_animations.glowing, false);
}

Task AnimationVisuals::CoStopGlow() {
    // The test leaves out stopGlow itself, so a piece that has only the other two still goes
    // through the interlude and back to its idle.
    const bool glows = HasAnimation(m_animations.startGlow) || HasAnimation(m_animations.glowing);
    return glows ? CoInterlude(m_animations.stopGlow, true) : Visuals::CoStopGlow();
}

Task AnimationVisuals::CoMatched(int) {
    CancelHop();
    const Running matched = SetAnimation(m_animations.matched, false);
    co_yield Co::WaitOrContinue(matched);
}

Task AnimationVisuals::CoDamaged(int hitPointsLeft, MatchGroup) {
    ShowHit(hitPointsLeft);
    const Running damaged = SetAnimation(m_animations.damaged, true);
    const Request begun = CurrentAnimation();
    co_yield Co::WaitOrContinue(damaged);
    if (CurrentAnimation() == begun) SetAnimation(*m_idleAnimation, false); // it may have been collected meanwhile
}

Task AnimationVisuals::CoCollected() {
    CancelHop();
    // The wait may outlast this life of a pooled object. Without the comparison, the next life
    // would be shown as collected.
    const int life = Life();
    const Running collected = SetAnimation(m_animations.collected, true);
    co_yield Co::WaitOrContinue(collected);
    if (Life() == life) ShowCollected();
}

// It nudges towards the cell that the move would give it, or hops where it is.
Task AnimationVisuals::CoSuggest(std::optional<Point> target) {
    CancelHop();
    m_isSuggesting = true;
    // Read after CancelHop, which has undone a running hop. Otherwise the middle of that hop would
    // become the new resting place.
    m_placeBeforeHop = m_visualsRoot->localPosition();
    const Point from = m_view->Position();
    // A quarter of the way: from (2, 3) to (3, 3) the piece moves by (0.25, 0). Without a target
    // it hops up by 0.13.
    const Vector3 way =
        target ? Vector3(float(target->x - from.x), float(target->y - from.y)) * 0.25f : Vector3(0, 0.13f);
    const Tween hop = m_hop = Tween::moveLocal(m_visualsRoot, m_placeBeforeHop + way, 0.2f)
                                  .ease(target ? Ease::InOutSine : Ease::InOutBounce)
                                  .pingPong(4)
                                  .on(GameTimeManager::GameGridClock());
    if (HasAnimation(m_animations.suggest)) {
        const Running suggesting = RunGameGridCoroutine(object(), CoInterlude(m_animations.suggest, false));
        co_yield Co::WaitOrContinue(suggesting);
    }
    if (hop) co_yield Co::Wait(hop);
    // A newer suggestion has its own hop in m_hop, and its flag must stay set for StopSuggest and
    // CancelHop to work.
    if (m_hop == hop) m_isSuggesting = false;
}

void AnimationVisuals::StopSuggest() {
    if (!m_isSuggesting) return;
    CancelHop();
    SetAnimation(m_animations.idle, true);
}

void AnimationVisuals::CancelHop() {
    // Clears the flag and leaves if it was not set, so a second call cannot move the root to an
    // outdated place.
    if (!std::exchange(m_isSuggesting, false)) return;
    m_hop.cancel();
    // Only x and y go back. A depth changed during the hop stays: a saved (0, 0, 0) and a present
    // (0.1, 0, -5) give (0, 0, -5).
    m_visualsRoot->setLocalPosition({m_placeBeforeHop.x, m_placeBeforeHop.y, m_visualsRoot->localPosition().z});
}

Task AnimationVisuals::CoReplaced() {
    const Tween shrink = Tween::scale(m_visualsRoot, {}, 0.3f).ease(Ease::InBack).on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(shrink);
}

Task AnimationVisuals::CoStoppedSpinning() {
    const Running idle = SetAnimation(m_animations.idle, true);
    // A looping idle has no end of its own, and waiting for it would hold the caller until another
    // animation took over.
    if (!m_animations.idle.loop) co_yield Co::WaitOrContinue(idle);
}

void AnimationVisuals::CascadeStarted() {
    if (HasAnimation(m_animations.cascading)) SetAnimation(m_animations.cascading, false);
}

// A piece that shows neither falling nor landing goes on with what it does.
Task AnimationVisuals::CoCascaded() {
    // Either animation is enough: a piece that only shows the fall must still leave it for the
    // idle on landing.
    const bool showsFall = HasAnimation(m_animations.cascading) || HasAnimation(m_animations.cascaded);
    return showsFall ? CoInterlude(m_animations.cascaded, false) : Visuals::CoCascaded();
}

Task AnimationVisuals::CoDetected() {
    if (!HasAnimation(m_animations.detected)) co_return;
    const Running detected = SetAnimation(m_animations.detected, false);
    co_yield Co::WaitOrContinue(detected);
}

void WaterDrainAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    AnimationVisuals::Init(view, visualsRoot, isOverlay);
    if (m_spineOverrides) m_spineOverrides->SetSetupPose();
}

Task WaterDrainAnimationVisuals::CoCollected() {
    const int life = Life();
    // Runs on the object of the grid view and not on this piece's own.
    const Running collected = RunGameGridCoroutine(m_view->GridView()->object(), AnimationVisuals::CoCollected());
    co_yield Co::WaitOrContinue(collected);
    // Returns to the idle after collection, unless a new life has begun in the meantime.
    if (Life() == life) SetAnimation(m_animations.idle, false);
}

void WispAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    // The effect stays active after a collection, so the next life has to switch it off here.
    m_particleFx->setActive(false);
    m_particleFx->transform()->setLocalPosition({}); // from where its last flight has ended
    AnimationVisuals::Init(view, visualsRoot, isOverlay);
}

Task WispAnimationVisuals::CoCollected() {
    // This is not a coroutine itself, so the effect is switched on at the call, before the
    // returned task is waited for.
    m_particleFx->setActive(true);
    return AnimationVisuals::CoCollected();
}

} // namespace Dunmere
