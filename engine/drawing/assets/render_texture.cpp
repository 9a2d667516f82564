/*
 * Lends out render textures by size. What release takes back waits in unused until temporary is
 * asked for the same width and height, and it is not cleared in between.
 */
#include "engine/drawing/assets/render_texture.h"

#include "engine/drawing/gpu/gpu.h"
#include "engine/loop/per_run.h"

#include <algorithm>

namespace Engine {

void RenderTexture::copyScreen() {
    if (Gpu* gpu = Gpu::current()) gpu->copyScreenTo(*this);
}

// Refs to plain objects do not keep them when unused assets are freed.
static PerRun<std::vector<Ref<Object>>> unused;

Ref<RenderTexture> RenderTexture::temporary(int width, int height) {
    // Empty Refs must go first, as the search asks what it finds for its size.
    std::erase_if(*unused, [](const Ref<Object>& target) { return !target; });
    const auto found = std::find_if(unused->begin(), unused->end(), [&](const Ref<Object>& target) {
        return as<RenderTexture>(target)->size() == Vector2(float(width), float(height));
    });
    if (found == unused->end()) return makeAsset<RenderTexture>("temporary", width, height);
    const auto target = as<RenderTexture>(*found);
    unused->erase(found);
    return target;
}

// Give a texture back once: if it were in the list twice, it would serve two users at a time.
void RenderTexture::release(Ref<RenderTexture> temporary) {
    if (temporary) unused->push_back(temporary);
}

} // namespace Engine
