#pragma once

#include "client/common.h"
#include "engine/objects/scene_object.h"

// On a camera whose picture becomes a blurred background: how much it is blurred.
class PPFX : public Engine::Component {
public:
    float blurRadius = 0;
    int Radius = 0;

private:
    BOOST_DESCRIBE_CLASS(PPFX, (Engine::Component), (blurRadius, Radius), (), ())
};
