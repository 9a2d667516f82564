/*
 * Runs the life of a pooled board element: its list of visuals, its cell and its spring. `Init`
 * resets the roots and fills the list from the blueprints, `PostInit` starts the spring, and
 * `Dispose` stops running work and hands the visuals back to their pool. Changes of cell are
 * reported to the grid view before they are stored. Pushes gather in `AddForce` until `OnUpdate`
 * turns them into movement of the spring root, which carries all visuals with it.
 */
#include "client/board_view/views/element_view.h"

#include "client/board_view/grid_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "engine/drawing/scene/renderer.h"
#include "engine/log/log.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

using Kesmar::SceneObjectPool;

void ElementView::Init(Ref<Dunmere::GridView> gridView) {
    m_gridView = gridView;
    // Emptied so that the first `SetPosition` of this life does not report the cell of the last
    // one as the place it left.
    m_position.reset();
    CreateVisualsRoot();
    m_visualsRoot->setLocalPosition({});
    m_visualsRoot->setLocalScale({1, 1, 1});
    m_visualsRoot->setLocalAngles({});
    SetVisible(true);
    for (const auto& blueprint : m_visualsBlueprints) AddVisuals(blueprint);
}

void ElementView::PostInit(MatchGroup group) {
    ForEachVisuals([group](Visuals& visuals) { visuals.PostInit(group); });
    ResetSpring();
    // Elements without a spring never ask for updates, which saves a call per frame for each.
    if (m_animateSpring) RegisterUpdate();
}

void ElementView::Dispose(bool immediate) {
    // Coroutines and tweens stop first, so none of them touches visuals that are already back in
    // the pool.
    for (const Ref<Engine::SceneObject> object : {this->object(), m_visualsRoot->object()}) {
        Kesmar::StopAllCoroutines(object);
        Engine::Tweens::cancelAll(object);
    }
    while (!m_visuals.empty()) DisposeVisuals(m_visuals.back(), immediate);
    ResetSpring();
    UnregisterUpdate();
}

void ElementView::CreateVisualsRoot() {
    // The spring root comes first because it is the parent of the visuals root. Both are kept for
    // later lives of the object.
    if (!m_springRoot) m_springRoot = Engine::make("Spring", transform())->transform();
    if (!m_visualsRoot) m_visualsRoot = Engine::make("Visuals", m_springRoot)->transform();
}

Ref<Visuals> ElementView::AddVisuals(Ref<Visuals> blueprint) {
    if (!blueprint) {
        Engine::Log::error("Missing visuals: " + name(), this);
        return nullptr;
    }
    const Ref<Engine::SceneObject> instance = SceneObjectPool::New(blueprint->object());
    SetVisualsParent(instance);
    const Ref<Visuals> visuals = instance->get<Visuals>();
    visuals->Init(this, m_visualsRoot, false);
    visuals->SetSortingLayer(m_sorting.layer);
    // The list's size before adding gives the step: with order 10 and two visuals present, the
    // third gets 12.
    visuals->SetSortingOrder(m_sorting.order + int(m_visuals.size()));
    m_visuals.push_back(visuals);
    return visuals;
}

void ElementView::SetVisualsParent(Ref<Engine::SceneObject> object) {
    // Position and scale are set afresh because a pooled object may bring those of its last use.
    // Rotation is not reset here.
    object->transform()->setParent(m_visualsRoot, Engine::Keep::Local);
    object->transform()->setLocalPosition({});
    object->transform()->setLocalScale({1, 1, 1});
}

// Taken by value, since callers pass entries of `m_visuals` and the entry itself is erased here.
// The object goes to the pool last, when nothing in this element lists it any more.
void ElementView::DisposeVisuals(Ref<Visuals> visuals, bool immediate) {
    visuals->Dispose(immediate);
    std::erase(m_visuals, visuals);
    SceneObjectPool::Dispose(visuals->object(), immediate);
}

void ElementView::DisposeVisuals(const std::function<bool(const Ref<Visuals>&)>& filter, bool immediate) {
    for (std::size_t i = m_visuals.size(); i-- > 0;) {
        // Disposing of one visual may remove others, so the index is checked again. If four shrink
        // to one at index 3, indices 2 and 1 are skipped and 0 is still tested.
        if (i < m_visuals.size() && filter(m_visuals[i])) DisposeVisuals(m_visuals[i], immediate);
    }
}

