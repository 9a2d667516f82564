#pragma once

#include "client/board_view/views/element_view.h"
#include "client/board_view/visuals/animated_visuals.h"
#include "client/common.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/math/random.h"

#include <deque>
#include <memory>
#include <utility>

namespace Dunmere {

// Visuals whose animations play one after the other from a queue, on the clock of the board. `TAnimation` is an
// AnimationTiming with a `ClipName`. The queue refers to these records, so they must be the visuals' own.
template<class TAnimation> class QueuedVisuals : public AnimatedVisuals {
public:
    struct QueuedAnimation {
        const TAnimation& animation;
        bool clearTracks = false; // nothing of what was played before stays
        bool hasStarted = false;
        bool hasEnded = false; // or something else has taken its place
        float delay = 0;
    };

    void Dispose(bool immediate) override {
        ClearQueue();
        m_currentAnimation = nullptr;
        AnimatedVisuals::Dispose(immediate);
    }

    // In place of the whole queue. The task lasts until the animation is over.
    Running SetAnimation(const TAnimation& animation, bool clearTracks) {
        ClearQueue();
        return QueueAnimation(animation, clearTracks);
    }

    Running QueueAnimation(const TAnimation& animation, bool clearTracks) {
        const Request request = m_animationQueue.emplace_back(
            std::make_shared<QueuedAnimation>(QueuedAnimation{.animation = animation, .clearTracks = clearTracks}));
        if (m_animationQueue.size() == 1) return PlayNextAnimation();
        return RunGameGridCoroutine(object(), CoWaitForEnd(request), "WaitAnim_" + animation.ClipName());
    }

    void ClearQueue() {
        for (const Request& request : m_animationQueue) request->hasEnded = true;
        m_animationQueue.clear();
    }

protected:
    using Request = std::shared_ptr<QueuedAnimation>;

    virtual PlayedAnimation Play(const QueuedAnimation& request) = 0; // its delay is over

    // The one begun last. While it stays the same, nothing else has been asked for and the piece has not gone.
    const Request& CurrentAnimation() const { return m_currentAnimation; }

private:
    Running PlayNextAnimation() {
        if (m_animationQueue.empty()) return nullptr;
        Request& head = m_animationQueue.front();
        if (head->hasStarted) { // it begins again as a new request, so that the task of the old one ends
            head->hasEnded = true;
            head = std::make_shared<QueuedAnimation>(
                QueuedAnimation{.animation = head->animation, .clearTracks = head->clearTracks});
        }
        return PlayAnimation(head);
    }

    Running PlayAnimation(Request request) {
        m_currentAnimation = request;
        request->hasStarted = true;
        request->delay = Engine::Random::range(request->animation.minDelay, request->animation.maxDelay);
        return RunGameGridCoroutine(object(), CoPlay(request));
    }

    // What has been replaced must neither begin, nor come back, nor begin what follows.
    Task CoPlay(Request request) {
        if (request->delay > 0) co_yield Co::Wait(request->delay);
        if (request->hasEnded) co_return;
        const PlayedAnimation played = Play(*request);
        co_yield Co::WaitOrContinue(played.task);
        if (request->hasEnded) co_return;
        request->hasEnded = true;
        m_animationQueue.pop_front();

        if (!played.shouldLoop) {
            PlayNextAnimation();
            co_return;
        }
        if (played.loopDelay > 0) co_yield Co::Wait(played.loopDelay);
        if (m_currentAnimation == request) SetAnimation(request->animation, request->clearTracks);
    }

    Task CoWaitForEnd(Request request) {
        const auto isOver = [this, request] { return request->hasEnded || !m_view->object()->isActiveSelf(); };
        co_yield Co::WaitUntil(isOver);
    }

    std::deque<Request> m_animationQueue; // the first one plays, or waits for its delay
    Request m_currentAnimation;

    BOOST_DESCRIBE_CLASS(QueuedVisuals, (AnimatedVisuals), (), (), ())
};

} // namespace Dunmere
