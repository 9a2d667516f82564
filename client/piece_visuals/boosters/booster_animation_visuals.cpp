/*
 * Shows a booster on the board from its creation through one or more activations to its
 * collection. CoActivated is the core: it starts the effects, plays the wind-up and the burst,
 * waits for them and, if the booster will go off again, adds a combo partner and the triggered
 * animation. The activation count and the flags for "ended" and "again" carry the state between
 * calls; glow, suggestion, cascade and collection consult them so as not to disturb an activation.
 * Init resets what a pooled object kept from its last use, so it has to run first.
 */
#include "client/piece_visuals/boosters/booster_animation_visuals.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "client/piece_visuals/boosters/booster_timing.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/piece_visuals/effects/shockwave.h"
#include "client/piece_visuals/objectives/objective_value_visuals.h"
#include "core/board/config/core_configuration.h"
#include "core/board/config/object_config.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Dunmere {

using Core::GameShared::BoosterTimingVariant;
using Kesmar::SceneObjectPool;

static constexpr int ComboSortingOffset = -10; // the partner stands behind
// The starting value for GetActivationBounds: a side on which no blocker stands keeps this far
// limit.
static constexpr MoveStopper::Bounds Unbounded{{-10'000'000, -10'000'000}, {10'000'000, 10'000'000}};

void BoosterAnimationVisuals::OnAwake() {
    AnimationVisuals::OnAwake();
    m_shockwaveEffect = get<ShockwaveEffectArmature>();
}

void BoosterAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    AnimationVisuals::Init(view, visualsRoot, isOverlay);
    // A combo partner is initialised with the combo anchor as its root, not the view's own, so a
    // bomb shown as a partner keeps its particles even inside the view of a bomb.
    const bool isTheBombItself = Engine::as<BombBoosterView>(view) && visualsRoot == view->VisualsRoot();
    if (m_bombParticles) m_bombParticles->setActive(!isTheBombItself);
    if (m_comboAnchor) m_comboAnchor->object()->setActive(false);
    m_isActivationEnded = m_willActivateAgain = false;
    m_activationCount = 0;
    m_effectPermission = nullptr;
    if (m_hideRendererOnCreate) m_animator->get<Engine::Renderer>()->setEnabled(false);
    // Undoes CreatedByLightningCombo, which may have switched the shockwave off in an earlier use.
    if (m_shockwaveEffect) m_shockwaveEffect->setEnabled(true);
}

void BoosterAnimationVisuals::PostInit(MatchGroup group) {
    AnimationVisuals::PostInit(group);
    // Skin names are in lower case: the group Red selects the skin "red".
    if (m_autoSkin) SetSkin(Base::lower(Base::enumName(group)));
}

void BoosterAnimationVisuals::Dispose(bool immediate) {
    // The turn is cancelled before the angles are reset; otherwise a running SwingIn could tilt
    // the object again after it.
    m_turn.cancel();
    transform()->setLocalAngles({});
    // Unless it is over, and perhaps with another booster by now.
    if (m_createdFx && m_createdFx->transform()->parent() == m_visualsRoot) SceneObjectPool::Dispose(m_createdFx, true);
    m_createdFx = nullptr;
    RemoveComboVisuals();
    AnimationVisuals::Dispose(immediate);
}

void BoosterAnimationVisuals::SetSortingLayer(const std::string& layer) {
    AnimationVisuals::SetSortingLayer(layer);
    if (m_comboVisuals) m_comboVisuals->SetSortingLayer(layer);
}

void BoosterAnimationVisuals::SetSortingOrder(int order) {
    AnimationVisuals::SetSortingOrder(order);
    // At order 50 the partner gets 40. The plain order is stored as well, for a partner that is
    // added later and for the visuals that Rotate puts in.
    if (m_comboVisuals) m_comboVisuals->SetSortingOrder(order + ComboSortingOffset);
    m_sortingOrder = order;
}

