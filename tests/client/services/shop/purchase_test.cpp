/*
 * Tests that a purchase is granted exactly once, whatever happens on its way. The store sells, the
 * backend is told at billing/purchase, the shop displays the goods, and after the player's
 * confirmation they are claimed through the wallet of the game server. The Ways table breaks this
 * chain at different points by errors, closed shops, killed games and second orders. Each way runs
 * on a Buyer, which keeps one server over several runs of the game, and a common test then lands
 * twice and compares the balance. The last two tests look at the shop when it is opened from
 * another popup.
 */
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/online/backend/billing.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/network_error_popup.h"
#include "client/support/shop_app.h"
#include "client/world/hud/main_hud.h"
#include "engine/device/network.h"
#include "engine/device/preferences.h"
#include "engine/device/store.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;
using Engine::Store;
using Highfold::MainHud;
using Kesmar::UI::PopupHost;

namespace {

// The script answers every later order in the same way, until another script or nullptr replaces
// it.
void storeAnswers(Store::Outcome outcome, float seconds = 0) {
    Store::setScript([=](const auto&) { return Store::Scripted{outcome, seconds}; });
}

void closeByCoinBar(ShopApp& app) {
    // While the shop is open, the button in the coin bar closes it. This is the player's other way
    // out besides the one that closeShop() takes.
    tapAt(app, MainHud::Instance()->Coin(), "Body/Button");
    ASSERT_FALSE(app.shop());
}

// One player with one server, over as many runs of the game as it takes.
struct Buyer {
    // Stays when the app is replaced, so the server remembers what earlier runs have bought. The
    // members are in order of need: the app is built from the server and the folder, and the
    // balances below are read from the app.
    TestServer server{true};
    TestFolder folder, copy;
    std::optional<ShopApp> app{std::in_place, server, GameOptions{.data = folder.path()}};
    const std::int64_t coinsBefore = app->held("Coins"), hammersBefore = app->held("PWR_Hammer");
    // Each run counts its confirmed displays from zero. Here is the sum of the runs that have
    // ended.
    int confirmedBefore = 0;

    // Leads to the current run, so in the ways below an arrow is something done in the game and a
    // dot something done to its surroundings.
    ShopApp* operator->() { return &*app; }

    // The next run gets the folder as it is now, without what the game saves when it quits.
    void kill() {
        // Copied while the game still runs. When restart() then ends that run, it saves to the old
        // folder, which the next run does not see. Meant for one call per Buyer, because without
        // an overwrite option the copy fails on files that are already there.
        std::filesystem::copy(folder.path(), copy.path(), std::filesystem::copy_options::recursive);
        restart(copy, 60);
    }
    void restart(const TestFolder& data, double secondsLater) {
        // Has to be read before the reset, as the count goes with the run. The reset in turn lets
        // the old run quit and save before the next one opens the data.
        confirmedBefore += app->confirmed;
        app.reset();
        app.emplace(server, GameOptions{.data = data.path(), .secondsLater = secondsLater});
    }

    void dismissFeedback(const std::string& title) {
        app->untilShown("Feedback");
        EXPECT_EQ(textAt(app->shop(), "Feedback/Panel/Title"), title);
        // The feedback ends the wait, so the loading display may not remain behind it.
        EXPECT_FALSE(app->shows("Loading"));
        app->touch("Feedback/Panel/Confirm");
    }

    void expectStoreError(const std::string& code) {
        EXPECT_TRUE(app->log().has(Engine::Log::Error, "----- Error with " + code));
    }

    // Takes the whole path, because the popup has two forms: a question with Yes and No, and a
    // notice with Confirm.
    void answerSyncError(std::string_view button) {
        app->waitFor<NetworkErrorPopup>();
        app->answer(button);
    }

