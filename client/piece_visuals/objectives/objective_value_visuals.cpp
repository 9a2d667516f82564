/*
 * Draws a tile worth more than one as two looks and, from three on, a number, and splits it into
 * two pieces when it is collected. SetObjectiveValue records what should be seen and makes the
 * duplicate; OnLateUpdate compares that wish with the present state, starts the tween that shows
 * or hides, and poses both looks by its progress. The coroutine hooks play on the duplicate what
 * happens to the tile. DisposeDuplicate gives back what was borrowed: the pose of the source, the
 * renderers' colours, the pooled object and the anchor's pose.
 */
#include "client/piece_visuals/objectives/objective_value_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/animation/matchable_animation_visuals.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "core/board/config/tile_descriptor.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <typeinfo>

namespace Dunmere {

static constexpr int DuplicateSortingOffset = -10;
static constexpr int SecondPieceSortingOffset = -1000;
static constexpr float SecondPieceDelay = 0.075f; // for each piece before it in the match

static void ResetPose(Engine::Transform& transform) {
    transform.setLocalPosition({});
    transform.setLocalAngles({});
    transform.setLocalScale({1, 1, 1});
}

// Blends from the neutral pose to the anchor's. Progress is clamped here, so an overshoot shows in
// the position only, never in turn or size.
static void TurnAndScaleTowards(Engine::Transform& transform, const Engine::Transform& anchor, float progress) {
    const float share = std::clamp(progress, 0.f, 1.f);
    // The remainder folds the angle into -180 to 180, so that the look turns the short way: an
    // anchor at 350 counts as -10, and half way there gives -5 rather than 175.
    transform.setLocalAngles({0, 0, std::remainder(anchor.localAngles().z, 360.f) * share});
    transform.setLocalScale(Engine::mix(Vector3(1, 1, 1), anchor.localScale(), share));
}

void ObjectiveValueVisuals::OnAwake() {
    Visuals::OnAwake();
    m_renderer = m_label->getInParents<Engine::Canvas>(Engine::See::All);
    m_sortingOrderOffset = Kesmar::SortingOrderOffset::Of(*m_renderer);
    // Kept because the duplicate uses this anchor as its visuals root and may leave it moved or
    // scaled; DisposeDuplicate puts these values back.
    m_anchorPosition = m_doublerAnchor2->localPosition();
    m_anchorScale = m_doublerAnchor2->localScale();
}

void ObjectiveValueVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    Visuals::Init(view, visualsRoot, isOverlay);
    m_isDuplicateVisible = m_shouldDuplicateBeVisible = false;
    m_sourceVisuals = m_sourceBlueprint = nullptr;
    // Matches the hidden label below: a tile that is then told it is worth 1 returns early from
    // SetObjectiveValue, with nothing to change.
    m_value = 1;
    m_tweenProgress = m_tweenProgressWithOvershoot = 0;
    m_renderer->object()->setActive(false);
}

void ObjectiveValueVisuals::PostInit(MatchGroup group) {
    Visuals::PostInit(group);
    RegisterLateUpdate();
}

void ObjectiveValueVisuals::Dispose(bool immediate) {
    DisposeDuplicate();
    UnregisterLateUpdate();
    Visuals::Dispose(immediate);
}

Ref<TileView> ObjectiveValueVisuals::Tile() const { return Engine::as<TileView>(m_view); }

void ObjectiveValueVisuals::SetVisible(bool visible) {
    m_renderer->setEnabled(visible);
    if (m_duplicateVisuals) m_duplicateVisuals->SetVisible(visible);
}

// A second piece is an overlay: whatever it is worth, it is one piece.
void ObjectiveValueVisuals::SetObjectiveValue(int value) {
    // The overlay test comes first, so an overlay never even stores the value. Otherwise the new
    // value is stored and an unchanged one ends here. Going from 1 to 3 shows number and
    // duplicate, 3 to 2 hides the number only, and 2 to 1 leaves the duplicate to OnLateUpdate,
    // which lets it shrink away.
    if (m_isOverlay || std::exchange(m_value, value) == value) return;
    m_label->setText(std::to_string(value));
    m_renderer->object()->setActive(value > 2);
    m_shouldDuplicateBeVisible = value > 1;
    if (m_shouldDuplicateBeVisible) CreateDuplicate();
}

