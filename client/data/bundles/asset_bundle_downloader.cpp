/*
 * Keeps two persistent records, a table of bundle hashes and a map from bundle names to downloaded
 * files, and runs the downloads that fill them. At start the shipped table is read, then a stored
 * newer one may replace it, and after a login a fresh one is fetched. The table in force decides
 * the remote name of a bundle, and by that name a downloaded file is accepted or thrown away. A
 * download is an operation shared with its callers, which stays registered under its id until it
 * finishes or fails.
 */
#include "client/data/bundles/asset_bundle_downloader.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "base/text.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/cache/json_helper.h"
#include "client/data/cache/temporary_files.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "engine/device/preferences.h"

#include <algorithm>
#include <filesystem>

namespace Kesmar {

using Dunmere::TemporaryFiles;
using Engine::Preferences;
using DownloadState = AssetBundleDownloader::DownloadingOperation::States;

static std::string LocalConfigPath() {
    return Engine::Folders::persistent() + "/" + AssetBundleDownloader::ASSET_BUNDLE_CONFIG_FILE_NAME;
}

// A damaged list counts as an empty one, so the bundles in it are no longer known as downloaded.
static AssetPaths StoredDownloadedFiles() {
    try {
        return Base::fromJson<AssetPaths>(Preferences::text(AssetBundleDownloader::DOWNLOADED_ASSET_BUNDLES_KEY, "{}"));
    } catch (const Base::JsonError& error) {
        Engine::Log::warning("The list of downloaded bundles is damaged: " + std::string(error.what()));
        return {};
    }
}

void AssetBundleDownloader::OnAwake() {
    m_downloadedFiles = StoredDownloadedFiles();
    if (const auto shipped = Engine::Resources::text(ASSET_BUNDLE_CONFIG_RESOURCE)) {
        m_bundleHashMap = m_originalBundleHashMap = Base::fromJson<BundleHashMap>(*shipped);
        m_bundleHashMapCheckSum = Base::upper(Base::Pack::hex(Base::Pack::md5(*shipped)));
    }
    // Needs the shipped table and its checksum from above: the one to compare hashes with, the
    // other to decide whether the stored table may be used.
    ReadLocalConfig();
    m_velcor = get<IVelcorWrapper>();
    m_bundlePolicy = get<IAssetBundlePolicy>();
    // The direct call serves a login that has already happened, the delegate a later one. Both
    // need `m_velcor` and `m_bundlePolicy` to be set.
    OnLogin();
    m_velcor->OnLogin().add(VelcorLoginDelegate::of<&AssetBundleDownloader::OnLogin>(this));
}

// The table of hashes

// A table that was fetched by another build may be older than the one that this build ships.
void AssetBundleDownloader::ReadLocalConfig() {
    if (!Engine::Files::exists(LocalConfigPath())) return;
    // The stored sum is that of the table shipped with the build that did the fetching, not that
    // of the fetched file. A build with a different shipped table thus ignores the file.
    if (Preferences::text(ASSET_BUNDLE_DOWNLOADER_CHECK_SUM_KEY) != m_bundleHashMapCheckSum) return;
    try {
        UseHashMap(JsonHelper::Deserialize<BundleHashMap>(LocalConfigPath()));
    } catch (const std::exception& error) {
        Engine::Log::error("Failed to load local assetBundleConfig ex:" + std::string(error.what()));
    }
}

// Rebuilds the differences from scratch. If a:1, b:2 was shipped and a:1, b:3, c:4 comes into
// force, the changed table holds b:3 and c:4, and `NewAssetBundles` gives only c. A bundle that is
// only in the shipped table does not show up as changed.
void AssetBundleDownloader::UseHashMap(BundleHashMap hashMap) {
    m_bundleHashMap = std::move(hashMap);
    m_changedBundleHashMap.clear();
    for (const auto& [name, hash] : m_bundleHashMap) {
        const std::string* shipped = m_originalBundleHashMap.find(name);
        if (!shipped || *shipped != hash) m_changedBundleHashMap[name] = hash;
    }
}

void AssetBundleDownloader::OnLogin() {
    if (!m_velcor->IsLoggedIn() || m_isDownloadingConfig) return;
    // The table's own file is named without a table, hence the null.
    const std::string name = m_bundlePolicy->GetRemoteFileName(ASSET_BUNDLE_CONFIG_FILE_NAME, nullptr);
    Engine::Log::info("Downloading assetBundleConfig");
    // Set before the request, so that an answer arriving within the call still clears it last.
    m_isDownloadingConfig = true;
    const Ref<AssetBundleDownloader> self = this;
    m_velcor->LoadAssets(
        {name},
        [self, name](const AssetPaths& assets) {
            if (!self) return;
            self->m_isDownloadingConfig = false;
            self->StoreConfig(assets.contains(name) ? assets.at(name) : "");
        },
        [self](const AssetNames&, const AssetNames&, const std::string&, const std::string& message) {
            Engine::Log::info("Failed to download assetBundleConfig: " + message);
            if (self) self->m_isDownloadingConfig = false;
        },
        nullptr);
}

// Only a table that can be read replaces the stored one.
void AssetBundleDownloader::StoreConfig(const std::string& path) {
    try {
        // Parsing comes before writing: if it throws, the stored file, its checksum and the table
        // in force all stay as they were.
        BundleHashMap fetched = JsonHelper::Deserialize<BundleHashMap>(path);
        JsonHelper::Serialize(LocalConfigPath(), fetched);
        Preferences::set(ASSET_BUNDLE_DOWNLOADER_CHECK_SUM_KEY, m_bundleHashMapCheckSum);
        Preferences::save();
        // Moves the table away, so it has to follow the writing.
        UseHashMap(std::move(fetched));
    } catch (const std::exception& error) {
        Engine::Log::error("Failed to download assetBundleConfig: " + std::string(error.what()));
    }
}

AssetNames AssetBundleDownloader::NewAssetBundles() const {
    AssetNames names;
    for (const auto& [name, hash] : m_changedBundleHashMap) {
        if (!m_originalBundleHashMap.find(name)) names.push_back(name);
    }
    return names;
}

// The answer depends on the table in force and can change once `UseHashMap` has run.
std::string AssetBundleDownloader::GetRemoteFileName(const std::string& name) const {
    return m_bundlePolicy->GetRemoteFileName(name, &m_bundleHashMap);
}

// Gives one remote name for each name, in the same order; `Finish` pairs the two lists by index.
AssetNames AssetBundleDownloader::RemoteFileNames(const AssetNames& names) const {
    AssetNames remote;
    for (const std::string& name : names) remote.push_back(GetRemoteFileName(name));
    return remote;
}

// Downloaded files

std::optional<std::string> AssetBundleDownloader::GetDowloadedFilePath(const std::string& name) {
    const auto entry = m_downloadedFiles.find(name);
    if (entry == m_downloadedFiles.end()) return {};
    // A copy, because `HandleBrokenFilePath` erases the entry while the path is still needed for
    // the deletion.
    const std::string path = entry->second;
    const bool exists = TemporaryFiles::Exists(path);
    if (exists && std::filesystem::path(path).filename() == GetRemoteFileName(name)) return path;
    // The entry is dropped even if the file no longer exists or cannot be deleted; a failed
    // deletion is only logged.
    HandleBrokenFilePath(name);
    if (exists && !TemporaryFiles::Remove(path)) Engine::Log::error("AssetBundleDownloader :: e Cannot delete " + path);
    return {};
}

void AssetBundleDownloader::HandleBrokenFilePath(const std::string& name) {
    m_downloadedFiles.erase(name);
    Save();
}

void AssetBundleDownloader::Save() const {
    Preferences::set(DOWNLOADED_ASSET_BUNDLES_KEY, Base::toJson(m_downloadedFiles));
    Preferences::save();
}

void AssetBundleDownloader::DebugDeleteDowloadedFiles() {
    // Goes by the stored list, so it does not need the downloader's own map, which is cleared
    // afterwards.
    for (const auto& [name, path] : StoredDownloadedFiles()) {
        TemporaryFiles::Remove(path);
        Engine::Log::info("Delete " + name);
    }
    const Ref<AssetBundleDownloader> downloader = AssetBundleManager::Downloader();
    downloader->m_downloadedFiles.clear();
    downloader->Save();
    AssetBundleManager::Instance()->DebugUnloadAllBundles();
}

// Downloads

AssetBundleDownloader::Operation AssetBundleDownloader::GetDownloadingOperation(const std::string& operationId) const {
    const auto running = m_operations.find(operationId);
    return running != m_operations.end() ? running->second : nullptr;
}

AssetBundleDownloader::Operation AssetBundleDownloader::DownloadFiles(const std::string& operationId,
                                                                      AssetNames fileNames) {
    // The running operation keeps the files it was started with; `fileNames` of this call is then
    // ignored.
    if (const Operation running = GetDownloadingOperation(operationId)) return running;
    const auto operation = std::make_shared<DownloadingOperation>();
    operation->operationId = operationId;
    operation->remoteFileNames = RemoteFileNames(fileNames);
    operation->fileNames = std::move(fileNames);
    // With nothing to load, the operation is returned complete and is never registered.
    if (operation->fileNames.empty()) {
        operation->progress = 1;
        operation->state = DownloadState::Complete;
        return operation;
    }

    // Registered before the request: if an answer came within the call, its erase would otherwise
    // find nothing and the finished operation would stay listed as running.
    m_operations[operationId] = operation;
    const Ref<AssetBundleDownloader> self = this;
    m_velcor->LoadAssets(
        operation->remoteFileNames,
        [self, operation](const AssetPaths& assets) {
            if (self) self->Finish(*operation, assets);
        },
        [self, operation](const AssetNames&, const AssetNames& missing, const std::string& status,
                          const std::string& message) {
            if (self) self->Fail(*operation, missing, status + " " + message);
        },
        [operation](const AssetPaths&, const AssetNames&, double total, double now) {
            // 50 of 200 gives 0.25, more than the total gives 1, and an unknown total of 0 gives
            // 0.
            operation->progress = total > 0 && now > 0 ? float(std::min(1.0, now / total)) : 0;
        });
    return operation;
}

// All or nothing: if one requested file is absent from `assets`, none is recorded and the
// operation fails.
void AssetBundleDownloader::Finish(DownloadingOperation& operation, const AssetPaths& assets) {
    AssetNames missing = operation.remoteFileNames;
    std::erase_if(missing, [&](const std::string& name) { return assets.contains(name); });
    if (!missing.empty()) return Fail(operation, missing, "Incomplete");

    operation.state = DownloadState::Complete;
    for (std::size_t i = 0; i < operation.fileNames.size(); ++i) {
        m_downloadedFiles[operation.fileNames[i]] = assets.at(operation.remoteFileNames[i]);
    }
    Save();
    // The callback still holds the operation, so the reference stays valid when the map lets go of
    // it.
    m_operations.erase(operation.operationId);
}

void AssetBundleDownloader::Fail(DownloadingOperation& operation, const AssetNames& missing,
                                 const std::string& reason) {
    if (Engine::device().isDevelopment) {
        std::string names;
        for (const std::string& name : missing) names += (names.empty() ? "" : ",") + name;
        Engine::Log::error("Failed to download asset bundle file. Status: " + reason + " Missing: " + names);
    }
    // Set in all builds, while the log above is for development. With the id free again, the next
    // `DownloadFiles` starts a new attempt.
    operation.state = DownloadState::Failed;
    m_operations.erase(operation.operationId);
}

} // namespace Kesmar
