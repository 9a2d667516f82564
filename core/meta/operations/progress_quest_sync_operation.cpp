/*
 * Rebuilds the player's active and completed quests from the number of levels won in the chapter.
 * QuestSync first tidies both lists, then walks the quest graph from the starting quest and spends
 * the won levels on one quest after another. Quests before the point where the levels run out are
 * completed, those at that point are started or kept, and later ones lose their state unless a
 * group still holds them. SyncQuestsToSagaProgress runs this on the save or, for a dry run, on a
 * copy, and compares the two. CanAddQuest and its helpers answer separate questions about the same
 * lists.
 */
#include "core/meta/operations/progress_quest_sync_operation.h"

#include "base/fields.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/quest_line.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/state/synced_save_data.h"

#include <algorithm>
#include <map>

namespace Core::GameShared {

bool ProgressQuestSyncOperation::CanAddQuest(const MasterConfiguration& masterConfig,
                                             const IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                             int32_t questId, const std::set<int32_t>* completedQuests) {
    // A quest of another chapter is refused without a log entry, while one of the right chapter
    // that the configuration lacks is logged as an error.
    if (Chapter::ChapterFromId(questId) != GetCurrentChapterIdForAddQuest(masterConfig, saveData, questId))
        return false;
    const Quest* quest = masterConfig.progressionConfig.FindQuest(questId);
    if (!quest) {
        logger.LogError("Missing quest: " + std::to_string(questId));
        return false;
    }
    if (QuestCompleteOperation::GetQuestState(saveData, questId)) return false;
    for (const int32_t required : quest->requiredQuests)
        if (!QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, required)) return false;
    // The caller's set goes into this last check only, not into the checks of the required quests.
    return !QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, questId, completedQuests);
}

int32_t ProgressQuestSyncOperation::GetCurrentChapterIdForAddQuest(const MasterConfiguration& masterConfig,
                                                                   const IMetaGameSyncedSaveData& saveData,
                                                                   int32_t questId) {
    // The line is chosen by the quest, so the level below is the one reached in that quest's own
    // line.
    const QuestLine line = QuestLine::Of(questId, masterConfig, saveData);
    const auto level = line.ReachedLevel();
    if (!level) return -1;
    // Once a level of a chapter is won, the one before it is over.
    return masterConfig.progressionConfig.GetChapterId(level->levelNumber != 0 ? level->chapterNumber
                                                                               : line.GetCurrentChapter(*level));
}

bool ProgressQuestSyncOperation::IsEndOfStoryQuestContent(const MasterConfiguration& masterConfig,
                                                          const IMetaGameSyncedSaveData& saveData,
                                                          const StoryContent& content) {
    // Content without quests counts as finished.
    for (const Quest& quest : content.quests)
        if (!QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, quest.id)) return false;
    return true;
}

namespace {

// Which of the quests that are open together takes the next levels.
class NextQuestSorting {
public:
    // Choices go in the order in which the player made them.
    explicit NextQuestSorting(const GenericList<int32_t>& completedQuests) : m_completedQuestIds(completedQuests) {}

    // Negative when a goes first. The weight of the type decides, then for two choices the
    // player's order, then the id, so two different quests never tie.
    int32_t Compare(const Quest* a, const Quest* b) const {
        if (const int32_t difference = SortValue(a->type) - SortValue(b->type)) return difference;
        if (a->type == QuestType::Choice && b->type == QuestType::Choice) {
            const int32_t placeA = m_completedQuestIds.IndexOf(a->id);
            const int32_t placeB = m_completedQuestIds.IndexOf(b->id);
            // With 12 and then 7 in the completed list, choice 12 goes before 7 despite its higher
            // id. A choice that was made goes before one that was not.
            if (placeA >= 0 && placeB >= 0) return placeA - placeB;
            if (placeA != placeB) return placeA >= 0 ? -1 : 1;
        }
        // Compares instead of subtracting, so ids far apart cannot overflow.
        return a->id < b->id ? -1 : a->id > b->id;
    }

private:
    // Lower values go first, so choices come behind the other open quests. SyncGetNextQuest relies
    // on this when it falls back to the first candidate.
    static int32_t SortValue(QuestType type) {
        switch (type) {
        case QuestType::SecretsKey:
            return 9;
        case QuestType::Group:
            return 10;
        case QuestType::Choice:
            return 100;
        case QuestType::ChoiceGroup:
            return 1000;
        default:
            return 0;
        }
    }

