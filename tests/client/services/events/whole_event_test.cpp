// An event from its start to its end, by touches and against the real server.
#include "base/fields.h"
#include "client/data/player.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_badge.h"
#include "client/services/events/event_controller_logic.h"
#include "client/services/events/event_signals.h"
#include "client/services/events/single_player_event_popup.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/support/set_field.h"
#include "client/support/synced_app.h"
#include "client/world/world_scene.h"
#include "core/meta/operations/session_operations.h"
#include "engine/interface/canvas.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <map>

using namespace Dunmere;
using namespace Highfold::Events;
using Kesmar::UI::PopupHost;

namespace {

using Lines = std::vector<std::string>;

// The fields carry the names of the JSON keys. An operation that has no score or index keeps the
// -1, which tells an absent number from a real 0.
struct SentEventOperation {
    int id = 0, score = -1, index = -1;
    std::string type, eventId;
};
struct SentEventRequest {
    std::vector<SentEventOperation> operations;
};
// Base::fromJson learns the members from these lists, so a new field must be added here as well.
BOOST_DESCRIBE_STRUCT(SentEventOperation, (), (id, score, index, type, eventId))
BOOST_DESCRIBE_STRUCT(SentEventRequest, (), (operations))

// Such as "Claim MaskedBall 0", in order. One that was sent twice counts once, as on the server.
Lines eventOperationsSentTo(const TestServer& server) {
    const std::string prefix = "SinglePlayer";
    std::map<int, std::string> byId;
    for (const TestServer::Seen& request : server.requests()) {
        if (request.body.find(prefix) == std::string::npos) continue;
        for (const SentEventOperation& sent : Base::fromJson<SentEventRequest>(request.body).operations) {
            if (!sent.type.starts_with(prefix)) continue;
            // The bare type "SinglePlayer" reports points; in the others the rest of the name
            // tells what was done, as in "SinglePlayerClaim".
            const std::string what = sent.type == prefix ? "Points" : sent.type.substr(prefix.size());
            // Takes whichever of the two was sent. If both are -1, as for a Join, the line gets no
            // number.
            const int number = std::max(sent.score, sent.index);
            byId[sent.id] = what + " " + sent.eventId.substr(0, sent.eventId.find('-')) +
                            (number < 0 ? "" : " " + std::to_string(number));
        }
    }
    Lines lines;
    for (const auto& [id, line] : byId) lines.push_back(line);
    return lines;
}

// So that few levels reach the tiers, which lie at 30, 75, 135, 210 and 300.
void payPerLevel(TestServer& server, int points) {
    server.fail("", TestServer::changed([points](Engine::WebAnswer& answer) {
                    // The raw text of the answer is changed, so this works only while the server
                    // writes this key with exactly this value and a comma after it. Otherwise the
                    // usual 10 points stay.
                    const std::string usual = R"("levelEarnings":10,)";
                    // The search goes on one character past the last match, so it would end even
                    // if points were 10 and the new text equalled the old.
                    for (auto at = answer.body.find(usual); at != std::string::npos;
                         at = answer.body.find(usual, at + 1)) {
                        answer.body.replace(at, usual.size(), R"("levelEarnings":)" + std::to_string(points) + ",");
                    }
                }));
}

// On the tests' date the masked ball has 14 hours left; the night market follows.
class EventGoer : public SyncedApp {
public:
    explicit EventGoer(TestServer& server, GameOptions options = {}) : SyncedApp(server, std::move(options)) {
        // The daily reward and the mail would come first at each landing.
        Signals::Register<EventViewCreated>([](Ref<IEventView>) {
            // The view may be created before there is a landing loop, and then there is nothing to
            // replace.
            const auto loop = Engine::find<LandingLoop>();
            if (!loop) return;
            // Leaves the events as the only thing that lands. The field is found by its name, so
            // renaming it in LandingLoop must be followed here.
            setField(loop, "m_landingList", std::vector<Ref<Engine::Object>>{events()});
            PopupHost::CloseAll(); // what the run's first landing has opened
        });
    }

