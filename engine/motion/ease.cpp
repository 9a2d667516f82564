/*
 * Maps a share of the time to a share of the way with functions that keep no state. Some curves
 * are written once as a slow beginning, and out and inOut mirror them for the slow endings; others
 * have their own formula in the switch. The ends are settled before the switch, so the formulas
 * only see times between 0 and 1.
 */
#include "engine/motion/ease.h"

#include <cmath>
#include <numbers>

namespace Engine {

constexpr float Pi = std::numbers::pi_v<float>;

// Falls below 0 before it rises: t = 0.5 gives 0.25 * (1.35079 - 1.70158), about -0.088.
static float back(float t, float overshoot = 1.70158f) { return t * t * ((overshoot + 1) * t - overshoot); }

// Four parabolas of the same steepness, each moved to its own middle and raised by its floor so
// that they join. At t = 1 the last gives 7.5625 * (0.125 / 2.75)² + 0.984375 = 1.
static float outBounce(float t) {
    constexpr float Height = 7.5625f, Part = 1 / 2.75f;
    if (t < Part) return Height * t * t;
    const float middle = t < 2 * Part ? 1.5f : t < 2.5f * Part ? 2.25f : 2.625f;
    const float floor = t < 2 * Part ? 0.75f : t < 2.5f * Part ? 0.9375f : 0.984375f;
    t -= middle * Part;
    return Height * t * t + floor;
}

// An ease that begins slowly, run backwards, and forwards and then backwards.
template<class In> static float out(float t, In in) { return 1 - in(1 - t); }
// Both halves run at double speed over half the way. With quad, t = 0.75 gives 1 - in(0.5) / 2 =
// 0.875.
template<class In> static float inOut(float t, In in) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

float eased(Ease ease, float t) {
    const auto sine = [](float x) { return 1 - std::cos(x * Pi / 2); };
    const auto quad = [](float x) { return x * x; };
    const auto cubic = [](float x) { return x * x * x; };

    // Written as a negation so that NaN gives 0 too.
    if (!(t > 0)) return 0;
    if (t >= 1) return ease == Ease::Punch ? 0.f : 1.f;
    switch (ease) {
    case Ease::Linear:
        return t;
    case Ease::InSine:
        return sine(t);
    case Ease::OutSine:
        return out(t, sine);
    case Ease::InOutSine:
        return (1 - std::cos(t * Pi)) / 2;
    case Ease::InQuad:
        return quad(t);
    case Ease::OutQuad:
        return out(t, quad);
    case Ease::InOutQuad:
        return inOut(t, quad);
    case Ease::InCubic:
        return cubic(t);
    case Ease::OutCubic:
        return out(t, cubic);
    case Ease::InOutCubic:
        return inOut(t, cubic);
    case Ease::InBack:
        return back(t);
    case Ease::OutBack:
        return out(t, [](float x) { return back(x); });
    case Ease::InOutBack:
        return inOut(t, [](float x) { return back(x, 2.5949095f); });
    case Ease::OutElastic:
        return 1 + std::exp2(-10 * t) * std::sin((10 * t - 0.75f) * Pi * 2 / 3);
    case Ease::InOutBounce:
        // inOut wants a slow beginning, so the bounce is turned round first.
        return inOut(t, [](float x) { return 1 - outBounce(1 - x); });
    case Ease::Punch:
        return 1.342f * cubic(1 - t) * std::sin(5 * Pi * t);
    }
    return t;
}

} // namespace Engine
