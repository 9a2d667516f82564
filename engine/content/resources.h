#pragma once

#include "base/function_ref.h"
#include "engine/objects/object.h"

#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class SceneObject;

// What the program finds by name in `content/resources/`: "gameConfig", "Chapters/chapter1". A name without a file
// gives none and no message.
class Resources {
public:
    static std::optional<std::string> text(std::string_view name); // text or bytes
    static Ref<SceneObject> blueprint(std::string_view name);      // a template
    template<class T> static Ref<T> asset(std::string_view name) {
        Ref<T> found;
        find(name, [&](Object* object) { return bool(found = as<T>(object)); });
        return found;
    }

    // Frees the textures, materials, meshes and sprites made by code that no Ref names any more.
    static void unloadUnused();

private:
    static void find(std::string_view name, Base::FunctionRef<bool(Object*)> take);
};

} // namespace Engine