    // A copy from the start of the walk. The walk adds and removes completed quests in the save,
    // which must not change the order midway.
    GenericList<int32_t> m_completedQuestIds;
};

bool IsChoice(const Quest& quest) { return quest.type == QuestType::Choice || quest.type == QuestType::ChoiceGroup; }

// Walks through the quests of a chapter and spends the levels won on them. Where the levels run out, the player is.
class QuestSync {
public:
    // Good for a single Run, as the fields of the walk are not reset. The references must stay
    // valid until then.
    QuestSync(int32_t metaVersion, const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
              MetaGameLogger& logger, const ChapterLevel& level)
        : m_metaVersion(metaVersion), m_masterConfig(masterConfig), m_progression(masterConfig.progressionConfig),
          m_saveData(saveData), m_logger(logger), m_line(QuestLine::Story(masterConfig, saveData)),
          m_chapterNumber(level.chapterNumber), m_levelProgress(level.levelNumber) {}

    // False when the chapter has no content to walk through.
    bool Run(bool dryRun) {
        // Goes first, because the later steps compare chapter ids taken from the quest ids.
        ApplyChapterVariantMapping();
        // May step back to the chapter before, so the content can be looked up only afterwards.
        StayInPreviousChapter();
        m_content = m_line.FindContent(m_chapterNumber);
        if (!m_content) {
            m_logger.LogWarning("Story content config not available for quest sync: " +
                                std::to_string(m_progression.GetChapterId(m_chapterNumber)) + " - Normal");
            return false;
        }
        m_logger.Log("Syncing chapter " + std::to_string(m_content->id) + " - Normal quests to level progress: " +
                     std::to_string(m_levelProgress) + ", dry run: " + (dryRun ? "True" : "False"));
        RemoveObsoleteChapterQuests();
        CompletePreviousChapterQuests();
        Walk();
        // An active quest must not be listed as completed as well; the active state wins.
        for (const auto& state : m_saveData.ActiveQuests) m_saveData.CompletedQuests.Remove(state->id);
        return true;
    }

private:
    // Before the walk

    void ApplyChapterVariantMapping() {
        // The first matching entry applies, and only once: with mappings 3 to 8 and 8 to 9, a
        // quest of chapter 3 ends up in chapter 8. Its number within the chapter stays.
        const auto map = [this](int32_t questId) {
            for (const ChapterVariantMapping& variant : m_progression.chapterVariantMapping)
                if (variant.oldId == Chapter::ChapterFromId(questId))
                    return Chapter::MakeId(variant.newId, Chapter::NumberFromId(questId));
            return questId;
        };
        for (const auto& state : m_saveData.ActiveQuests) state->id = map(state->id);
        for (int32_t& questId : m_saveData.CompletedQuests) {
            const int32_t mapped = map(questId);
            if (mapped == questId) continue;
            m_logger.Log("Updated completed quest id: " + std::to_string(questId) + " -> " + std::to_string(mapped));
            questId = mapped;
        }
    }

    // Until the first level of a chapter is won, quests that are still open keep the player in the one before.
    void StayInPreviousChapter() {
        if (m_levelProgress != 0 || !m_line.FindContent(m_chapterNumber - 1)) return;
        const int32_t previous = m_progression.GetChapterId(m_chapterNumber - 1);
        const auto isOfPrevious = [&](const std::shared_ptr<QuestState>& state) {
            return Chapter::ChapterFromId(state->id) == previous;
        };
        if (m_saveData.ActiveQuests.FindIndex(isOfPrevious) < 0) return;
        --m_chapterNumber;
        // The earlier chapter counts as fully won. With no level won in chapter 4 and 12 levels in
        // chapter 3, the walk covers chapter 3 with a progress of 12.
        m_levelProgress = m_line.LevelCount(m_chapterNumber);
    }

