#pragma once

#include "client/framework/tasks/coroutine.h"
#include "engine/loop/async_op.h"
#include "engine/loop/time.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/skeleton_state.h"
#include "engine/motion/tween.h"

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

namespace Kesmar {

namespace UI {
class Popup;
}

// Tasks to wait for. It may hold empty entries.
using CoroutineList = std::vector<std::shared_ptr<Coroutine>>;

// No wait at all: the task goes on in the same frame.
class YieldContinue final : public Yield {
public:
    bool IsContinue() const override { return true; }
    void Update(Managers::Clock&) override { m_isFinished = true; }
};

// Waits for seconds of the task's clock, and for one frame at least.
class YieldWaitSeconds final : public Yield {
public:
    explicit YieldWaitSeconds(float delay) : m_delay(delay) {}
    bool IsContinue() const override { return false; }
    void Update(Managers::Clock& clock) override {
        m_delay -= clock.Dt();
        m_isFinished = m_delay <= 0;
    }

private:
    float m_delay;
};

// Waits for seconds of unscaled time, which no pause stops.
class YieldWaitRealtimeSeconds final : public Yield {
public:
    explicit YieldWaitRealtimeSeconds(float delay) : m_endTime(Engine::Time::unscaledNow() + double(delay)) {}
    void Update(Managers::Clock&) override { m_isFinished = Engine::Time::unscaledNow() >= m_endTime; }

private:
    double m_endTime;
};

// Waits until a function answers true, or for a time-out in the device's real seconds.
class YieldWaitUntil final : public Yield {
public:
    explicit YieldWaitUntil(std::function<bool()> func, std::optional<float> timeout = {})
        : m_func(std::move(func)), m_timeout(timeout) {}
    void Update(Managers::Clock&) override {
        if (m_func() || (m_timeout && Engine::Time::real() - m_startTime >= double(*m_timeout))) m_isFinished = true;
    }

private:
    std::function<bool()> m_func;
    std::optional<float> m_timeout;
    double m_startTime = Engine::Time::real();
};

// Waits for the end of another task. A missing one has ended.
class YieldWaitCoroutine final : public Yield {
public:
    explicit YieldWaitCoroutine(std::shared_ptr<Coroutine> coroutine) : m_coroutine(std::move(coroutine)) {}
    void Update(Managers::Clock& clock) override {
        if (m_coroutine) m_coroutine->Update(clock);
        m_isFinished = !m_coroutine || m_coroutine->IsFinished();
    }

private:
    std::shared_ptr<Coroutine> m_coroutine;
};

// Waits for the end of all tasks of a list. A borrowed list is read again at every update, so it may grow.
class YieldWaitCoroutines final : public Yield {
public:
    explicit YieldWaitCoroutines(const CoroutineList& coroutines) : m_coroutines(&coroutines) {}
    explicit YieldWaitCoroutines(CoroutineList&& coroutines)
        : m_own(std::make_unique<CoroutineList>(std::move(coroutines))), m_coroutines(m_own.get()) {}
    void Update(Managers::Clock& clock) override;

private:
    std::unique_ptr<CoroutineList> m_own;
    const CoroutineList* m_coroutines;
};

// Waits until a tween has completed or been cancelled.
class YieldWaitTween final : public Yield {
public:
    explicit YieldWaitTween(Engine::Tween tween) : m_tween(tween) {}
    void Update(Managers::Clock&) override { m_isFinished = !m_tween.isRunning(); }

private:
    Engine::Tween m_tween;
};

// Waits until none of the tweens runs any more.
class YieldWaitTweens final : public Yield {
public:
    explicit YieldWaitTweens(std::vector<Engine::Tween> tweens) : m_tweens(std::move(tweens)) {}
    void Update(Managers::Clock&) override;

private:
    std::vector<Engine::Tween> m_tweens;
};

// Waits until a clip player stands still or is destroyed.
class YieldWaitAnimation final : public Yield {
public:
    explicit YieldWaitAnimation(Engine::Ref<Engine::ClipPlayer> animator) : m_animator(animator) {}
    void Update(Managers::Clock&) override { m_isFinished = m_isFinished || !m_animator || !m_animator->isPlaying(); }

private:
    Engine::Ref<Engine::ClipPlayer> m_animator;
};

// Waits until a skeleton's animation next reaches its end: for ever if it is replaced before, not at all for an
// empty track.
class YieldWaitSkeletonAnimation final : public Yield {
public:
    explicit YieldWaitSkeletonAnimation(Engine::TrackEntry::Ptr trackEntry)
        : m_trackEntry(std::move(trackEntry)), m_completions(m_trackEntry ? m_trackEntry->completions() : 0) {}
    bool IsFinished() const override { return !m_trackEntry || m_trackEntry->completions() != m_completions; }
    void Update(Managers::Clock&) override {}

private:
    Engine::TrackEntry::Ptr m_trackEntry;
    int m_completions;
};

// Waits for the end of a load or a request, or for a time-out in real seconds.
class YieldWaitAsyncOperation final : public Yield {
public:
    explicit YieldWaitAsyncOperation(std::shared_ptr<Engine::AsyncOp> operation) : m_operation(std::move(operation)) {}
    YieldWaitAsyncOperation(std::shared_ptr<Engine::AsyncOp> operation, double timeout, std::function<void()> onTimeout,
                            bool waitForOperationEvenAfterTimeout)
        : m_operation(std::move(operation)), m_timeout(timeout), m_onTimeout(std::move(onTimeout)),
          m_waitForOperationEvenAfterTimeout(waitForOperationEvenAfterTimeout) {}
    void Update(Managers::Clock&) override;

private:
    std::shared_ptr<Engine::AsyncOp> m_operation;
    std::optional<double> m_timeout;
    double m_startTime = Engine::Time::real();
    std::function<void()> m_onTimeout;
    bool m_waitForOperationEvenAfterTimeout = false;
};

// Makes the waits of tasks: co_yield Co::Wait(0.5f);
class Co {
public:
    static YieldWaitSeconds Wait(float seconds) {
        return YieldWaitSeconds(seconds);
    } // on the task's clock; one frame at least
    static YieldWaitRealtimeSeconds WaitRealtime(float seconds) { return YieldWaitRealtimeSeconds(seconds); }