void ObjectiveValueVisuals::SetSortingLayer(const std::string& layer) {
    const std::string lowest = "GridMatchables";
    // Layers below GridMatchables are raised to it, and the duplicate gets the layer that results,
    // so that label and duplicate stay on the same one.
    m_renderer->setSortingLayer(Engine::SortingLayer::find(layer) < Engine::SortingLayer::find(lowest) ? lowest
                                                                                                       : layer);
    if (m_duplicateVisuals) m_duplicateVisuals->SetSortingLayer(m_renderer->sortingLayer());
}

void ObjectiveValueVisuals::SetSortingOrder(int order) {
    // The label keeps its offset from the template on top of the given order, while the duplicate
    // goes 10 below that order, behind the tile's own look.
    m_renderer->setSortingOrder(order + m_sortingOrderOffset);
    if (m_duplicateVisuals) m_duplicateVisuals->SetSortingOrder(order + DuplicateSortingOffset);
}

// The duplicate

bool ObjectiveValueVisuals::FindSource() {
    // An animated look is preferred; a sprite is taken only if there is none.
    Ref<Visuals> source = m_view->GetVisual<AnimationVisuals>();
    if (!source) source = m_view->GetVisual<SpriteVisuals>();
    const auto* blueprints = m_view->GridView()->GetTileVisuals(Tile()->GroupedTile()->type, Tile()->Group());
    if (!source || !blueprints) return false;
    const Visuals& look = *source;
    for (const Ref<Visuals>& blueprint : *blueprints) {
        const Visuals& candidate = *blueprint;
        // Compares the exact dynamic type, so a blueprint of a derived class does not match. The
        // first one of the same type wins, and source and blueprint are set together or not at
        // all.
        if (typeid(candidate) != typeid(look)) continue;
        m_sourceVisuals = source;
        m_sourceBlueprint = blueprint;
        return true;
    }
    return false;
}

void ObjectiveValueVisuals::ReplaceSource(Ref<Visuals> source, Ref<Visuals> blueprint) {
    // Has to run before the source changes, since it resets the pose of the old one. The new
    // duplicate starts from progress 0 and pops out again.
    DisposeDuplicate();
    m_sourceVisuals = source;
    m_sourceBlueprint = blueprint;
    if (m_shouldDuplicateBeVisible) CreateDuplicate();
}

void ObjectiveValueVisuals::CreateDuplicate() {
    if (m_duplicateVisuals) return;
    // A source found earlier, or given by ReplaceSource, is used again. If none is found the tile
    // does without a duplicate, and the next change to a value above 1 tries once more.
    if (!m_sourceVisuals && !FindSource()) {
        Engine::Log::error("No source visuals: " + m_view->name(), this);
        return;
    }
    m_duplicateVisuals = Kesmar::SceneObjectPool::New(m_sourceBlueprint->object())->get<Visuals>();
    m_duplicateVisuals->transform()->setParent(transform(), Engine::Keep::Local);
    ResetPose(*m_duplicateVisuals->transform());
    // With the second anchor as its root, movement that the duplicate applies to its root reaches
    // the anchor, and Pose carries it over to the duplicate.
    m_duplicateVisuals->Init(m_view, m_doublerAnchor2, false);
    for (const auto& renderer : m_duplicateVisuals->getAllInChildren<Engine::SpriteRenderer>(Engine::See::All)) {
        // The colours are noted before OnLateUpdate tints them, so that the pooled object can go
        // back as it came.
        m_duplicateRenderers.emplace_back(renderer, renderer->colour);
    }
    m_tweenProgress = m_tweenProgressWithOvershoot = 0;
    ShowDuplicate();
}

