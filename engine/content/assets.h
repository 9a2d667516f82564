#pragma once

#include "base/function_ref.h"
#include "engine/content/asset.h"

#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Assets in files below `content/`, named by their path without endings: "/art/ui/coin". Each file is read when
// somebody asks for it first, and its assets stay until the run ends.
class Assets {
public:
    // The first asset of that name that `take` wants. Of a template it is asked for the root and for its components.
    // A missing file gives false, a damaged one also an error in the log.
    static bool find(std::string_view name, Base::FunctionRef<bool(Object*)> take);
    template<class T> static Ref<T> get(std::string_view name) {
        Ref<T> found;
        find(name, [&](Object* object) { return bool(found = as<T>(object)); });
        return found;
    }

    // One file may be several kinds of assets: a picture is a texture and a sprite.
    struct Kind;
    struct File {
        std::string name; // "/art/ui/coin"
        std::string path; // on the disk
        const Kind* kind;
    };
    struct Kind {
        std::string_view ending;               // ".png"
        Ref<Object> (*load)(const File& file); // or throws a std::exception that says why not
    };
    static const std::vector<Kind> kinds;

    // For assets whose files may lead back to themselves: call it before reading on.
    static void remember(const File& file, Ref<Object> asset);
};

} // namespace Engine