    static YieldWaitCoroutine Wait(std::shared_ptr<Coroutine> task) { return YieldWaitCoroutine(std::move(task)); }
    static YieldWaitCoroutines Wait(const CoroutineList& tasks) { return YieldWaitCoroutines(tasks); }
    static YieldWaitCoroutines Wait(CoroutineList&& tasks) { return YieldWaitCoroutines(std::move(tasks)); }

    static YieldWaitTween Wait(Engine::Tween tween) { return YieldWaitTween(tween); }
    static YieldWaitTweens Wait(std::vector<Engine::Tween> tweens) { return YieldWaitTweens(std::move(tweens)); }

    static YieldWaitAnimation Wait(Engine::Ref<Engine::ClipPlayer> animation) { return YieldWaitAnimation(animation); }
    static YieldWaitSkeletonAnimation Wait(Engine::TrackEntry::Ptr trackEntry) {
        return YieldWaitSkeletonAnimation(std::move(trackEntry));
    }
    // A task that shows the first frame of a clip until the frames that loaded it are over, and then plays on.
    static std::shared_ptr<Coroutine> HideLoadingFreeze(Engine::Ref<Engine::ClipPlayer> animation,
                                                        std::string clipName);

    static YieldWaitAsyncOperation Wait(std::shared_ptr<Engine::AsyncOp> operation) {
        return YieldWaitAsyncOperation(std::move(operation));
    }
    // With the last flag set, the callback comes again with each frame until the operation has ended.
    static YieldWaitAsyncOperation Wait(std::shared_ptr<Engine::AsyncOp> operation, double timeout,
                                        std::function<void()> onTimeout, bool waitForOperationEvenAfterTimeout) {
        return YieldWaitAsyncOperation(std::move(operation), timeout, std::move(onTimeout),
                                       waitForOperationEvenAfterTimeout);
    }

    template<class Predicate>
    static YieldWaitUntil WaitUntil(Predicate&& predicate, std::optional<float> timeout = {}) {
        static_assert(std::is_lvalue_reference_v<Predicate> || std::is_trivially_destructible_v<Predicate>,
                      "GCC 12 would destroy what the function holds twice: name the function in the line before");
        return YieldWaitUntil(std::forward<Predicate>(predicate), timeout);
    }

    static YieldWaitUntil Wait(Engine::Ref<UI::Popup> popup) { // until it is destroyed
        return YieldWaitUntil([popup] { return !popup; });
    }

    // Goes on in the same frame when the wait is over or missing.
    static std::shared_ptr<Yield> WaitOrContinue(std::shared_ptr<Yield> wait) {
        return wait && !wait->IsFinished() ? std::move(wait) : std::make_shared<YieldContinue>();
    }
};

} // namespace Kesmar
