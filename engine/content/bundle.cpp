/*
 * Unpacks a zip archive into memory and serves its files under "/bundles/" and its name. `load`
 * puts a finished bundle into `loadedBundles`, and `file` and `pathOfScene` search that list.
 * `find` matches short names itself but gets the assets through `Assets::find`, so they are kept
 * there and not in the bundle. That is why `unload` also makes `Assets` forget them.
 */
#include "engine/content/bundle.h"

#include "base/fields.h"
#include "base/pack/zip.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/objects/scene_object.h"

#include <algorithm>

namespace Engine {

static PerRun<std::vector<Ref<Bundle>>> loadedBundles;

// Without a slash `rfind` gives `npos`, and adding 1 wraps to 0: the whole path is the name.
static std::string_view fileNameOf(std::string_view path) { return path.substr(path.rfind('/') + 1); }

Ref<Bundle> Bundle::load(const std::string& path) {
    std::erase(*loadedBundles, nullptr); // somebody has destroyed one
    for (const Ref<Bundle>& bundle : *loadedBundles) {
        if (bundle->m_path == path) return bundle;
    }
    auto bytes = Files::read(path);
    if (!bytes) return nullptr;
    try {
        Base::Pack::ZipReader archive(std::move(*bytes));
        const std::string name = Base::fromJson<Index>(archive.read(IndexFile).value_or("{}")).name;
        if (!Files::below("", name)) throw std::runtime_error("it has no plain name");
        // The name makes the folder, so two bundles of one name would answer for the same paths.
        if (std::ranges::any_of(*loadedBundles, [&](const Ref<Bundle>& other) { return other->name() == name; })) {
            throw std::runtime_error("another bundle " + name + " is loaded");
        }
        // Unpacking comes before `makeAsset`, so an exception here leaves no half-filled bundle
        // behind.
        decltype(m_files) files;
        for (const std::string& file : archive.names()) files.emplace(file, *archive.read(file));

        const Ref<Bundle> bundle = makeAsset<Bundle>(name);
        bundle->m_path = path;
        bundle->m_files = std::move(files);
        return loadedBundles->emplace_back(bundle);
    } catch (const std::runtime_error& reason) {
        Log::error("The bundle " + path + " cannot be loaded: " + reason.what());
        return nullptr;
    }
}

void Bundle::unload(bool withObjects) {
    mustExist();
    for (const Ref<Object>& asset : Assets::forget(folder())) {
        if (withObjects && asset) destroyNow(asset);
    }
    // This comes last, since `folder()` above still needs the name. The list keeps an empty Ref,
    // which the searches skip and the next `load` erases.
    destroyNow(this);
}

void Bundle::find(std::string_view name, Base::FunctionRef<bool(Object*)> take) const {
    for (const auto& [path, bytes] : m_files) {
        const std::string_view file = fileNameOf(path);
        if (file.substr(0, file.find('.')) != name) continue;
        // "art/Crane.template.json" has 23 characters, its file name 19 and "Crane" 5. So 23 - 19
        // + 5 = 9 are kept: "art/Crane".
        if (Assets::find(folder() + path.substr(0, path.size() - file.size() + name.size()), take)) return;
    }
}

const std::string* Bundle::file(std::string_view path) {
    if (!path.starts_with(Folder)) return nullptr;
    for (const Ref<Bundle>& bundle : *loadedBundles) {
        // `folder()` ends with a slash, so "harbour" does not take the paths of "harbour2".
        if (!bundle || !path.starts_with(bundle->folder())) continue;
        const auto found = bundle->m_files.find(path.substr(bundle->folder().size()));
        // The pointer leads into the bundle and is good only while that lives.
        return found != bundle->m_files.end() ? &found->second : nullptr;
    }
    return nullptr;
}

std::optional<std::string> Bundle::pathOfScene(std::string_view name) {
    const std::string wanted = std::string(name) + ".scene.json";
    for (const Ref<Bundle>& bundle : *loadedBundles) {
        if (!bundle) continue;
        for (const auto& [path, bytes] : bundle->m_files) {
            if (fileNameOf(path) == wanted) return bundle->folder() + path;
        }
    }
    return std::nullopt;
}

std::vector<std::string> BundleManifest::dependencies(std::string_view name) const {
    const auto found = std::ranges::find(bundles, name, &Entry::name);
    return found != bundles.end() ? found->dependencies : std::vector<std::string>();
}

} // namespace Engine
