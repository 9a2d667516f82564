/*
 * Tests which adverts the ads service shows and what the game holds back for them. AdsApp puts two
 * level ranges into the client config and sets the service up again; its comeToWorld enters the
 * world as if a level had just ended. The adverts device underneath keeps its availability, its
 * script and its list of shown placements from one step to the next, so a test counts from where
 * the list stood, and a later case undoes what an earlier one set. The last two tests turn to
 * sessions and to the set of placements.
 */
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/ads/ads.h"
#include "client/support/synced_app.h"
#include "client/world/world_scene.h"
#include "engine/device/adverts.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Engine::Adverts;

namespace {

constexpr const char* Video = "RewardVideo.default";

// A game with two ranges that overlap, in an order that is not that of their names.
struct AdsApp : SyncedApp {
    explicit AdsApp(TestServer& server) : SyncedApp(server) {
        // The ranges have to be in the config before Init, which makes placements of them. Both
        // ends belong to a range: Sooner covers 2 and 3, Later covers 3 and 4.
        auto& ranges = config().clientConfig.ads.emplace().levelCompletedAdLevelRanges;
        ranges["Sooner"] = {2, 3};
        ranges["Later"] = {3, 4};
        Ads::Instance()->Init();
        step();
    }

    void comeToWorld(LevelEndReason reason) {
        const auto data = std::make_shared<WorldScene::Data>();
        data->levelEndReason = reason;
        SceneManager::LoadScene<WorldScene>(data, {.showSpinner = false});
        step();
        untilSceneStands(*this);
        run(0.5f);
    }
};

// Joins the names without a separator, so two adverts where one is expected give a text that
// matches neither name.
std::string shownPlacements(std::size_t from = 0) {
    std::string names;
    for (std::size_t i = from; i < Adverts::shown().size(); ++i) names += Adverts::shown()[i].placement;
    return names;
}

} // namespace

TEST(Ads, OneComesAfterAWinInItsRangeAndTheWorldWaitsForIt) {
    TestServer server;
    AdsApp app(server);
    using enum LevelEndReason;
    // Progress must not fall from row to row, since the loop can only win further levels. At 3
    // both ranges fit and Sooner alone is shown, though Later comes first by name; at 1 and 5
    // neither fits. A level failed or left brings no advert even within a range.
    const struct {
        int progress;
        LevelEndReason reason;
        bool hasAdverts;
        std::string shown;
    } arrivals[] = {{1, Completed, true, ""},      {2, Completed, true, "Sooner"}, {2, Failed, true, ""},
                    {2, Exited, true, ""},         {2, Completed, false, ""},      {3, Completed, true, "Sooner"},
                    {4, Completed, true, "Later"}, {5, Completed, true, ""}};
    bool isWorldReady = false;
    Signals::Register<GameEvents::WorldSceneReady>([&] { isWorldReady = true; });
    for (const auto& arrival : arrivals) {
        SCOPED_TRACE(&arrival - arrivals);
        while (Player::Instance()->SagaProgress() < arrival.progress) app.winAtOnce();
        Adverts::setAvailable(arrival.hasAdverts);
        const std::size_t before = Adverts::shown().size();
        isWorldReady = false;
        app.comeToWorld(arrival.reason);
        // Stops at whichever comes first, the advert or the ready world. With an advert up, the
        // world must still be waiting a second later and go on once it is closed.
        ASSERT_TRUE(runUntil(app, [&] { return isWorldReady || Ads::Instance()->IsShowingAd(); }));
        if (!arrival.shown.empty()) {
            app.run(1);
            EXPECT_FALSE(isWorldReady);
            app.tapOn("Advert/Close");
        }
        ASSERT_TRUE(runUntil(
            app, [&] { return isWorldReady; }, 2));
        EXPECT_FALSE(Ads::Instance()->IsShowingAd());
        EXPECT_EQ(shownPlacements(before), arrival.shown);
    }
}

TEST(Ads, TheWorldGoesOnWhenEveryOneIsRefused) {
    TestServer server;
    AdsApp app(server);
    // Three wins lead to where the two ranges overlap, so both placements are tried and each logs
    // its own refusal.
    for (int i = 0; i < 3; ++i) app.winAtOnce();
    // An advert that is already up makes the device refuse further ones.
    Adverts::show({"Somebody else's"}, [](Adverts::Result) {});
    app.comeToWorld(LevelEndReason::Completed);
    untilWorldShowsPlayButton(app);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Showing Ad placement Sooner failed"));
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Showing Ad placement Later failed"));
}

