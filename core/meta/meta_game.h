/*
 * Declares the object through which a host drives the player's progress around the levels: story
 * chapters, secret reports, quests, inventory, events and level sessions. A static factory builds
 * it, and it owns its managers, which reach the host's state and one another through it. The story
 * and secrets positions are cached here and worked out again from the save when a session starts
 * or the server's state has come in. Until then the current chapter and report are null and their
 * numbers are 0.
 */
#pragma once

#include "core/meta/i_meta_game.h"
#include "core/meta/managers/i_meta_game_inventory.h"
#include "core/meta/operations/meta_game_operation_manager.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {

// Forward declarations are enough here because the class holds these types only behind pointers
// and references. A source file that calls into a manager through one of the accessors has to
// include that manager's own header.
class MetaGameCollectionManager;
class MetaGameHost;
class MetaGameInventory;
class MetaGameLevelUpManager;
class MetaGameLocationManager;
class MetaGameLogger;
class MetaGameQuestManager;
class MetaGameTimerManager;

// The player's progress outside the board. It belongs to the configuration that the host has when it is created: with
// another one the host makes a new meta game, while a level may still keep the old one.
class MetaGame final : public IMetaGame, public IMetaGameInventory, public std::enable_shared_from_this<MetaGame> {
public:
    // The listener may be none, else it must outlive the meta game.
    static std::shared_ptr<MetaGame> Create(std::shared_ptr<MetaGameHost> state, std::shared_ptr<MetaGameLogger> logger,
                                            MetaGameOperationManager::IOperationListener* listener);
    // Defined outside the header because the unique pointers below hold types that are incomplete
    // here, and deleting them needs their full definitions.
    ~MetaGame() override;

    bool IsPlayerInitialized() const override;
    // Completes the save, drops a level session left in it and applies the operation that sets up
    // the player. It does not work out the current chapter or report, which is left to
    // StartSession.
    void InitPlayer() override;
    // Runs in a fixed order: complete the save, check versions, find the chapter and report,
    // handle a new day, start the quests, apply the session operation, then claim the automatic
    // bundles. Throws MetaGameException when the save has a newer operation version than this
    // client.
    void StartSession() override;
    // Works out the cached positions again after the server's state has come in. Unlike
    // StartSession it checks no versions, begins no new day and claims no automatic bundles.
    void StateSynced() override;
    void Update() override;
    std::shared_ptr<ItemBundle> GetBundle(ItemBundle::SourceType source) const override;
    // The return type carries its namespace because inside the class the plain name means this
    // method.
    GameShared::GameState GameState() const override;

    int32_t XPLevel() const override;
    float XPLevelProgress() const override;
    const XPLevelConfig* GetXPLevelConfig(int32_t xpLevel) const override;
    bool CanLevelUp() const override;
    std::shared_ptr<ItemBundle> LevelUp() override;
    int64_t MaxEnergy() const override;
    Base::Date NextEnergyTime() const override;

    // Null when no story level has been found yet, or when the configuration has no chapter for
    // the reached number. Use the raw pointer only while this chapter stays current, as setting
    // another one may release the configuration that holds it.
    const Chapter* CurrentChapter() const override { return m_currentChapter.get(); }
    int32_t ChapterProgress() const override { return m_currentChapterProgress; }
    int32_t LevelProgress() const override;
    int32_t SagaProgress() const override;
    int32_t SeamProgress() const override;
    int32_t CurrentLevelNumber() const override;
    bool IsChapterCompleted(int32_t chapterId) const override;
    bool IsSecretReportCompleted(int32_t secretReportId) const override;
    bool IsEndOfContent() const override;
    bool IsPastEndOfContent() const override;
    std::shared_ptr<QuestState> FirstActiveQuest() const override;