    // The display is confirmed while the game server is gone.
    void putOff() {
        // Has no count and lasts until the test heals the server. The confirmation here comes to
        // nothing, so the purchase has to be displayed again later, and a way that uses this has
        // one display more than purchases that are granted.
        server.fail("operation/wallet", TestServer::gone());
        app->confirm();
        answerSyncError("Panel/Question/No");
        dismissFeedback("No connection");
    }

    // The store has sold it, and the backend does not hear of that yet. The shop stays open.
    void buyWithoutReceipt(const std::string& product) {
        // Fails once. The game repeats the report by itself after Billing::ReceiptRetrySeconds and
        // then gets through.
        server.fail("billing/purchase", TestServer::gone(), 1);
        app->openShop();
        app->order(product);
        dismissFeedback("No connection");
        expectStoreError("ErrorNetwork");
    }

    // The store has sold it, and the game server does not hear of that yet.
    void buyUnheard(const std::string& product) {
        // Fails once, and the display appears all the same, as it does not wait for the wallet.
        // The next flush brings the purchase to the game server.
        server.fail("operation/wallet", TestServer::gone(), 1);
        app->openShop();
        app->order(product);
        app->untilShown("Success");
    }
    void leavePending(const std::string& product) {
        buyUnheard(product);
        app->closeShop();
    }
};

// A way need not finish its purchase. The two landings of the test confirm what is still pending,
// and those displays count too. TwoProductsPending confirms nothing itself and still has 2.
struct Way {
    const char* name;
    std::int64_t coins, hammers; // that the player has paid for
    int displays;                // that the player confirms, also those that come to nothing
    void (*go)(Buyer&);
};
void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }

