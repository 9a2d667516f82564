#include "client/piece_visuals/layers/elevator_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"

#include <algorithm>

namespace Dunmere {

// From so many cells above its place, or below it, back home.
static Tween ReturnFrom(const Ref<ElementView>& view, int cellsAbove, float delay, float seconds, Ease ease) {
    const Ref<Engine::Transform> root = view->VisualsRoot();
    Engine::Tweens::cancelAll(root->object());
    root->setLocalPosition(Vector3(0, view->GridView()->CellSize() * float(cellsAbove)));
    return Tween::moveLocalY(root, 0, seconds).delay(delay).ease(ease).on(GameTimeManager::GameGridClock());
}

Running ElevatorVisuals::Elevate(Point from, Point to, int index) {
    return RunGameGridCoroutine(m_view->GridView()->object(), CoElevate(from, to, index));
}

Task ElevatorVisuals::CoElevate(Point from, Point to, int index) {
    RunGameGridCoroutine(m_view->GridView()->object(), CoAnimate(from, to, index));
    co_yield Co::Wait(m_animateDuration);
}

float ElevatorVisuals::AnimationDelay(int index) const {
    return std::min(float(index) * 0.2f, m_animateDuration * 0.6f);
}

Task ElevatorVisuals::CoAnimate(Point from, Point to, int index) {
    const int height = to.y - from.y;
    if (height <= 0) co_return; // something lies in its way
    const float delay = AnimationDelay(index), seconds = m_animateDuration - delay / 2;
    Engine::as<GridObjectView>(m_view)->SetSortingOrder(10000); // above what it passes
    m_tween = ReturnFrom(m_view, -height, delay, seconds, Ease::InOutCubic);
    for (int passed = 0; passed < height; ++passed) {
        const float passedAt = m_SimultaenousDropOnIntercept ? 0.5f : float(passed) + 0.5f;
        DescendTile({from.x, from.y + passed}, delay + passedAt * seconds / float(height));
    }
    const Ref<GridView> board = m_view->GridView();
    const int id = m_view->object().id();
    board->RegisterElevationTween(id);
    co_yield Co::Wait(m_tween);
    board->UnRegisterElevationTween(id);
    if (const auto view = Engine::as<GridObjectView>(m_view); view && !view->IsCollected()) view->SetSortingOrder(0);
}

// Holes in the column were jumped over.
void ElevatorVisuals::DescendTile(Point cell, float delay) {
    const Ref<GridView> board = m_view->GridView();
    const auto tile = board->GetGridObjectView<TileView>(cell.x, cell.y);
    if (!tile) return;
    for (int cells = 1; cells <= 20; ++cells) {
        if (!board->GetGridObjectView<TileView>(cell.x, cell.y + cells)) continue;
        ReturnFrom(tile, cells, delay, m_dropInterceptedDuration, Ease::OutBack);
        return;
    }
    Engine::Log::error("Logical error in elevators");
}

Task ElevatorVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    TweenVisuals::PlayHitAnimation(m_visualsRoot);
    return SpriteVisuals::CoDamaged(hitPointsLeft, damageGroup);
}

// At the top, after the way there.
Task ElevatorVisuals::CoCollected() {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    view->SetDisposedManually(true);
    co_yield Co::Wait(m_tween);
    const auto collected = RunGameGridCoroutine(object(), SpriteVisuals::CoCollected());
    co_yield Co::WaitOrContinue(collected);
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    if (item && !item->IsCompleted()) {
        const auto flight =
            RunGameUICoroutine(view->GridView()->object(),
                               TweenVisuals::CoTweenToUI(view, item, 1, TweenVisuals::CollectTweenType::Normal, false));
        co_yield Co::Wait(flight);
    } else {
        TweenVisuals::Collected(view, false);
    }
}

} // namespace Dunmere
