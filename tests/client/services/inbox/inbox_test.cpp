/*
 * Tests how mail from the game server reaches the player, with a welcome that carries gifts and a
 * news letter with a picture. Every test builds an Addressee, whose constructor ends in a world
 * without mail. It then prepares the server's next answers and lands again, which is what fetches
 * the mailbox. The Deliveries table holds ways to get through the letters despite failures, delays
 * and interruptions, and one parameterized test checks that the gifts come once in each of them.
 * The other tests rewrite the mailbox before landing to look at the waiting, the layout, the
 * buttons and the picture.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/inbox/player_comm_popups.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/support/shop_app.h"
#include "client/support/story_reader.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "engine/device/browser.h"
#include "engine/device/sign_in.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Puzzle::PlayerCommunication;
using Core::Wire::ElementType, Core::Wire::Mail, Core::Wire::Mailbox;
using Highfold::ChapterCompletedPopup;
using Kesmar::UI::PopupHost;

namespace {

// A player before level 9, for whom the server has the welcome with its gifts, and the news with a picture.
struct Addressee {
    // Declared before the app, because members are initialised in this order and the app is built
    // with this server.
    TestServer server{true, {"Welcome", "TownEvents"}};
    ShopApp app;
    std::int64_t coinsBefore = 0, hammersBefore = 0;

    // Wins levels 1 to 8, so that level 9 is next, and puts the daily bonus out of reach at level
    // 100, so that it cannot mix with the mail. The balances are read at the end, after landing
    // and flush, so the winnings are already in them and later differences come from the gifts.
    explicit Addressee(GameOptions options = {.getsMail = true}) : app(server, options) {
        for (int level = 1; level < 9; ++level) app.winAtOnce();
        app.config().economyConfig.dailyLoginBonusConfig->minLevel = 100;
        // Uses up the mail request of the landing below. Without it the letters would open here,
        // before a test has prepared anything.
        server.fail("inbox/messages", TestServer::gone(), 1);
        land(); // hands out what the wins have brought
        app.flush();
        coinsBefore = app.held("Coins");
        hammersBefore = app.held("PWR_Hammer");
    }

    // Loads the world anew, also when one is already standing. Tests use this to leave a world in
    // the middle of a claim as well as to ask for the mail again.
    void land() {
        SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
        app.step();
        untilSceneStands(app);
    }

    // Lets the next mailbox through, but parsed, changed and written back on its way to the game.
    // It holds for one request, so a later landing gets the server's own mail again. The change is
    // captured by value because it runs long after this function has returned.
    void changeNextMail(std::function<void(Mailbox&)> change) {
        const auto rewrite = [change](Engine::WebAnswer& answer) {
            auto mailbox = Base::fromJson<Mailbox>(answer.body);
            change(mailbox);
            answer.body = Base::toJson(mailbox);
        };
        server.fail("inbox/messages", TestServer::changed(rewrite), 1);
    }

    // Waits for a letter. The two helpers below look at whatever popup is on top at that moment,
    // so a test calls this, or something else that waits, before it uses them.
    Ref<PlayerCommGenericPopup> letter() { return app.waitFor<PlayerCommGenericPopup>(); }
    bool shows(const std::string& path) { return below(PopupHost::TopmostPopup(), "Panel/" + path)->isActive(); }
    std::string text(const std::string& path) { return textAt(PopupHost::TopmostPopup(), "Panel/" + path); }

    // Checks the heading before it taps, so a chain of these calls also proves the order of the
    // letters. The count of one proves that the next letter is not opened on top of or beneath
    // this one.
    void answer(const std::string& heading, const std::string& button) {
        letter();
        EXPECT_EQ(PopupHost::PopupCount(), 1);
        EXPECT_EQ(text("Sheet/Body/Words/Title"), heading);
        app.answer("Panel/" + button);
    }
    void claimWelcome() { answer("Welcome to the case", "Buttons/Claim"); }
    void readNews() { answer("Market nights and masks", "Buttons/A"); }

    // The popup exists before its content is shown, and Ok lies inside that content, hence the
    // second wait. A failed ASSERT returns from this helper alone, and the calling delivery goes
    // on.
    void takeGifts() {
        app.waitFor<ChapterCompletedPopup>();
        ASSERT_TRUE(runUntil(app, [&] { return shows("Content"); }));
        app.step();
        app.answer("Panel/Content/Ok");
    }

    // The error has to stand by itself. A count of two would mean that the letter whose claim
    // failed is still open beneath it.
    void answerError(const std::string& button) {
        app.waitFor<PlayerCommErrorPopup>();
        EXPECT_EQ(PopupHost::PopupCount(), 1);
        app.answer("Panel/" + button);
    }

    // The extra second after the play button has appeared gives a late popup the time to open, so
    // that an empty host means that none is coming.
    void expectWorldIsFree() {
        untilWorldShowsPlayButton(app);
        app.run(1);
        EXPECT_TRUE(PopupHost::Empty());
        EXPECT_TRUE(Highfold::MainHud::Instance()->Coin()->IsOnScreen());
    }
};

// The mail must have an element of that name, since the result of the search is dereferenced
// unchecked. Where several share a name, as gifts do, the first one is returned.
Core::Wire::MailElement& elementOf(Mail& mail, std::string_view name) {
    return *std::ranges::find(mail.elements, name, &Core::Wire::MailElement::name);
}

// What happens between the first landing and the moment when the player has seen everything.
struct Delivery {
    const char* name;
    void (*go)(Addressee&);
};
// GoogleTest finds this by the type of its argument, and PrintToStringParamName builds the test
// names from it. The names in the table must therefore be unique and consist of letters, digits
// and underscores.
void PrintTo(const Delivery& delivery, std::ostream* out) { *out << delivery.name; }

// The order is part of the check: direct mail comes before the news of the feeds, and the gifts
// are shown before the next letter opens.
void receiveAll(Addressee& player) {
    player.land();
    player.claimWelcome();
    player.takeGifts();
    player.readNews();
}

// The gifts stay in the letter, and the news is read.
void receiveWelcomeLater(Addressee& player) {
    // Expects that the welcome has already been closed in this world, so the news is next. The
    // unchanged coins show that nothing was granted on the way, and the second landing has to
    // offer the welcome again. The news is not awaited there, as it has been read.
    player.readNews();
    player.expectWorldIsFree();
    EXPECT_EQ(player.app.held("Coins"), player.coinsBefore);
    player.land();
    player.claimWelcome();
    player.takeGifts();
}

// An entry may end before the gifts have arrived, because the test lands twice more afterwards. It
// must leave no letter unread, however, and a fault without a count has to be healed, or those
// landings fail.
const Delivery Deliveries[] = {
    {"Plain",
     [](Addressee& player) {
         receiveAll(player);
         player.expectWorldIsFree();
         // The welcome brings 150 coins, and the bar has to show them without another landing. Two
         // letters make two reports to the server.
         EXPECT_EQ(Highfold::MainHud::Instance()->Coin()->Value(), player.coinsBefore + 150);
         EXPECT_EQ(player.server.count("inbox/viewed"), 2);
     }},
    {"ClaimFails",
     [](Addressee& player) {
         player.server.fail("inbox/claim", TestServer::gone(), 1);
         player.land();
         player.claimWelcome();
         player.answerError("Later");
         receiveWelcomeLater(player);
     }},
    {"ClaimFailsLateAndThePlayerAsksForHelp",
     [](Addressee& player) {
         player.server.fail("inbox/claim", TestServer::silent(), 1);
         player.land();
         player.claimWelcome();
         // The server never answers this claim, so the game has to give up by itself before there
         // is an error to answer.
         player.app.step(120);
         player.answerError("Support");
         EXPECT_TRUE(KesmarHelpDesk::Instance()->IsHelpDeskOpen());
         KesmarHelpDesk::Instance()->CloseHelpDeskMenu();
         receiveWelcomeLater(player);
     }},
    {"AnswerToTheClaimIsLost",
     [](Addressee& player) {
         // The server has carried out this claim, although the game sees an error. So the welcome
         // is not offered again, and its gifts come with the landings of the test.
         player.server.fail("inbox/claim", TestServer::lostAnswer(), 1);
         player.land();
         player.claimWelcome();
         player.answerError("Close");
         player.readNews();
     }},
    {"ClaimIsLate",
     [](Addressee& player) {
         player.server.fail("inbox/claim", TestServer::late(2), 1);
         player.land();
         player.claimWelcome();
         // The answer takes 2 seconds and the check comes after half a second, so the claim is
         // still under way. The back key must not close the letter then.
         player.app.key(Engine::Key::Back);
         player.app.run(0.5f);
         EXPECT_TRUE(player.shows("Loading"));
         player.takeGifts();
         player.readNews();
     }},
    {"ClaimIsNeverSent",
     [](Addressee& player) {
         player.land();
         player.letter();
         // Here the back key does close the letter, as no claim has begun. The gifts stay in it
         // for the next landing.
         player.app.key(Engine::Key::Back);
         player.app.run(0.1f);
         receiveWelcomeLater(player);
     }},
    {"ClaimIsNeverSentAfterOneThatSucceeded",
     [](Addressee& player) {
         player.changeNextMail([](Mailbox& mailbox) { // the older of the two is shown first
             mailbox.direct.push_back(Mail(mailbox.direct.at(0)));
             // The copy at index 1 is shown first and claims as usual. The one at index 0 is shown
             // second, and its button now closes without claiming, so no gifts follow the second
             // tap and the server counts one claim.
             elementOf(mailbox.direct[0], "buttonA").properties["Action"] = "close_not_read";
         });
         player.land();
         player.claimWelcome();
         player.takeGifts();
         player.claimWelcome();
         player.readNews();
         EXPECT_EQ(player.server.count("inbox/claim"), 1);
     }},
    {"RefreshFails",
     [](Addressee& player) {
         // The path covers the operations but not the inbox, so the claim succeeds while the new
         // balance cannot be fetched. The fault has no count and would last through the closing
         // landings without heal().
         player.server.fail("operation/", TestServer::gone());
         receiveAll(player);
         EXPECT_EQ(player.app.held("Coins"), player.coinsBefore);
         player.server.heal();
     }},
    {"SyncFails",
     [](Addressee& player) {
         player.server.fail("inbox/messages", TestServer::answer(500), 1);
         player.land();
         player.expectWorldIsFree();
         EXPECT_TRUE(player.app.log().has(Engine::Log::Info, "[PlayerComm] Message issue ErrorOther - "));
         receiveAll(player);
     }},
    {"SyncOfAnEarlierWorldEndsFirst",
     [](Addressee& player) {
         // Both answers take 4 seconds, and the second world follows the first by about one. The
         // first answer therefore arrives while the second world still waits for its own, and the
         // letters must nevertheless be shown once.
         player.server.fail("inbox/messages", TestServer::late(4), 2);
         player.land();
         player.app.run(1);
         receiveAll(player);
     }},
    {"LateSyncWaitsForTheOpenShop",
     [](Addressee& player) {
         player.server.fail("inbox/messages", TestServer::late(5), 1);
         player.land();
         player.expectWorldIsFree();
         player.app.openShop();
         // The mail arrives after 5 seconds, within these 6. The shop's title must still be on
         // top, and the letter comes once the shop is closed.
         player.app.run(6);
         EXPECT_TRUE(player.app.shows("Title"));
         player.app.closeShop();
         player.claimWelcome();
         player.takeGifts();
         player.readNews();
     }},
    {"LateSyncWaitsForASignIn",
     [](Addressee& player) {
         player.server.fail("inbox/messages", TestServer::late(5), 1);
         // The mail arrives after 5 seconds, while the account is still being linked until 8, and
         // the run of 10 seconds below covers both. The letter has to wait for the sign-in and for
         // the settings popup.
         player.server.fail("accounts/link", TestServer::late(8), 1);
         Engine::SignIn::setScript([](const std::string&) { return Engine::SignIn::Answer(); });
         player.land();
         player.expectWorldIsFree();
         player.app.tap(onScreen(player.app.find("HUD/Safe/Settings")));
         player.app.run(0.5f);
         player.app.answer("Panel/Rows/Account/Connect");
         player.app.answer("Panel/Networks/Facebook");
         player.app.run(10);
         player.app.waitFor<AccountLoginPopup>();
         player.app.answer("Panel/Continue");
         player.app.key(Engine::Key::Back); // the settings
         player.claimWelcome();
         EXPECT_EQ(Player::Instance()->AccountType(), AccountType::Facebook);
         player.takeGifts();
         player.readNews();
     }},
    {"ClosedByTheCrossAndTheBackKey", // which leaves the gifts where they are
     [](Addressee& player) {
         player.land();
         player.answer("Welcome to the case", "Close");
         player.letter();
         // For the news, closing is as good as reading: it does not come back. The welcome does,
         // because its gifts are unclaimed.
         player.app.key(Engine::Key::Back);
         player.expectWorldIsFree();
         player.land();
         player.claimWelcome();
         player.takeGifts();
     }},
    {"SecondLandingRun",
     [](Addressee& player) {
         player.land();
         player.letter();
         // Announces the world a second time while a letter is open, and below once more during
         // the claim. Neither may start a second round of letters, which the popup count in
         // answer() would reveal.
         Signals::Fire<GameEvents::WorldSceneReady>();
         player.claimWelcome();
         Signals::Fire<GameEvents::WorldSceneReady>();
         player.takeGifts();
         player.readNews();
     }},
    {"WorldIsLeftDuringTheClaim",
     [](Addressee& player) {
         player.server.fail("inbox/claim", TestServer::late(3), 1);
         player.land();
         player.claimWelcome();
         // The claim has gone out, but its answer is 3 seconds away when the world changes. The
         // new world begins with the news, and no popup for the gifts is awaited.
         player.land();
         player.readNews();
     }},
    {"AllPopupsAreClosedDuringTheClaim",
     [](Addressee& player) {
         player.server.fail("inbox/claim", TestServer::late(1), 1);
         player.land();
         player.claimWelcome();
         // The letter is closed from outside while its claim is under way. The round has to go on
         // with the news instead of waiting for the letter.
         PopupHost::CloseAll();
         player.readNews();
     }},
    {"AmongBrokenMessages",
     [](Addressee& player) {
         player.changeNextMail([](Mailbox& mailbox) {
             // A copy, since the list it comes from grows below. The eight letters added are the
             // welcome with one thing spoilt in each: three empty texts, a misnamed button, a gift
             // of amount 0, one without a type, one of an unknown type, and one that is claimed
             // already. All of them must be passed over.
             const Mail welcome = mailbox.direct.at(0);
             const auto another = [&](const char* name) -> auto& {
                 return elementOf(mailbox.direct.emplace_back(welcome), name);
             };
             for (const char* text : {"titleText", "bodyTitleText", "bodyText"}) another(text).value = "";
             another("buttonA").name = "buttonC";
             another("gift").amount = 0;
             another("gift").value = "";
             another("gift").value = "Unicorns";
             for (auto& element : mailbox.direct.emplace_back(welcome).elements) element.done = 1; // all claimed
         });
         receiveAll(player);
     }},
};

struct EveryDelivery : testing::TestWithParam<Delivery> {};

} // namespace

// The balances are compared exactly: a gift granted twice would give 300 coins and two hammers. No
// donation bundle may be left over either, as a later claim could still turn it into coins.
TEST_P(EveryDelivery, EndsAndBringsTheGiftsOnce) {
    Addressee player;
    GetParam().go(player);
    player.expectWorldIsFree();

    // One landing fetches a gift that is late, the next claims it. Neither shows mail that is read.
    for (int landing = 0; landing < 2; ++landing) {
        player.land();
        player.expectWorldIsFree();
    }
    player.app.flush();
    player.app.expectInSync();
    EXPECT_EQ(Player::Instance()->GetMetaGame()->GetBundles(ItemBundle::SourceType::Donation).Count(), 0);
    EXPECT_EQ(player.app.held("Coins"), player.coinsBefore + 150);
    EXPECT_EQ(player.app.held("PWR_Hammer"), player.hammersBefore + 1);
}

INSTANTIATE_TEST_SUITE_P(Inbox, EveryDelivery, testing::ValuesIn(Deliveries), testing::PrintToStringParamName());

TEST(Inbox, MailThatComesLateWaitsUntilTheActionIsRecorded) {
    // These options replace the default argument as a whole, so getsMail has to be named again.
    Addressee player({.hasStory = true, .getsMail = true});
    StoryReader reader(player.app);
    player.server.fail("inbox/messages", TestServer::late(10), 1);
    reader.standBefore(102, 1);
    reader.buy(102);
    // The mail arrives after 10 of these 12 seconds, while a dialogue is open, and has to wait.
    player.app.run(12);
    ASSERT_TRUE(StoryReader::dialogue());
    ASSERT_TRUE(PopupHost::Empty());

    // Each check also answers the dialogue, so polling is what moves the story on. It ends when
    // there is nothing left to answer and a letter is open, and by then the cutscene must be
    // recorded.
    const auto readsOn = [&] { return !reader.answer() && player.app.find<PlayerCommGenericPopup>(); };
    ASSERT_TRUE(runUntil(player.app, readsOn, 60, 0.1f));
    EXPECT_TRUE(Player::Instance()->State().WatchedCutscenes.Contains(102));
}

TEST(Inbox, ALetterShowsItsFirstThreeUnclaimedGiftsAndOneButton) {
    Addressee player;
    player.changeNextMail([](Mailbox& mailbox) {
        Mail& five = mailbox.direct.at(0);
        Mail one = five;
        five.elements.push_back({"gift", ElementType::Reward, "Coins", 4});
        five.elements.push_back({"gift", ElementType::Reward, "Unicorns", 5});
        elementOf(five, "gift").done = 1;
        for (auto& element : one.elements) element.done = element.value != "Coins";
        // Has to come last, because five refers into this list and growing it may move the
        // letters. The letter added here is shown first. Its coins are its one unclaimed gift, so
        // the second place on the sheet stays empty.
        mailbox.direct.push_back(one);
    });
    player.land();
    player.letter();
    EXPECT_EQ(player.text("Counter"), "1/3");
    EXPECT_EQ(player.text("Sheet/Gifts/First/Amount"), "150");
    EXPECT_EQ(player.text("Buttons/Claim/Text"), "Unpack");
    for (const char* hidden : {"Sheet/Gifts/Second", "Sheet/Body/Picture", "Buttons/A", "Buttons/B"}) {
        EXPECT_FALSE(player.shows(hidden)) << hidden;
    }

    // The place is taken once, since the letter is gone after the first tap. The counter below
    // reads 2/3 and not 3/3, so the other two taps have closed nothing.
    const Vector2 close = onScreen(below(player.letter(), "Panel/Close"));
    for (int tap = 0; tap < 3; ++tap) player.app.tapHastily(close); // a hasty finger does not reach the next letter
    player.letter();
    EXPECT_EQ(player.text("Counter"), "2/3");
    // The first gift is claimed and two others of the letter come next, so the third place shows
    // the 4 coins added above.
    EXPECT_EQ(player.text("Sheet/Gifts/Third/Amount"), "4");
}

TEST(Inbox, ButtonsOpenThePageOrTheSurveyAndNothingElse) {
    Addressee player;
    player.changeNextMail([](Mailbox& mailbox) {
        mailbox.direct.clear();
        auto& news = mailbox.feeds.at(0).messages;
        // Three copies, shown from the last to the first. The untouched one opens the page, the
        // next the survey, and the one with a file address and an unknown colour opens nothing and
        // gets the plain button sprite.
        news.resize(3, Mail(news.at(0)));
        news[1].elements.push_back({"survey", ElementType::Survey, "https://example.org/survey"});
        elementOf(news[0], "buttonB").properties = {{"Action", "webpage"}, {"Url", "file:///etc"}, {"Color", "Plaid"}};
    });
    player.land();
    const auto colour = [&] { return below(player.letter(), "Panel/Buttons/B")->get<Engine::Image>()->sprite(); };
    for (const char* sprite : {"ButtonBlue", "ButtonBlue", "PopupButton"}) {
        EXPECT_EQ(colour()->name(), sprite);
        player.answer("Market nights and masks", "Buttons/B");
    }
    player.expectWorldIsFree();
    EXPECT_EQ(Engine::Browser::opened(),
              (std::vector<std::string>{std::string(TestServer::Address) + "/pages/events?locale=en",
                                        "https://example.org/survey"}));
    EXPECT_TRUE(player.app.log().has(Engine::Log::Error, "Only web pages"));
}

TEST(Inbox, ThePictureComesWhenItComesAndGoesWithItsLetter) {
    // What the server does with the picture, whether the letter opens with a spinner, and whether
    // there is a picture in the end. The spinner belongs to the two cases with a delay, the other
    // three are settled by the time the letter is looked at.
    const struct {
        TestServer::Fault fault;
        bool spins, arrives;
    } cases[] = {
        {{}, false, true},
        {TestServer::late(4), true, true},
        {TestServer::gone(), false, false},
        {{.arrives = false, .delay = 4}, true, false},
        {TestServer::answer(200, "no picture"), false, false},
    };
    Addressee player;
    const auto comeAgain = [](Mailbox& mailbox) { // although the player has closed the letter
        elementOf(mailbox.feeds.at(0).messages.at(0), "buttonA").properties["Action"] = "close_not_read";
    };
    for (const auto& [fault, spins, arrives] : cases) {
        player.changeNextMail(comeAgain);
        player.server.fail("TownNews.png", fault, 1);
        player.land();
        player.answer("Welcome to the case", "Close");
        const auto image = below(player.letter(), "Panel/Sheet/Body/Picture/Mat/Image")->get<Engine::Image>();
        EXPECT_EQ(player.shows("Sheet/Body/Picture/Mat/Spinner"), spins);
        if (spins) player.app.run(4);
        EXPECT_FALSE(player.shows("Sheet/Body/Picture/Mat/Spinner"));
        EXPECT_EQ(player.shows("Sheet/Body/Picture"), arrives);
        ASSERT_EQ(bool(image->sprite()), arrives);
        // Does not keep the texture alive but turns false when it is destroyed. So it can show
        // that the picture stays during the fade and is released with the letter.
        const auto texture = arrives ? image->sprite()->texture() : nullptr;
        tapAt(player.app, PopupHost::TopmostPopup(), "Panel/Close");
        EXPECT_EQ(bool(texture), arrives) << "the closed letter still fades";
        player.app.run(0.3f);
        EXPECT_FALSE(texture);
    }
    EXPECT_TRUE(player.app.log().has(Engine::Log::Error, "TownNews.png cannot be read"));

    player.server.fail("TownNews.png", TestServer::late(4), 1); // after its letter has gone
    player.land();
    player.answer("Welcome to the case", "Close");
    player.readNews();
    // Cleared after the letter has closed, so that the pictures of the rounds above do not count.
    // The answer that comes during the next 4 seconds must not be made into a texture.
    player.app.log().clear();
    player.app.run(4);
    EXPECT_FALSE(player.app.log().has(Engine::Log::Info, "Texture ready"));
}
