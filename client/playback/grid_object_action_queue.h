#pragma once

#include "client/common.h"
#include "client/playback/game_action.h"

#include <deque>
#include <unordered_map>

namespace Dunmere {

// Keeps the actions of one object in their order: each begins only when the one recorded before it has begun, also when
// they are started at once.
class GridObjectActionQueue {
public:
    void Enqueue(int id, IGameAction& item) { m_queues[id].push_back(&item); }
    // Just before the item plays: what it has to wait for, or none.
    Running Dequeue(Ref<Engine::SceneObject> host, int id, IGameAction& item);
    bool IsEmpty() const;
    void Clear() { m_queues.clear(); }

private:
    using Queue = std::deque<IGameAction*>;
    static Task CoDequeue(Queue* queue, IGameAction* item);

    std::unordered_map<int, Queue> m_queues;
};

} // namespace Dunmere
