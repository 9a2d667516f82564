#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "engine/objects/transform.h"

namespace Dunmere {

// Where objective counters leave a piece.
class ObjectiveCounterItemSpawnPoint : public Kesmar::Behaviour {
public:
    Ref<Engine::Transform> SpawnPoint() const { return m_spawnPoint; } // none: the piece itself

private:
    Ref<Engine::Transform> m_spawnPoint;

    BOOST_DESCRIBE_CLASS(ObjectiveCounterItemSpawnPoint, (Kesmar::Behaviour), (), (), (m_spawnPoint))
};

} // namespace Dunmere