    // Stops at the first chapter number without a report, so it can be lower than the chapter that
    // the secrets quests have reached.
    int32_t SecretReportProgress() const override { return m_currentSecretReportProgress; }
    int32_t SecretsLevelProgress() const override;
    int32_t TotalSecretsLevelsPlayed() const override;
    const SecretReport* CurrentSecretReport() const override { return m_currentSecretReport.get(); }
    int32_t MaxSecretReport() const override;
    bool IsSecretsEndOfContent() const override;
    std::string CurrentSecretsLocationId() const override;
    bool CurrentSecretReportHasLeaderboard() const override;
    bool HasCollectedAllSecretReportClues() const override;
    bool IsSecretsBlockedByKeyQuest() const override;
    bool IsSecretsLeaderboardUnlocked() const override;
    bool HasPendingSecretsEventReward() const override;
    void CacheSecretEvent(std::shared_ptr<SecretsEvent> secretsEvent) override;
    GenericList<std::shared_ptr<ItemBundle>> GetSecretsEventRewards() const override;
    bool CanClaimSecretsQuestProgress(int32_t questId) override;
    void ClaimSecretsQuestProgress(int32_t questId) override;

    bool IsCollectionItemFound(int32_t itemId) const override;
    int32_t GetCollectionItemNumber(int32_t itemId) const override;
    int32_t GetCollectionItemsCollected(int32_t collectionId) const override;
    bool IsLocationUnlocked(const std::string& locationId) const override;
    void UnlockLocation(const std::string& locationId) override;

    GenericList<ConsumableBalance> GetLevelEntryFee(const std::string& locationId) const override;
    MetaGameLevelManager::Session EnterLevel(IMetaGameLevelFlowHandler& handler,
                                             const GenericList<PreGameBooster>& boosters) override;
    MetaGameLevelManager::Results LevelCompleted(IMetaGameLevelFlowHandler& handler,
                                                 const Gamelogic* gamelogic) override;
    void IncreaseLevelFailures() override;

    std::shared_ptr<QuestState> GetQuestState(int32_t questId) const override;
    int32_t GetCompletedSubTaskCount(int32_t questId) const override;
    bool HasUnclaimedSubTasks(int32_t questId) const override;
    void ClaimSubTask(int32_t questId) override;
    GenericList<std::shared_ptr<ItemBundle>> ClaimCompletedQuest(int32_t questId) override;
    bool HasCompletedQuest(int32_t questId) const override;
    std::string GetQuestLevelPoolId(int32_t questId) const override;
    LevelPoolState& GetLevelPoolState(const std::string& poolId) override;
    GenericList<std::shared_ptr<QuestState>> GetPendingCompletedQuests() const override;

    GenericList<const SoftIAP*> GetConsumableInventoryIAPs(const std::string& type) const override;
    std::shared_ptr<ItemBundle> ClaimBundle(const std::string& bundleId) override;
    GenericList<std::shared_ptr<ItemBundle>> GetBundles(ItemBundle::SourceType source) const override;
    std::shared_ptr<ItemBundle> GiftBoxVideoWatched(const std::string& sourceId) override;

    std::shared_ptr<MetaGameEvent> GetEvent(const EventFilter<MetaGameEvent>& filter) const override;
    GenericList<std::shared_ptr<MetaGameEvent>> GetEvents(const EventFilter<MetaGameEvent>& filter) const override;
    std::shared_ptr<EndGameEvent> GetEndGameEvent() const override;
    std::shared_ptr<SecretsEvent> GetSecretsEvent() const override;
    std::shared_ptr<WinStreakEvent> GetWinStreakEvent() const override;
    bool HasPendingGameEventReward() const override;
    GenericList<std::shared_ptr<ItemBundle>> GetGameEventRewards() const override;
    void SetupEvents(const MetaGameEventManager::Configuration* configuration, bool isCached) override;
    bool IsNewVersionAvailable() const override;

    MetaGameCheats Cheats() override;
    // Constness does not reach through the unique pointer, so holding a const MetaGame does not
    // keep a caller from applying operations that change the save.
    MetaGameOperationManager& OperationManager() const override { return *m_operationManager; }

