#include "content.h"
#include "core/board/grid.h"
#include "core/board/grid_control.h"
#include "core/board/level_configuration.h"
#include "core/meta/master_configuration.h"
#include "core/rules/gamelogic.h"
#include "core/rules/level_play.h"
#include "game_rules.h"
#include "shadow_board.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// How often each bot plays each level. The environment can ask for more: PLAYS=100 ./check RandomPlay
int32_t Plays() {
    const char* plays = std::getenv("PLAYS");
    return plays ? std::atoi(plays) : 2;
}

std::vector<std::string> LevelFiles() {
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/levels"))
        if (file.path().extension() == ".json") files.push_back(file.path().lexically_relative("content").string());
    std::sort(files.begin(), files.end());
    return files;
}

std::shared_ptr<const MasterConfiguration> Rules() {
    auto rules = std::make_shared<MasterConfiguration>();
    rules->staticConfig = GameRules();
    rules->economyConfig = GameEconomy();
    return rules;
}

// All that a view asks between two steps. None of it may change the play.
void AskEverything(Gamelogic& engine) {
    const Grid& grid = engine.GridControl().Grid();
    engine.GetSuggestedMove(true);
    engine.GetGridCopy();
    engine.CountObjectives();
    for (int32_t i = 0; i < grid.Width() * grid.Height(); ++i) {
        const Point from = grid.ToPoint(i);
        engine.GetBoosterAffectedCells(engine.GetTileId(from.x, from.y), from.x, from.y);
        for (const Point to : {from + Point(1, 0), from + Point(0, 1)}) {
            engine.IsValidMove(from.x, from.y, to.x, to.y);
            engine.GetPotentialSwapMatches(from, to);
            engine.GetPotentialSwapRotatedBooster(from, to);
            engine.GetBoosterAffectedCells(engine.GetTileId(from.x, from.y), to.x, to.y);
        }
    }
}

class RandomPlay : public testing::TestWithParam<std::string> {};

TEST_P(RandomPlay, ReportsEveryChangeAndReplaysToTheSameStates) {
    const auto level = std::make_shared<const LevelConfiguration>(Content::Read<LevelConfiguration>(GetParam()));
    const auto rules = Rules();
    const auto bots = Content::Read<GenericList<Tessik::BehaviourConfig>>("configuration/bots.json");
    for (int32_t i = 0; i < Plays() * bots.Count(); ++i) {
        const Tessik::BehaviourConfig& bot = bots[i % bots.Count()];
        SCOPED_TRACE(bot.name + ", seed " + std::to_string(i));

        ShadowBoard report;
        LevelPlay play(
            {.levelName = level->name, .sessionConfig = {.randomSeed = i}, .levelConfig = level, .masterConfig = rules},
            &report, &report);
        play.onRest = [&] { ASSERT_EQ(report.Text(), ShadowBoard::TextOf(play.Engine().GridControl().Grid())); };
        ASSERT_NO_THROW(play.RunBot(bot));
        if (HasFailure()) return;

        ShadowBoard sameReport;
        LevelPlay replay(InputLog::FromJson(play.Log().ToJson()), &sameReport, &sameReport);
        replay.onRest = [&] { AskEverything(replay.Engine()); };
        ASSERT_NO_THROW(replay.Replay());
        ASSERT_EQ(report.Take(), sameReport.Take());
    }
}

INSTANTIATE_TEST_SUITE_P(Levels, RandomPlay, testing::ValuesIn(LevelFiles()), [](const auto& level) {
    std::string name = std::filesystem::path(level.param).stem();
    return name;
});

} // namespace
} // namespace Core::GameShared
