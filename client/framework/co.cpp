/*
 * Decides for three kinds of wait whether they are over. Each update works out `m_isFinished`
 * afresh from the coroutines, tweens or operation that it watches.
 */
#include "client/framework/co.h"

#include <algorithm>

namespace Kesmar {

void YieldWaitCoroutines::Update(Managers::Clock& clock) {
    // Starts as true and is only lowered by a task that still runs, so an empty list is finished
    // at once.
    m_isFinished = true;
    for (std::size_t i = 0; i < m_coroutines->size(); ++i) { // a body that ends may change the list
        const auto task = (*m_coroutines)[i];
        if (!task) continue;
        task->Update(clock);
        m_isFinished = m_isFinished && task->IsFinished();
    }
}

void YieldWaitTweens::Update(Managers::Clock&) {
    m_isFinished =
        std::none_of(m_tweens.begin(), m_tweens.end(), [](Engine::Tween tween) { return tween.isRunning(); });
}

void YieldWaitAsyncOperation::Update(Managers::Clock&) {
    m_isFinished = !m_operation || m_operation->isDone();
    if (m_isFinished || !m_timeout || Engine::Time::real() - m_startTime < *m_timeout) return;
    if (m_onTimeout) m_onTimeout();
    m_isFinished = !m_waitForOperationEvenAfterTimeout;
}

} // namespace Kesmar
