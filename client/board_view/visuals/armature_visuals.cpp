#include "client/board_view/visuals/armature_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/world/ftue_highlighter.h"
#include "engine/math/random.h"

#include <algorithm>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
using Engine::TrackEntry;

using TrackListener = Engine::Event<TrackEntry::Ptr>::Listener;
using ScaleListener = Engine::Event<float, bool>::Listener;

void ArmatureVisualsBase::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    if (!m_animator) m_animator = getInChildren<DunmereSkeletonAnimation>();
    Visuals::Init(view, visualsRoot, isOverlay);
    m_animator->clearState();
    m_animator->update();
    if (m_disableAnimatorWhenNotAnimating) {
        for (auto* notices : {&m_animator->state().completed, &m_animator->state().ended}) {
            notices->add(TrackListener::of<&ArmatureVisualsBase::CheckAnimationEnd>(this));
        }
    }
    ClearQueue();
    m_currentAnimation = nullptr;
    m_isSuggesting = false;
    InitAnimations();

    auto* const clock = GameTimeManager::GameGridClock();
    bool isPaused = false;
    const float timeScale = clock->GetCumulativeTimeScale(isPaused);
    UpdateTimeScale(timeScale, isPaused);
    clock->OnTimeScaleChanged.add(ScaleListener::of<&ArmatureVisualsBase::UpdateTimeScale>(this));
    RenewIdleFx(m_createdIdleFx, m_idleFx, transform());
}

void ArmatureVisualsBase::PostInit(MatchGroup) {
    SetSkin(m_defaultSkinName);
    SetHitPoints(Engine::as<GridObjectView>(m_view)->HitPoints());
    Show(Moment::Rest, true);
}

void ArmatureVisualsBase::Dispose(bool immediate) {
    for (auto* notices : {&m_animator->state().completed, &m_animator->state().ended}) {
        notices->remove(TrackListener::of<&ArmatureVisualsBase::CheckAnimationEnd>(this));
    }
    GameTimeManager::GameGridClock()->OnTimeScaleChanged.remove(
        ScaleListener::of<&ArmatureVisualsBase::UpdateTimeScale>(this));
    ClearQueue();
    Visuals::Dispose(immediate);
}

void ArmatureVisualsBase::UpdateTimeScale(float timeScale, bool) { m_animator->timeScale = timeScale; }

void ArmatureVisualsBase::SetVisible(bool visible) {
    if (m_animator) m_animator->setEnabled(visible);
}

void ArmatureVisualsBase::SetHitPoints(int hitPointsLeft) { m_hitPointsLeft = std::max(hitPointsLeft, 1); }

void ArmatureVisualsBase::SetSortingLayer(const std::string& layer) {
    const auto highlighter = m_view ? m_view->get<FTUEHighlighter>() : nullptr;
    if (highlighter && highlighter->IsHighlighted()) return;
    for (const auto& renderer : m_animator->Renderers()) renderer->setSortingLayer(layer);
}

void ArmatureVisualsBase::SetSortingOrder(int order) {
    for (const auto& renderer : m_animator->Renderers()) {
        renderer->setSortingOrder(order + Kesmar::SortingOrderOffset::Of(*renderer));
    }
}

void ArmatureVisualsBase::SetSkin(const std::string& skinName) {
    m_skinName = skinName;
    const auto found = std::find_if(m_skins.begin(), m_skins.end(),
                                    [&](const ArmatureVisualsSkinConfig& skin) { return skin.name == skinName; });
    if (found == m_skins.end()) return;
    m_animator->SetSkin(found->skin);
    if (m_disableAnimatorWhenNotAnimating && !m_animator->enabled()) m_animator->lateUpdate();
}

void ArmatureVisualsBase::SetSetupPose() { m_animator->clearState(); }

bool ArmatureVisualsBase::HasAnimation(const Engine::ClipPlayer& player, const Ref<Engine::Clip>& clip) {
    return clip && player.has(clip->name());
}

// The queue

