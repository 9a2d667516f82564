#include "client/board_view/views/grind_blocker_view.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/co.h"
#include "client/framework/coroutine_extensions.h"
#include "client/level_ui/hud_objective_list.h"

namespace Dunmere {

using Kesmar::Co;
using Task = Kesmar::Task;

void GrindBlockerView::PostInit(MatchGroup group) {
    TileView::PostInit(group);
    m_spawnPoint = getInChildren<ObjectiveCounterItemSpawnPoint>();
}

Task GrindBlockerView::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    const auto damaged = RunGameGridCoroutine(object(), TileView::CoDamaged(hitPointsLeft, damageGroup));
    co_yield Co::Wait(damaged);
    for (int i = 0; i < ObjectiveValue(); ++i) {
        if (i > 0) co_yield Co::Wait(0.1f);
        // The board outlives this view, which goes soon after its last hit.
        RunGameUICoroutine(GridView()->object(), CoSpawnFlyingObject());
    }
}

Task GrindBlockerView::CoSpawnFlyingObject() {
    const Engine::Ref<Dunmere::GridView> board = GridView();
    const Engine::Ref<HudObjectiveItem> item = board->GetObjectiveItem(m_objectiveType);
    if (!item || board->UseScoreObjectives()) co_return;
    if (!m_flyingBlueprint) {
        item->AddProgress(1, false);
        co_return;
    }

    const Engine::Ref<HudObjectiveItem> own = GetHudObjectiveItem();
    const Engine::Ref<Engine::Transform> target = (own ? own : item)->TweenTarget();
    const Engine::Ref<Engine::Transform> point = m_spawnPoint ? m_spawnPoint->SpawnPoint() : nullptr;
    const Engine::Vector3 start = (point ? point : VisualsRoot())->position();
    const PooledInstance instance(m_flyingBlueprint);
    const Engine::Ref<Engine::SceneObject> counter = instance.Object();
    counter->transform()->setParent(board->transform());
    counter->transform()->setPosition(start);
    counter->transform()->setLocalScale({1, 1, 1});

    const auto flight =
        RunGameUICoroutine(board->object(), TweenVisuals::CoTweenToUI(board, counter, target->object(), 1,
                                                                      TweenVisuals::CollectTweenType::Normal, 1));
    co_yield Co::Wait(flight);
    if (item) item->AddProgress(1, true);
}

} // namespace Dunmere
