/*
 * Starts a countdown on enabling and keeps its handle, so that there is one at a time. Its end
 * leads to the same Dispose that others may call early.
 */
#include "client/piece_visuals/effects/destroy_timer.h"

#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/coroutine_extensions.h"

namespace Dunmere {

void DestroyTimer::OnEnable() {
    if (m_invokeCo) m_invokeCo->Stop();
    const auto dispose = [self = Ref<DestroyTimer>(this)] { self->Dispose(); };
    m_invokeCo = Kesmar::Invoke(object(), dispose, m_duration, GameTimeManager::GetClock(m_clock));
}

void DestroyTimer::Dispose() {
    // By then the object may already be gone.
    if (!exists()) return;
    if (m_poolInsteadOfDestroy) {
        Kesmar::SceneObjectPool::Dispose(object());
    } else {
        Engine::destroy(object());
    }
}

} // namespace Dunmere
