/*
 * Draws a rising tile. The board has already moved it, so each rise first shifts the drawing back
 * to the old cell and then glides it to local height 0, while the tiles it passed do the same
 * downwards. m_animationState decides which clip may replace which: spawn and hit are played out,
 * and rising and collecting wait for them. Elevate stores the way in fields that CoAnimate reads
 * later, and m_rise lets CoCollected wait until the rise is over.
 */
#include "client/piece_visuals/layers/elevator_visuals.h"

#include "base/fields.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/layers/elevator_thunder_target_visuals.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

namespace Dunmere {

namespace {

// The board waits for a rise for as long as this lives.
class RegisteredElevation {
public:
    explicit RegisteredElevation(const ElementView& view) : m_board(view.GridView()), m_id(view.object().id()) {
        m_board->RegisterElevationTween(m_id);
    }
    RegisteredElevation(const RegisteredElevation&) = delete;
    ~RegisteredElevation() {
        if (m_board) m_board->UnRegisterElevationTween(m_id);
    }

private:
    const Ref<GridView> m_board;
    const int m_id;
};

} // namespace

void ElevatorVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    m_animator->SetClock(GameTimeManager::GameGridClock());
    // A state left at Collected would make CoPlayAndLoop return without playing, so it goes back
    // to Idle first.
    ResetState();
    RunGameGridCoroutine(object(), CoPlayAndLoop(m_animationClips.spawnClip, m_animationClips.idleClip));
    m_animator->advance(0);
    SpriteVisuals::Init(view, visualsRoot, isOverlay);
}

void ElevatorVisuals::Dispose(bool immediate) {
    ResetState();
    // A collection in a later use would otherwise wait for a rise of this one.
    m_rise = nullptr;
    SpriteVisuals::Dispose(immediate);
}

void ElevatorVisuals::SetVisible(bool visible) {
    SpriteVisuals::SetVisible(visible);
    for (const auto& renderer : m_animator->Renderers()) renderer->setEnabled(visible);
}

void ElevatorVisuals::SetSortingLayer(const std::string& layer) {
    SpriteVisuals::SetSortingLayer(layer);
    for (const auto& renderer : m_animator->Renderers()) renderer->setSortingLayer(layer);
}

void ElevatorVisuals::SetSortingOrder(int order) {
    SpriteVisuals::SetSortingOrder(order);
    for (const auto& renderer : m_animator->Renderers()) renderer->setSortingOrder(order);
}

// The skeleton

bool ElevatorVisuals::IsBlocking(AnimationState state) {
    return state == AnimationState::Spawn || state == AnimationState::Collected || state == AnimationState::Hit;
}

// Nothing follows the collection, so nobody waits for its end.
bool ElevatorVisuals::MustWait() const {
    return IsBlocking(m_animationState) && m_animationState != AnimationState::Collected;
}

ElevatorVisuals::AnimationState ElevatorVisuals::StateOf(const std::string& name) {
    if (m_animationStateMappings.empty()) {
        const ArmatureClips& clips = m_animationClips;
        m_animationStateMappings = {
            {clips.collectedClip, AnimationState::Collected},
            {clips.elevationLoopClip, AnimationState::Elevating},
            {clips.hitClip, AnimationState::Hit},
            {clips.idleClip, AnimationState::Idle},
            {clips.spawnClip, AnimationState::Spawn},
            {clips.waitingCascadeClip, AnimationState::WaitingCascade},
        };
        // Two equal names share one key, so six clips with one repeat give five entries. A name
        // that is none of the six makes at() throw.
        if (m_animationStateMappings.size() < 6) throw std::invalid_argument("An elevator names an animation twice");
    }
    return m_animationStateMappings.at(name);
}

void ElevatorVisuals::ResetState() {
    m_animator->clearState();
    m_animationState = AnimationState::Idle;
}

