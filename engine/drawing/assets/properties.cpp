/*
 * Keeps values for shaders by name, and reads and writes them as JSON. A Property is an index into
 * one list of names, so that comparing two takes no look at the text. Properties holds at most one
 * value for a name; setting another kind replaces it, and asking for another kind gives the same
 * as a name that was not set.
 */
#include "engine/drawing/assets/properties.h"

#include <algorithm>
#include <deque>
#include <string>

namespace Engine {

// Made at the first call, so that a Property can also be made while statics are initialised.
static std::deque<std::string>& names() {
    static std::deque<std::string> all; // they never move
    return all;
}

// Searches the list from the start; a new name goes to its end, so after three names it gets 3.
Property::Property(std::string_view name) {
    const auto found = std::find(names().begin(), names().end(), name);
    m_id = int(found - names().begin());
    if (found == names().end()) names().emplace_back(name);
}

std::string_view Property::name() const { return names()[std::size_t(m_id)]; }

// A Pose or a texture under this name also reads as 0.
Colour Properties::colour(Property name) const {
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
    const auto* value = find<PropertyValue::Picture>(name);
    return value ? value->texture : nullptr;
}
Vector2 Properties::textureOffset(Property name) const {
    const auto* value = find<PropertyValue::Picture>(name);
    return value ? value->offset : Vector2();
}

} // namespace Engine

namespace Base {

using Values = std::vector<Engine::PropertyValue>;

// The kind follows from the form of the member. The old values are replaced at the end, so they
// stay if a member throws.
void CustomField<Values>::read(Values& values, JsonView json) {
    Engine::Properties properties;
    for (const JsonView member : json) {
        const Engine::Property name = member.key();
        if (member.isNumber()) {
            properties.set(name, member.real32());
        } else if (member.isList()) {
            Engine::Vector3 vector;
            Base::read(vector, member);
            properties.set(name, vector);
        } else if (member.text().starts_with('#')) {
            Engine::Colour colour;
            Base::read(colour, member);
            properties.set(name, colour);
        } else {
            Engine::Ref<Engine::Texture> texture;
            Base::read(texture, member);
            properties.set(name, texture);
        }
    }
    values = std::move(properties.m_values);
}

void CustomField<Values>::write(const Values& values, JsonWriter& json) {
    json.beginObject();
    for (const Engine::PropertyValue& value : values) {
        json.key(value.name.name());
        if (const auto* colour = std::get_if<Engine::Colour>(&value.value)) {
            // Numbers and vectors come here too: 3 stands as 3, 0, 0, 0. The four floats must lie
            // side by side in Colour.
            Engine::Content::writeNumbers(json, &colour->r, 4);
        } else if (const auto* picture = std::get_if<Engine::PropertyValue::Picture>(&value.value)) {
            json.text(picture->texture ? picture->texture->name() : "");
        } else {
            json.null();
        }
    }
    json.endObject();
}

} // namespace Base
