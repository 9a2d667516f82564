/*
 * Sets or tweens the alpha of sprites and skeletons through one shared walk, to which both
 * functions hand their change.
 */
#include "engine/motion/fade.h"

#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/motion/skeleton_animation.h"

#include <vector>

namespace Engine {

template<class Change> static void changeAlphas(const SceneObject& object, Change change) {
    for (const auto& sprite : object.getAllInChildren<SpriteRenderer>(See::All)) change(sprite->colour.a);
    for (const auto& figure : object.getAllInChildren<SkeletonAnimation>(See::All)) {
        change(figure->skeleton().colour.a);
        // Runs after the change, so that the mesh is built with the new alpha.
        if (!figure->enabled()) figure->lateUpdate(); // nobody else would draw it anew
    }
}

void setAlpha(Ref<SceneObject> object, float alpha) {
    changeAlphas(*object, [alpha](float& own) { own = alpha; });
}

Tween fade(Ref<SceneObject> object, float to, float seconds) {
    const auto step = [object, to, from = std::vector<float>()](float share) mutable {
        std::size_t next = 0;
        changeAlphas(*object, [&](float& alpha) {
            // The first step fills the list in the order of the walk. Later steps match by
            // position, so the walk must meet the same parts in the same order.
            if (next == from.size()) from.push_back(alpha);
            // The end is set exactly, without the rounding of mix.
            alpha = share == 1 ? to : mix(from[next], to, share);
            ++next;
        });
    };
    return Tween::value(object, 0, 1, seconds).onUpdate(step);
}

} // namespace Engine
