#pragma once

#include "engine/objects/transform.h"

namespace Dunmere {

// Visuals of a piece that takes others in.
class IConsumerVisuals {
public:
    virtual ~IConsumerVisuals() = default;
    virtual Engine::Ref<Engine::Transform> TweenTarget() const = 0; // where they fly to
};

} // namespace Dunmere
