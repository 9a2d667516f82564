/*
 * Shows bombs among the blockers from their last hit to the blast. The plain one plays a clip
 * while it waits, then shrinks away; the other poses a skeleton by the hit points left, bursts,
 * and sends projectiles along row and column. Effects and projectiles are chosen through EntryFor
 * by the colour of the tile. The projectiles come from a pool and move on the board, apart from
 * the bomb, so FireProjectile sets their place, speed and timer anew for each shot.
 */
#include "client/piece_visuals/blockers/blocker_bomb_visuals.h"

#include "base/fields.h"
#include "client/board_view/effects/move.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "client/piece_visuals/animation/armature_player.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/effects/destroy_timer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

// The entry for the colour of the tile, or else the one for none. Null without either.
template<class Entry> static const Entry* EntryFor(const std::vector<Entry>& entries, Ref<ElementView> tile) {
    // The colour is tried over the whole list before None, so the order of the entries does not
    // matter unless a colour occurs twice; then the first wins. The pointer leads into the list
    // and holds only as long as that is left unchanged.
    for (const MatchGroup group : {Engine::as<TileView>(tile)->Group(), MatchGroup::None}) {
        const auto found = std::ranges::find(entries, group, &Entry::group);
        if (found != entries.end()) return &*found;
    }
    return nullptr;
}

void BlockerBombVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    SpriteVisuals::Init(view, visualsRoot, isOverlay);
    if (m_animator && m_animations.preCollect) TakeFirstPose(*m_animator, m_animations.preCollect->name());
}

void BlockerBombVisuals::Animate(Ref<Engine::Clip> clip) {
    if (m_animator && clip) m_animator->play(clip->name());
}

Task BlockerBombVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    if (hitPointsLeft == 0) Animate(m_animations.preCollect);
    return SpriteVisuals::CoDamaged(hitPointsLeft, damageGroup);
}

void BlockerBombVisuals::ShowActivation() {
    AudioWrapper::Post(m_activatedAudioEvent, m_view->object());
    if (const ActivationFx* activation = EntryFor(m_activationFx, m_view)) CreateFx(activation->fx, true, 2);
}

Task BlockerBombVisuals::CoActivated(BoosterCombinations, bool willActivateAgain) {
    if (m_animator) m_animator->stop();
    ShowActivation();
    // If it goes off again it must stay in sight at full size, so neither the shrinking nor the
    // hiding may happen.
    if (willActivateAgain) co_return;
    const Tween shrink = ShrinkInBlast(m_visualsRoot);
    co_yield Co::Wait(shrink);
    SetVisible(false);
}

Task BlockerBombVisuals::CoCollected() {
    const Ref<HudObjectiveItem> item = m_view->GetHudObjectiveItem();
    // This runs at the call and not within the returned task, so the objective has its progress
    // before the collection is shown.
    if (item && !item->IsCompleted()) item->AddProgress(Engine::as<GridObjectView>(m_view)->ObjectiveValue(), false);
    return SpriteVisuals::CoCollected();
}

// With projectiles

void BlockerProjectileBombVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    BlockerBombVisuals::Init(view, visualsRoot, isOverlay);
    if (MainRenderer()) MainRenderer()->object()->setActive(false);
    if (!m_spineAnimator) return;
    m_spineAnimator->SetClock(GameTimeManager::GameGridClock());
    m_spineAnimator->clearState(); // the last one has burst
}

void BlockerProjectileBombVisuals::PostInit(MatchGroup group) {
    BlockerBombVisuals::PostInit(group);
    if (m_spineAnimator) m_spineAnimator->SetSkin(std::string(Base::enumName(group)));
}

void BlockerProjectileBombVisuals::SetHitPoints(int hitPointsLeft) {
    BlockerBombVisuals::SetHitPoints(hitPointsLeft);
    const std::vector<std::string>& animations = m_spineAnimations.hitPoints;
    if (!m_spineAnimator || animations.empty()) return;
    // With three animations the index runs from 0 to 2: 5 hit points left show number 2, and -1
    // shows number 0.
    const int nearest = std::clamp(hitPointsLeft, 0, int(animations.size()) - 1);
    ResetAnimation(*m_spineAnimator, animations[std::size_t(nearest)], false);
}

