/*
 * Makes sure that a level pack or the secrets level pool is in the file cache before the caller
 * goes on. What is there already is answered inside the call; otherwise a task shows a spinner,
 * requests the file and lets `AwaitedFile` record it in the cache. After most failures the player
 * is asked whether to try again. The callback gets the final result just before the spinner
 * closes.
 */
#include "base/fields.h"
#include "client/data/cache/file_cache.h"
#include "client/data/content_database.h"
#include "client/data/debug_switches.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/delivery/asset_request.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/online/sync/game_server_request_policy.h"

namespace Dunmere {

// A file for which the player has to wait.
struct ContentDatabase::AwaitedFile {
    std::string asset;
    std::string title;                  // on the spinner
    std::string successLog, failureLog; // the reason follows the second
    // This points to the switch instead of holding its value, so it is read anew at each attempt.
    // Null means that no switch holds the file back.
    bool DebugData::*isDisabledBy = nullptr;
    // It may throw; `Take` turns that into a failed attempt.
    std::function<void(const std::string& path, const std::string& checksum)> record;

    bool Take(const AssetRequest& request) const;
};

// Gives true only once the file has been recorded, so one that arrives but cannot be cached counts
// as failed and can be requested again. The first reason stands for a request that neither failed
// nor brought the asset.
bool ContentDatabase::AwaitedFile::Take(const AssetRequest& request) const {
    std::string reason = "ErrorOther - No file has come";
    if (request.failure) {
        reason = std::string(Base::enumName(request.failure->code)) + " - " + request.failure->message;
    } else if (const auto file = request.files.find(asset); file != request.files.end()) {
        try {
            record(file->second, AssetRequest::ChecksumOf(asset));
            Engine::Log::info(successLog);
            return true;
        } catch (const std::exception& error) {
            reason = "ErrorOther - " + std::string(error.what());
        }
    }
    Engine::Log::error(failureLog + ": " + reason);
    return false;
}

void ContentDatabase::EnsureLevelExists(int levelId, ResultCallback callback) {
    const std::string pack = LevelId::GetLevelPackName(levelId);
    // The pack alone is not enough: if it exists but does not yield the level, it is downloaded
    // again.
    if (FileCache::LevelPackExists(pack) && FileCache::GetLevel(levelId)) return callback(true);
    if (const auto self = Instance()) Kesmar::RunCoroutine(self->object(), CoDownloadLevelPack(pack, callback));
}

void ContentDatabase::EnsureSecretsLevelPool(ResultCallback callback) {
    if (FileCache::GetSecretsLevelPool()) return callback(true);
    if (const auto self = Instance()) Kesmar::RunCoroutine(self->object(), CoDownloadSecretsLevelPool(callback));
}

// This is no coroutine itself but passes on the task of another. `pack` is therefore read only
// before the return, and the lambda, which runs later, keeps its own copy.
Task ContentDatabase::CoDownloadLevelPack(const std::string& pack, ResultCallback callback) {
    const std::string asset = LevelId::GetLevelPackAssetName(pack);
    const auto record = [pack](const std::string& path, const std::string& checksum) {
        FileCache::CacheLevelPack(pack, path, checksum);
    };
    return CoDownloadBehindSpinner({.asset = asset,
                                    .title = pack,
                                    .successLog = "Downloaded level pack: " + asset,
                                    .failureLog = "Failed to download level pack " + pack,
                                    .isDisabledBy = &DebugData::disableLevelDownloads,
                                    .record = record},
                                   std::move(callback));
}

Task ContentDatabase::CoDownloadSecretsLevelPool(ResultCallback callback) {
    const std::string asset = AssetUpdateSystem::SECRETS_POOL_ASSET;
    // `isDisabledBy` keeps its null default, so the switch that disables level downloads does not
    // stop the pool.
    return CoDownloadBehindSpinner({.asset = asset,
                                    .title = asset,
                                    .successLog = "Downloaded " + asset,
                                    .failureLog = "Failed to download " + asset,
                                    .record = FileCache::CacheSecretsLevelPool},
                                   std::move(callback));
}

Task ContentDatabase::CoDownloadBehindSpinner(AwaitedFile file, ResultCallback callback) {
    using Kesmar::UI::PopupHost;
    const auto spinner = PopupHost::Show<SpinnerPopup>({{"message", "Downloading " + file.title + "..."},
                                                        {"overrideSortingLayer", std::string(PopupHost::CriticalLayer)},
                                                        {"sortingOrder", 10'000}});
    bool isSuccess = false;
    // Shared with the callback of the error popup, which could otherwise outlive a local variable.
    // It starts as true for the first attempt, and only an answer of false ends the loop through
    // it.
    const auto shouldRetry = std::make_shared<bool>(true);
    while (*shouldRetry) {
        // With the switch on, nothing is requested and the error popup appears as after a failed
        // download.
        if (!file.isDisabledBy || !IsDebugSwitchOn(file.isDisabledBy)) {
            const auto request = AssetRequest::Load(AssetRequest::Names(1, file.asset));
            co_yield request;
            isSuccess = file.Take(*request);
            const bool isUnknown =
                request->failure && request->failure->code == Velcor::Assets::ErrorCode::ErrorAssetNotFound;
            // Asking again would not help with an asset that the server does not know, so the loop
            // ends without a question and reports failure.
            if (isSuccess || isUnknown) break;
        }
        const Ref<Kesmar::UI::Popup> question =
            GameServerRequestPolicy::ShowNetworkErrorPopup(NetworkErrorPopup::Message::LevelPackDownloadError, false,
                                                           [shouldRetry](bool retry) { *shouldRetry = retry; });
        co_yield Co::Wait(question);
    }
    Engine::guarded([&] { callback(isSuccess); }); // the spinner takes all touches, so it must go in any case
    if (spinner) spinner->Close();
}

} // namespace Dunmere
