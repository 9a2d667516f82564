/*
 * Moves the object along cubic Bézier curves in a routine, one step a frame and one route after
 * the other.
 */
#include "client/piece_visuals/effects/route.h"

#include "engine/loop/time.h"

void Follow::StartMovementSequence() { Engine::start(this, GoByTheRoutes()); }

Engine::Routine Follow::GoByTheRoutes() {
    for (std::size_t i = 0; i < m_routes.size(); ++i) {
        const auto& points = m_routes[i]->ControlPoints();
        // Read once a route, so points that move later do not bend the curve under way. Each route
        // needs at least four.
        const Vector2 p0 = points.at(0)->position(), p1 = points.at(1)->position(), p2 = points.at(2)->position(),
                      p3 = points.at(3)->position();
        for (tParam = 0; tParam < 1;) {
            // At a speedModifier of 0.5 a route takes two seconds. It must be above 0, or the loop
            // never ends.
            const float t = tParam += Engine::Time::delta() * speedModifier, rest = 1 - t;
            objectPosition =
                p0 * (rest * rest * rest) + p1 * (3 * rest * rest * t) + p2 * (3 * rest * t * t) + p3 * (t * t * t);
            transform()->setPosition(objectPosition);
            co_yield Engine::NextFrame();
        }
    }
}
