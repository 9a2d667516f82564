/*
 * Plays through the ways into and out of a level and compares what the player owns before and
 * after. A test takes the standing, acts through the buttons of the popups and waits for the next
 * level or turn; the first test keeps an expected standing of its own and changes it alongside the
 * game. Further tests cover the end of the content, levels opened by a developer, refused moves
 * and a failure of the rules during a win.
 */
#include "client/common.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/level/flows/end_of_content_popups.h"
#include "client/level/flows/level_flow.h"
#include "client/level/flows/radadedor_game_launcher.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/support/reports.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_balance.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/rules/goals/economy.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// What counts between two levels.
struct Standing {
    // The number of the level that the career has reached, which can differ from the one being
    // played when a developer has opened it.
    int level;
    std::int64_t energy, coins, hammers;

    bool operator==(const Standing&) const = default;
};

void PrintTo(const Standing& standing, std::ostream* out) {
    *out << "level " << standing.level << ", " << standing.energy << " energy, " << standing.coins << " coins, "
         << standing.hammers << " hammers";
}

std::int64_t held(const char* type) { return Player::Instance()->GetMetaGame()->GetConsumables(type); }

Standing standing() {
    return {Player::Instance()->CurrentLevelNumber(), held("Energy"), held("Coins"), held("PWR_Hammer")};
}

// Begins in a level: the first, or one that a developer has named.
class BetweenLevels : public CareerApp {
public:
    explicit BetweenLevels(int level = 0) {
        if (level > 0) {
            RadadedorGameLauncher::Launch(level);
            SceneManager::LoadScene<WorldScene>();
        }
        // Either way the body of a test starts inside a level that has loaded.
        untilLevel();
    }
    int level() { return LevelId::GetLevelNumber(GameScene::Instance()->SceneData().levelData->levelFlow->LevelId()); }

    void useHammer() {
        // The board has to be at rest, or the suggested move would not fit what is on it.
        untilTurn();
        const auto manager = GameScene::Instance()->GameStateManager();
        // Relies on the hammer being the first power-up in the configuration; the caller counts
        // the hammers to see that it was spent.
        manager->SetActivePowerUp(&manager->StaticConfiguration().powerUps[0]);
        ASSERT_TRUE(manager->PowerUpTargeted(engine().GetSuggestedMove(false)->source));
        untilTurn();
    }
};

std::int64_t coinsFor(const GenericList<ConsumableBalance>& rewards) {
    std::int64_t coins = 0;
    // Rewards of other types add nothing, as only the coins are compared.
    for (const auto& reward : rewards) coins += reward.type == "Coins" ? reward.amount : 0;
    return coins;
}

} // namespace

TEST(BetweenLevels, FromTheFirstLevelToTheThird) {
    BetweenLevels app;
    Standing expected = standing();
    const auto won = [&] {
        const auto flow = GameScene::Instance()->SceneData().levelData->levelFlow;
        // The expectation comes from the configuration, so new reward amounts do not break the
        // test. The flow is that of the level just won, hence this has to run before the next one
        // is opened.
        expected.coins += coinsFor(Player::Instance()->MasterConfig()->economyConfig.levelRewards);
        if (const auto extra = flow->LevelCompletionRewards()) expected.coins += coinsFor(*extra->consumables);
        ++expected.level;
    };
    EXPECT_EQ(app.level(), 1);
    app.config().clientConfig.ftueConfig->playButtonLevel = 2;

    app.win();
    won(); // and the fee has come back
    EXPECT_EQ(standing(), expected);
    app.answer("Stage/Next");
    app.play();
    EXPECT_EQ(app.level(), 2);

    while (app.engine().GetForcedMove()) app.makeMove(); // the rules allow no hammer before
    app.useHammer();
    auto offer = app.useUpMoves();
    // The attempt costs one energy however many moves it has, and the hammer is paid for
    // separately.
    --expected.energy;
    --expected.hammers;
    EXPECT_EQ(standing(), expected);
    expected.coins -= offer->Product()->price->amount;
    const Reports reports;
    app.answer("Panel/Buy");
    app.run(1);
    app.untilTurn();
    // No moves were left, so the five are those that were bought.
    EXPECT_EQ(app.engine().MovesLeft(), 5);
    EXPECT_EQ(reports.of("currency_use", {"currency", "amount_cur_total", "action_sub1"}), "Coins 500 moves");
    EXPECT_EQ(standing(), expected);

    // The bought moves prolonged the same attempt, so running out again takes no second energy.
    app.useUpMoves();
    app.answer("Panel/GiveUp");
    app.play();
    EXPECT_EQ(app.level(), 2);
    EXPECT_EQ(standing(), expected) << "a new try costs nothing before its first move";

    app.makeMove();
    app.untilTurn();
    // The first move of the new try makes its fee due, and leaving does not return it.
    --expected.energy;
    app.leave();
    app.untilLevel(); // the world offers the same one again
    EXPECT_EQ(app.level(), 2);
    EXPECT_EQ(standing(), expected);

    app.win();
    // The fee of this attempt comes back with the win, so the energy stays two below the start:
    // one for the lost attempt and one for the abandoned one.
    won();
    EXPECT_EQ(standing(), expected);
}

TEST(BetweenLevels, LeavingBeforeTheFirstMoveIsFree) {
    BetweenLevels app;
    const Standing before = standing();
    app.leave();
    app.untilLevel();
    EXPECT_EQ(standing(), before);
}

