/*
 * Fetches named files into a cache folder and stores their bytes once size and MD5 match what the
 * backend described. `Load` asks for the metadata, sorts the names into those already on disk and
 * those still waiting, and hands over to `Advance`. That method keeps a few downloads running, is
 * called again at the end of each, and settles the load when none is left. A `Loading` record
 * holds the state of one such call; the download callbacks share it with `m_loadings`, through
 * which `OnUpdate` reports progress.
 */
#include "client/online/backend/assets.h"

#include "base/pack/crypto.h"
#include "client/online/backend/session.h"
#include "engine/content/files.h"
#include "engine/log/log.h"
#include "engine/web/web_request.h"

#include <algorithm>
#include <set>

namespace Velcor {

constexpr std::size_t DownloadsAtOnce = 4;
// The shift is done in int: 512 << 20 is 536'870'912 and fits, while 2048 << 20 would overflow.
constexpr std::int64_t LargestAsset = 512 << 20;
constexpr float SlowestBytesPerSecond = 50'000;

static std::string AssetFolder() { return Engine::Folders::temporaryCache() + "/assets"; }
// `LoadMetadata` counts a name without a path as missing. `Load` and `Download` see only names
// that have passed it, so they dereference the result unchecked.
static std::optional<std::string> AssetPath(const std::string& name) {
    return Engine::Files::below(AssetFolder(), name);
}
static std::string ChecksumOf(const std::string& bytes) { return Base::Pack::hex(Base::Pack::md5(bytes)); }

// One call of `Load`, from its metadata on.
struct Assets::Loading {
    Names requested;
    SuccessCallback success;
    ErrorCallback error;
    ProgressCallback progress;

    Infos infos;
    // Taken from the back, so the last name in map order is downloaded first.
    Names waiting;
    std::map<std::string, std::shared_ptr<Engine::WebRequest>> running;
    Paths done;
    std::optional<std::string> failure; // the first; what is running then still ends