    void RemoveObsoleteChapterQuests() {
        const int32_t current = m_progression.GetChapterId(m_chapterNumber);
        const int32_t previous = m_progression.GetChapterId(m_chapterNumber - 1);
        m_saveData.ActiveQuests.KeepAll([&](const std::shared_ptr<QuestState>& state) {
            // A chapter can be delivered with fewer quests than it had.
            if (!m_progression.TryFindQuest(state->id)) {
                m_logger.LogWarning("Removed missing quest: " + std::to_string(state->id));
                return false;
            }
            const int32_t chapter = Chapter::ChapterFromId(state->id);
            // An active quest of the previous chapter stays only until the first level of this one
            // is won, while completed ones of that chapter are kept below regardless.
            return chapter == current || (chapter == previous && m_levelProgress <= 0);
        });
        m_saveData.CompletedQuests.KeepAll([&](int32_t questId) {
            const int32_t chapter = Chapter::ChapterFromId(questId);
            return chapter == current || chapter == previous;
        });
    }

    void CompletePreviousChapterQuests() {
        const StoryContent* previous = m_line.FindContent(m_chapterNumber - 1);
        if (!previous) return;
        // Whatever is not still active there is taken as done, even if the save had no record of
        // it.
        for (const Quest& quest : previous->quests)
            if (!GetQuestState(quest.id)) AddCompleted(quest.id);
    }

    // The walk

    void Walk() {
        const NextQuestSorting sorting(m_saveData.CompletedQuests);
        if (m_content->startingQuest > 0) AddQuest(m_content->startingQuest);
        // Ends because a quest can become a candidate only once; AddCandidate throws on the second
        // time.
        while (!m_candidates.IsEmpty()) {
            // Sorted anew each round, since AddQuest appends the quests opened by the last step.
            m_candidates.Sort(sorting);
            const Quest& quest = SyncGetNextQuest();
            // From here on the sum marks the end of this quest. With 5 levels won and quests of 3,
            // 2, 4 and 2 levels in a row, the ends are 3, 5, 9 and 11: the first two are past, the
            // third is current as 9 <= 5 + 4, and the fourth lies ahead as 11 > 5 + 2.
            m_walkProgress = BoundedSum(m_walkProgress, quest.LevelCount());
            if (!m_frontier && IsFrontier(quest)) m_frontier = &quest;

            // Once the frontier is found nothing counts as past any more. A group that is being
            // waited for is not past either, even if the levels would cover it.
            if (!m_frontier && m_walkProgress <= m_levelProgress && quest.id != m_pendingGroup) {
                // Remembers the parent for a sub-task and the quest itself for a group; MustWait
                // then holds back the quests outside that group.
                if (HandlePastQuest(quest)) m_pendingGroup = quest.parentGroup > 0 ? quest.parentGroup : quest.id;
            } else {
                // A quest at or beyond the player's place cannot be over, whatever the save says.
                m_saveData.CompletedQuests.Remove(quest.id);
                // The levels of the quest reach to where the player is, or beyond.
                const bool isCurrent = m_frontier ? m_frontier == &quest
                                                  : m_walkProgress <= BoundedSum(m_levelProgress, quest.LevelCount());
                isCurrent ? HandleCurrentQuest(quest) : HandleFutureQuest(quest);
            }
            // Must precede the loop below, because IsOpen looks for this quest among the walked
            // ones.
            m_walked.insert(quest.id);
            for (const int32_t next : quest.nextQuests) AddQuest(next);
        }
    }

    void AddQuest(int32_t questId) {
        const Quest& quest = m_progression.GetQuest(questId);
        // Not lost: it is tried again when another walked quest names it among its next quests.
        if (!IsOpen(quest)) return;
        AddCandidate(quest);
        // Sub-tasks become candidates at the same walk progress as their group, so they share its
        // start.
        for (const int32_t id : quest.subTasks) {
            const Quest& subTask = m_progression.GetQuest(id);
            if (IsOpen(subTask)) AddCandidate(subTask);
        }
    }

