/*
 * Plays the damage of a tile and then sends as many counters to the interface as the hit is worth,
 * each adding one to the objective. CoDamaged gathers what the flight needs in Counters, and the
 * static tasks work on copies of it on the board's object, without touching the view.
 */
#include "client/board_view/views/grind_blocker_view.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"

namespace Dunmere {

void GrindBlockerView::PostInit(MatchGroup group) {
    TileView::PostInit(group);
    // May find none; the counters then start from the visuals' root.
    m_spawnPoint = getInChildren<ObjectiveCounterItemSpawnPoint>();
}

// What flies, for the view goes soon after its last hit and may then show another piece.
struct GrindBlockerView::Counters {
    Ref<Dunmere::GridView> board;
    Ref<Engine::SceneObject> blueprint;
    Ref<HudObjectiveItem> item, target;
    Vector3 start;
    int count = 0;
};

Task GrindBlockerView::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    const Ref<Dunmere::GridView> board = GridView();
    const Ref<HudObjectiveItem> item = board->UseScoreObjectives() ? nullptr : board->GetObjectiveItem(m_objectiveType);
    const Ref<HudObjectiveItem> own = GetHudObjectiveItem();
    const Ref<Engine::Transform> point = m_spawnPoint ? m_spawnPoint->SpawnPoint() : nullptr;
    // Taken before the damage plays, so the start is where the piece was when hit. Progress goes
    // to `item`, while `target` is where the counters fly.
    const Counters counters = {
        board,           m_flyingBlueprint, item, own ? own : item, (point ? point : VisualsRoot())->position(),
        ObjectiveValue()};

    const auto damaged = RunGameGridCoroutine(object(), TileView::CoDamaged(hitPointsLeft, damageGroup));
    const auto all = RunGameGridCoroutine(board->object(), CoSpawnFlyingObjects(damaged, counters));
    // Waits until the last counter has set off, not until it has landed.
    co_yield Co::Wait(all);
}

Task GrindBlockerView::CoSpawnFlyingObjects(Running damaged, Counters counters) {
    co_yield Co::Wait(damaged);
    if (!counters.item) co_return;
    for (int i = 0; i < counters.count; ++i) {
        // Three counters leave at 0, 0.1 and 0.2 seconds after the damage is done.
        if (i > 0) co_yield Co::Wait(0.1f);
        RunGameUICoroutine(counters.board->object(), CoSpawnFlyingObject(counters));
    }
}

Task GrindBlockerView::CoSpawnFlyingObject(Counters counters) {
    if (!counters.item || !counters.target) co_return; // the level has been won meanwhile
    if (!counters.blueprint) {
        counters.item->AddProgress(1, false);
        co_return;
    }
    const PooledInstance instance(counters.blueprint);
    const Ref<Engine::SceneObject> counter = instance.Object();
    counter->transform()->setParent(counters.board->transform());
    counter->transform()->setPosition(counters.start);
    counter->transform()->setLocalScale({1, 1, 1});

    const auto flight =
        RunGameUICoroutine(counters.board->object(),
                           TweenVisuals::CoTweenToUI(counters.board, counter, counters.target->TweenTarget()->object(),
                                                     1, TweenVisuals::CollectTweenType::Normal, 1));
    co_yield Co::Wait(flight);
    // Checked again, as the item may have gone during the flight.
    if (counters.item) counters.item->AddProgress(1, true);
}

} // namespace Dunmere
