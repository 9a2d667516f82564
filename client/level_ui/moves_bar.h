#pragma once

#include "client/framework/behaviour.h"
#include "engine/text/text.h"

#include <memory>

namespace Kesmar {
class Coroutine;
}

namespace Dunmere {

// The moves that are left. For now they change at once, and none flies to the board.
class MovesBar : public Kesmar::Behaviour {
public:
    void OnAwake() override;

    // Shows how one of them goes to a place in the world.
    std::shared_ptr<Kesmar::Coroutine> TweenMoveToGrid(Engine::Vector3 position);

private:
    void LevelLoaded();
    void MovesUpdated(int moves) { m_label->setText(std::to_string(moves)); }

    Engine::Ref<Engine::SdfText> m_label;

    BOOST_DESCRIBE_CLASS(MovesBar, (Kesmar::Behaviour), (), (), (m_label))
};

} // namespace Dunmere