    bool IsOpen(const Quest& quest) const {
        for (const int32_t required : quest.requiredQuests)
            if (!m_walked.contains(required)) return false;
        return true;
    }

    void AddCandidate(const Quest& quest) {
        // Whatever several quests lead to must require them all. Else it would be played twice, or for ever.
        if (!m_startProgress.emplace(quest.id, m_walkProgress).second)
            throw Exception("Quest is reached twice: " + std::to_string(quest.id));
        // Points into the configuration, as do the other quest pointers of the walk.
        m_candidates.Add(&quest);
    }

    const Quest& SyncGetNextQuest() {
        // What is done comes first, as long as there are levels for it. What takes no levels needs none, or the player
        // would have to do it again.
        const auto isDone = [this](const Quest* quest) {
            const int32_t needed = quest->LevelCount() == 0 ? 0 : 1;
            // With 4 levels won and 4 spent, a done quest that has levels is not preferred, but
            // one without levels still is.
            return BoundedDifference(m_levelProgress, m_walkProgress) >= needed && IsDone(quest->id);
        };
        // If none is done, the first in sorting order is taken.
        int32_t index = std::max(m_candidates.FindIndex(isDone), 0);
        const bool onlyChoices = m_candidates.FindIndex([](const Quest* quest) { return !IsChoice(*quest); }) < 0;
        // Even a choice already made must wait while another kind of quest is open. Index 0 is
        // then no choice, since the sorting puts choices last.
        if (IsChoice(*m_candidates[index]) && !onlyChoices) index = 0;
        // Refers to the quest itself and not to the slot in the list, so it stays valid after the
        // removal.
        const Quest& next = *m_candidates[index];
        m_candidates.RemoveAt(index);
        return next;
    }

    // A quest without levels that the player has reached but not done: nothing behind it can have begun.
    bool IsFrontier(const Quest& quest) const {
        if (quest.type == QuestType::Level || quest.LevelCount() != 0 || !quest.subTasks.IsEmpty()) return false;
        // The walk progress already includes this quest, but it adds no levels, so equality means
        // that the player stands right here.
        if (m_walkProgress != m_levelProgress || IsDone(quest.id)) return false;
        for (const int32_t next : quest.nextQuests)
            if (GetQuestState(next) || m_saveData.CompletedQuests.Contains(next)) return false;
        return true;
    }

    // True when the rest must wait for the quest's group.
    bool HandlePastQuest(const Quest& quest) {
        // The parent for a sub-task, the quest itself if it has sub-tasks, otherwise 0 for no
        // group.
        const int32_t group = quest.parentGroup > 0 ? quest.parentGroup : !quest.subTasks.IsEmpty() ? quest.id : 0;
        const auto state = GetQuestState(quest.id);
        if (state && state->isCompleted) { // waits to be claimed
            // An unclaimed sub-task needs its group to be active, so a missing one is started
            // again.
            if (group > 0 && !GetQuestState(group)) UpdateParentGroupState(group, StartQuest(group));
            return group > 0;
        }
        m_completed.insert(quest.id);
        // Nothing is left to update when the quest had no state, belongs to no group or its group
        // is over, so it goes straight to the completed ones.
        if (!state || group <= 0 || HasEnded(group)) {
            AddCompleted(quest.id);
            RemoveQuestState(quest.id);
            return false;
        }
        auto groupState = GetQuestState(group);
        // The group is still running, so an earlier mark that it is over is taken back, unless the
        // quest is the group itself.
        if (group != quest.id) m_completed.erase(group);
        m_saveData.CompletedQuests.Remove(group);
        if (!groupState) groupState = StartQuest(group);
        AddCompleted(quest.id);
        RemoveQuestState(quest.id);
        // Uses the pointer fetched earlier, which keeps the state alive even if the quest is the
        // group and was just removed from the active list.
        UpdateParentGroupState(group, groupState);
        return true;
    }

