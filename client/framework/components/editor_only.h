#pragma once

#include "client/framework/components/behaviour.h"

namespace Kesmar {

// Marks an object that only those see who make a scene. The game destroys it.
class EditorOnly : public Behaviour {
public:
    void OnAwake() override {
        Behaviour::OnAwake();
        Engine::destroy(object());
    }

private:
    BOOST_DESCRIBE_CLASS(EditorOnly, (Behaviour), (), (), ())
};

} // namespace Kesmar
