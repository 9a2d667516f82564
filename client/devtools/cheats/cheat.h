#pragma once

#include "client/framework/components/behaviour.h"

namespace Dunmere {

// Base of the components that only developers get. In a build without cheats such a component removes itself, or its
// whole object, as soon as it wakes.
class Cheat : public Kesmar::Behaviour {
public:
    enum class Scope : int { Component = 0, SceneObject = 1 }; // what is removed

    // For pictures and tests: from now on no developer's object comes, while the cheats themselves work on.
    static void LeaveOutObjects();

    // Before a change of scene that no player could ask for. Popups and lessons would outlast the scene that they need.
    static void LeaveScene();

    Scope CheatScope() const { return m_scope; }
    void OnAwake() override;

private:
    Scope m_scope = Scope::Component;

    BOOST_DESCRIBE_CLASS(Cheat, (Kesmar::Behaviour), (), (), (m_scope))
};
BOOST_DESCRIBE_ENUM(Cheat::Scope, Component, SceneObject)

} // namespace Dunmere

namespace Kesmar::UI {

// Its object exists only in builds with cheats.
class CheatsVisibilityTag : public Engine::Component {
    void start() override;

    BOOST_DESCRIBE_CLASS(CheatsVisibilityTag, (Engine::Component), (), (), ())
};

} // namespace Kesmar::UI