// What an attempt takes from a player who had all his energy and took a booster along.
TEST(BetweenLevels, EachWayOutOfALevelHasItsPrice) {
    struct Case {
        const char* name;
        std::function<void(BetweenLevels&)> act;
        // The first two are amounts taken, so 0 means unchanged; the last is the count of failures
        // that the player's state holds afterwards.
        int energy, boosters, failures;
    };
    const Case cases[] = {
        {"left before the first move", [](BetweenLevels& app) { app.leave(); }, 0, 0, 0},
        {"left after a move", [](BetweenLevels& app) { app.makeMove(), app.untilTurn(), app.leave(); }, 1, 1, 0},
        {"lost",
         [](BetweenLevels& app) {
             app.useUpMoves();
             app.answer("Panel/GiveUp");
             app.answer("Panel/Close");
         },
         1, 1, 1},
        {"lost and begun again", [](BetweenLevels& app) { app.useUpMoves(), app.answer("Panel/GiveUp"), app.play(); },
         1, 1, 2},
        {"won", [](BetweenLevels& app) { app.win(); }, 0, 1, 0},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        // A new app for each case keeps what one attempt has spent out of the next.
        BetweenLevels app;
        const Player& player = *Player::Instance();
        player.GetMetaGame()->GainConsumables("BST_RocketBomb", 3, Core::GameShared::ConsumableGainType::Free);
        // Counted after the gift, so that the differences below hold only what the attempt took.
        const std::int64_t energy = held("Energy"), boosters = held("BST_RocketBomb");
        ASSERT_EQ(energy, player.GetMetaGame()->MaxEnergy());
        // Leaves the level that the app began in and starts one with the booster chosen, so the
        // test has to wait for a level once more before it acts.
        GameScene::Instance()->SceneData().levelData->levelFlow->StartNextLevel(
            {{"PreGameBoosterRocketBomb", PreGameBooster::Source::Level}}, Analytics::LevelEntryScreen::None, nullptr,
            nullptr, nullptr, false);
        app.untilLevel();
        each.act(app);
        app.run(1);
        EXPECT_EQ(energy - held("Energy"), each.energy);
        EXPECT_EQ(boosters - held("BST_RocketBomb"), each.boosters);
        EXPECT_EQ(player.State().CurrentLevelFailures, each.failures);
    }
}

TEST(BetweenLevels, GoesOnAfterTheLastLevel) {
    BetweenLevels app;
    const auto player = Player::Instance();
    // The progress is moved while the first level is still open; the popup about the end of the
    // content comes after leaving it.
    player->GetMetaGame()->Cheats().SetSagaProgress(player->MasterConfig()->clientConfig.endOfContentLevelLimit);
    app.leave();
    tapAt(app, app.waitFor<EndOfContentStartPopUp>(), "Panel/Yes");
    app.untilLevel();
    for (int won = 1; won <= 2; ++won) {
        app.win();
        app.answer("Stage/NextAfterEnd");
        // Wins past the end are counted from 1, and both the meta game and the local data have to
        // agree on them.
        EXPECT_EQ(player->GetMetaGame()->SeamProgress(), won);
        EXPECT_EQ(player->LocalData().endOfLevelContentProgress, won);
        app.play();
    }

    app.leave();
    player->GetMetaGame()->Cheats().SetSagaProgress(2); // as if there were new levels
    tapAt(app, app.waitFor<EndOfContentEndPopUp>(), "Panel/Yes");
    app.untilLevel();
    // A progress of 2 makes 3 the next level, and the count of wins past the end starts again from
    // zero.
    EXPECT_EQ(app.level(), 3);
    EXPECT_EQ(player->LocalData().endOfLevelContentProgress, 0);
}

TEST(BetweenLevels, ADeveloperOpensAnyLevel) {
    BetweenLevels app(7);
    const Standing before = standing();
    EXPECT_EQ(app.level(), 7);
    app.makeMove();
    app.untilTurn();
    app.leave();
    app.untilLevel();
    EXPECT_EQ(app.level(), 1);
    // Even after a move the opened level takes no energy, and the career goes on from where it
    // stood.
    EXPECT_EQ(standing(), before);
}

TEST(BetweenLevels, GoesOnAfterAMoveThatTheRulesRefuse) {
    BetweenLevels app(7);
    app.untilTurn();
    // A move from a cell to itself is no swap. The board must come back to the player's turn
    // within the limited wait, with its input unlocked.
    GameScene::Instance()->GameStateManager()->Move({2, 2}, {2, 2});
    app.untilTurn(5);
    EXPECT_FALSE(GameScene::Instance()->IsInputLocked());
}

// As only a damaged level from the server makes them.
TEST(BetweenLevels, AWinShowsAlsoWhenTheRulesFailInItsFinale) {
    for (const bool isPaused : {false, true}) {
        SCOPED_TRACE(isPaused);
        BetweenLevels app;
        // The reward for completing a level names a tile type that the rules cannot handle, so
        // they fail once the finale uses it. The number of moves until then is not fixed, hence
        // the loop waits for the error in the log.
        app.config().economyConfig.levelCompleteBoosters = {{Core::GameShared::TileType(999), 100, 0}};
        while (!app.log().has(Engine::Log::Error, "The rules have failed")) {
            app.untilTurn();
            app.makeMove();
            if (!isPaused) {
                app.run(1);
                continue;
            }
            GameScene::Instance()->GameStateManager()->Pause(); // it came in the frame of the move
            app.run(0.5f);
            app.answer("Panel/Leave");
            // The question whether to leave is answered only if it has come up; the level may have
            // ended in the meantime.
            if (PopupHost::IsOpen<LevelExitPopup>()) app.answer("Panel/GoOn");
        }
        app.waitFor<LevelCompletedPopup>();
        // The win counts although its finale broke off.
        EXPECT_EQ(standing().level, 2);
        app.answer("Tap");
        untilWorldShowsPlayButton(app);
        app.log().clear(); // the goals have not seen all that the rules have counted
    }
}
