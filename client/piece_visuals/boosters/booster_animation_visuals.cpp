#include "client/piece_visuals/boosters/booster_animation_visuals.h"

#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"

#include <algorithm>

namespace Dunmere {

void BoosterAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    SpriteVisuals::Init(view, visualsRoot, isOverlay);
    SetVisible(true);
    transform()->setLocalAngles({});
    m_effectPermission = nullptr;
}

void BoosterAnimationVisuals::Rotate() {
    transform()->setLocalAngles({0, 0, transform()->localAngles().z == 0 ? 90.f : 0.f});
}

void BoosterAnimationVisuals::CreatedByLightningCombo() {
    if (!m_askLightningEffectPermission) return;
    m_effectPermission = m_view->GridView()->RequestLightningEffectPermission(m_view->Position());
}

const BoosterAnimationVisuals::ActivationFX*
BoosterAnimationVisuals::FindActivationFX(BoosterCombinations combination) const {
    const auto found = std::find_if(m_activationFx.begin(), m_activationFx.end(),
                                    [=](const ActivationFX& fx) { return fx.combination == combination; });
    return found != m_activationFx.end() ? &*found : nullptr;
}

Task BoosterAnimationVisuals::CoCreated() {
    EmitFx(m_creationFx, m_visualsRoot->position());
    m_visualsRoot->setLocalScale({0.4f, 0.4f, 1});
    const Tween grow =
        Tween::scale(m_visualsRoot, {1, 1, 1}, 0.25f).ease(Ease::OutBack).on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(grow);
}

Task BoosterAnimationVisuals::CoMatched(int) {
    SetVisible(false);
    co_return;
}

Task BoosterAnimationVisuals::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    SetVisible(false);
    const ActivationFX* const fx = FindActivationFX(combination);
    Running effects;
    if (fx && (!m_effectPermission || m_effectPermission->IsAllowed())) {
        effects = RunGameGridCoroutine(m_view->GridView()->object(), CoPlayActivationFX(fx));
    }
    AudioWrappers::Core::AudioWrapper::Post(fx && !fx->audioEvent.empty() ? fx->audioEvent : m_activationAudioEvent);
    co_yield Co::WaitOrContinue(effects);
    SetVisible(willActivateAgain);
}

Task BoosterAnimationVisuals::CoPlayActivationFX(const ActivationFX* activationFx) {
    const auto board = m_view->GridView();
    if (activationFx->delayBoosterSteps > 0) {
        co_yield Co::Wait(float(activationFx->delayBoosterSteps) * board->BoosterStepDuration());
    }
    Kesmar::CoroutineList running;
    for (const FX& fx : activationFx->fx) {
        running.push_back(RunGameGridCoroutine(board->object(), CoPlayActivationFX(fx, activationFx->useCache)));
    }
    if (activationFx->waitToFinish) co_yield Co::Wait(running);
}

Task BoosterAnimationVisuals::CoPlayActivationFX(FX fx, bool useCache) {
    const auto board = m_view->GridView();
    const Point cell{m_view->Position().x + fx.xOffset, m_view->Position().y + fx.yOffset};
    const auto bounds = GetActivationBounds(*board, m_view->Position());
    if (fx.delay > 0) co_yield Co::Wait(fx.delay);
    const Vector3 place = board->PointToPosition(cell);
    if (useCache) {
        SharedParticleSystemCache::Instance()->Emit(fx.blueprint, board->transform()->toWorld().point(place),
                                                    GameTimeManager::GameGridClock());
        co_return;
    }
    const SceneObject effect = Kesmar::SceneObjectPool::New(fx.blueprint);
    effect->transform()->setParent(board->transform());
    effect->transform()->setLocalPosition(place);
    effect->transform()->setLocalScale({1, 1, 1});
    if (const auto move = effect->get<Move>()) {
        move->TimeScale = GridView::BASE_BOOSTER_STEP_DURATION / board->BoosterStepDuration();
    }
    const auto stopper = effect->get<MoveStopper>();
    if (stopper && m_useActivationBounds) stopper->SetBounds(bounds);
}

MoveStopper::Bounds BoosterAnimationVisuals::GetActivationBounds(const GridView& gridView, Point position) {
    constexpr float Far = 10'000'000;
    MoveStopper::Bounds bounds{{-Far, -Far}, {Far, Far}};
    for (const auto& blocker : gridView.BoosterBlockerViews()) {
        const auto tile = blocker->get<TileView>(); // it hangs from its upper left cell
        const int left = tile->Position().x, right = left + tile->Width() - 1;
        const int top = tile->Position().y, bottom = top - tile->Height() + 1;
        const Vector2 lower = gridView.PointToPosition(left, bottom), upper = gridView.PointToPosition(right, top);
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