Running ArmatureVisualsBase::Show(Moment moment, bool clearTracks) {
    const ArmatureVisualsAnimation* animation = AnimationOf(moment);
    return animation ? SetAnimation(*animation, clearTracks) : nullptr;
}

Running ArmatureVisualsBase::SetAnimation(const ArmatureVisualsAnimation& animation, bool clearTracks) {
    ClearQueue();
    return QueueAnimation(animation, clearTracks);
}

Running ArmatureVisualsBase::QueueAnimation(const ArmatureVisualsAnimation& animation, bool clearTracks) {
    const Entry entry = m_animationQueue.emplace_back(
        std::make_shared<QueuedAnimation>(QueuedAnimation{.animation = animation, .clearTracks = clearTracks}));
    if (m_animationQueue.size() == 1) return PlayNextAnimation();
    return RunGameGridCoroutine(object(), CoWaitForEnd(entry), "WaitAnim_" + animation.clip);
}

Task ArmatureVisualsBase::CoWaitForEnd(Entry entry) {
    const auto isOver = [this, entry] { return entry->hasEnded || (m_view && !m_view->object()->isActiveSelf()); };
    co_yield Co::WaitUntil(isOver);
}

void ArmatureVisualsBase::ClearQueue() {
    for (const Entry& entry : std::exchange(m_animationQueue, {})) entry->hasEnded = true;
}

Running ArmatureVisualsBase::PlayNextAnimation() {
    if (m_animationQueue.empty()) return nullptr;
    Entry& head = m_animationQueue.front();
    if (head->hasStarted) { // it begins again as a new entry, so that the task of the old one ends
        head->hasEnded = true;
        head = std::make_shared<QueuedAnimation>(
            QueuedAnimation{.animation = head->animation, .clearTracks = head->clearTracks});
    }
    return PlayAnimation(head);
}

Running ArmatureVisualsBase::PlayAnimation(Entry entry) {
    if (m_currentAnimation && entry->clearTracks) m_currentAnimation->hasEnded = true;
    m_currentAnimation = entry;
    entry->hasStarted = true;
    entry->delay = Engine::Random::range(entry->animation.minDelay, entry->animation.maxDelay);
    return RunGameGridCoroutine(object(), CoPlay(entry));
}

// Whatever takes the place of an animation ends its task too: it must neither come back nor begin what follows.
Task ArmatureVisualsBase::CoPlay(Entry entry) {
    const ArmatureVisualsAnimation& animation = entry->animation;
    if (entry->delay > 0) co_yield Co::Wait(entry->delay);
    if (entry->hasEnded) co_return;
    OnPrePlayAnimation(*entry);
    const Running playing = Play(*entry);
    co_yield Co::Wait(playing);
    if (entry->hasEnded) co_return;
    entry->hasEnded = true;
    m_animationQueue.pop_front();

    const bool isDelayedLoop = animation.loop && entry->delay > 0 && !animation.clip.empty();
    if (!isDelayedLoop) {
        PlayNextAnimation();
        co_return;
    }
    const float rest = animation.syncLoopWithMaxDelay ? animation.maxDelay - entry->delay : 0;
    if (rest > 0) co_yield Co::Wait(rest);
    if (m_currentAnimation == entry) SetAnimation(animation, entry->clearTracks);
}

Running ArmatureVisualsBase::Play(const QueuedAnimation& entry) {
    const ArmatureVisualsAnimation& animation = entry.animation;
    if (animation.clip.empty()) return nullptr;
    m_isStartingAnimation = true;
    if (m_disableAnimatorWhenNotAnimating) m_animator->setEnabled(true);
    if (entry.clearTracks) SetSetupPose();
    const bool loops = animation.loop && entry.delay <= 0; // with a delay each round is played for itself
    const TrackEntry::Ptr playing = m_animator->state().setAnimation(animation.track, animation.clip, loops);
    m_isStartingAnimation = false;
    return loops ? nullptr : RunGameGridCoroutine(object(), CoWaitForTrack(playing));
}

