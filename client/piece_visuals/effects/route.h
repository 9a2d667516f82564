#pragma once

#include "client/common.h"
#include "engine/loop/routine.h"
#include "engine/objects/transform.h"

#include <vector>

// A curve in the plane between the first and the last of four points.
class Route : public Engine::Component {
public:
    const std::vector<Ref<Engine::Transform>>& ControlPoints() const { return m_controlPoints; }

private:
    std::vector<Ref<Engine::Transform>> m_controlPoints;

    BOOST_DESCRIBE_CLASS(Route, (Engine::Component), (), (), (m_controlPoints))
};

// Goes along one route after the other.
class Follow : public Engine::Component {
public:
    float speedModifier = 0; // routes a second
    void StartMovementSequence();

private:
    Engine::Routine GoByTheRoutes();

    std::vector<Ref<Route>> m_routes;
    float tParam = 0; // the share of the route that it has gone
    Vector2 objectPosition;

    BOOST_DESCRIBE_CLASS(Follow, (Engine::Component), (speedModifier, StartMovementSequence), (), (m_routes))
};
