#include "client/piece_visuals/matchable_animation_visuals.h"

#include "client/board_view/views/grid_object_view.h"
#include "client/framework/co.h"
#include "client/framework/coroutine_extensions.h"
#include "client/framework/game_time_manager.h"
#include "client/level_ui/hud_objective_list.h"
#include "client/playback/grid_object_consumption.h"

namespace Dunmere {

using Engine::Ease;
using Engine::Tween;
using Engine::Vector3;
using Kesmar::Co;
using Task = Kesmar::Task;

Task MatchableAnimationVisuals::CoSuggest(std::optional<Point> target) {
    StopSuggest();
    const Point from = m_view->Position(), to = target.value_or(Point(from.x, from.y + 1));
    const Vector3 way(float(to.x - from.x), float(to.y - from.y));
    m_hop = Tween::moveLocal(m_visualsRoot, way * 0.14f, 0.22f)
                .ease(Ease::InOutSine)
                .pingPong(4)
                .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(m_hop);
}

void MatchableAnimationVisuals::StopSuggest() {
    if (!m_hop.isRunning()) return;
    m_hop.cancel();
    m_visualsRoot->setLocalPosition({});
}

Task MatchableAnimationVisuals::CoCollected() {
    StopSuggest();
    return Engine::as<GridObjectView>(m_view)->Consumers().empty() ? TweenVisuals::CoCollected() : CoConsumed();
}

Task MatchableAnimationVisuals::CoConsumed() {
    Reset();
    const Engine::Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    view->SetDisposedManually(true);
    const auto consumptions = std::exchange(view->Consumers(), {});
    if (const Engine::Ref<GridObjectView> first = consumptions.front()->Consumer()) {
        const auto flight = RunGameUICoroutine(object(), CoTweenToConsumer(m_visualsRoot->object(), first, 1));
        co_yield Co::Wait(flight);
    }
    for (const auto& consumption : consumptions) {
        if (const auto consumer = consumption->Consumer()) {
            RunGameGridCoroutine(consumer->object(), consumer->CoConsumedObject(view->ObjectiveValue()));
        }
        consumption->Run();
    }
    const Engine::Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    if (item && !item->IsCompleted()) item->AddProgress(view->ObjectiveValue(), false);
    Collected();
}

} // namespace Dunmere
