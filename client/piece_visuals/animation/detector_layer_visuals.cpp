#include "client/piece_visuals/animation/detector_layer_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "core/board/config/piece_types.h"
#include "engine/loop/time.h"

namespace Dunmere {

void DetectorLayerVisuals::SetEdgesActive(const GridObjectEdges& edges) {
    Visuals::SetEdgesActive(edges);
    m_logicEdges = edges;
    m_edges.left->setActive(edges.left);
    m_edges.right->setActive(edges.right);
    m_edges.top->setActive(edges.top);
    m_edges.bottom->setActive(edges.bottom);
    m_corners.topLeft->setActive(edges.topLeftCorner);
    m_corners.topRight->setActive(edges.topRightCorner);
    m_corners.bottomLeft->setActive(edges.bottomLeftCorner);
    m_corners.bottomRight->setActive(edges.bottomRightCorner);
}

// An alarm that still plays leaves no light behind.
void DetectorLayerVisuals::Dispose(bool immediate) {
    for (const auto& clip : m_animator->states()) clip->setNormalisedTime(1);
    m_animator->sample();
    m_animator->stop();
    Visuals::Dispose(immediate);
}

// The time is set first: so the alarm ends at cells that it has reached already.
void DetectorLayerVisuals::DetectableCrossed() {
    const double now = Engine::Time::sinceSceneLoad();
    if (now - m_lastDetectableCrossTime < double(m_alarmCooldown)) return;
    m_lastDetectableCrossTime = now;
    m_animator->play();
    if (m_logicEdges.topLeftCorner) AudioWrappers::Core::AudioWrapper::Post("sfx/gameplay/suitcasedetector_activate");

    const auto passOn = [this](bool hasEdge, int dx, int dy) {
        if (hasEdge) return;
        const Point cell = m_view->Position();
        const auto isDetector = [](const LayerView& layer) { return layer.GetLayerType() == LayerType::Detector; };
        const auto layer = m_view->GridView()->GetGridObjectView<LayerView>(cell.x + dx, cell.y + dy, isDetector);
        if (const auto next = layer ? layer->getInChildren<DetectorLayerVisuals>() : nullptr) next->DetectableCrossed();
    };
    passOn(m_logicEdges.left, -1, 0);
    passOn(m_logicEdges.right, 1, 0);
    passOn(m_logicEdges.top, 0, 1);
    passOn(m_logicEdges.bottom, 0, -1);
}

} // namespace Dunmere
