/*
 * Carries quests from start to claim and moves the player on when a chapter or secret report has
 * run out of them. Within this class quests are started through AddQuest, which lets
 * ProgressQuestSyncOperation decide whether one may start now. Claiming a quest adds its follow-up
 * quests and then checks whether the chapter or report is finished, which can open the next one
 * with its starting quest. Starts, claims and syncs are applied through the operation manager; the
 * only state kept here is a flag that says whether the host hears of changes. The flag is off
 * until StartSession has run with a current chapter.
 */
#include "core/meta/managers/meta_game_quest_manager.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/operations/quest_operations.h"

namespace Core::GameShared {

MetaGameQuestManager::MetaGameQuestManager(MetaGame& metaGame)
    : m_metaGame(metaGame), m_state(metaGame.State()), m_logger(metaGame.Logger()) {}

// The order matters: the sync and the completion check can finish quests and move to the next
// chapter, and StartNewQuests then works from the lists and the current chapter they leave behind.
void MetaGameQuestManager::StartSession(bool notify) {
    // Leaves before the guard below exists, so without a current chapter the notification flag
    // keeps its old value.
    if (!m_metaGame.CurrentChapter()) return;
    // Turns notifications back on when the function is left, also by an exception. A silent
    // session start therefore mutes the host only for its own duration, and later quest changes
    // are reported again.
    struct NotifyAgain {
        ~NotifyAgain() { flag = true; }
        bool& flag;
    } notifyAgain{m_notifyQuestsUpdated};
    m_notifyQuestsUpdated = notify;
    SyncQuestsToLevelProgress();
    CheckChapterCompletion();
    StartNewQuests();
}

void MetaGameQuestManager::SyncQuestsToLevelProgress() {
    // The static call answers whether a sync is needed, and the operation is applied only then.
    if (ProgressQuestSyncOperation::SyncQuestsToSagaProgress(MetaGameOperation::VERSION, *m_state.MasterConfig(),
                                                             m_state, m_logger, true))
        m_metaGame.OperationManager().Apply<ProgressQuestSyncOperation>();
    // Runs even if nothing was applied, so the host can be told of an update that changed no
    // quest.
    NotifyQuestsUpdated();
}

void MetaGameQuestManager::NotifyQuestsUpdated() {
    if (m_notifyQuestsUpdated) m_state.QuestsUpdated();
}

// The state of quests

std::shared_ptr<QuestState> MetaGameQuestManager::GetQuestState(int32_t questId) const {
    return QuestCompleteOperation::GetQuestState(m_state, questId);
}

bool MetaGameQuestManager::HasCompletedQuest(int32_t questId) const {
    return QuestCompleteOperation::HasCompletedQuest(*m_state.MasterConfig(), m_state, questId);
}

int32_t MetaGameQuestManager::GetCompletedSubTaskCount(int32_t questId) const {
    return QuestCompleteOperation::GetCompletedSubTaskCount(*m_state.MasterConfig(), m_state, questId);
}

bool MetaGameQuestManager::HasUnclaimedSubTasks(int32_t questId) const {
    return QuestCompleteOperation::HasUnclaimedSubTasks(*m_state.MasterConfig(), m_state, questId);
}

GenericList<std::shared_ptr<QuestState>> MetaGameQuestManager::GetPendingCompletedQuests() const {
    // Looks at active quests only, so a completed quest shows up here for as long as its state
    // stays in that list.
    return m_state.ActiveQuests.FindAll([](const std::shared_ptr<QuestState>& state) { return state->isCompleted; });
}

const Quest* MetaGameQuestManager::FindQuest(int32_t questId) const {
    return m_state.MasterConfig()->progressionConfig.FindQuest(questId);
}

std::string MetaGameQuestManager::GetQuestLevelPoolId(int32_t questId) const {
    // An id that the configuration lacks throws, so the empty result is given for known quests
    // only.
    if (!FindQuest(questId)) throw Exception("Quest missing: " + std::to_string(questId));
    return "";
}

// Starting quests

void MetaGameQuestManager::StartQuest(const Quest& quest) {
    const std::string id = std::to_string(quest.id);
    // A level quest needs levels left to play. Quests of other types can still start once the saga
    // levels have run out.
    if (quest.type == QuestType::Level && IsEndOfLevelContent()) {
        m_logger.Log("End of level content, cannot start quest: " + id);
        return;
    }
    m_metaGame.OperationManager().Apply<QuestStartOperation>(quest.id, m_metaGame.MaxSecretReport());
    m_logger.Log("Started quest: " + id);
    NotifyQuestsUpdated();
}

void MetaGameQuestManager::AddQuest(int32_t questId) {
    const auto config = m_state.MasterConfig();
    const Quest& quest = config->progressionConfig.GetQuest(questId);
    // A refused quest is no error here: it is skipped, and later calls can offer it again.
    if (ProgressQuestSyncOperation::CanAddQuest(*config, m_state, m_logger, questId)) StartQuest(quest);
}

void MetaGameQuestManager::AddQuests(const GenericList<int32_t>& questIds) {
    for (const int32_t questId : questIds) AddQuest(questId);
}

void MetaGameQuestManager::AddStartingQuest(const StoryContent& content) {
    // Zero or less stands for content without a starting quest.
    if (content.startingQuest > 0) AddQuest(content.startingQuest);
}

// Goes through the follow-ups of all completed quests again, not just the latest, so a follow-up
// that was refused earlier or entered the configuration later gets another chance.
void MetaGameQuestManager::StartNewQuests() {
    StartNextQuests(m_state.CompletedQuests);
    StartNextQuests(m_state.Secrets.completedQuests);
    const Chapter* chapter = m_metaGame.CurrentChapter();
    // Before the first level is won, there may be no completed quest to follow on from, so the
    // chapter's own starting quest is offered directly.
    if (chapter && m_metaGame.LevelProgress() == 0) AddStartingQuest(*chapter);
}

void MetaGameQuestManager::StartNextQuests(const GenericList<int32_t>& completedQuests) {
    // The list passed in can be the host's own, and Count() is read again on each pass, so ids
    // appended during the loop are visited too.
    const auto config = m_state.MasterConfig();
    for (int32_t i = 0; i < completedQuests.Count(); ++i) { // the host can change the list when it is told of a quest
        // A chapter can be delivered with fewer quests than it had.
        if (const Quest* quest = config->progressionConfig.TryFindQuest(completedQuests[i])) {
            AddQuests(quest->nextQuests);
        } else {
            m_logger.LogWarning("Missing completed quest: " + std::to_string(completedQuests[i]));
        }
    }
}

// Claiming

void MetaGameQuestManager::ClaimSubTask(int32_t questId) {
    const std::string id = std::to_string(questId);
    const auto config = m_state.MasterConfig();
    const Quest& quest = config->progressionConfig.GetQuest(questId);
    // A sub task is known by a parentGroup above zero, which is the quest id of its group.
    if (quest.parentGroup <= 0) throw Exception("Quest is not a sub task: " + id);
    // The claimable test is made on the group and the active test on the sub task itself. Both
    // come before the operation, so a refused claim applies nothing.
    if (!HasUnclaimedSubTasks(quest.parentGroup))
        throw Exception("Quest group has no claimable sub tasks: " + std::to_string(quest.parentGroup));
    if (!GetQuestState(questId)) throw Exception("Quest not active: " + id);
    m_metaGame.OperationManager().Apply<ClaimSubTaskOperation>(questId);
}

// Claims in a fixed order: apply the operation, collect the bundle, add follow-ups, tell the host,
// then check for the end of the chapter or report. A quest that is not active gives an empty list,
// while an active one that cannot be claimed yet throws.
GenericList<std::shared_ptr<ItemBundle>> MetaGameQuestManager::ClaimCompletedQuest(int32_t questId) {
    const std::string id = std::to_string(questId);
    const auto config = m_state.MasterConfig();
    const Quest& quest = config->progressionConfig.GetQuest(questId);
    const auto state = GetQuestState(questId);
    if (!state) {
        m_logger.LogWarning("Quest not active: " + id);
        return {};
    }
    // Three ways to qualify: the quest is completed, its configuration allows an immediate claim,
    // or it is a sub task whose group has something unclaimed.
    const bool canClaim = state->isCompleted || quest.CanClaimImmediately() ||
                          (quest.parentGroup > 0 && HasUnclaimedSubTasks(quest.parentGroup));
    if (!canClaim) throw Exception("Quest not completed: " + id);

    // Kept in a shared pointer because BundleId() is read from the same operation after it has
    // been applied.
    const auto operation = std::make_shared<QuestCompleteOperation>(questId);
    m_metaGame.OperationManager().Apply(operation);
    GenericList<std::shared_ptr<ItemBundle>> claimed;
    // A quest may leave no bundle behind, so the result holds either no entry or one.
    if (m_metaGame.Inventory().GetBundle(operation->BundleId()))
        claimed.Add(m_metaGame.Inventory().ClaimBundle(operation->BundleId()));
    m_logger.Log("Claimed completed quest: " + id);
    // Follow-ups go in before the host is told, so a handler of QuestCompleted already finds those
    // that could start.
    AddQuests(quest.nextQuests);
    if (m_notifyQuestsUpdated) {
        m_state.QuestCompleted(questId);
        m_state.QuestsUpdated();
    }
    // Comes after the follow-ups for the same reason as in StartSession: the check sees the quests
    // as they stand now. The quest id alone decides which of the two lines is checked.
    Chapter::IsSecrets(questId) ? CheckSecretReportCompletion() : CheckChapterCompletion();
    return claimed;
}

// True only for an active, uncompleted quest whose rewards give collection items and whose token
// price the player can meet.
bool MetaGameQuestManager::CanClaimSecretsQuestProgress(int32_t questId) {
    const auto state = GetQuestState(questId);
    if (!state || state->isCompleted) return false;
    const Quest* quest = FindQuest(questId);
    if (!quest) {
        m_logger.LogError("Missing quest: " + std::to_string(questId));
        return false;
    }
    if (!quest->rewards || !quest->rewards->GivesCollectionItems()) return false;
    using Claim = ClaimSecretsQuestProgressOperation;
    const auto config = m_state.MasterConfig();
    const int64_t tokens =
        Claim::GetRequiredSecretTokenCount(*config, *state, Claim::CountCompletedItems(*config, m_state, *quest));
    // A price of zero means there is nothing to claim. With a price of 3, a balance of 3 is enough
    // and 2 is not.
    return tokens > 0 && m_metaGame.GetConsumables(ConsumableType::SecretToken) >= tokens;
}

void MetaGameQuestManager::ClaimSecretsQuestProgress(int32_t questId) {
    // Checks again, whatever the caller checked before, and a refusal is logged instead of thrown.
    if (!CanClaimSecretsQuestProgress(questId)) {
        m_logger.LogError("Cannot claim progress for a secrets quest: " + std::to_string(questId));
        return;
    }
    m_metaGame.OperationManager().Apply<ClaimSecretsQuestProgressOperation>(questId, m_metaGame.MaxSecretReport());
}

// Chapters and secret reports

bool MetaGameQuestManager::IsChapterCompleted(int32_t chapterId) const {
    const Chapter* chapter = m_state.MasterConfig()->progressionConfig.FindChapter(chapterId);
    // An unknown id throws, since false would look like a chapter still in play.
    if (!chapter) throw Exception("Missing chapter: " + std::to_string(chapterId));
    return IsEndOfStoryQuestContent(*chapter);
}

bool MetaGameQuestManager::IsSecretReportCompleted(int32_t secretReportId) const {
    const SecretReport* report = m_state.MasterConfig()->progressionConfig.FindSecretReport(secretReportId);
    if (!report) throw Exception("Missing secret report: " + std::to_string(secretReportId));
    return IsEndOfStoryQuestContent(*report);
}

bool MetaGameQuestManager::IsEndOfStoryQuestContent(const StoryContent& content) const {
    return ProgressQuestSyncOperation::IsEndOfStoryQuestContent(*m_state.MasterConfig(), m_state, content);
}

bool MetaGameQuestManager::IsEndOfLevelContent() const {
    // Progress equal to the count is already the end: with 200 saga levels, 199 leaves one to play
    // and 200 leaves none.
    return m_metaGame.SagaLevelProgress() >=
           m_state.MasterConfig()->progressionConfig.GetLevelCount(LevelPackOrderId::Saga);
}

// Moves on by one chapter per call at most, because the chapter opened by CompleteChapter is not
// checked in turn.
void MetaGameQuestManager::CheckChapterCompletion() {
    const Chapter* chapter = m_metaGame.CurrentChapter();
    if (chapter && IsEndOfStoryQuestContent(*chapter)) CompleteChapter();
}

void MetaGameQuestManager::CheckSecretReportCompletion() {
    const SecretReport* report = m_metaGame.CurrentSecretReport(); // not every chapter has one
    if (report && IsEndOfStoryQuestContent(*report)) CompleteSecretReport();
}

void MetaGameQuestManager::CompleteChapter() {
    const int32_t number = m_metaGame.ChapterProgress();
    // The number is the place in the chapter order and the id is the key of the configuration
    // entry. Only the number is counted up.
    const int32_t id = m_state.MasterConfig()->progressionConfig.GetChapterId(number);
    m_logger.Log("Completed chapter: " + std::to_string(number) + ", id: " + std::to_string(id));
    StartChapter(number + 1);
}

void MetaGameQuestManager::CompleteSecretReport() {
    const int32_t number = m_metaGame.SecretReportProgress();
    // Secret reports share the chapter order, so their ids come from GetChapterId as well.
    const int32_t id = m_state.MasterConfig()->progressionConfig.GetChapterId(number);
    m_logger.Log("Completed secret report: " + std::to_string(number) + ", id: " + std::to_string(id));
    StartSecretReport(number + 1);
}

void MetaGameQuestManager::StartChapter(int32_t chapterNumber) {
    const auto config = m_state.MasterConfig();
    const int32_t id = config->progressionConfig.GetChapterId(chapterNumber);
    m_logger.Log("Starting chapter: " + std::to_string(chapterNumber) + ", id: " + std::to_string(id));
    // Past the last chapter there is no entry to find. The current chapter then stays as it is,
    // and the finished one remains current.
    if (const Chapter* chapter = config->progressionConfig.FindChapter(id)) {
        // Set before the starting quest is added, so the quest starts with the new chapter already
        // current.
        m_metaGame.SetCurrentChapter(chapterNumber);
        AddStartingQuest(*chapter);
    } else {
        m_logger.Log("Cannot start chapter: " + std::to_string(id));
    }
}

void MetaGameQuestManager::StartSecretReport(int32_t chapterNumber) {
    const auto config = m_state.MasterConfig();
    const int32_t id = config->progressionConfig.GetChapterId(chapterNumber);
    m_logger.Log("Starting chapter: " + std::to_string(chapterNumber) + ", id: " + std::to_string(id));
    // Works as StartChapter does: without a report under this id, the current secret report does
    // not move.
    if (const SecretReport* report = config->progressionConfig.FindSecretReport(id)) {
        m_metaGame.SetCurrentSecretReport(chapterNumber);
        AddStartingQuest(*report);
    } else {
        m_logger.Log("Cannot start secret report: " + std::to_string(id));
    }
}

int32_t MetaGameQuestManager::CountLevels(const StoryContent& content, const std::function<bool(const Quest&)>& isEnd) {
    int32_t levels = 0;
    for (const Quest& quest : content.quests) {
        levels = BoundedSum(levels, quest.LevelCount());
        // The test follows the addition, so the accepted quest counts too. For quests of 5, 10 and
        // 8 levels, accepting the second gives 15; with an empty `isEnd`, or one that accepts
        // none, the result is 23.
        if (isEnd && isEnd(quest)) break;
    }
    return levels;
}

} // namespace Core::GameShared