void ObjectiveValueVisuals::DisposeDuplicate() {
    if (!m_duplicateVisuals) return;
    // Cancelled first, because the callback at the end of hiding uses m_duplicateVisuals, which is
    // about to become null.
    m_tween.cancel();
    m_isDuplicateVisible = false;
    // A source that has gone first may be another tile's look by now.
    if (m_sourceVisuals && m_sourceVisuals->transform()->parent() == m_visualsRoot) {
        ResetPose(*m_sourceVisuals->transform());
    }
    // Restored before the object returns to the pool, or its next user would start out tinted.
    // Renderers that have gone meanwhile are skipped.
    for (const auto& [renderer, colour] : std::exchange(m_duplicateRenderers, {})) {
        if (renderer) renderer->colour = colour;
    }
    // The member is emptied before the duplicate is disposed of, so that a hook called from there
    // finds none.
    const Ref<Visuals> duplicate = std::exchange(m_duplicateVisuals, nullptr);
    duplicate->Dispose(true);
    ResetPose(*duplicate->transform());
    Kesmar::SceneObjectPool::Dispose(duplicate->object(), true);

    // A tween still running on the anchor would overwrite the pose restored below.
    Engine::Tweens::cancelAll(m_doublerAnchor2->object());
    m_doublerAnchor2->setLocalPosition(m_anchorPosition);
    m_doublerAnchor2->setLocalScale(m_anchorScale);
}

void ObjectiveValueVisuals::ShowDuplicate() {
    m_duplicateVisuals->object()->setActive(true);
    m_duplicateVisuals->PostInit(Tile()->Group()); // each time: its idle has stopped while it was hidden
    m_duplicateVisuals->SetHitPoints(Tile()->HitPoints());
    m_duplicateVisuals->SetSortingLayer(m_renderer->sortingLayer());
    // The label's order already contains the offset, so it is taken off before SetSortingOrder
    // adds it again. With an offset of 5 and an order of 100 the label has 105; 100 is passed on,
    // the label stays at 105 and the duplicate gets 90.
    SetSortingOrder(m_renderer->sortingOrder() - m_sortingOrderOffset);
    m_isDuplicateVisible = true;
    m_tween.cancel();
    // Goes on from the progress reached, at a constant speed: from 0.25 at 3 a second, the
    // remaining 0.75 takes 0.25 seconds. A duplicate caught while hiding therefore does not jump
    // back to the start.
    m_tween = Tween::value(object(), m_tweenProgress, 1, (1 - m_tweenProgress) / m_appearTweenSpeed)
                  .on(GameTimeManager::GameGridClock())
                  .onUpdate([this](float t) {
                      m_tweenProgress = t;
                      // The sine is 0 at both ends, so the extra push fades out by itself. With an
                      // exaggeration of 0.5, t = 0.8 gives about 0.8 + 0.29 = 1.09, past the
                      // anchor, and t = 1 gives 1.
                      m_tweenProgressWithOvershoot = t + std::sin(std::numbers::pi_v<float> * t) * m_appearExaggeration;
                  });
}

// Only switches the object off when progress is back at 0. The duplicate is kept, and
// ShowDuplicate can turn it round half way or wake it later.
void ObjectiveValueVisuals::HideDuplicate() {
    m_isDuplicateVisible = false;
    m_tween.cancel();
    m_tween = Tween::value(object(), m_tweenProgress, 0, m_tweenProgress / m_disappearTweenSpeed)
                  .ease(Ease::InSine)
                  .on(GameTimeManager::GameGridClock())
                  .onUpdate([this](float t) { m_tweenProgress = m_tweenProgressWithOvershoot = t; })
                  .onEnd([this] { m_duplicateVisuals->object()->setActive(false); });
}

