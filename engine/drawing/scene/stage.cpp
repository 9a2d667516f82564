/*
 * Draws a frame: first the cameras by rising depth, then, if there is a GPU, what lies on the
 * screen itself. For each view paint() has sort() clean the list and order it by layer, order in
 * the layer and distance, so no dead entry is left when the walk begins. All views share this one
 * list, and its order is that of the last view sorted.
 */
#include "engine/drawing/scene/stage.h"

#include "engine/device/screen.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/objects/world.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Stage& Stage::current() {
    static PerRun<Stage> stage;
    return *stage;
}

void Stage::sort(const Camera* camera) {
    // The single = is meant: what is hidden leaves the list, and m_isListed tells the drawable
    // that it is no longer in it.
    std::erase_if(drawables, [](const Ref<Drawable>& drawable) {
        return !drawable || !(drawable->m_isListed = drawable->m_isShown);
    });
    const Pose view = camera ? camera->transform()->toWorld() : Pose();
    for (const Ref<Drawable>& drawable : drawables) {
        const float distance = dot(drawable->transform()->toWorld().origin - view.origin, view.z);
        // A NaN would make the comparison below inconsistent, which std::sort does not allow, so
        // it counts as 0.
        drawable->m_distance = std::isnan(distance) ? 0 : distance;
    }
    const auto isBelow = [](const Ref<Drawable>& one, const Ref<Drawable>& other) {
        const Drawable &a = *one, &b = *other;
        if (a.m_sortingLayer != b.m_sortingLayer) return a.m_sortingLayer < b.m_sortingLayer;
        if (a.m_sortingOrder != b.m_sortingOrder) return a.m_sortingOrder < b.m_sortingOrder;
        if (a.m_distance != b.m_distance) return a.m_distance > b.m_distance;
        return World::current().standsBefore(*a.transform(), *b.transform());
    };
    if (!std::is_sorted(drawables.begin(), drawables.end(), isBelow)) { // it seldom changes from frame to frame
        std::sort(drawables.begin(), drawables.end(), isBelow);
    }
}

void Stage::paint(const Camera* camera, Painter& painter) {
    sort(camera);
    for (const Ref<Drawable>& drawable : drawables) {
        if (!drawable->isSeenBy(camera)) continue;
        painter.beginPart(*drawable);
        guarded([&] { drawable->draw(painter); }, drawable);
    }
}

void Stage::paintMasks(Painter& painter) {
    for (SpriteMask* mask : masks) mask->draw(painter);
}

void Stage::draw() {
    const auto isBefore = [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->depth < b->depth; };
    if (!std::is_sorted(cameras.begin(), cameras.end(), isBefore)) {
        // Stable, so that cameras of equal depth keep their order from frame to frame.
        std::stable_sort(cameras.begin(), cameras.end(), isBefore);
    }
    m_drawing = cameras; // a callback may switch some on or off
    for (const Ref<Camera>& camera : m_drawing) {
        if (camera) guarded([&] { camera->render(); }, camera);
    }
    if (Gpu* gpu = Gpu::current()) {
        const Vector2 pixels = Screen::size();
        gpu->setTarget(nullptr);
        gpu->clearMasks();
        // Maps pixels to the range -1 to 1 and flattens z to 0: on a width of 800, x = 400 gives
        // 400 * 2 / 800 - 1 = 0.
        gpu->batches().begin({2 / pixels.x, 0, 0, 0, 0, 2 / pixels.y, 0, 0, 0, 0, 0, 0, -1, -1, 0, 1});
        paint(nullptr, gpu->batches());
        gpu->batches().end();
    }
}

} // namespace Engine