    void HandleCurrentQuest(const Quest& quest) {
        if (MustWait(quest)) {
            RemoveQuestState(quest.id);
        } else {
            // Nothing new starts while a group is pending, and the chapter's first quest also
            // waits until the previous chapter has no open quests.
            if (m_pendingGroup <= 0 && !GetQuestState(quest.id) &&
                (quest.id != m_content->startingQuest || !m_line.HasOpenQuests(m_chapterNumber - 1)))
                StartQuest(quest.id);
            if (quest.parentGroup > 0) UpdateParentGroupState(quest.parentGroup, GetOrStart(quest.parentGroup));
            // Comes after the start, so that a quest begun just now gets its count too.
            UpdateGrindQuestState(quest);
        }
        // What is open at the same place starts together.
        for (const Quest* other : m_candidates) {
            // Choices are exempt here: they are kept or started even while a group is pending.
            if (MustWait(*other) && !IsChoice(*other)) {
                RemoveQuestState(other->id);
            } else {
                GetOrStart(other->id);
            }
        }
    }

    // Leaves quests without a state alone. A group is recounted. A sub-task keeps its state only
    // if its start lies within the won levels and its group is active or can be started; other
    // quests lose theirs.
    void HandleFutureQuest(const Quest& quest) {
        const auto state = GetQuestState(quest.id);
        if (!state) return;
        if (!quest.subTasks.IsEmpty()) {
            UpdateParentGroupState(quest.id, state);
        } else if (quest.parentGroup <= 0 || StartOf(quest.id) > m_levelProgress || !GetOrStart(quest.parentGroup)) {
            RemoveQuestState(quest.id);
        }
    }

    // Groups and grinds

    bool MustWait(const Quest& quest) const {
        return m_pendingGroup > 0 && quest.id != m_pendingGroup && quest.parentGroup != m_pendingGroup;
    }

    bool HasEnded(int32_t group) const {
        int32_t end = StartOf(group);
        // Sub-tasks count as played one after another. A start of 4 with sub-tasks of 2 and 3
        // levels ends at 9, and the group has ended only from 10 won levels on.
        for (const int32_t subTask : m_progression.GetQuest(group).subTasks)
            end = BoundedSum(end, m_progression.GetQuest(subTask).LevelCount());
        return end < m_levelProgress;
    }

    // Counts the group's progress afresh from its sub-tasks instead of adding to the old count, so
    // calling it repeatedly does no harm.
    void UpdateParentGroupState(int32_t groupId, const std::shared_ptr<QuestState>& state) {
        if (!state) return;
        const Quest& group = m_progression.GetQuest(groupId);
        const int32_t start = StartOf(groupId);
        int32_t done = 0;
        bool isOver = true;
        for (const int32_t subTask : group.subTasks) {
            const bool isPast = m_completed.contains(subTask);
            const auto subTaskState = GetQuestState(subTask);
            // Finished but unclaimed sub-tasks raise the count, yet the group is over only when
            // each one is past. With three done and one of them unclaimed, the count becomes 3 and
            // the group stays incomplete.
            done += isPast || (subTaskState && subTaskState->isCompleted);
            isOver &= isPast;
        }
        int32_t levels = BoundedDifference(m_levelProgress, start);
        // A choice group does not count its sub-tasks, so its levels are capped at 0 to keep the
        // comparison below from reporting a difference.
        if (group.type == QuestType::ChoiceGroup) {
            done = 0;
            levels = std::min(levels, 0);
        }
        // Only a log entry; the count taken from the sub-tasks is used either way.
        if (done != levels && !Chapter::IsSecrets(groupId)) {
            m_logger.LogError("Group count does not match legacy implementation: " + std::to_string(groupId) +
                              ", legacy: " + std::to_string(levels) + ", new: " + std::to_string(done));
        }

        // The player has not reached the group yet, so it must not be active.
        if (m_levelProgress < start) {
            RemoveQuestState(groupId);
        } else if (done == group.subTasks.Count() && isOver && !state->isCompleted) {
            state->isCompleted = true;
        } else {
            state->count = done;
        }
    }

    void UpdateGrindQuestState(const Quest& quest) {
        if (!QuestCompleteOperation::IsGrindQuest(quest.type)) return;
        const auto state = GetQuestState(quest.id);
        // A grind that starts at 5 with 8 levels won has a count of 3. Beyond the target the old
        // count is left as it is.
        const int32_t done = BoundedDifference(m_levelProgress, StartOf(quest.id));
        if (state && done <= QuestCompleteOperation::GetGrindTarget(m_metaVersion, quest)) state->count = done;
    }

