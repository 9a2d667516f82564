#pragma once

#include "client/framework/components/behaviour.h"

namespace Kesmar::UI {

// Stands for a template that several screens share, and puts a copy in its own place when it wakes.
class BlueprintPlaceholder : public Behaviour {
public:
    void OnAwake() override;

private:
    Engine::Ref<Engine::SceneObject> m_blueprint;

    BOOST_DESCRIBE_CLASS(BlueprintPlaceholder, (Behaviour), (), (), (m_blueprint))
};

// A `BlueprintPlaceholder` for templates that stand in a canvas.
class UIBlueprintPlaceholder : public Behaviour {
public:
    void OnAwake() override;

private:
    Engine::Ref<Engine::SceneObject> m_blueprint;
    bool m_replaceImmediate = true; // else it stays until the end of the frame

    BOOST_DESCRIBE_CLASS(UIBlueprintPlaceholder, (Behaviour), (), (), (m_blueprint, m_replaceImmediate))
};

} // namespace Kesmar::UI
