/*
 * Shows an objective icon with a count on a piece and counts down as consumed objects arrive.
 * ConsumingVisuals adds this to a Look, and ConsumerBoosterVisuals adds glows turned like the
 * camera, more renderers to sort, and a sound at the end. SetTarget fills the count and
 * CoConsumedObject lowers it; a further target and the final collecting both wait until it has run
 * out. PostInit sets the view to be disposed of manually, so CoCollected destroys it itself.
 */
#include "client/piece_visuals/sprites/consumer_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"

namespace Dunmere {

template<class Look>
void ConsumingVisuals<Look>::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    Look::Init(view, visualsRoot, isOverlay);
    m_hitPoints = 0;
    m_iconRenderer->sprite = nullptr;
    ShowCount();
}

template<class Look> void ConsumingVisuals<Look>::PostInit(MatchGroup group) {
    Look::PostInit(group);
    Engine::as<GridObjectView>(this->m_view)->SetDisposedManually(true);
}

template<class Look> void ConsumingVisuals<Look>::SetSortingLayer(const std::string& layer) {
    Look::SetSortingLayer(layer);
    m_iconRenderer->setSortingLayer(layer);
    m_hpCounter->getInParents<Engine::Canvas>(Engine::See::All)->setSortingLayer(layer);
}

template<class Look> void ConsumingVisuals<Look>::SetSortingOrder(int order) {
    Look::SetSortingOrder(order);
    m_iconRenderer->setSortingOrder(order + m_iconSortingOffset);
    const Ref<Engine::Canvas> canvas = m_hpCounter->getInParents<Engine::Canvas>(Engine::See::All);
    canvas->setSortingOrder(order + Kesmar::SortingOrderOffset::Of(*canvas));
}

template<class Look> Running ConsumingVisuals<Look>::SetTarget(ObjectiveType type, int target) {
    if (m_hitPoints > 0) {
        // The old count is still running down, so the new target waits. The null returned below
        // means that the target is already shown.
        return RunGameGridCoroutine(this->m_view->GridView()->object(), CoSetTargetDelayed(type, target));
    }
    AddObjectiveVisuals(type, target);
    return nullptr;
}

template<class Look> Task ConsumingVisuals<Look>::CoSetTargetDelayed(ObjectiveType type, int target) {
    while (m_hitPoints > 0) co_yield nullptr;
    // One more step lets the consuming that brought the count to 0 finish before the new target
    // replaces it.
    co_yield nullptr;
    AddObjectiveVisuals(type, target);
}

template<class Look> void ConsumingVisuals<Look>::AddObjectiveVisuals(ObjectiveType type, int target) {
    m_iconRenderer->sprite = m_objectiveSprites->GetSprite(type);
    m_hitPoints = target;
    ShowCount();
}

template<class Look> void ConsumingVisuals<Look>::ShowCount() {
    // The count can fall below 0, for example when an object worth 3 arrives with 2 left. That
    // shows as empty, like 0.
    m_hpCounter->setText(m_hitPoints > 0 ? std::to_string(m_hitPoints) : "");
}

// The count follows what arrives. Should something have been lost on its way, the rules still know the end.
template<class Look> Task ConsumingVisuals<Look>::CoDamaged(int hitPointsLeft, MatchGroup) {
    // A positive value is left alone: with 5 shown and 3 left by the rules, objects worth 2 are
    // still on their way.
    if (hitPointsLeft <= 0) m_hitPoints = 0;
    co_return;
}

template<class Look> Task ConsumingVisuals<Look>::CoConsumedObject(int objectiveValue) {
    m_hitPoints -= objectiveValue;
    this->CreateHitFx();
    TweenVisuals::PlayHitAnimation(this->m_visualsRoot);
    ShowCount();
    // Has to follow the lowering of the count, since the booster tells the last hit from the
    // others by HitPoints.
    ShowConsumed();
    co_return;
}

// The piece may be collected while objects are still flying to it, so this first waits for the
// count to run out. If one was lost, CoDamaged with nothing left ends the wait.
template<class Look> Task ConsumingVisuals<Look>::CoCollected() {
    while (m_hitPoints > 0) co_yield nullptr;
    co_yield nullptr;
    const auto collected = Kesmar::RunCoroutine(this->m_view->object(), Look::CoCollected());
    co_yield Co::WaitOrContinue(collected);
    // Stays the last step, as it destroys the view that the lines before it still use.
    this->m_view->GridView()->DestroyGridObjectView(Engine::as<GridObjectView>(this->m_view)->id);
}

// The member bodies stand in this source file, so another Look needs a line here, or it will not
// link.
template class ConsumingVisuals<FrameSpriteVisuals>;
template class ConsumingVisuals<SpriteVisuals>;

void ConsumerBoosterVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    ConsumingVisuals::Init(view, visualsRoot, isOverlay);
    cam = Engine::Camera::main();
    RegisterLateUpdate();
}

void ConsumerBoosterVisuals::Dispose(bool immediate) {
    // Stops the late updates before the base class disposes of the rest, so the glows are no
    // longer turned after that.
    UnregisterLateUpdate();
    ConsumingVisuals::Dispose(immediate);
}

void ConsumerBoosterVisuals::SetSortingLayer(const std::string& layer) {
    ConsumingVisuals::SetSortingLayer(layer);
    for (const auto& renderer : m_otherRenderersToSort) renderer->setSortingLayer(layer);
}

void ConsumerBoosterVisuals::SetSortingOrder(int order) {
    ConsumingVisuals::SetSortingOrder(order);
    for (const auto& renderer : m_otherRenderersToSort) {
        renderer->setSortingOrder(order + Kesmar::SortingOrderOffset::Of(*renderer));
    }
}

void ConsumerBoosterVisuals::OnLateUpdate() {
    if (!cam) return;
    // Copying the camera's angles keeps the glows facing the view, however the piece itself is
    // turned.
    for (const auto& glow : GlowRenderers) glow->setAngles(cam->transform()->angles());
}

void ConsumerBoosterVisuals::ShowConsumed() {
    const bool isFull = HitPoints() <= 0;
    if (isFull) AudioWrappers::Core::AudioWrapper::Post("sfx/gameplay/colorcountbomb_activate");
    if (m_animator) m_animator->setTrigger(isFull ? Complete : Collect);
}

} // namespace Dunmere
