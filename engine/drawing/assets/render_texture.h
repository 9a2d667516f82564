#pragma once

#include "engine/drawing/assets/texture.h"

namespace Engine {

// A texture that cameras and command lists draw to. `Texture::copyFrom` reads it.
class RenderTexture final : public Texture {
public:
    RenderTexture(int width, int height) : Texture(NoPixels(), width, height) {}

    void copyScreen(); // stretched to this size, and without waiting until it is drawn

    // One that is needed for a short time only. Given back, it serves the next one of its size.
    static Ref<RenderTexture> temporary(int width, int height);
    static void release(Ref<RenderTexture> temporary);
};

} // namespace Engine