void ObjectiveValueVisuals::OnLateUpdate() {
    Visuals::OnLateUpdate();
    if (!m_duplicateVisuals) return;
    // Showing and hiding both set m_isDuplicateVisible at once, so each change of the wish starts
    // one tween, however many values were set since the last frame.
    if (m_isDuplicateVisible != m_shouldDuplicateBeVisible) m_isDuplicateVisible ? HideDuplicate() : ShowDuplicate();
    Pose();
    for (const auto& [renderer, own] : m_duplicateRenderers) { // each frame, since clips colour them too
        if (!renderer) continue;
        // Alpha is left to the renderer, so that fades still show.
        renderer->colour = {m_duplicateColor.r, m_duplicateColor.g, m_duplicateColor.b, renderer->colour.a};
    }
}

void ObjectiveValueVisuals::Pose() {
    const float progress = m_tweenProgressWithOvershoot;
    // Swings around 1: an idle amount of 0.1 moves the duplicate between 0.9 and 1.1 of its
    // distance.
    const float bob = 1 + m_idleAmount * float(std::sin(double(m_idleSpeed) * Engine::Time::sinceSceneLoad()));

    Engine::Transform& duplicate = *m_duplicateVisuals->transform();
    const Vector3 behind = m_doublerAnchor2->localPosition();
    // Depth is not scaled by progress, so the duplicate has the anchor's depth from the first
    // frame. The source likewise keeps its own depth below.
    duplicate.setLocalPosition({behind.x * bob * progress, behind.y * bob * progress, behind.z});
    TurnAndScaleTowards(duplicate, *m_doublerAnchor2, progress);

    Engine::Transform& source = *m_sourceVisuals->transform();
    const Vector3 aside = m_doublerAnchor1->localPosition() * progress;
    source.setLocalPosition({aside.x, aside.y, source.localPosition().z});
    TurnAndScaleTowards(source, *m_doublerAnchor1, progress);
}

// What happens to the tile happens to the duplicate. It runs there, so that it ends when the duplicate goes.

Running ObjectiveValueVisuals::RunOnDuplicate(Task hook) const {
    return RunGameGridCoroutine(m_duplicateVisuals->object(), std::move(hook));
}

Task ObjectiveValueVisuals::CoStartGlow() {
    if (m_duplicateVisuals) co_yield Co::WaitOrContinue(RunOnDuplicate(m_duplicateVisuals->CoStartGlow()));
}

Task ObjectiveValueVisuals::CoStopGlow() {
    if (m_duplicateVisuals) co_yield Co::WaitOrContinue(RunOnDuplicate(m_duplicateVisuals->CoStopGlow()));
}

Task ObjectiveValueVisuals::CoSuggest(std::optional<Point>) {
    if (!m_duplicateVisuals) co_return;
    // The target is not passed on; the duplicate plays its suggestion without one.
    const Running suggesting = RunOnDuplicate(m_duplicateVisuals->CoSuggest(std::nullopt));
    co_yield Co::WaitOrContinue(suggesting);
}

void ObjectiveValueVisuals::StopSuggest() {
    if (m_duplicateVisuals) m_duplicateVisuals->StopSuggest();
}

Task ObjectiveValueVisuals::CoMatched(int indexInMatch) {
    if (m_duplicateVisuals) co_yield Co::WaitOrContinue(RunOnDuplicate(m_duplicateVisuals->CoMatched(indexInMatch)));
}

Task ObjectiveValueVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    if (!m_duplicateVisuals) co_return;
    co_yield Co::WaitOrContinue(RunOnDuplicate(m_duplicateVisuals->CoDamaged(hitPointsLeft, damageGroup)));
}

Task ObjectiveValueVisuals::CoDetected() {
    // Started but not waited for: the caller gets the base task alone.
    if (m_duplicateVisuals) RunOnDuplicate(m_duplicateVisuals->CoDetected());
    return Visuals::CoDetected();
}

