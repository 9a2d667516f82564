#pragma once

#include "engine/math/rect.h"

namespace Engine {

enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// The screen, or the window that stands for it. Pixels count from the lower left.
class Screen {
public:
    static int width() { return int(s_size.x); }
    static int height() { return int(s_size.y); }
    static Vector2 size() { return s_size; }
    static Rect safeArea() { return s_safeArea; } // not covered by notches or round corners
    static Orientation orientation() {
        return s_size.x >= s_size.y ? Orientation::LandscapeLeft : Orientation::Portrait;
    }

    // The device or a test says it.
    static void set(Vector2 size) { set(size, {{}, size}); }
    static void set(Vector2 size, Rect safeArea) {
        s_size = size;
        s_safeArea = safeArea;
    }

    static inline int frameRate = 60;       // wanted
    static inline float sleepTimeout = 180; // seconds without a touch until the screen goes dark; 0: the device's own

private:
    static inline Vector2 s_size{1334, 750};
    static inline Rect s_safeArea{{}, {1334, 750}};
};

} // namespace Engine
