/*
 * Plays the roots oldest first, taking each off the queue before it runs.
 */
#include "client/playback/game_action_queue.h"

#include "client/framework/tasks/co.h"

namespace Dunmere {

Task GameActionQueue::CoRun() {
    while (!m_roots.empty()) {
        IGameAction* root = m_roots.front();
        m_roots.pop_front();
        co_yield Co::WaitOrContinue(root->Run());
    }
}

} // namespace Dunmere
