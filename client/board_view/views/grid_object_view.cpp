/*
 * Hands the state and the events of a board object on to its visuals. Plain setters call the
 * visuals directly, and those for values such as hit points also store them, while the tasks go
 * through RunForEachVisual, which starts one coroutine per visuals and ends when they have ended.
 * Init clears what a former use left behind, and PostInit sizes the object and sends the stored
 * values on, so the config has to be set before PostInit. Sorting changes made by a task outlast
 * it until something sets them again.
 */
#include "client/board_view/views/grid_object_view.h"

#include "client/board_view/grid_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/object_config.h"

#include <algorithm>

namespace Dunmere {

void GridObjectView::Init(Ref<Dunmere::GridView> gridView) {
    ElementView::Init(gridView);
    // The collected flag has to fall here, or CoCollected would return at once for an object shown
    // by a reused view. Config, hit points and the child's objective value are left as they are.
    m_isCollected = m_disposedManually = m_hasBeenReplaced = false;
    m_objectiveValue = 1;
    m_consumers.clear();
}

void GridObjectView::PostInit(MatchGroup group) {
    // It stands on its upper left cell, and its visuals in the middle of all its cells.
    const float half = GridView()->CellSize() / 2;
    // With a cell size of 1, an object of 2 by 2 cells has its visuals moved by (0.5, -0.5), and
    // one of a single cell by nothing. Reads the size from the config, which must not be null.
    VisualsRoot()->setLocalPosition({float(Width() - 1) * half, float(1 - Height()) * half, 0});
    // Init changed the value without telling the visuals, so they learn it here.
    UpdateObjectiveValue();
    UpdateChildObjectiveValue();
    ElementView::PostInit(group);
}

void GridObjectView::FindIsObjective(ObjectiveType type) {
    const Ref<GameScene> scene = GameScene::Instance();
    if (!scene) return;
    const auto& objectives = scene->GameStateManager()->LevelConfiguration().objectives;
    // Overwritten with either answer, so a view used again does not keep the one for its former
    // type.
    m_isObjective =
        std::any_of(objectives.begin(), objectives.end(), [type](const auto& one) { return one.type == type; });
}

int GridObjectView::Width() const { return m_config->width; }
int GridObjectView::Height() const { return m_config->height; }

void GridObjectView::SetObjectiveValue(int value) {
    m_objectiveValue = value;
    UpdateObjectiveValue();
}
void GridObjectView::UpdateObjectiveValue() {
    ForEachVisuals([this](Visuals& visuals) { visuals.SetObjectiveValue(m_objectiveValue); });
}
void GridObjectView::SetChildObjectiveValue(int value) {
    m_childObjectiveValue = value;
    UpdateChildObjectiveValue();
}
void GridObjectView::UpdateChildObjectiveValue() {
    ForEachVisuals([this](Visuals& visuals) { visuals.SetChildObjectiveValue(m_childObjectiveValue); });
}
// Sets the number without a hit; CoDamaged stores it as well but leaves showing it to the visuals'
// own hook.
void GridObjectView::SetHitPoints(int hitPointsLeft) {
    m_hitPoints = hitPointsLeft;
    ForEachVisuals([=](Visuals& visuals) { visuals.SetHitPoints(hitPointsLeft); });
}
void GridObjectView::SetSortingLayer(const std::string& layer) {
    ForEachVisuals([&](Visuals& visuals) { visuals.SetSortingLayer(layer); });
}
void GridObjectView::SetSortingOrder(int order) {
    // The argument is an offset on top of the object's own order and that of its cell: 1 with 10
    // and 200 gives 211 for the first visuals and 212 for the second. Since the sum is made afresh
    // on each call, offsets don't pile up, and 0 brings back the normal order.
    order += Sorting().order + Dunmere::GridView::GetSortingOrder(*this);
    ForEachVisuals([&](Visuals& visuals) { visuals.SetSortingOrder(order++); });
}
void GridObjectView::SetEdgesActive(const GridObjectEdges& edges) {
    ForEachVisuals([&](Visuals& visuals) { visuals.SetEdgesActive(edges); });
}
void GridObjectView::CreatedBooster() {
    ForEachVisuals([](Visuals& visuals) { visuals.CreatedBooster(); });
}
void GridObjectView::CascadeStarted() {
    ForEachVisuals([](Visuals& visuals) { visuals.CascadeStarted(); });
}

// The hook is held by value in this frame, which lasts until its tasks are done, so what it
// captured stays valid for them.
Task GridObjectView::CoForEachVisual(Hook hook) {
    Kesmar::CoroutineList running;
    // Starts them all before the first wait; waiting inside the loop would play the visuals one
    // after another.
    ForEachVisuals([&](Visuals& visuals) { running.push_back(RunGameGridCoroutine(object(), hook(visuals))); });
    co_yield Co::Wait(running);
}
Running GridObjectView::RunForEachVisual(Hook hook) {
    return RunGameGridCoroutine(object(), CoForEachVisual(std::move(hook)));
}

Task GridObjectView::CoCreated() {
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoCreated(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoStartGlow() {
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoStartGlow(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoStopGlow() {
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoStopGlow(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoMatched(int indexInMatch) {
    const auto all = RunForEachVisual([=](Visuals& visuals) {
        // Changed inside the hook, so that the visuals are already in the overlay when their task
        // is created.
        visuals.SetSortingLayer("GridUIOverlay");
        return visuals.CoMatched(indexInMatch);
    });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoCollected() {
    // Init lowers the flag again. A second call ends at once and does not wait for the first one
    // to finish.
    if (std::exchange(m_isCollected, true)) co_return;
    Vector3 place = VisualsRoot()->localPosition();
    // x and y are kept, for they hold the offset that PostInit gave to larger objects.
    place.z = -5;
    VisualsRoot()->setLocalPosition(place);
    const auto all = RunForEachVisual([this](Visuals& visuals) {
        // Takes just the layer from the settings; their order is not applied here.
        visuals.SetSortingLayer(m_collectSorting.layer);
        return visuals.CoCollected();
    });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    SetSortingOrder(0);
    // Stored before the hooks start, so HitPoints() gives the new number while the hit is still
    // playing.
    m_hitPoints = hitPointsLeft;
    const auto all = RunForEachVisual([=](Visuals& visuals) { return visuals.CoDamaged(hitPointsLeft, damageGroup); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    const auto all = RunForEachVisual([=](Visuals& visuals) {
        visuals.SetSortingLayer("GridUIOverlay");
        return visuals.CoActivated(combination, willActivateAgain);
    });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoSuggest(std::optional<Point> target) {
    // Lifts the object one step above its normal order while it is suggested. The step stays after
    // this task, until one that passes 0, such as CoCascaded or CoDamaged, takes it back.
    SetSortingOrder(1);
    const auto all = RunForEachVisual([=](Visuals& visuals) { return visuals.CoSuggest(target); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoReplaced() {
    SetSortingOrder(0);
    // Set before the hooks run, so HasBeenReplaced() is already true for them; it stays so until
    // the next Init.
    m_hasBeenReplaced = true;
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoReplaced(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoStoppedSpinning() {
    SetSortingOrder(0);
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoStoppedSpinning(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoCascaded() {
    SetSortingOrder(0);
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoCascaded(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoConsumedObject(int objectiveValue) {
    // The value is just passed on to the visuals; the object's own objective value does not
    // change.
    const auto all = RunForEachVisual([=](Visuals& visuals) { return visuals.CoConsumedObject(objectiveValue); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoCharged() {
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoCharged(); });
    co_yield Co::Wait(all);
}
Task GridObjectView::CoDetected() {
    const auto all = RunForEachVisual([](Visuals& visuals) { return visuals.CoDetected(); });
    co_yield Co::Wait(all);
}

// It hops twice and swings out; the fewer are left, the more.
Task GridObjectView::CoHighlightGoal(std::int64_t progressLeft) {
    const Engine::TimeSource* const clock = GameTimeManager::GameGridClock();
    const Ref<Engine::Transform> root = VisualsRoot();
    // Running tweens would go on writing the same position and scale, so they are ended first.
    // They may stop halfway, hence the return to the cell and to the plain scale below.
    CancelTweens();
    Engine::Tweens::cancelAll(root->object());
    transform()->setLocalPosition(GridView()->PointToPosition(Position()));
    root->setLocalScale({1, 1, 1});
    root->setLocalPosition({});

    // With 3 or fewer left, the first squeeze goes to 0.9 by 1.1; with more, to 0.95 by 1.05.
    const float strength = progressLeft <= 3 ? 1 : 0.5f;
    // Four rounds of 0.075 seconds last as long as the hop's two of 0.15, so waiting for the hop
    // covers both.
    Tween::scale(root, {1 - 0.1f * strength, 1 + 0.1f * strength, 0}, 0.075f)
        .ease(Ease::InOutSine)
        .pingPong(4)
        .on(clock);
    const Tween hop = Tween::moveLocal(root, {0, 0.25f * strength, 0}, 0.15f).ease(Ease::OutSine).pingPong(2).on(clock);
    co_yield Co::Wait(hop);

    // Lasts 0.6 seconds like the swing, which is the one waited for.
    Tween::scale(root, {1 + 0.2f * strength, 1 - 0.2f * strength, 1}, 0.6f).ease(Ease::Punch).on(clock);
    const Tween swing = Tween::moveLocal(root, {0, -0.2f * strength, 0}, 0.6f).ease(Ease::Punch).on(clock);
    co_yield Co::Wait(swing);

    // Puts the exact rest values back, whatever the last step of the tweens left.
    root->setLocalScale({1, 1, 1});
    root->setLocalPosition({});
}

void GridObjectView::StopHighlightGoal() {
    if (const auto highlight = std::exchange(m_goalHighlightCo, nullptr)) highlight->Stop();
}

} // namespace Dunmere