TEST(Ads, AVideoEndsInOneAnswerAndHoldsNothingBack) {
    TestServer server;
    AdsApp app(server);
    const auto ads = Ads::Instance();
    // Returns a function and does not set the script at once, because a row's preparation must
    // take effect when its turn comes and not while the table is being built.
    const auto ending = [](Adverts::Result result) {
        return [result] { Adverts::setScript([result](const auto&) { return result; }); };
    };
    const std::tuple<const char*, std::function<void()>, std::string> videos[] = {
        {"watched", ending(Adverts::Result::Watched), "reward"},
        {"closed", ending(Adverts::Result::Closed), "none"},
        {"failed", ending(Adverts::Result::Failed), "none"},
        {"not ready", [] { Adverts::setAvailable(false); }, "none"},
        {"refused",
         [] {
             // The row before has made adverts unavailable and the first three have left a script,
             // so both are undone here. The refusal then comes from the foreign advert alone.
             Adverts::setAvailable(true);
             Adverts::setScript(nullptr);
             Adverts::show({"Somebody else's"}, [](Adverts::Result) {});
         },
         "none"}};
    for (const auto& [name, prepare, expected] : videos) {
        SCOPED_TRACE(name);
        prepare();
        app.run(0.1f);
        std::string answers;
        // A reward's id has the 36 characters of a UUID in text form. An id of another length is
        // added as it is, so that the failure shows it.
        const auto reward = [&](const std::string& id) { answers += id.size() == 36 ? "reward" : id; };
        ASSERT_TRUE(ads->ShowVideoReward(Video, reward, [&] { answers += "none"; }));
        // The answer may come during the call itself or later, so the expectation follows the
        // answers: waiting, and skipping the resume checks, last exactly as long as there is none.
        // Answers are appended, so a second one would show up as "nonenone" below.
        EXPECT_EQ(ads->IsWaitingForVideoReward(), answers.empty());
        EXPECT_EQ(VelcorLoginSystem::Instance()->SkipsResumeChecks(), answers.empty());
        app.run(0.5f);
        EXPECT_EQ(answers, expected);
        EXPECT_FALSE(ads->IsWaitingForVideoReward());
        EXPECT_FALSE(VelcorLoginSystem::Instance()->SkipsResumeChecks());
    }
    EXPECT_FALSE(ads->Show(Video));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Reward video should not be shown this way"));
    EXPECT_FALSE(ads->ShowVideoReward("Sooner", nullptr, nullptr));
}

TEST(Ads, AreThereForEachSession) {
    TestServer server;
    // Keeps the first login from succeeding, so the app starts without a session and the video
    // cannot be ready yet.
    server.fail("", TestServer::gone());
    SyncedApp app(server);
    const auto isVideoReady = [] { return Ads::Instance()->IsReady(Video); };
    EXPECT_FALSE(isVideoReady());
    server.heal();
    EXPECT_TRUE(runUntil(app, isVideoReady, 20)) << "after a late login";
    app.run(3); // the asset update asks this session too
    const auto session = SessionManager::Instance();
    // Restoring the player begins a new session. Readiness is lost at once and has to come back
    // for it, without another Init by the test.
    session->RestorePlayer(session->GetRefreshToken(), [](auto) {});
    EXPECT_FALSE(isVideoReady());
    EXPECT_TRUE(runUntil(app, isVideoReady, 1)) << "after a failed connection of an account";
}

TEST(Ads, EachNameIsRegisteredOnceAndNoneWithoutConsent) {
    TestServer server;
    AdsApp app(server);
    const auto ads = Ads::Instance();
    app.config().clientConfig.ads->levelCompletedAdLevelRanges["MainMenuPopup.default"] = {9, 9};
    ads->Init();
    std::string names;
    for (const auto& placement : ads->Placements()) names += placement->Name() + " ";
    // The four are the video, Sooner, Later and MainMenuPopup.default; the interstitials are those
    // without the video. The second Init doubles none of them, and the range that claims the
    // existing name is logged and dropped.
    EXPECT_EQ(ads->Placements().size(), 4) << names;
    EXPECT_EQ(ads->Interstitials().size(), 3);
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "taken: MainMenuPopup.default"));

    ads->DestroySingleton();
    // The step lets the old instance go, so that Instance() below makes a new one, which finds the
    // consent withdrawn.
    app.step();
    Player::Instance()->LocalData().isConsentGiven = false;
    Ads::Instance()->Init();
    EXPECT_TRUE(Ads::Instance()->Placements().empty());
    EXPECT_FALSE(Ads::Instance()->Show("MainMenuPopup.default"));
}
