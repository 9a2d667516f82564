#pragma once

#include "client/common.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/image.h"

#include <vector>

namespace Highfold {

// These give what they stand beside the alpha that a clip sets.
class AlphaControlHelperSprite : public Engine::Component {
public:
    float alpha = 1;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(AlphaControlHelperSprite, (Engine::Component), (alpha), (), ())
};
class AlphaControlHelperParticles : public Engine::Component {
public:
    float alpha = 1; // colours that change over time stay as they are
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(AlphaControlHelperParticles, (Engine::Component), (alpha), (), ())
};

// Fades all of them below its object, and images, together.
class AlphaControl : public Engine::Component {
public:
    float alpha = 0;
    void wake() override;
    void update() override;

private:
    std::vector<Ref<AlphaControlHelperSprite>> sprites;
    std::vector<Ref<AlphaControlHelperParticles>> particles;
    std::vector<Ref<Engine::Image>> images;

    BOOST_DESCRIBE_CLASS(AlphaControl, (Engine::Component), (alpha), (), ())
};

// Lets an object drift and sway about its place.
class PositionWiggle : public Engine::Component {
public:
    Ref<Engine::Transform> animatedObject;
    float magnitude = 0; // for older templates, which have one for everything
    float posMagnitude = 0, rotMagnitude = 0;
    float timeOffset = 0, speed = 0;
    bool isPosWiggling = true, isRotWiggling = false;
    bool isDeprecatedUsing = true; // `magnitude` counts
    void update() override;

private:
    float m_timer = 0;

    BOOST_DESCRIBE_CLASS(PositionWiggle, (Engine::Component),
                         (animatedObject, magnitude, posMagnitude, rotMagnitude, timeOffset, speed, isPosWiggling,
                          isRotWiggling, isDeprecatedUsing),
                         (), ())
};

// Does nothing; old templates name it.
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

// On a camera whose picture becomes a blurred background: how much it is blurred.
class PPFX : public Engine::Component {
public:
    float blurRadius = 0;
    int Radius = 0;

private:
    BOOST_DESCRIBE_CLASS(PPFX, (Engine::Component), (blurRadius, Radius), (), ())
};
