#pragma once

#include "base/function_ref.h"
#include "engine/content/asset.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Assets in files below `content/`, named by their path without endings: "/art/ui/coin". Each file is read when
// somebody asks for it first, and its assets stay until the run ends, or until their bundle is unloaded.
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
        std::string path; // on the disk or in a bundle: see `read`
        const Kind* kind;
    };
    struct Kind {
        std::string_view ending;               // ".png"
        Ref<Object> (*load)(const File& file); // or throws a std::exception that says why not
    };
    static const std::vector<Kind> kinds;

    // For assets whose files may lead back to themselves: call it before reading on.
    static void remember(const File& file, Ref<Object> asset);
    // The assets whose names begin so. They go on living, and the next who asks gets new ones.
    static std::vector<Ref<Object>> forget(std::string_view folder);

    static std::optional<std::string> read(const std::string& path); // a file of a loaded bundle, or of the disk
};

} // namespace Engine