    // Reloads the world even when the level is already reached, because each call is meant to set
    // off a landing. Levels won at once bring the event no points: the lists of sent operations
    // have no Points line for them.
    void arriveBefore(int level) {
        while (Player::Instance()->CurrentLevelNumber() < level) winAtOnce();
        flush();
        SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
        untilSceneStands(*this);
    }

    bool showsToast() { return find("HUD/Safe/Toast/Body")->get<Engine::CanvasGroup>()->alpha > 0.5f; }

    // Closes what comes, until the world is at rest and the landing has ended. Tells what it has closed.
    Lines collect(bool answersArrive = true) {
        // Repeated requests keep answers coming in while popups are open and rewards are paid,
        // which must not disturb the landing. Without answersArrive the routine is not started.
        const Engine::Routine asking = askTheServerAgainAndAgain();
        if (answersArrive) Engine::start(Player::Instance(), asking);
        if (PopupHost::IsOpen<LevelCompletedPopup>()) answer("Tap");
        Lines seen;
        int quiet = 0;
        // At rest means 15 steps of 0.1 seconds in a row without a popup or a landing. The limit
        // of 900 steps ends the loop if that does not come, and the check below reports it.
        for (int steps = 0; quiet < 15 && steps < 900; ++steps) {
            step(0.1f);
            // A scene change neither counts as quiet nor starts the count again.
            if (SceneManager::Instance()->IsChangingScene()) continue;
            const bool isInWorld = SceneManager::IsIn<WorldScene>();
            quiet = isInWorld && PopupHost::Empty() && !events()->Logic().IsLanding() ? quiet + 1 : 0;
            if (PopupHost::IsOpen<Highfold::ChapterCompletedPopup>()) {
                // Tells a tier that is paid at the end of the level from one that is paid only
                // after the return to the world.
                seen.push_back(isInWorld ? "tier in the world" : "tier");
            } else if (PopupHost::IsOpen<SinglePlayerEventPopup>()) {
                seen.push_back(textAt(PopupHost::TopmostPopup(), "Panel/Banner/Title"));
            } else {
                // With no popup of the event open, no back key may be sent, since it would act on
                // whatever is there instead.
                continue;
            }
            run(0.5f);
            key(Engine::Key::Back);
            run(0.5f);
        }
        EXPECT_EQ(quiet, 15) << "The world does not come to rest";
        asking.stop();
        // The comparison with the server comes after the flush, so that operations still waiting
        // on the client do not count as a difference.
        flush();
        expectInSync();
        return seen;
    }

private:
    // Has no end of its own; collect must stop it.
    static Engine::Routine askTheServerAgainAndAgain() {
        while (true) {
            Player::Instance()
                ->GetMetaGame()
                ->OperationManager()
                .Apply<Core::GameShared::PlayerStateRequestOperation>();
            ClientOperationManager::Instance()->Flush();
            co_yield Engine::Seconds(0.45);
        }
    }
};

} // namespace

