/*
 * Fills the story manager from asset bundles and cached files, and keeps it filled as more bundles
 * arrive. `LoadAssetBundles` empties the old state, reads the cached dialogues, waits for the
 * chapters and the included characters, and only then subscribes to the bundle manager. From there
 * on `HandleAssetBundleLoaded` sends a new bundle through the same extraction methods. The scene
 * of a cutscene has a bundle of its own, whose name is remembered so that a switch can unload the
 * one before. Delivered dialogues are kept by name, and `UpdateDialogues` hands them to the
 * dialogue objects.
 */
#include "client/data/cache/file_cache.h"
#include "client/data/cache/json_helper.h"
#include "client/data/configuration/game_data.h"
#include "client/data/content_database.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/tasks/co.h"
#include "client/story/content/story_manager.h"

#include <utility>

namespace Highfold {

using Dunmere::ContentDatabase;
using Kesmar::AssetBundleManager;

// Gives a copy of the first config with this bundle name, or nothing if the bundle belongs to no
// character.
static std::optional<CharacterConfig> CharacterOfBundle(const std::string& bundleName) {
    for (const CharacterConfig& character : StoryManager::Data()->AllCharacters()) {
        if (character.assetBundleName == bundleName) return character;
    }
    return std::nullopt;
}

// Without a download. None when the bundle was there already, and has been used.
static Running UseStoryBundle(const std::string& name, std::function<void(const Engine::Bundle&)> use) {
    // The callback holds its own copy of the name and of `use`, because it may run after this
    // function has returned.
    return ContentDatabase::GetBundle(name, false, [name, use = std::move(use)](Ref<Engine::Bundle> bundle) {
        if (!bundle) return Engine::Log::error("Bundle " + name + " does not exist");
        use(*bundle);
    });
}

// Gives null after logging the error, so a caller has to test the result before using it. `kind`
// serves only the log.
template<class T> static Ref<T> ExtractAsset(const Engine::Bundle& bundle, const std::string& name, const char* kind) {
    const auto asset = bundle.asset<T>(name);
    if (asset) {
        Engine::Log::info("<<< " + (kind + (" " + asset->name())) + " extracted from bundle");
    } else {
        Engine::Log::error("Could not extract " + name + " from bundle " + bundle.name());
    }
    return asset;
}

Ref<StoryData> StoryManager::Data() { return Dunmere::Data::GameData::Get()->storyData; }

// The bundles of chapters and characters

Task StoryManager::LoadAssetBundles() {
    Reset();
    LoadAllCachedDialogues(); // the login has read them before, and the reset has emptied them

    const Running chapters =
        UseStoryBundle(DATA_BUNDLE_NAME, [this](const Engine::Bundle& bundle) { ExtractChapters(bundle); });
    if (chapters) co_yield Co::Wait(chapters);

    const auto manager = AssetBundleManager::Instance();
    // All the loads are started before the first wait, so they can overlap instead of queueing. An
    // empty handle stands for a bundle that has been used already and needs no wait.
    std::vector<Running> characters;
    for (const CharacterConfig& character : Data()->AllCharacters()) {
        if (manager->IsAssetBundleIncluded(character.assetBundleName)) characters.push_back(LoadCharacter(character));
    }
    for (const Running& character : characters) {
        if (character) co_yield Co::Wait(character);
    }

    StopListening(); // a second login may have overtaken this one
    // Remembered so that `StopListening` removes the handler from the same manager that it was
    // added to.
    m_bundleManager = manager;
    manager->OnAssetBundleLoaded.add(
        AssetBundleManager::AssetBundleLoadedDelegate::of<&StoryManager::HandleAssetBundleLoaded>(this));
}

void StoryManager::StopListening() {
    // The exchange empties the field at once, so a second call, or one without a subscription,
    // does nothing.
    if (const auto manager = std::exchange(m_bundleManager, nullptr)) {
        manager->OnAssetBundleLoaded.remove(
            AssetBundleManager::AssetBundleLoadedDelegate::of<&StoryManager::HandleAssetBundleLoaded>(this));
    }
}

// The subscription ends first, so no bundle event can refill the containers from here on. The
// empty scene name tells the next `SwitchSceneBundle` that there is nothing to unload.
void StoryManager::Reset() {
    StopListening();
    m_chapters.clear();
    m_cutsceneActions.clear();
    m_items.clear();
    m_characterEmotions.clear();
    m_remoteDialogues.clear();
    m_episodeSprites.clear();
    m_completedActions.clear();
    m_lastWatchedActionId = 0;
    m_activeSceneBundleName.clear();
    m_actionsInitError = m_initCompleted = false;
}

void StoryManager::HandleAssetBundleLoaded(AssetBundleManager::LoadedAssetBundle loadedAssetBundle) {
    const Engine::Bundle& bundle = *loadedAssetBundle.assetBundle;
    if (bundle.name().starts_with(StoryData::CHARACTER_BUNDLE_NAME_PREFIX)) {
        Engine::Log::info("Extracting character emotions from bundle: " + bundle.name());
        LoadCharacterEmotions(bundle, CharacterOfBundle(bundle.name()));
    } else if (bundle.name() == DATA_BUNDLE_NAME) {
        ExtractChapters(bundle);
    }
}

void StoryManager::ExtractChapters(const Engine::Bundle& bundle) {
    // The chapters can come more than once, at login and again with a bundle event. Emptying the
    // list lets the new ones replace the old. A chapter whose data is missing is logged and left
    // out, and the others still load.
    m_chapters.clear();
    for (const CutsceneChapterConfiguration& config : Data()->AllChapters()) {
        if (const auto chapter = ExtractAsset<CutsceneChapterData>(bundle, config.chapterDataName, "Chapter data"))
            AddChapter(chapter);
    }
    ExtractEpisodeImages(bundle);
}

void StoryManager::ExtractEpisodeImages(const Engine::Bundle& bundle) {
    const StoryConfiguration config = Data()->Config();
    for (const EpisodeConfiguration& episode : config.episodes) {
        // Episode 3 looks for "journal_image_episode3". A bundle without that image is no error:
        // the sprite found in another bundle then stays, while a found one replaces it.
        const auto image =
            bundle.asset<Engine::Sprite>("journal_image_episode" + std::to_string(episode.episodeNumber));
        if (image) m_episodeSprites[episode.episodeNumber] = image;
    }
}

Running StoryManager::LoadCharacter(const CharacterConfig& character) {
    // The config is captured by value, since the caller's reference may be gone by the time the
    // bundle arrives.
    return UseStoryBundle(character.assetBundleName, [this, character](const Engine::Bundle& bundle) {
        LoadCharacterEmotions(bundle, character);
        ExtractEpisodeImages(bundle);
    });
}

void StoryManager::LoadCharacterEmotions(const Engine::Bundle& bundle,
                                         const std::optional<CharacterConfig>& character) {
    if (!character) return Engine::Log::warning("No character config for bundle " + bundle.name());
    // The first successful extraction for a character is kept, and later bundles do not replace
    // it. A failed one leaves a null entry, so the next bundle tries again.
    auto& emotions = m_characterEmotions[character->id];
    if (!emotions) emotions = ExtractAsset<DialogueEmotionData>(bundle, character->emotionsDataName, "Character");
}

// The bundle of the scene

bool StoryManager::SwitchSceneBundle(const std::string& cutsceneName) {
    if (!cutsceneName.starts_with("cutscene_")) {
        Engine::Log::error("Invalid cutscene bundle name: " + cutsceneName);
        return false;
    }
    const std::string before = std::exchange(m_activeSceneBundleName, cutsceneName);
    if (!before.empty() && before != cutsceneName) ContentDatabase::UnloadBundle(before, true);
    return true;
}

// With an invalid name the callback is not called, and the log is the only sign of it.
void StoryManager::LoadCutsceneBundle(const std::string& cutsceneName, BundleCallback callback) {
    if (SwitchSceneBundle(cutsceneName)) ContentDatabase::GetBundle(cutsceneName, true, std::move(callback));
}

// Only the bookkeeping of `LoadCutsceneBundle`, without requesting the bundle: the earlier scene
// bundle is unloaded in the same way.
void StoryManager::SetLoadedCutsceneBundle(const std::string& cutsceneName) { SwitchSceneBundle(cutsceneName); }

void StoryManager::ExtractEmotionsFromCurrentChapter() {
    if (m_activeSceneBundleName.empty()) return Engine::Log::error("Cutscene bundle not set");
    const auto chapter = ContentDatabase::FindChapterConfig(m_activeSceneBundleName);
    if (!chapter) return;
    // The list may also name bundles that belong to no character, and these are skipped. The
    // handles from `LoadCharacter` are not kept, so this method returns without waiting for the
    // emotions.
    for (const std::string& bundleName : chapter->additionalAssetBundles) {
        if (const auto character = CharacterOfBundle(bundleName)) {
            Engine::Log::info("--- characterConfig " + character->id);
            LoadCharacter(*character);
        }
    }
}

// Delivered dialogues and texts

void StoryManager::LoadCachedAssets() {
    LoadAllCachedDialogues();
    for (const std::string& path : Dunmere::FileCache::LocalizationFilePaths())
        Kesmar::UI::Localizer::Instance()->LoadExternalLocalization(path);
}

void StoryManager::LoadAllCachedDialogues() {
    for (const std::string& path : Dunmere::FileCache::DialogueConfigPaths()) LoadCachedDialogues(path);
}

void StoryManager::LoadCachedDialogues(const std::string& path) {
    // Catching here, for one file at a time, lets the loop over the paths go on after a broken
    // file. The file is read completely before the first dialogue is stored, so a failed read adds
    // nothing.
    try {
        LoadDialogueConfig(JsonHelper::Deserialize<DialogueConfig>(path));
    } catch (const std::exception& error) {
        Engine::Log::error("Failed to load cached dialogues: " + path + "\n" + error.what());
    }
}

void StoryManager::LoadDialogueConfig(DialogueConfig dialogueConfig) {
    // Merges by name: a dialogue from a later file replaces one of the same name, and all other
    // names stay.
    for (auto& [name, dialogue] : dialogueConfig) m_remoteDialogues[name] = std::move(dialogue);
}

void StoryManager::UpdateDialogues(const std::vector<Ref<DialogueData>>& dialogues) const {
    for (const auto& dialogue : dialogues) {
        if (!dialogue) continue;
        const auto remote = m_remoteDialogues.find(dialogue->name());
        // A dialogue without a delivered version is given an explicit nothing instead of being
        // skipped. The found one is copied, so the map keeps its own.
        dialogue->SetRemoteDialogue(remote != m_remoteDialogues.end() ? std::optional(remote->second) : std::nullopt);
    }
}

} // namespace Highfold
