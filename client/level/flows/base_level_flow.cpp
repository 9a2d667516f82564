/*
 * Takes a level from its offer in the world to its result, and settles what it costs and gives.
 * StartNextLevel or ReloadCurrentLevel gathers the boosters, EnterLevel gets a session from the
 * meta game, and the game scene is loaded with it. Payment waits for OnLevelStarted, which uses
 * the boosters kept from that session. OnLevelCompleted or OnLevelFailed then closes the level. A
 * mark in the preferences outlives the program, so that TakeLostEntryFee can find a paid level
 * that neither of them has closed.
 */
#include "client/level/flows/base_level_flow.h"

#include "base/clock.h"
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/game_data.h"
#include "client/data/content_database.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup.h"
#include "client/level/flows/game_flow.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/services/event_flow.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/story/cutscene/cutscene_handler.h"
#include "client/world/map/location_controller.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/static_configuration.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/state/consumable_state.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/game_stats.h"
#include "engine/device/preferences.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Dunmere {

using namespace Core::GameShared;
using GameNotifications::LocalNotificationManager;

BaseLevelFlow::BaseLevelFlow(Ref<Player> player, std::shared_ptr<Handler> metaFlowHandler,
                             std::shared_ptr<IEventFlow> eventFlow)
    : m_player(player), m_eventFlow(std::move(eventFlow)), m_metaFlowHandler(std::move(metaFlowHandler)) {}

// In the world

Running BaseLevelFlow::InitWorldScene(IGameFlow& gameFlow, const WorldSceneData& data, bool isPrimaryFlow) {
    // Set before the hook runs, so IsInitialized already holds inside OnInitWorldScene. Subclasses
    // do their own work in that hook, since this method is final.
    m_isInitialized = true;
    Signals::Fire<GameEvents::NextLevelDifficulty>(LevelDifficultyLabel());
    return OnInitWorldScene(gameFlow, data, isPrimaryFlow);
}

Running BaseLevelFlow::TryStartFlow(IGameFlow& gameFlow) {
    return m_eventFlow ? m_eventFlow->TryStartFlow(gameFlow.Host()) : nullptr;
}

Running BaseLevelFlow::ResumeFlow(IGameFlow& gameFlow) {
    return m_eventFlow ? m_eventFlow->ResumeFlow(gameFlow.Host()) : nullptr;
}

// `gameFlow` is a bare pointer that is used when the task runs, so it must still live then. The
// task ends only once the blurring is ready.
Task BaseLevelFlow::CoInitSceneStartQuestPopup(IGameFlow* gameFlow, LevelEndReason reason, bool lostLife) {
    gameFlow->LocationController()->SetLocationBackground(ContentDatabase::FindLocation(LocationId()), false);
    gameFlow->ShowLevelStartPopup(shared_from_this(), reason, lostLife, true);
    while (!CutsceneHandler::Instance()->IsBlurringReady()) co_yield nullptr;
}

// The unnamed pointer is not read, but as a parameter by value it lies in the coroutine's frame
// and keeps the flow alive until that frame is destroyed. Each wait of the inner task is handed
// on, and a null one as null.
static Task CoRun(std::shared_ptr<const BaseLevelFlow>, Task task) {
    while (task.MoveNext()) {
        if (Kesmar::Yield* wait = task.Current()) {
            co_yield *wait;
        } else {
            co_yield nullptr;
        }
    }
}

Running BaseLevelFlow::Run(IGameFlow& gameFlow, Task task) {
    std::string name = task.Description(); // for the log
    return Kesmar::RunCoroutine(gameFlow.Host(), CoRun(shared_from_this(), std::move(task)), std::move(name));
}

bool BaseLevelFlow::ShouldZoomIn(LevelEndReason reason) {
    return reason == LevelEndReason::None &&
           (SceneManager::CameFrom<SplashScene>() || SceneManager::CameFrom<WorldScene>());
}

// Into the level

std::string BaseLevelFlow::IngameUILevelNumber() const { return std::to_string(LevelNumberBadge::CurrentNumber()); }

void BaseLevelFlow::InitLevelStartPopup(Ref<LevelStartPopup> popup) {
    if (m_eventFlow) m_eventFlow->InitLevelStartPopup(popup);
}

Running BaseLevelFlow::LevelStartPopupAppear(Ref<LevelStartPopup>, bool, bool& hasFTUE) {
    hasFTUE = false;
    return nullptr;
}

BaseLevelFlow::Boosters BaseLevelFlow::GetAdditionalPreGameBoosters() {
    return m_eventFlow ? m_eventFlow->GetAdditionalPreGameBoosters() : Boosters();
}

