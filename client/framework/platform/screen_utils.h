#pragma once

#include "engine/device/screen.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

// How the screen differs from the one for which the interface is made.
struct ScreenUtils {
    static constexpr float REFERENCE_WIDTH = 1334, REFERENCE_HEIGHT = 750;
    static constexpr float ReferenceAspectRatio = REFERENCE_WIDTH / REFERENCE_HEIGHT;

    static float AspectRatio() { return float(Engine::Screen::width()) / float(Engine::Screen::height()); }
    static float CorrectedHeight() { // of the interface, when its width is the reference
        return AspectRatio() < ReferenceAspectRatio ? std::ceil(REFERENCE_WIDTH / AspectRatio()) : REFERENCE_HEIGHT;
    }
    static float AspectRatioCorrectionX() { return AspectRatio() / ReferenceAspectRatio; }
    static float ExpandAspectRatioCorrectionX() { return std::max(1.f, AspectRatioCorrectionX()); }
};

} // namespace Dunmere