void BlockerProjectileBombVisuals::SetSortingLayer(const std::string& layer) {
    BlockerBombVisuals::SetSortingLayer(layer);
    if (m_spineAnimator) m_spineAnimator->get<Engine::Renderer>()->setSortingLayer(layer);
}

void BlockerProjectileBombVisuals::SetSortingOrder(int order) {
    BlockerBombVisuals::SetSortingOrder(order);
    if (m_spineAnimator) m_spineAnimator->get<Engine::Renderer>()->setSortingOrder(order);
}

Task BlockerProjectileBombVisuals::CoActivated(BoosterCombinations, bool) {
    const auto entry = ResetAnimation(*m_spineAnimator, m_spineAnimations.activate, false);
    if (const ProjectileFx* projectile = EntryFor(m_projectileFx, m_view)) {
        // Run on the board, not on this object: the bomb is hidden and may be gone before the
        // delay of the projectiles is over.
        RunGameGridCoroutine(m_view->GridView()->object(),
                             CoFireProjectiles(projectile->blueprint, EffectDirection::Both));
    }
    ShowActivation();
    const Running bursting = RunGameGridCoroutine(object(), ArmaturePlayer::CoWaitAnimation(m_spineAnimator, entry));
    co_yield Co::WaitOrContinue(bursting);
    SetVisible(false);
}

Task BlockerProjectileBombVisuals::CoFireProjectiles(Ref<Engine::SceneObject> blueprint, EffectDirection direction) {
    const Volley volley{blueprint, m_view->GridView(), m_view->Position()};
    if (m_projectileDelayBoosterSteps > 0) {
        // The delay is counted in steps of the boosters, so it shrinks when these are sped up: 2
        // steps of 0.1 seconds make 0.2.
        co_yield Co::Wait(float(m_projectileDelayBoosterSteps) * volley.board->BoosterStepDuration());
    }
    const bool alongRow = direction == EffectDirection::Horizontal || direction == EffectDirection::Both;
    const bool alongColumn = direction == EffectDirection::Vertical || direction == EffectDirection::Both;
    // Both fires four times, Horizontal and Vertical twice, and a single direction once.
    if (alongRow || direction == EffectDirection::Right) FireProjectile(volley, 1, 0);
    if (alongRow || direction == EffectDirection::Left) FireProjectile(volley, -1, 0);
    if (alongColumn || direction == EffectDirection::Up) FireProjectile(volley, 0, 1);
    if (alongColumn || direction == EffectDirection::Down) FireProjectile(volley, 0, -1);
}

void BlockerProjectileBombVisuals::FireProjectile(const Volley& volley, int dx, int dy) const {
    const GridView& board = *volley.board;
    const Ref<Engine::SceneObject> projectile = Kesmar::SceneObjectPool::New(volley.blueprint);
    const Ref<Engine::Transform> place = projectile->transform();
    place->setParent(board.transform());
    place->setLocalPosition(board.PointToPosition(volley.cell));
    place->setLocalScale({1, 1, 1});
    // atan2 gives the turn from the right, the way the template points: right 0, up 90, left 180,
    // down -90 degrees.
    place->setLocalAngles({0, 0, std::atan2(float(dy), float(dx)) * 180 / std::numbers::pi_v<float>});

    const Ref<Move> move = Kesmar::GetOrAddComponent<Move>(projectile);
    // When a step takes half of the base duration this gives 2, and the projectile keeps up with
    // the faster boosters.
    move->TimeScale = GridView::BASE_BOOSTER_STEP_DURATION / board.BoosterStepDuration();
    move->SetSpeed(Vector3(float(dx), float(dy)) * m_projectileSpeed);
    move->SetClock(GameTimeManager::Group::GameGrid);
    Kesmar::GetOrAddComponent<MoveStopper>(projectile)
        ->SetBounds(BoosterAnimationVisuals::GetActivationBounds(board, volley.cell));

    if (const auto timer = projectile->get<DestroyTimer>()) {
        // The projectile was taken from the pool and has to go back there. These values must be
        // set before OnEnable, which starts the timer anew with them.
        timer->SetPoolInsteadOfDestroy(true);
        timer->SetDuration(m_projectileDestroyDelay);
        timer->SetClock(GameTimeManager::Group::GameGrid);
        timer->OnEnable(); // it is running already, with the values of its template
    }
}

} // namespace Dunmere