    int32_t StartOf(int32_t questId) const {
        const auto start = m_startProgress.find(questId);
        // Valid only for quests that have been candidates. A sub-task must therefore not be
        // handled before its group was reached.
        if (start == m_startProgress.end()) throw Exception("Quest group is not reached: " + std::to_string(questId));
        return start->second;
    }

    // The player's lists

    std::shared_ptr<QuestState> GetQuestState(int32_t questId) const {
        return QuestCompleteOperation::GetQuestState(m_saveData, questId);
    }
    void RemoveQuestState(int32_t questId) { QuestCompleteOperation::RemoveQuestState(m_saveData, questId); }
    std::shared_ptr<QuestState> StartQuest(int32_t questId) {
        return QuestStartOperation::StartQuest(m_metaVersion, m_masterConfig, m_saveData, m_logger, questId,
                                               &m_completed);
    }
    // May still yield none when the quest cannot be started, so callers that use the result check
    // it.
    std::shared_ptr<QuestState> GetOrStart(int32_t questId) {
        const auto state = GetQuestState(questId);
        return state ? state : StartQuest(questId);
    }
    void AddCompleted(int32_t questId) {
        if (!m_saveData.CompletedQuests.Contains(questId)) m_saveData.CompletedQuests.Add(questId);
    }
    bool IsDone(int32_t questId) const {
        // Finished quests that wait to be claimed count as done as well as those already in the
        // completed list.
        const auto state = GetQuestState(questId);
        return (state && state->isCompleted) || m_saveData.CompletedQuests.Contains(questId);
    }

    const int32_t m_metaVersion;
    const MasterConfiguration& m_masterConfig;
    const ProgressionConfiguration& m_progression;
    IMetaGameSyncedSaveData& m_saveData;
    MetaGameLogger& m_logger;
    const QuestLine m_line;
    // Lowered by StayInPreviousChapter, which resets the level progress along with it.
    int32_t m_chapterNumber;
    int32_t m_levelProgress; // levels won in the chapter
    const StoryContent* m_content = nullptr;

    int32_t m_walkProgress = 0; // levels spent on the quests so far
    GenericList<const Quest*> m_candidates;
    std::map<int32_t, int32_t> m_startProgress; // where the walk stood when the quest became a candidate
    std::set<int32_t> m_walked;
    std::set<int32_t> m_completed;     // of those, the quests that are over
    int32_t m_pendingGroup = 0;        // no other quest goes on before its sub-tasks are done
    const Quest* m_frontier = nullptr; // the quest without levels that the player has to do next
};

} // namespace

bool ProgressQuestSyncOperation::SyncQuestsToSagaProgress(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                                          IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                                          bool dryRun) {
    const auto level = QuestLine::Story(masterConfig, saveData).Level();
    if (!level) return false;
    // One of the two is synchronised, the other shows what it was like before.
    IMetaGameSyncedSaveData copy(saveData);
    if (!QuestSync(metaVersion, masterConfig, dryRun ? copy : saveData, logger, *level).Run(dryRun)) return false;
    // Works for both modes, because it only asks whether the two sides differ and not which of
    // them is newer.
    const bool changed = Base::difference(copy.ActiveQuests, saveData.ActiveQuests).has_value() ||
                         copy.CompletedQuests != saveData.CompletedQuests;
    logger.Log(std::string("Sync changed something: ") + (changed ? "True" : "False"));
    return changed;
}

OperationResult ProgressQuestSyncOperation::Apply(const Context& context) {
    if (!context.masterConfig.progressionConfig.HasChapters()) {
        context.logger.LogError("Missing required quest configs");
        return OperationResult::Failure;
    }
    // The result is not used, as a save that was already in step is a success too. The operation's
    // own version is passed on, so the rules are those it was made under.
    SyncQuestsToSagaProgress(metaVersion, context.masterConfig, context.saveData, context.logger, false);
    return OperationResult::Success;
}

} // namespace Core::GameShared
