#pragma once

#include "base/date.h"

#include <cstdint>

namespace Engine {

struct TimeOfFrame {
    float delta = 0, unscaledDelta = 0, scale = 1;
    double scaled = 0, unscaled = 0, real = 0, sceneLoad = 0, audio = 0;
    std::int64_t frame = 0;
};

// The clocks of the engine. They stand still within a frame and move at its beginning. All in seconds.
class Time {
public:
    static float delta() { return s_now.delta; }                 // of this frame, scaled
    static float unscaledDelta() { return s_now.unscaledDelta; } // and unscaled
    static double now() { return s_now.scaled; }                 // scaled, since the start
    static double unscaledNow() { return s_now.unscaled; }       // stands still while the app is paused
    static double real() { return s_now.real; }                  // goes on while the app is paused; never jumps back
    static double sinceSceneLoad() { return s_now.scaled - s_now.sceneLoad; }
    static double audio() { return s_now.audio; }
    static std::int64_t frame() { return s_now.frame; }

    // The wall clock. The player can change it.
    static Base::Date utc();
    static Base::Date local() { return Base::Date::ofTicks((utc() + utcOffset()).ticks()); }
    static Base::TimeSpan utcOffset(); // of the device's time zone now

    // 0 stops everything that runs on scaled time.
    static float scale() { return s_now.scale; }
    static void setScale(float scale) { s_now.scale = scale; }

private:
    friend class App;
    friend class World;

    static inline TimeOfFrame s_now;
};

} // namespace Engine
