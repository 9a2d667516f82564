/*
 * Lets tweens and clips read and write different properties as plain numbers. Each constant joins
 * a getter and a setter, and the caller must pass an object of the type that they cast to. Numbers
 * beyond the size are 0 when read and ignored when written.
 */
#include "engine/motion/movable.h"

#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/graphic.h"

#include <algorithm>

namespace Engine {

// The new numbers are taken from the start of the array, not from `first`: with first = 1 and
// count = 1, {5} turns (1, 2, 3) into (1, 5, 3). `first` plus `count` must not exceed the size.
void Movable::setSome(Object& target, const Numbers& numbers, std::size_t first, std::size_t count) const {
    if (count == size) return set(target, numbers);
    // The setter takes all numbers at once, so the others are read first to keep their values.
    Numbers all = get(target);
    std::copy_n(numbers.begin(), count, all.begin() + first);
    set(target, all);
}

// A static_cast checks nothing at run time; a wrong type is undefined behaviour.
template<class T> static const T& of(const Object& target) { return static_cast<const T&>(target); }
template<class T> static T& of(Object& target) { return static_cast<T&>(target); }

static Numbers numbers(Vector3 v) { return {v.x, v.y, v.z}; }
static Numbers numbers(Vector2 v) { return {v.x, v.y}; }
static Numbers numbers(Colour c) { return {c.r, c.g, c.b, c.a}; }
static Colour colour(const Numbers& n) { return {n[0], n[1], n[2], n[3]}; }

// The member functions are template arguments, so the lambdas capture nothing and can become the
// plain function pointers that Movable holds.
template<auto get, auto set>
static constexpr Movable ofTransform = {3, [](const Object& target) { return numbers((of<Transform>(target).*get)()); },
                                        [](Object& target, const Numbers& to) {
                                            (of<Transform>(target).*set)({to[0], to[1], to[2]});
                                        }};
// A const at namespace scope is normally private to its source file; the extern declarations in
// the header make these visible elsewhere.
const Movable worldPosition = ofTransform<&Transform::position, &Transform::setPosition>;
const Movable localPosition = ofTransform<&Transform::localPosition, &Transform::setLocalPosition>;
const Movable localAngles = ofTransform<&Transform::localAngles, &Transform::setLocalAngles>;
const Movable localScale = ofTransform<&Transform::localScale, &Transform::setLocalScale>;

template<auto get, auto set>
static constexpr Movable ofRect = {2, [](const Object& target) { return numbers((of<UiRect>(target).*get)()); },
                                   [](Object& target, const Numbers& to) {
                                       (of<UiRect>(target).*set)({to[0], to[1]});
                                   }};
const Movable anchoredPosition = ofRect<&UiRect::anchoredPosition, &UiRect::setAnchoredPosition>;
const Movable sizeDelta = ofRect<&UiRect::sizeDelta, &UiRect::setSizeDelta>;

const Movable spriteColour = {
    4, [](const Object& target) { return numbers(of<SpriteRenderer>(target).colour); },
    [](Object& target, const Numbers& to) { of<SpriteRenderer>(target).colour = colour(to); }};
// Goes through the accessors of Graphic, whereas a sprite's colour is a plain field.
const Movable graphicColour = {4, [](const Object& target) { return numbers(of<Graphic>(target).colour()); },
                               [](Object& target, const Numbers& to) { of<Graphic>(target).setColour(colour(to)); }};
const Movable groupAlpha = {1, [](const Object& target) { return Numbers{of<CanvasGroup>(target).alpha}; },
                            [](Object& target, const Numbers& to) { of<CanvasGroup>(target).alpha = to[0]; }};

} // namespace Engine
