#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "core/meta/config/story_configuration.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Engine {
class Bundle;
}

namespace Dunmere {

class ConsumableData;

namespace Data {
class CharacterData;
class LocationData;
} // namespace Data

// Finds the assets of the world by their ids, and loads the bundles of the story: each by one task at a time, and after
// a download where there is an update and the player allows it. It also fetches levels that are needed at once.
class ContentDatabase : public Kesmar::SingletonBehaviour<ContentDatabase, Kesmar::SingletonScopeGame> {
public:
    using Chapter = Highfold::CutsceneChapterConfiguration;
    using BundleNames = std::vector<std::string>;
    using BundleCallback = std::function<void(Ref<Engine::Bundle>)>; // none: it cannot be had
    using ProgressCallback = std::function<void(float)>;
    using ResultCallback = std::function<void(bool)>;

    void OnAwake() override;

    // An id that is there already throws.
    static void AddConsumables(const std::vector<Ref<ConsumableData>>& consumables);
    static void AddCharacters(const std::vector<Ref<Data::CharacterData>>& characters);
    static void AddLocations(const std::vector<Ref<Data::LocationData>>& locations);
    // None for an unknown one.
    static Ref<ConsumableData> FindConsumable(const std::string& type);
    static Ref<Data::CharacterData> FindCharacter(const std::string& id);
    static Ref<Data::LocationData> FindLocation(const std::string& id);

    // Chapters, named by their scene bundles.
    static std::optional<Chapter> FindChapterConfig(const std::string& chapterName);
    static BundleNames EnumerateBundleDependencies(const Chapter& chapter);      // its scene bundle last
    static BundleNames GetBundleWithDependencies(const Chapter& chapter);        // the same, each once
    static std::string GetStreamingAssetBundlePath(const std::string& name);     // empty for what is no plain name
    static bool HasBundledCutsceneAssets(const std::optional<Chapter>& chapter); // whether all of it ships

    // Each caller is answered once, perhaps inside the call. Without a chapter there is nothing to do.
    static Running LoadStoryContentAssets(const std::optional<Chapter>& chapter, ResultCallback callback);
    static Running LoadCutsceneAssets(const std::string& cutsceneName, ResultCallback callback);
    static Running DownloadCutsceneAssets(const std::optional<Chapter>& chapter, ResultCallback callback);
    // Until the player has allowed downloads, a chapter that ships is not updated.
    static void DownloadMandatoryCutsceneAssets(const std::optional<Chapter>& chapter, std::function<void()> onSuccess,
                                                std::function<void()> onFailure);
    static void DownloadMandatoryCutsceneAssets(const std::string& chapterName, std::function<void()> onSuccess,
                                                std::function<void()> onFailure);

    static Running GetBundle(const std::string& name, bool allowDownload, BundleCallback callback,
                             ProgressCallback onProgress = {});
    static void UnloadBundle(const std::string& assetBundleName, bool unloadAllocatedObjects);
    static void ClearLoadingBundles(); // their tasks go on, but the next request starts anew

    // Unless it is in the cache, the file is downloaded behind a spinner; after a failure the player may try again.
    static void EnsureLevelExists(int levelId, ResultCallback callback);
    static void EnsureSecretsLevelPool(ResultCallback callback);

private:
    struct AwaitedFile;
    enum class LoadBundleMethod : int { DownloadUpdates = 0, LoadFromCache = 1 };

    struct LoadedAssetBundle {
        Ref<Engine::Bundle> bundle;
    };

    static Running LoadBundles(BundleNames bundles, ResultCallback callback, LoadBundleMethod loadMethod);
    Ref<Engine::Bundle> FindBundle(const std::string& name) const;

    Task CoLoadBundle(std::string name, bool allowDownload, BundleCallback callback, ProgressCallback onProgress);
    Task CoLoadBundleRoot(Ref<Engine::Bundle> bundle);
    Task CoWaitLoading(std::string name, Running load, BundleCallback callback);
    Task CoLoadBundles(BundleNames bundles, ResultCallback callback, LoadBundleMethod loadMethod);

    static Task CoDownloadLevelPack(const std::string& pack, ResultCallback callback);
    static Task CoDownloadSecretsLevelPool(ResultCallback callback);
    static Task CoDownloadBehindSpinner(AwaitedFile file, ResultCallback callback);

    std::map<std::string, Ref<ConsumableData>> m_consumables;
    std::map<std::string, Ref<Data::LocationData>> m_locations;
    std::map<std::string, Ref<Data::CharacterData>> m_characters;
    std::map<std::string, LoadedAssetBundle> m_assetBundles;
    std::map<std::string, Running> m_loadingAssetBundles;

    BOOST_DESCRIBE_CLASS(ContentDatabase, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
