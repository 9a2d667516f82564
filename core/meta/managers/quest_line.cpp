/*
 * Answers where the player stands in the story or in the secret reports, and what a chapter holds
 * there. Each method picks the progress value or configuration lookup by m_isSecrets, and nothing
 * is written.
 */
#include "core/meta/managers/quest_line.h"

#include "core/meta/config/master_configuration.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

std::optional<ChapterLevel> QuestLine::Level() const {
    const ProgressionConfiguration& progression = m_masterConfig.progressionConfig;
    return m_isSecrets ? progression.GetSecretsLevel(m_saveData.Secrets.progress)
                       : progression.GetChapterLevel(m_saveData.SagaProgress);
}

std::optional<ChapterLevel> QuestLine::ReachedLevel() const {
    if (const auto level = Level()) return level;
    const ProgressionConfiguration& progression = m_masterConfig.progressionConfig;
    // Chapter numbers start at 1, so with 10 chapters this is 11. Level 0 of that chapter is
    // turned into a running number, which is then looked up as the end position.
    const int32_t pastLast = progression.chapterOrder.Count() + 1;
    return m_isSecrets ? progression.GetSecretsLevel(progression.GetRunningSecretsLevelNumber(pastLast, 0))
                       : progression.GetChapterLevel(progression.GetRunningLevelNumber(pastLast, 0));
}

const StoryContent* QuestLine::FindContent(int32_t chapterNumber) const {
    const ProgressionConfiguration& progression = m_masterConfig.progressionConfig;
    // One id serves both lines, as a chapter and its secret report share it.
    const int32_t chapterId = progression.GetChapterId(chapterNumber);
    if (m_isSecrets) return progression.FindSecretReport(chapterId);
    return progression.FindChapter(chapterId);
}

int32_t QuestLine::LevelCount(int32_t chapterNumber) const {
    const ProgressionConfiguration& progression = m_masterConfig.progressionConfig;
    const int32_t chapterId = progression.GetChapterId(chapterNumber);
    return m_isSecrets ? progression.GetSecretReportEndProgress(chapterId)
                       : progression.GetChapterEndProgress(chapterId);
}

bool QuestLine::HasOpenQuests(int32_t chapterNumber) const {
    const StoryContent* content = FindContent(chapterNumber);
    // The null test has to come first, because the content is dereferenced after it.
    return content && !ProgressQuestSyncOperation::IsEndOfStoryQuestContent(m_masterConfig, m_saveData, *content);
}

} // namespace Core::GameShared
