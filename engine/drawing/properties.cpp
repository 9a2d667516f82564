/*
 * Turns the names of shader inputs into numbers and reads typed values by them. The names stand in
 * one list that only grows, so an id stays valid as an index into it.
 */
#include "engine/drawing/properties.h"

#include <algorithm>
#include <deque>
#include <string>

namespace Engine {

static std::deque<std::string>& names() {
    static std::deque<std::string> all; // they never move
    return all;
}

Property::Property(std::string_view name) {
    const auto found = std::find(names().begin(), names().end(), name);
    // Taken before the name is added, because adding invalidates the iterator. For a new name this
    // is the old size, which becomes its index.
    m_id = int(found - names().begin());
    if (found == names().end()) names().emplace_back(name);
}

std::string_view Property::name() const { return names()[std::size_t(m_id)]; }

Colour Properties::colour(Property name) const {
    // Null also when the name holds a matrix or a texture; both cases read as zeros.
    const auto* value = find<Colour>(name);
    return value ? *value : Colour{0, 0, 0, 0};
}
Vector3 Properties::vector(Property name) const {
    const Colour value = colour(name);
    return {value.r, value.g, value.b};
}
Pose Properties::matrix(Property name) const {
    const auto* value = find<Pose>(name);
    return value ? *value : Pose();
}
Ref<Texture> Properties::texture(Property name) const {
    const auto* value = find<Picture>(name);
    return value ? value->texture : nullptr;
}
Vector2 Properties::textureOffset(Property name) const {
    const auto* value = find<Picture>(name);
    return value ? value->offset : Vector2();
}

} // namespace Engine
