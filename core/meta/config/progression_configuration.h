#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/level_packs.h"
#include "core/meta/config/story_content.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Core::GameShared {

// One level of experience and what it takes.
struct XPLevelConfig {
    int64_t xpRequired = 0;
    int64_t maxEnergy = 0;
    std::optional<MetaGameRewards> rewards;
};
BOOST_DESCRIBE_STRUCT(XPLevelConfig, (), (xpRequired, maxEnergy, rewards))

// A place in the world at which levels are played.
struct Location {
    mutable std::string id;                 // its key; the first look-up fills it in where it is missing
    int32_t unlockLevel = 0;                // running number of the level that opens it
    std::optional<std::string> parent;      // main location that it belongs to
    std::string levelStartLocationOverride; // shown instead when a level starts here
    bool hideFromMap = false;

    const std::string& MainLocationId() const { return parent ? *parent : id; }
};
BOOST_DESCRIBE_STRUCT(Location, (), (id, unlockLevel, parent, levelStartLocationOverride, hideFromMap))

// How many levels a family of level packs has.
struct LevelCount {
    int32_t levelPackOrderId = 0;
    int32_t levelCount = 0;
};
BOOST_DESCRIBE_STRUCT(LevelCount, (), (levelPackOrderId, levelCount))

// The mood of the music during one type of story phase.
struct PhaseTypeSettings {
    PhaseType type = PhaseType::None;
    MusicMood musicMood = MusicMood::None;
};
BOOST_DESCRIBE_STRUCT(PhaseTypeSettings, (), (type, musicMood))

// A chapter id that another one has replaced.
struct ChapterVariantMapping {
    int32_t oldId = 0;
    int32_t newId = 0;
};
BOOST_DESCRIBE_STRUCT(ChapterVariantMapping, (), (oldId, newId))

// Where a running level number lies in the story. Chapters count from 1.
struct ChapterLevel {
    int32_t chapterNumber = 0;
    int32_t levelNumber = 0;
    int32_t runningLevelNumber = 0;

    friend bool operator==(const ChapterLevel&, const ChapterLevel&) = default;
};

// How the player moves through the game outside the board. Look-ups give none, -1 or 0 for what is not there.
// `chapters`, `secretReports` and the numbers of their levels follow from the delivered chapters.
struct ProgressionConfiguration {
    GenericList<XPLevelConfig> xpLevels;
    std::map<std::string, Location> locations;
    std::map<std::string, LevelPool> levelPools;
    GenericList<Chapter> chapters;
    GenericList<SecretReport> secretReports;
    GenericList<int32_t> chapterOrder; // ids in the order of play; chapter numbers are positions in it from 1
    GenericList<LevelCount> levelCounts;
    GenericList<int32_t> chapterEndProgress;      // levels of each chapter, by position in the order
    GenericList<int32_t> secretReportEndProgress; // the same for secret reports, -1 for a chapter without one
    GenericList<PhaseTypeSettings> phaseTypeSettings;
    GenericList<ChapterVariantMapping> chapterVariantMapping;

    bool HasChapters() const { return !chapterOrder.IsEmpty(); }
    int32_t GetChapterId(int32_t chapterNumber) const;
    int32_t GetChapterNumber(int32_t chapterId) const;
    int32_t GetSecretReportNumber(int32_t secretReportId) const;
    const Chapter* FindChapter(int32_t chapterId) const;
    const SecretReport* FindSecretReport(int32_t chapterId) const;
    const StoryContent* FindStoryContent(int32_t contentId) const;
    // Throws for a number past the quests of its chapter.
    const Quest* FindQuest(int32_t questId) const;
    const Quest* TryFindQuest(int32_t questId) const; // none for such a number too
    const Quest& GetQuest(int32_t questId) const;     // throws for whatever is not there
    const Collection* FindCollection(int32_t collectionId) const;
    const Collection* FindCollectionForItem(int32_t itemId) const;
    const CollectionItem* FindCollectionItem(int32_t itemId) const;
    const Location* FindLocation(const std::string& locationId) const;
    const LevelPool* FindLevelPool(const std::string& poolId) const;
    int32_t GetLocationUnlockLevel(const std::string& locationId) const;

    int32_t GetChapterEndProgress(int32_t chapterId) const;
    int32_t GetSecretReportEndProgress(int32_t chapterId) const;
    int32_t GetRunningLevelNumber(int32_t chapterNumber, int32_t levelNumber) const;
    int32_t GetRunningSecretsLevelNumber(int32_t chapterNumber, int32_t levelNumber) const;
    std::optional<ChapterLevel> GetChapterLevel(int32_t runningLevelNumber) const;
    std::optional<ChapterLevel> GetSecretsLevel(int32_t runningLevelNumber) const;
    int32_t GetLevelCount(int32_t levelPackOrderId) const;
    int32_t GetTotalLevelCount() const;
};
BOOST_DESCRIBE_STRUCT(ProgressionConfiguration, (),
                      (xpLevels, locations, levelPools, chapters, secretReports, chapterOrder, levelCounts,
                       chapterEndProgress, secretReportEndProgress, phaseTypeSettings, chapterVariantMapping))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::ProgressionConfiguration>();
