#pragma once

#include "base/date.h"
#include "base/describe.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/events/meta_game_event_manager.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Core::GameShared {

class MetaGameCheats;
class MetaGameOperationManager;
struct Chapter;
struct QuestState;
struct SecretReport;
struct SoftIAP;
struct XPLevelConfig;

// What the player plays: the saga, the levels after its end, or the secrets.
enum class GameState : int32_t { Normal = 0, EndGame = 1, Secrets = 2 };
BOOST_DESCRIBE_ENUM(GameState, Normal, EndGame, Secrets)

// The player's progress outside the board, as the client sees it. Numbers of chapters and levels count from 1, what is
// not there is none.
class IMetaGame {
public:
    virtual ~IMetaGame() = default;

    virtual bool IsPlayerInitialized() const = 0;
    virtual void InitPlayer() = 0;   // once, for a new player
    virtual void StartSession() = 0; // every time when play starts
    virtual void StateSynced() = 0;  // when the server's state has replaced the device's
    virtual void Update() = 0;       // brings energy up to date
    virtual std::shared_ptr<ItemBundle> GetBundle(ItemBundle::SourceType source) const = 0;
    virtual GameShared::GameState GameState() const = 0;

    virtual int32_t XPLevel() const = 0;
    virtual float XPLevelProgress() const = 0;
    virtual const XPLevelConfig* GetXPLevelConfig(int32_t xpLevel) const = 0;
    virtual bool CanLevelUp() const = 0;
    virtual std::shared_ptr<ItemBundle> LevelUp() = 0;
    virtual int64_t MaxEnergy() const = 0;
    virtual Base::Date NextEnergyTime() const = 0;

    virtual const Chapter* CurrentChapter() const = 0;
    virtual int32_t ChapterProgress() const = 0; // number of the current chapter
    virtual int32_t LevelProgress() const = 0;   // levels won in it
    virtual int32_t SagaProgress() const = 0;    // levels won in all
    virtual int32_t SeamProgress() const = 0;    // after the end of the content
    virtual int32_t CurrentLevelNumber() const = 0;
    virtual bool IsChapterCompleted(int32_t chapterId) const = 0;
    virtual bool IsSecretReportCompleted(int32_t secretReportId) const = 0;
    virtual bool IsEndOfContent() const = 0;
    virtual bool IsPastEndOfContent() const = 0;
    virtual std::shared_ptr<QuestState> FirstActiveQuest() const = 0; // of the current chapter

    virtual int32_t SecretReportProgress() const = 0; // number of the current secret report
    virtual int32_t SecretsLevelProgress() const = 0; // levels won in it
    virtual int32_t TotalSecretsLevelsPlayed() const = 0;
    virtual const SecretReport* CurrentSecretReport() const = 0;
    virtual int32_t MaxSecretReport() const = 0;
    virtual bool IsSecretsEndOfContent() const = 0;
    virtual std::string CurrentSecretsLocationId() const = 0;
    virtual bool CurrentSecretReportHasLeaderboard() const = 0;
    virtual bool HasCollectedAllSecretReportClues() const = 0;
    virtual bool IsSecretsBlockedByKeyQuest() const = 0;
    virtual bool IsSecretsLeaderboardUnlocked() const = 0;
    virtual bool HasPendingSecretsEventReward() const = 0;
    // Keeps an event until none is given, whether or not it still runs.
    virtual void CacheSecretEvent(std::shared_ptr<SecretsEvent> secretsEvent) = 0;
    virtual GenericList<std::shared_ptr<ItemBundle>> GetSecretsEventRewards() const = 0;
    virtual bool CanClaimSecretsQuestProgress(int32_t questId) = 0;
    virtual void ClaimSecretsQuestProgress(int32_t questId) = 0;

    virtual bool IsCollectionItemFound(int32_t itemId) const = 0;
    virtual int32_t GetCollectionItemNumber(int32_t itemId) const = 0;
    virtual int32_t GetCollectionItemsCollected(int32_t collectionId) const = 0;
    virtual bool IsLocationUnlocked(const std::string& locationId) const = 0;
    virtual void UnlockLocation(const std::string& locationId) = 0;

    virtual GenericList<ConsumableBalance> GetLevelEntryFee(const std::string& locationId) const = 0;
    virtual MetaGameLevelManager::Session EnterLevel(IMetaGameLevelFlowHandler& handler,
                                                     const GenericList<PreGameBooster>& boosters) = 0;
    virtual MetaGameLevelManager::Results LevelCompleted(IMetaGameLevelFlowHandler& handler,
                                                         const Gamelogic* gamelogic) = 0;
    virtual void IncreaseLevelFailures() = 0;

    virtual std::shared_ptr<QuestState> GetQuestState(int32_t questId) const = 0;
    virtual int32_t GetCompletedSubTaskCount(int32_t questId) const = 0;
    virtual bool HasUnclaimedSubTasks(int32_t questId) const = 0;
    virtual void ClaimSubTask(int32_t questId) = 0;
    virtual GenericList<std::shared_ptr<ItemBundle>> ClaimCompletedQuest(int32_t questId) = 0;
    virtual bool HasCompletedQuest(int32_t questId) const = 0;
    virtual std::string GetQuestLevelPoolId(int32_t questId) const = 0; // always empty
    virtual LevelPoolState& GetLevelPoolState(const std::string& poolId) = 0;
    virtual GenericList<std::shared_ptr<QuestState>> GetPendingCompletedQuests() const = 0;

    virtual GenericList<const SoftIAP*> GetConsumableInventoryIAPs(const std::string& type) const = 0;
    virtual std::shared_ptr<ItemBundle> ClaimBundle(const std::string& bundleId) = 0;
    virtual GenericList<std::shared_ptr<ItemBundle>> GetBundles(ItemBundle::SourceType source) const = 0;
    virtual std::shared_ptr<ItemBundle> GiftBoxVideoWatched(const std::string& sourceId) = 0;

    virtual std::shared_ptr<MetaGameEvent> GetEvent(const EventFilter<MetaGameEvent>& filter) const = 0;
    virtual GenericList<std::shared_ptr<MetaGameEvent>> GetEvents(const EventFilter<MetaGameEvent>& filter) const = 0;
    virtual std::shared_ptr<EndGameEvent> GetEndGameEvent() const = 0;
    virtual std::shared_ptr<SecretsEvent> GetSecretsEvent() const = 0;
    virtual std::shared_ptr<WinStreakEvent> GetWinStreakEvent() const = 0;
    virtual bool HasPendingGameEventReward() const = 0;
    virtual GenericList<std::shared_ptr<ItemBundle>> GetGameEventRewards() const = 0;
    // Without a configuration there are no events.
    virtual void SetupEvents(const MetaGameEventManager::Configuration* configuration, bool isCached) = 0;
    virtual bool IsNewVersionAvailable() const = 0;

    virtual MetaGameCheats Cheats() = 0;
    virtual MetaGameOperationManager& OperationManager() const = 0;
};

} // namespace Core::GameShared
