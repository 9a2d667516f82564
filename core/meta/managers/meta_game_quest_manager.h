#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
class MetaGameLogger;
struct Quest;
struct QuestState;
struct StoryContent;

// Moves the player through the quests of chapters and secret reports.
class MetaGameQuestManager {
public:
    explicit MetaGameQuestManager(MetaGame& metaGame);

    // Brings the quests in line with the levels won, and starts new ones. The host hears of it only if `notify`.
    void StartSession(bool notify);
    void SyncQuestsToLevelProgress();

    std::shared_ptr<QuestState> GetQuestState(int32_t questId) const;
    bool HasCompletedQuest(int32_t questId) const;
    int32_t GetCompletedSubTaskCount(int32_t questId) const;
    bool HasUnclaimedSubTasks(int32_t questId) const;
    GenericList<std::shared_ptr<QuestState>> GetPendingCompletedQuests() const;
    const Quest* FindQuest(int32_t questId) const;
    std::string GetQuestLevelPoolId(int32_t questId) const; // always empty

    void StartQuest(const Quest& quest);
    void AddQuest(int32_t questId); // if it can be added now
    void AddQuests(const GenericList<int32_t>& questIds);
    void StartNewQuests();
    void StartNextQuests(const GenericList<int32_t>& completedQuests);

    void ClaimSubTask(int32_t questId);
    // The bundles that the quest gave.
    GenericList<std::shared_ptr<ItemBundle>> ClaimCompletedQuest(int32_t questId);
    bool CanClaimSecretsQuestProgress(int32_t questId);
    void ClaimSecretsQuestProgress(int32_t questId);

    bool IsChapterCompleted(int32_t chapterId) const;
    bool IsSecretReportCompleted(int32_t secretReportId) const;
    bool IsEndOfStoryQuestContent(const StoryContent& content) const;
    bool IsEndOfLevelContent() const;
    void CheckChapterCompletion();
    void CheckSecretReportCompletion();
    void CompleteChapter();
    void CompleteSecretReport();
    void StartChapter(int32_t chapterNumber);
    void StartSecretReport(int32_t chapterNumber);

    // Up to and including the first quest that `isEnd` accepts.
    static int32_t CountLevels(const StoryContent& content, const std::function<bool(const Quest&)>& isEnd = {});

private:
    void NotifyQuestsUpdated();
    void AddStartingQuest(const StoryContent& content); // not every chapter has quests

    MetaGame& m_metaGame;
    MetaGameHost& m_state;
    MetaGameLogger& m_logger;
    bool m_notifyQuestsUpdated = false;
};

} // namespace Core::GameShared
