/*
 * Tells tweens how to read and write the numbers of things in a canvas: anchored positions,
 * colours of graphics and the alpha of groups. Each kind is a pair of functions without state, one
 * that reads and one that writes, and the makers below join a kind with a target, a goal and a
 * choice of numbers. The kinds cast their target unchecked, so a maker must pair each with an
 * object of its class.
 */
#include "engine/interface/graphic.h"
#include "engine/motion/tween.h"

// What tweens set in a canvas.

namespace Engine {

using Numbers = Tweens::Numbers;

// Static, as are the other kinds, because tweens are given its address.
static constexpr Tweens::Kind inAnchors = {[](const Object& target) {
                                               const Vector2 now =
                                                   static_cast<const UiRect&>(target).anchoredPosition();
                                               return Numbers{now.x, now.y};
                                           },
                                           [](Object& target, const Numbers& to) {
                                               static_cast<UiRect&>(target).setAnchoredPosition({to[0], to[1]});
                                           }};

// Reading and writing must keep the same order, with alpha in fourth place.
static constexpr Tweens::Kind ofGraphic = {[](const Object& target) {
                                               const Colour now = static_cast<const Graphic&>(target).colour();
                                               return Numbers{now.r, now.g, now.b, now.a};
                                           },
                                           [](Object& target, const Numbers& to) {
                                               static_cast<Graphic&>(target).setColour({to[0], to[1], to[2], to[3]});
                                           }};

static constexpr Tweens::Kind ofGroup = {
    [](const Object& target) { return Numbers{static_cast<const CanvasGroup&>(target).alpha}; },
    [](Object& target, const Numbers& to) { static_cast<CanvasGroup&>(target).alpha = to[0]; }};

Tween Tween::moveAnchored(Ref<Object> object, Vector2 to, float seconds) {
    // The anchors belong to the rectangle, so the transform of the owner is turned into one before
    // `inAnchors` casts it.
    const auto rect = as<UiRect>(Tweens::ownerOf(object)->transform());
    return Tweens::add(rect, &inAnchors, {to.x, to.y}, Tweens::All, seconds);
}
Tween Tween::colour(Ref<Graphic> graphic, Colour to, float seconds) {
    return Tweens::add(graphic, &ofGraphic, {to.r, to.g, to.b, to.a}, Tweens::All, seconds);
}
Tween Tween::alpha(Ref<Graphic> graphic, float to, float seconds) {
    // The goal stands in the place that `Fourth` names; the zeros only fill the places before it.
    return Tweens::add(graphic, &ofGraphic, {0, 0, 0, to}, Tweens::Fourth, seconds);
}
Tween Tween::alpha(Ref<CanvasGroup> group, float to, float seconds) {
    return Tweens::add(group, &ofGroup, {to}, Tweens::All, seconds);
}

} // namespace Engine
