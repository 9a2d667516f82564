#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "core/board/model/grid_object_edges.h"
#include "engine/motion/clip_player.h"

namespace Dunmere {

// One cell of a detector. Its region has a rail around it with posts at its corners, and lights up as a whole when what
// it looks for crosses the rail.
class DetectorLayerVisuals : public Visuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    struct Edges {
        SceneObject left, right, top, bottom;
    };
    struct Corners {
        SceneObject topLeft, topRight, bottomLeft, bottomRight;
    };

    void Dispose(bool immediate) override;
    void SetEdgesActive(const GridObjectEdges& edges) override;
    void DetectableCrossed(); // not again at once

private:
    // Set by the template
    Ref<Engine::ClipPlayer> m_animator; // its default clip is the alarm
    Edges m_edges;
    Corners m_corners;
    float m_alarmCooldown = 0.2f;

    GridObjectEdges m_logicEdges;
    double m_lastDetectableCrossTime = 0;

    BOOST_DESCRIBE_CLASS(DetectorLayerVisuals, (Visuals), (), (), (m_animator, m_edges, m_corners, m_alarmCooldown))
};
BOOST_DESCRIBE_STRUCT(DetectorLayerVisuals::Edges, (), (left, right, top, bottom))
BOOST_DESCRIBE_STRUCT(DetectorLayerVisuals::Corners, (), (topLeft, topRight, bottomLeft, bottomRight))

} // namespace Dunmere
