/*
 * Finds what lies under a screen point by bringing the point into the plane of each enabled
 * collider's object and testing it against the box there. Hits are grouped by camera, the front
 * one first, and sorted by distance within each, so an object seen by two cameras can be listed
 * twice.
 */
#include "engine/input/box_collider.h"

#include "engine/drawing/scene/camera.h"
#include "engine/input/screen_point.h"
#include "engine/loop/per_run.h"
#include "engine/objects/transform.h"

#include <algorithm>
#include <ranges>

namespace Engine {

static PerRun<std::vector<BoxCollider*>> active;

void BoxCollider::enable() { active->push_back(this); }
void BoxCollider::disable() { std::erase(*active, this); }

void BoxCollider::cast(Vector2 point, std::vector<Ref<SceneObject>>& hits) {
    struct Hit {
        float distance;
        Ref<SceneObject> object;
    };
    std::vector<Hit> found;
    for (const Ref<Camera>& camera : std::views::reverse(Camera::all())) { // the one drawn last lies in front
        // Such a camera draws to its target, not to the screen that was touched.
        if (camera->target) continue;
        found.clear();
        // From the last enabled to the first; the stable sort keeps this order at equal distances.
        for (const BoxCollider* collider : std::views::reverse(*active)) {
            const Ref<SceneObject> object = collider->object();
            const bool isMarked = !object->get<BoxCollider>(); // for destruction
            // The shift binds tighter than the &: layer 3 tests bit 3 of the camera's layers.
            if (isMarked || !(camera->layers >> object->layer() & 1)) continue;
            const auto place = fromScreen(point, camera.get(), *object->transform());
            if (!place || !Rect{collider->offset - collider->size * 0.5f, collider->size}.contains(*place)) continue;
            found.push_back({camera->worldToViewport(object->transform()->toWorld().point(*place)).z, object});
        }
        std::ranges::stable_sort(found, {}, &Hit::distance);
        for (const Hit& hit : found) hits.push_back(hit.object);
    }
}

} // namespace Engine
