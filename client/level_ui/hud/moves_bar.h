#pragma once

#include "client/framework/components/behaviour.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/text/text.h"

#include <memory>

namespace Dunmere {

// The moves that are left. For now they change at once.
class MovesBar : public Kesmar::Behaviour {
public:
    void OnAwake() override;

    // One of them flies to a place in the world.
    std::shared_ptr<Kesmar::Coroutine> TweenMoveToGrid(Engine::Vector3 position);

private:
    Kesmar::Task CoTweenMoveToGrid(Engine::Vector3 position);
    void LevelLoaded();
    void MovesUpdated(int moves) { m_label->setText(std::to_string(moves)); }

    Engine::Ref<Engine::SdfText> m_label;
    Engine::Ref<Engine::SceneObject> m_movesToBoostersTrailFx, m_movesToBoostersHitFx;

    BOOST_DESCRIBE_CLASS(MovesBar, (Kesmar::Behaviour), (), (),
                         (m_label, m_movesToBoostersTrailFx, m_movesToBoostersHitFx))
};

} // namespace Dunmere
