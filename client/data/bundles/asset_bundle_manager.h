#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "engine/content/bundle.h"
#include "engine/objects/event.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Kesmar {

class AssetBundleDownloader;
class IAssetBundlePolicy;

// Loads bundles with their dependencies and keeps them. A downloaded copy goes before the one that ships.
class AssetBundleManager : public SingletonBehaviour<AssetBundleManager, SingletonScopeGame> {
public:
    static constexpr const char* INCLUDED_ASSET_BUNDLES_RESOURCE = "IncludedAssetBundles";
    static constexpr const char* INCLUDED_ASSET_BUNDLES_FILE_NAME = "IncludedAssetBundles.json";

    using Names = std::vector<std::string>; // each once

    struct LoadedAssetBundle {
        Ref<Engine::Bundle> assetBundle;
    };
    using Loaded = std::optional<LoadedAssetBundle>;
    using AssetBundleLoadedDelegate = Engine::Event<LoadedAssetBundle>::Listener;

    // The resource that says which bundles ship.
    struct IncludedBundles {
        Names included;
    };

    // Fires for each bundle that was not loaded before, and for a bundle before its dependencies are loaded.
    Engine::Event<LoadedAssetBundle> OnAssetBundleLoaded;

    static Ref<AssetBundleDownloader> Downloader() { return Instance()->m_downloader; }
    static Ref<IAssetBundlePolicy> BundlePolicy() { return Instance()->m_bundlePolicy; }
    static std::string ShippedFolder();
    static bool HasAssetBundles() { return true; }

    void OnAwake() override;
    void OnStart() override;

    Ref<Engine::BundleManifest> Manifest() const { return m_manifest; }
    bool LoadManifest();
    void LoadManifestFromPath(const std::string& path);
    std::string GetManifestAssetBundleName() const;

    // A manifest may name a bundle with its hash. The loads translate a plain name; the next three take it as it is.
    std::string GetAssetBundleNameWithHash(const std::string& name) const;
    Names GetAssetBundleDependencies(const std::string& name) const;
    bool IsAssetBundleIncluded(const std::string& name) const; // whether it ships with all that it needs
    void UnloadBundle(const std::string& name, bool unloadAllLoadedObjects);
    void DebugUnloadAllBundles();

    Loaded LoadAssetBundle(const std::string& name);
    Loaded LoadAssetBundleWithoutDependencies(const std::string& name);
    static Loaded LoadAssetBundleFromPath(const std::string& path); // deletes a downloaded file that is broken

    Names GetAllFilesToDownload(bool excludeDownloaded) const;
    Names GetUpdatedIncludedFilesToDownload(bool excludeDownloaded) const;
    Names GetAllFilesToDownloadOrUpdate() const;

private:
    void LoadIncludedBundles();
    bool LoadManifestOrWarn();
    Names BundlesWhere(Base::FunctionRef<bool(const std::string&)> isWanted) const;

    Names m_preload;
    Ref<Engine::BundleManifest> m_manifest;
    std::map<std::string, LoadedAssetBundle> m_loadedAssetBundles;
    std::map<std::string, std::string> m_nameToHashedName;
    std::set<std::string> m_includedBundles;
    std::string m_internalBundlesPath;
    Ref<AssetBundleDownloader> m_downloader;
    Ref<IAssetBundlePolicy> m_bundlePolicy;

    BOOST_DESCRIBE_CLASS(AssetBundleManager, (Behaviour), (), (), (m_preload))
};
BOOST_DESCRIBE_STRUCT(AssetBundleManager::IncludedBundles, (), (included))

} // namespace Kesmar
