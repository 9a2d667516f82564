#pragma once

#include "client/common.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/story/content/cutscene_chapter_data.h"
#include "client/story/content/dialogue_data.h"
#include "client/story/content/story_data.h"
#include "client/world/world_tutorials/ab_test_tutorial.h"
#include "core/board/runtime/game_random.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Core::GameShared {
class MetaGameHost;
}

namespace Highfold {

// The story of the running game: its chapters and what they reveal, which actions the player has watched, and which one
// comes next. A look-up of something that the story lacks is logged, and gives none.
class StoryManager {
public:
    using Action = Ref<CutsceneActionData>;
    using Chapter = Ref<CutsceneChapterData>;
    using Item = Ref<JournalItemData>;
    using DialogueConfig = std::map<std::string, DialogueData::Dialogue>; // a delivered file: dialogues by their names
    using BundleCallback = std::function<void(Ref<Engine::Bundle>)>;      // none: it cannot be had

    static constexpr const char* DATA_BUNDLE_NAME = "cutscenes_data";

    std::vector<std::string> LevelBackgrounds; // names of pictures in the temporary cache folder
    std::optional<FTUE::CutsceneTutorialTrigger> ActiveTutorialTrigger; // which has interrupted the last cutscene

    StoryManager() = default;
    StoryManager(const StoryManager&) = delete;
    StoryManager& operator=(const StoryManager&) = delete;
    ~StoryManager() { StopListening(); }

    static Ref<StoryData> Data();

    // Loading, in the order of a login
    void LoadCachedAssets();
    Task LoadAssetBundles();
    void InitActions(); // once after each reset
    void RefreshCompletedActions(const Core::GameShared::MetaGameHost& metaGameState);
    bool IsBehind(const Core::GameShared::MetaGameHost& metaGameState) const; // which the server has changed since
    bool Validate() const;

    void Reset();
    void AddChapter(Chapter chapter) { m_chapters.push_back(chapter); } // in story order

    // Delivered dialogues
    void LoadCachedDialogues(const std::string& path); // a file that cannot be read changes nothing
    void LoadDialogueConfig(DialogueConfig dialogueConfig);
    void UpdateDialogues(const std::vector<Ref<DialogueData>>& dialogues) const;

    // The bundle of a cutscene's scene. One is loaded at a time.
    void LoadCutsceneBundle(const std::string& cutsceneName, BundleCallback callback);
    void SetLoadedCutsceneBundle(const std::string& cutsceneName);
    void ExtractEmotionsFromCurrentChapter();

    // Content
    const std::vector<Chapter>& AllChapters() const { return m_chapters; }
    Chapter LastChapter() const;
    Action EndOfStoryAction() const;                                    // the last chapter's last; or none
    Chapter GetChapterData(int episodeNumber, int chapterNumber) const; // none is no error
    std::vector<Action> AllActions() const;
    Action FindCutsceneActionById(int id) const;
    const std::vector<Item>& AllItems() const { return m_items; } // in story order
    Item FindItemById(int id) const;
    Ref<DialogueEmotionData> FindCharacterEmotions(const std::string& characterId) const;
    Ref<Engine::Sprite> GetEpisodeImage(int episodeNumber) const;

    // Progress
    void SaveCompletedAction(Action action); // here alone: the saved list changes by an operation
    bool IsActionCompleted(int actionId) const { return m_completedActions.contains(actionId); }
    bool IsActionCompleted(Action action) const;
    bool ParentActionsCompleted(Action action) const;
    bool IsChapterStarted(Chapter chapter) const { return IsActionCompleted(chapter->FirstAction()); }
    bool IsChapterProgressCompleted(Chapter chapter) const;
    bool IsEpisodeProgressCompleted(int episodeNumber) const;
    bool IsEndOfContent() const;
    int GetLastWatchedActionId() const { return m_lastWatchedActionId; } // 0 for none
    int GetLastWatchedActionIndex() const;                               // in `AllActions`, from 1; -1 for none
    Action GetLastWatchedCutsceneAction() const;
    Action GetNextCutsceneAction() const; // at which the story stands: the player sees its scene and its hotspots
    Action GetNextAction(Action action) const;
    std::vector<Item> CollectedItems() const; // with none in the place of an unknown one
    static bool IsItemCollected(int itemId);

    // Pictures of the current scene, for behind the board
    void ClearBackgrounds();
    Ref<Engine::Texture> LoadRandomBackgroundTexture(); // never the same twice in a row; or none

private:
    void HandleAssetBundleLoaded(Kesmar::AssetBundleManager::LoadedAssetBundle loadedAssetBundle);
    void StopListening();
    void LoadAllCachedDialogues();
    void ExtractChapters(const Engine::Bundle& bundle);
    void ExtractEpisodeImages(const Engine::Bundle& bundle);
    Running LoadCharacter(const CharacterConfig& character);
    void LoadCharacterEmotions(const Engine::Bundle& bundle, const std::optional<CharacterConfig>& character);
    bool SwitchSceneBundle(const std::string& cutsceneName);

    bool IndexAction(Action action);
    void RegisterItem(Item item);
    void ReportInitError(const std::string& message);
    void InitStoryProgress(const Core::GameShared::MetaGameHost& metaGameState);

    std::vector<Chapter> m_chapters;
    std::map<int, Action> m_cutsceneActions;
    std::vector<Item> m_items;
    std::map<std::string, Ref<DialogueEmotionData>> m_characterEmotions;
    DialogueConfig m_remoteDialogues;
    std::map<int, Ref<Engine::Sprite>> m_episodeSprites;
    std::set<int> m_completedActions;
    int m_lastWatchedActionId = 0;
    std::string m_activeSceneBundleName;
    bool m_actionsInitError = false;
    bool m_initCompleted = false;
    std::optional<Core::GameShared::GameRandom> m_random;
    int m_lastRandomBackGroundId = -1;
    Ref<Kesmar::AssetBundleManager> m_bundleManager; // while this listens to it
};

} // namespace Highfold