// On the board

Task BoosterAnimationVisuals::CoCreated() {
    if (m_creationFx) {
        m_createdFx = SceneObjectPool::New(m_creationFx);
        m_view->SetVisualsParent(m_createdFx);
    }
    return CoInterlude(m_animations.created, true);
}

// A finger that comes or goes must not cut the activation short.
Task BoosterAnimationVisuals::CoStartGlow() {
    return IsActivationRunning() ? Visuals::CoStartGlow() : AnimationVisuals::CoStartGlow();
}

Task BoosterAnimationVisuals::CoStopGlow() {
    return IsActivationRunning() ? Visuals::CoStopGlow() : AnimationVisuals::CoStopGlow();
}

Task BoosterAnimationVisuals::CoSuggest(std::optional<Point> target) {
    // Stricter than the glow: once a first activation has begun, the suggestion animation stays
    // off until the next Init, even between two activations.
    return m_activationCount > 0 ? Visuals::CoSuggest(target) : AnimationVisuals::CoSuggest(target);
}

Task BoosterAnimationVisuals::CoMatched(int indexInMatch, bool clearTracks) {
    CancelHop();
    SetSortingLayer("MatchCollect");
    // The first booster of a match gets an offset one above the base and the third one below it,
    // so earlier ones are drawn in front.
    SetSortingOrder(BOOSTER_SORTING_OFFSET + 1 - indexInMatch);
    if (!HasAnimation(m_animations.matched)) co_return;
    const Running matched = SetAnimation(m_animations.matched, clearTracks);
    co_yield Co::WaitOrContinue(matched);
}

void BoosterAnimationVisuals::CascadeStarted() {
    if (!m_willActivateAgain) AnimationVisuals::CascadeStarted();
}

Task BoosterAnimationVisuals::CoCascaded() {
    return m_willActivateAgain ? Visuals::CoCascaded() : AnimationVisuals::CoCascaded();
}

void BoosterAnimationVisuals::Rotate() {
    if (!m_rotatedVisuals) return;
    const auto tile = Engine::as<TileView>(m_view);
    // The successor is added, sorted and given its group before the objective value moves over to
    // it. Disposing of these visuals comes last, because the steps before it still read their
    // members.
    const Ref<Visuals> rotated = tile->AddVisuals(m_rotatedVisuals);
    rotated->SetSortingOrder(m_sortingOrder);
    rotated->PostInit(tile->Group());
    if (const auto booster = Engine::as<BoosterAnimationVisuals>(rotated)) booster->SwingIn();
    if (const auto value = tile->GetVisual<ObjectiveValueVisuals>()) value->ReplaceSource(rotated, m_rotatedVisuals);
    tile->DisposeVisuals(this, true);
}

void BoosterAnimationVisuals::SwingIn() {
    // Set at once, so that the first frame already shows the tilt. OutBack then swings a little
    // past zero before it settles.
    transform()->setLocalAngles({0, 0, 90});
    m_turn = Tween::turn(transform(), 0, 0.15f).ease(Ease::OutBack).on(GameTimeManager::GameGridClock());
}

void BoosterAnimationVisuals::CreatedByLightningCombo() {
    if (m_shockwaveEffect) m_shockwaveEffect->setEnabled(false);
    if (!m_askLightningEffectPermission) return;
    // Kept in a member until the next Init clears it.
    m_effectPermission = m_view->GridView()->RequestLightningEffectPermission(m_view->Position());
}

// The activation

