/*
 * Tests billing, adverts, analytics, game logs and mail with a logged-in player, and looks at both
 * ends: at what the callbacks tell and at what the server has received. For billing, the store
 * sells first, then the server books the receipt into the wallet, and consuming takes it out
 * again. Many tests break this chain between two steps, by a fault, a disposal or a new session,
 * and expect the purchase to come later through the third callback of Initialize. The longer pumps
 * leave time for repeated requests and for batches of events.
 */
#include "client/level_ui/inventory/hard_iap_finder.h"
#include "client/online/backend/backend_ads.h"
#include "client/online/backend/backend_analytics.h"
#include "client/online/backend/backend_fixture.h"
#include "client/online/backend/billing.h"
#include "client/online/backend/game_logs.h"
#include "client/online/backend/player_comm.h"
#include "client/support/level_app.h"
#include "engine/device/adverts.h"
#include "engine/device/device.h"
#include "engine/device/store.h"

namespace {

using Engine::Adverts;
using Engine::Store;
using Velcor::Billing;
using Velcor::PlayerComm;

class BackendServices : public BackendFixture {
protected:
    BackendServices() { logIn(); }

    // The third callback hears of purchases that were settled outside their own call, told as
    // "late CoinPack1". They may come in the same second as "done", so a test that expects one
    // passes both in expected.
    std::shared_ptr<Billing> readyBilling(const std::string& expected = "done") {
        const auto billing = make<Billing>();
        billing->Initialize(done(), failed(),
                            [this](const auto& info) { tell("late " + info.Product.VirtualProductName); });
        EXPECT_EQ(outcome(), expected);
        return billing;
    }
    static void storeAnswers(Store::Outcome outcome) {
        Store::setScript([outcome](const Store::Offer&) { return Store::Scripted{outcome}; });
    }
    Server::Answer askServer(const char* method, const std::string& target, const std::string& body = {}) {
        return server.responder().Respond(
            {method, TestServer::Address, target, session->GetAccessToken().Token, "", body});
    }
    // Puts the session's number behind the name: the event "first" in session 1 becomes "first1;".
    std::string reported() {
        std::string names;
        for (const auto& event : server.responder().AnalyticsEvents())
            names += event.name + std::to_string(event.session) + ";";
        return names;
    }
};

TEST_F(BackendServices, APurchaseGoesThroughTheStoreIntoTheWallet) {
    const auto billing = readyBilling();
    const Billing::Product product = billing->GetProducts()->at(6);
    storeAnswers(Store::Outcome::Bought);
    Billing::PurchaseInfo info;
    billing->Purchase(product, into(info), failed());
    // While the first purchase is under way, a second one and a Consume are both refused. The
    // refusals are told before the purchase has ended, which is why "done" comes last.
    billing->Purchase(product, done(), failed());
    billing->Consume({}, done(), failed());
    EXPECT_EQ(outcome(),
              "ErrorOperationFailed, ErrorOperationInProgress: Another async operation is in progress, done");
    EXPECT_EQ(Store::asked().back().price, "$2.99");
    // The language changes only the way the price is written: "$2.99" becomes "2,99 $".
    Engine::device().language = "de";
    EXPECT_EQ(readyBilling()->GetProducts()->at(6).Price.LocalizedPrice, "2,99 $");
    // The text form of a purchase leaves out the store's own id.
    EXPECT_EQ(info.ToString().find(info.StorePurchaseId), std::string::npos);

    const Billing::Consumable bought = billing->GetConsumables().at(0);
    EXPECT_EQ(bought.PurchaseDetails.PurchaseId, info.GetPurchaseId());
    // A micro is a millionth of the currency: 2.99 dollars are 2,990,000.
    EXPECT_EQ(bought.PurchaseDetails.UsdPrice.PriceAmountMicros, 2'990'000u);
    std::map<std::string, std::uint32_t> consumed;
    // The first round takes the purchase out of the wallet, so the second finds nothing to consume
    // and leaves consumed as it was.
    for (const char* expected : {"done", "ErrorInsufficientItems: The wallet does not hold this purchase"}) {
        billing->Consume(bought, into(consumed), failed());
        EXPECT_EQ(outcome(), expected);
    }
    EXPECT_EQ(consumed.at("Coins"), 500u);
    EXPECT_TRUE(billing->GetConsumables().empty());
}

TEST_F(BackendServices, BillingChecksBeforeItBuys) {
    EXPECT_THROW(make<Billing>(Billing::Provider::Steam), std::invalid_argument);
    server.fail("wallet", TestServer::answer(500), 1);
    // The products can be read although the initialisation has failed.
    const auto billing = readyBilling("ErrorOther: Refused with status 500");
    const Billing::Product product = billing->GetProducts()->at(0);
    // An unknown product is an error of the caller and throws; a billing that is not ready answers
    // through the failure callback.
    EXPECT_THROW(billing->Purchase({"Unknown"}, done(), failed()), std::invalid_argument);
    billing->Consume({}, done(), failed());
    billing->Purchase(product, done(), failed());
    EXPECT_EQ(outcome(), "ErrorNotInitialized: Billing has not been initialized, ErrorOperationFailed");

    // The fault was set for one request, so the same object can be initialised on a second try.
    billing->Initialize(done(), failed(), done());
    EXPECT_EQ(outcome(), "done");
    for (const auto& [answer, code] : {std::pair{Store::Outcome::Canceled, "ErrorOperationCanceled"},
                                       {Store::Outcome::Failed, "ErrorOperationFailed"}}) {
        storeAnswers(answer);
        billing->Purchase(product, done(), failed());
        EXPECT_EQ(outcome(), code);
    }
    // Neither a cancelled nor a failed sale may be sent to the server.
    EXPECT_EQ(server.count("purchase"), 0);
}

TEST_F(BackendServices, WhatWasPaidForArrivesOnceWhateverHappensAfterTheStore) {
    auto billing = readyBilling();
    storeAnswers(Store::Outcome::Bought);
    for (const auto& fault : {TestServer::gone(), TestServer::lostAnswer()}) {
        server.fail("purchase", fault, 2);
        billing->Purchase(billing->GetProducts()->at(0), done(), failed());
        // The purchase itself fails, but its receipt is kept and sent again. Within the 40 seconds
        // it arrives once, through the late callback and not through done().
        EXPECT_EQ(outcome(40), "ErrorNetwork, late CoinPack1");
    }

    billing->Purchase(billing->GetProducts()->at(1), done(), failed());
    // Disposed before the store's outcome has been pumped: the caller gets an error, yet the sale
    // must not be lost.
    billing->Dispose();
    EXPECT_EQ(outcome(), "ErrorOther");
    const auto buyer = std::exchange(session, newSession());
    logIn();
    // Another player on the same device gets nothing of what the buyer has paid for.
    EXPECT_TRUE(readyBilling()->GetConsumables().empty());
    session = buyer;
    // Three consumables: one CoinPack1 for each of the two faults above, and the CoinPack2 that
    // was still open.
    EXPECT_EQ(readyBilling("done, late CoinPack2")->GetConsumables().size(), 3u);
    // Initialising once more tells no late purchase, so the receipt has been settled for good.
    readyBilling();
}

TEST_F(BackendServices, WhatTheStoreSellsWhileTheSessionIsReplacedArrivesToo) {
    const auto billing = readyBilling();
    Store::setScript([](const Store::Offer&) { return Store::Scripted{Store::Outcome::Bought, 3}; });
    billing->Purchase(billing->GetProducts()->at(0), done(), failed());
    // A copy of its own, as the session is disposed and replaced before the token is used.
    const std::string token = session->RefreshToken();
    billing->Dispose();
    session->Dispose();
    session = newSession();
    session->Restore(token, done(), failed());
    EXPECT_EQ(outcome(), "done");
    const auto next = readyBilling();
    server.fail("purchase", TestServer::late(25), 1);
    // The error belongs to the purchase of the disposed billing, the late one to its successor,
    // which serves the same player in a restored session.
    EXPECT_EQ(outcome(40), "ErrorOther, late CoinPack1");
    EXPECT_EQ(server.count("purchase"), 1) << "it is asked again while its answer is under way";
}

TEST_F(BackendServices, ThePaymentsOfAPlayerWhoIsLostGoToTheHeir) {
    const auto billing = readyBilling();
    storeAnswers(Store::Outcome::Bought);
    server.fail("purchase", TestServer::answer(500), 1);
    billing->Purchase(billing->GetProducts()->at(0), done(), failed());
    // The server has refused, so the receipt stays behind under the account that is about to be
    // lost.
    EXPECT_EQ(outcome(), "ErrorOther");
    billing->Dispose();
    const std::string lost = session->GetAccountId().value();
    session = newSession();
    logIn();
    // Receipts belong to an account. Only after the handover does the new account's billing settle
    // this one.
    Billing::HandOverReceipts(lost, session->GetAccountId().value());
    readyBilling("done, late CoinPack1");
}

TEST_F(BackendServices, ProductsForMoneyNeedTheStoreOrADevelopersBuild) {
    Dunmere::HardIAPFinder finder;
    EXPECT_FALSE(finder.GetHardIAP("CoinPack2", false));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Trying to get HardIAP before billing is initialized"));

    Dunmere::setCheats(true);
    EXPECT_EQ(finder.GetHardIAP("Sack", true)->productId, "cheat-iap");
    // Switched off again, the same call finds nothing: the second argument alone is not enough.
    Dunmere::setCheats(false);
    EXPECT_FALSE(finder.GetHardIAP("Sack", true));
}

TEST_F(BackendServices, EveryAdvertEndsHiddenAndBecomesReadyAgain) {
    const auto ads = make<Velcor::Ads>();
    ads->SetStateChangedHandler([&](auto&, auto state) { tell(Base::enumName(state)); });
    ads->SetRewardResultHandler([&](auto&, auto result, auto&) { tell(Base::enumName(result)); });
    // An empty name and a placement that was never added throw, and so does an event tracked
    // before StartSession. Showing a known placement too early just returns false.
    EXPECT_THROW(ads->AddPlacement(""), std::invalid_argument);
    EXPECT_THROW(ads->Show("RewardVideo.default"), std::invalid_argument);
    ads->AddPlacement("RewardVideo.default");
    EXPECT_THROW(ads->TrackEvent("RewardVideo.default", Velcor::Ads::EventType::Click, "1"), std::logic_error);
    EXPECT_EQ(outcome(), "");
    EXPECT_FALSE(ads->Show("RewardVideo.default"));
    ads->StartSession();
    EXPECT_EQ(outcome(), "Ready");

    for (const auto& [end, result] :
         {std::pair<Adverts::Result, std::string>{Adverts::Result::Watched, "RewardCompleted"},
          {Adverts::Result::Closed, "RewardCanceled"},
          {Adverts::Result::Failed, "RewardFailed"}}) {
        Adverts::setScript([answer = end](const Adverts::Advert&) { return answer; });
        EXPECT_TRUE(ads->Show("RewardVideo.default"));
        // A second Show is refused while the first advert is still running; it adds nothing to the
        // states told below.
        EXPECT_FALSE(ads->Show("RewardVideo.default"));
        // The result comes between "Shown" and "Hidden", and with every one of the three endings
        // the placement becomes ready again.
        EXPECT_EQ(outcome(), "Shown, " + result + ", Hidden, Ready");
    }
    Adverts::setAvailable(false);
    EXPECT_EQ(outcome(), "Failed");
    Adverts::setAvailable(true);
    ads->AddPlacementNormalized("Poster", 0, 0, 0.5f, 1);
    // One "Ready" is for the placement that had failed, the other for the new poster.
    EXPECT_EQ(outcome(), "Ready, Ready");

    Adverts::setScript({});
    ads->SetSizeChangedHandler([&](auto&, int width, int) { tell(std::to_string(width)); });
    ads->Show("Poster");
    EXPECT_EQ(outcome(), "Shown, 667");
    // Nothing has ended the poster, so the disposal has to hide it.
    ads->Dispose();
    EXPECT_EQ(outcome(), "Hidden");
}

TEST_F(BackendServices, EventsArriveInBatchesOnceAndInOrder) {
    auto analytics = make<Velcor::Analytics>();
    // Only one Analytics may be active. Dispose is what makes room for the next: further down, the
    // new one is made while the variable still holds the disposed one.
    EXPECT_THROW(make<Velcor::Analytics>(), std::logic_error);
    analytics->Log("first", {{"level", "3"}});
    server.fail("analytics", TestServer::lostAnswer(), 1);
    pump(9);
    // Nothing has been sent after 9 seconds; after 11 the first batch is there. The server has it
    // although the answer was lost, and the later list shows that its events are not entered
    // twice.
    EXPECT_EQ(reported(), "");
    pump(2);
    EXPECT_EQ(reported(), "session_started1;first1;");

    analytics->LogPostInstallEvent("second");
    // The event logged just before is not lost: it arrives with the batch of the next Analytics,
    // which also goes on with session 1.
    analytics->Dispose(); // as at a quit
    analytics = make<Velcor::Analytics>();
    // Nine minutes away keep the session, eleven begin a new one. The second "App Goes Background"
    // still counts for session 1, as the new session starts only on the return.
    for (const int minutesAway : {9, 11}) {
        Velcor::Application::Suspend();
        app.passTime(minutesAway * 60);
        Velcor::Application::Activate();
    }
    pump(11);
    EXPECT_EQ(reported(), "session_started1;first1;attribution_info1;App Goes Background1;App Comes Foreground1;"
                          "App Goes Background1;session_started2;App Comes Foreground2;");
    // With no new events, even 130 seconds bring no further request.
    pump(130);
    EXPECT_EQ(server.count("analytics"), 2);
}

TEST_F(BackendServices, ALogCanBeReadAtItsLink) {
    const auto logs = make<Velcor::GameLogs>();
    std::int64_t id = 0;
    // An answer without an id is an error and leaves id unset; the second post goes through and
    // provides the id for the link.
    server.fail("", TestServer::answer(200, "{}"), 1);
    for (const char* expected : {"OtherError: Parse error: no id", "done"}) {
        logs->Post("No description", {{"No description", "game.log", "text/plain", "Größe"}}, into(id), failed());
        EXPECT_EQ(outcome(), expected);
    }
    const std::string link =
        "/dashboard/apps/" + session->Parameters().ClientId + "/tools/gamelogs/" + std::to_string(id);
    EXPECT_TRUE(askServer("GET", link).body.ends_with("Größe"));
}

TEST_F(BackendServices, MailIsReadAndClaimed) {
    std::string wins;
    for (int level = 1; level < 9; ++level) {
        const std::string number = std::to_string(level);
        wins += (level > 1 ? "," : "") + (R"({"type":"SagaLevel","metaVersion":9,"id":)" + number) +
                R"(,"sagaProgress":)" + number + "}";
    }
    // The letters come only after these wins, so they must be reported before the first Sync.
    askServer("POST", "/gameserver/login", R"({"operations":[)" + wins + "]}");
    const auto inbox = make<PlayerComm>(std::vector<std::string>{"News"});
    inbox->Sync(done(), failed());
    EXPECT_EQ(outcome(), "done");
    // Only the feeds named when the inbox was made can be found.
    EXPECT_FALSE(inbox->GetFeedMessages("Other"));
    const auto news = inbox->GetFeedMessages("News")->at(0);
    const auto welcome = inbox->GetDirectMessages().back();
    EXPECT_EQ(news->GetTextContentElements().at(0)->Name, "titleText");
    EXPECT_EQ(news->GetAssetContentElements().at(0)->MimeType, "image/png");
    EXPECT_EQ(news->GetCustomContentElements().at(1)->Properties.at("Action"), "webpage");
    EXPECT_FALSE(news->MarkedAsRead() || welcome->MarkedAsRead() ||
                 welcome->GetRewardContentElements().at(2)->IsClaimed());

    // A message that did not come from the inbox is refused through the failure callback, ahead of
    // the answers to the requests that follow.
    inbox->MarkMessageAsRead(PlayerComm::Message(), done(), failed());
    inbox->MarkMessageAsRead(*news, done(), failed());
    inbox->ReportViewEvent(*news, done(), failed());
    inbox->ClaimMessageReward(*welcome, done(), failed());
    // Asks the server again, so the checks below show that the marks were stored there; the news
    // object from before is marked as well.
    inbox->Sync(done(), failed());
    EXPECT_EQ(outcome(), "ErrorInvalidParameters: Invalid message object, done, done, done, done");
    EXPECT_TRUE(news->MarkedAsRead() && inbox->GetFeedMessages("News")->at(0)->MarkedAsRead());
    EXPECT_TRUE(inbox->GetDirectMessages().back()->GetRewardContentElements().at(0)->IsClaimed());
    EXPECT_EQ(reported(), "message_viewed0;");

    session->Dispose();
    // The inbox outlives its session here. A claim then has to end with an error instead of
    // staying open.
    inbox->ClaimMessageReward(*welcome, done(), failed());
    EXPECT_EQ(outcome(), "ErrorOther: Session was disposed");
}

} // namespace
