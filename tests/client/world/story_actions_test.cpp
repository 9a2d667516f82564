/*
 * Plays story actions from the tap on a hotspot to the return to the world, and checks what is
 * recorded, what is paid and how the action card behaves. standAfter puts the player behind a
 * given action with a given number of stars; tapHotspot opens the card and tapBuy starts the
 * purchase. The stars leave the bar at once but the inventory only at the end of the cutscene,
 * when the operations are recorded too. Most tests therefore wait for WorldSceneReady before they
 * look at the result.
 */
#include "client/data/player.h"
#include "client/devtools/automation/tessik_automation_button.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/support/reports.h"
#include "client/support/set_field.h"
#include "client/support/story_app.h"
#include "client/support/story_reader.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/hud/meta_hud.h"
#include "core/meta/meta_game_host.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Highfold::MetaHUD;
using Kesmar::UI::PopupHost;

namespace {

using Operations = std::vector<std::string>;
constexpr Vector2 BesideEverything{300, 560};

Ref<PlayButton> worldPlayButton(StoryApp& app) { return app.find("HUD/Safe/Play")->get<PlayButton>(); }

// The back key asks to quit only when nothing else takes it, so this tells whether the world is
// free again. It closes all popups afterwards, which leaves the app ready for the next tap.
bool mayQuit(StoryApp& app) {
    app.pressBack();
    const bool isAsked = PopupHost::IsOpen<QuitGamePopup>();
    PopupHost::CloseAll();
    return isAsked;
}

TEST(StoryActions, AreRecordedAndPaidOnce) {
    struct Case {
        const char* what;
        int after, action, starsLeft; // of 5
        Operations operations;
        int nextHotspot;
    };
    // Each case starts with 5 stars, so the prices are 1, 3, 1 and 2. A "+21" is the lead that
    // goes along with the action. The last case goes on from 7 to 8, and the payment is recorded
    // with 8.
    const Case cases[] = {
        {"with a lead", 1, 2, 4, {"InventoryWithdraw", "watched 2 +21 with rewards", "progress 1.1.1"}, 3},
        {"in a fork", 3, 4, 2, {"InventoryWithdraw", "watched 4 with rewards", "progress 1.1.3"}, 5},
        {"the last of a chapter", 5, 6, 4, {"InventoryWithdraw", "watched 6 +22 with rewards", "progress 1.1.4"}, 7},
        {"to another scene, paid there",
         6,
         7,
         3,
         {"watched 7", "InventoryWithdraw", "watched 8 with rewards", "progress 1.2.0"},
         9},
    };
    StoryApp app;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        app.standAfter(c.after, 5);
        app.tapHotspot(c.action);
        app.tapBuy();
        app.untilSignal("WorldSceneReady");
        app.run(0.5f);

        EXPECT_EQ(app.operations, c.operations);
        EXPECT_EQ(app.held(ConsumableType::Stars), c.starsLeft);
        EXPECT_EQ(app.find<MetaHUD>()->Stars()->Value(), c.starsLeft);
        // During the purchase the bar shows a value of its own. A change from outside proves that
        // it has let go of it.
        app.hold(ConsumableType::Stars, 9);
        EXPECT_EQ(app.find<MetaHUD>()->Stars()->Value(), 9) << "the bar follows the inventory again";
        EXPECT_TRUE(worldPlayButton(app)->IsOnScreen());
        EXPECT_TRUE(mayQuit(app));
        app.tapHotspot(c.nextHotspot);
        EXPECT_TRUE(app.actionHud());
    }
}

// An automated run presses in any frame.
TEST(StoryActions, TheOthersOfAForkCannotBeBoughtOnceOneIs) {
    StoryApp app;
    app.standAfter(3, 5);
    const auto other = app.hotspot(5)->get<TessikAutomationButton>();
    app.tapHotspot(4);
    app.tapBuy();
    // Clicks the other hotspot in each frame between the purchase and the start of the cutscene,
    // the time in which a second card could slip in.
    while (!StoryReader::isPlaying()) {
        other->Click();
        app.step();
    }
    EXPECT_FALSE(app.actionHud());
}

TEST(StoryActions, TheFirstPlaysByItselfBeforeTheWorldIsReady) {
    StoryApp app;
    app.log().clear();
    app.standAfter(0, 0);
    // With no stars held and no tap, the first action is still withdrawn, watched and recorded
    // like a bought one.
    EXPECT_EQ(app.operations, (Operations{"InventoryWithdraw", "watched 1 with rewards", "progress 1.1.0"}));
    EXPECT_EQ(std::ranges::count(app.signals(), "WorldSceneReady"), 1);
    EXPECT_TRUE(app.hotspot(2)->isActive());
}