    // Unlike the inventory's own, these know that energy and "UL_" items are no ordinary consumables.
    void GainConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType) override;
    void LoseConsumables(const std::string& type, int64_t amount) override;
    int64_t GetConsumables(const std::string& type) override;
    std::shared_ptr<ConsumableState> GetConsumableState(const std::string& type, bool createIfMissing) override;
    bool CanPay(const std::string& type, int64_t amount) override;
    bool CanPay(const ConsumableBalance& price) override;
    bool CanPay(const GenericList<ConsumableBalance>& prices) override;
    std::optional<ItemBundle> PurchaseSoftIAP(const std::string& productId) override;
    void ActivateConsumables() override;

    // For the managers, handlers and cheats
    MetaGameHost& State() const { return *m_state; }
    MetaGameLogger& Logger() const { return *m_logger; }
    // Calls made through this go straight to the inventory and pass by the overrides above.
    MetaGameInventory& Inventory() const { return *m_inventory; }
    MetaGameLocationManager& LocationManager() const { return *m_locationManager; }
    MetaGameLevelManager& LevelManager() const { return *m_levelManager; }
    MetaGameQuestManager& QuestManager() const { return *m_questManager; }
    MetaGameCollectionManager& CollectionManager() const { return *m_collectionManager; }
    MetaGameLevelUpManager& LevelUpManager() const { return *m_levelUpManager; }
    MetaGameTimerManager& TimerManager() const { return *m_timerManager; }
    MetaGameEventManager& EventManager() const { return *m_eventManager; }

    // Leaves the cached chapter alone when the story line has no level.
    void InitCurrentChapter();
    // Numbers count from 1 and are capped at the last chapter: with 12 chapters, 13 sets 12.
    void SetCurrentChapter(int32_t chapterNumber);
    void InitCurrentSecretReport();
    // Takes a chapter number because a report is found by the id of its chapter.
    void SetCurrentSecretReport(int32_t chapterNumber);
    // Quests of type Level that the levels won in the current chapter have reached.
    int32_t SagaLevelProgress() const;

private:
    // Private so that objects come from Create: shared_from_this works only once a shared pointer
    // owns the object. For the same reason it cannot be used while this constructor still runs.
    MetaGame(std::shared_ptr<MetaGameHost> state, std::shared_ptr<MetaGameLogger> logger,
             MetaGameOperationManager::IOperationListener* listener);

    // Must run before anything is worked out from the save, since it may reject the save or
    // upgrade it.
    void CheckVersions();
    void InitNewDay();
    void ClaimAutomaticBundles();

    // State and logger stand before the managers, so they are set first and destroyed last.
    // Managers ask for them in their constructors, and the collection manager even reads the
    // master configuration there.
    std::shared_ptr<MetaGameHost> m_state;
    std::shared_ptr<MetaGameLogger> m_logger;
    // The accessors dereference the managers without a check, so the constructor of one may use
    // another only if that one has already been made.
    std::unique_ptr<MetaGameInventory> m_inventory;
    std::unique_ptr<MetaGameLevelManager> m_levelManager;
    std::unique_ptr<MetaGameQuestManager> m_questManager;
    std::unique_ptr<MetaGameCollectionManager> m_collectionManager;
    std::unique_ptr<MetaGameLevelUpManager> m_levelUpManager;
    std::unique_ptr<MetaGameLocationManager> m_locationManager;
    std::unique_ptr<MetaGameTimerManager> m_timerManager;
    std::unique_ptr<MetaGameEventManager> m_eventManager;
    std::unique_ptr<MetaGameOperationManager> m_operationManager;
    // Each pointer keeps alive the configuration that it points into.
    std::shared_ptr<const Chapter> m_currentChapter;
    int32_t m_currentChapterProgress = 0;
    std::shared_ptr<const SecretReport> m_currentSecretReport;
    int32_t m_currentSecretReportProgress = 0;
    // While this is set and secrets are enabled, IsEndOfContent answers true without looking at
    // the running events.
    std::shared_ptr<SecretsEvent> m_cachedSecretEvent;
};

} // namespace Core::GameShared
