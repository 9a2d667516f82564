/*
 * Returns the component of a type that an object already has, or adds one; the object must exist.
 */
#pragma once

#include "engine/objects/scene_object.h"

namespace Kesmar {
inline namespace SceneObjectExtensions {

template<class T> Engine::Ref<T> GetOrAddComponent(Engine::Ref<Engine::SceneObject> object) {
    const Engine::Ref<T> found = object->get<T>();
    return found ? found : object->add<T>();
}

} // namespace SceneObjectExtensions
} // namespace Kesmar
