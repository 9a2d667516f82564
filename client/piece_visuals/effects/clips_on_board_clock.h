#pragma once

#include "engine/objects/scene_object.h"

namespace Dunmere {

// Beside a clip player or an animator: its clips keep the pace of the board, and stand still in a pause.
class ClipsOnBoardClock : public Engine::Component {
public:
    float speed = 1;

    void update() override;

private:
    BOOST_DESCRIBE_CLASS(ClipsOnBoardClock, (Engine::Component), (), (), ())
};

} // namespace Dunmere
