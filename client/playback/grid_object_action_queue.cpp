/*
 * Holds an action back until it heads its object's queue, then pops it: with A and B queued, B
 * waits in a coroutine until A's own Dequeue has popped A.
 */
#include "client/playback/grid_object_action_queue.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"

#include <algorithm>

namespace Dunmere {

Running GridObjectActionQueue::Dequeue(Ref<Engine::SceneObject> host, int id, IGameAction& item) {
    Queue& queue = m_queues[id];
    if (queue.empty()) return nullptr;
    if (queue.front() != &item) return RunGameGridCoroutine(host, CoDequeue(&queue, &item));
    queue.pop_front();
    return nullptr;
}

Task GridObjectActionQueue::CoDequeue(Queue* queue, IGameAction* item) {
    while (!queue->empty() && queue->front() != item) co_yield nullptr;
    // An item that is not in the queue waits until the others have left, then pops nothing.
    if (!queue->empty()) queue->pop_front();
}

bool GridObjectActionQueue::IsEmpty() const {
    return std::all_of(m_queues.begin(), m_queues.end(), [](const auto& entry) { return entry.second.empty(); });
}

} // namespace Dunmere
