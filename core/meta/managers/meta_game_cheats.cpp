/*
 * Lets a tester move the player's state to a chosen point. Simple grants go through the meta game
 * or its operations, while jumps in progress, bundles and login state are written to the host's
 * state directly and then handed on by ApplySnapshot. Setters for a chapter or report build on
 * those for a level, which turn a local number into a running one. Event thresholds are changed on
 * the event object itself, and a missing event is ignored.
 */
#include "core/meta/managers/meta_game_cheats.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/i_meta_game_inventory.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/managers/meta_game_quest_manager.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/cheat_operations.h"
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/consumable_state.h"

namespace Core::GameShared {

using SourceType = ItemBundle::SourceType;

// metaGame has been moved from by the time the references are bound, so they are taken through the
// member, which has to be initialized first.
MetaGameCheats::MetaGameCheats(std::shared_ptr<MetaGame> metaGame)
    : m_metaGame(std::move(metaGame)), m_state(m_metaGame->State()), m_inventory(m_metaGame->Inventory()) {}

// Wraps the host's present state in an operation, so direct writes must come before this call to
// be part of it.
void MetaGameCheats::ApplySnapshot() { m_metaGame->OperationManager().Apply<CheatOperation>(m_state); }

// Consumables

void MetaGameCheats::SetConsumables(const std::string& type, int64_t amount) {
    // For a type that makes another one unlimited, the amount is a time in minutes and is set on
    // the other type's state.
    if (const auto unlimited = ConsumableType::MadeUnlimitedBy(type)) {
        // Energy's state is not created when it is missing, so in that case nothing happens; other
        // types get a new state.
        const auto state = m_inventory.GetConsumableState(*unlimited, *unlimited != ConsumableType::Energy);
        if (!state) return;
        // Clearing the old time first makes the amount replace what was left instead of adding to
        // it.
        state->timestamp = 0;
        state->AddInifiniteTimeMin(amount);
        return;
    }
    // Only the difference is booked: holding 30, a target of 50 gains 20 and a target of 10 loses
    // 20. An equal amount books nothing.
    const int64_t difference = BoundedDifference(amount, m_inventory.GetConsumables(type));
    if (difference > 0) m_metaGame->GainConsumables(type, difference, ConsumableGainType::Free);
    if (difference < 0) m_metaGame->LoseConsumables(type, BoundedDifference<int64_t>(0, difference));
}

void MetaGameCheats::RefillEnergy() { m_inventory.RefillEnergy(ConsumableGainType::Free); }

std::optional<ItemBundle> MetaGameCheats::PurchaseHardIAP(const std::string& productId) {
    // The flag asks the finder for the product as the cheat shop sells it.
    const HardIAP* product = m_state.HardIAPFinder().GetHardIAP(productId, true);
    if (!product) {
        m_metaGame->Logger().LogError("Hard IAP missing: " + productId);
        return {};
    }
    for (const ConsumableBalance& item : product->items)
        m_metaGame->GainConsumables(item.type, item.amount, ConsumableGainType::Paid);
    m_state.LastPurchaseTime = m_state.Now();
    // The items are already credited here, so a caller that credited the returned bundle would
    // give them twice.
    return ItemBundle{.id = productId, .source = SourceType::HardIAP, .consumables = product->items};
}

// Quests

void MetaGameCheats::ActivateQuest(int32_t questId) {
    // Holding the configuration keeps the quest pointer valid while the quest starts.
    const auto config = m_state.MasterConfig();
    if (const Quest* quest = config->progressionConfig.TryFindQuest(questId))
        m_metaGame->QuestManager().StartQuest(*quest);
}

void MetaGameCheats::CompleteSecretsQuest(int32_t questId) {
    using Claim = ClaimSecretsQuestProgressOperation;
    const auto config = m_state.MasterConfig();
    const Quest& quest = config->progressionConfig.GetQuest(questId);
    if (!quest.rewards || !quest.rewards->GivesCollectionItems())
        throw Exception("Missing reward items of quest: " + std::to_string(questId));
    // Counted once before the loop; each round uses the same number to work out its deposit.
    const int32_t completedItems = Claim::CountCompletedItems(*config, m_state, quest);
    // Each round deposits the tokens that the next claim needs and then claims it. The loop ends
    // when the quest has no state, is completed, or did not change in a round.
    while (const auto state = m_metaGame->GetQuestState(questId)) {
        // Copied by value because the state is shared, and the check after the claim needs the
        // values from before it.
        const QuestState before = *state;
        if (before.isCompleted) return;
        m_metaGame->OperationManager().Apply<InventoryDepositOperation>(
            ConsumableType::SecretToken, Claim::GetRequiredSecretTokenCount(*config, before, completedItems),
            ConsumableGainType::Free);
        m_metaGame->ClaimSecretsQuestProgress(questId);
        if (*state == before) return; // nothing moves this quest
    }
}

void MetaGameCheats::CompleteBlockingSecretsKeyQuest() {
    const auto config = m_state.MasterConfig();
    const Quest* keyQuest = SecretsLevelCompleteOperation::GetBlockingKeyQuest(*config, m_state);
    if (!keyQuest) return;
    const std::string questId = std::to_string(keyQuest->id);
    // The bundle has no contents; it records the leaderboard source and the key quest's id. It is
    // created before the snapshot so that the snapshot includes it.
    MetaGameRewardManager::CreateBundle({}, "key-quest-cheat-bundle-" + questId, SourceType::SecretsLeaderboard,
                                        questId, m_state, m_metaGame->Logger());
    ApplySnapshot();
    // Passing null drops the kept secrets event, which would otherwise stay whether or not it
    // still runs.
    m_metaGame->CacheSecretEvent(nullptr);
}

// Levels

MetaGameLevelManager::Session MetaGameCheats::EnterLevel(IMetaGameLevelFlowHandler& handler) {
    return m_metaGame->LevelManager().EnterLevel(handler, {}, true);
}

// Enters the level first, so the win follows an entry as in normal play. The null engine marks the
// level as won without being played.
MetaGameLevelManager::Results MetaGameCheats::CompleteLevel(IMetaGameLevelFlowHandler& handler) {
    m_metaGame->EnterLevel(handler, {});
    return m_metaGame->LevelCompleted(handler, nullptr);
}

void MetaGameCheats::SetChapterProgress(int32_t chapterNumber) {
    if (chapterNumber <= 0) throw Exception("Invalid chapter progress: " + std::to_string(chapterNumber));
    m_metaGame->SetCurrentChapter(chapterNumber);
    // Has to follow the change of chapter, because it reads the chapter back to compute the
    // running number. It also applies the snapshot and restarts the session.
    SetLevelProgress(0);
}

void MetaGameCheats::SetLevelProgress(int32_t levelNumber) {
    const auto config = m_state.MasterConfig();
    const ProgressionConfiguration& progression = config->progressionConfig;
    const int32_t chapter = m_metaGame->ChapterProgress();
    // The end value itself is accepted: in a chapter with end progress 10, levels 0 to 10 pass and
    // 11 throws.
    if (levelNumber < 0 || levelNumber > progression.GetChapterEndProgress(progression.GetChapterId(chapter)))
        throw Exception("Invalid level progress: " + std::to_string(levelNumber));
    SetSagaProgress(progression.GetRunningLevelNumber(chapter, levelNumber));
}

void MetaGameCheats::SetSagaProgress(int32_t progress) {
    if (progress < 0) throw Exception("Invalid saga progress: " + std::to_string(progress));
    m_state.SagaProgress = progress;
    // Read before the snapshot and written back after it, since the snapshot does not carry
    // energy.
    const int64_t energy = m_inventory.GetConsumables(ConsumableType::Energy);
    ApplySnapshot(); // without energy
    m_inventory.SetConsumables(ConsumableType::Energy, energy, ConsumableGainType::Free);
    // Comes last so that the session starts from the new progress and the restored energy.
    m_metaGame->StartSession();
}

void MetaGameCheats::SetSeamProgress(int32_t progress) { m_state.SeamProgress = progress; }
int32_t MetaGameCheats::GetSeamProgress() const { return m_state.SeamProgress; }

void MetaGameCheats::SetSecretReportProgress(int32_t chapterNumber) {
    // There is no chapter 0 and none past the last, so neither has a report.
    if (!SecretsLevelCompleteOperation::ChapterHasSecretReport(*m_state.MasterConfig(), chapterNumber))
        throw Exception("Invalid secret report progress: " + std::to_string(chapterNumber));
    m_metaGame->SetCurrentSecretReport(chapterNumber);
    SetSecretsLevelProgress(0);
}

void MetaGameCheats::SetSecretsLevelProgress(int32_t levelNumber) {
    const auto config = m_state.MasterConfig();
    const ProgressionConfiguration& progression = config->progressionConfig;
    const int32_t chapter = m_metaGame->SecretReportProgress();
    // Unlike in the saga, the end value is refused: with end progress 10, 9 is the highest level
    // that passes.
    if (levelNumber < 0 || levelNumber >= progression.GetSecretReportEndProgress(progression.GetChapterId(chapter)))
        throw Exception("Invalid secrets level progress: " + std::to_string(levelNumber));
    // Secrets progress is stored as one running number, so the level within the report is
    // converted first.
    m_state.Secrets.progress = progression.GetRunningSecretsLevelNumber(chapter, levelNumber);
    ApplySnapshot();
    m_metaGame->StartSession();
}

void MetaGameCheats::ResetLevelPools() {
    // Binding by reference resets the pools in place; their ids stay in the map, and each gets its
    // own new shuffle state.
    for (auto& [id, pool] : m_state.LevelPools) {
        pool.levelsPlayed = 0;
        pool.linearProgress = 0;
        pool.shuffleState = m_metaGame->LevelManager().InitShuffle();
    }
}

// Events

template<class T> std::shared_ptr<T> MetaGameCheats::NextEvent() const {
    // Accepts an event that has not ended, so a threshold can be set before its start. The win
    // streak lookup below asks for a running one instead.
    return m_metaGame->EventManager().GetEvent<T>(ScheduledEvent::Filters::IsEnded(false));
}

static std::shared_ptr<WinStreakEvent> RunningStreak(const MetaGame& metaGame) {
    return metaGame.EventManager().GetEvent<WinStreakEvent>(ScheduledEvent::Filters::IsRunning());
}

template<class T> static void SetThreshold(const std::shared_ptr<T>& event, int32_t levelNumber) {
    if (event) event->SetLevelThreshold(levelNumber);
}

template<class T> static int32_t GetThreshold(const std::shared_ptr<T>& event) {
    // 0 also stands for no matching event.
    return event ? event->LevelThreshold() : 0;
}

void MetaGameCheats::SetEndOfContentLevel(int32_t levelNumber) { SetThreshold(NextEvent<EndGameEvent>(), levelNumber); }
int32_t MetaGameCheats::GetEndOfContentLevel() const { return GetThreshold(NextEvent<EndGameEvent>()); }
void MetaGameCheats::SetSecretsLevel(int32_t levelNumber) { SetThreshold(NextEvent<SecretsEvent>(), levelNumber); }
int32_t MetaGameCheats::GetSecretsLevel() const { return GetThreshold(NextEvent<SecretsEvent>()); }
void MetaGameCheats::SetWinStreakStartLevel(int32_t levelNumber) {
    // Setting 0 removes the forced level, so the delivered threshold counts again.
    SetThreshold(RunningStreak(*m_metaGame), levelNumber);
}
int32_t MetaGameCheats::GetWinStreakStartLevel() const { return GetThreshold(RunningStreak(*m_metaGame)); }

// Login bonus

void MetaGameCheats::SetDailyLoginState(int32_t cycle, int32_t day) {
    // Removes earlier weekly login bundles, so that only the one created below remains from this
    // source.
    m_state.Bundles.KeepAll([](const auto& bundle) { return bundle->source != SourceType::DailyLoginWeekly; });
    DailyLoginBonusState& state = m_state.DailyLoginBonusState.value();
    state.cyclesComplete = cycle;
    state.currentCycleStreak = day;

    const auto config = m_state.MasterConfig();
    const DailyRewardCycle* rewards = DailyLoginBonusConfig::GetCycleForOrder(
        cycle, Required(config->economyConfig.dailyLoginBonusConfig, "daily login bonus"));
    // Days count from 0: with seven rewards, day 6 passes and day 7 is logged and gets no bundle.
    // The check must come before the list is indexed.
    if (!rewards || day < 0 || day >= rewards->rewardsCycle.Count()) {
        m_metaGame->Logger().LogError("Reward index out of range for day: " + std::to_string(day) +
                                      " Sould be in range 0-6");
        return;
    }
    // Cycle 2 and day 3 give the id "DailyLoginBonus7-Cheat-2-3", so each pair has its own id.
    MetaGameRewardManager::CreateBundle({.consumables = rewards->rewardsCycle[day].rewards},
                                        "DailyLoginBonus7-Cheat-" + std::to_string(cycle) + "-" + std::to_string(day),
                                        SourceType::DailyLoginWeekly, "DailyLoginBonus7", m_state,
                                        m_metaGame->Logger());
    ApplySnapshot();
}

void MetaGameCheats::SetDailyLoginHoursFromPrevClaim(int32_t hours) {
    // Moves the last claim into the past: 30 puts it thirty hours before now. The login state must
    // already exist, as value() does not create it.
    m_state.DailyLoginBonusState.value().lastClaimTimestamp =
        PortableCompatibility::TimeStampFromDateTime(Base::now() - hours * Base::Hour);
    ApplySnapshot();
}

} // namespace Core::GameShared
