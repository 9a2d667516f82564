/*
 * Offers one object through which the player's progress, quests, consumables, bundles and events
 * are reached. Most calls go straight to a manager that this class owns; the managers get a
 * reference back to it and find the host state and the logger through it. What is decided here is
 * which inventory path a consumable takes, and which secrets event counts as the current one while
 * one is cached. Objects come from Create, since Cheats needs them to be owned by a shared
 * pointer.
 */
#include "core/meta/meta_game.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/managers/meta_game_collection_manager.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/managers/meta_game_level_up_manager.h"
#include "core/meta/managers/meta_game_location_manager.h"
#include "core/meta/managers/meta_game_quest_manager.h"
#include "core/meta/managers/meta_game_timer_manager.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/bundle_operations.h"

namespace Core::GameShared {

using SourceType = ItemBundle::SourceType;

std::shared_ptr<MetaGame> MetaGame::Create(std::shared_ptr<MetaGameHost> state, std::shared_ptr<MetaGameLogger> logger,
                                           MetaGameOperationManager::IOperationListener* listener) {
    // Uses new instead of make_shared, which could not reach a constructor that is not public.
    return std::shared_ptr<MetaGame>(new MetaGame(std::move(state), std::move(logger), listener));
}

// The managers receive *this while it is still being built, and some read State() and Logger() at
// once. The state and logger members must therefore be declared before the managers, as members
// are initialised in the order of their declaration and not of this list. A manager's constructor
// must not rely on managers that come after it.
MetaGame::MetaGame(std::shared_ptr<MetaGameHost> state, std::shared_ptr<MetaGameLogger> logger,
                   MetaGameOperationManager::IOperationListener* listener)
    : m_state(std::move(state)), m_logger(std::move(logger)), m_inventory(std::make_unique<MetaGameInventory>(*this)),
      m_levelManager(std::make_unique<MetaGameLevelManager>(*this)),
      m_questManager(std::make_unique<MetaGameQuestManager>(*this)),
      m_collectionManager(std::make_unique<MetaGameCollectionManager>(*this)),
      m_levelUpManager(std::make_unique<MetaGameLevelUpManager>(*this)),
      m_locationManager(std::make_unique<MetaGameLocationManager>(*this)),
      m_timerManager(std::make_unique<MetaGameTimerManager>(*this)),
      m_eventManager(std::make_unique<MetaGameEventManager>(*this)),
      m_operationManager(std::make_unique<MetaGameOperationManager>(m_state->MasterConfig(), *m_state, *m_logger,
                                                                    listener, nullptr)) {}

// Defaulted here, where the manager types are complete, because a unique_ptr needs the full type
// to delete its object.
MetaGame::~MetaGame() = default;

// Depends on the consumables being present at all, not on any balance, so a player with nothing
// left still counts as initialized.
bool MetaGame::IsPlayerInitialized() const { return m_state->Consumables.has_value(); }
// Energy is the only thing brought up to date here; other state changes through its own calls.
void MetaGame::Update() { m_inventory->UpdateEnergy(); }

// Experience, locations and collections

int32_t MetaGame::XPLevel() const { return m_levelUpManager->XPLevel(); }
float MetaGame::XPLevelProgress() const { return m_levelUpManager->XPLevelProgress(); }
const XPLevelConfig* MetaGame::GetXPLevelConfig(int32_t xpLevel) const {
    return m_levelUpManager->GetXPLevelConfig(xpLevel);
}
bool MetaGame::CanLevelUp() const { return m_levelUpManager->CanLevelUp(); }
std::shared_ptr<ItemBundle> MetaGame::LevelUp() { return m_levelUpManager->LevelUp(); }
int64_t MetaGame::MaxEnergy() const { return m_levelUpManager->MaxEnergy(); }
bool MetaGame::IsCollectionItemFound(int32_t itemId) const {
    return m_collectionManager->IsCollectionItemFound(itemId);
}
int32_t MetaGame::GetCollectionItemNumber(int32_t itemId) const {
    return m_collectionManager->GetCollectionItemNumber(itemId);
}
int32_t MetaGame::GetCollectionItemsCollected(int32_t collectionId) const {
    return m_collectionManager->GetCollectionItemsCollected(collectionId);
}
bool MetaGame::IsLocationUnlocked(const std::string& locationId) const {
    return m_locationManager->IsLocationUnlocked(locationId);
}
void MetaGame::UnlockLocation(const std::string& locationId) { m_locationManager->UnlockLocation(locationId); }

// Levels

int32_t MetaGame::SagaProgress() const { return m_state->SagaProgress; }
int32_t MetaGame::SeamProgress() const { return m_state->SeamProgress; }
// The level to play next, one above the progress: a progress of 0 gives level 1, and 41 gives
// level 42.
int32_t MetaGame::CurrentLevelNumber() const { return BoundedSum(m_state->SagaProgress, 1); }
int32_t MetaGame::TotalSecretsLevelsPlayed() const { return m_state->Secrets.levelsPlayed; }

// The argument is ignored, so every level has the same fee from the configuration.
GenericList<ConsumableBalance> MetaGame::GetLevelEntryFee(const std::string&) const {
    return m_state->MasterConfig()->economyConfig.levelEntryFee;
}
MetaGameLevelManager::Session MetaGame::EnterLevel(IMetaGameLevelFlowHandler& handler,
                                                   const GenericList<PreGameBooster>& boosters) {
    return m_levelManager->EnterLevel(handler, boosters, false);
}
MetaGameLevelManager::Results MetaGame::LevelCompleted(IMetaGameLevelFlowHandler& handler, const Gamelogic* gamelogic) {
    return m_levelManager->LevelCompleted(handler, gamelogic);
}
void MetaGame::IncreaseLevelFailures() { m_levelManager->IncreaseLevelFailures(); }
// Hands out a reference that is not const, so a caller can change the pool state through it.
LevelPoolState& MetaGame::GetLevelPoolState(const std::string& poolId) {
    return m_levelManager->GetLevelPoolState(poolId);
}

// Quests

bool MetaGame::IsChapterCompleted(int32_t chapterId) const { return m_questManager->IsChapterCompleted(chapterId); }
bool MetaGame::IsSecretReportCompleted(int32_t secretReportId) const {
    return m_questManager->IsSecretReportCompleted(secretReportId);
}
std::shared_ptr<QuestState> MetaGame::GetQuestState(int32_t questId) const {
    return m_questManager->GetQuestState(questId);
}
int32_t MetaGame::GetCompletedSubTaskCount(int32_t questId) const {
    return m_questManager->GetCompletedSubTaskCount(questId);
}
bool MetaGame::HasUnclaimedSubTasks(int32_t questId) const { return m_questManager->HasUnclaimedSubTasks(questId); }
void MetaGame::ClaimSubTask(int32_t questId) { m_questManager->ClaimSubTask(questId); }
GenericList<std::shared_ptr<ItemBundle>> MetaGame::ClaimCompletedQuest(int32_t questId) {
    return m_questManager->ClaimCompletedQuest(questId);
}
bool MetaGame::HasCompletedQuest(int32_t questId) const { return m_questManager->HasCompletedQuest(questId); }
std::string MetaGame::GetQuestLevelPoolId(int32_t questId) const {
    return m_questManager->GetQuestLevelPoolId(questId);
}
GenericList<std::shared_ptr<QuestState>> MetaGame::GetPendingCompletedQuests() const {
    return m_questManager->GetPendingCompletedQuests();
}
bool MetaGame::CanClaimSecretsQuestProgress(int32_t questId) {
    return m_questManager->CanClaimSecretsQuestProgress(questId);
}
void MetaGame::ClaimSecretsQuestProgress(int32_t questId) { m_questManager->ClaimSecretsQuestProgress(questId); }

// Consumables and bundles

void MetaGame::GainConsumables(const std::string& type, int64_t amount, ConsumableGainType gainType) {
    // The type decides how the amount is read. For energy and ordinary consumables it is a
    // quantity, while for the two unlimited kinds it is a time, and gainType is not passed on for
    // those. Energy and its unlimited form are tested first, because each has an inventory method
    // of its own.
    if (type == ConsumableType::Energy) {
        m_logger->Log("Gaining energy");
        m_inventory->GiveEnergy(amount, gainType);
    } else if (type == ConsumableType::UL_Lives) {
        m_logger->Log("Adding UL energy");
        m_inventory->AddEnergyULTime(amount);
    } else if (const auto unlimited = ConsumableType::MadeUnlimitedBy(type)) {
        m_logger->Log("Adding UL item");
        // The time goes to the consumable that `type` makes unlimited, not to `type` itself.
        m_inventory->AddULTime(*unlimited, amount);
    } else {
        m_logger->Log("Gaining other consumables");
        m_inventory->GainConsumables(type, amount, gainType);
    }
}

void MetaGame::LoseConsumables(const std::string& type, int64_t amount) {
    // Energy alone needs a separate path here. Unlike in GainConsumables, the unlimited types have
    // no branch and are taken like any other consumable.
    if (type == ConsumableType::Energy) {
        m_inventory->TakeEnergy(amount);
    } else {
        m_inventory->LoseConsumables(type, amount);
    }
}

Base::Date MetaGame::NextEnergyTime() const { return m_inventory->NextEnergyTime(); }
int64_t MetaGame::GetConsumables(const std::string& type) { return m_inventory->GetConsumables(type); }
std::shared_ptr<ConsumableState> MetaGame::GetConsumableState(const std::string& type, bool createIfMissing) {
    return m_inventory->GetConsumableState(type, createIfMissing);
}
bool MetaGame::CanPay(const std::string& type, int64_t amount) { return m_inventory->CanPay(type, amount); }
bool MetaGame::CanPay(const ConsumableBalance& price) { return m_inventory->CanPay(price); }
bool MetaGame::CanPay(const GenericList<ConsumableBalance>& prices) { return m_inventory->CanPay(prices); }
std::optional<ItemBundle> MetaGame::PurchaseSoftIAP(const std::string& productId) {
    return m_inventory->PurchaseSoftIAP(productId);
}
GenericList<const SoftIAP*> MetaGame::GetConsumableInventoryIAPs(const std::string& type) const {
    return m_inventory->GetConsumableInventoryIAPs(type);
}
void MetaGame::ActivateConsumables() { m_inventory->ActivateConsumables(); }

// Looks a bundle up by where it came from, whereas ClaimBundle below needs the id of one bundle. A
// null result means that none is waiting.
std::shared_ptr<ItemBundle> MetaGame::GetBundle(SourceType source) const { return m_inventory->GetBundle(source); }
GenericList<std::shared_ptr<ItemBundle>> MetaGame::GetBundles(SourceType source) const {
    return m_inventory->GetBundles(source);
}
std::shared_ptr<ItemBundle> MetaGame::ClaimBundle(const std::string& bundleId) {
    return m_inventory->ClaimBundle(bundleId);
}
std::shared_ptr<ItemBundle> MetaGame::GiftBoxVideoWatched(const std::string& sourceId) {
    // The operation has to come first, as the lookup after it can then find a bundle that it
    // added. The lookup goes by source type and not by sourceId, and the bundle is returned
    // without being claimed here.
    m_operationManager->Apply<GiftBoxOperation>(sourceId);
    return GetBundle(SourceType::GiftBox);
}

// Events

void MetaGame::SetupEvents(const MetaGameEventManager::Configuration* configuration, bool isCached) {
    // Setup comes first so that the lookup below finds the events of the new configuration.
    m_eventManager->Setup(configuration, isCached);
    // A cached event that is still alive is swapped for the event with the same id in the new
    // setup, so callers do not go on with an outdated object. If the new setup has no such event,
    // the cached one is kept.
    if (m_cachedSecretEvent && m_cachedSecretEvent->IsAlive()) {
        if (const auto again = m_eventManager->GetEvent<SecretsEvent>(m_cachedSecretEvent->Id())) {
            m_cachedSecretEvent = again;
            m_logger->Log("Updated cached event: " + again->Id());
        }
    }
    // Sent last, so a handler that asks for the secrets event already gets the refreshed one.
    m_state->EventsUpdated();
}

std::shared_ptr<MetaGameEvent> MetaGame::GetEvent(const EventFilter<MetaGameEvent>& filter) const {
    return m_eventManager->GetEvent(filter);
}
GenericList<std::shared_ptr<MetaGameEvent>> MetaGame::GetEvents(const EventFilter<MetaGameEvent>& filter) const {
    return m_eventManager->GetEvents(filter);
}
std::shared_ptr<EndGameEvent> MetaGame::GetEndGameEvent() const {
    // Events that exist but are not running are passed over, so the result can be null while an
    // end game event is set up.
    return m_eventManager->GetEvent<EndGameEvent>([](const EndGameEvent& event) { return event.IsRunning(); });
}
std::shared_ptr<SecretsEvent> MetaGame::GetSecretsEvent() const {
    // The cached event wins without a check that it is still running. This lets a caller hold on
    // to one event, even past its end, until CacheSecretEvent is called with null.
    if (m_cachedSecretEvent) return m_cachedSecretEvent;
    return m_eventManager->GetEvent<SecretsEvent>([](const SecretsEvent& event) { return event.IsRunning(); });
}
std::shared_ptr<WinStreakEvent> MetaGame::GetWinStreakEvent() const {
    return m_eventManager->GetEvent<WinStreakEvent>([this](const WinStreakEvent& event) {
        // The comparison is strict: with a threshold of 20, a player at level 20 gets no event and
        // one at level 21 does. That takes a saga progress of 20.
        return event.IsRunning() && event.LevelThreshold() < CurrentLevelNumber();
    });
}
bool MetaGame::HasPendingGameEventReward() const { return GetBundle(SourceType::GameEvent) != nullptr; }
GenericList<std::shared_ptr<ItemBundle>> MetaGame::GetGameEventRewards() const {
    return GetBundles(SourceType::GameEvent);
}
bool MetaGame::HasPendingSecretsEventReward() const {
    // While a secrets event is cached, its reward is held back from this check.
    // GetSecretsEventRewards makes no such test and lists the bundles regardless.
    return !m_cachedSecretEvent && GetBundle(SourceType::SecretsLeaderboard);
}
GenericList<std::shared_ptr<ItemBundle>> MetaGame::GetSecretsEventRewards() const {
    return GetBundles(SourceType::SecretsLeaderboard);
}
// Passing null clears the cache, after which GetSecretsEvent looks for a running event again.
void MetaGame::CacheSecretEvent(std::shared_ptr<SecretsEvent> secretsEvent) {
    // The id is read before the move below, which leaves the parameter empty.
    m_logger->Log("Cached secrets event: " + (secretsEvent ? secretsEvent->Id() : std::string()));
    m_cachedSecretEvent = std::move(secretsEvent);
}

// shared_from_this requires an existing shared owner, so this must not be called from the
// constructor.
MetaGameCheats MetaGame::Cheats() { return MetaGameCheats(shared_from_this()); }

} // namespace Core::GameShared
