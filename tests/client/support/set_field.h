#pragma once

#include "base/fields.h"
#include "engine/objects/object.h"

#include <string_view>

// Sets a described field of a component as content would, also a private one.
template<class T, class Value> void setField(const Engine::Ref<T>& component, std::string_view field, Value value) {
    const std::size_t offset = Base::recordOf<T>().find(field)->offset;
    *reinterpret_cast<Value*>(reinterpret_cast<char*>(component.get()) + offset) = value;
}
