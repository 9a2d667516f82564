/*
 * Follows a career across levels: leaving early, winning, buying more moves and giving up. The
 * helper class finds moves through the engine's suggestions and waits for popups by type, and the
 * tests then call the popups' own methods. Energy and coins are compared with what was held
 * before, so the tests do not depend on the starting amounts.
 */
#include "client/data/player.h"
#include "client/framework/popup_host.h"
#include "client/level/flows/level_flow.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_app.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/inventory_system.h"
#include "client/level_ui/level_completed_popup.h"
#include "client/level_ui/level_exit_popup.h"
#include "client/level_ui/level_start_popup.h"
#include "client/level_ui/out_of_moves_popup.h"
#include "core/meta/consumable_balance.h"
#include "core/rules/economy.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// Plays from one level to the next as a player does: by the hints of the engine and the buttons of the popups.
class Career : public LevelApp {
public:
    Career() {
        load("Splash");
        untilTurn();
    }
    template<class T> Engine::Ref<T> waitFor() {
        // Gives up after 1800 frames, which is 30 seconds at 60 a second, and then throws with the
        // name of the popup, so that a test ends here instead of using an empty reference.
        for (int frame = 0; frame < 60 * 30 && !PopupHost::Get<T>(); ++frame) step();
        const auto popup = PopupHost::Get<T>();
        if (!popup) throw std::runtime_error("No popup comes: " + std::string(Base::typeName<T>()));
        run(0.5f);
        return popup;
    }
    void makeMove() {
        untilTurn();
        const auto suggestion = engine().GetSuggestedMove(false);
        // Without a suggestion this returns from makeMove alone; the caller goes on.
        ASSERT_TRUE(suggestion);
        GameScene::Instance()->GameStateManager()->Move(suggestion->source, suggestion->target);
    }
    void playOn() {
        // The wait stands before each check, so isOver is asked only once the board has settled.
        for (untilTurn(); !isOver(); untilTurn()) makeMove();
    }
    std::int64_t held(const char* type) { return Player::Instance()->GetMetaGame()->GetConsumables(type); }
};

} // namespace

TEST(Career, LeavingCostsEnergyOnlyAfterTheFirstMove) {
    Career app;
    const std::int64_t energy = app.held("Energy");
    const auto leave = [&app] {
        GameScene::Instance()->GameStateManager()->ExitLevel();
        app.waitFor<LevelExitPopup>()->Quit();
        app.waitFor<LevelStartPopup>()->Quit();
        app.run(1);
        app.untilTurn(); // the world offers the same level again
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 1);
    };
    // Leaving is tried twice in the same level: untouched it is free, and after one move it costs
    // one energy.
    leave();
    EXPECT_EQ(app.held("Energy"), energy);
    app.makeMove();
    app.untilTurn();
    leave();
    EXPECT_EQ(app.held("Energy"), energy - 1);
}

TEST(Career, AWinLeadsToTheNextLevelAndALossToTheSameOne) {
    Career app;
    const std::int64_t energy = app.held("Energy"), coins = app.held("Coins");
    app.engine().Economy().GainItem("Moves", 100, Core::GameShared::ConsumableGainType::Free); // hints alone may lose
    app.playOn();
    const auto won = app.waitFor<LevelCompletedPopup>();
    EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 2);
    EXPECT_EQ(app.held("Energy"), energy) << "a win gives the fee back";
    EXPECT_GT(app.held("Coins"), coins);
    won->PlayNext();
    app.waitFor<LevelStartPopup>()->PlayButtonPressed();
    app.run(1);
    app.untilTurn();
    EXPECT_EQ(GameScene::Instance()->SceneData().levelData->levelFlow->SagaLevelNumber(), 2);

    // The moves run out, more are bought, and these are used up too.
    const auto runOut = [&app] {
        app.makeMove();
        // Most of the moves are taken straight from the economy to save time. The last one is made
        // on the board, so that the level runs out of moves through real play.
        app.untilTurn();
        while (app.engine().MovesLeft() > 1) app.engine().Economy().ConsumeMove();
        app.makeMove();
        return app.waitFor<OutOfMovesPopup>();
    };
    const std::int64_t coinsBefore = InventorySystem::Instance()->GetAmount("Coins");
    auto offer = runOut();
    // The price is read while the offer is still open, and the coins are compared only when play
    // has gone on.
    const std::int64_t price = offer->Product()->price->amount;
    offer->Purchase();
    app.untilTurn();
    EXPECT_EQ(InventorySystem::Instance()->GetAmount("Coins"), coinsBefore - price);
    offer = runOut();
    offer->GiveUp();
    app.waitFor<LevelStartPopup>()->PlayButtonPressed();
    app.run(1);
    app.untilTurn();
    EXPECT_EQ(GameScene::Instance()->SceneData().levelData->levelFlow->SagaLevelNumber(), 2);
    // The bought moves continued the attempt and the retry has made no move yet, so the whole
    // stretch since the win costs one energy.
    EXPECT_EQ(app.held("Energy"), energy - 1);
}