void BaseLevelFlow::StartNextLevel(Boosters boosters, Analytics::LevelEntryScreen entryScreen,
                                   Ref<Engine::Texture> cachedBackgroundTexture,
                                   Ref<Engine::Texture> loadingScreenTexture,
                                   Ref<Engine::Material> loadingScreenMaterial, bool cheatAllBoosters) {
    boosters.AddRange(GetAdditionalPreGameBoosters());
    if (cheatAllBoosters && BuildInfo::HasCheats("To start with all boosters")) {
        using Source = PreGameBooster::Source;
        // Kept in a member because payment comes later: IsCheatBooster finds them there by id, and
        // PayPreGameBoosters then charges nothing for them.
        m_cheatBoosters = {{"PreGameBoosterLightning", Source::Level},
                           {"PreGameBoosterRocketBomb", Source::Level},
                           {"PreGameBoosterDoublePlane", Source::Level},
                           {PreGameBoosterConfig::REWARD_BOOSTER_ID, Source::Reward}};
        boosters = m_cheatBoosters;
    }
    const Session session = EnterLevel(boosters);
    // IsUnlimitedPreGameBooster compares with this moment, not with the later one of payment, so
    // the time spent loading the scene cannot change its answer.
    m_timestamp = (Base::now() - Base::Epoch).nearest(Base::Second);
    LoadGameScene(session, entryScreen, cachedBackgroundTexture, loadingScreenTexture, loadingScreenMaterial);
}

BaseLevelFlow::Session BaseLevelFlow::EnterLevel(const Boosters& boosters) {
    m_player->LocalData().lastVisitedLocation = LocationId();
    Session session = m_player->GetMetaGame()->EnterLevel(*this, boosters);
    m_preGameBoosters = session.sessionConfig.preGameBoosters; // what the meta game has dropped costs nothing
    return session;
}

void BaseLevelFlow::LoadGameScene(const Session& session, Analytics::LevelEntryScreen entryScreen,
                                  Ref<Engine::Texture> cachedBackgroundTexture,
                                  Ref<Engine::Texture> loadingScreenTexture,
                                  Ref<Engine::Material> loadingScreenMaterial) {
    const auto progression = Data::GameData::Get()->GetProgressionConfig();
    const auto* location = progression->FindLocation(LocationId());
    const auto data = MakeSceneData(session, location ? std::optional(*location) : std::nullopt);
    data->cachedBackgroundTexture = cachedBackgroundTexture;
    data->levelData->entryScreen = entryScreen;
    data->levelData->levelStartInfo.levelLoadStartTime = float(Engine::Time::now());
    SceneManager::SceneChangeSettings settings;
    settings.background = loadingScreenTexture;
    settings.backgroundMaterial = loadingScreenMaterial;
    settings.minDuration = 1; // so that its hint can be read
    SceneManager::LoadScene<GameScene>(data, settings);
}

std::shared_ptr<GameScene::Data> BaseLevelFlow::MakeSceneData(const Session& session,
                                                              std::optional<::Location> location) {
    const auto data = std::make_shared<GameScene::Data>();
    data->location = std::move(location);
    data->levelType = LevelType::Normal;
    data->levelData = std::make_shared<LevelEntryData>();
    // The scene's data shares ownership of the flow and so keeps it alive. This needs a flow that
    // a shared_ptr already owns, so it cannot be called from a constructor.
    data->levelData->levelFlow = shared_from_this();
    data->levelData->entryResponse = {session.levelConfig, session.sessionConfig};
    return data;
}

// Plays the level again with the data of the scene before: location, background and entry screen
// stay, while the session and the load time are new. The failure is counted before the new session
// is made.
void BaseLevelFlow::ReloadCurrentLevel(Boosters boosters, std::shared_ptr<GameScene::Data> gameData) {
    boosters.AddRange(GetAdditionalPreGameBoosters());
    m_player->GetMetaGame()->IncreaseLevelFailures();
    const Session session = EnterLevel(boosters);
    gameData->levelData->entryResponse = {session.levelConfig, session.sessionConfig};
    gameData->levelData->levelStartInfo.levelLoadStartTime = float(Engine::Time::now());
    SceneManager::LoadScene<GameScene>(gameData);
}

void BaseLevelFlow::OnEnterLevel() {
    if (!CanPayEntryFee()) return;
    m_metaFlowHandler->OnEnterLevel();
    m_actualLevelCompletionRewards.reset();
}

bool BaseLevelFlow::InterruptLeavingLevel(Ref<Kesmar::UI::Popup> popup) {
    return m_eventFlow && m_eventFlow->InterruptLeavingLevel(popup);
}

void BaseLevelFlow::LeaveLevelCanceled() {
    if (m_eventFlow) m_eventFlow->LeaveLevelCanceled();
}

// What the level costs

static constexpr const char* PAID_LEVEL_KEY = "PaidLevelIsOpen";

