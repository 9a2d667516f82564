#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/client_configuration.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

// Chapters with their quests, and the collections of clues that quests fill.
//
// A chapter has a small id. Its quests, collections and items have the id chapter * 1000 + number, the number counted
// from 1, and from 901 for the secret report of the chapter.

enum class MusicMood : int32_t {
    None = 0,
    Normal = 1,
    Suspicious = 2,
    Suspense = 3,
    Quirky = 4,
    NormalQuirky = 5,
    SuspiciousSuspense = 6,
};
BOOST_DESCRIBE_ENUM(MusicMood, None, Normal, Suspicious, Suspense, Quirky, NormalQuirky, SuspiciousSuspense)

enum class PhaseType : int32_t {
    None = 0,
    Intro = 1,
    CrimeScene = 2,
    Suspects = 3,
    Investigation = 4,
    Conclusion = 5,
    SecretPart1 = 6,
    SecretPart2 = 7,
    SecretPart3 = 8,
    SecretPart4 = 9,
    Witnesses = 999,
};
BOOST_DESCRIBE_ENUM(PhaseType, None, Intro, CrimeScene, Suspects, Investigation, Conclusion, SecretPart1, SecretPart2,
                    SecretPart3, SecretPart4, Witnesses)

enum class PhaseResultType : int32_t {
    None = 0,
    Suspects = 1,
    Evidence = 2,
    SuspectProfile = 3,
    CaseClosed = 4,
    NewCase = 5,
    PersonsOfInterest = 6,
    NewContact = 7,
    SecretReportProfile = 8,
    Plan = 9,
};
BOOST_DESCRIBE_ENUM(PhaseResultType, None, Suspects, Evidence, SuspectProfile, CaseClosed, NewCase, PersonsOfInterest,
                    NewContact, SecretReportProfile, Plan)

enum class QuestType : int32_t {
    Level = 0,
    Group = 1,
    Grind = 2,
    ChoiceGroup = 3,
    Choice = 4,
    Click = 5,
    SecretsTrail = 6,
    SecretsDig = 7,
    SecretsKey = 8,
};
BOOST_DESCRIBE_ENUM(QuestType, Level, Group, Grind, ChoiceGroup, Choice, Click, SecretsTrail, SecretsDig, SecretsKey)

enum class QuestGroupType : int32_t { None = 0, Location = 1, Character = 2, Item = 3, LineUp = 4 };
BOOST_DESCRIBE_ENUM(QuestGroupType, None, Location, Character, Item, LineUp)

enum class QuestHotspotIcon : int32_t { None = 0, Action = 1, Search = 2, Question = 3, Introduce = 4 };
BOOST_DESCRIBE_ENUM(QuestHotspotIcon, None, Action, Search, Question, Introduce)

// One task of a chapter or a secret report.
struct Quest {
    int32_t id = 0;
    std::string asset;
    QuestType type = QuestType::Level;
    QuestGroupType groupType = QuestGroupType::None;
    std::string locationId;
    std::string hotspot;
    QuestHotspotIcon hotspotIcon = QuestHotspotIcon::None;
    std::string completedLocationId; // holds once the quest is completed
    std::string characterId;
    int32_t itemId = 0;
    std::optional<MetaGameRewards> rewards;
    GenericList<int32_t> requiredQuests;
    GenericList<int32_t> nextQuests;
    std::string intro;
    std::string outro;
    std::string iconCharacter;
    std::string hostCharacter;
    GenericList<int32_t> subTasks;
    int32_t parentGroup = 0;
    int32_t parentChoice = 0;
    std::optional<ConsumableBalance> grindItem;
    GenericList<int32_t> askAboutItems;
    int32_t grindAmount = 0; // counts where there is no grind item
    MusicMood musicMood = MusicMood::None;

    int32_t LevelCount() const;
    bool CanClaimImmediately() const;
    bool IsHidden() const { return IsQuestHidden(type); }
    static bool IsQuestHidden(QuestType type) { return type == QuestType::SecretsKey; }
};
BOOST_DESCRIBE_STRUCT(Quest, (),
                      (id, asset, type, groupType, locationId, hotspot, hotspotIcon, completedLocationId, characterId,
                       itemId, rewards, requiredQuests, nextQuests, intro, outro, iconCharacter, hostCharacter,
                       subTasks, parentGroup, parentChoice, grindItem, askAboutItems, grindAmount, musicMood))

enum class CollectionItemTag : int32_t {
    None = 0,
    MurderWeapon = 1,
    Killer = 2,
    Victim = 3,
    KeyEvidence = 4,
    Motive = 5,
    Alibi = 6,
    Suspect = 7,
    Arrested = 8,
    Witness = 9,
};
BOOST_DESCRIBE_ENUM(CollectionItemTag, None, MurderWeapon, Killer, Victim, KeyEvidence, Motive, Alibi, Suspect,
                    Arrested, Witness)

enum class CollectionItemType : int32_t {
    None = 0,
    Intro = 1,
    CrimeScene = 2,
    Suspects = 3,
    Investigation = 4,
    Conclusion = 5,
    Clue = 6,
    Response = 7,
    Confession = 8,
    Item = 9,
    SecretReportSecret = 10,
};
BOOST_DESCRIBE_ENUM(CollectionItemType, None, Intro, CrimeScene, Suspects, Investigation, Conclusion, Clue, Response,
                    Confession, Item, SecretReportSecret)