// "Bundle1" has 500 coins and a hammer, "CoinPack2" 1,400 coins.
const Way Ways[] = {
    {"Plain", 500, 1, 1,
     [](Buyer& buyer) {
         // Without a script the store shows its own sheet, which has to be tapped below. The other
         // ways skip the sheet.
         Store::setScript(nullptr);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->untilShown("Loading");
         buyer->tapOn("StoreSheet/Panel/Buttons/Buy");
         buyer->receive();
         EXPECT_EQ(MainHud::Instance()->Coin()->Value(), buyer.coinsBefore + 500);
         buyer->closeShop();
     }},
    {"Cancelled", 0, 0, 0,
     [](Buyer& buyer) {
         storeAnswers(Store::Outcome::Canceled);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer.dismissFeedback("No deal");
         buyer.expectStoreError("ErrorOperationCanceled");
         EXPECT_EQ(SessionManager::Instance()->LastPurchaseStatus(), SessionManager::PurchaseStatus::Canceled);
         buyer->closeShop();
     }},
    {"StoreFailsAndThenSells", 1400, 0, 1,
     [](Buyer& buyer) {
         storeAnswers(Store::Outcome::Failed);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer.dismissFeedback("Purchase failed");
         buyer.expectStoreError("ErrorOperationFailed");
         EXPECT_EQ(SessionManager::Instance()->LastPurchaseStatus(), SessionManager::PurchaseStatus::Failed);
         storeAnswers(Store::Outcome::Bought);
         // Ordered in the same open shop, which must be usable after the failed order. Nothing of
         // Bundle1 may remain, so 1,400 coins are granted and no hammer.
         buyer->order("CoinPack2");
         buyer->receive();
         EXPECT_EQ(SessionManager::Instance()->LastPurchaseStatus(), SessionManager::PurchaseStatus::Succeeded);
         buyer->closeShop();
     }},
    {"NoNetworkBeforeTheStore", 0, 0, 0,
     [](Buyer& buyer) {
         buyer->openShop();
         Engine::Network::setReachability(Engine::Reachability::None);
         buyer->order("Bundle1");
         buyer.dismissFeedback("No connection");
         // The game looks at the network before it turns to the store, so the player cannot be
         // charged for something that cannot be reported.
         EXPECT_TRUE(Store::asked().empty());
         buyer->closeShop();
     }},
    {"SyncErrorAndRetry", 500, 1, 1,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         // The server carries out the operation but its answer is lost. The retry therefore
         // repeats something already done, and the coins must not come twice.
         buyer.server.fail("operation/wallet", TestServer::lostAnswer());
         buyer->confirm();
         buyer->waitFor<NetworkErrorPopup>();
         buyer.server.heal();
         buyer.answerSyncError("Panel/Question/Yes");
         buyer->closeShop();
     }},
    {"SyncErrorAndCancel", 500, 1, 2,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer.putOff();
     }},
    {"PutOffWhileTheWorldWaitsToShowIt", 500, 1, 2,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->untilShown("Success");
         // Flushes behind the open display, so the wallet has been exchanged with the server
         // before putOff() takes the connection away. The confirmation still fails, and the
         // purchase is displayed a second time.
         for (int answers = 0; answers < 2; ++answers) buyer->flush();
         buyer.putOff();
     }},
    {"GameServerBackForTheRetry", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.server.fail("gameserver/login", TestServer::gone());
         // This run starts without the game server, and yet the purchase gets as far as the
         // display. When the server is back, Yes has to make up for the login as well, for which
         // the 3 seconds below leave time.
         buyer.restart(buyer.folder, 60);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->confirm();
         buyer->waitFor<NetworkErrorPopup>();
         buyer.server.heal();
         buyer->answer("Panel/Question/Yes");
         buyer->run(3);
         EXPECT_EQ(buyer->held("Coins"), buyer.coinsBefore + 500);
         buyer->closeShop();
     }},
    {"NetworkGoneBeforeTheFlush", 500, 1, 2,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->untilShown("Success");
         Engine::Network::setReachability(Engine::Reachability::None);
         // Confirmed in vain, as the network has gone behind the display. The second display comes
         // with the landings of the test.
         buyer->confirm();
         buyer.dismissFeedback("No connection");
     }},
    {"NetworkGoneBeforeTheReceipt", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.buyWithoutReceipt("Bundle1");
         buyer->closeShop();
         // The shop is closed, so once the repeated report succeeds the game has to open it by
         // itself to show the goods.
         buyer->run(Velcor::Billing::ReceiptRetrySeconds);
         buyer->receive();
         buyer->closeShop();
     }},
    {"NetworkBackWhileTheShopStillStandsOpen", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.buyWithoutReceipt("Bundle1");
         buyer->run(Velcor::Billing::ReceiptRetrySeconds + 1);
         // The receipt has arrived by now, but an open shop is not interrupted. The display comes
         // after it has been closed.
         EXPECT_FALSE(buyer->shows("Success"));
         buyer->closeShop();
         buyer->receive();
         buyer->closeShop();
     }},
    {"BoughtAgainWhileTheFirstIsOnItsWay", 1900, 1, 2,
     [](Buyer& buyer) {
         buyer.buyWithoutReceipt("Bundle1");
         buyer->run(Velcor::Billing::ReceiptRetrySeconds + 1);
         buyer->order("CoinPack2");
         buyer->receive();
         // The first purchase is ready too but has not been shown, so 1,400 coins are in hand and
         // not 1,900. Its 500 follow with the next display.
         EXPECT_EQ(buyer->held("Coins"), buyer.coinsBefore + 1400);
         buyer->closeShop();
         buyer->receive();
         buyer->closeShop();
     }},
    {"ClosedWhileTheStoreSells", 500, 1, 1,
     [](Buyer& buyer) {
         // The store takes 2 seconds, and the shop is closed before that. The result finds no
         // shop, and receive() waits for the one the game opens for it.
         storeAnswers(Store::Outcome::Bought, 2);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->closeShop();
         ASSERT_FALSE(buyer->shop());
         buyer->receive();
         buyer->closeShop();
     }},
    {"ClosedAndOpenedWhileTheStoreSells", 500, 1, 1,
     [](Buyer& buyer) {
         storeAnswers(Store::Outcome::Bought, 3);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->closeShop();
         buyer->openShop();
         // The shop that shows the goods is not the one they were ordered in, which was closed
         // during the 3 seconds of the store.
         buyer->receive();
         buyer->closeShop();
     }},
    {"ClosedWhileTheStoreFails", 0, 0, 0,
     [](Buyer& buyer) {
         storeAnswers(Store::Outcome::Failed, 2);
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->closeShop();
         // With the shop gone there is no place for its feedback, so the failure is told in a
         // popup of its own.
         buyer.answerSyncError("Panel/Notice/Confirm");
         buyer.expectStoreError("ErrorOperationFailed");
     }},
    {"ClosedDuringTheDisplay", 500, 1, 1,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->untilShown("Success");
         // Leaves the display without confirming it. Nothing is claimed and nothing counted, so
         // the second showing is the one display of this way.
         buyer->closeShop();
         buyer->openShop();
         buyer->receive();
         buyer->closeShop();
     }},
    {"ClosedDuringTheFlushOverAnotherPopup", 500, 1, 2,
     [](Buyer& buyer) {
         const auto offer = buyer->openStartPopup();
         MainHud::Instance()->ShopRequest(nullptr);
         buyer->order("Bundle1");
         // Keeps the flush under way for 2 seconds, in which the shop is closed by the coin bar.
         // The purchase is then still unclaimed, and it has to wait until the offer beneath is
         // closed as well before it is shown again.
         buyer.server.fail("operation/wallet", TestServer::late(2));
         buyer->confirm();
         EXPECT_FALSE(offer->canvas->enabled());
         closeByCoinBar(*buyer.app);
         buyer->run(2.5f);
         buyer->answer("Panel/Close");
         buyer->receive();
         buyer->closeShop();
     }},
    {"ClosedWhileTheGoodsFly", 500, 1, 1,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->confirm();
         buyer->run(0.5f);
         // Half a second after the confirmation the goods are still flying, but they are already
         // claimed. Closing the shop cuts the picture short and must neither lose them nor show
         // them again.
         closeByCoinBar(*buyer.app);
         buyer->run(2);
     }},
    {"GameKilledBeforeTheFlush", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.buyUnheard("Bundle1");
         // The purchase is known to the saved data but not to the game server. The next run has to
         // display it on the strength of that data.
         buyer.kill();
         buyer->receive(); // in the world, without another level
         buyer->closeShop();
     }},
    {"GameKilledAndTheGameServerLate", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.buyUnheard("Bundle1");
         buyer.server.fail("gameserver/login", TestServer::gone(), 2);
         buyer.kill();
         // The first two logins fail, so the run is long enough for a later attempt to succeed.
         buyer->run(15);
         buyer->receive();
         buyer->closeShop();
     }},
    {"PendingWhenTheShopOpens", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         // The popup keeps the pending display back while the flush completes. When it is closed,
         // the player opens the shop before the game does, and that shop has to show the purchase.
         buyer->openStartPopup();
         buyer->flush();
         buyer->answer("Panel/Close");
         buyer->run(0.5f);
         buyer->openShop();
         buyer->receive();
         buyer->closeShop();
     }},
    {"GameKilledAfterTheFlush", 500, 1, 2,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->confirm();
         buyer->run(0.5f);
         // The confirmation is lost with this run, as it was not yet settled when the folder was
         // copied. So the purchase is displayed twice but granted once.
         buyer.kill();
         buyer->receive();
         buyer->closeShop();
     }},
    {"GameKilledAfterTheClaim", 500, 1, 1,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->receive();
         // Here the claim is complete before the kill, and the next run has nothing left to
         // display.
         buyer.kill();
     }},
    {"ReceivedOnAnotherDeviceMeanwhile", 500, 1, 2,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->untilShown("Success");
         buyer->run(1);
         // The run on the copied folder plays the other device. It receives the purchase, and then
         // the first folder comes back, in which it is still pending. Without a login the game
         // cannot know better and displays it again, but the server must not grant it a second
         // time.
         buyer.kill();
         buyer->receive();
         buyer->closeShop();
         buyer->flush();
         buyer.server.fail("gameserver/login", TestServer::gone(), 2);
         buyer.restart(buyer.folder, 120);
         buyer->receive();
         EXPECT_FALSE(buyer->shows("Feedback"));
         buyer->closeShop();
     }},
    {"ServerKilledBeforeAndAfterTheFlush", 500, 1, 1,
     [](Buyer& buyer) {
         buyer->openShop();
         buyer->order("Bundle1");
         buyer->untilShown("Success");
         buyer.server.connect();
         buyer->receive();
         buyer.server.connect();
         buyer->closeShop();
     }},
    {"TwoProductsPending", 1900, 1, 2,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer.leavePending("CoinPack2");
     }},
    {"AnotherProductPending", 1900, 1, 2,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer->openShop();
         buyer->order("CoinPack2");
         buyer->receive();
         EXPECT_EQ(buyer->held("Coins"), buyer.coinsBefore + 1400) << "what was shown is what is claimed";
         buyer->closeShop();
         buyer->receive();
         buyer->closeShop();
     }},
    {"AProductWithAGoodThatIsNotKnownYet", 1900, 1, 2,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer.leavePending("CoinPack2");
         auto& goods = ShopApp::config().economyConfig.consumables;
         const auto all = goods;
         // Without the hammer in the configuration, Bundle1 cannot be shown and has to wait, and
         // it must not hold up CoinPack2 behind it. The full list is a copy and is put back below,
         // so that the landings of the test can bring the bundle.
         goods = all.FindAll([](const auto& good) { return good.type != "PWR_Hammer"; });
         buyer->flush();
         buyer->receive();
         buyer->closeShop();
         EXPECT_EQ(buyer->held("Coins"), buyer.coinsBefore + 1400);
         goods = all; // as a later configuration has them
     }},
    {"OneProductTwice", 1000, 2, 2,
     [](Buyer& buyer) {
         buyer->openShop();
         // Two orders of the same product are two purchases. They must not be taken for a
         // repetition of one.
         for (int i = 0; i < 2; ++i) {
             buyer->order("Bundle1");
             buyer->receive();
         }
         buyer->closeShop();
     }},
    {"OneProductTwiceWithTheFirstPending", 1000, 2, 2,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer->openShop();
         buyer->order("Bundle1");
         // One of the two is confirmed here and the other by the landings of the test, although
         // both are the same product.
         buyer->receive();
         buyer->closeShop();
     }},
    {"ReplayClosedAndThenFailing", 1900, 1, 3,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer.leavePending("CoinPack2");
         buyer->flush();
         buyer->untilShown("Success");
         buyer->closeShop();
         buyer.server.fail("operation/wallet", TestServer::gone());
         // Starts the replay again after its first display was closed unconfirmed. The
         // confirmation then fails, and the second product must not be tried in the same round.
         // This vain display and one more for each product make 3.
         Signals::Fire<GameEvents::WorldSceneReady>();
         buyer->confirm();
         buyer.answerSyncError("Panel/Question/No");
         EXPECT_FALSE(buyer->shows("Success")) << "the second waits too";
         buyer.dismissFeedback("No connection");
         EXPECT_EQ(buyer->held("Coins"), buyer.coinsBefore);
     }},
    {"PendingWhileThePlayerIsBusy", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer->openStartPopup();
         buyer->flush();
         buyer->run(1);
         // For a whole second the shop does not open over the popup, although the purchase is
         // ready. It comes when the popup is closed.
         EXPECT_FALSE(buyer->shop());
         buyer->answer("Panel/Close");
         buyer->receive();
         buyer->closeShop();
     }},
    {"PendingWhileTheGuideWaits", 510, 1, 1, // 10 are for the win
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer->winAtOnce();
         // Forgets what the guide has already shown, so that it has something to say at the
         // landing. The purchase has to be displayed and confirmed within that same landing.
         Engine::Preferences::removeAll();
         ShopApp::config().clientConfig.ftueConfig->ftueGroup = "Tooltips";
         buyer->land();
         EXPECT_EQ(buyer->confirmed, 1);
     }},
    {"TwoLandingsAtOnce", 500, 1, 1,
     [](Buyer& buyer) {
         buyer.leavePending("Bundle1");
         buyer->flush();
         // Two announcements in a row must lead to one replay. A second one would open another
         // shop, and the count below would be 2.
         for (int i = 0; i < 2; ++i) Signals::Fire<GameEvents::WorldSceneReady>();
         buyer->receive();
         EXPECT_EQ(PopupHost::PopupCount(), 1);
         buyer->closeShop();
     }},
};

