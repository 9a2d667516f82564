/*
 * Takes the pictures for the readme: the title, the journal, a story dialogue and a level in play.
 * Each test brings an app that draws in memory to a fixed place in the game, lets it run until the
 * scene has settled or is in motion, and writes a JPEG to docs/pictures. They are skipped unless
 * an environment variable asks for them.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/journal_button.h"
#include "client/support/career_app.h"
#include "client/support/story_reader.h"
#include "engine/content/files.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace Dunmere {

namespace {

class ReadmePictures : public testing::Test {
protected:
    void SetUp() override {
        // Only whether the variable exists counts, not its value. Skipping in SetUp keeps the test
        // body from running.
        if (!std::getenv("README_PICTURES")) GTEST_SKIP() << "README_PICTURES=1 ./check Readme takes them anew";
    }
    static void wait(LevelApp& app, float seconds) {
        // The condition is never met, so the whole time passes, in steps of 0.1 s.
        runUntil(
            app, [] { return false; }, seconds, 0.1f);
    }
    static void take(LevelApp& app, const std::string& name) {
        ASSERT_TRUE(Engine::Files::write("docs/pictures/" + name + ".jpg", app.picture()->jpeg(88)));
    }
};

} // namespace

TEST_F(ReadmePictures, Title) {
    SplashApp app({.drawing = Engine::Drawing::InMemory});
    wait(app, 5);
    take(app, "title");
}

TEST_F(ReadmePictures, StoryAndJournal) {
    SplashApp app({.drawing = Engine::Drawing::InMemory, .hasStory = true});
    runUntil(app, splashOffersPlay, 30, 0.1f);
    CareerApp::standBefore(21);
    StoryReader reader(app);
    reader.standBefore(209, 6);
    for (const auto& action : Player::Instance()->StoryManager().AllActions()) {
        // Gives the player the leads of the earlier actions, which standing before 209 is not
        // relied on to do.
        if (action->Id() < 209 && action->Lead()) Player::Instance()->State().CollectedItems.Add(action->Lead()->Id());
    }
    wait(app, 2);
    tapAt(app, app.find<Highfold::JournalButton>(), "Body/Button");
    wait(app, 1.5f);
    take(app, "journal");
    app.key(Engine::Key::Back);
    wait(app, 1.5f);

    reader.buy(209);
    runUntil(
        app, [] { return bool(StoryReader::dialogue()); }, 30, 0.1f);
    // Each line stays for a second before it is answered; the picture is of what follows the
    // second answer.
    for (int line = 0; line < 2; ++line) {
        wait(app, 1);
        reader.answer();
    }
    wait(app, 1);
    take(app, "story");
}

TEST_F(ReadmePictures, Level) {
    SplashApp app({.drawing = Engine::Drawing::InMemory, .hasStory = true});
    runUntil(app, splashOffersPlay, 30, 0.1f);
    CareerApp::standBefore("saga/41");
    StoryReader(app).standBefore(209, 0);
    enterLevelFromWorld(app);
    wait(app, 8);
    const Point booster{4, 4}; // a bomb between two line cleaners
    app.tap(LevelApp::on(booster));
    app.tap(LevelApp::on(booster));
    // Half a second in small steps, so that the picture shows the board in motion.
    for (int frame = 0; frame < 10; ++frame) app.step(0.05f);
    take(app, "level");
}

} // namespace Dunmere
