/*
 * Tells tweens how to read and write transforms and the colours of sprites. A kind pairs a reading
 * function with a writing one, both on the same numbers in the same order. The makers for
 * transforms go from the named object or component to its owner and then to the transform, while
 * those for sprites take the sprite itself as target. Moves of a single axis use the same kind as
 * whole moves and differ only in the choice of numbers.
 */
#include "engine/drawing/sprite_renderer.h"
#include "engine/motion/tween.h"
#include "engine/objects/transform.h"

// What tweens set in the world.

namespace Engine {

using Numbers = Tweens::Numbers;

static Numbers toNumbers(Vector3 v) { return {v.x, v.y, v.z}; }

// One kind is made for each pair of member functions, which are fixed at compile time, so the
// lambdas capture nothing. The target must be a Transform, as the casts do not check it.
template<auto get, auto set> static constexpr Tweens::Kind ofTransform = {
    [](const Object& target) { return toNumbers((static_cast<const Transform&>(target).*get)()); },
    [](Object& target, const Numbers& to) {
        (static_cast<Transform&>(target).*set)({to[0], to[1], to[2]});
    }};
// References to the static kinds, so the address that a tween is given does not go away.
static constexpr auto& inWorld = ofTransform<&Transform::position, &Transform::setPosition>;
static constexpr auto& inParent = ofTransform<&Transform::localPosition, &Transform::setLocalPosition>;
static constexpr auto& ofScale = ofTransform<&Transform::localScale, &Transform::setLocalScale>;
static constexpr auto& ofAngles = ofTransform<&Transform::localAngles, &Transform::setLocalAngles>;

static constexpr Tweens::Kind ofSprite = {
    [](const Object& target) {
        const Colour& now = static_cast<const SpriteRenderer&>(target).colour;
        return Numbers{now.r, now.g, now.b, now.a};
    },
    [](Object& target, const Numbers& to) {
        static_cast<SpriteRenderer&>(target).colour = {to[0], to[1], to[2], to[3]};
    }};

// The makers for transforms go through here, which is what makes the casts in `ofTransform` hold.
static Ref<Transform> placeOf(const Ref<Object>& object) { return Tweens::ownerOf(object)->transform(); }

Tween Tween::move(Ref<Object> object, Vector3 to, float seconds) {
    return Tweens::add(placeOf(object), &inWorld, toNumbers(to), Tweens::All, seconds);
}
Tween Tween::moveX(Ref<Object> object, float to, float seconds) {
    return Tweens::add(placeOf(object), &inWorld, {to}, Tweens::First, seconds);
}
Tween Tween::moveY(Ref<Object> object, float to, float seconds) {
    // The goal stands at the place of its axis, here the second; the 0 only fills the first.
    return Tweens::add(placeOf(object), &inWorld, {0, to}, Tweens::Second, seconds);
}
Tween Tween::moveLocal(Ref<Object> object, Vector3 to, float seconds) {
    return Tweens::add(placeOf(object), &inParent, toNumbers(to), Tweens::All, seconds);
}
Tween Tween::moveLocalX(Ref<Object> object, float to, float seconds) {
    return Tweens::add(placeOf(object), &inParent, {to}, Tweens::First, seconds);
}
Tween Tween::moveLocalY(Ref<Object> object, float to, float seconds) {
    return Tweens::add(placeOf(object), &inParent, {0, to}, Tweens::Second, seconds);
}
Tween Tween::scale(Ref<Object> object, Vector3 to, float seconds) {
    return Tweens::add(placeOf(object), &ofScale, toNumbers(to), Tweens::All, seconds);
}
Tween Tween::turn(Ref<Object> object, float degrees, float seconds) {
    // Angles turn about z in the third place, so 90 degrees are given as 0, 0, 90.
    return Tweens::add(placeOf(object), &ofAngles, {0, 0, degrees}, Tweens::Third, seconds);
}
Tween Tween::colour(Ref<SpriteRenderer> sprite, Colour to, float seconds) {
    return Tweens::add(sprite, &ofSprite, {to.r, to.g, to.b, to.a}, Tweens::All, seconds);
}
Tween Tween::alpha(Ref<SpriteRenderer> sprite, float to, float seconds) {
    // Uses the kind of the whole colour, with the goal in the place of alpha.
    return Tweens::add(sprite, &ofSprite, {0, 0, 0, to}, Tweens::Fourth, seconds);
}

} // namespace Engine
