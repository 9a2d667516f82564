// Two fingers and the back key on the buttons of the world and of its popups.
#include "base/clock.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/support/wild_player.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/game_server_logic.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

// Puts a space after each name, so the checks compare number and order of the popups in one text,
// and an empty text means that none is open.
static std::string openPopups() {
    std::string names;
    for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
        if (popup) names += std::string(popup->type().shortName) + " ";
    }
    return names;
}

static void tapTogether(CareerApp& app, Vector2 first, Vector2 second) {
    // Both fingers go down before the single step, so the game meets the two presses in the same
    // frame.
    app.press(first, 0);
    app.press(second, 1);
    app.step();
    for (const int finger : {0, 1}) app.release(finger);
    app.run(0.6f);
}

TEST(HastyWorld, TwoFingersOpenOnePopup) {
    CareerApp app;
    app.run(1);
    const Vector2 settings = onScreen(app.find("HUD/Safe/Settings")), play = onScreen(app.find("HUD/Safe/Play"));
    // Twice the same button, then two buttons in both orders. The first finger decides: settings
    // with play opens the settings alone.
    const std::pair<Vector2, Vector2> pairs[] = {
        {settings, settings}, {play, play}, {play, settings}, {settings, play}};
    for (const auto& [first, second] : pairs) {
        tapTogether(app, first, second);
        EXPECT_EQ(openPopups(), first == play ? "LevelStartPopup " : "SettingsPopup ");
        app.key(Engine::Key::Back);
        app.run(1);
        // Stops here, since a popup left open would cover the buttons for the next pair.
        ASSERT_EQ(openPopups(), "");
    }

    app.tap(settings);
    app.run(0.6f);
    app.tapTwiceAtOnce("Panel/Rows/Pages/Credits");
    EXPECT_EQ(openPopups(), "SettingsPopup CreditsPopup ");
    app.step();
    app.key(Engine::Key::Back); // while they fade in
    app.run(0.6f);
    EXPECT_EQ(openPopups(), "SettingsPopup ");
}

class HastyDailyLogin : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seed, HastyDailyLogin, testing::Range(0, std::getenv("LONG_TESTS") ? 30 : 2));

// The haste begins with the arrival, before the popup has opened.
TEST_P(HastyDailyLogin, PaysOnceAndLeavesTheWayToALevel) {
    CareerApp app;
    app.standBefore(9);
    const auto player = Player::Instance();
    Core::GameShared::MetaGameLogger logger;
    // Runs the server's preparation directly on the player's state, with the present time in
    // milliseconds, so that a daily bundle is there to claim.
    Core::GameShared::GameServerLogic::OnBeforeOperationsApplied(app.config(), player->GetMetaGame()->State(), logger,
                                                                 "1.0.0",
                                                                 (Base::now() - Base::Epoch).whole(Base::Millisecond));
    // Looks the bundle up anew at each call, because a claim removes it.
    const auto owed = [&] { return player->GetMetaGame()->GetBundle(ItemBundle::SourceType::DailyLoginWeekly); };
    ASSERT_TRUE(owed());
    // The sum is fixed before the haste, while the bundle can still be read. Rewards other than
    // coins are left out.
    std::int64_t coins = app.held(ConsumableType::Coins);
    for (const ConsumableBalance& reward : *owed()->consumables) {
        if (reward.type == ConsumableType::Coins) coins += reward.amount;
    }

    WildPlayer wild(app, unsigned(GetParam()));
    // Ends with the claim, on entering a level or after 200 antics. In the last two cases the
    // bundle is still owed and the next check fails.
    for (int antics = 0; antics < 200 && owed() && !SceneManager::IsIn<GameScene>(); ++antics) wild.hurry();
    ASSERT_FALSE(owed()) << openPopups();
    // Presses at least three times and at most eight, going on after the third only while a popup
    // is open. The first two follow quickly, to hit the flight of the rewards.
    for (int presses = 0; presses < 8 && (presses < 3 || !PopupHost::Empty()); ++presses) { // while the rewards fly
        app.key(Engine::Key::Back);
        app.run(presses < 2 ? 0.2f : 0.6f);
    }
    app.run(3);
    ASSERT_EQ(openPopups(), "");
    EXPECT_EQ(app.held(ConsumableType::Coins), coins);
    // The bar must agree with the amount held, so a flight cut short by the back key may not leave
    // an old number there.
    EXPECT_EQ(Highfold::MainHud::Instance()->Coin()->Value(), coins);
    app.untilLevel();
}