Task ArmatureVisualsBase::CoWaitForTrack(TrackEntry::Ptr track) {
    const auto isOver = [this, track] {
        return !m_animator->isActive() || track->isComplete() || m_animator->state().current(track->track()) != track;
    };
    co_yield Co::WaitUntil(isOver);
}

bool ArmatureVisualsBase::IsAnimating() const {
    const auto& tracks = m_animator->state().tracks();
    return std::any_of(tracks.begin(), tracks.end(),
                       [](const TrackEntry::Ptr& track) { return track && (track->loops || !track->isComplete()); });
}

void ArmatureVisualsBase::CheckAnimationEnd(TrackEntry::Ptr) {
    if (m_isStartingAnimation || IsAnimating()) return;
    const auto show = [self = Ref<ArmatureVisualsBase>(this)] { self->ForceAnimationUpdate(); };
    Kesmar::Invoke(object(), show, 0);
    m_animator->setEnabled(false);
}

void ArmatureVisualsBase::ForceAnimationUpdate() {
    m_animator->update();
    m_animator->lateUpdate();
}

// The board

Task ArmatureVisualsBase::CoDamaged(int hitPointsLeft, MatchGroup) {
    AudioWrapper::Post(m_damagedAudioEvent, m_view->object());
    CreateHitFx();
    SetHitPoints(hitPointsLeft);
    const Running damaged = Show(Moment::Damaged, true);
    const Entry begun = m_currentAnimation;
    co_yield Co::Wait(damaged);
    if (m_currentAnimation == begun) Show(Moment::Rest, false); // it may have been collected meanwhile
}

Task ArmatureVisualsBase::CoCollected() {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    view->SetDisposedManually(true);
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    const bool flies = item && !item->IsCompleted();
    const Running going = Show(flies ? Moment::Collected : Moment::Cleared, true);
    if (flies) {
        Kesmar::RunCoroutine(object(), CoTweenToHud(item));
    } else {
        co_yield Co::Wait(going);
    }
    CreateCollectFx();
    AudioWrapper::Post(m_collectedAudioEvent, view->object());
    if (!flies) view->GridView()->DestroyGridObjectView(view->id);
}

Task ArmatureVisualsBase::CoTweenToHud(Ref<HudObjectiveItem> item) {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const GridView::ObjectiveFlight registered(view->GridView(), view->object()); // until it has counted
    const Ref<Engine::SceneObject> flying = m_visualsRoot->object();
    const auto flight =
        RunGameUICoroutine(flying, TweenVisuals::CoTweenToUI(view->GridView(), flying, item->TweenTarget()->object(), 1,
                                                             TweenVisuals::CollectTweenType::Normal, 1));
    co_yield Co::Wait(flight);
    item->AddProgress(view->ObjectiveValue(), false);
    view->GridView()->DestroyGridObjectView(view->id);
}

Task ArmatureVisualsBase::CoReplaced() {
    const Running replaced = Show(Moment::Replaced, true);
    co_yield Co::Wait(replaced);
}

void ArmatureVisualsBase::CascadeStarted() { Show(Moment::Cascading, false); }

Task ArmatureVisualsBase::CoCascaded() {
    const Running cascaded = Show(Moment::Cascaded, false);
    co_yield Co::Wait(cascaded);
}

void ArmatureVisualsBase::StopSuggest() {
    if (!std::exchange(m_isSuggesting, false)) return;
    m_visualsRoot->setLocalPosition({});
    Show(Moment::Idle, true);
}

void ArmatureVisualsBase::CreateHitFx() {
    EmitFx(ChooseHitFx(m_hpHitFx, m_hitFx, m_hitPointsLeft), m_visualsRoot->position());
}

void ArmatureVisualsBase::CreateCollectFx() {
    const auto found = std::find_if(m_collectFx.begin(), m_collectFx.end(),
                                    [this](const ArmatureVisualsCollectFX& fx) { return fx.skin == m_skinName; });
    if (found != m_collectFx.end()) EmitFx(found->blueprints, m_visualsRoot->position());
}

} // namespace Dunmere