void ElementView::SetVisible(bool visible) {
    if (std::exchange(m_visible, visible) == visible) return;
    ForEachVisuals([visible](Visuals& visuals) { visuals.SetVisible(visible); });
}

void ElementView::SetPosition(Point position) {
    // Must run before the assignment, while `m_position` still holds the old cell, or nothing on
    // the first call. Copies off the grid only store their position.
    if (m_gridView && m_belongsOnGrid && m_isOnGrid) m_gridView->ElementMoved(this, m_position, position);
    m_position = position;
}

ObjectiveType ElementView::GetObjectiveType() const { return ObjectiveType::None; }

Ref<HudObjectiveItem> ElementView::GetHudObjectiveItem() const {
    const ObjectiveType type = GetObjectiveType();
    // Without an objective type the grid view is not touched, so the default of `None` works even
    // before `Init`.
    return type == ObjectiveType::None || m_gridView->UseScoreObjectives() ? nullptr
                                                                           : m_gridView->GetObjectiveItem(type);
}

void ElementView::StopSuggest() {
    ForEachVisuals([](Visuals& visuals) { visuals.StopSuggest(); });
}

void ElementView::ApplySortingToChildRenderers() {
    for (const auto& renderer : getAllInChildren<Engine::Renderer>()) {
        renderer->setSortingLayer(m_sorting.layer);
        // Every renderer gets the same order, without the step per visual that `AddVisuals` gives.
        renderer->setSortingOrder(m_sorting.order);
    }
}

void ElementView::AddForce(Vector2 force) {
    // Pushes between two updates add up and are limited together, not one by one.
    if (m_animateSpring) m_currentForce += force;
}

void ElementView::CancelTweens() {
    Engine::Tweens::cancelAll(object());
    transform()->setLocalScale({1, 1, 1});
}

void ElementView::ResetSpring() {
    m_springRoot->setLocalPosition({});
    m_springRoot->setLocalScale({1, 1, 1});
    m_springRoot->setLocalAngles({});
    m_currentForce = m_springVelocity = {};
}

void ElementView::OnUpdate() {
    if (!m_animateSpring || !m_gridView) return;
    const Vector2 rest;
    if (m_currentForce == rest && m_springVelocity == rest && m_springRoot->localPosition() == Vector3()) return;

    const GridView::SpringConfig& spring = m_gridView->Springs();
    // Long frames are cut to 1/60 s, as a large step could make the spring overshoot and grow. At
    // 30 frames per second it therefore moves at half speed.
    const float dt = std::min(1 / 60.f, GameTimeManager::GameGridClock()->Dt());
    const float force = m_currentForce.length();
    // Too strong a push is shortened but keeps its direction: 12 with a limit of 8 is scaled by
    // 8/12. It is added without `dt`, as a single kick.
    m_springVelocity += m_currentForce * (force > spring.maxForce ? spring.maxForce / force : 1);
    m_currentForce = {};

    const Vector3 place = m_springRoot->localPosition() + m_springVelocity * dt;
    m_springRoot->setLocalPosition(place);
    // Pulls back towards the origin and brakes. At place 0.1 and speed 1, with constant 200 and
    // damping 10, a step of 1/60 changes the speed by (-20 - 10) / 60 = -0.5.
    m_springVelocity += (place * -spring.constant - m_springVelocity * spring.damping) * dt;
    // Snaps to exact zero, which the early return above needs in order to skip later frames.
    if (place.length() < 1e-4f && m_springVelocity.length() < 1e-2f) return ResetSpring();

    // It stretches along the way it is pushed, and is squashed across.
    const auto stretch = [&spring](float way) {
        // Grows from 1 to `maxScale` and stays there. With 1.2 at distance 0.5, a way of -0.25
        // gives 1.1. The distance must be above zero.
        return Engine::mix(1.f, spring.maxScale, std::min(std::abs(way) / spring.maxScaleDistance, 1.f));
    };
    const float x = stretch(place.x), y = stretch(place.y);
    // With x = 1.2, y = 1 and a factor of 0.5, the scale becomes 1.2 by 0.9.
    m_springRoot->setLocalScale(
        {x + (1 - y) * spring.oppositeScaleFactor, y + (1 - x) * spring.oppositeScaleFactor, 1});
}

} // namespace Dunmere
