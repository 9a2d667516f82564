/*
 * Keeps the active cameras sorted by depth, converts points between world, viewport and screen,
 * and renders the stage through a camera. The conversions and the view matrix share `poseOf` and
 * `halfSize`, so a change to either moves both the picture and the points computed for it.
 */
#include "engine/drawing/scene/camera.h"

#include "engine/device/screen.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/scene/stage.h"

#include <algorithm>
#include <cmath>

namespace Engine {

// What lies nearer or farther is not drawn.
constexpr float Near = 0.01f, Far = 10000;

const std::vector<Ref<Camera>>& Camera::all() { return Stage::current().cameras; }

Ref<Camera> Camera::main() {
    for (const Ref<Camera>& camera : all()) {
        const Ref<SceneObject> object = camera->object();
        if (object->tag() == "MainCamera" && object->get<Camera>()) return camera; // it is not about to be destroyed
    }
    return nullptr;
}

void Camera::enable() {
    std::vector<Ref<Camera>>& cameras = Stage::current().cameras;
    const auto isBefore = [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->depth < b->depth; };
    // Goes behind cameras of equal depth, so among equals the one enabled first draws first.
    cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), Ref(this), isBefore), this);
}
void Camera::disable() { std::erase(Stage::current().cameras, Ref(this)); }

Vector2 Camera::pixels() const { return target ? target->size() : Screen::size(); }

// Its place and its turn. A scale changes nothing.
static Pose poseOf(const Camera& camera) {
    const Pose& pose = camera.transform()->toWorld();
    // With the scale left in, the inverse would give distances in scaled units rather than those
    // of the world.
    return {normalised(pose.x), normalised(pose.y), normalised(pose.z), pose.origin};
}

Vector2 Camera::halfSize(float distance) const {
    // An orthographic camera sees the same height at any distance. With a field of view of 60
    // degrees, half the height at distance 10 is tan(30°) * 10, about 5.77.
    const float height = isOrthographic ? orthographicSize : std::tan(fieldOfView * Degrees / 2) * distance;
    return {height * aspect(), height};
}

Vector3 Camera::worldToViewport(Vector3 point) const {
    const Vector3 seen = poseOf(*this).inverse().point(point);
    const Vector2 half = halfSize(seen.z);
    // With an orthographic size of 5, a point 2.5 above the axis lands at 0.5 + 0.25 = 0.75. The z
    // stays a distance, which `viewportToWorld` needs to find the way back.
    return {seen.x / half.x / 2 + 0.5f, seen.y / half.y / 2 + 0.5f, seen.z};
}
Vector3 Camera::viewportToWorld(Vector3 point) const {
    // In perspective the half size at z 0 is zero, so every point there falls on the camera
    // itself; callers have to give a distance.
    const Vector2 half = halfSize(point.z);
    return poseOf(*this).point({(point.x * 2 - 1) * half.x, (point.y * 2 - 1) * half.y, point.z});
}
Vector3 Camera::worldToScreen(Vector3 point) const { return worldToViewport(point) * Vector3(pixels(), 1); }
Vector3 Camera::screenToWorld(Vector3 point) const {
    const Vector2 size = pixels();
    return viewportToWorld({point.x / size.x, point.y / size.y, point.z});
}

static ViewMatrix viewOf(const Camera& camera) {
    const Pose eye = poseOf(camera).inverse();
    // Distance 1 suffices for perspective, as the division by w, which is z there, scales the
    // rest.
    const Vector2 half = camera.halfSize(1);
    ViewMatrix view{};
    const Vector3 columns[] = {eye.x, eye.y, eye.z, eye.origin};
    for (std::size_t i = 0; i < 4; ++i) {
        const Vector3& from = columns[i];
        // Only the origin column carries the constant terms; the three axes are directions.
        const float one = i == 3 ? 1.f : 0.f;
        float* to = &view[i * 4];
        to[0] = from.x / half.x;
        to[1] = from.y / half.y;
        if (camera.isOrthographic) {
            to[2] = (from.z * 2 - one * (Far + Near)) / (Far - Near);
            to[3] = one;
        } else {
            // After the division by w, Near comes out as -1 and Far as 1, the same range as in the
            // orthographic case.
            to[2] = (from.z * (Far + Near) - one * 2 * Far * Near) / (Far - Near);
            to[3] = from.z;
        }
    }
    return view;
}

void Camera::render() {
    // Fires before the target is set, so a handler may render another camera without redirecting
    // this one.
    beforeRender.fire();
    if (Gpu* gpu = Gpu::current()) {
        Stage& stage = Stage::current();
        gpu->setTarget(target.get());
        if (clears) gpu->clear(background);
        gpu->clearMasks();
        Batches& batches = gpu->batches();
        batches.begin(viewOf(*this));
        // Masks are painted ahead of the items, within the same batch run and with the same view.
        batches.beginSpriteMasks();
        stage.paintMasks(batches);
        batches.endSpriteMasks();
        stage.paint(this, batches);
        batches.end();
    }
    if (target) imageReady.fire(target);
}

} // namespace Engine
