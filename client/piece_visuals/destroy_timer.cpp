/*
 * Schedules the removal of its object on a chosen clock whenever it is enabled; enabling it again
 * stops the old countdown first.
 */
#include "client/piece_visuals/destroy_timer.h"

#include "client/framework/coroutine_extensions.h"
#include "client/framework/scene_object_pool.h"

namespace Dunmere {

void DestroyTimer::OnEnable() {
    if (m_invokeCo) m_invokeCo->Stop();
    const auto dispose = [self = Engine::Ref<DestroyTimer>(this)] { self->Dispose(); };
    m_invokeCo = Kesmar::Invoke(object(), dispose, m_duration, GameTimeManager::GetClock(m_clock));
}

void DestroyTimer::Dispose() {
    // The object may have gone during the delay.
    if (!exists()) return;
    if (m_poolInsteadOfDestroy) {
        Kesmar::SceneObjectPool::Dispose(object());
    } else {
        Engine::destroy(object());
    }
}

} // namespace Dunmere
