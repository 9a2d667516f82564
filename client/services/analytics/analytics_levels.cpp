/*
 * Builds level_start and level_summary, the two events that frame a level, and the percentage of
 * cleared objectives that the currency events use too. Both take the player's state first and let
 * helpers add their groups to the same Args, where a later value replaces an earlier one of the
 * same key. The attempts are counted in the player's saved data: a start raises the count before
 * the state is read, and a win clears it after the summary is logged. Each event is followed by a
 * validation line, read back from the finished parameters.
 */
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/level/level_state_manager.h"
#include "client/online/enter_level_response.h"
#include "client/online/session/session_manager.h"
#include "client/services/analytics/reporting.h"
#include "client/services/events/event_analytics.h"
#include "client/services/events/event_interfaces.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/board/runtime/bounded_math.h"
#include "core/rules/gamelogic.h"
#include "engine/log/log.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {
namespace Reporting {

using Core::GameShared::BoosterCombinations;
using Core::GameShared::GameStats;
using EntryScreen = Analytics::LevelEntryScreen;
using ExitScreen = Analytics::LevelExitScreen;
using ValidationStep = Analytics::LevelSummaryValidationStep;

// None has no row here or among the exit screens, so FindName finds no text for it.
static constexpr Name<EntryScreen> ENTRY_SCREEN_NAMES[] = {
    {EntryScreen::Splash, "splash"},
    {EntryScreen::MapLocation, "map"},
    {EntryScreen::LevelFailedRetry, "failed_retry"},
    {EntryScreen::LevelExitRetry, "pause_retry"},
    {EntryScreen::LevelFailedRetryRestart, "failed_retry_restart"},
};
static constexpr Name<ExitScreen> EXIT_SCREEN_NAMES[] = {
    {ExitScreen::LevelCompleted, "completed"},      {ExitScreen::LevelFailed, "failed"},
    {ExitScreen::LevelFailedRetry, "failed_retry"}, {ExitScreen::LevelFailedToMap, "failed_map"},
    {ExitScreen::LevelExitRetry, "pause_retry"},    {ExitScreen::LevelExitToMap, "pause_map"},
    {ExitScreen::LevelCompletedRematch, "rematch"},
};
// Objectives of other types are left out of the reports.
static constexpr Name<ObjectiveType> OBJECTIVE_GROUPS[] = {
    {ObjectiveType::Red, "red"},
    {ObjectiveType::Green, "green"},
    {ObjectiveType::Blue, "blue"},
    {ObjectiveType::Orange, "orange"},
    {ObjectiveType::Purple, "purple"},
    {ObjectiveType::Violet, "violet"},
    {ObjectiveType::CascadingBox, "box"},
    {ObjectiveType::Brick, "brick"},
    {ObjectiveType::PicketFence, "fence"},
    {ObjectiveType::DonutBox, "donuts"},
    {ObjectiveType::Bookshelf, "bookshelf"},
    {ObjectiveType::Reveal, "reveal"},
    {ObjectiveType::CaseFile, "casefile"},
    {ObjectiveType::Walnut, "walnut"},
    {ObjectiveType::Dust, "dust"},
    {ObjectiveType::Rescue, "rescue"},
    {ObjectiveType::Score, "score"},
    {ObjectiveType::BubbleWrap, "bubblewrap"},
    {ObjectiveType::LightBulb, "lightbulb"},
    {ObjectiveType::Chain, "chain"},
    {ObjectiveType::Carpet, "carpet"},
    {ObjectiveType::Camera, "camera"},
    {ObjectiveType::FireHose, "firehose"},
    {ObjectiveType::TNT, "tnt"},
    {ObjectiveType::ColorTNT, "color_tnt"},
    {ObjectiveType::Mud, "mud"},
    {ObjectiveType::Locket, "locket"},
    {ObjectiveType::Water, "water"},
    {ObjectiveType::CustomShapeBlocker, "customshapeblocker"},
    {ObjectiveType::DetectableSuitcase, "suitcase"},
    {ObjectiveType::Rope, "rope"},
    {ObjectiveType::InflatingBalloon, "balloon"},
    {ObjectiveType::Net, "net"},
};

// Counts starts of one level in a row. Only the last name is kept, so starting A, A, B, A without
// a win gives 1, 2, 1, 1.
static void CountLevelStart(const std::string& levelName) {
    AnalyticsData& counts = Counts();
    // A win is saved before its summary resets the count, so a game that was killed between the two still has it.
    if (levelName != counts.lastStartedLevel) counts.levelAttempts = 0;
    counts.levelAttempts = Core::GameShared::BoundedSum(counts.levelAttempts, 1);
    counts.lastStartedLevel = levelName;
}

// Tells whether the level is played without boosters that were chosen before it.
static bool AddLevelInfo(Args& args, const LevelConfiguration& level, const SessionConfiguration& session) {
    args.Add("moves_limit", level.turns);
    args.Add("seed", session.randomSeed);
    args.Add("difficulty_label", Core::GameShared::LevelDifficulty(level.difficulty));
    const auto config = Data::GameData::Get()->GetStaticConfiguration();
    bool isUnaided = true;
    int number = 0;
    for (const PreGameBoosterConfig& booster : config->preGameBoosters) {
        const bool isUsed = std::ranges::any_of(session.preGameBoosters,
                                                [&](const PreGameBooster& chosen) { return chosen.id == booster.id; });
        // The number follows the configured boosters, not the chosen ones, so the keys are there
        // whether used or not. With three configured and only the second chosen, the values are 0,
        // 1, 0. Reordering the configuration changes what a number means. The cast to int matters
        // because Args writes a bool as True or False.
        args.Add("pre_booster_" + std::to_string(++number) + "_used", int(isUsed));
        if (isUsed) isUnaided = false;
    }
    return isUnaided;
}

// Sizes 3 to 9 have a key each and anything larger shares one. Twelve matches of 3, one of 10 and
// two of 12 give match_3_count 12 and match_10_plus_count 3.
static void AddMatchCounts(Args& args, const GameStats& stats) {
    for (int size = 3; size < 10; ++size) args.Add("match_" + std::to_string(size) + "_count", stats.matchSizes[size]);
    int larger = 0;
    for (const auto& [size, count] : stats.matchSizes) {
        if (size >= 10) larger += count;
    }
    args.Add("match_10_plus_count", larger);
}

// Takes the first balance of that type, and 0 if no tokens were collected.
static std::int64_t TokensCollected(const GameStats& stats) {
    for (const ConsumableBalance& collected : stats.metaCollectiblesCollected) {
        if (collected.type == ConsumableType::SecretToken) return collected.amount;
    }
    return 0;
}

// Tells whether the level was played without power-ups and bought moves.
static bool AddLevelStats(Args& args, const GameStats& stats) {
    args.Add("total_score", stats.totalScore);
    args.Add("moves_used", stats.moves);
    // The keys hold only numbers, and these lines decide which power-up or booster each number
    // stands for. Swapping two of them would mix new figures with those already gathered.
    args.Add("powerup_1_used", stats.powerUpActivations[PowerUpType::Hammer]);
    args.Add("powerup_2_used", stats.powerUpActivations[PowerUpType::Sledgehammer]);
    args.Add("powerup_3_used", stats.powerUpActivations[PowerUpType::Glove]);
    args.Add("boost_1_used", stats.boosterActivations[TileType::BoosterLineCleanerHorizontal]);
    args.Add("boost_2_used", stats.boosterActivations[TileType::BoosterLineCleanerVertical]);
    args.Add("boost_3_used", stats.boosterActivations[TileType::BoosterBomb]);
    args.Add("boost_4_used", stats.boosterActivations[TileType::BoosterLightning]);
    args.Add("boost_5_used", stats.boosterActivations[TileType::BoosterButterfly]);
    args.Add("max_boost_combo", stats.maxBoostersTriggeredByMove);
    AddMatchCounts(args, stats);
    args.Add("moves_left", stats.unusedMoves);
    args.Add("moves_modified", stats.extraMoveCount);
    args.Add("movesplus5_used", stats.movePurchases);
    args.Add("grids_cleared", stats.gridsCleared);
    args.Add("booster_combos", stats.boosterSwapCombinations);
    args.Add("booster_tap_activations", stats.boosterTapActivations);
    args.Add("booster_swap_activations", stats.boosterSwapActivations);
    // The keys say disco, rocket and plane where the code says Lightning, LineClear and Butterfly.
    args.Add("disco_rocket_count", stats.comboBoosterActivations[BoosterCombinations::LightningLineClear]);
    args.Add("disco_bomb_count", stats.comboBoosterActivations[BoosterCombinations::LightningBomb]);
    args.Add("disco_plane_count", stats.comboBoosterActivations[BoosterCombinations::LightningButterfly]);
    args.Add("disco_disco_count", stats.comboBoosterActivations[BoosterCombinations::LightningDouble]);
    args.Add("tokens_collected", TokensCollected(stats));
    // Rounded to two decimals: 3.14159 becomes 314.159, then 314, then 3.14.
    args.Add("avg_available_moves", std::nearbyint(stats.numAverageMatches * 100) / 100);
    args.Add("play_area_increasing_moves", stats.numAreaExpandingMoves);
    // Only bought moves and power-ups count as help. Boosters set off on the board and the number
    // in extraMoveCount do not change the result.
    return stats.movePurchases <= 0 &&
           std::ranges::none_of(stats.powerUpActivations, [](const auto& used) { return used.second > 0; });
}

static void AddClientLevelInfo(Args& args, const Analytics::ClientLevelInfo& info, bool isStartEvent) {
    args.Add("origin_screen", FindName(ENTRY_SCREEN_NAMES, info.entryScreen));
    args.Add("exit_screen", FindName(EXIT_SCREEN_NAMES, info.exitScreen));
    // Sent in whole seconds, and only at the end, since a start has no end time to subtract from.
    if (!isStartEvent) args.Add("time_spent", std::int64_t(std::llrint(info.levelEndTime - info.levelStartTime)));
    args.AddFixed("avg_fps", info.avgFps, 2);
    args.AddFixed("median_fps", info.medianFps, 2);
    args.AddFixed("max_fps", info.maxFps, 2);
    args.AddFixed("min_fps", info.minFps, 2);
}

// The cap keeps a surplus in one objective from making up for another that is unfinished.
static std::int64_t DoneOf(const Objective& objective, const Collected& collected) {
    return std::min<std::int64_t>(collected[objective.type], objective.target);
}

// Gives the cleared share of all reported objectives together, from 0 to 100. Red with 25 of 20
// and blue with 5 of 10 count as 20 + 5 = 25 of 30, which is 83.33, with the half 83.83, and so
// 84. With the default rounding, halves go to the even number: a quarter gives 25.5 and so 26,
// while a full 100.5 stays 100.
int GetObjectivesCleared(const GenericList<Objective>& objectives, const Collected& collected) {
    std::int64_t targets = 0, done = 0;
    for (const Objective& objective : objectives) {
        // Skipped in both sums, so that an objective missing from the reports cannot hold the
        // percentage below 100.
        if (!FindName(OBJECTIVE_GROUPS, objective.type)) continue;
        targets += objective.target;
        done += DoneOf(objective, collected);
    }
    // Prevents a division by zero when no objective is reported or the targets are all 0.
    if (targets <= 0) return 0;
    // Half is added although the result is rounded too. Those who read the reports have always seen these figures.
    return int(std::lrint(std::clamp(float(done) / float(targets), 0.f, 1.f) * 100 + 0.5f));
}

// Gives the sum of the targets.
static std::int64_t AddLevelObjectives(Args& args, const GenericList<Objective>& objectives, const GameStats& stats) {
    std::int64_t targets = 0;
    int count = 0;
    for (const Objective& objective : objectives) {
        const auto title = FindName(OBJECTIVE_GROUPS, objective.type);
        if (!title) {
            Engine::Log::warning("The level reports leave out " + std::string(Base::enumName(objective.type)));
            continue;
        }
        // Counts only the objectives that are reported, so the keys have no gaps: if the second of
        // three is left out, the third gets number 2.
        const std::string number = std::to_string(++count);
        args.Add("goal_type_" + number, title);
        args.Add("goal_target_" + number, objective.target);
        args.Add("goal_done_" + number, DoneOf(objective, stats.objectivesCollected));
        targets += objective.target;
    }
    return targets;
}

static void AddObjectiveStats(Args& args, const LevelConfiguration& level, const GenericList<Objective>& objectives,
                              const GameStats& stats) {
    // A level without targets is logged as an error but does not stop the event, which then lacks
    // objective_cleared instead of showing a misleading 0.
    if (AddLevelObjectives(args, objectives, stats) > 0) {
        args.Add("objective_cleared", GetObjectivesCleared(objectives, stats.objectivesCollected));
    } else {
        Engine::Log::error("Zero objectives in level: " + level.name);
    }
    // The objectives as they stood when extra moves first came in. Together with objective_cleared
    // this shows how much was done after that.
    const auto& beforeExtraMoves = stats.objectivesCollectedAtFirstMovePurchase;
    if (!beforeExtraMoves || stats.firstExtraMovesSource == GameStats::ExtraMovesSource::None) return;
    // At most one of the two keys appears, chosen by the first source alone. A source other than
    // Purchase goes under the videoad key.
    const bool isBought = stats.firstExtraMovesSource == GameStats::ExtraMovesSource::Purchase;
    args.Add(isBought ? "objective_cleared_extra_moves" : "objective_cleared_extra_moves_videoad",
             GetObjectivesCleared(objectives, *beforeExtraMoves));
}

// The network time is sent beside the loading time and is not subtracted from it.
static void AddLevelStartInfo(Args& args, const Analytics::LevelStartInfo& info) {
    args.Add("starting_time", Milliseconds(info.levelLoadStartTime, info.levelLoadEndTime));
    args.Add("network_delay", Milliseconds(info.networkCallStartTime, info.networkCallEndTime));
}

// There is no "level" in the summary of a retry that comes after the level's scene has gone.
static ValidationStep ValidationOf(const Args& args, ValidationStep::Type type, bool isCompleted) {
    // value() throws if the parameter is missing. A start relies on the player's state for
    // level_max and level_attempts, so renaming either key there would lose the validation line,
    // though not the event, which is logged before.
    const int levelMax = args.Integer("level_max").value();
    return {.type = type,
            .isCompleted = isCompleted,
            .level = args.Integer("level").value_or(levelMax),
            .levelMax = levelMax,
            .attempt = args.Integer("level_attempts").value()};
}

// The reference points into the entry, so it must not outlive it. Throwing suits the callers, who
// both run inside Guarded.
static const LevelConfiguration& LevelOf(const Network::Data::EnterLevelResponse& entry) {
    if (!entry.levelConfig) throw std::invalid_argument("The entry has no level");
    return *entry.levelConfig;
}

} // namespace Reporting