void expectHudIsBack(ShopApp& app) {
    // Gives closing popups the time to go before the host is expected to be empty.
    app.run(0.6f);
    EXPECT_TRUE(PopupHost::Empty());
    untilWorldShowsPlayButton(app);
    const auto coins = MainHud::Instance()->Coin();
    EXPECT_EQ(coins->Value(), app.held("Coins"));
    // The button of the coin bar closes an open shop. With its plus back it offers to open one
    // again.
    EXPECT_TRUE(below(coins, "Body/Button/Plus")->isActive());
}

class EveryPurchase : public testing::TestWithParam<Way> {};

} // namespace

TEST_P(EveryPurchase, IsGrantedExactlyOnce) {
    const Way& way = GetParam();
    Buyer buyer;
    // A failed ASSERT in a way or a helper ends just that function. This stops the test there too,
    // instead of comparing balances that mean nothing.
    ASSERT_NO_FATAL_FAILURE(way.go(buyer));
    expectHudIsBack(*buyer.app);

    // Faults that a way left in place are still on during the first look at the world above.
    // Server and network have to work from here, so that the landings can bring what was put off.
    buyer.server.heal();
    Engine::Network::setReachability(Engine::Reachability::LocalNetwork);
    for (int landing = 0; landing < 2; ++landing) buyer->land();
    expectHudIsBack(*buyer.app);

    buyer->flush(ShopApp::RequestType::WalletOptional); // would bring whatever the wallet still holds
    buyer->expectInSync();
    EXPECT_EQ(Player::Instance()->GetMetaGame()->GetBundles(ItemBundle::SourceType::HardIAP).Count(), 0);
    // The exact difference, so a purchase that is lost shows as well as one that is granted twice.
    // The number of displays is added up over all runs of the game.
    EXPECT_EQ(buyer->held("Coins") - buyer.coinsBefore, way.coins);
    EXPECT_EQ(buyer->held("PWR_Hammer") - buyer.hammersBefore, way.hammers);
    EXPECT_EQ(buyer.confirmedBefore + buyer->confirmed, way.displays);
}

