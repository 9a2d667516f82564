/*
 * Checks what happens when the scene of a cutscene cannot be loaded, and under which conditions a
 * load goes ahead. Failures are provoked by writing a scene name that does not exist into the
 * shared story configuration, and the error popup is then answered with yes or no. The tests look
 * at the stars, the offered actions and the log to see whether the story has moved on, been taken
 * back or been left alone. The rest covers loading with a silent server, beside another scene and
 * without a world.
 */
#include "client/data/player.h"
#include "client/online/sync/network_error_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_popup.h"
#include "client/support/story_app.h"
#include "client/support/story_reader.h"
#include "client/support/test_server.h"
#include "client/world/world_scene.h"
#include "core/meta/config/master_configuration.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Highfold::CutsceneController;

namespace {

// Returns a reference into the configuration, the scene name of its last mapping, so assigning to
// the result changes what the running game will load next.
std::string& sceneOfTheMill() {
    auto& mappings = CareerApp::config().storyConfig.sceneMappings;
    return mappings[mappings.Count() - 1].engineSceneName;
}

// The player takes the way to the mill, whose scene is missing this once.
Ref<NetworkErrorPopup> failAtTheMill(StoryApp& app) {
    // Starts with 5 stars, the number that the tests of both answers count from.
    app.standAfter(6, 5);
    sceneOfTheMill() = "Nowhere";
    StoryReader(app).buy(7);
    runUntil(app, [] { return bool(Engine::find<NetworkErrorPopup>()); });
    app.run(0.5f);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Nowhere"));
    Engine::destroyNow(CutsceneController::Instance()->object()); // this game has it without a load
    // Names a scene that exists before the popup is answered, so a second try can succeed.
    sceneOfTheMill() = "Empty";
    return app.find<NetworkErrorPopup>();
}

TEST(CutsceneLoad, ThatFailedCanBeTriedAgain) {
    StoryApp app;
    tapAt(app, failAtTheMill(app), "Panel/Question/Yes");
    StoryReader(app).watch();
    EXPECT_EQ(StoryReader::offeredActions(), std::vector{9});
    // The purchase is paid once, not again for the second try: 5 stars less the 2 it costs.
    EXPECT_EQ(app.held(ConsumableType::Stars), 3);
}

TEST(CutsceneLoad, ThatFailedCanBeTakenBackAtNoCost) {
    StoryApp app;
    tapAt(app, failAtTheMill(app), "Panel/Question/No");
    StoryReader(app).watch();
    // With "No" the action is on offer again and the 5 stars are back.
    EXPECT_EQ(StoryReader::offeredActions(), std::vector{7});
    EXPECT_EQ(app.held(ConsumableType::Stars), 5);
}

TEST(CutsceneLoad, ThatIsGivenUpInsideAChapterLeavesTheLevelsAndIsTriedAtTheNextVisit) {
    CareerApp app(GameOptions{.hasStory = true});
    StoryReader(app).standBefore(103, 0);
    // A copy, taken before the loop spoils the names. It is put back further down, when the next
    // visit is meant to succeed.
    const auto mappings = app.config().storyConfig.sceneMappings;
    for (auto& mapping : app.config().storyConfig.sceneMappings) mapping.engineSceneName = "Nowhere";
    SceneManager::LoadScene<WorldScene>();
    ASSERT_TRUE(runUntil(app, [] { return bool(Engine::find<NetworkErrorPopup>()); }));
    app.run(0.5f);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Nowhere"));
    tapAt(app, app.find<NetworkErrorPopup>(), "Panel/Question/No");
    untilWorldShowsPlayButton(app);
    tapAt(app, app.find<Highfold::JournalButton>(), "Body/Button");
    const auto journal = app.waitFor<Highfold::JournalPopup>();
    // The journal still has its title and picture although the scene of the chapter could not be
    // loaded.
    EXPECT_EQ(textAt(journal, "Panel/Episode/Info"), "Episode 1: The Lifeboat Silver");
    EXPECT_TRUE(below(journal, "Panel/Episode/Picture")->get<Engine::Image>()->sprite());
    app.answer("Panel/Close");
    app.untilLevel();

    app.config().storyConfig.sceneMappings = mappings;
    // Plays a move and leaves the level, which brings the player back to the world. With the names
    // restored, the scene is then loaded without being asked for and 103 is on offer.
    app.makeMove();
    app.untilTurn();
    app.leave();
    untilWorldShowsPlayButton(app);
    EXPECT_EQ(StoryReader::offeredActions(), std::vector{103});
}

TEST(CutsceneLoad, ThatHasFailedLeavesTheTitleAloneWhenTheSessionRestarts) {
    StoryApp app;
    failAtTheMill(app);
    Player::Instance()->RestartSession(AccountAction::None);
    ASSERT_TRUE(runUntil(app, splashOffersPlay));
    // Keeps watching for three more seconds, so that something left over from the failed load
    // would have time to disturb the title.
    app.run(3);
    EXPECT_TRUE(splashOffersPlay());
}

TEST(CutsceneLoad, OfWhatIsOnTheDeviceWaitsForNoServer) {
    // Declared before the app, which holds a pointer to it and so has to be destroyed first.
    TestServer server;
    WorldApp app({.hasStory = true, .server = &server});
    StoryReader(app).skipTo(102);
    server.fail("", TestServer::silent());
    SceneManager::LoadScene<WorldScene>();
    // Lets the change of scene get under way. Before that, the controller of the old world could
    // already satisfy `isOpen`.
    app.step();
    const auto isOpen = [] { return CutsceneController::Instance() && !SceneManager::Instance()->IsChangingScene(); };
    EXPECT_TRUE(runUntil(app, isOpen, 10, 0.05f));
}

TEST(CutsceneLoad, IsRefusedBesideAnotherScene) {
    StoryApp app;
    app.standAfter(1, 0);
    // The house scene is already open here, so a second load has to be turned down with an error
    // and must not begin to play.
    CutsceneController::Instance()->ActiveFlow()->LoadCutscene(WorldScene::Instance()->CutscenePlayer());
    app.run(0.5f);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Aborted attempt to load multiple cutscenes: cutscene_house"));
    EXPECT_FALSE(app.log().has(Engine::Log::Info, "BeginPlay"));
}

TEST(CutsceneLoad, PlaysItsActionWithoutAWorld) {
    WorldApp app(GameOptions{.hasStory = true});
    // Taken while the world's controller is still there, since loading "Empty" replaces the scene.
    // The flow then works with a player on a bare object, and the controller asked for at the end
    // is the one that this load brought.
    const auto flow = CutsceneController::Instance()->ActiveFlow();
    app.load("Empty");
    flow->LoadCutscene(Engine::make("Player")->add<Highfold::CutscenePlayer>());
    app.run(1);
    EXPECT_EQ(CutsceneController::Instance()->get<Engine::Director>()->state(), Engine::Director::State::Playing);
}

} // namespace
