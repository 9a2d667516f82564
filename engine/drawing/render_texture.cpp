/*
 * Lends out textures by exact size: a released one goes into a list, from which the next request
 * for the same width and height takes it, and a new one is made only when none fits.
 */
#include "engine/drawing/render_texture.h"

#include "engine/loop/per_run.h"

#include <algorithm>

namespace Engine {

static PerRun<std::vector<Ref<RenderTexture>>> unused;

Ref<RenderTexture> RenderTexture::temporary(int width, int height) {
    const auto found = std::find_if(unused->begin(), unused->end(), [&](const Ref<RenderTexture>& target) {
        return target && target->width() == width && target->height() == height;
    });
    if (found == unused->end()) return makeAsset<RenderTexture>("temporary", width, height);
    // Copied first, since erasing destroys the entry that `found` points to.
    const Ref<RenderTexture> target = *found;
    unused->erase(found);
    return target;
}

void RenderTexture::release(Ref<RenderTexture> temporary) { unused->push_back(temporary); }

} // namespace Engine
