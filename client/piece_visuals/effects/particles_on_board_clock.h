#pragma once

#include "engine/objects/scene_object.h"

namespace Dunmere {

// Beside a particle system: its particles keep the pace of the board, and hang in the air in a pause.
class ParticlesOnBoardClock : public Engine::Component {
public:
    void update() override;

private:
    BOOST_DESCRIBE_CLASS(ParticlesOnBoardClock, (Engine::Component), (), (), ())
};

} // namespace Dunmere