Engine::TrackEntry::Ptr ElevatorVisuals::RunAnimation(const std::string& name, bool loop) {
    const AnimationState target = StateOf(name);
    // Spawn, Hit and Collected cannot replace one another or themselves, while a loop such as Idle
    // can replace any of them.
    if (IsBlocking(m_animationState) && IsBlocking(target)) {
        Engine::Log::error("Invalid animation transition from " + std::string(Base::enumName(m_animationState)) +
                               " to " + std::string(Base::enumName(target)),
                           this);
        return nullptr;
    }
    m_animationState = target;
    return m_animator->state().setAnimation(0, name, loop);
}

Task ElevatorVisuals::CoPlayAndLoop(std::string once, std::string loop) {
    while (MustWait()) co_yield nullptr;
    // Nothing may play over the collection. Past this line the state does not block, so
    // RunAnimation returns an entry and not null.
    if (m_animationState == AnimationState::Collected) co_return;
    const Engine::TrackEntry::Ptr entry = RunAnimation(once, false);
    while (!entry->isComplete() && m_animator->state().current(0) == entry) co_yield nullptr;
    RunAnimation(loop, true);
}

// What happens to it

Task ElevatorVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    m_view->GridView()->LockTile(Engine::as<GridObjectView>(m_view)->id);
    // Ends when the hit has played and the waiting loop has begun, so the damage of the base class
    // comes after the blow is seen.
    const auto hit =
        RunGameGridCoroutine(object(), CoPlayAndLoop(m_animationClips.hitClip, m_animationClips.waitingCascadeClip));
    co_yield Co::Wait(hit);
    const auto damaged = RunGameGridCoroutine(object(), SpriteVisuals::CoDamaged(hitPointsLeft, damageGroup));
    co_yield Co::Wait(damaged);
}

// At the top, after the way there.
Task ElevatorVisuals::CoCollected() {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    std::optional<GridView::ObjectiveFlight> uncounted;
    if (item) uncounted.emplace(view->GridView(), object());
    view->SetDisposedManually(true);
    co_yield Co::WaitOrContinue(m_rise);
    while (MustWait()) co_yield nullptr;
    TellClouds();

    if (item && !item->IsCompleted()) {
        const auto flight = RunGameGridCoroutine(
            object(), TweenVisuals::CoTweenToUI(view, item, 1, TweenVisuals::CollectTweenType::Normal, false));
        co_yield Co::Wait(flight);
    } else {
        const float seconds = RunAnimation(m_animationClips.collectedClip, false)->length();
        co_yield Co::Wait(seconds);
        TweenVisuals::Collected(view, true);
    }
    const auto collected = RunGameGridCoroutine(object(), SpriteVisuals::CoCollected());
    co_yield Co::Wait(collected);
}

void ElevatorVisuals::TellClouds() const {
    // The view's position is the new cell during the whole rise, so CoCollected waits for m_rise
    // before it calls this; otherwise the clouds would react before the elevator is drawn there.
    const auto [x, y] = m_view->Position();
    for (const auto& layer : m_view->GridView()->GetGridObjectViews<LayerView>(x, y)) {
        if (const auto cloud = layer->GetVisual<ElevatorThunderTargetVisuals>()) cloud->ElevatorArrived();
    }
}

// Rising

Running ElevatorVisuals::Elevate(Point from, Point to, int index) {
    m_from = from;
    m_to = to;
    m_index = index;
    return RunGameGridCoroutine(m_view->GridView()->object(), CoElevate());
}

Task ElevatorVisuals::CoElevate() {
    m_rise = RunGameGridCoroutine(object(), CoAnimate());
    // A fixed time, not the end of m_rise: with the defaults, index 3 arrives after 1.5 seconds at
    // the earliest, yet the task ends after 1.2.
    co_yield Co::Wait(m_animateDuration);
}

// Each earlier riser adds 0.2 seconds, up to 0.6 of the duration: with 1.2 seconds, index 2 waits
// 0.4, and index 4 waits 0.72 instead of 0.8. AnimationDuration takes half the delay off the
// movement, so late ones rise faster.
float ElevatorVisuals::AnimationDelay() const { return std::min(float(m_index) * 0.2f, m_animateDuration * 0.6f); }