// Saved at once, because the program may be closed or killed in the level.
static void NotePaidLevel(bool isOpen) {
    if (Engine::Preferences::number(PAID_LEVEL_KEY) == int(isOpen)) return;
    Engine::Preferences::set(PAID_LEVEL_KEY, int(isOpen));
    Engine::Preferences::save();
}

bool BaseLevelFlow::TakeLostEntryFee() {
    // Must be read before the mark is cleared in the next step.
    const bool isLost = Engine::Preferences::number(PAID_LEVEL_KEY) > 0;
    NotePaidLevel(false);
    return isLost;
}

void BaseLevelFlow::OnLevelStarted(const Gamelogic& gamelogic) {
    // True also with infinite energy, when nothing is taken. That is why the mark below asks
    // again: it is set for a fee that was really paid, but not for infinite energy or an empty
    // fee, where a killed program loses the player nothing.
    const bool isEntered = PayEntryFee();
    if (isEntered) LocalNotificationManager::UpdateEnergyNotification();
    NotePaidLevel(isEntered && !m_player->IsEnergyInfinite() && !EntryFee().IsEmpty());
    PayPreGameBoosters();
    if (m_eventFlow) m_eventFlow->OnLevelStarted(gamelogic);
}

bool BaseLevelFlow::CanPayEntryFee() const { return m_player->GetMetaGame()->CanPay(EntryFee()); }

bool BaseLevelFlow::PayEntryFee() {
    return m_player->IsEnergyInfinite() || m_player->GetMetaGame()->Inventory().Pay(EntryFee());
}

// Charges the boosters that the session has accepted, one by one. One that is free, unlimited,
// unknown to the rules or without a price is passed over, and one whose payment fails does not
// stop the rest.
void BaseLevelFlow::PayPreGameBoosters() {
    const auto rules = Data::GameData::Get()->GetStaticConfiguration();
    for (const PreGameBooster& booster : m_preGameBoosters) {
        if (IsFreePreGameBooster(booster) || IsUnlimitedPreGameBooster(booster.id)) continue;
        const PreGameBoosterConfig* config = rules->FindPreGameBooster(booster.id);
        if (!config || !config->price) continue;
        // Taken while the balance is still whole, and logged just when the payment went through.
        const auto summary = m_player->GetConsumptionSummary(config->price->type, config->price->amount);
        if (m_player->GetMetaGame()->Inventory().Pay(*config->price) && summary) {
            InventorySystem::Instance()->LogItemUse(*config->price, *summary, Analytics::CurrencyUseTarget::Activation);
        }
    }
}

bool BaseLevelFlow::IsCheatBooster(const std::string& id) const {
    return std::any_of(m_cheatBoosters.begin(), m_cheatBoosters.end(),
                       [&id](const PreGameBooster& booster) { return booster.id == id; });
}

bool BaseLevelFlow::IsFreePreGameBooster(const PreGameBooster& booster) const {
    return booster.source == PreGameBooster::Source::Reward || IsCheatBooster(booster.id);
}

bool BaseLevelFlow::IsFreeOnLevel(const PreGameBooster& booster, int levelNumber) const {
    // The base version is named, so that an override of IsFreePreGameBooster can call this method
    // without the two calling each other for ever.
    if (BaseLevelFlow::IsFreePreGameBooster(booster)) return true;
    const auto& configuration = *m_player->MasterConfig();
    const PreGameBoosterConfig* config = configuration.staticConfig.FindPreGameBooster(booster.id);
    // Holds on the very level of the unlock: a feature unlocked at level 12 makes its booster free
    // on 12, but not on 13.
    return config && configuration.clientConfig.GetFeatureUnlockLevel(config->FeatureId()) == levelNumber;
}

// Finds the consumable that belongs to the booster and compares its time with the start of the
// level. With a state timestamp of 1000, a level started at 999 has it unlimited and one started
// at 1000 does not. Boosters outside the table are never unlimited.
bool BaseLevelFlow::IsUnlimitedPreGameBooster(const std::string& type) const {
    static const std::map<std::string_view, std::string> consumables = {
        {"PreGameBoosterLightning", "BST_Disco"},
        {"PreGameBoosterRocketBomb", "BST_RocketBomb"},
        {"PreGameBoosterDoublePlane", "BST_DoubleButterfly"}};
    const auto consumable = consumables.find(type);
    if (consumable == consumables.end()) return false;
    const auto state = m_player->GetMetaGame()->GetConsumableState(consumable->second, false);
    return state && state->timestamp > m_timestamp;
}

// What a win gives

