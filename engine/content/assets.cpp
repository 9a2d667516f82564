/*
 * Loads assets by name at the first request and keeps them in the table `all`, by name and then by
 * kind. `find` goes through `kinds` in order and lets the caller choose, `load` asks the table
 * before it turns to a file, and `remember` fills it. `forget` takes entries out again, after
 * which the next request reads the file anew.
 */
#include "engine/content/assets.h"

#include "engine/content/bundle.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/objects/world.h"

#include <algorithm>
#include <unordered_map>

namespace Engine {

namespace {
struct Loaded {
    const Assets::Kind* kind;
    Ref<Object> asset;     // none when the file is damaged
    Life::CountedName use; // it is never unused
};
PerRun<std::unordered_map<std::string, std::vector<Loaded>>> all;
} // namespace

// The pointer leads into a vector, so it is good only until another entry is added under that name
// or the name is forgotten.
static const Loaded* findLoaded(const std::string& name, const Assets::Kind& kind) {
    const std::vector<Loaded>& loaded = (*all)[name];
    const auto found = std::find_if(loaded.begin(), loaded.end(), [&](const Loaded& one) { return one.kind == &kind; });
    return found == loaded.end() ? nullptr : &*found;
}

void Assets::remember(const File& file, Ref<Object> asset) {
    // The first entry wins. A loader may have remembered its asset before it read on, and then the
    // call at the end of `load` changes nothing.
    if (!findLoaded(file.name, *file.kind))
        (*all)[file.name].push_back({file.kind, asset, asset ? nameOf(asset.get()) : Life::Name()});
}

// A damaged file can have left a null here, so callers test each Ref.
std::vector<Ref<Object>> Assets::forget(std::string_view folder) {
    std::vector<Ref<Object>> assets;
    std::erase_if(*all, [&](const auto& entry) {
        if (!entry.first.starts_with(folder)) return false;
        for (const Loaded& loaded : entry.second) assets.push_back(loaded.asset);
        return true;
    });
    return assets;
}

std::optional<std::string> Assets::read(const std::string& path) {
    const std::string* bundled = Bundle::file(path);
    return bundled ? *bundled : Files::read(path);
}

static Ref<Object> load(const std::string& name, const Assets::Kind& kind) {
    if (const Loaded* loaded = findLoaded(name, kind)) return loaded->asset;
    const bool isBundled = name.starts_with(Bundle::Folder);
    const Assets::File file{name, (isBundled ? "" : Folders::content()) + name + std::string(kind.ending), &kind};
    // A missing file is not remembered: it is looked for again at the next request.
    if (isBundled ? !Bundle::file(file.path) : !Files::exists(file.path)) return nullptr;
    Ref<Object> asset;
    try {
        asset = kind.load(file);
    } catch (const std::exception& reason) {
        Log::error(file.path + ": " + reason.what());
    }
    Assets::remember(file, asset);
    return asset;
}

bool Assets::find(std::string_view name, Base::FunctionRef<bool(Object*)> take) {
    if (name.find("..") != name.npos) return false; // names stay below the folder
    for (const Kind& kind : kinds) {
        const Ref<Object> asset = load(std::string(name), kind);
        if (!asset) continue;
        if (take(asset.get())) return true;
        const auto tree = as<SceneObject>(asset);
        if (!tree) continue;
        for (const Ref<Component>& component : tree->getAll<Component>()) {
            if (take(component.get())) return true;
        }
    }
    return false;
}

} // namespace Engine
