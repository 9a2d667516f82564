#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/math/vector.h"

#include <functional>
#include <memory>

namespace Dunmere {

// A hand that shows what to do.
// TODO(first version): it is a plain picture that makes its move once.
class TutorialFinger : public Kesmar::Behaviour {
public:
    using Callback = std::function<void()>;
    using Clock = Kesmar::Managers::Clock;

    void SetClock(Clock* clock) { m_clock = clock; }
    Running Tap(float delay, Callback onTap);
    Running DoubleTap(float delay, Callback onTap) { return Tap(delay, std::move(onTap)); }
    // The callback gets the duration of the move when it begins.
    Running Swap(Vector3 endPosition, Vector2 direction, float delay, std::function<void(float)> onSwap);
    void OnFinish(Callback action) { m_onFinish = std::move(action); }

private:
    Task CoTap(float delay, Callback onTap);
    Task CoSwap(Vector3 endPosition, float delay, std::function<void(float)> onSwap);

    Clock* m_clock = nullptr;
    Callback m_onFinish;

    BOOST_DESCRIBE_CLASS(TutorialFinger, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