enum class CollectionType : int32_t {
    None = 0,
    Intro = 1,
    CrimeScene = 2,
    Suspects = 3,
    Investigation = 4,
    Conclusion = 5,
    Victim = 6,
    Suspect = 7,
    SuspectProfile = 8,
    Evidence = 9,
    Mugshot = 10,
    Plan = 11,
    Witnesses = 12,
    Friend = 13,
    VictimID = 14,
    SecretReportProfile = 15,
};
BOOST_DESCRIBE_ENUM(CollectionType, None, Intro, CrimeScene, Suspects, Investigation, Conclusion, Victim, Suspect,
                    SuspectProfile, Evidence, Mugshot, Plan, Witnesses, Friend, VictimID, SecretReportProfile)

// A clue that a quest brings.
struct CollectionItem {
    int32_t id = 0;
    int32_t questId = 0;
    int32_t level = 0; // running number of the level that brings it; follows from the chapters
    CollectionItemTag tag = CollectionItemTag::None;
    std::string characterId;
    MusicMood musicMood = MusicMood::None;
    CollectionItemType itemType = CollectionItemType::None;
};
BOOST_DESCRIBE_STRUCT(CollectionItem, (), (id, questId, level, tag, characterId, musicMood, itemType))

// Clues that belong together, and the phase of the story in which they are found.
struct Collection {
    int32_t id = 0;
    std::string asset;
    std::string location;
    GenericList<CollectionItem> items;
    GenericList<int32_t> keyEvidenceItems;
    CollectionType type = CollectionType::None;
    CollectionItemType itemType = CollectionItemType::None;
    PhaseType phase = PhaseType::None;
    int32_t phaseIndex = -1; // -1: belongs to no phase
    MusicMood musicMood = MusicMood::None;
    PhaseResultType phaseResultType = PhaseResultType::None;

    const CollectionItem* FindItem(int32_t itemId) const;
    // Only a collection that belongs to a phase has a final item.
    bool IsFinalItem(int32_t itemId) const;
};
BOOST_DESCRIBE_STRUCT(Collection, (),
                      (id, asset, location, items, keyEvidenceItems, type, itemType, phase, phaseIndex, musicMood,
                       phaseResultType))

// A stretch of a chapter, and the kind of result with which it ends.
struct ChapterPhase {
    PhaseType type = PhaseType::None;
    PhaseResultType resultType = PhaseResultType::None;
    int32_t collections = 0; // how many belong to it
};
BOOST_DESCRIBE_STRUCT(ChapterPhase, (), (type, resultType, collections))

// What a chapter and a secret report have in common.
struct StoryContent {
    int32_t id = 0;                       // of the chapter, for its secret report too
    std::optional<Collection> collection; // counts where there are no `collections`
    std::optional<GenericList<Collection>> collections;
    GenericList<ChapterPhase> phases;
    GenericList<Quest> quests; // quest number n at position n - 1
    int32_t startingQuest = 0;
    GenericList<std::string> requiredBundles;

    virtual ~StoryContent() = default;

    // Throws when there is no quest of that number.
    virtual const Quest& FindQuest(int32_t questId) const;
    // The number of levels that the quests take.
    int32_t CountEndProgress() const;
    GenericList<const CollectionItem*> FindCollectionItemsByTag(CollectionItemTag tag) const;
    const ChapterPhase* FindPhase(int32_t index) const;
    const Collection* FindCollection(int32_t collectionId) const;
    const Collection* FindCollectionForItem(int32_t itemId) const;
};
BOOST_DESCRIBE_STRUCT(StoryContent, (), (id, collection, collections, phases, quests, startingQuest, requiredBundles))

enum class LocationTag : int32_t { None = 0, CrimeScene = 1, NewLocation = 2 };
BOOST_DESCRIBE_ENUM(LocationTag, None, CrimeScene, NewLocation)

// What a location means to the story in one chapter.
struct ChapterLocationTag {
    std::string locationId;
    LocationTag tag = LocationTag::None;
};
BOOST_DESCRIBE_STRUCT(ChapterLocationTag, (), (locationId, tag))

// The quests and collections of one chapter of the main story. Also takes the ids of its content apart.
struct Chapter : StoryContent {
    static constexpr int32_t SECRET_REPORT_START_ID = 900;

    GenericList<ChapterLocationTag> locationTags;

    static int32_t ChapterFromId(int32_t contentId) { return contentId / 1000; }
    static int32_t NumberFromId(int32_t contentId) { return contentId % 1000; }
    static int32_t IndexFromId(int32_t contentId) { return contentId % 1000 - 1; }
    static bool IsSecrets(int32_t contentId) { return contentId % 1000 >= SECRET_REPORT_START_ID; }
    static int32_t MakeId(int32_t chapterId, int32_t number) {
        return BoundedSum(BoundedProduct(chapterId, 1000), number);
    }
};
BOOST_DESCRIBE_STRUCT(Chapter, (StoryContent), (locationTags))

// The side story of a chapter, whose quests are driven by secret tokens.
struct SecretReport : StoryContent {
    const Quest& FindQuest(int32_t questId) const override;
};
BOOST_DESCRIBE_STRUCT(SecretReport, (StoryContent), ())

// One delivered chapter.
struct ChapterConfiguration {
    Chapter chapter;
    std::optional<SecretReport> secretReport;
    GenericList<ClientConfiguration::FTUETrigger> ftueTriggers;
};
BOOST_DESCRIBE_STRUCT(ChapterConfiguration, (), (chapter, secretReport, ftueTriggers))

} // namespace Core::GameShared

extern template const Base::Record& Base::recordOf<Core::GameShared::ChapterConfiguration>();
extern template const Base::Record& Base::recordOf<Core::GameShared::StoryContent>();
