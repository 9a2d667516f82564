/*
 * Works out when waits on task lists, tweens and asynchronous operations are over, and holds a
 * clip at its start. Each Update settles m_isFinished, which the waiting task reads right
 * afterwards to go on or to come back later.
 */
#include "client/framework/tasks/co.h"

#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/coroutine_runner.h"

#include <algorithm>

namespace Kesmar {

void YieldWaitCoroutines::Update(Managers::Clock& clock) {
    bool haveAllFinished = true;
    for (std::size_t i = 0; i < m_coroutines->size(); ++i) { // a body that ends may change the list
        const auto task = (*m_coroutines)[i];
        if (!task) continue;
        task->Update(clock);
        haveAllFinished = haveAllFinished && task->IsFinished();
    }
    // Set once and not taken back; a list that is empty, or holds only empty entries, is over at
    // its first update.
    if (haveAllFinished) m_isFinished = true;
}

void YieldWaitTweens::Update(Managers::Clock&) {
    m_isFinished =
        std::none_of(m_tweens.begin(), m_tweens.end(), [](Engine::Tween tween) { return tween.isRunning(); });
}

void YieldWaitAsyncOperation::Update(Managers::Clock&) {
    m_isFinished = !m_operation || m_operation->isDone();
    // With a time-out of 5, control gets past here from 5 real seconds on.
    if (m_isFinished || !m_timeout || Engine::Time::real() - m_startTime < *m_timeout) return;
    if (m_onTimeout) m_onTimeout();
    m_isFinished = !m_waitForOperationEvenAfterTimeout;
}

static Task CoHideLoadingFreeze(Engine::Ref<Engine::ClipPlayer> animation, std::string clipName) {
    animation->play(clipName);
    animation->sample();
    const auto clip = animation->state(clipName);
    if (!clip) co_return;
    clip->speed = 0;
    // Speed 0 keeps the sampled pose across both yields, however long those frames take.
    co_yield nullptr;
    co_yield nullptr;
    clip->speed = 1;
}

std::shared_ptr<Coroutine> Co::HideLoadingFreeze(Engine::Ref<Engine::ClipPlayer> animation, std::string clipName) {
    const auto runner = CoroutineRunner::Instance();
    if (!runner) return nullptr;
    return RunCoroutine(runner->object(), CoHideLoadingFreeze(animation, std::move(clipName)));
}

} // namespace Kesmar
