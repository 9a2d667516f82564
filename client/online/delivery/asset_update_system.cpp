/*
 * Brings the configuration, dialogue, level and client files up to date at startup, and refreshes
 * level and chapter files later as the player progresses. CoInitialize runs the steps one after
 * another and opens the dependency gate at the end; each step is a coroutine that yields on
 * requests and retries by itself. m_isBlocking tells whether the player has to wait, and a failed
 * attempt releases it unless a full update is required. Downloads share CoDownload, which records
 * each running batch in m_assetLoadsInProgress. The bundle check only notes what needs an update
 * and downloads nothing.
 */
#include "client/online/delivery/asset_update_system.h"

#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/cache/file_cache.h"
#include "client/data/debug_switches.h"
#include "client/data/player.h"
#include "client/framework/platform/json_processor.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/string_utils.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/delivery/asset_request.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/velcor_login_system.h"

#include <filesystem>

namespace Dunmere {

namespace Log = Engine::Log;

// Also the pause between two attempts at files in CoDownload, whether the player is waiting or
// not.
constexpr float SecondsBetweenDownloadAttempts = 10;
constexpr float SecondsBetweenAttemptsWhileBlocking = 1; // the player waits, but the server has others too
constexpr float SecondsFromProgressToRefresh = 1;

static std::string OnLinesOfTheirOwn(const AssetUpdateSystem::Names& names) {
    std::string lines;
    for (const std::string& name : names) lines += "\n" + name;
    return lines;
}

void AssetUpdateSystem::OnAwake() {
    // The login system comes first because CoInitialize reads from it whether a full update is
    // required and whether to block.
    m_dependencyManager.emplace(*this, std::vector<ISystem*>{VelcorLoginSystem::Instance().get()});
}

void AssetUpdateSystem::Initialize(SystemDependencyManager& gate) {
    m_assetsRequiringUpdate.clear();
    Run(CoInitialize(&gate));
}

void AssetUpdateSystem::ResetSystem() {
    m_isBlocking = true;
    // CoInitialize registers this handler again at its end; without this line a reset would
    // register it a second time.
    Signals::Unregister<GameEvents::ProgressIncreased, &AssetUpdateSystem::ProgressIncreased>(this);
    DependencyManager().ReInitialize();
}

// A step that throws is logged and counts as ended, so the gate always opens.
std::shared_ptr<Kesmar::Yield> AssetUpdateSystem::Run(Task step) {
    return Co::WaitOrContinue(Kesmar::RunCoroutine(object(), std::move(step)));
}

void AssetUpdateSystem::ReleaseBlocking() {
    // With a full update required the player is held until the steps are through, however many
    // attempts fail.
    if (m_requireFullUpdate) return;
    Log::info("Releasing AssetUpdateSystem blocking");
    m_isBlocking = false;
}

Task AssetUpdateSystem::CoInitialize(SystemDependencyManager* gate) {
    // With offline assets the gate opens at once: no request is made, and the progress signal is
    // not registered.
    if (BuildInfo::Get()->offlineAssets) co_return gate->InitializeFinished();

    m_requireFullUpdate = VelcorLoginSystem::Instance()->RequireLogin();
    m_isBlocking = VelcorLoginSystem::Instance()->IsBlocking();
    // What is in use before the backend answers; CoCacheAppConfig may raise it to Fetched later.
    m_appConfigStatus =
        FileCache::GetMasterConfiguration() ? Dunmere::AppConfigStatus::Cached : Dunmere::AppConfigStatus::Bundled;

    co_yield Run(CoGetAppConfig());
    co_yield Run(CoDownloadDialogueAssets(false));
    co_yield Run(CoDownloadLevelAssets(false));
    co_yield Run(CoCheckUpdatedAssets());
    co_yield Run(CoDownloadClientAssets());
    // Stored after the downloads, so a run that is cut off during them has not replaced the cached
    // configuration.
    co_yield Run(CoCacheAppConfig());

    LoginProgress("Finished", 1);
    SessionManager::Instance()->RemoveObsoleteAssets();
    Signals::Register<GameEvents::ProgressIncreased, &AssetUpdateSystem::ProgressIncreased>(this);
    gate->InitializeFinished();
}

void AssetUpdateSystem::UpdateLevelAndChapterAssets(bool immediate) {
    if (!DependencyManager().IsSystemInitialized()) return;
    // Calls made while a refresh is pending are merged into it, even immediate ones. Two delayed
    // calls 0.4 seconds apart give one refresh, 1 second after the first.
    if (m_levelPackRefreshInvoke && !m_levelPackRefreshInvoke->IsFinished()) return;
    const auto refresh = [this] {
        Run(CoDownloadLevelAssets(true));
        Run(CoDownloadChapterAssets(true));
    };
    m_levelPackRefreshInvoke = Kesmar::Invoke(object(), refresh, immediate ? 0 : SecondsFromProgressToRefresh);
}

// The master configuration

Task AssetUpdateSystem::CoGetAppConfig() {
    struct Answer {
        bool isHandled = false;
        std::optional<std::string> text;
        std::shared_ptr<const MasterConfiguration> config;
    };
    LoginProgress("Downloading app config...", 0.6f);
    for (;;) {
        // Shared with the callbacks and made anew for each attempt, so a late answer still has
        // somewhere to write if this coroutine has ended.
        const auto answer = std::make_shared<Answer>();
        SessionManager::Instance()->GetAppConfig([answer](std::optional<std::string> text) {
            answer->text = std::move(text);
            // Without text the attempt is over here; with text it is over only when the
            // deserializer has called back.
            answer->isHandled = !answer->text;
            if (answer->isHandled) return;
            Log::info("Got app configuration:\n" + *answer->text);
            Kesmar::JsonProcessor::Instance()->Deserialize<MasterConfiguration>(
                *answer->text, [answer](std::unique_ptr<MasterConfiguration> config) {
                    answer->config = std::move(config);
                    answer->isHandled = true;
                });
        });
        while (!answer->isHandled) co_yield nullptr;

        if (answer->text) {
            m_fetchedMasterConfigJson = std::move(*answer->text);
            m_fetchedMasterConfig = answer->config;
            // A text that cannot be parsed is not fetched again: the loop ends, and
            // CoCacheAppConfig finds no configuration and stores nothing.
            if (!m_fetchedMasterConfig) Log::error("Failed to deserialize master configuration");
            co_return;
        }
        Log::info("No server side master config");
        ReleaseBlocking();
        // ReleaseBlocking has just run, so blocking is left only when a full update is required:
        // then the next attempt comes after 1 second, otherwise after 10.
        co_yield Co::Wait(m_isBlocking ? SecondsBetweenAttemptsWhileBlocking : SecondsBetweenDownloadAttempts);
    }
}

// Its hash is that of the backend's text: by this signature the game server knows the configuration.
Task AssetUpdateSystem::CoCacheAppConfig() {
    if (!m_fetchedMasterConfig) co_return;
    // Once the player login has finished, the status keeps its earlier value, although the new
    // configuration is still cached.
    if (!PlayerLoginSystem::HasFinished()) m_appConfigStatus = Dunmere::AppConfigStatus::Fetched;
    const Kesmar::Awaited<> isCached;
    FileCache::CacheMasterConfigurationAsync(m_fetchedMasterConfig, Kesmar::StringUtils::MD5(m_fetchedMasterConfigJson),
                                             isCached);
    while (!isCached) co_yield nullptr;
}

// Files

Task AssetUpdateSystem::CoDownloadDialogueAssets(bool waitForIdle) {
    while (waitForIdle && !IsIdle()) co_yield nullptr;
    if (IsDebugSwitchOn(&DebugData::disableDialogueDownloads)) co_return;
    const Batch batch = {GetDialogueAssetsToDownload(), ProcessDialogueAssets};
    co_yield Run(CoDownload(batch));
}

Task AssetUpdateSystem::CoDownloadChapterAssets(bool waitForIdle) {
    while (waitForIdle && !IsIdle()) co_yield nullptr;
    if (IsDebugSwitchOn(&DebugData::disableChapterDownloads)) co_return;
    const Batch batch = {GetChapterAssetsToDownload(false), ProcessChapterAssets};
    co_yield Run(CoDownload(batch));
}

Task AssetUpdateSystem::CoDownloadClientAssets() {
    const Batch batch = {
        .names = GetClientAssetsToDownload(), .process = ProcessClientAssets, .logsMissingNames = true};
    co_yield Run(CoDownload(batch));
}

Task AssetUpdateSystem::CoDownloadLevelAssets(bool waitForIdle) {
    while (waitForIdle && !IsIdle()) co_yield nullptr;
    if (IsDebugSwitchOn(&DebugData::disableLevelDownloads)) co_return;

    Hashes serverHashes;
    // Writes into a local of this coroutine, which stays alive across the yield until the hashes
    // have been handed over.
    const auto keep = [&serverHashes](Hashes hashes) { serverHashes = std::move(hashes); };
    co_yield Run(CoGetVelcorLevelZipHashes(GetLevelPackAssetsToDownload(false), keep));

    Batch batch = {.process = ProcessLevelAssets};
    for (const auto& [name, hash] : serverHashes) {
        // The pack's local name is the file name without folder and extension: "packs/forest.zip"
        // becomes "forest".
        const std::string pack = std::filesystem::path(name).stem();
        const FileCache::Hash local = FileCache::GetLevelPackHash(pack);
        Log::info("Server side " + pack + " hash: " + hash + ", local: " + local.value_or(""));
        // A pack with no local hash never equals the server's, so it is downloaded too.
        if (local == hash) continue;
        Log::info("Downloading new " + pack + " asset");
        batch.names.push_back(name);
    }
    co_yield Run(CoDownload(batch));
}

Task AssetUpdateSystem::CoGetVelcorLevelZipHashes(Names levelZipAssets, std::function<void(Hashes)> callback) {
    LoginProgress("Fetching level zip hash...", 0.6f);
    const auto request = AssetRequest::LoadMetadata(levelZipAssets);
    co_yield request;
    if (request->failure) {
        Log::warning("Error loading asset metadata: " + request->failure->message);
        // The callback below still runs after a failure, with no hashes; the level batch is then
        // empty and CoDownload returns at once.
        ReleaseBlocking();
    }
    Hashes hashes;
    for (const auto& [name, info] : request->infos) hashes[name] = info.Hash;
    callback(std::move(hashes));
}

// Until each file has come, or the backend has said that it has no such file.
Task AssetUpdateSystem::CoDownload(Batch batch) {
    struct InProgress {
        std::set<const Batch*>& loads;
        const Batch* batch;
        // The destructor takes the batch out of the set on every way out, including an exception
        // from process; a batch left behind would count as loading for good.
        ~InProgress() { loads.erase(batch); }
    };
    // An empty batch leaves before it touches the progress text or the set.
    if (batch.names.empty()) co_return;
    LoginProgress("Downloading assets...", 0.7f);
    // The address identifies the batch: it is this coroutine's own copy, so two downloads running
    // together have different entries.
    m_assetLoadsInProgress.insert(&batch);
    const InProgress inProgress = {m_assetLoadsInProgress, &batch};

    for (;;) {
        const auto request = AssetRequest::Load(batch.names);
        co_yield request;
        if (const auto& failure = request->failure) {
            Log::warning("Error loading asset: " + failure->message +
                         (batch.logsMissingNames ? OnLinesOfTheirOwn(failure->missing) : ""));
            ReleaseBlocking();
            // Only names the backend lacks are given up; the rest are asked for again. If A, B and
            // C are requested and B is missing, the next attempt asks for A and C.
            for (const std::string& name : failure->missing) std::erase(batch.names, name);
        } else {
            batch.process(request->files);
            // Names are removed only as their files arrive, so a partial answer leads to another
            // attempt for the remainder.
            for (const auto& [name, path] : request->files) std::erase(batch.names, name);
        }
        if (batch.names.empty()) co_return;
        co_yield Co::Wait(SecondsBetweenDownloadAttempts);
    }
}

// Bundles

bool AssetUpdateSystem::CheckedUpdatedAssets() const {
    // Offline assets count as checked, because CoInitialize then returns before the check.
    return m_checkedUpdatedAssets || BuildInfo::Get()->offlineAssets;
}

std::optional<AssetUpdateSystem::AssetInfo> AssetUpdateSystem::GetAssetUpdateInfo(const std::string& asset) const {
    const auto update = m_assetsRequiringUpdate.find(asset);
    return update != m_assetsRequiringUpdate.end() ? std::optional(update->second) : std::nullopt;
}

Running AssetUpdateSystem::CheckUpdatedAssets() {
    if (Player::Environment() == BuildInfo::Environment::Offline) return nullptr; // there is nobody to ask
    // The check adds with emplace, which keeps an existing entry, so an old size or hash would
    // otherwise survive.
    m_assetsRequiringUpdate.clear();
    return Kesmar::RunCoroutine(object(), CoCheckUpdatedAssets());
}

Task AssetUpdateSystem::CoCheckUpdatedAssets() {
    const auto downloader = Kesmar::AssetBundleManager::Downloader();
    while (downloader->IsDownloadingConfig()) co_yield nullptr;

    const Names bundles = Kesmar::AssetBundleManager::Instance()->GetAllFilesToDownloadOrUpdate();
    // Must stay parallel to bundles: the loop below pairs the two lists by index.
    const Names remoteNames = downloader->RemoteFileNames(bundles);
    if (!bundles.empty()) {
        const auto request = AssetRequest::LoadMetadata(remoteNames);
        co_yield request;
        if (const auto& failure = request->failure) {
            Log::info("<<< Error loading asset metadata: " + failure->message + OnLinesOfTheirOwn(failure->missing));
        }
        for (std::size_t i = 0; i < bundles.size(); ++i) {
            const auto info = request->infos.find(remoteNames[i]);
            // Skips bundles for which the backend gave no metadata and those that already have a
            // downloaded file.
            if (info == request->infos.end() || downloader->GetDowloadedFilePath(bundles[i])) continue;
            Log::info("Asset " + bundles[i] + " requires update: " + remoteNames[i]);
            m_assetsRequiringUpdate.emplace(bundles[i], AssetInfo{info->second.Size, info->second.Hash});
        }
    }
    // Set after a failed request too: the check has then been made, with no bundle added to the
    // list.
    m_checkedUpdatedAssets = true;
}

} // namespace Dunmere