    // Files weigh by their size: with one of 300 bytes done and one of 100 bytes half loaded,
    // total is 400 and loaded is 350.
    void ReportProgress() const {
        if (!progress) return;
        Names loading;
        double total = 0, loaded = 0;
        for (const auto& [name, info] : infos) {
            const auto request = running.find(name);
            const float share = done.contains(name)        ? 1
                                : request != running.end() ? request->second->downloadProgress()
                                                           : 0;
            // Files that still wait for a slot are listed too, with a share of 0.
            if (!done.contains(name)) loading.push_back(name);
            total += double(info.Size);
            loaded += double(info.Size) * double(share);
        }
        Engine::guarded([&] { progress(done, loading, total, loaded); });
    }
};

std::optional<std::string> Assets::GetChecksum(const std::string& name) const {
    Require();
    const auto path = AssetPath(name);
    const auto bytes = path ? Engine::Files::read(*path) : std::nullopt;
    return bytes ? std::optional(ChecksumOf(*bytes)) : std::nullopt;
}

// All or nothing: one missing name drops the infos that were found. A name asked for twice ends up
// as one entry, and so as one download.
void Assets::LoadMetadata(const Names& names, LoadMetadataSuccessCallback success, ErrorCallback error) {
    Require(success, error);
    const auto failed = [names, error](const RequestFailure& why) {
        error(names, {}, ErrorCode::ErrorOther, why.message);
    };
    const auto answered = [names, success, error, failed](const Core::Wire::AssetInfos& answer) {
        Infos infos;
        Names missing;
        for (const std::string& name : names) {
            const auto info = std::ranges::find(answer.assets, name, &Info::Name);
            if (info == answer.assets.end() || !AssetPath(name)) {
                missing.push_back(name);
            } else if (info->Hash.empty() || info->Size < 0 || info->Size > LargestAsset) {
                // `Download` turns the size into an unsigned number and a timeout, so a negative
                // or huge one has to be stopped here.
                return failed(RequestFailure::Unreadable("the metadata of " + name));
            } else {
                infos[name] = *info;
            }
        }
        missing.empty() ? success(infos) : error(names, missing, ErrorCode::ErrorAssetNotFound, "Assets not found");
    };
    // A lost session is not reported here. The empty fields only serve to build the request, and
    // `Call` then fails it through `failed`.
    const auto session = LiveSession();
    Call(Core::Wire::DescribeAssets{names, session ? session->ProfileFields() : Core::Wire::Texts()}, answered, failed);
}

void Assets::Load(const Names& names, SuccessCallback success, ErrorCallback error, ProgressCallback progress) {
    Require(success, error);
    // `error` is copied, not moved, since `LoadMetadata` below needs it as well.
    const auto loading = std::make_shared<Loading>(Loading{names, std::move(success), error, std::move(progress)});
    const auto begin = [this, loading](const Infos& infos) {
        loading->infos = infos;
        for (const auto& [name, info] : infos) {
            // An unreadable or absent file gives an empty optional, which equals no hash, so it is
            // downloaded like a damaged one.
            if (GetChecksum(name) == info.Hash) {
                loading->done[name] = *AssetPath(name);
            } else {
                loading->waiting.push_back(name);
            }
        }
        m_loadings.push_back(loading);
        // With everything on disk nothing waits, and this call already reports success.
        Advance(loading);
    };
    LoadMetadata(names, begin, error);
}

// Fills the free slots, and settles the load once nothing runs any more. A failure stops further
// starts but not the running downloads, so the error callback comes after the last of them has
// ended.
void Assets::Advance(const std::shared_ptr<Loading>& loading) {
    while (!loading->failure && !loading->waiting.empty() && loading->running.size() < DownloadsAtOnce) {
        Download(loading, loading->infos.at(loading->waiting.back()));
        loading->waiting.pop_back();
    }
    if (!loading->running.empty()) return;
    // Taken out before the callbacks, so `OnUpdate` reports no more progress on a load that has
    // ended.
    std::erase(m_loadings, loading);
    if (loading->failure) return loading->error(loading->requested, {}, ErrorCode::ErrorOther, *loading->failure);
    loading->ReportProgress();
    loading->success(loading->done);
}

// The address may be anybody's, so no token goes there.
void Assets::Download(const std::shared_ptr<Loading>& loading, const Info& info) {
    const auto request = std::make_shared<Engine::WebRequest>("GET", info.CdnUrl);
    request->maxAnswer = std::size_t(info.Size) + 1024; // room for a refusal
    // `Send` adds the general request timeout to this: a file of 5'000'000 bytes gets 100 seconds
    // on top of it.
    request->timeout = float(info.Size) / SlowestBytesPerSecond;
    loading->running[info.Name] = request;

    // The entry in `running` must go before `Advance` is called, which would otherwise see a
    // download under way and never settle the load.
    const auto end = [this, loading, name = info.Name](const std::optional<std::string>& failure) {
        loading->running.erase(name);
        if (!failure) loading->done[name] = *AssetPath(name);
        if (!loading->failure) loading->failure = failure;
        Advance(loading);
    };
    const auto received = [info, end](const std::string& bytes) {
        if (std::int64_t(bytes.size()) != info.Size || ChecksumOf(bytes) != info.Hash) {
            return end("The download of " + info.Name + " is damaged");
        }
        Engine::Files::makeFolders(AssetFolder());
        if (!Engine::Files::write(*AssetPath(info.Name), bytes)) return end(info.Name + " cannot be stored");
        end(std::nullopt);
    };
    Send(request, received, [end](const RequestFailure& why) { end(why.message); });
}

void Assets::OnUpdate() {
    // Walks over a copy, so the loop holds even if a progress callback leads to a change of
    // `m_loadings`.
    for (const auto& loading : std::vector(m_loadings)) loading->ReportProgress();
}

void Assets::RemoveObsoleteAssets(RemoveObsoleteAssetsCompleteCallback complete,
                                  RemoveObsoleteAssetsFailedCallback failed) {
    Require(complete, failed);
    const auto answered = [complete, failed](const Core::Wire::AssetNames& answer) {
        // An answer without a list must not pass for an empty list, which would remove every file
        // in the folder.
        if (!answer.names) return failed(ErrorCode::ErrorOther, RequestFailure::Unreadable("no names").message);
        const std::set<std::string> listed(answer.names->begin(), answer.names->end());
        Names removed;
        for (const std::string& name : Engine::Files::list(AssetFolder())) {
            if (!listed.contains(name) && Engine::Files::remove(AssetFolder() + "/" + name)) removed.push_back(name);
        }
        complete(removed);
    };
    Call(Core::Wire::ListAssets(), answered,
         [failed](const RequestFailure& why) { failed(ErrorCode::ErrorOther, why.message); });
}

} // namespace Velcor
