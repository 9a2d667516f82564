#pragma once

#include "client/common.h"
#include "engine/drawing/assets/material.h"
#include "engine/drawing/scene/camera.h"

namespace Highfold {

// Lets an object drift and sway about its place.
class PositionWiggle : public Engine::Component {
public:
    Ref<Engine::Transform> animatedObject;
    float magnitude = 0;
    float posMagnitude = 0, rotMagnitude = 0;
    float timeOffset = 0, speed = 0;
    bool isPosWiggling = true, isRotWiggling = false;
    bool isDeprecatedUsing = true; // `magnitude` counts, and not `posMagnitude`
    void update() override;

private:
    float m_timer = 0;

    BOOST_DESCRIBE_CLASS(PositionWiggle, (Engine::Component),
                         (animatedObject, magnitude, posMagnitude, rotMagnitude, timeOffset, speed, isPosWiggling,
                          isRotWiggling, isDeprecatedUsing),
                         (), ())
};

// Has no behaviour. Templates may name it.
class NaNRemoval : public Engine::Component {
    BOOST_DESCRIBE_CLASS(NaNRemoval, (Engine::Component), (), (), ())
};

} // namespace Highfold

// Tells a material where its object is.
class PosSender : public Engine::Component {
public:
    Ref<Engine::Material> mat;
    void lateUpdate() override;

private:
    BOOST_DESCRIBE_CLASS(PosSender, (Engine::Component), (mat), (), ())
};

// Keeps its object in the middle of what a camera sees.
class AlignToCamera : public Engine::Component {
public:
    Ref<Engine::Camera> cam;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(AlignToCamera, (Engine::Component), (cam), (), ())
};
