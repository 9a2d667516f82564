#pragma once

#include "client/common.h"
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
    Running TweenMoveToGrid(Vector3 position);

private:
    Task CoTweenMoveToGrid(Vector3 position);
    void LevelLoaded();
    void MovesUpdated(int moves) { m_label->setText(std::to_string(moves)); }

    Ref<Engine::SdfText> m_label;
    Ref<Engine::SceneObject> m_movesToBoostersTrailFx, m_movesToBoostersHitFx;

    BOOST_DESCRIBE_CLASS(MovesBar, (Kesmar::Behaviour), (), (),
                         (m_label, m_movesToBoostersTrailFx, m_movesToBoostersHitFx))
};

} // namespace Dunmere
