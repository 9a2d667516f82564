/*
 * Collects the arguments that describe the player's situation at the moment of an event, and holds
 * the small helpers that the event sources share. CreatePlayerStateArgs creates one set of
 * arguments and passes it by reference through the static Add functions, which each append their
 * own group. They read the player, the saved counts, the running scene and the build afresh on
 * each call and keep no state here. Where a source is absent, a group is left out, filled with a
 * neutral value, or ended by an exception, which the callers catch with Guarded.
 */
#include "client/services/analytics/reporting.h"

#include "client/data/cache/file_cache.h"
#include "client/data/content_database.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/inventory/consumable_data.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/story/content/story_manager.h"
#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/events/win_streak_event.h"
#include "engine/device/device.h"
#include "engine/device/network.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

namespace Dunmere::Reporting {

// Serves as a result and as a mark: GetConsumableName returns it for an unknown type, and
// AddBalances compares with it to skip that type.
static constexpr std::string_view MissingName = "[missing]";
static constexpr Name<Engine::Reachability> NETWORK_TYPE_NAMES[] = {
    {Engine::Reachability::None, "none"},
    {Engine::Reachability::Carrier, "mobile"},
    {Engine::Reachability::LocalNetwork, "wifi"},
};

// Runs the work at once, so the work may capture by reference. Only exceptions derived from
// std::exception are caught; others pass through. When calls are nested, the inner one logs the
// failure and the outer work goes on.
void Guarded(const std::string& failure, Base::FunctionRef<void()> work) {
    try {
        work();
    } catch (const std::exception& error) {
        Engine::Log::error(failure + "\n" + error.what());
    }
}

// A reference into the player's local data, so what callers insert, such as the logged tutorial
// steps, changes the player's own record.
AnalyticsData& Counts() { return Player::Instance()->LocalData().analytics; }

// Null in three cases: there is no game scene, the scene has no level, or the level has no game
// logic yet.
Ref<GameStateManager> RunningLevel() {
    const auto scene = GameScene::Instance();
    const auto level = scene ? scene->GameStateManager() : nullptr;
    return level && level->Gamelogic() ? level : nullptr;
}

// Takes seconds and rounds to the nearest millisecond instead of cutting off.
std::int64_t Milliseconds(float startTime, float endTime) { return std::llrint((endTime - startTime) * 1000); }

// The alias wins over the id; the id is used when the alias is empty.
std::string GetConsumableName(const std::string& type) {
    const auto data = ContentDatabase::FindConsumable(type);
    if (!data) return std::string(MissingName);
    return data->AnalyticsAlias().empty() ? data->Id() : data->AnalyticsAlias();
}

static void AddConnection(Args& args) {
    using GameNotifications::LocalNotificationManager;
    const AnalyticsData& counts = Counts();
    const int requests = counts.sessionTotalNetworkRequests;
    args.Add("offline_sessions", counts.sessionsWithNoNetwork);
    // The share of requests that succeeded: 9 of 12 gives 0.75. With no requests yet it is 1,
    // which also avoids dividing by zero.
    args.Add("network_quality", requests > 0 ? float(counts.sessionSuccessfulNetworkRequests) / float(requests) : 1);
    args.Add("more_offers_shop", counts.moreOffersClicks);
    args.Add("network_type", NameOf(NETWORK_TYPE_NAMES, Engine::Network::reachability()));
    // Without a notification manager the argument is left out, which differs from sending that
    // notifications are not allowed.
    if (LocalNotificationManager::IsInstantiated()) {
        args.Add("local_push_allowed", LocalNotificationManager::Instance()->UserHasAuthorizedNotifications());
    }
}

static void AddVersions(Args& args, const MasterConfiguration& config) {
    const BuildInfo* build = BuildInfo::Get();
    // This ends CreatePlayerStateArgs as a whole, so no event that needs the player's state is
    // logged without build settings.
    if (!build) throw std::runtime_error("There are no build settings");
    // 1 only for a production build without cheats; a production build with cheats sends 0.
    args.Add("distribution_build", int(BuildInfo::IsProduction() && !build->cheats));
    args.Add("build_revision", build->commitShort);
    args.Add("conf_version", config.version);
    args.Add("conf_experiment", config.experiment);
    args.Add("conf_variant", config.abGroup);
    args.Add("conf_timestamp", Counts().configTimestamp / 1000);
    args.Add("level_tag", FileCache::LevelTag());
    args.Add("level_tag_hash", FileCache::LevelTagHash());
}

static void AddStory(Args& args, const Highfold::StoryManager& story) {
    // Before the first watched action none of the four story arguments is added.
    if (story.GetLastWatchedActionId() <= 0) return;
    const auto action = story.GetLastWatchedCutsceneAction();
    const auto chapter = action ? action->Chapter : nullptr;
    // The id can be known while its action or chapter is not found; chapter and episode are then
    // -1.
    args.Add("chapter", chapter ? chapter->ChapterNumber() : -1);
    args.Add("episode", chapter ? chapter->EpisodeNumber() : -1);
    args.Add("action_id", story.GetLastWatchedActionId());
    args.Add("action_index", story.GetLastWatchedActionIndex());
}

// A level that a developer has opened has no flow, and so no place in the saga.
static void AddPlace(Args& args, const Player& player) {
    const auto level = RunningLevel();
    // The scene is asked only when a level runs, because RunningLevel has then shown that the
    // scene exists.
    const auto entered = level ? GameScene::Instance()->SceneData().levelData : nullptr;
    const ILevelFlow* flow = entered ? entered->levelFlow.get() : nullptr;
    // Without a flow the label is the player's current level number, both on the map and in a
    // level without a place in the saga.
    args.Add("level_label", flow ? flow->AnalyticsLevelLabel() : Base::toText(player.CurrentLevelNumber()));
    args.Add("level_attempts", Counts().levelAttempts);
    // Everything below describes a running level, so outside of one this is the last argument.
    if (!level) return args.Add("game_mode", SceneManager::IsIn<SplashScene>() ? "splash" : "map");

    args.Add("game_mode", player.GetMetaGame()->GameState() == GameState::EndGame ? "seam" : "level");
    if (flow) {
        args.Add("level_pack", flow->AnalyticsLevelPack());
        args.Add("level", flow->AnalyticsLevelNumber());
    }
    const LevelConfiguration& config = level->LevelConfiguration();
    // Folders and the last extension are removed: "levels/forest_012.json" becomes "forest_012".
    args.Add("level_name", std::filesystem::path(config.name).stem().string());
    args.Add("level_revision", config.revision);
}

// Only std::logic_error counts as energy not being available yet; other exceptions still end the
// event.
static std::int64_t EnergyOrZero() {
    try {
        return Player::GetEnergy();
    } catch (const std::logic_error&) { // the start has not come so far
        return 0;
    }
}

static void AddBalances(Args& args, const OfflineMetaGameState& state) {
    if (!state.Consumables) return;
    for (const auto& held : *state.Consumables) {
        if (held->type == ConsumableType::Energy) {
            // Energy is read through the player and has the fixed name bal_life, so it needs no
            // analytics name.
            args.Add("bal_life", EnergyOrZero());
        } else if (const std::string name = GetConsumableName(held->type); name != MissingName) {
            // A consumable without a known name is skipped, as there would be no key to send it
            // under.
            args.Add("bal_" + name, InventorySystem::Instance()->GetAmount(held->type));
        }
        // A check of its own, not another branch: coins also get their total above, and here the
        // free and paid parts in addition.
        if (held->type == ConsumableType::Coins) {
            args.Add("bal_hc_free", held->amountFree);
            args.Add("bal_hc_paid", held->amountPaid);
        }
    }
}

static void AddStreak(Args& args, const MetaGame& metaGame) {
    const auto streak = metaGame.GetWinStreakEvent();
    args.Add("streak_event", streak ? 1 : 0);
    // Progress can pass the last streak level, so it is capped: 7 with 5 levels is sent as 5.
    // Without an event all three values are 0 and still present.
    args.Add("streak_level", streak ? std::min(streak->Progress(), streak->TotalNumberOfStreakLevels()) : 0);
    args.Add("streak_record", streak ? streak->StreakRecord() : 0);
}

Args CreatePlayerStateArgs() {
    const Ref<Player> player = Player::Instance();
    const MetaGame& metaGame = *player->GetMetaGame();
    const OfflineMetaGameState& state = player->State();
    Args args;
    args.Add("session_id", SessionManager::Instance()->GetSessionID());
    args.Add("life_cap", metaGame.MaxEnergy());
    args.Add("player_profile_level", metaGame.XPLevel());
    AddConnection(args);
    AddVersions(args, *player->MasterConfig());
    AddStory(args, player->StoryManager());
    // Only the first active quest is named; with none the argument is missing.
    if (!state.ActiveQuests.IsEmpty()) args.Add("quest", state.ActiveQuests[0]->id);
    // One past the saga progress, so 41 is sent as 42.
    args.Add("level_max", Core::GameShared::BoundedSum(player->SagaProgress(), 1));
    args.Add("seam_progress", player->SeamProgress());
    args.Add("playthrough", Counts().playthrough);
    AddPlace(args, *player);
    AddBalances(args, state);
    AddStreak(args, metaGame);
    return args;
}

// Not part of the player's state; an event that wants these values adds them itself, as
// LoadingTime does.
void AddPerformanceInfo(Args& args) {
    const Engine::Device& device = Engine::device();
    args.Add("perf_mem_graph_size", device.graphicsMemory);
    args.Add("perf_mem_sys_size", device.systemMemory);
    args.Add("perf_device", device.model);
}

} // namespace Dunmere::Reporting