Task BoosterAnimationVisuals::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    const auto booster = Engine::as<BoosterView>(m_view);
    booster->SetDisposedManually(true);
    SetVisible(true);
    // Cleared before the delay, so that a second activation counts as running while it still waits
    // and a collection does not remove the view under it.
    m_isActivationEnded = false;
    // The count is raised first: the first activation sees 1 and starts at once, the second sees 2
    // and waits, as do later ones.
    const float delay = ++m_activationCount > 1 ? GetSecondActivationDelay(*booster) : 0;
    if (delay > 0) co_yield Co::Wait(delay);

    if (m_comboAnchor) m_comboAnchor->object()->setActive(false);
    // The second flag spares a booster that will be collected, since its collection still has
    // something to show.
    if (m_hideRendererOnActivate || (m_hideRendererOnCleared && !booster->WillBeCollected())) {
        SetVisible(false);
        m_visible = false;
    }
    // Effects and animations start together, and both are awaited below, so the activation lasts
    // as long as the longer of the two.
    const Running effects = StartActivationFX(combination);
    if (m_playActivation) {
        const Running animations = RunGameGridCoroutine(object(), CoPlayActivationAnimations());
        co_yield Co::WaitOrContinue(animations);
    }
    co_yield Co::WaitOrContinue(effects);

    if (m_disposeAfterActivation && !willActivateAgain) {
        booster->SetVisible(false);
    } else {
        SetSortingLayer("GridMatchables");
    }
    // Set after the waits: this is what CoRemoveView polls for, together with the view's own
    // activating state. The other flag keeps cascades from the base class until the next
    // activation ends.
    m_isActivationEnded = true;
    m_willActivateAgain = willActivateAgain;
    if (!willActivateAgain) co_return;
    Engine::Log::info("If will activate again check");
    if (combination != BoosterCombinations::None) SetComboVisuals(combination);
    SetAnimation(m_animations.triggered, false);
}

Task BoosterAnimationVisuals::CoPlayActivationAnimations() {
    SetSortingLayer("BoosterActivation");
    if (const Animation* trigger = GetTriggerAnimation(); trigger && HasAnimation(*trigger)) {
        const Running windingUp = SetAnimation(*trigger, false);
        co_yield Co::WaitOrContinue(windingUp);
    }
    const Animation& activation = GetActivationAnimation();
    if (!HasAnimation(activation)) co_return;
    const Running bursting = SetAnimation(activation, true);
    // Without the flag this coroutine ends as soon as the burst has begun, and CoActivated then
    // waits for the effects alone.
    if (m_waitActivationAnimation) co_yield Co::WaitOrContinue(bursting);
}

const BoosterAnimationVisuals::Animation* BoosterAnimationVisuals::GetTriggerAnimation() const {
    // Immediate timing has no wind-up, hence the null; a timing other than Full or Immediate takes
    // the half-length one.
    const BoosterTimingVariant timing = ConfiguredBoosterTiming();
    if (timing == BoosterTimingVariant::Immediate) return nullptr;
    return timing == BoosterTimingVariant::Full ? &m_animations.trigger : &m_animations.triggerHalfDuration;
}

const BoosterAnimationVisuals::Animation& BoosterAnimationVisuals::GetActivationAnimation() const {
    return MayPlayEffects() ? m_animations.activated : m_animations.activatedLowPrio;
}

float BoosterAnimationVisuals::GetSecondActivationDelay(const BoosterView& view) {
    const bool isBomb = view.BoosterType() == BoosterType::Bomb;
    // The setting counts booster steps, not seconds: 2 steps of 0.1 s make a delay of 0.2 s.
    const int steps =
        view.Setting(isBomb ? ComponentType::BoosterBomb : ComponentType::BoosterLineCleaner, "secondActivationDelay");
    return float(steps) * view.GridView()->BoosterStepDuration();
}

bool BoosterAnimationVisuals::IsActivationRunning() const {
    const auto booster = Engine::as<BoosterView>(m_view);
    // The count and flag cover the time inside CoActivated, including its delay; the view's own
    // state can also report an activation outside it. Between two activations the first half is
    // false, so the view alone decides.
    return (m_activationCount > 0 && !m_isActivationEnded) || (booster && booster->IsActivating());
}