TEST(WholeEvent, EachTierIsPaidOnceFromTheIntroductionToTheGrandPrize) {
    TestServer server;
    payPerLevel(server, 100);
    const TestFolder running, killed;
    {
        EventGoer app(server, {.data = running.path()});
        app.arriveBefore(9);
        EXPECT_EQ(app.collect(), Lines{});
        EXPECT_FALSE(app.find<MetaEventBadge>());

        app.arriveBefore(11);
        app.waitFor<SinglePlayerEventPopup>();
        app.answer("Panel/Play");
        app.play();
        EXPECT_TRUE(runUntil(
            app, [&] { return app.showsToast(); }, 3));
        // The toast names only the bonus for a first attempt. After giving up, the next attempt
        // has no bonus and so no toast.
        EXPECT_EQ(app.find("HUD/Safe/Toast/Body/Tag/Value")->get<Engine::SdfText>()->text(), "+5");
        app.run(5.5f);
        EXPECT_FALSE(app.showsToast());

        // The same button is pressed twice: the first press shows what would be lost, the second
        // confirms it. Playing again must then bring no toast.
        const auto giveUp = [&](const char* button) {
            app.answer(button);
            EXPECT_EQ(textAt(PopupHost::TopmostPopup(), "Panel/Card/Progress/Score"), "0/30");
            app.answer(button);
            app.play();
            EXPECT_FALSE(runUntil(
                app, [&] { return app.showsToast(); }, 3));
        };
        app.pressPause();
        giveUp("Panel/Leave");
        app.useUpMoves();
        app.answer("Panel/GiveUp");
        EXPECT_EQ(textAt(PopupHost::TopmostPopup(), "Panel/Card/Tokens/Count"), "x100");
        giveUp("Panel/GiveUp");

        const std::int64_t hammers = app.held("PWR_Hammer"), gloves = app.held("PWR_Glove");
        app.win();
        // 100 points pass the prices 30 and 75 but not 135, so two tiers are paid.
        EXPECT_EQ(app.collect(), (Lines{"tier", "tier"}));
        EXPECT_EQ(app.held("PWR_Hammer"), hammers + 1);
        EXPECT_EQ(app.held("PWR_Glove"), gloves + 1);

        app.untilLevel();
        // A first attempt now, so 105 more points make 205. That reaches the tier at 135, which is
        // still unpaid when the folder is copied.
        app.win();
        // It is killed at the popup of the win.
        std::filesystem::copy(running.path(), killed.path(), std::filesystem::copy_options::recursive);
        server.fail("operation/", TestServer::gone()); // what this run does from here on has not happened
    }
    server.heal();
    // Set again because heal has put the server back to its usual answers.
    payPerLevel(server, 100);
    {
        EventGoer app(server, {.data = killed.path(), .secondsLater = 900});
        app.arriveBefore(13);
        EXPECT_EQ(app.collect(), Lines{"tier in the world"});
        EXPECT_TRUE(Player::IsEnergyInfinite());

        app.untilLevel();
        app.win();
        const std::int64_t coins = app.held("Coins");
        // The third win makes 310 points, past 210 and 300, so the last two tiers come together
        // and the event is complete.
        EXPECT_EQ(app.collect(), (Lines{"tier", "tier"}));
        EXPECT_EQ(app.held("Coins"), coins + 600);
        EXPECT_TRUE(Player::IsConsumableInfinite("BST_Disco"));
        EXPECT_FALSE(app.find<MetaEventBadge>());
    }
    EventGoer app(server, {.data = killed.path(), .secondsLater = 1800});
    app.arriveBefore(14);
    EXPECT_EQ(app.collect(), Lines{});
    // The list spans all three runs. Each of the five tiers is claimed once, although the game was
    // killed between the win that reached tier 2 and its claim.
    EXPECT_EQ(eventOperationsSentTo(server),
              (Lines{"Join MaskedBall", "Points MaskedBall 100", "Claim MaskedBall 0", "Claim MaskedBall 1",
                     "Points MaskedBall 105", "Claim MaskedBall 2", "Points MaskedBall 105", "Claim MaskedBall 3",
                     "Claim MaskedBall 4", "End MaskedBall"}));
}

TEST(WholeEvent, OneThatEndsDuringALevelStillPaysForIt) {
    for (const bool answersArrive : {false, true}) {
        SCOPED_TRACE(answersArrive);
        TestServer server;
        payPerLevel(server, 30);
        EventGoer app(server);
        app.arriveBefore(11);
        EXPECT_EQ(app.collect(), Lines{"Masked Ball"});
        app.untilLevel();
        // The ball has 14 hours left, so it ends while the level is being played. The 35 points of
        // the win must still count and pay the tier at 30.
        app.passTime(15 * 3600);
        app.win();
        EXPECT_EQ(app.collect(answersArrive), (Lines{"tier", "Night Market"}));

        EXPECT_EQ(eventOperationsSentTo(server), (Lines{"Join MaskedBall", "Points MaskedBall 35", "Claim MaskedBall 0",
                                                        "End MaskedBall", "Join NightMarket"}));
    }
}

