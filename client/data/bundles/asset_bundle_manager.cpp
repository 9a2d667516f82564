/*
 * Resolves bundle names through the manifest, loads bundles with their dependencies, and works out
 * which names are still to be downloaded. OnAwake fetches the downloader and the policy and sets
 * the shipped folder, then reads the manifest, then the included list, because each step uses what
 * the earlier ones set. A load tries the map of loaded bundles, then the downloaded file, then the
 * shipped one, and keeps the result under the name that the manifest uses. The download lists
 * filter the manifest's entries with a predicate, so they are empty without a manifest.
 */
#include "client/data/bundles/asset_bundle_manager.h"

#include "base/json.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/cache/temporary_files.h"
#include "engine/content/files.h"

#include <algorithm>
#include <filesystem>

namespace Kesmar {

// Keeps the order of both lists. The set also takes in each name that is appended, so a name that
// `more` repeats is added once: {a, b} and {b, c, c} give {a, b, c}.
static void AddMissingNames(AssetBundleManager::Names& names, const AssetBundleManager::Names& more) {
    std::set<std::string> known(names.begin(), names.end());
    for (const std::string& name : more) {
        if (known.insert(name).second) names.push_back(name);
    }
}

std::string AssetBundleManager::ShippedFolder() { return Engine::Folders::streaming() + "/Bundles"; }

void AssetBundleManager::OnAwake() {
    m_downloader = get<AssetBundleDownloader>();
    m_bundlePolicy = get<IAssetBundlePolicy>();
    m_internalBundlesPath = ShippedFolder();
    LoadManifest();
    LoadIncludedBundles();
}

void AssetBundleManager::OnStart() {
    // The results are not needed here: what loads stays in m_loadedAssetBundles, where later calls
    // find it.
    for (const std::string& name : m_preload) LoadAssetBundle(name);
}

// The manifest

std::string AssetBundleManager::GetManifestAssetBundleName() const {
    return m_bundlePolicy->GetPlatformName(Engine::device().platform).value_or("");
}

void AssetBundleManager::LoadManifestFromPath(const std::string& path) {
    // The first manifest stays: a later call with another path changes nothing. After a failed
    // load the pointer is still null, so the next call tries again.
    if (m_manifest) return;
    if (const auto bundle = Engine::Bundle::load(path)) {
        m_manifest = bundle->asset<Engine::BundleManifest>(Engine::BundleManifest::AssetName);
    } else {
        Engine::Log::error("Failed to load AssetBundle manifest bundle from " + path);
    }
}

bool AssetBundleManager::LoadManifest() {
    LoadManifestFromPath(m_internalBundlesPath + "/" + GetManifestAssetBundleName());
    if (!m_manifest) return false;
    // Rebuilt on each successful call, also when the manifest was already there.
    m_nameToHashedName.clear();
    for (const Engine::BundleManifest::Entry& bundle : m_manifest->bundles) {
        // An entry "shared_ab12" with the hash "ab12" maps "shared" to "shared_ab12". An entry
        // that does not end in its hash gets no mapping, and GetAssetBundleNameWithHash hands such
        // a name back unchanged.
        const std::string suffix = "_" + bundle.hash;
        if (!bundle.name.ends_with(suffix)) continue;
        m_nameToHashedName[bundle.name.substr(0, bundle.name.size() - suffix.size())] = bundle.name;
    }
    return true;
}

bool AssetBundleManager::LoadManifestOrWarn() {
    if (LoadManifest()) return true;
    Engine::Log::warning("Failed to Load Asset Bundle Manifest: " + GetManifestAssetBundleName());
    return false;
}

void AssetBundleManager::LoadIncludedBundles() {
    const auto text = Engine::Resources::text(INCLUDED_ASSET_BUNDLES_RESOURCE);
    if (!text) {
        Engine::Log::error("Failed to load " + std::string(INCLUDED_ASSET_BUNDLES_FILE_NAME) + ". Use defaults.");
        // The hashed name of "shared" is known only once LoadManifest has filled the map, so the
        // manifest has to be loaded before this.
        m_includedBundles = {GetManifestAssetBundleName(), GetAssetBundleNameWithHash("shared")};
        return;
    }
    const Base::JsonDocument json(*text);
    const Base::JsonView included = json.root()["included"];
    // The set then stays empty, and no load falls back to a shipped bundle.
    if (!included) return;
    for (const Base::JsonView name : included) {
        if (name.isText()) m_includedBundles.emplace(name.text());
    }
}

std::string AssetBundleManager::GetAssetBundleNameWithHash(const std::string& name) const {
    const auto hashed = m_nameToHashedName.find(name);
    return hashed != m_nameToHashedName.end() ? hashed->second : name;
}

AssetBundleManager::Names AssetBundleManager::GetAssetBundleDependencies(const std::string& name) const {
    return m_manifest ? m_manifest->dependencies(name) : Names();
}

bool AssetBundleManager::IsAssetBundleIncluded(const std::string& name) const {
    const auto ships = [this](const std::string& bundle) { return m_includedBundles.contains(bundle); };
    // A bundle without dependencies passes all_of and needs only to ship itself. Without a
    // manifest the dependencies are unknown, so the answer is no.
    return m_manifest && ships(name) && std::ranges::all_of(GetAssetBundleDependencies(name), ships);
}

// Loading

AssetBundleManager::Loaded AssetBundleManager::LoadAssetBundle(const std::string& name) {
    // Each load asks for the manifest again, so a failure in OnAwake is not final.
    if (!LoadManifestOrWarn()) return {};
    const std::string hashedName = GetAssetBundleNameWithHash(name);
    Engine::Log::info("AssetBundleManager :: LoadAssetBundle :: assetBundleName " + hashedName);
    const Loaded loaded = LoadAssetBundleWithoutDependencies(hashedName);
    if (!loaded) return {};
    // The manifest's list is loaded as it comes, without asking for the dependencies of a
    // dependency. If one fails, the whole call returns none, but what was loaded before it stays
    // in the map and is found there by the next call.
    for (const std::string& dependency : GetAssetBundleDependencies(hashedName)) {
        if (!LoadAssetBundleWithoutDependencies(dependency)) return {};
    }
    return loaded;
}

AssetBundleManager::Loaded AssetBundleManager::LoadAssetBundleWithoutDependencies(const std::string& name) {
    if (!LoadManifestOrWarn()) return {};
    const std::string hashedName = GetAssetBundleNameWithHash(name);
    // The key is the hashed name, so a plain name and its hashed form share one entry. A repeated
    // load ends here and does not fire the event.
    if (const auto known = m_loadedAssetBundles.find(hashedName); known != m_loadedAssetBundles.end()) {
        return known->second;
    }

    const auto downloaded = m_downloader->GetDowloadedFilePath(hashedName);
    Engine::Log::info("AssetBundleManager :: LoadAssetBundleWithoutDependencies :: localPath " +
                      downloaded.value_or(""));
    Loaded loaded = downloaded ? LoadAssetBundleFromPath(*downloaded) : std::nullopt;
    // The downloader hears of its broken file even when the shipped copy then takes its place.
    if (downloaded && !loaded) m_downloader->HandleBrokenFilePath(hashedName);
    if (!loaded && m_includedBundles.contains(hashedName)) {
        loaded = LoadAssetBundleFromPath(m_internalBundlesPath + "/" + hashedName);
    }
    if (!loaded) return {};
    // Stored before the event fires, so a listener that asks for the same bundle gets this entry
    // and does not load it a second time.
    m_loadedAssetBundles[hashedName] = *loaded;
    OnAssetBundleLoaded.fire(*loaded);
    return loaded;
}

AssetBundleManager::Loaded AssetBundleManager::LoadAssetBundleFromPath(const std::string& path) {
    if (const auto bundle = Engine::Bundle::load(path)) return LoadedAssetBundle{bundle};
    // The delete is tried only where TemporaryFiles reports a file, and only a failed delete is
    // logged. The caller gets none in either case.
    if (Dunmere::TemporaryFiles::Exists(path) && !Dunmere::TemporaryFiles::Remove(path)) {
        Engine::Log::error("Failed to delete broken asset bundle file: " +
                           std::filesystem::path(path).filename().string());
    }
    return {};
}

void AssetBundleManager::UnloadBundle(const std::string& name, bool unloadAllLoadedObjects) {
    // The entry leaves the map before the bundle is unloaded, while the extracted node still holds
    // the bundle. A name that is not loaded gives an empty node, and nothing happens.
    const auto entry = m_loadedAssetBundles.extract(name);
    if (entry && entry.mapped().assetBundle) entry.mapped().assetBundle->unload(unloadAllLoadedObjects);
}

// Ends because UnloadBundle takes out the first entry on each pass. The key is handed over as a
// copy, so it does not depend on the entry that is being removed.
void AssetBundleManager::DebugUnloadAllBundles() {
    while (!m_loadedAssetBundles.empty()) UnloadBundle(std::string(m_loadedAssetBundles.begin()->first), false);
}

// What is to be downloaded

AssetBundleManager::Names AssetBundleManager::BundlesWhere(Base::FunctionRef<bool(const std::string&)> isWanted) const {
    Names names;
    if (!m_manifest) {
        Engine::Log::info("No Asset Bundle Manifest available");
        return names;
    }
    for (const Engine::BundleManifest::Entry& bundle : m_manifest->bundles) {
        if (isWanted(bundle.name)) names.push_back(bundle.name);
    }
    return names;
}

AssetBundleManager::Names AssetBundleManager::GetAllFilesToDownloadOrUpdate() const {
    // Shipped bundles are not left out: one without a downloaded file is listed like the others.
    Names names = BundlesWhere([this](const std::string& name) {
        return m_downloader->HasAssetBundleBeenUpdated(name) || !m_downloader->GetDowloadedFilePath(name);
    });
    // The downloader may name bundles that the filter did not pick; they go to the end.
    if (m_manifest) AddMissingNames(names, m_downloader->NewAssetBundles());
    return names;
}

AssetBundleManager::Names AssetBundleManager::GetUpdatedIncludedFilesToDownload(bool excludeDownloaded) const {
    return BundlesWhere([&](const std::string& name) {
        // Shipped bundles that are also preloaded are never listed. Of the other shipped ones,
        // `excludeDownloaded` keeps those that were updated and have no downloaded file yet;
        // without it all of them are listed.
        if (!m_includedBundles.contains(name) || std::ranges::count(m_preload, name) > 0) return false;
        return !excludeDownloaded ||
               (m_downloader->HasAssetBundleBeenUpdated(name) && !m_downloader->GetDowloadedFilePath(name));
    });
}

AssetBundleManager::Names AssetBundleManager::GetAllFilesToDownload(bool excludeDownloaded) const {
    Names names = BundlesWhere([&](const std::string& name) {
        // Bundles that do not ship come first, and the shipped ones are appended below. With
        // `excludeDownloaded` false the result is the whole manifest except shipped bundles that
        // are in m_preload.
        return !m_includedBundles.contains(name) && !(excludeDownloaded && m_downloader->GetDowloadedFilePath(name));
    });
    if (m_manifest) AddMissingNames(names, GetUpdatedIncludedFilesToDownload(excludeDownloaded));
    return names;
}

} // namespace Kesmar
