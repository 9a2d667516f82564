#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/login_progress.h"
#include "client/online/startup/system_dependency_manager.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Dunmere {

// How new the master configuration on this device is.
enum class AppConfigStatus : std::int32_t { None = 0, Bundled = 1, Cached = 2, Fetched = 3 };

// Brings the delivered content up to date after the backend login, and records it in `FileCache`: configuration, texts
// and the level packs around the player's progress, which it then follows. Of bundles it only notes which have a newer
// version. After a failure it stops blocking and goes on in the background, unless the login is required.
class AssetUpdateSystem : public Kesmar::SingletonBehaviour<AssetUpdateSystem, Kesmar::SingletonScopeGame>,
                          public ISystem {
public:
    using Names = std::vector<std::string>;
    using Files = std::map<std::string, std::string>; // the paths of downloads, by name

    // A newer version of a bundle, as the server has it.
    struct AssetInfo {
        std::int64_t size = 0; // bytes
        std::string hash;
    };

    static constexpr const char* SECRETS_POOL_ASSET = "SecretsLevelPool.json";

    LoginProgressEvent OnLoginProgress;

    void OnAwake() override;
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override;
    void ResetSystem(); // the session restarts

    bool IsBlocking() const { return m_isBlocking; }
    Dunmere::AppConfigStatus AppConfigStatus() const { return m_appConfigStatus; }

    Running CheckUpdatedAssets(); // the bundles, anew
    bool CheckedUpdatedAssets() const;
    std::optional<AssetInfo> GetAssetUpdateInfo(const std::string& asset) const;

    void UpdateLevelAndChapterAssets(bool immediate); // unless that is about to happen anyway

    // What is asked for, and what becomes of it (asset_update_system_files.cpp). The chapters are those of the fetched
    // configuration. A file that is no good is logged, and its earlier version stays.

    static Names GetLevelPackAssetsToDownload(bool forceDownloadEverything);
    Names GetChapterAssetsToDownload(bool forceDownloadEverything) const;
    Names GetDialogueAssetsToDownload() const;
    static Names GetClientAssetsToDownload();
    static void AddChapterAssets(Names& assetsToLoad, int chapterId);

    static void ProcessLevelAssets(const Files& assets);
    static void ProcessChapterAssets(const Files& assets);
    static void ProcessDialogueAssets(const Files& assets);
    static void ProcessClientAssets(const Files& assets);
    static void LoadLocalization(const std::string& filePath);

private:
    using Hashes = std::map<std::string, std::string>; // by name

    // Files that are downloaded together.
    struct Batch {
        Names names;
        void (*process)(const Files&) = nullptr;
        bool logsMissingNames = false;
    };

    static void LoadLevelTagMeta(const std::string& filePath);

    void ProgressIncreased() { UpdateLevelAndChapterAssets(false); }
    void LoginProgress(const std::string& message, float progress) { OnLoginProgress.fire(message, progress); }
    void ReleaseBlocking();
    bool IsIdle() const { return m_assetLoadsInProgress.empty(); }
    std::shared_ptr<Kesmar::Yield> Run(Task step);

    Task CoInitialize(SystemDependencyManager* gate);
    Task CoGetAppConfig();
    Task CoCacheAppConfig();
    Task CoDownloadDialogueAssets(bool waitForIdle);
    Task CoDownloadLevelAssets(bool waitForIdle);
    Task CoGetVelcorLevelZipHashes(Names levelZipAssets, std::function<void(Hashes)> callback);
    Task CoDownloadClientAssets();
    Task CoDownloadChapterAssets(bool waitForIdle);
    Task CoDownload(Batch batch);
    Task CoCheckUpdatedAssets();

    std::optional<SystemDependencyManager> m_dependencyManager;
    bool m_isBlocking = true;
    bool m_requireFullUpdate = false;
    bool m_checkedUpdatedAssets = false;
    Dunmere::AppConfigStatus m_appConfigStatus = Dunmere::AppConfigStatus::Bundled;
    std::string m_fetchedMasterConfigJson;
    std::shared_ptr<const MasterConfiguration> m_fetchedMasterConfig; // it counts from the next load of a save
    std::map<std::string, AssetInfo> m_assetsRequiringUpdate;
    std::set<const Batch*> m_assetLoadsInProgress;
    Running m_levelPackRefreshInvoke;

    BOOST_DESCRIBE_CLASS(AssetUpdateSystem, (Kesmar::Behaviour), (), (), (m_assetsRequiringUpdate))
};
BOOST_DESCRIBE_STRUCT(AssetUpdateSystem::AssetInfo, (), (size, hash))

} // namespace Dunmere
