/*
 * Lights up the cells of a detector and the pillars at its corners when something crosses. A
 * crossing starts at one cell, which plays its clips, passes the call to its active pillars and
 * then to neighbouring cells through each side without an edge, so that it spreads over the
 * connected area within the same call. The time stored in each cell stops the spread from coming
 * back. SetEdgesActive must come before a crossing, since it supplies both the edges that bound
 * the spread and the pillars.
 */
#include "client/piece_visuals/animation/detector_layer_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/components/scene_object_pool.h"
#include "core/board/config/piece_types.h"
#include "engine/loop/time.h"

namespace Dunmere {

// At once: the last life may have ended in the middle of a light.
static void AnimateIdle(Engine::ClipPlayer& animator, const DetectorAnimations& clips) {
    animator.stop();
    animator.play(clips.idle->name());
    animator.sample();
}

static void AnimateDetectableCrossed(Engine::ClipPlayer& animator, const DetectorAnimations& clips) {
    animator.play(clips.lightAlarm->name());
    animator.queue(clips.idle->name());
}

static void AnimateTileCrossed(Engine::ClipPlayer& animator, const DetectorAnimations& clips) {
    if (animator.isPlaying(clips.lightAlarm->name())) return;
    animator.play(clips.lightValid->name());
    animator.queue(clips.idle->name());
}

static void InitEdge(Ref<Engine::SceneObject> edge, bool isActive) {
    if (edge) edge->setActive(isActive);
}

static bool IsDetectorLayerView(const LayerView& view) { return view.GetLayerType() == LayerType::Detector; }

void DetectorPillarVisuals::Init() { AnimateIdle(*m_animator, m_animations); }

void DetectorPillarVisuals::DetectableCrossed() {
    // Posted by each active pillar; the cell itself posts no sound.
    AudioWrappers::Core::AudioWrapper::Post("sfx/gameplay/suitcasedetector_activate");
    AnimateDetectableCrossed(*m_animator, m_animations);
}

void DetectorPillarVisuals::TileCrossed() { AnimateTileCrossed(*m_animator, m_animations); }

void DetectorLayerVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    Visuals::Init(view, visualsRoot, isOverlay);
    m_lastDetectableCrossTime = m_lastTileCrossTime = 0;
    if (m_animator) AnimateIdle(*m_animator, m_animations);
}

void DetectorLayerVisuals::Dispose(bool immediate) {
    // The pillars go back to the pool, so the list must be emptied too, or a later life would
    // reach pillars in use elsewhere.
    for (const auto& pillar : m_pillarVisuals) Kesmar::SceneObjectPool::Dispose(pillar->object(), true);
    m_pillarVisuals.clear();
    Visuals::Dispose(immediate);
}

void DetectorLayerVisuals::SetEdgesActive(const GridObjectEdges& edges) {
    Visuals::SetEdgesActive(edges);
    m_logicEdges = edges;
    InitEdge(m_edges.left, edges.left);
    InitEdge(m_edges.right, edges.right);
    InitEdge(m_edges.top, edges.top);
    InitEdge(m_edges.bottom, edges.bottom);

    // All off first, so a corner that is no longer one loses its pillar; it stays in the list,
    // which is why the crossings check isActive.
    for (const auto& pillar : m_pillarVisuals) pillar->object()->setActive(false);
    if (edges.topLeftCorner) CreatePillar(m_corners.topLeft);
    if (edges.topRightCorner) CreatePillar(m_corners.topRight);
    if (edges.bottomLeftCorner) CreatePillar(m_corners.bottomLeft);
    if (edges.bottomRightCorner) CreatePillar(m_corners.bottomRight);
}

void DetectorLayerVisuals::CreatePillar(Ref<Engine::Transform> parent) {
    // A pillar that SetEdgesActive has just switched off is used again here, instead of a second
    // one being put on the corner.
    Ref<DetectorPillarVisuals> pillar = parent->getInChildren<DetectorPillarVisuals>(Engine::See::All);
    if (!pillar) {
        pillar = Kesmar::SceneObjectPool::New(m_pillarBlueprint->object())->get<DetectorPillarVisuals>();
        pillar->transform()->setParent(parent, Engine::Keep::Local);
        pillar->transform()->setLocalPosition({});
        pillar->transform()->setLocalScale({1, 1, 1});
        m_pillarVisuals.push_back(pillar);
    }
    pillar->object()->setActive(true);
    pillar->Init();
}

bool DetectorLayerVisuals::IsCoolingDown(double since) const {
    // With a cooldown of 2 and a crossing at 10, a call at 11.5 is refused and one at 12 goes
    // through. The cooldown must be above 0, or two open neighbours would call each other without
    // end.
    return Engine::Time::sinceSceneLoad() - since < double(m_alarmCooldown);
}

// The time is set first: so the alarm ends at cells that it has reached already.
void DetectorLayerVisuals::DetectableCrossed() {
    // Only alarms count here, so an alarm goes through right after the light of a tile.
    if (IsCoolingDown(m_lastDetectableCrossTime)) return;
    m_lastDetectableCrossTime = Engine::Time::sinceSceneLoad();
    if (m_animator) AnimateDetectableCrossed(*m_animator, m_animations);
    for (const auto& pillar : m_pillarVisuals) {
        if (pillar->isActive()) pillar->DetectableCrossed();
    }
    Propagate(&DetectorLayerVisuals::DetectableCrossed);
}

void DetectorLayerVisuals::TileCrossed() {
    // A cell with a recent alarm also ends the spread of a tile's light.
    if (IsCoolingDown(m_lastDetectableCrossTime) || IsCoolingDown(m_lastTileCrossTime)) return;
    m_lastTileCrossTime = Engine::Time::sinceSceneLoad();
    if (m_animator) AnimateTileCrossed(*m_animator, m_animations);
    for (const auto& pillar : m_pillarVisuals) {
        if (pillar->isActive()) pillar->TileCrossed();
    }
    Propagate(&DetectorLayerVisuals::TileCrossed);
}

void DetectorLayerVisuals::Propagate(Call call) const {
    if (!m_logicEdges.left) PropagateCall(-1, 0, call);
    if (!m_logicEdges.right) PropagateCall(1, 0, call);
    if (!m_logicEdges.top) PropagateCall(0, 1, call);
    if (!m_logicEdges.bottom) PropagateCall(0, -1, call);
}

void DetectorLayerVisuals::PropagateCall(int dx, int dy, Call call) const {
    const Point cell = m_view->Position();
    const auto layer = m_view->GridView()->GetGridObjectView<LayerView>(cell.x + dx, cell.y + dy, IsDetectorLayerView);
    // The spread ends at a cell without a detector layer or without this kind of visual.
    if (const auto next = layer ? layer->GetVisual<DetectorLayerVisuals>() : nullptr) ((*next).*call)();
}

} // namespace Dunmere
