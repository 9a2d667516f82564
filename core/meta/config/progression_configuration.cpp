/*
 * Finds story content by id and converts between a level inside a chapter and the running level
 * number over the whole story. Ids of quests, collections and items carry their chapter in them,
 * so FindStoryContent picks the chapter or its secret report first and the search goes on inside
 * it. Level arithmetic uses two lists of level counts, one for chapters and one for secret
 * reports, both indexed by chapter position. MasterConfiguration::ApplyChapterConfigurations fills
 * those lists, so the level conversions give useful answers only after it has run.
 */
#include "core/meta/config/progression_configuration.h"

#include "base/fields.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>
#include <set>

namespace Core::GameShared {

// A chapter's number is its place in chapterOrder, counted from 1, and is independent of its id.
// With the order {7, 3}, number 2 is chapter 3.
int32_t ProgressionConfiguration::GetChapterId(int32_t chapterNumber) const {
    return chapterNumber >= 1 && chapterNumber <= chapterOrder.Count() ? chapterOrder[chapterNumber - 1] : -1;
}

int32_t ProgressionConfiguration::GetChapterNumber(int32_t chapterId) const {
    const int32_t index = chapterOrder.IndexOf(chapterId);
    return index < 0 ? -1 : index + 1;
}

// Counts places in secretReports, not in chapterOrder, so this number must not be used for the
// progress lists.
int32_t ProgressionConfiguration::GetSecretReportNumber(int32_t secretReportId) const {
    const int32_t index =
        secretReports.FindIndex([&](const SecretReport& report) { return report.id == secretReportId; });
    return index < 0 ? -1 : index + 1;
}

const Chapter* ProgressionConfiguration::FindChapter(int32_t chapterId) const {
    for (const Chapter& chapter : chapters)
        if (chapter.id == chapterId) return &chapter;
    return nullptr;
}

// A secret report has the same id as its chapter, which is why the search takes a chapter id.
const SecretReport* ProgressionConfiguration::FindSecretReport(int32_t chapterId) const {
    for (const SecretReport& report : secretReports)
        if (report.id == chapterId) return &report;
    return nullptr;
}

// The id itself tells whether it belongs to a secret report or to the chapter proper. Null means
// that this content is not loaded.
const StoryContent* ProgressionConfiguration::FindStoryContent(int32_t contentId) const {
    const int32_t chapterId = Chapter::ChapterFromId(contentId);
    if (Chapter::IsSecrets(contentId)) return FindSecretReport(chapterId);
    return FindChapter(chapterId);
}

// Null here means a quest id that is not positive or content that is not loaded. The search inside
// the content yields a reference, so use TryFindQuest for an id that may have no quest.
const Quest* ProgressionConfiguration::FindQuest(int32_t questId) const {
    const StoryContent* content = questId > 0 ? FindStoryContent(questId) : nullptr;
    return content ? &content->FindQuest(questId) : nullptr;
}

const Quest* ProgressionConfiguration::TryFindQuest(int32_t questId) const {
    const StoryContent* content = questId > 0 ? FindStoryContent(questId) : nullptr;
    // Quest indices of a secret report start at SECRET_REPORT_START_ID, so that start is taken off
    // to get a place in the list. An id exactly at the start gives place 0.
    const int32_t first = Chapter::IsSecrets(questId) ? Chapter::SECRET_REPORT_START_ID : 0;
    const int32_t index = Chapter::IndexFromId(questId) - first;
    return content && index >= 0 && index < content->quests.Count() ? &content->quests[index] : nullptr;
}

// For callers that cannot go on without the quest: missing content becomes an exception that names
// the id.
const Quest& ProgressionConfiguration::GetQuest(int32_t questId) const {
    const Quest* quest = FindQuest(questId);
    if (!quest) throw Exception("Missing quest: " + std::to_string(questId));
    return *quest;
}

const Collection* ProgressionConfiguration::FindCollection(int32_t collectionId) const {
    const StoryContent* content = FindStoryContent(collectionId);
    return content ? content->FindCollection(collectionId) : nullptr;
}

const Collection* ProgressionConfiguration::FindCollectionForItem(int32_t itemId) const {
    const StoryContent* content = FindStoryContent(itemId);
    return content ? content->FindCollectionForItem(itemId) : nullptr;
}

// Goes from the content to the collection to the item, and a miss at any step gives null.
const CollectionItem* ProgressionConfiguration::FindCollectionItem(int32_t itemId) const {
    const Collection* collection = FindCollectionForItem(itemId);
    return collection ? collection->FindItem(itemId) : nullptr;
}

const Location* ProgressionConfiguration::FindLocation(const std::string& locationId) const {
    const auto found = locations.find(locationId);
    if (found == locations.end()) return nullptr;
    const Location& location = found->second;
    // The map key is the real id. It is copied into the entry when that is still blank, so this
    // const look-up can write to the location.
    if (location.id.empty()) location.id = locationId;
    return &location;
}

const LevelPool* ProgressionConfiguration::FindLevelPool(const std::string& poolId) const {
    const auto found = levelPools.find(poolId);
    return found == levelPools.end() ? nullptr : &found->second;
}

// Finds the first quest in order of play that is set in the location or in one whose parent it is.
// The result is 0 when no loaded chapter has such a quest.
int32_t ProgressionConfiguration::GetLocationUnlockLevel(const std::string& locationId) const {
    std::set<std::string> inside; // the location and all that belong to it
    for (const auto& [id, location] : locations)
        if ((location.parent ? *location.parent : id) == locationId) inside.insert(id);

    int32_t levels = 0;
    for (const int32_t chapterId : chapterOrder) {
        const Chapter* chapter = FindChapter(chapterId);
        if (!chapter) continue;
        for (const Quest& quest : chapter->quests) {
            levels = BoundedSum(levels, quest.LevelCount());
            if (!inside.contains(quest.locationId)) continue;
            // The running total already includes the whole quest. With 12 levels before it and a
            // grind of 5 levels, the total is 17, and 17 - (5 - 1) = 13 is the first level of the
            // grind.
            return quest.grindAmount < 2
                       ? levels
                       : BoundedDifference(levels, quest.grindAmount - 1); // the first level of a grind
        }
    }
    return 0;
}

// Numbers of levels are known by chapter number; -1 is not known.
static int32_t GetProgress(const GenericList<int32_t>& endProgress, int32_t chapterNumber) {
    return chapterNumber >= 1 && chapterNumber <= endProgress.Count() ? endProgress[chapterNumber - 1] : -1;
}

// Chapters whose count is not known add 0, so the -1 marker does not lower the sum. For chapter 1
// the sum is 0.
static int32_t SumBefore(const GenericList<int32_t>& endProgress, int32_t chapterNumber) {
    int32_t levels = 0;
    for (int32_t earlier = 1; earlier < chapterNumber; ++earlier)
        levels = BoundedSum(levels, std::max(0, GetProgress(endProgress, earlier)));
    return levels;
}

// Takes the level counts off one chapter at a time until the rest fits. With counts {5, -1, 3},
// level 6 leaves 1 after chapter 1, skips chapter 2 and lands in chapter 3 at level 1. Level 9
// lies past the end and gives nothing.
static std::optional<ChapterLevel> FindLevel(const GenericList<int32_t>& endProgress, int32_t chapterCount,
                                             int32_t runningLevelNumber) {
    int32_t left = runningLevelNumber;
    int32_t last = 0;
    for (int32_t chapter = 1; chapter <= chapterCount; ++chapter) {
        const int32_t levels = GetProgress(endProgress, chapter);
        if (levels < 0) continue;
        // The comparison is strict, so a player who has just finished a chapter appears at level 0
        // of the next one that has levels.
        if (left < levels) return ChapterLevel{chapter, left, runningLevelNumber};
        left -= levels;
        last = chapter;
    }
    // Exactly at the end of everything the player is still in the last chapter.
    if (left != 0 || last == 0) return {};
    // With the counts {5, -1, 3}, level 8 uses up everything and gives level 3 of chapter 3.
    return ChapterLevel{last, GetProgress(endProgress, last), runningLevelNumber};
}

// An unknown id gets chapter number -1, which is outside the list, so the answer is -1 as well.
int32_t ProgressionConfiguration::GetChapterEndProgress(int32_t chapterId) const {
    return GetProgress(chapterEndProgress, GetChapterNumber(chapterId));
}

int32_t ProgressionConfiguration::GetSecretReportEndProgress(int32_t chapterId) const {
    return GetProgress(secretReportEndProgress, GetChapterNumber(chapterId));
}

// The reverse of GetChapterLevel. With counts {5, 3}, level 2 of chapter 2 is running level 5 + 2
// = 7.
int32_t ProgressionConfiguration::GetRunningLevelNumber(int32_t chapterNumber, int32_t levelNumber) const {
    return BoundedSum(SumBefore(chapterEndProgress, chapterNumber), levelNumber);
}

// Secret reports have a running count of their own, yet it is still addressed by chapter number.
int32_t ProgressionConfiguration::GetRunningSecretsLevelNumber(int32_t chapterNumber, int32_t levelNumber) const {
    return BoundedSum(SumBefore(secretReportEndProgress, chapterNumber), levelNumber);
}

std::optional<ChapterLevel> ProgressionConfiguration::GetChapterLevel(int32_t runningLevelNumber) const {
    return FindLevel(chapterEndProgress, chapterOrder.Count(), runningLevelNumber);
}

std::optional<ChapterLevel> ProgressionConfiguration::GetSecretsLevel(int32_t runningLevelNumber) const {
    return FindLevel(secretReportEndProgress, chapterOrder.Count(), runningLevelNumber);
}

// A family without an entry has 0 levels. If it is listed twice, the first entry counts.
int32_t ProgressionConfiguration::GetLevelCount(int32_t levelPackOrderId) const {
    for (const LevelCount& count : levelCounts)
        if (count.levelPackOrderId == levelPackOrderId) return count.levelCount;
    return 0;
}

// Covers the story chapters only, without secret reports. Chapters that were not delivered were
// filled in with 0 and add nothing.
int32_t ProgressionConfiguration::GetTotalLevelCount() const {
    int32_t total = 0;
    for (const int32_t levels : chapterEndProgress) total = BoundedSum(total, levels);
    return total;
}

} // namespace Core::GameShared

template const Base::Record& Base::recordOf<Core::GameShared::ProgressionConfiguration>();