void Analytics::LevelStarted(const Gamelogic& gamelogic, const Network::Data::EnterLevelResponse& entry,
                             const ClientLevelInfo& clientLevelInfo, const LevelStartInfo& levelStartInfo) {
    using namespace Reporting;
    Guarded("Failed to log tournament level_start", [&] {
        const LevelConfiguration& level = LevelOf(entry);
        // Has to come before the player's state is read, so that level_attempts includes this
        // start: the first try sends 1. LevelOf comes earlier still, so an entry without a level
        // raises no count.
        CountLevelStart(level.name);
        Args args = CreatePlayerStateArgs();
        AddLevelInfo(args, level, gamelogic.SessionConfiguration());
        AddClientLevelInfo(args, clientLevelInfo, true);
        AddObjectiveStats(args, level, gamelogic.Objectives(), gamelogic.GameStats());
        AddLevelStartInfo(args, levelStartInfo);
        // Replaces the seed that AddLevelInfo took from the running rules. The key keeps its place
        // among the parameters.
        args.Add("seed", entry.sessionConfig.randomSeed);
        Log("level_start", args);
        LogLevelSummaryValidation(ValidationOf(args, ValidationStep::Type::Start, false));
    });
}

void Analytics::LevelEnded(const Gamelogic& gamelogic, const Network::Data::EnterLevelResponse& entry,
                           const ClientLevelInfo& clientLevelInfo) {
    using namespace Reporting;
    // This text is put together before LevelOf can check the entry, so the level has to be tested
    // here as well.
    Guarded("Failed to log level_summary for level " + (entry.levelConfig ? entry.levelConfig->name : ""), [&] {
        const LevelConfiguration& level = LevelOf(entry);
        const bool isCompleted = gamelogic.IsLevelCompleted();
        Args args = CreatePlayerStateArgs();
        // Both results are stored first because joining the calls with && would skip the second
        // one, and all its parameters, whenever a booster was chosen.
        const bool isWithoutBoosters = AddLevelInfo(args, level, gamelogic.SessionConfiguration());
        const bool isWithoutPowerUps = AddLevelStats(args, gamelogic.GameStats());
        AddClientLevelInfo(args, clientLevelInfo, false);
        AddObjectiveStats(args, level, gamelogic.Objectives(), gamelogic.GameStats());

        const int levelNumber = Player::Instance()->CurrentLevelNumber(); // a win has raised it already
        const auto running = Engine::as<LevelStateManager>(RunningLevel());
        // The running level remembers the number from its start. After a win of level 12 the
        // player may already stand at 13, yet the summary still says 12. Once the level has gone,
        // only the player's current number is left.
        args.Add("level_max", running ? running->ProgressOnStart() : levelNumber);
        // 1 only for a win without chosen boosters, power-ups or bought moves. A loss gives 0 even
        // if no help was used.
        args.Add("vanilla_attempt", int(isWithoutBoosters && isWithoutPowerUps && isCompleted));
        const auto events = Instance()->EventController;
        // Without a controller an empty JSON array is sent, so the parameter can be parsed either
        // way.
        args.Add("events_info", events ? Base::toJson(events->GetEventAnalytics()) : "[]");
        Log("level_summary", args);

        // Comes after the state was read, so the summary of a win still tells how many attempts it
        // took. A loss keeps the count, and the next start of the same level goes on from it.
        if (isCompleted) Counts().levelAttempts = 0;
        // The profile gets the player's current number, not the level_max of the summary, so after
        // a win the two can differ.
        SessionManager::Instance()->SetProfileField("player_level", levelNumber);
        LogLevelSummaryValidation(ValidationOf(args, ValidationStep::Type::End, isCompleted));
    });
}

} // namespace Dunmere