Task ObjectiveValueVisuals::CoReplaced() {
    if (!m_duplicateVisuals) co_return;
    co_yield Co::WaitOrContinue(RunOnDuplicate(m_duplicateVisuals->CoReplaced()));
    // Asked again, since the duplicate may have been disposed of during the wait.
    if (m_duplicateVisuals) m_duplicateVisuals->object()->setActive(false);
    UnregisterLateUpdate();
}

// A booster goes off in the middle of its cell.
Task ObjectiveValueVisuals::CoActivated(BoosterCombinations, bool) {
    if (!m_duplicateVisuals) co_return;
    m_duplicateVisuals->object()->setActive(false);
    m_renderer->object()->setActive(false);
    ResetPose(*m_sourceVisuals->transform());
    // Without this the next late update would push the source aside again.
    UnregisterLateUpdate();
}

// The second piece

Task ObjectiveValueVisuals::CoCollected() {
    const Ref<TileView> tile = Tile();
    if (!m_duplicateVisuals || tile->ObjectiveValue() < 2 || !tile->WillBeCollected()) co_return;
    while (m_duplicateVisuals->DelayDuplicateCollect()) co_yield nullptr;

    // It is made now and waits unseen, because this tile may have landed before its time comes.
    const Ref<TileView> second = CreateSecondPiece(tile->ObjectiveValue() - 1);
    // The sum stays the same: a tile worth 4 keeps 1, and the second piece has been given 3.
    tile->SetObjectiveValue(1);
    const auto matchable = tile->GetVisual<MatchableAnimationVisuals>();
    // A tile with no matchable animation, or with a negative index, counts as the first. Index 0
    // waits 0.5 * 0.075 = 0.0375 seconds, index 2 waits 2.5 * 0.075 = 0.1875.
    const float delay = (float(matchable ? std::max(matchable->IndexInMatch(), 0) : 0) + 0.5f) * SecondPieceDelay;
    // Runs on the second piece's object, not on this tile's. Both sides wait the same delay, so
    // the duplicate disappears about when the second piece appears in its place.
    const Running collected =
        RunGameGridCoroutine(second->object(), second->GetVisual<ObjectiveValueVisuals>()->CoCollectAfter(delay));
    co_yield Co::Wait(delay);
    m_duplicateVisuals->object()->setActive(false);
    co_yield Co::WaitOrContinue(collected);
}

Ref<TileView> ObjectiveValueVisuals::CreateSecondPiece(int value) const {
    const Ref<TileView> tile = Tile();
    // The negated id tells it apart from the tile it is split from: 12 gives -12.
    const Ref<TileView> second =
        tile->GridView()->CreateTileView(-tile->id, tile->GroupedTile(), tile->ObjectiveAlias(), tile->Group(),
                                         tile->Position(), {.hitPoints = tile->HitPoints()});
    if (m_duplicateVisuals->KeepPositionForCollectDuplicate()) {
        second->transform()->setPosition(m_duplicateVisuals->transform()->position());
        second->transform()->setAngles(m_duplicateVisuals->transform()->angles());
    } else {
        second->transform()->setLocalPosition(tile->transform()->localPosition() + Vector3(-0.3f, 0.5f));
    }
    second->SetSortingOrder(tile->Sorting().order + GridView::GetSortingOrder(*tile) + SecondPieceSortingOffset);
    second->Consumers() = tile->Consumers();
    // Comes before the value is set, so that SetObjectiveValue above ignores it and the second
    // piece shows neither number nor duplicate, although it counts the rest.
    second->MakeOverlay();
    second->SetObjectiveValue(value);
    return second;
}

Task ObjectiveValueVisuals::CoCollectAfter(float seconds) {
    // Held until the coroutine ends, so the flight is registered with the board during the delay
    // too.
    const GridView::ObjectiveFlight registered(m_view->GridView(), object());
    m_view->SetVisible(false);
    co_yield Co::Wait(seconds);
    m_view->SetVisible(true);
    const Running collected = RunGameGridCoroutine(m_view->object(), Tile()->CoCollected());
    co_yield Co::WaitOrContinue(collected);
}

} // namespace Dunmere
