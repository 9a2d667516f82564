#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/co.h"
#include "client/framework/coroutine_extensions.h"
#include "client/framework/game_time_manager.h"
#include "client/framework/ingame_events.h"
#include "client/framework/screen_utils.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/score_label.h"
#include "client/piece_visuals/conveyor_view.h"
#include "core/board/level_configuration.h"
#include "engine/drawing/material.h"
#include "engine/drawing/particle_system.h"
#include "engine/loop/random.h"
#include "engine/text/text.h"

#include <cmath>
#include <numbers>

// What moves or lights the board as a whole.

namespace Dunmere {

using Engine::Ease;
using Engine::Tween;
using Kesmar::Co;
using Kesmar::SceneObjectPool;
using Kesmar::Signals;
using Kesmar::Task;
namespace Ingame = GameEvents::Ingame;

template<class Visit> void GridView::VisitViews(Visit&& visit) {
    for (const SceneObject& cell : m_cellObjects) visit(cell, cell->template get<CellView>()->Position());
    for (const auto& [id, object] : m_gridObjects) visit(object, object->template get<GridObjectView>()->Position());
    if (m_conveyors) {
        for (const ConveyorViewGroup& group : *m_conveyors) {
            for (const auto& view : group.views) visit(view->object(), view->Position());
            for (const auto& end : {group.input, group.output}) {
                if (end) visit(end->object(), end->Position());
            }
        }
    }
    for (const auto& [area, views] : m_expansionAreaViews) {
        for (const auto& view : views) visit(view->object(), view->Position());
    }
}

Task GridView::CoTransitionIn() {
    Ingame::Tasks tasks;
    VisitViews([&](const SceneObject& view, Point position) {
        tasks.push_back(Kesmar::RunCoroutine(object(), CoTransitionIn(view, position)));
    });
    Signals::Fire<Ingame::TransitionIn>(Engine::Ref<GridView>(this), tasks);
    co_yield Co::Wait(tasks);
}

Task GridView::CoTransitionOut() {
    Ingame::Tasks tasks;
    VisitViews([&](const SceneObject& view, Point position) {
        tasks.push_back(Kesmar::RunCoroutine(object(), CoTransitionOut(view, position)));
    });
    Signals::Fire<Ingame::TransitionOut>(Engine::Ref<GridView>(this), tasks);
    co_yield Co::Wait(tasks);
}

// From the upper left on.
float GridView::TransitionDelay(Point position) const {
    return float(Point::ManhattanDistance(position, {0, m_gridHeight - 1})) / 50;
}

Task GridView::CoTransitionIn(SceneObject view, Point position) {
    view->transform()->setLocalScale({});
    const Tween grow = Tween::scale(view, {1, 1, 1}, 0.3f)
                           .ease(Ease::OutBack)
                           .delay(TransitionDelay(position))
                           .on(GameTimeManager::DefaultClock());
    co_yield Co::Wait(grow);
}

Task GridView::CoTransitionOut(SceneObject view, Point position) {
    const Tween shrink = Tween::scale(view, {}, 0.3f)
                             .ease(Ease::InBack)
                             .delay(TransitionDelay(position))
                             .on(GameTimeManager::DefaultClock());
    co_yield Co::Wait(shrink);
}

Task GridView::CoSlide(int amount) {
    const float way = m_cellSize * float(amount) * transform()->localScale().y;
    const float y = m_cameraObject->transform()->localPosition().y;
    const Tween slide = Tween::moveLocalY(m_cameraObject, y - way, float(std::abs(amount)) / m_gridSlideSpeed)
                            .ease(Ease::InOutSine)
                            .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(slide);
    m_slideOffset -= amount;
}

static float SlideDistance(bool reverse) {
    return (reverse ? -30.f : 30.f) * ScreenUtils::ExpandAspectRatioCorrectionX();
}

Tween GridView::SlideIn(bool reverse) {
    const Vector3 place = m_cameraOriginalPosition;
    m_cameraObject->transform()->setLocalPosition(place - Vector3(SlideDistance(reverse), 0));
    return Tween::moveLocalX(m_cameraObject, place.x, SLIDE_DURATION)
        .ease(Ease::OutSine)
        .on(GameTimeManager::GameGridClock());
}

Tween GridView::SlideOut(bool reverse) {
    return Tween::moveLocalX(m_cameraObject, m_cameraOriginalPosition.x + SlideDistance(reverse), SLIDE_DURATION)
        .ease(Ease::InSine)
        .on(GameTimeManager::GameGridClock());
}

Task GridView::CoShowScore(Vector2 position, std::int64_t score, std::int64_t totalScore, MatchGroup,
                           float durationMultiplier) {
    if (score == 0) co_return;
    OnScoreShown.fire(score);
    if (m_scoreLabel) m_scoreLabel->AddScore(score);
    if (!m_scoreConfig.show) co_return;

    const PooledInstance popUp(m_scoreConfig.scoreBlueprint);
    const ObjectiveFlight flight(this, popUp.Object());
    const float t = std::clamp(float(score - m_minScaleScore) / float(m_maxScaleScore), 0.f, 1.f);
    const float size = (1 - std::cos(std::numbers::pi_v<float> * t)) / 2;
    popUp.Object()->getInChildren<Engine::SdfText>()->setText(std::to_string(score));
    popUp.Object()->transform()->setParent(transform());
    popUp.Object()->transform()->setLocalPosition(position);
    popUp.Object()->transform()->setLocalScale(Vector3(1, 1, 1) * m_scoreConfig.scale);

    const float duration =
        durationMultiplier * (m_scoreConfig.riseDuration + size * m_scoreConfig.scoreMaxExtraDuration);
    const float scale = m_scoreConfig.scale + size * (m_scoreConfig.scoreMaxScale - m_scoreConfig.scale);
    Tween::scale(popUp.Object(), Vector3(1, 1, 1) * scale, duration)
        .ease(Ease::OutCubic)
        .on(GameTimeManager::GameUIClock());
    int offset = Engine::Random::range(-5, 5); // never the same twice, so that two of them do not cover each other
    if (offset == m_lastScoreOffset) ++offset;
    m_lastScoreOffset = offset;
    const float rise = m_scoreConfig.riseAmount + float(offset) / 5 * m_scoreConfig.riseAmountVariance;
    const Tween move = Tween::moveLocalY(popUp.Object(), position.y + rise, duration)
                           .ease(Ease::OutCubic)
                           .on(GameTimeManager::GameUIClock());
    co_yield Co::Wait(move);
    co_yield Co::WaitOrContinue(RunGameUICoroutine(object(), CoTweenScoreToHud(popUp.Object(), score, totalScore)));
}

Task GridView::CoTweenScoreToHud(SceneObject popUp, std::int64_t, std::int64_t) {
    const Tween vanish = Tween::scale(popUp, {}, m_scoreConfig.disappearDuration)
                             .ease(Ease::OutQuad)
                             .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(vanish);
}

void GridView::ApplyForce(Point origin, float force, int distance, std::unordered_set<int>* ignoredForcePoints) {
    const int height = LevelConfig().height;
    for (int y = std::max(0, origin.y - distance); y <= std::min(height - 1, origin.y + distance); ++y) {
        for (int x = std::max(0, origin.x - distance); x <= std::min(m_gridWidth - 1, origin.x + distance); ++x) {
            if (ignoredForcePoints && !ignoredForcePoints->insert(PointToCellIndex(x, y)).second) continue;
            const Vector2 way{float(x - origin.x), float(y - origin.y)};
            const float length = way.length();
            const bool isCorner = std::abs(x - origin.x) >= distance && std::abs(y - origin.y) >= distance;
            if (length < 1 || isCorner || IsOffScreen(x, y)) continue;
            const auto tile = GetGridObjectView<TileView>(x, y);
            if (tile) tile->AddForce(way / length * (force / (length * length)));
        }
    }
}

void GridView::InitGoalHighlight() {
    const float width = float(Engine::Screen::width()), height = float(Engine::Screen::height());
    for (const auto& [material] : m_goalHighlightConfig.materials) {
        material->set("_Transform", Engine::Pose::of({}, {0, 0, m_goalHighlightConfig.rotation}, {1, 1, 1}));
        material->set("_SweepProgressScale", std::hypot(width, height) / width);
    }
    ResetGoalHighlight();
}

// The materials belong to everybody: none of them keeps its light.
void GridView::ResetGoalHighlight() {
    for (const auto& [material] : m_goalHighlightConfig.materials) {
        material->set("_Sweep", 0.f);
        material->set("_SweepEnabled", 0.f);
    }
}

void GridView::SetGridMaterial(Engine::Ref<Engine::Material> material) {
    for (const auto& [index, cell] : m_cells) cell->SetFrameMaterial(material);
    if (m_gridMaterialCo) m_gridMaterialCo->Stop();
    m_gridMaterialCo = material ? RunGameUICoroutine(object(), CoAnimateGridMaterial(material)) : nullptr;
}

Task GridView::CoAnimateGridMaterial(Engine::Ref<Engine::Material> material) {
    material->set("_Lightness", 0.f);
    for (;;) {
        const Tween pulse = Tween::value(object(), 0, 1, 0.5f)
                                .ease(Ease::InOutSine)
                                .pingPong(2)
                                .on(GameTimeManager::DefaultClock())
                                .onUpdate([material](float value) { material->set("_Lightness", value * 0.3f); });
        co_yield Co::Wait(pulse);
    }
}

void GridView::LevelCompleted(int) {
    if (m_gameStateManager->IsRunningInputs() || !m_levelCompletedBackgroundFx) return;
    m_levelCompletedFx = Engine::instantiate(m_levelCompletedBackgroundFx);
}

void GridView::StopLevelCompletedFx() {
    if (!m_levelCompletedFx) return;
    for (const auto& particles : m_levelCompletedFx->getAllInChildren<Engine::ParticleSystem>()) particles->stop();
}

} // namespace Dunmere