Task ElevatorVisuals::CoAnimate() {
    const RegisteredElevation registered(*m_view);
    // Stops the glide of an earlier rise but leaves its offset, to which MoveByY adds, so a second
    // rise goes on from where the elevator is drawn.
    Engine::Tweens::cancelAll(m_visualsRoot->object());
    while (MustWait()) co_yield nullptr;
    if (m_animationState == AnimationState::Collected) co_return;
    RunAnimation(m_animationClips.elevationLoopClip, true);

    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const int height = m_to.y - m_from.y; // 0 when something lies in its way
    view->SetSortingOrder(10000);         // above what it passes
    MoveByY(height, m_visualsRoot);
    // At height 0 the loop is skipped, so the division in it is never by 0.
    for (int passed = 0; passed < height; ++passed) {
        // With height 3, index 0 and 1.2 seconds, each cell takes 0.4: the tiles start at 0.2, 0.6
        // and 1.0 seconds when passed one by one, or all at 0.2 together.
        const float passedAt = m_SimultaenousDropOnIntercept ? 0.5f : float(passed) + 0.5f;
        DescendTileAtOffset(passed, AnimationDelay() + passedAt * AnimationDuration() / float(height),
                            m_dropInterceptedDuration);
    }
    const Tween rise = TweenToOrigin(m_visualsRoot, AnimationDelay(), AnimationDuration(), Ease::InOutCubic);
    co_yield Co::Wait(rise);
    if (!view->IsCollected()) view->SetSortingOrder(0);
    // A hit during the rise has changed the state, and its clip or waiting loop must go on.
    if (m_animationState == AnimationState::Elevating) RunAnimation(m_animationClips.idleClip, true);
}

// One just matched may still shrink in a cell that is no longer its own.
Ref<TileView> ElevatorVisuals::TileAtOffset(int tileOffset) const {
    // The elevator counts even when collected, because its new cell is where the last tile it
    // passed came from.
    const auto isThere = [this](const TileView& tile) { return !tile.IsCollected() || &tile == m_view.get(); };
    return m_view->GridView()->GetGridObjectView<TileView>(m_from.x, m_from.y + tileOffset, isThere);
}

void ElevatorVisuals::DescendTileAtOffset(int tileOffset, float delay, float duration) const {
    const auto tile = TileAtOffset(tileOffset);
    if (!tile) return;
    const Ref<Engine::Transform> root = tile->VisualsRoot();
    Engine::Tweens::cancelAll(root->object());
    MoveByY(-ResolveMoveDistance(tileOffset), root);
    TweenToOrigin(root, delay, duration, Ease::OutBack);
}

// Holes in the column were jumped over.
int ElevatorVisuals::ResolveMoveDistance(int tileOffset) const {
    // The next occupied cell above is the one this tile has left. For a rise from y 2 to y 5 with
    // a hole at y 4, the tile at y 3 finds nothing one cell up and the elevator two cells up, so
    // the distance is 2.
    for (int cells = 1; cells <= 20; ++cells) {
        if (TileAtOffset(tileOffset + cells)) return cells;
    }
    Engine::Log::error("Logical error in elevators");
    return -1;
}

void ElevatorVisuals::MoveByY(int deltaCells, Ref<Engine::Transform> transform) const {
    const Vector3 way(0, m_view->GridView()->CellSize() * float(deltaCells));
    // Relative to the present position, unlike TweenToOrigin, whose goal is local height 0.
    transform->setLocalPosition(transform->localPosition() - way);
}

Tween ElevatorVisuals::TweenToOrigin(Ref<Engine::Transform> transform, float delay, float duration, Ease easing) {
    return Tween::moveLocalY(transform, 0, duration).delay(delay).ease(easing).on(GameTimeManager::GameGridClock());
}

} // namespace Dunmere
