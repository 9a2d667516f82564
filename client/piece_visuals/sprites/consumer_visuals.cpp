#include "client/piece_visuals/sprites/consumer_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"

namespace Dunmere {

void ConsumerVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    FrameSpriteVisuals::Init(view, visualsRoot, isOverlay);
    m_hitPoints = 0;
}

void ConsumerVisuals::PostInit(MatchGroup group) {
    FrameSpriteVisuals::PostInit(group);
    Engine::as<GridObjectView>(m_view)->SetDisposedManually(true);
}

void ConsumerVisuals::SetSortingLayer(const std::string& layer) {
    FrameSpriteVisuals::SetSortingLayer(layer);
    m_hpCounter->getInParents<Engine::Canvas>()->setSortingLayer(layer);
}

void ConsumerVisuals::SetSortingOrder(int order) {
    FrameSpriteVisuals::SetSortingOrder(order);
    m_iconRenderer->setSortingOrder(order + m_iconSortingOffset);
    m_hpCounter->getInParents<Engine::Canvas>()->setSortingOrder(order + m_iconSortingOffset + 1);
}

Running ConsumerVisuals::SetTarget(ObjectiveType type, int target) {
    if (m_hitPoints > 0) {
        return RunGameGridCoroutine(m_view->GridView()->object(), CoSetTargetDelayed(type, target));
    }
    AddObjectiveVisuals(type, target);
    return nullptr;
}

Task ConsumerVisuals::CoSetTargetDelayed(ObjectiveType type, int target) {
    while (m_hitPoints > 0) co_yield nullptr;
    co_yield nullptr;
    AddObjectiveVisuals(type, target);
}

void ConsumerVisuals::AddObjectiveVisuals(ObjectiveType type, int target) {
    m_iconRenderer->sprite = m_objectiveSprites->GetSprite(type);
    m_hitPoints = target;
    ShowCount();
}

void ConsumerVisuals::ShowCount() { m_hpCounter->setText(m_hitPoints > 0 ? std::to_string(m_hitPoints) : ""); }

// The count follows what arrives. Should something have been lost on its way, the rules still know the end.
Task ConsumerVisuals::CoDamaged(int hitPointsLeft, MatchGroup) {
    if (hitPointsLeft <= 0) m_hitPoints = 0;
    co_return;
}

Task ConsumerVisuals::CoConsumedObject(int objectiveValue) {
    m_hitPoints -= objectiveValue;
    CreateHitFx();
    TweenVisuals::PlayHitAnimation(m_visualsRoot);
    ShowCount();
    co_return;
}

Task ConsumerVisuals::CoCollected() {
    while (m_hitPoints > 0) co_yield nullptr;
    co_yield nullptr;
    const auto collected = Kesmar::RunCoroutine(m_view->object(), FrameSpriteVisuals::CoCollected());
    co_yield Co::WaitOrContinue(collected);
    m_view->GridView()->DestroyGridObjectView(Engine::as<GridObjectView>(m_view)->id);
}

} // namespace Dunmere
