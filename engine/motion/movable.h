#pragma once

#include "engine/objects/object.h"

#include <array>

namespace Engine {

using Numbers = std::array<float, 4>;

// Something that tweens and clips can move: up to four numbers of an object.
struct Movable {
    std::size_t size;
    Numbers (*get)(const Object& target);
    void (*set)(Object& target, const Numbers& numbers);

    // Sets `count` of them, from the `first` one on.
    void setSome(Object& target, const Numbers& numbers, std::size_t first, std::size_t count) const;
};

extern const Movable worldPosition, localPosition, localAngles, localScale; // of a Transform
extern const Movable anchoredPosition, sizeDelta;                           // of a UiRect
extern const Movable spriteColour, graphicColour, groupAlpha;

} // namespace Engine
