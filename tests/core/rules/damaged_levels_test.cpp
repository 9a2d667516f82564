// Levels, logs and rules come from servers, from other versions and from other players. What can be read is played.
// LONG_TESTS=1 tries some hundred times more.
#include "core/board/config/level_configuration.h"
#include "core/rules/bot/level_play.h"
#include "core/rules/gamelogic.h"
#include "core/support/game_rules.h"
#include "damage.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Paths are found from the working directory, but ReadFile starts one folder deeper, hence the
// "../" in front.
std::vector<std::string> FilesBelow(const std::string& folder) {
    std::vector<std::string> texts;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().extension() == ".json" && file.path().filename() != "order.json")
            texts.push_back(Content::ReadFile("../" + file.path().string()));
    }
    // Directories are listed in no fixed order. Sorting lets the same random numbers pick the same
    // texts on every machine.
    std::sort(texts.begin(), texts.end());
    return texts;
}

std::shared_ptr<const MasterConfiguration> SoundRules() {
    // Made on the first call and then shared by all rounds. It is const, so no play can alter it
    // for the next one.
    static const auto rules = [] {
        auto made = std::make_shared<MasterConfiguration>();
        made->staticConfig = GameRules();
        made->economyConfig = GameEconomy();
        made->clientConfig.core = GameConfiguration().clientConfig.core;
        return made;
    }();
    return rules;
}

// Lets a bot with default weights play up to five turns. Exceptions are not caught here: they
// reach UseDamaged, which takes them as a refusal.
void PlaySomeTurns(InputLog log) {
    LevelPlay play(std::move(log));
    Tessik bot({}, Tessik::PurchaseOnceBehaviour(), 1);
    bot.Init(&play.Engine());
    bot.SetFollowForcedMoves(true);
    for (int32_t turn = 0; turn < 5 && !bot.IsDone(); ++turn) bot.Step(true);
}

// Gives each damaged text to `use`, which may refuse it. Most should not stop at the parser.
void UseDamaged(const std::vector<std::string>& sound, int few, int many,
                const std::function<void(const std::string&)>& use) {
    std::mt19937 random = DamageRandom();
    const int count = DamageRounds(few, many);
    int used = 0;
    for (int round = 0; round < count; ++round) {
        try {
            // An exception skips the count below, so used holds only the rounds that went through.
            // The list of sound texts must not be empty.
            use(DamagedJson(sound[random() % sound.size()], random));
            ++used;
        } catch (const std::exception&) {
        }
    }
    // Both bounds guard the test itself. Of 300 rounds more than 30 must go through, or the damage
    // is too coarse to reach the game, and at least one must be refused, or it is too mild.
    EXPECT_GT(used, count / 10);
    EXPECT_LT(used, count);
}

} // namespace

TEST(Damaged, LevelsAreRefusedOrPlayed) {
    UseDamaged(FilesBelow("content/levels"), 300, 100'000, [](const std::string& text) {
        const auto level = std::make_shared<const LevelConfiguration>(Base::fromJson<LevelConfiguration>(text));
        level->Validate(GameRules());
        PlaySomeTurns({.sessionConfig = {.randomSeed = 1}, .levelConfig = level, .masterConfig = SoundRules()});
    });
}

TEST(Damaged, LogsAreRefusedOrReplayed) {
    UseDamaged(FilesBelow("tests/core/replays"), 200, 100'000, [](const std::string& text) {
        InputLog log = InputLog::FromJson(text);
        // Damage changes the course of a play, so the recorded hashes are dropped and the replay
        // is not measured against them.
        log.hashes.Clear();
        // Returning without an exception counts as used, although nothing is played.
        if (!log.levelConfig) return;
        if (!log.masterConfig) log.masterConfig = SoundRules();
        LevelPlay(std::move(log)).Replay();
    });
}

TEST(Damaged, RulesAreRefusedOrPlayedBy) {
    const std::vector<std::string> levels = FilesBelow("content/levels/mechanics");
    std::size_t next = 0;
    UseDamaged({Base::toJson(*SoundRules())}, 50, 20'000, [&](const std::string& text) {
        const auto rules = std::make_shared<const MasterConfiguration>(Base::fromJson<MasterConfiguration>(text));
        // The levels are sound here and taken in turn. The index moves on only when the damaged
        // rules could be read, because a failed read leaves before this line.
        const auto level = Base::fromJson<LevelConfiguration>(levels[next++ % levels.size()]);
        PlaySomeTurns({.sessionConfig = {.randomSeed = 1},
                       .levelConfig = std::make_shared<const LevelConfiguration>(level),
                       .masterConfig = rules});
    });
}

} // namespace Core::GameShared