// Nobody waits for a booster that still goes off: its collection may be one of its own hits.
Task BoosterAnimationVisuals::CoCollected() {
    Engine::as<GridObjectView>(m_view)->SetDisposedManually(true);
    const bool goesOff = IsActivationRunning();
    // The removal runs as a coroutine of its own, so it goes on after this one has returned early.
    const Running removal = RunGameGridCoroutine(object(), CoRemoveView());
    if (!goesOff) co_yield Co::WaitOrContinue(removal);
}

Task BoosterAnimationVisuals::CoRemoveView() {
    while (IsActivationRunning()) co_yield nullptr;
    const Running collected = RunGameGridCoroutine(object(), AnimationVisuals::CoCollected());
    co_yield Co::WaitOrContinue(collected);
    // Has to stay last: it destroys the view that these visuals belong to.
    m_view->GridView()->DestroyGridObjectView(Engine::as<GridObjectView>(m_view)->id);
}

// Between two activations

void BoosterAnimationVisuals::SetComboVisuals(BoosterCombinations combo) {
    const auto config = std::ranges::find(m_comboVisualConfigs, combo, &ComboVisualConfig::combo);
    if (config == m_comboVisualConfigs.end() || !config->blueprint || !m_comboAnchor) return;
    RemoveComboVisuals(); // a booster can go off more than twice
    m_comboAnchor->object()->setActive(true);
    m_comboVisuals = SceneObjectPool::New(config->blueprint->object())->get<Visuals>();
    const auto place = m_comboVisuals->transform();
    // A pooled partner may still have the pose of its last use, so position, scale and angles are
    // all set anew under the anchor.
    place->setParent(m_comboAnchor, Engine::Keep::Local);
    place->setLocalPosition({});
    place->setLocalScale({1, 1, 1});
    place->setLocalAngles({});
    m_comboVisuals->Init(m_view, m_comboAnchor, false);
    // The layer is read from the first renderer, so these visuals need at least one.
    m_comboVisuals->SetSortingLayer(Renderers().front()->sortingLayer());
    m_comboVisuals->SetSortingOrder(m_sortingOrder + ComboSortingOffset);
}

void BoosterAnimationVisuals::RemoveComboVisuals() {
    // The member is emptied first, so a second call, such as Dispose after an earlier removal,
    // finds nothing to do.
    const Ref<Visuals> partner = std::exchange(m_comboVisuals, nullptr);
    if (!partner) return;
    partner->Dispose(true);
    SceneObjectPool::Dispose(partner->object(), true);
}

// Effects

const BoosterAnimationVisuals::ActivationFX*
BoosterAnimationVisuals::FindActivationFX(BoosterCombinations combination) const {
    const auto found = std::ranges::find(m_activationFx, combination, &ActivationFX::combination);
    return found != m_activationFx.end() ? &*found : nullptr;
}

Running BoosterAnimationVisuals::StartActivationFX(BoosterCombinations combination) {
    const ActivationFX* const fx = FindActivationFX(combination);
    // A name made of blanks counts as no name, and the general activation sound plays instead. The
    // sound is posted even when the effects may not play.
    const bool hasSound = fx && fx->audioEvent.find_first_not_of(" \t\r\n") != std::string::npos;
    AudioWrappers::Core::AudioWrapper::Post(hasSound ? fx->audioEvent : m_activationAudioEvent);
    if (!fx || !MayPlayEffects()) return nullptr;
    // The place is taken now and passed by value, so effects with a delay still appear where the
    // booster went off.
    const Origin origin{m_view->GridView(), m_view->Position(), m_visualsRoot->position()};
    return RunGameGridCoroutine(origin.board->object(), CoPlayActivationFX(fx, origin));
}

static int DelayStepsOf(const BoosterAnimationVisuals::ActivationFX& fx) {
    const BoosterTimingVariant timing = RunningCoreConfiguration().boosterTimingVariant;
    if (timing == BoosterTimingVariant::Immediate) return fx.delayBoosterStepsImmediate;
    return timing == BoosterTimingVariant::HalfDuration ? fx.delayBoosterStepsHalfDuration : fx.delayBoosterSteps;
}

