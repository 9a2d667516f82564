#pragma once

#include "client/common.h"
#include "client/data/bundles/bundle_hash_map.h"
#include "client/data/bundles/velcor_wrapper_interface.h"
#include "client/framework/components/behaviour.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Kesmar {

class IAssetBundlePolicy;

// Downloads bundles and remembers their files. Which version of each is the current one stands in a table of hashes:
// the app ships one, and a newer one is fetched after the login.
class AssetBundleDownloader : public Behaviour {
public:
    static constexpr const char* ASSET_BUNDLE_CONFIG_RESOURCE = "assetBundleConfig";
    static constexpr const char* ASSET_BUNDLE_CONFIG_FILE_NAME = "assetBundleConfig.json";
    static constexpr const char* ASSET_BUNDLE_DOWNLOADER_CHECK_SUM_KEY = "AssetBundleDownloaderCheckSum";
    static constexpr const char* DOWNLOADED_ASSET_BUNDLES_KEY = "DownloadedAssetBundles";

    // A download of some bundles. Whoever waits for it asks for its state.
    struct DownloadingOperation {
        enum class States : int { Active = 0, Complete = 1, Failed = 2 };

        std::string operationId;
        AssetNames fileNames, remoteFileNames; // in the same order
        float progress = 0;
        States state = States::Active;
    };
    using Operation = std::shared_ptr<const DownloadingOperation>;

    void OnAwake() override;

    bool IsDownloadingConfig() const { return m_isDownloadingConfig; }
    bool HasAssetBundleBeenUpdated(const std::string& name) const { return m_changedBundleHashMap.find(name); }
    AssetNames NewAssetBundles() const; // those that only the server has
    std::string GetRemoteFileName(const std::string& name) const;
    AssetNames RemoteFileNames(const AssetNames& names) const;

    // None unless the current version has been downloaded. The file of an older one is deleted.
    std::optional<std::string> GetDowloadedFilePath(const std::string& name);
    void HandleBrokenFilePath(const std::string& name); // forgets the bundle's file
    void Save() const;

    Operation GetDownloadingOperation(const std::string& operationId) const;       // none unless it runs
    Operation DownloadFiles(const std::string& operationId, AssetNames fileNames); // or the running one of that id

    static void DebugDeleteDowloadedFiles();

private:
    void ReadLocalConfig();
    void UseHashMap(BundleHashMap hashMap);
    void OnLogin();
    void StoreConfig(const std::string& path);
    void Finish(DownloadingOperation& operation, const AssetPaths& assets);
    void Fail(DownloadingOperation& operation, const AssetNames& missing, const std::string& reason);

    AssetPaths m_downloadedFiles;
    std::map<std::string, Operation> m_operations;
    BundleHashMap m_originalBundleHashMap; // the shipped table
    BundleHashMap m_bundleHashMap;         // the one in force
    BundleHashMap m_changedBundleHashMap;  // where that differs from the shipped one
    Ref<IVelcorWrapper> m_velcor;
    Ref<IAssetBundlePolicy> m_bundlePolicy;
    bool m_isDownloadingConfig = false;
    std::string m_bundleHashMapCheckSum = "data-missing"; // of the shipped table

    BOOST_DESCRIBE_CLASS(AssetBundleDownloader, (Behaviour), (), (), ())
};

} // namespace Kesmar
