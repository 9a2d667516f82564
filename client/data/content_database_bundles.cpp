/*
 * Works out which bundles a story chapter needs, and loads or updates them one after another. A
 * set goes through `LoadBundles` to `CoLoadBundles`, which asks the player before a download of
 * known size and then requests bundle by bundle. `GetBundle` answers from the loaded bundles,
 * joins a load that is under way, or starts `CoLoadBundle`. Two maps of the instance connect these
 * tasks: one lists the loads that are running, the other the loaded bundles, where a joined
 * request finds its result.
 */
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_download_popup.h"
#include "client/data/content_database.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/scenes/scene_load_spinner_popup.h"
#include "client/story/content/story_manager.h"
#include "core/board/runtime/bounded_math.h"
#include "engine/content/files.h"

#include <algorithm>

namespace Dunmere {

using Kesmar::AssetBundleManager;

static void AddBundleName(ContentDatabase::BundleNames& names, const std::string& name) {
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
}

// Chapters

std::optional<ContentDatabase::Chapter> ContentDatabase::FindChapterConfig(const std::string& chapterName) {
    for (const Chapter& chapter : Highfold::StoryManager::Data()->AllChapters()) {
        if (chapter.SceneBundleName() == chapterName) return chapter;
    }
    return std::nullopt;
}

ContentDatabase::BundleNames ContentDatabase::EnumerateBundleDependencies(const Chapter& chapter) {
    // The order matters, since `CoLoadBundles` goes through the names from first to last: what the
    // scene bundle depends on has to come before it.
    BundleNames names = AssetBundleManager::Instance()->GetAssetBundleDependencies(chapter.SceneBundleName());
    names.insert(names.end(), chapter.additionalAssetBundles.begin(), chapter.additionalAssetBundles.end());
    names.push_back(chapter.SceneBundleName());
    return names;
}

ContentDatabase::BundleNames ContentDatabase::GetBundleWithDependencies(const Chapter& chapter) {
    BundleNames names;
    // The first appearance of a name decides its place. Dependencies a and b, additional bundles b
    // and c and the scene bundle s give a, b, c, s.
    for (const std::string& name : EnumerateBundleDependencies(chapter)) AddBundleName(names, name);
    return names;
}

std::string ContentDatabase::GetStreamingAssetBundlePath(const std::string& name) {
    return Engine::Files::below(AssetBundleManager::ShippedFolder(), name).value_or("");
}

bool ContentDatabase::HasBundledCutsceneAssets(const std::optional<Chapter>& chapter) {
    const auto ships = [](const std::string& name) { return Engine::Files::exists(GetStreamingAssetBundlePath(name)); };
    // Without a chapter nothing can be absent, so the answer is true.
    return !chapter || std::ranges::all_of(GetBundleWithDependencies(*chapter), ships);
}

Running ContentDatabase::LoadStoryContentAssets(const std::optional<Chapter>& chapter, ResultCallback callback) {
    const BundleNames bundles = chapter ? GetBundleWithDependencies(*chapter) : BundleNames();
    return LoadBundles(bundles, std::move(callback), LoadBundleMethod::LoadFromCache);
}

Running ContentDatabase::LoadCutsceneAssets(const std::string& cutsceneName, ResultCallback callback) {
    return LoadStoryContentAssets(FindChapterConfig(cutsceneName), std::move(callback));
}

Running ContentDatabase::DownloadCutsceneAssets(const std::optional<Chapter>& chapter, ResultCallback callback) {
    BundleNames bundles;
    if (chapter) {
        bundles = GetBundleWithDependencies(*chapter);
        // The data of the stories is updated along with the chapter. Without a chapter the list
        // stays empty, and `LoadBundles` reports success at once.
        AddBundleName(bundles, Highfold::StoryManager::DATA_BUNDLE_NAME);
    }
    return LoadBundles(bundles, std::move(callback), LoadBundleMethod::DownloadUpdates);
}

void ContentDatabase::DownloadMandatoryCutsceneAssets(const std::optional<Chapter>& chapter,
                                                      std::function<void()> onSuccess,
                                                      std::function<void()> onFailure) {
    // Either callback may be empty; the test inside the condition then skips the call.
    const auto answer = [onSuccess, onFailure](bool isLoaded) {
        if (const auto& callback = isLoaded ? onSuccess : onFailure) callback();
    };
    // This way out comes before the update check and the download popup, so a player who has not
    // allowed downloads sees neither when the whole chapter ships.
    if (!Player::Instance()->HasAllowedDownloads() && HasBundledCutsceneAssets(chapter)) return answer(true);
    DownloadCutsceneAssets(chapter, answer);
}

void ContentDatabase::DownloadMandatoryCutsceneAssets(const std::string& chapterName, std::function<void()> onSuccess,
                                                      std::function<void()> onFailure) {
    DownloadMandatoryCutsceneAssets(FindChapterConfig(chapterName), std::move(onSuccess), std::move(onFailure));
}

// One bundle

Ref<Engine::Bundle> ContentDatabase::FindBundle(const std::string& name) const {
    const auto found = m_assetBundles.find(name);
    return found != m_assetBundles.end() ? found->second.bundle : nullptr;
}

Running ContentDatabase::GetBundle(const std::string& name, bool allowDownload, BundleCallback callback,
                                   ProgressCallback onProgress) {
    const auto self = Instance();
    if (!self) return nullptr;
    if (!callback) callback = [](Ref<Engine::Bundle>) {};
    // A null result is no failure here: the callback has already had the bundle, and there is no
    // task left to wait for.
    if (const auto bundle = self->FindBundle(name)) {
        callback(bundle);
        return nullptr;
    }
    auto& loads = self->m_loadingAssetBundles;
    // A request that joins a running load takes it as it was started, so its own `allowDownload`
    // and `onProgress` have no effect. A finished load is not joined; a new one is started below.
    if (const auto running = loads.find(name); running != loads.end() && !running->second->IsFinished()) {
        return Kesmar::RunCoroutine(self->object(), self->CoWaitLoading(name, running->second, std::move(callback)));
    }
    const Running load = Kesmar::RunCoroutine(
        self->object(), self->CoLoadBundle(name, allowDownload, std::move(callback), std::move(onProgress)));
    // `CoLoadBundle` removes its own entry when it ends. If it ends within its first step, that
    // has happened before this line, and storing it now would leave a stale entry behind.
    if (load && !load->IsFinished()) loads[name] = load; // it may have failed in its first step
    return load;
}

// The parameters are taken by value because the coroutine goes on after its caller has returned,
// when references to the caller's strings could dangle.
Task ContentDatabase::CoLoadBundle(std::string name, bool allowDownload, BundleCallback callback,
                                   ProgressCallback onProgress) {
    using States = Kesmar::AssetBundleDownloader::DownloadingOperation::States;
    const auto manager = AssetBundleManager::Instance();
    if (allowDownload && AssetUpdateSystem::Instance()->GetAssetUpdateInfo(name)) {
        BundleNames files = manager->GetAssetBundleDependencies(name);
        // The bundle itself goes first: for s with the dependencies a and b the files are s, a, b.
        files.insert(files.begin(), name);
        const auto download = AssetBundleManager::Downloader()->DownloadFiles(name, files);
        for (;;) {
            // Progress is reported before the state is checked, so the last value also gets
            // through, even if the download is over at the first look.
            if (onProgress) onProgress(download->progress);
            if (download->state != States::Active) break;
            co_yield nullptr;
        }
        if (download->state != States::Complete) {
            // The entry goes before the callback runs, so that a callback which requests the same
            // bundle again starts a new load instead of joining this one. After a failed download,
            // loading is not attempted.
            m_loadingAssetBundles.erase(name);
            Engine::Log::error("Failed to download asset bundle: " + name);
            co_return callback(nullptr);
        }
    }

    Ref<Engine::Bundle> bundle;
    if (const auto loaded = manager->LoadAssetBundle(name)) {
        bundle = loaded->assetBundle;
        const Running root = Kesmar::RunCoroutine(object(), CoLoadBundleRoot(bundle));
        // The callback has to wait for this task, which registers the bundle; until then
        // `FindBundle` would not know it.
        co_yield Co::Wait(root);
    }
    m_loadingAssetBundles.erase(name);
    if (!bundle) Engine::Log::warning("Failed to load asset bundle: " + name);
    callback(bundle);
}

Task ContentDatabase::CoLoadBundleRoot(Ref<Engine::Bundle> bundle) {
    co_yield nullptr;
    // A bundle that is registered already stays, so an update fetched while the old one is in use
    // does not replace it in the map. The key is the bundle's own name, which must equal the
    // requested name for `FindBundle` to find it.
    if (bundle && !FindBundle(bundle->name())) m_assetBundles[bundle->name()] = {bundle};
}

Task ContentDatabase::CoWaitLoading(std::string name, Running load, BundleCallback callback) {
    co_yield Co::Wait(load);
    // The load hands its result only to the callback it was started with. A joined request
    // therefore tells success by whether the bundle has been registered.
    const auto bundle = FindBundle(name);
    if (!bundle) Engine::Log::error("Bundle loading failed: " + name);
    callback(bundle);
}

void ContentDatabase::UnloadBundle(const std::string& assetBundleName, bool unloadAllocatedObjects) {
    if (const auto manager = AssetBundleManager::Instance())
        manager->UnloadBundle(assetBundleName, unloadAllocatedObjects);
    // Without this the next `GetBundle` would hand out the unloaded bundle instead of loading it
    // again.
    if (const auto self = Instance()) self->m_assetBundles.erase(assetBundleName);
}

void ContentDatabase::ClearLoadingBundles() {
    if (const auto self = Instance()) self->m_loadingAssetBundles.clear();
}

// A set of bundles

Running ContentDatabase::LoadBundles(BundleNames bundles, ResultCallback callback, LoadBundleMethod loadMethod) {
    if (!callback) callback = [](bool) {};
    if (bundles.empty()) {
        callback(true);
        return nullptr;
    }
    const auto self = Instance();
    if (!self) return nullptr;
    return Kesmar::RunCoroutine(self->object(),
                                self->CoLoadBundles(std::move(bundles), std::move(callback), loadMethod));
}

// Both buttons hold copies of `answer`, and the caller polls its own, so this relies on copies
// sharing one state.
static Ref<AssetDownloadPopup> ShowDownloadPopup(std::int64_t bytes, Kesmar::Awaited<bool> answer) {
    const auto popup = Kesmar::UI::PopupHost::Instantiate<AssetDownloadPopup>(
        {{"downloadSize", bytes}, {"OnYes", [answer] { answer(true); }}, {"OnNo", [answer] { answer(false); }}});
    SceneLoadSpinnerPopup::Adopt(popup);
    return popup;
}

Task ContentDatabase::CoLoadBundles(BundleNames bundles, ResultCallback callback, LoadBundleMethod loadMethod) {
    const bool downloads = loadMethod == LoadBundleMethod::DownloadUpdates;
    if (downloads) { // what is on the device must not wait for a server that may be silent
        const Running check = AssetUpdateSystem::Instance()->CheckUpdatedAssets();
        co_yield Co::Wait(check);
    }

    std::map<std::string, std::int64_t> sizes;
    std::int64_t total = 0;
    for (const std::string& name : bundles) {
        const auto update = AssetUpdateSystem::Instance()->GetAssetUpdateInfo(name);
        if (!update) continue;
        // A negative size counts as 0, but the name still gets its entry, because the entry is
        // what marks a bundle as having an update.
        sizes[name] = std::max<std::int64_t>(update->size, 0);
        total = Core::GameShared::BoundedSum(total, sizes[name]);
    }
    Engine::Log::info("<<< Assets: " + std::to_string(sizes.size()) + " Size: " + std::to_string(total));

    Ref<AssetDownloadPopup> popup;
    // Updates whose sizes add up to 0 are fetched without a question and without a popup.
    if (downloads && total > 0) {
        const Kesmar::Awaited<bool> answer;
        popup = ShowDownloadPopup(total, answer);
        while (!answer && popup) co_yield nullptr;
        // The wait also ends when the popup has gone without an answer, which counts as a refusal.
        if (!answer || !*answer) {
            if (popup) popup->Close();
            co_return callback(false);
        }
    }

    bool isLoaded = true;
    std::int64_t done = 0;
    for (std::size_t i = 0; isLoaded && i < bundles.size(); ++i) {
        // When updating, only bundles with an entry are taken: of a, b and c with an update for b
        // alone, just b is loaded. The test must stay before the next line, where indexing adds an
        // entry of size 0 for a missing name.
        if (downloads && !sizes.contains(bundles[i])) continue;
        const std::int64_t size = sizes[bundles[i]];
        // The result is shared with the callback, so writing it stays valid even if this task is
        // gone by then. It starts as false, so a load that ends without an answer counts as
        // failed.
        const auto result = std::make_shared<bool>(false);
        const auto loaded = [result](Ref<Engine::Bundle> bundle) { *result = bool(bundle); };
        // `done` is captured as it stands before this bundle. With 300 bytes done, a size of 200
        // and a progress of 0.5 the popup gets 400. From 1 on the exact size is used, with no
        // rounding through a double.
        const auto showProgress = [popup, done, size](float progress) {
            const std::int64_t part = progress < 1 ? std::int64_t(double(size) * double(progress)) : size;
            if (popup) popup->SetDownloadedBytes(Core::GameShared::BoundedSum(done, part));
        };
        // For a bundle that is in use `GetBundle` fetches nothing. Its update counts from the next time it is loaded.
        const Running load = downloads && FindBundle(bundles[i])
                                 ? Kesmar::RunCoroutine(object(), CoLoadBundle(bundles[i], true, loaded, showProgress))
                                 : GetBundle(bundles[i], downloads, loaded, showProgress);
        // Without a task `GetBundle` has nothing to wait for, but the loop still yields once per
        // bundle.
        if (load) {
            co_yield Co::Wait(load);
        } else {
            co_yield nullptr;
        }
        done = Core::GameShared::BoundedSum(done, size);
        isLoaded = *result;
    }

    // The popup stays to show the outcome, and the callback runs only after it has gone. Without a
    // popup the callback follows directly.
    if (popup) isLoaded ? popup->SetFinished() : popup->SetError();
    while (popup) co_yield nullptr;
    callback(isLoaded);
}

} // namespace Dunmere
