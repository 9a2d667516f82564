/*
 * Moves a piece by tweens on its root transform: reactions on the board use the board's clock,
 * flights to the interface use the interface's. The event methods call Reset first, so a tween cut
 * short leaves no odd scale or angle behind. A collected piece flies to its objective, counts
 * there and goes, or it vanishes on the spot. Flights to an objective are registered with the
 * GridView while they last, and other visuals can use them through FlyToObjective and
 * CountAndRemove.
 */
#include "client/board_view/visuals/tween_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "engine/drawing/scene/camera.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

static constexpr float pi = std::numbers::pi_v<float>;
static Engine::TimeSource* BoardClock() { return GameTimeManager::GameGridClock(); }
static Engine::TimeSource* UiClock() { return GameTimeManager::GameUIClock(); }

void TweenVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    Visuals::Init(view, visualsRoot, isOverlay);
    // While this is set CoDamaged does nothing, so a piece that is set up again needs it cleared.
    m_isCollected = false;
}

void TweenVisuals::Reset() {
    // Cancelled first, or a running tween would write over the values below. The position is not
    // reset.
    Engine::Tweens::cancelAll(m_visualsRoot->object());
    m_visualsRoot->setLocalScale({1, 1, 1});
    m_visualsRoot->setLocalAngles({});
}

// Two swells that die away.
Task TweenVisuals::CoMatched(int) {
    Reset();
    if (!m_playMatchedAnimation) co_return;
    const Ref<Engine::Transform> root = m_visualsRoot;
    const Tween wobble = Tween::value(root, 0, 1, 0.4f).on(BoardClock()).onUpdate([root](float t) {
        // The cosine peaks at t = 0.25 and 0.75, where 1 - t leaves 0.75 and 0.25 of it: scales of
        // 1.375 and 1.125. At t = 0, 0.5 and 1 the scale is 1.
        const float scale = 1 + 0.5f * std::clamp((1 - t) * (0.5f - 0.5f * std::cos(4 * pi * t)), 0.f, 1.f);
        root->setLocalScale({scale, scale, scale});
    });
    co_yield Co::Wait(wobble);
}

Task TweenVisuals::CoDamaged(int, MatchGroup) {
    // Reset would cancel the tween that takes a collected piece away and bring it back to full
    // size.
    if (m_isCollected) co_return;
    Reset();
    if (m_playHitAnimation) PlayHitAnimation(m_visualsRoot);
}

Task TweenVisuals::CoConsumedObject(int) {
    Reset();
    if (m_playConsumeAnimation) PlayHitAnimation(m_visualsRoot);
    co_return;
}

Tween TweenVisuals::PlayHitAnimation(Ref<Engine::Transform> visualsRoot) {
    // Starts tilted and turns back to 0; the elastic ease swings past it a few times. CoDamaged
    // and CoConsumedObject do not wait for this.
    visualsRoot->setLocalAngles({0, 0, 10});
    return Tween::turn(visualsRoot, 0, 1).ease(Ease::OutElastic).on(BoardClock());
}

Task TweenVisuals::CoReplaced() {
    Reset();
    // InBack first goes the other way, so the piece swells a little before it shrinks to nothing.
    const Tween shrink = Tween::scale(m_visualsRoot, {}, 0.3f).ease(Ease::InBack).on(BoardClock());
    co_yield Co::Wait(shrink);
}

Task TweenVisuals::CoStoppedSpinning() {
    Reset();
    // Noted before the dip, so that the way back ends exactly here. The dip is a fifth of a cell
    // and takes 0.06 seconds both ways.
    const Vector3 place = m_visualsRoot->position();
    const Vector3 below = place - Vector3(0, 0.2f * m_view->GridView()->CellSize());
    const Tween down = Tween::move(m_visualsRoot, below, 0.025f).ease(Ease::OutSine).on(BoardClock());
    co_yield Co::Wait(down);
    const Tween up = Tween::move(m_visualsRoot, place, 0.035f).ease(Ease::InOutSine).on(BoardClock());
    co_yield Co::Wait(up);
}