INSTANTIATE_TEST_SUITE_P(Shop, EveryPurchase, testing::ValuesIn(Ways), testing::PrintToStringParamName());

TEST(Shop, OutOfMovesAndCoinsAPackPaysForTheMoves) {
    // How the shop is left before the player confirms the purchase. In every case the coins must
    // arrive, and the offer of more moves must still be there afterwards.
    enum Closed { Not, WhileTheStoreSells, Unconfirmed, BeforeTheReceipt, PutOff };
    for (const Closed closed : {Not, WhileTheStoreSells, Unconfirmed, BeforeTheReceipt, PutOff}) {
        SCOPED_TRACE(closed);
        TestServer server(true);
        ShopApp app(server);
        app.hold("Coins", 0);
        app.standBefore("saga/02");
        app.untilLevel();
        const auto offer = app.useUpMoves();
        app.answer("Panel/Buy");
        // The delay leaves time to close the shop while the store is busy. In the other cases the
        // answer comes at once.
        storeAnswers(Store::Outcome::Bought, closed == WhileTheStoreSells ? 2 : 0);
        if (closed == BeforeTheReceipt) server.fail("billing/purchase", TestServer::gone(), 1);
        if (closed == PutOff) server.fail("gameserver/", TestServer::gone());
        app.order("CoinPack1");
        if (closed == BeforeTheReceipt) {
            app.touch("Feedback/Panel/Confirm");
            EXPECT_TRUE(app.log().has(Engine::Log::Error, "----- Error with ErrorNetwork"));
            app.closeShop();
            app.run(Velcor::Billing::ReceiptRetrySeconds + 1);
            // The receipt has been fetched in the meantime, so the shop opened again from the
            // offer shows the purchase without a new order.
            app.answer("Panel/Buy");
        }
        if (closed == PutOff) {
            app.confirm();
            app.waitFor<NetworkErrorPopup>();
            app.answer("Panel/Question/No");
            app.touch("Feedback/Panel/Confirm");
            // Healed after the purchase has been put off, so that the second visit to the shop can
            // complete it.
            server.heal();
            app.answer("Panel/Buy");
        }
        if (closed == WhileTheStoreSells) app.closeShop();
        if (closed == Unconfirmed) {
            app.untilShown("Success");
            app.closeShop();
            app.answer("Panel/Buy");
        }
        app.confirm();
        // The offer beneath is hidden by its canvas while its object stays active, so it keeps its
        // state under the shop.
        EXPECT_FALSE(offer->canvas->enabled());
        EXPECT_TRUE(offer->object()->isActive()) << "it would begin anew";
        app.untilShown("Title");
        EXPECT_EQ(MainHud::Instance()->Coin()->Value(), 500);
        app.closeShop();
        EXPECT_TRUE(MainHud::Instance()->Coin()->IsOnScreen());

        // The pack has brought 500 coins, and the moves cost just as much, so the balance is back
        // to 0 after the next move.
        app.answer("Panel/Buy");
        ASSERT_TRUE(runUntil(app, [&] { return app.engine().MovesLeft() > 0; }));
        app.untilTurn();
        app.makeMove();
        EXPECT_EQ(app.held("Coins"), 0);
        if (closed != BeforeTheReceipt) {
            EXPECT_EQ(Player::Instance()->GetPurchaseShopSource("CoinPack1"), Analytics::ShopOpenSource::OutOfMoves);
        }
        app.flush();
        app.expectInSync();
    }
}

TEST(Shop, KeepsTheCoinBarWhenEnergyComesBackBelowIt) {
    TestServer server(true);
    ShopApp app(server);
    app.untilLevel();
    app.useUpMoves();
    app.answer("Panel/GiveUp");
    // Without energy, Play leads to the popup, and without coins, its Buy leads on to the shop.
    for (const char* type : {"Coins", "Energy"}) app.hold(type, 0);
    app.answer("Panel/Play");
    app.waitFor<Highfold::OutOfEnergyPopup>();
    app.answer("Panel/Buy");
    app.untilShown("Title");
    app.run(1);
    const auto coins = MainHud::Instance()->Coin();
    const auto bar = below(coins, "Body");
    const Vector2 place = onScreen(bar);
    // An hour brings energy back, so the popup beneath closes by itself. It must not take the coin
    // bar away or move it, since the open shop still uses it. The bar goes when the shop is
    // closed.
    app.passTime(3600);
    app.run(1);
    EXPECT_FALSE(PopupHost::IsOpen<Highfold::OutOfEnergyPopup>());
    EXPECT_EQ(onScreen(bar), place) << "it would cover the cross";
    app.closeShop();
    EXPECT_FALSE(coins->IsShown());
}
