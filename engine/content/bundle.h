#pragma once

#include "base/function_ref.h"
#include "engine/content/asset.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// A folder of `content/bundles/` in one file, which can be delivered, loaded and unloaded by itself. While it is loaded
// its assets have the names that they have in the content, "/bundles/harbour/Crane", and `Scenes` knows its scenes.
// It holds data only.
class Bundle final : public Asset {
public:
    static constexpr std::string_view Folder = "/bundles/";      // with which the names of all its assets begin
    static constexpr std::string_view IndexFile = "bundle.json"; // inside the archive

    // What the archive says about itself.
    struct Index {
        std::string name;
    };

    // None when there is no such file, and with an error in the log when it is damaged or another bundle of its name is
    // loaded. A file that is loaded already gives the same bundle again.
    static Ref<Bundle> load(const std::string& path);
    // Afterwards every Ref to the bundle is none, and `withObjects` every Ref to an asset of it.
    void unload(bool withObjects);

    // By the name of its file, without folders and endings.
    template<class T> Ref<T> asset(std::string_view name) const {
        Ref<T> found;
        find(name, [&](Object* object) { return bool(found = as<T>(object)); });
        return found;
    }

    // Files of the loaded bundles, by their paths: "/bundles/harbour/Crane.png". Null when there is none.
    static const std::string* file(std::string_view path);
    static std::optional<std::string> pathOfScene(std::string_view name);

private:
    void find(std::string_view name, Base::FunctionRef<bool(Object*)> take) const;
    std::string folder() const { return std::string(Folder) + name() + '/'; }

    std::string m_path;
    std::map<std::string, std::string, std::less<>> m_files; // unpacked, so that damage shows when it is loaded
};
BOOST_DESCRIBE_STRUCT(Bundle::Index, (), (name))

// All bundles of a build with their hashes, and which of them each needs. It lies in a bundle of its own.
class BundleManifest final : public DataAsset {
public:
    static constexpr std::string_view AssetName = "AssetBundleManifest";

    struct Entry {
        std::string name;
        std::string hash;                      // 32 hexadecimal digits
        std::vector<std::string> dependencies; // also those of its dependencies
    };
    std::vector<Entry> bundles;

    std::vector<std::string> dependencies(std::string_view name) const; // none for an unknown one

private:
    BOOST_DESCRIBE_CLASS(BundleManifest, (DataAsset), (bundles), (), ())
};
BOOST_DESCRIBE_STRUCT(BundleManifest::Entry, (), (name, hash, dependencies))

} // namespace Engine