// What sets out behind the matched tiles stays behind them, but lands before the interface.
static void RiseOnTheWay(Ref<GridObjectView> view) {
    constexpr const char* beforeInterface = "GridUIOverlay";
    if (view->CollectSorting().layer == beforeInterface) return;
    const auto rise = [view] {
        view->SetSortingLayer(beforeInterface);
        view->SetSortingOrder(-20000); // behind whatever else flies there
    };
    // On the interface's clock, as the flight is, so the change comes at the same point of the way
    // even if the board pauses.
    Kesmar::Invoke(view->object(), rise, 0.2f, GameTimeManager::GameUIClock());
}

Task TweenVisuals::CoCollected() {
    m_isCollected = true;
    Reset();
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    // The visuals now have to remove the view themselves, which both ways below do through
    // Collected.
    view->SetDisposedManually(true);
    if (m_incrementObjective && item && !item->IsCompleted()) {
        if (m_collectToUI) {
            RiseOnTheWay(view);
            // The flight goes on by itself and counts on arrival. Without m_collectToUI the
            // progress counts at once and the piece vanishes where it is.
            RunGameUICoroutine(object(), CoTweenToUI(item, m_visualsRoot->object(), item->TweenTarget()->object(),
                                                     m_collectToUITweenSpeed, m_collectTweenType));
            co_return;
        }
        item->AddProgress(view->ObjectiveValue(), false);
    }
    Collected();
}

void TweenVisuals::Collected() { Collected(m_view, m_hideOnCollect); }

void TweenVisuals::Collected(Ref<ElementView> view, bool hideOnCollect) {
    constexpr float seconds = 0.3f;
    const Ref<Engine::Transform> root = view->VisualsRoot();
    if (hideOnCollect) {
        root->setLocalScale({});
    } else {
        Tween::scale(root, {}, seconds).ease(Ease::InBack).on(BoardClock());
    }
    // Holds the board and the id, so the call does not go through the view. It comes when the
    // shrinking ends; a hidden piece waits just as long.
    const auto remove = [board = view->GridView(), id = Engine::as<GridObjectView>(view)->id] {
        board->DestroyGridObjectView(id);
    };
    Kesmar::Invoke(view->object(), remove, seconds, GameTimeManager::GameGridClock());
}

Task TweenVisuals::CoTweenToUI(Ref<ElementView> view, Ref<HudObjectiveItem> objectiveItem, float speed,
                               CollectTweenType collectTweenType, bool hideOnCollect) {
    {
        // The block ends this registration when the flight is over, before the progress counts.
        // The inner task registers the flying object as well.
        const GridView::ObjectiveFlight registered(view->GridView(), view->object());
        const SceneObject flying = view->VisualsRoot()->object();
        const auto flight =
            RunGameUICoroutine(flying, CoTweenToUI(view->GridView(), flying, objectiveItem->TweenTarget()->object(),
                                                   speed, collectTweenType, 1));
        co_yield Co::Wait(flight);
    }
    // Asked again, because the item may have gone during the flight.
    if (objectiveItem) objectiveItem->AddProgress(Engine::as<GridObjectView>(view)->ObjectiveValue(), true);
    Collected(view, hideOnCollect);
}

// The same for the visuals' own view, where m_hideOnCollect decides how it vanishes.
Task TweenVisuals::CoTweenToUI(Ref<HudObjectiveItem> objectiveItem, SceneObject obj, SceneObject target, float speed,
                               CollectTweenType collectTweenType) {
    {
        const GridView::ObjectiveFlight registered(m_view->GridView(), m_view->object());
        const auto flight =
            RunGameUICoroutine(obj, CoTweenToUI(m_view->GridView(), obj, target, speed, collectTweenType, 1));
        co_yield Co::Wait(flight);
    }
    if (objectiveItem) objectiveItem->AddProgress(Engine::as<GridObjectView>(m_view)->ObjectiveValue(), true);
    Collected();
}

Running TweenVisuals::FlyToObjective(GridObjectView& view, SceneObject flying, HudObjectiveItem& item) {
    // The last argument, the scale, matters to a Reveal only and so has no effect here.
    return RunGameUICoroutine(
        flying, CoTweenToUI(view.GridView(), flying, item.TweenTarget()->object(), 1, CollectTweenType::Normal, 1));
}

void TweenVisuals::CountAndRemove(GridObjectView& view, Ref<HudObjectiveItem> item) {
    if (item) item->AddProgress(view.ObjectiveValue(), false);
    // Removes the view at once, while Collected leaves time to shrink.
    view.GridView()->DestroyGridObjectView(view.id);
}