void BaseLevelFlow::OnLevelCompleted(const Gamelogic* gamelogic) {
    // The mark goes first, so that a program killed after the refund does not report the fee as
    // lost as well. The rewards are worked out before the event flow and the handler are told, so
    // LevelCompletionRewards already includes the booster coins should either ask.
    NotePaidLevel(false);
    RefundEntryFee();
    LocalNotificationManager::UpdateEnergyNotification();
    m_actualLevelCompletionRewards = CalculateActualLevelCompleteRewards(gamelogic);
    if (m_eventFlow) m_eventFlow->OnLevelCompleted(gamelogic);
    m_metaFlowHandler->OnLevelCompleted(gamelogic);
}

void BaseLevelFlow::OnLevelFailed(const Gamelogic& gamelogic) {
    // The loss is settled here without a refund, so the mark must not survive to report it again
    // at the next start.
    NotePaidLevel(false);
    if (m_eventFlow) m_eventFlow->OnLevelFailed(gamelogic);
    m_metaFlowHandler->OnLevelFailed(gamelogic);
}

void BaseLevelFlow::RefundEntryFee() {
    if (m_player->IsEnergyInfinite()) return;
    MetaGame& metaGame = *m_player->GetMetaGame();
    for (const ConsumableBalance& fee : EntryFee()) {
        if (fee.type != ConsumableType::Energy) continue;
        // A fee that no longer fits is replaced by a refill. With a maximum of 5 and a fee of 1, a
        // player at 4 gains 1, since 5 < 5 is false, and one at 5 takes the refill.
        if (metaGame.MaxEnergy() < fee.amount + metaGame.GetConsumables(ConsumableType::Energy)) {
            metaGame.Inventory().RefillEnergy(ConsumableGainType::Free);
        } else {
            metaGame.GainConsumables(ConsumableType::Energy, fee.amount, ConsumableGainType::Free);
        }
        return;
    }
}

// Adds the booster coins to the default rewards: 50 coins by default and 30 from boosters become
// one entry of 80, while without a coin entry a new one of 30 is added. The rewards and their list
// are created first if the default has none.
BaseLevelFlow::Rewards BaseLevelFlow::CalculateActualLevelCompleteRewards(const Gamelogic* gamelogic) {
    m_actualLevelCompletionRewards.reset();
    Rewards rewards = DefaultLevelCompletionRewards();
    const std::int64_t coins = CalculateLevelCompleteBoosterCoins(gamelogic);
    if (coins <= 0) return rewards;
    if (!rewards) rewards.emplace();
    if (!rewards->consumables) rewards->consumables.emplace();
    for (ConsumableBalance& reward : *rewards->consumables) {
        if (reward.type != ConsumableType::Coins) continue;
        reward.amount += coins;
        return rewards;
    }
    rewards->consumables->Add({ConsumableType::Coins, coins});
    return rewards;
}

std::int64_t BaseLevelFlow::CalculateLevelCompleteBoosterCoins(const Gamelogic* gamelogic) const {
    if (!gamelogic) return 0;
    std::int64_t coins = 0;
    for (const LevelCompleteBooster& booster : m_player->MasterConfig()->economyConfig.levelCompleteBoosters) {
        coins += booster.coins * gamelogic->GameStats().levelCompleteBoosters[booster.type];
    }
    return coins;
}

void BaseLevelFlow::SetLevelCompletedFlow(const ILevelFlow& flow) {
    m_actualLevelCompletionRewards = flow.LevelCompletionRewards();
}

BaseLevelFlow::Rewards BaseLevelFlow::LevelCompletionRewards() const {
    return m_actualLevelCompletionRewards ? m_actualLevelCompletionRewards : DefaultLevelCompletionRewards();
}

// Adds what a win promises to what the running level has collected so far: 5 in the rewards and 3
// collected give 8. Outside a game scene, or before it has a gamelogic, the promise alone is
// returned.
std::int64_t BaseLevelFlow::GetCurrentMetaCollectibleAmount(const std::string& type) const {
    std::int64_t amount = 0;
    const Rewards rewards = LevelCompletionRewards();
    if (rewards && rewards->consumables) {
        for (const ConsumableBalance& reward : *rewards->consumables) amount += reward.type == type ? reward.amount : 0;
    }
    const auto scene = GameScene::Instance();
    if (!scene || !scene->GameStateManager()->Gamelogic()) return amount;
    for (const ConsumableBalance& found :
         scene->GameStateManager()->Gamelogic()->GameStats().metaCollectiblesCollected) {
        amount += found.type == type ? found.amount : 0;
    }
    return amount;
}

LevelDifficultyLabel BaseLevelFlow::LevelDifficultyLabel() {
    // Asked of the file cache once per flow and then kept, so a later change there is not seen by
    // this flow. InitWorldScene already asks for it.
    if (!m_levelDifficultyLabel) {
        m_levelDifficultyLabel = FileCache::GetLevelDifficultyLabel(LevelId());
    }
    return *m_levelDifficultyLabel;
}

} // namespace Dunmere