Task BoosterAnimationVisuals::CoPlayActivationFX(const ActivationFX* activationFx, Origin origin) {
    const auto board = origin.board;
    const int steps = DelayStepsOf(*activationFx);
    if (steps > 0) co_yield Co::Wait(float(steps) * board->BoosterStepDuration());
    Kesmar::CoroutineList running;
    for (const FX& fx : activationFx->fx) {
        // The entries run side by side, each with its own delay. Such a coroutine ends when its
        // effect has been spawned, so waitToFinish waits for the longest delay, not for the
        // effects to fade.
        running.push_back(
            RunGameGridCoroutine(board->object(), CoPlayActivationFX(&fx, origin, activationFx->useCache)));
    }
    if (activationFx->waitToFinish) co_yield Co::Wait(running);
}

Task BoosterAnimationVisuals::CoPlayActivationFX(const FX* fx, Origin origin, bool useCache) {
    const auto board = origin.board;
    if (fx->delay > 0) co_yield Co::Wait(fx->delay);
    if (useCache) {
        // The shared cache emits at the middle of the booster; cell offsets, flight speed and
        // bounds apply to pooled effects only.
        SharedParticleSystemCache::Instance()->Emit(fx->blueprint, origin.middle, GameTimeManager::GameGridClock());
        co_return;
    }
    const Point cell = origin.cell + Point(fx->xOffset, fx->yOffset);
    const SceneObject effect = SceneObjectPool::New(fx->blueprint);
    effect->transform()->setParent(board->transform());
    effect->transform()->setLocalPosition(board->PointToPosition(cell));
    effect->transform()->setLocalScale({1, 1, 1});
    if (const auto move = effect->get<Move>()) {
        // Fits the flight to the current pace: a step half as long as the base one gives a scale
        // of 2.
        move->TimeScale = GridView::BASE_BOOSTER_STEP_DURATION / board->BoosterStepDuration();
    }
    // Each line of a wide stroke has blockers of its own. A pooled effect must not keep the bounds of its last flight.
    if (const auto stopper = effect->get<MoveStopper>()) {
        stopper->SetBounds(m_useActivationBounds ? GetActivationBounds(*board, cell) : Unbounded);
    }
}

// Finds how far a stroke from this cell may fly before the nearest blocker in its row or column. A
// 2x2 blocker at (2, 5) covers columns 2 to 3 and rows 4 to 5; for the cell (6, 4) it raises the
// left limit to the position of column 3 and leaves the vertical limits alone.
MoveStopper::Bounds BoosterAnimationVisuals::GetActivationBounds(const GridView& gridView, Point position) {
    MoveStopper::Bounds bounds = Unbounded;
    for (const auto& blocker : gridView.BoosterBlockerViews()) {
        const auto tile = blocker->get<TileView>(); // it hangs from its upper left cell
        const int left = tile->Position().x, right = left + tile->Width() - 1;
        const int top = tile->Position().y, bottom = top - tile->Height() + 1;
        const Vector2 lower = gridView.PointToPosition(left, bottom), upper = gridView.PointToPosition(right, top);
        // A blocker that covers the cell itself passes both range checks but none of the inner
        // ones, so it sets no limit. With several blockers on one side, max and min keep the
        // closest.
        if (bottom <= position.y && position.y <= top) {
            if (right < position.x) bounds.min.x = std::max(bounds.min.x, upper.x);
            if (left > position.x) bounds.max.x = std::min(bounds.max.x, lower.x);
        }
        if (left <= position.x && position.x <= right) {
            if (top < position.y) bounds.min.y = std::max(bounds.min.y, upper.y);
            if (bottom > position.y) bounds.max.y = std::min(bounds.max.y, lower.y);
        }
    }
    return bounds;
}

} // namespace Dunmere