TEST(StoryActions, AnItemShownInTheCutsceneGoesToTheServerAsALead) {
    StoryApp app;
    app.standAfter(1, 1);
    // The lead of action 2 is item 21. Closing its popup collects it during play, and the action
    // still has to send it when it is recorded later.
    const auto lead = Player::Instance()->StoryManager().FindCutsceneActionById(2)->Lead();
    Signals::Fire<GameEvents::Cutscene::ShowJournalItem>(lead);
    tapAt(app, app.waitFor<Highfold::JournalItemPopup>(), "Panel/Close");
    EXPECT_TRUE(Player::Instance()->GetMetaGame()->State().CollectedItems.Contains(21));

    app.tapHotspot(2);
    app.tapBuy();
    app.untilSignal("WorldSceneReady");
    EXPECT_EQ(app.operations.at(1), "watched 2 +21 with rewards");
}

TEST(StoryActions, OneThatCannotBePaidAtItsEndIsNotRecorded) {
    StoryApp app;
    app.standAfter(1, 1);
    app.tapHotspot(2);
    app.tapBuy();
    // The stars vanish after the purchase was accepted but before it is paid at the end. The
    // operations are emptied as well, so that anything recorded from here on would show.
    app.hold(ConsumableType::Stars, 0);
    app.operations.clear();
    app.untilSignal("WorldSceneReady");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Not enough currency: Stars x1"));
    EXPECT_EQ(app.operations, Operations());
}

TEST(StoryActions, AfterTheLastLevelThereAreStarsForAllThatAreLeft) {
    StoryApp app;
    const int afterAllLevels = app.config().clientConfig.endOfContentLevelLimit + 1;
    app.standAfter(3, 2, afterAllLevels - 1);
    EXPECT_EQ(app.held(ConsumableType::Stars), 2);
    for (const int held : {2, 9}) {
        app.standAfter(3, held, afterAllLevels);
        // The prices still to be paid add up to 8. A player with 2 stars is raised to 8, one with
        // 9 keeps them, and at one level less nothing is given.
        EXPECT_EQ(app.held(ConsumableType::Stars), std::max(held, 3 + 1 + 1 + 2 + 1));
    }
}

