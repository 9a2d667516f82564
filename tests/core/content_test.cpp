/*
 * Holds the game's own data to the conditions the rules and levels rely on, so an edit to a
 * content file can fail here with no code changed. The first tests compare records, counts and
 * names with each other. The later ones play: PlayOf builds the input for a session, LevelPlay
 * runs it, and either a bot or a loop that follows hints makes the moves until the level ends.
 * Seeds are fixed, which lets two ways of playing be compared on the same boards. Level files are
 * found relative to the working directory.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/bot/level_play.h"
#include "core/rules/command_input.h"
#include "core/rules/gamelogic.h"
#include "core/rules/luck/dynamic_tuner.h"
#include "core/support/game_rules.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <span>

namespace Core::GameShared {
namespace {

// A type without a record cannot be looked up, and one without hit points can never be hit.
template<class Type, class Config> void ExpectOneRecordForEach(const GenericList<Config>& records) {
    // The first loop finds types that stand twice, since insert reports false for a type already
    // in the set. The second goes the other way, from the enumerators to the records, and finds
    // those left out.
    std::set<Type> described;
    for (const Config& record : records) {
        const auto name = Base::enumName(record.type);
        EXPECT_TRUE(described.insert(record.type).second) << name << " stands twice";
        EXPECT_GE(record.hitPoints, 1) << name;
    }
    for (const Base::Enumeration::Entry& type : Base::enumerationOf<Type>().entries()) {
        // These two names mark the empty value and the end of the enumeration, so they need no
        // record.
        if (type.name == "None" || type.name == "MaxValue") continue;
        EXPECT_TRUE(described.contains(Type(type.value))) << type.name << " has no record";
    }
}

TEST(Content, EveryTileAndLayerHasRules) {
    ExpectOneRecordForEach<TileType>(GameRules().tiles);
    ExpectOneRecordForEach<LayerType>(GameRules().layers);
}

// A draw by weight needs a sum above zero. Single weights may be 0, which only means that the
// entry is not drawn.
template<class Entries> int32_t SumOfWeights(const Entries& entries) {
    int32_t sum = 0;
    for (const auto& entry : entries) sum += entry.probability;
    return sum;
}

TEST(Content, LuckCanBeDrawn) {
    for (const char* id : {"tournamentDefault", "sagaDefault"})
        EXPECT_GE(GameRules().luckConfigs.FindIndex([&](const auto& luck) { return luck.id == id; }), 0) << id;
    for (const LuckConfiguration& luck : GameRules().luckConfigs) {
        const LuckConfiguration::LuckCurves& curves = luck.matchOpportunities;
        EXPECT_EQ(curves.goalMatches.Count(), 20) << luck.id;
        EXPECT_EQ(curves.nonGoalMatches.Count(), 20) << luck.id;
        EXPECT_EQ(curves.noMatches.Count(), 20) << luck.id;
        EXPECT_GT(SumOfWeights(luck.cascadeLimitsOnMove), 0) << luck.id;
        EXPECT_GT(SumOfWeights(luck.matchOpportunityCountProbabilities), 0) << luck.id;
        EXPECT_GT(SumOfWeights(luck.matchOpportunitySizeProbabilities), 0) << luck.id;
        for (const auto& size : luck.matchOpportunitySizeProbabilities)
            EXPECT_TRUE(size.matchSize >= 3 && size.matchSize <= 7) << luck.id;
    }
}

TEST(Content, EveryTreasureHoldsSomething) {
    for (const TileObjectConfig& tile : GameRules().tiles) {
        for (const ComponentConfig& component : tile.components) {
            if (component.type != ComponentType::Treasure) continue;
            // The first setting of a treasure names the source of its rewards, so this relies on
            // the order of the settings in the component.
            const auto source = Base::enumValue<GameplayRewardSource>(component.config[0].value);
            const auto& tables = GameEconomy().gameplayRewardConfigs;
            const int32_t table = tables.FindIndex([&](const auto& rewards) { return rewards.source == source; });
            // This has to stop the test, because the index is used right below and would be -1
            // without a table.
            ASSERT_GE(table, 0) << Base::enumName(tile.type);
            EXPECT_GT(SumOfWeights(tables[table].gameplayRewards), 0) << Base::enumName(tile.type);
            for (const GameplayReward& reward : tables[table].gameplayRewards)
                EXPECT_FALSE(reward.IsConsumable()) << reward.type << " is never credited";
        }
    }
}

TEST(Content, EveryConsumableIsDefined) {
    // Base::walk hands out writable pointers, so the test goes over a copy of its own.
    MasterConfiguration configuration = GameConfiguration();
    std::set<std::string> named;
    Base::walk(configuration, [&](const Base::Type& type, void* value) {
        if (type.kind != Base::Kind::Record) return;
        // Records are told apart by their address. The casts below are valid only because this
        // comparison has settled what the pointer refers to.
        const Base::Record* record = &type.record();
        if (record == &Base::recordOf<ConsumableBalance>())
            named.insert(static_cast<const ConsumableBalance*>(value)->type);
        else if (record == &Base::recordOf<ClientConfiguration::FeatureUnlockLevel>())
            named.insert(static_cast<const ClientConfiguration::FeatureUnlockLevel*>(value)->id);
    });
    // If the walk found nothing, the loop below would have nothing to check and would pass.
    EXPECT_GT(named.size(), 10);
    for (const std::string& type : named) EXPECT_TRUE(GameEconomy().FindConsumable(type)) << type;
}

TEST(Content, RemainingMovesBecomeBoosters) {
    int32_t percentages = 0;
    for (const LevelCompleteBooster& booster : GameEconomy().levelCompleteBoosters) percentages += booster.percentage;
    EXPECT_EQ(percentages, 100);
}

TEST(Content, EveryLevelIsSound) {
    std::vector<std::string> files;
    // The search starts from the files on disk and not from order.json, otherwise a level that
    // nobody listed would go unnoticed.
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/levels")) {
        if (file.path().extension() != ".json" || file.path().filename() == "order.json") continue;
        // generic_string writes forward slashes on every platform, so the path can be compared
        // with the names in the content.
        const std::string path = std::filesystem::relative(file.path(), "content").generic_string();
        const auto level = Content::Read<LevelConfiguration>(path);
        EXPECT_EQ(level.name, path);
        EXPECT_EQ(level.Validate(GameRules()), std::nullopt) << path;
        EXPECT_EQ(level.CheckStructure(), std::nullopt) << path;
        // Levels for marketing and mechanics must be sound as well, but they are not part of the
        // order.
        if (!path.starts_with("levels/marketing/") && !path.starts_with("levels/mechanics/")) files.push_back(path);
    }
    // The sequence is free here, but a missing, unknown or repeated name in the order fails.
    EXPECT_TRUE(std::ranges::is_permutation(files, Content::LevelOrder())) << "order.json must name each level once";
}

TEST(Content, AllThatCountsLevelsAgreesWithTheOrder) {
    const MasterConfiguration& configuration = GameConfiguration();
    const std::vector<std::string> order = Content::LevelOrder();
    EXPECT_EQ(configuration.clientConfig.endOfContentLevelLimit, std::ssize(order));
    EXPECT_EQ(configuration.progressionConfig.levelCounts[0].levelCount, std::ssize(order));

    // A running total over all chapters, so played - 1 is the index of a chapter's last level. If
    // the first two had 10 and 15 levels, these would be 9 and 24.
    std::size_t played = 0;
    for (const Chapter& chapter : configuration.progressionConfig.chapters) {
        for (const Quest& quest : chapter.quests) played += std::size_t(quest.LevelCount());
        // The checked access with at throws if the quests promise more levels than the order has.
        const auto last = Content::Read<LevelConfiguration>(order.at(played - 1));
        // This works both ways: the first chapter must end with a level without a label, all later
        // ones with a labelled one.
        EXPECT_EQ(last.difficultyLabel > 0, chapter.id > 1) << "Chapters end with a hard level: " << last.name;
    }
    EXPECT_EQ(played, order.size());
}

// Both numbers are shown: the label on the way through the saga, the difficulty after its last level.
TEST(Content, HardLevelsSaySoTwiceAndCanBeMadeEasier) {
    for (const std::string& name : Content::LevelOrder()) {
        const auto level = Content::Read<LevelConfiguration>(name);
        // The label is stored in the level next to the difficulty it follows from, so editing one
        // without the other fails here.
        const auto label = LevelConfiguration::LevelDifficultyToLabel(LevelDifficulty(level.difficulty));
        EXPECT_EQ(int32_t(label), level.difficultyLabel) << name;
        if (label == LevelDifficultyLabel::None) continue;
        EXPECT_TRUE(DynamicTuner::CanHaveEffectOnLevel(level)) << name;
    }
}

InputLog PlayOf(const std::string& level, int32_t seed) {
    // The rules are copied once and then shared by all plays; being const, they cannot carry
    // anything from one play to the next.
    static const auto rules = std::make_shared<const MasterConfiguration>(GameConfiguration());
    return {.sessionConfig = {.randomSeed = seed},
            .levelConfig = std::make_shared<const LevelConfiguration>(Content::Read<LevelConfiguration>(level)),
            .masterConfig = rules};
}

// The name must stand in bots.json, because the index found is used without a check.
Tessik::BehaviourConfig Bot(const std::string& name) {
    const auto bots = Content::Read<GenericList<Tessik::BehaviourConfig>>("configuration/bots.json");
    return bots[bots.FindIndex([&](const auto& bot) { return bot.name == name; })];
}

TEST(Content, AHardLevelGivesWayAfterRepeatedFailures) {
    const auto wins = [bot = Bot("greedy")](int32_t failures) {
        int32_t wins = 0;
        // Both counts use the same twelve seeds, so only the number of failures differs between
        // them.
        for (int32_t seed = 1; seed <= 12; ++seed) {
            InputLog log = PlayOf("levels/saga/30.json", seed);
            // The failures have to be set before the log is moved into the play.
            log.sessionConfig.dynamicTunerState = DynamicTunerState{.failures = failures};
            LevelPlay play(std::move(log));
            play.RunBot(bot);
            wins += play.Engine().IsLevelCompleted();
        }
        return wins;
    };
    EXPECT_GE(wins(6), wins(0) + 4);
}

// The first levels are dealt on these boards alone.
GenericList<int32_t> BoardsOf(const std::string& level) { return Content::Read<LevelConfiguration>(level).fixedSeeds; }

bool IsWonByBot(const Tessik::BehaviourConfig& behaviour, const std::string& level, int32_t board, int32_t chance) {
    LevelPlay play(PlayOf(level, board));
    // Steps until the engine comes to rest, so that the bot starts on a settled board.
    while (!play.Engine().Step()) {
    }
    // The board seeds the level, while chance goes to the bot alone. Players on the same board can
    // therefore play differently.
    Tessik bot(behaviour.configuration, behaviour, chance);
    bot.Init(&play.Engine());
    bot.SetFollowForcedMoves(true);
    while (!bot.IsDone()) bot.Step(true);
    return play.Engine().IsLevelCompleted();
}

// After a hint that nobody follows all others are drawn differently.
bool IsWonByHints(const std::string& level, int32_t board, int32_t hintsIgnored) {
    LevelPlay play(PlayOf(level, board));
    Gamelogic& engine = play.Engine();
    while (!engine.Step()) {
    }
    while (hintsIgnored-- > 0) engine.GetSuggestedMove(false);
    // Ends with a win, a failure or, when no hint is left, a loss. A scripted move takes
    // precedence over a suggested one, as it does for a player in a lesson.
    while (!engine.IsLevelCompleted() && !engine.IsLevelFailed()) {
        const auto scripted = engine.GetForcedMoveSuggestion();
        const auto hint = scripted ? scripted : engine.GetSuggestedMove(false);
        if (!hint) return false;
        const Point from = hint->source, to = hint->target;
        // The kind of hint decides the command, and power-ups must be sorted out first, since
        // their source and target mean something else than in a move. The glove needs both cells,
        // other power-ups only the target. Without a power-up, equal cells mean triggering the
        // tile in place, and different ones a swap.
        if (hint->powerUp == PowerUpType::Glove) {
            play.RunCommand(std::make_shared<ActivatePowerUpCommand>(hint->powerUp, from.x, from.y, to.x, to.y));
        } else if (hint->powerUp != PowerUpType::None) {
            play.RunCommand(std::make_shared<ActivatePowerUpCommand>(hint->powerUp, to.x, to.y));
        } else if (from == to) {
            play.RunCommand(std::make_shared<TriggerTileCommand>(to.x, to.y));
        } else {
            play.RunCommand(std::make_shared<MoveCommand>(from.x, from.y, to.x, to.y));
        }
    }
    return engine.IsLevelCompleted();
}

TEST(Content, TheFirstTenLevelsForgiveMuchButNotThatTheirGoalsAreIgnored) {
    constexpr int32_t Players = 20;
    const auto greedy = Bot("greedy"), random = Bot("random");
    int32_t lostByAnyMatch = 0;
    const std::vector<std::string> order = Content::LevelOrder();
    for (const std::string& level : std::span(order).first(10)) {
        const GenericList<int32_t> boards = BoardsOf(level);
        // Without boards, the remainder below would divide by zero.
        ASSERT_FALSE(boards.IsEmpty()) << level;
        int32_t winsByGoal = 0, winsByAnyMatch = 0, winsByHints = 0;
        for (int32_t player = 0; player < Players; ++player) {
            // The players take turns on the boards: with three of them, players 0, 3 and 6 get the
            // first.
            const int32_t board = boards[player % boards.Count()];
            winsByGoal += IsWonByBot(greedy, level, board, player);
            winsByAnyMatch += IsWonByBot(random, level, board, player);
            // Here the player's number is how many hints are ignored before the first move, from 0
            // to 19.
            winsByHints += IsWonByHints(level, board, player);
        }
        // Multiplying first keeps the whole-number division exact: 18, 14 and 15 wins out of 20.
        EXPECT_GE(winsByGoal, Players * 9 / 10) << level;
        EXPECT_GE(winsByAnyMatch, Players * 7 / 10) << level;
        EXPECT_GE(winsByHints, Players * 3 / 4) << level;
        lostByAnyMatch += Players - winsByAnyMatch;
    }
    // The limit from the other side: at least 10 of the 200 plays with the random bot must be
    // lost, or the levels would ask for nothing. The limit per level allows up to 60.
    EXPECT_GE(lostByAnyMatch, Players / 2) << "Each should lose one of the ten";
}

TEST(Content, WhoeverFollowsEveryHintWinsTheFirstTenLevels) {
    const std::vector<std::string> order = Content::LevelOrder();
    for (const std::string& level : std::span(order).first(10)) {
        // With no hint ignored, every single board must be won; here no share of losses is
        // allowed.
        for (const int32_t board : BoardsOf(level)) EXPECT_TRUE(IsWonByHints(level, board, 0)) << level << ' ' << board;
    }
}

TEST(Content, WhatALessonLiftsIsStillThere) {
    const std::vector<std::string> order = Content::LevelOrder();
    for (const std::string& level : std::span(order).first(10)) {
        for (const int32_t board : BoardsOf(level)) {
            LevelPlay play(PlayOf(level, board));
            // Set before the bot runs, so that each pause of the play is checked against the
            // script of that moment.
            play.onRest = [&] {
                const auto scripted = play.Engine().GetForcedMove();
                if (!scripted) return;
                for (const Point at : scripted->higlightedCells) {
                    const Cell* cell = play.Engine().GridControl().Grid().Get(at);
                    const TileInstance* tile = cell ? cell->Tile() : nullptr;
                    // A cell off the board or without a tile fails too. Otherwise it takes a
                    // layer, or a tile that can be broken or rescued, for a highlight to make
                    // sense.
                    EXPECT_TRUE(tile && (cell->HasLayer() || tile->IsBreakable() || tile->IsRescuable()))
                        << level << ' ' << board << ": " << at.x << ", " << at.y;
                }
            };
            play.RunBot(Bot("greedy"));
        }
    }
}

// Whoever plays all levels has met every piece that a level can hold.
TEST(Content, LevelsHoldEveryPiece) {
    std::string levels;
    for (const std::string& name : Content::LevelOrder()) levels += Content::ReadFile(name);
    const std::set<std::string_view> elsewhere = {
        "MatchableCyan", "MatchableWhite",                            // levels deal six colours
        "Placeholder",   "SpawnGroupGenerator", "SuitcaseProjectile", // the rules make these
        "Empty"};                                                     // and this one only says that nothing is there
    const auto expectMet = [&](std::string_view type) {
        // The quotes belong to the search, so that a name is not found inside a longer one.
        const bool isMet = levels.find('"' + std::string(type) + '"') != std::string::npos;
        // Exactly one of the two must hold. A listed exception that turns up in a level fails as
        // well, which keeps the list above up to date.
        EXPECT_NE(isMet, elsewhere.contains(type)) << type;
    };
    for (const TileObjectConfig& tile : GameRules().tiles) expectMet(Base::enumName(tile.type));
    for (const LayerObjectConfig& layer : GameRules().layers) expectMet(Base::enumName(layer.type));
}

TEST(Content, LevelsAskForEveryKindOfObjective) {
    using enum ObjectiveType;
    // These count as asked from the start. Unlike the exceptions for pieces, they would not fail
    // if a level did ask for them.
    std::set<ObjectiveType> asked = {None, ElevatingBalloon, Hedgehog, DoubleCarpet,
                                     ThreadWall}; // nothing counts these
    for (const std::string& name : Content::LevelOrder()) {
        const auto level = Content::Read<LevelConfiguration>(name);
        for (const Objective& objective : level.objectives) asked.insert(objective.type);
    }
    for (const Base::Enumeration::Entry& type : Base::enumerationOf<ObjectiveType>().entries())
        EXPECT_TRUE(asked.contains(ObjectiveType(type.value))) << type.name;
}

} // namespace
} // namespace Core::GameShared
