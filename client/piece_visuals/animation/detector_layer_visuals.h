#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "core/board/model/grid_object_edges.h"
#include "engine/motion/clip_player.h"

#include <vector>

namespace Dunmere {

// The clips of a detector's cell, or of a pillar. The idle follows each light.
struct DetectorAnimations {
    Ref<Engine::Clip> idle, lightValid, lightAlarm;
};
BOOST_DESCRIBE_STRUCT(DetectorAnimations, (), (idle, lightValid, lightAlarm))

// A lamp on a post, at a corner of a detector.
class DetectorPillarVisuals : public Kesmar::Behaviour {
public:
    void Init();
    void DetectableCrossed();
    void TileCrossed();

private:
    // Set by the template
    Ref<Engine::ClipPlayer> m_animator;
    DetectorAnimations m_animations;

    BOOST_DESCRIBE_CLASS(DetectorPillarVisuals, (Kesmar::Behaviour), (), (), (m_animator, m_animations))
};

// One cell of a detector. Its region has a rail around it with pillars at its corners, and lights up as a whole when
// something crosses the rail.
class DetectorLayerVisuals : public Visuals {
public:
    using Animations = DetectorAnimations;

    struct Edges {
        Ref<Engine::SceneObject> left, right, top, bottom;
    };
    struct Corners {
        Ref<Engine::Transform> topLeft, topRight, bottomLeft, bottomRight;
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void Dispose(bool immediate) override;
    void SetEdgesActive(const GridObjectEdges& edges) override;
    void DetectableCrossed(); // the alarm; not again at once
    void TileCrossed();       // the light for what is harmless; it never cuts an alarm short

private:
    using Call = void (DetectorLayerVisuals::*)();

    void CreatePillar(Ref<Engine::Transform> parent);
    bool IsCoolingDown(double since) const;
    void Propagate(Call call) const; // across the open sides
    void PropagateCall(int dx, int dy, Call call) const;

    // Set by the template
    Ref<Engine::ClipPlayer> m_animator;
    Edges m_edges;
    Corners m_corners;
    Animations m_animations;
    Ref<DetectorPillarVisuals> m_pillarBlueprint;
    float m_alarmCooldown = 0.2f;

    std::vector<Ref<DetectorPillarVisuals>> m_pillarVisuals;
    GridObjectEdges m_logicEdges;
    double m_lastDetectableCrossTime = 0;
    double m_lastTileCrossTime = 0;

    BOOST_DESCRIBE_CLASS(DetectorLayerVisuals, (Visuals), (), (),
                         (m_animator, m_edges, m_corners, m_animations, m_pillarBlueprint, m_alarmCooldown))
};
BOOST_DESCRIBE_STRUCT(DetectorLayerVisuals::Edges, (), (left, right, top, bottom))
BOOST_DESCRIBE_STRUCT(DetectorLayerVisuals::Corners, (), (topLeft, topRight, bottomLeft, bottomRight))

} // namespace Dunmere