TEST(StoryActions, NewChaptersAreAnnouncedOnce) {
    StoryApp app;
    Player::Instance()->LocalData().endOfStoryContentShownActionId = 10;
    app.standAfter(6, 0);
    EXPECT_TRUE(PopupHost::Empty());

    // The stored id decides: with 10 there is no popup, with 7 there is one. Closing it must
    // update the stored state, as the next arrival stays quiet.
    Player::Instance()->LocalData().endOfStoryContentShownActionId = 7;
    app.arrive();
    tapAt(app, app.waitFor<EndOfStoryContentNewContentPopup>(), "Panel/Close");
    app.arrive();
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(ActionCard, StaysOrClosesByWhatIsTapped) {
    struct Case {
        const char* what;
        std::function<void(StoryApp&)> act;
        bool closes;
    };
    const Case cases[] = {
        {"the card", [](StoryApp& app) { tapAt(app, app.actionHud(), "ActionCard(Clone)/Card/Name"); }, false},
        {"its hotspot", [](StoryApp& app) { app.tapHotspot(4); }, false},
        {"another hotspot", [](StoryApp& app) { app.tapHotspot(5); }, true},
        {"beside it", [](StoryApp& app) { app.tap(BesideEverything); }, true},
        {"the back key", [](StoryApp& app) { app.pressBack(); }, true},
    };
    StoryApp app;
    app.standAfter(3, 5);
    for (const bool isLocked : {true, false}) {
        for (const Case& c : cases) {
            SCOPED_TRACE(c.what);
            // A card that stayed open serves the next case too; it is opened again only after a
            // case that closed it.
            if (!app.actionHud()) app.tapHotspot(4);
            app.actionHud()->SetPreventClosing(isLocked);
            c.act(app);
            app.run(0.6f);
            // The lock wins over every way of closing. Unlocked, the first two cases keep the card
            // and the other three close it, and the play button is on screen exactly when the card
            // is not.
            const bool isOpen = isLocked || !c.closes;
            EXPECT_EQ(bool(app.actionHud()), isOpen);
            EXPECT_NE(worldPlayButton(app)->IsOnScreen(), isOpen);
            EXPECT_TRUE(app.find<MetaHUD>()->Stars()->IsOnScreen());
            EXPECT_TRUE(PopupHost::Empty());
        }
    }
    EXPECT_TRUE(mayQuit(app));
}

TEST(ActionCard, OffersPlayToAPlayerWithoutStarsEvenWhenLocked) {
    StoryApp app;
    // Action 4 costs 3 stars, one more than the player has, so tapBuy leads to the play button
    // instead of a purchase.
    app.standAfter(3, 2);
    app.tapHotspot(4);
    app.actionHud()->SetPreventClosing(true);
    app.tapBuy();
    app.run(0.6f);
    ASSERT_TRUE(app.actionHud());

    tapAt(app, worldPlayButton(app), "Body/Button");
    app.waitFor<LevelStartPopup>();
    // The lock stops the player from closing the card, but it must not hold when a level is about
    // to start.
    EXPECT_FALSE(app.actionHud());
    EXPECT_EQ(app.operations, Operations());
}

TEST(ActionCard, GivesTheBarsBackToAPlayerWithoutStarsAndEnergy) {
    StoryApp app;
    app.standAfter(3, 2);
    app.hold(ConsumableType::Energy, 0);
    app.tapHotspot(4);
    app.tapBuy();
    app.run(0.6f);
    tapAt(app, worldPlayButton(app), "Body/Button");
    // Here play ends in a popup instead of a level. Closing it has to bring back the bars that the
    // card had put away.
    tapAt(app, app.waitFor<Highfold::OutOfEnergyPopup>(), "Panel/Close");
    app.run(0.6f);
    EXPECT_FALSE(app.actionHud());
    EXPECT_TRUE(app.find<MetaHUD>()->Energy()->IsOnScreen());
    EXPECT_TRUE(app.find<MetaHUD>()->JournalButton()->IsOnScreen());
}

TEST(ActionCard, SendsAStarForEachOfItsPriceAndCannotBeLeftMeanwhile) {
    StoryApp app;
    app.standAfter(3, 5);
    const Reports reports;
    app.tapHotspot(4);
    app.tapBuy();
    // One star leaves the bar about every 0.24, from 5 down to 2, and at each of them the player
    // tries to get away by a tap and by the back key.
    for (const int shown : {4, 3, 2}) {
        EXPECT_EQ(app.find<MetaHUD>()->Stars()->Value(), shown);
        app.tap(BesideEverything);
        app.pressBack();
        app.run(0.24f);
    }
    EXPECT_TRUE(PopupHost::Empty());
    // The bar already shows 2 while the inventory still holds all 5; they agree again once the
    // action has ended.
    EXPECT_EQ(app.held(ConsumableType::Stars), 5);
    app.untilSignal("WorldSceneReady");
    EXPECT_EQ(app.held(ConsumableType::Stars), 2);
    EXPECT_EQ(reports.of("currency_use", {"currency", "amount_cur_total", "action_sub1"}), "Stars 3 claim");
}

TEST(ActionCard, IgnoresAPurchaseWhileItCloses) {
    StoryApp app;
    app.standAfter(1, 1);
    app.tapHotspot(2);
    app.pressBack();
    // No run comes after the back key, so the card is still closing when the purchase is tapped.
    // The star must stay, and the card must open again later.
    app.tapBuy();
    app.run(3);
    EXPECT_TRUE(mayQuit(app));
    EXPECT_EQ(app.find<MetaHUD>()->Stars()->Value(), 1);
    app.tapHotspot(2);
    EXPECT_TRUE(app.actionHud());
}

TEST(ActionCard, OpensAgainAfterAFreeAction) {
    StoryApp app;
    const auto action = Player::Instance()->StoryManager().FindCutsceneActionById(4);
    // Set before standAfter, so that the card is built with the new price. At 0 the purchase goes
    // through without a star in hand.
    setField(action, "m_cost", ConsumableBalance(ConsumableType::Stars, 0));
    app.standAfter(3, 0);
    app.tapHotspot(4);
    app.tapBuy();
    app.untilSignal("WorldSceneReady");
    app.tapHotspot(5);
    ASSERT_TRUE(app.actionHud());
    app.pressBack();
    app.run(0.6f);
    EXPECT_FALSE(app.actionHud());
}

} // namespace
