#pragma once

#include "client/common.h"
#include "engine/interface/image.h"

#include <vector>

namespace Highfold {

// Sets the alpha of the sprite on its object, so that a clip or an `AlphaControl` can fade it.
class AlphaControlHelperSprite : public Engine::Component {
public:
    float alpha = 1;
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(AlphaControlHelperSprite, (Engine::Component), (alpha), (), ())
};

// Sets the alpha with which the particle system on its object starts new particles.
class AlphaControlHelperParticles : public Engine::Component {
public:
    float alpha = 1; // colours that change over time stay as they are
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(AlphaControlHelperParticles, (Engine::Component), (alpha), (), ())
};

// Fades all alpha helpers and images below its object together.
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

} // namespace Highfold