// It begins slowly, arrives fast and swings towards the middle of the screen on its way.
Task TweenVisuals::CoTweenToUI(Ref<GridView> gridView, SceneObject obj, SceneObject target, float speed,
                               CollectTweenType collectTweenType, float scale) {
    const GridView::ObjectiveFlight registered(gridView, obj);
    if (collectTweenType == CollectTweenType::Reveal) {
        const auto reveal = RunGameUICoroutine(obj, CoReveal(obj, scale));
        co_yield Co::Wait(reveal);
    }

    const Ref<Engine::Transform> place = obj->transform();
    const Vector3 start = place->position();
    Vector3 end = target->transform()->position();
    // The flight keeps its depth, whatever that of the target.
    end.z = start.z;
    // Grows with the root of the distance: at speed 1, 4 units take 0.4 seconds and 16 units 0.8.
    const float seconds = std::sqrt((end - start).length()) * 0.2f / speed;
    const Tween flight = Tween::value(obj, 0, 1, seconds).on(UiClock()).onUpdate([=](float t) {
        const float swing = 0.5f * std::sin(pi * t);
        // Halfway in time t * t * t has covered an eighth of the way and the swing is at its
        // largest, 0.5. A start at x = -4 is then shifted by 2 to the right and 0.5 up. At both
        // ends the swing is 0.
        place->setPosition(Engine::mix(start, end, t * t * t) + Vector3(-start.x * swing, swing));
    });
    co_yield Co::Wait(flight);
}

// Takes 0.8 seconds with the opening wait. An endScale of 1 grows to 1.75 and stays at 1.3, not at
// 1.
Task TweenVisuals::CoReveal(SceneObject obj, float endScale) {
    co_yield Co::Wait(0.2f);
    const Tween grow =
        Tween::scale(obj, Vector3(1, 1, 1) * (endScale * 1.75f), 0.3f).ease(Ease::InOutSine).on(UiClock());
    co_yield Co::Wait(grow);
    const Tween settle =
        Tween::scale(obj, Vector3(1, 1, 1) * (endScale * 1.3f), 0.3f).ease(Ease::OutBack).on(UiClock());
    co_yield Co::Wait(settle);
}

// A shorter CoReveal without the opening wait: 1.7 and then 1.2 times endScale, in 0.4 seconds.
Task TweenVisuals::CoBounce(SceneObject obj, float endScale) {
    const Tween grow = Tween::scale(obj, Vector3(1, 1, 1) * (endScale * 1.7f), 0.2f).ease(Ease::OutSine).on(UiClock());
    co_yield Co::Wait(grow);
    const Tween settle =
        Tween::scale(obj, Vector3(1, 1, 1) * (endScale * 1.2f), 0.2f).ease(Ease::InOutSine).on(UiClock());
    co_yield Co::Wait(settle);
}

Task TweenVisuals::CoTweenToConsumer(SceneObject obj, Ref<ElementView> consumer, float speed) {
    const Ref<IConsumerVisuals> visuals = consumer->getInChildren<IConsumerVisuals>();
    // Consumer visuals may name their own target; without them the root of the view serves.
    const Vector3 target = (visuals ? visuals->TweenTarget() : consumer->VisualsRoot())->position();
    const Ref<Engine::Transform> place = obj->transform();
    const float way = Vector2(target - place->position()).length();
    // At speed 1 a way of 3 takes 0.3 seconds; from 5 on the limit of 0.5 holds.
    const float seconds = std::min(way * 0.1f / speed, 0.5f);
    // Follows the camera, so the piece arrives at the same size on screen at any zoom: an
    // orthographic size of 10 gives 0.75.
    const float scale = 0.075f * Engine::Camera::main()->orthographicSize;

    Tween::scale(obj, {scale, scale, scale}, seconds).ease(Ease::OutCubic).on(UiClock());
    Tween::move(obj, target, seconds).ease(Ease::InOutSine).on(UiClock());
    const Tween arc = Tween::value(obj, 0, 1, seconds).ease(Ease::InCubic).on(UiClock()).onUpdate([place](float t) {
        // Adds to the place as it stands, so it relies on the move above writing the position anew
        // each time; otherwise the offsets would pile up. With InCubic the top of the arc, 1 unit,
        // comes after about 79% of the time.
        place->setPosition(place->position() + Vector3(0, std::sin(pi * t)));
    });
    co_yield Co::Wait(arc);
}

} // namespace Dunmere