TEST(WholeEvent, AGameThatIsClosedAtItsLastResultGetsTheTierOnAnotherDay) {
    TestServer server;
    payPerLevel(server, 30);
    const TestFolder folder;
    {
        EventGoer app(server, {.data = folder.path()});
        app.arriveBefore(11);
        EXPECT_EQ(app.collect(), Lines{"Masked Ball"});
        app.untilLevel();
        app.win();
    }
    // Long after the end of the ball the tier is still paid, and before anything new is
    // introduced.
    EventGoer app(server, {.data = folder.path(), .secondsLater = 5 * 24 * 3600});
    app.arriveBefore(12);
    EXPECT_EQ(app.collect(), (Lines{"tier in the world", "Masked Ball"}));
    app.arriveBefore(13);
    EXPECT_EQ(app.collect(), Lines{});
    // The ball is joined a second time after the claim. The lines leave out what follows the '-'
    // in an id, so different runs of the ball look alike here.
    EXPECT_EQ(eventOperationsSentTo(server), (Lines{"Join MaskedBall", "Points MaskedBall 35", "Claim MaskedBall 0",
                                                    "Join MaskedBall", "End MaskedBall"}));
}

// The tablet knows nothing of the phone's last level, finds no reward due and ends the event.
TEST(WholeEvent, AnotherDeviceThatEndsItTakesNoTierAway) {
    for (const bool isTaken : {true, false}) {
        SCOPED_TRACE(isTaken ? "taken on the phone" : "not yet taken");
        TestServer server;
        payPerLevel(server, 30);
        const TestFolder phone, tablet;
        std::int64_t hammers = 0;
        {
            EventGoer app(server, {.data = phone.path()});
            app.arriveBefore(11);
            EXPECT_EQ(app.collect(), Lines{"Masked Ball"});
            hammers = app.held("PWR_Hammer");
            // The tablet's save is the phone's from just before the last level, so it has joined
            // the ball but has no points.
            std::filesystem::copy(phone.path(), tablet.path(), std::filesystem::copy_options::recursive);
            app.untilLevel();
            app.win();
            // Here the phone shows and pays the tier before it is closed. In the other round it
            // stops at the result, with the tier still due.
            if (isTaken) {
                app.answer("Stage/Next");
                app.waitFor<Highfold::ChapterCompletedPopup>();
                app.key(Engine::Key::Back);
                app.play();
                EXPECT_EQ(app.held("PWR_Hammer"), hammers + 1);
            }
        }
        {
            // After 15 hours the ball is over, so the tablet goes straight on to the night market
            // without a tier.
            EventGoer app(server, {.data = tablet.path(), .secondsLater = 15 * 3600});
            app.arriveBefore(11);
            EXPECT_EQ(app.collect(), Lines{"Night Market"});
            EXPECT_EQ(app.held("PWR_Hammer"), hammers);
        }
        EventGoer app(server, {.data = phone.path(), .secondsLater = 16 * 3600});
        app.arriveBefore(12);
        // The phone still pays what it owes, but not twice: in both rounds it ends with exactly
        // one hammer more.
        EXPECT_EQ(app.collect(), isTaken ? Lines{} : Lines{"tier in the world"});
        app.arriveBefore(13);
        EXPECT_EQ(app.collect(), Lines{});
        EXPECT_EQ(app.held("PWR_Hammer"), hammers + 1);
        EXPECT_EQ(Player::Instance()->GameEventState().GameEventStates->Count(), 1) << "only the present event is left";
    }
}

TEST(WholeEvent, ASaveThatWaitsForItsLoginIsLeftAlone) {
    TestServer server;
    EventGoer app(server);
    const auto player = Player::Instance();
    const std::string account = player->SaveFileUserId();
    player->RestartSession(AccountAction::None);
    ASSERT_TRUE(runUntil(app, splashOffersPlay));
    // Loading another save and then this one again leaves the player with events but no meta game.
    // The two assertions make sure that this state was really reached.
    player->Load("another");
    player->Load(account);
    ASSERT_FALSE(player->HasMetaGame());
    ASSERT_FALSE(player->SinglePlayerEvents().empty());

    // 160 steps of 0.2 seconds make 32 seconds. A look at the events in that time must not try to
    // end or claim anything, which would leave errors in the log.
    for (int frame = 0; frame < 160; ++frame) app.step(0.2f); // longer than the events take to look again
    EXPECT_EQ(app.log().texts(Engine::Log::Error), Lines{});
    EXPECT_EQ(app.log().texts(Engine::Log::Exception), Lines{});
}
