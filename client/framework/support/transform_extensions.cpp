/*
 * Helpers that place rectangles under a parent, name or clear what lies below a transform, and
 * bring a layout up to date at once.
 */
#include "client/framework/support/transform_extensions.h"

#include "engine/interface/canvas.h"
#include "engine/interface/layout.h"

using Engine::Ref;
using Engine::Transform;
using Engine::UiRect;

namespace Kesmar {
inline namespace TransformExtensions {

void SetUIParent(Ref<UiRect> rect, Ref<UiRect> parent, bool fill) {
    rect->setParent(parent);
    rect->setLocalScale({1, 1, 1});
    // The conversion to two dimensions drops the depth that the rectangle has under its new
    // parent.
    rect->setLocalPosition(Engine::Vector2(rect->localPosition()));
    // Comes last, since filling the parent replaces the placement made above.
    if (fill) FillParent(rect);
}

void FillParent(Ref<UiRect> rect) {
    rect->setAnchors({0, 0}, {1, 1});
    rect->setPivot({0.5f, 0.5f});
    rect->setOffsets({}, {});
}

// Climbs from the child and puts each name in front: "Close", then "Panel/Close". Running out of
// parents before meeting the transform means that it is no ancestor.
std::optional<std::string> FindPathToChild(Ref<Transform> transform, Ref<Transform> child) {
    std::string path;
    for (; child != transform; child = child->parent()) {
        if (!child) return {};
        path = path.empty() ? child->name() : child->name() + "/" + path;
    }
    return path;
}

void DestroyChildren(Ref<Transform> transform) {
    if (!transform) return;
    // Goes from the last to the first, so the indices still to come hold even if a destroyed child
    // leaves the list at once.
    for (int i = transform->childCount() - 1; i >= 0; --i) Engine::destroy(transform->child(i)->object());
}

void ForceRefreshLayout(Ref<UiRect> rect) {
    for (const auto& controller : rect->getAllInChildren<Engine::LayoutController>()) {
        if (!Engine::as<Engine::Component>(controller)->enabled()) continue;
        controller->arrange(Engine::Axis::Horizontal);
        controller->arrange(Engine::Axis::Vertical);
    }
    Engine::Layout::rebuildNow(*rect);
    Engine::Canvas::updateAll();
    if (const auto canvas = rect->getInParents<Engine::Canvas>()) {
        const auto root = canvas->root();
        // The camera stays the same; it is the act of setting it that counts here.
        root->setCamera(root->camera());
    }
}

} // namespace TransformExtensions
} // namespace Kesmar
