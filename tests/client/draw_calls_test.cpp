// A weak phone draws some 60 calls a frame without a stutter. These are the screens that need the most.
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/journal_button.h"
#include "client/support/shop_app.h"
#include "client/support/story_reader.h"
#include "engine/drawing/gpu/gpu.h"

#include <gtest/gtest.h>

namespace Dunmere {

// Sets the engine's counter to 0 before each step and reads it after, so the worst single frame
// decides and not the average. One second makes about 20 frames of 0.05 seconds.
static void expectFewCalls(Engine::TestApp& app, const char* screen, float seconds) {
    // A reference, since the drawing counts up the original; a copy would stay at 0.
    int& calls = Engine::Gpu::current()->batches().calls;
    int most = 0;
    for (float time = 0; time < seconds; time += 0.05f) {
        calls = 0;
        app.step(0.05f);
        most = std::max(most, calls);
    }
    EXPECT_LE(most, 60) << screen;
}

static GameOptions drawnSmall() { return {.drawing = Engine::Drawing::InMemory, .screen = {400, 225}}; }

TEST(DrawCalls, AreFewInTheStoryTheJournalAndALevel) {
    GameOptions options = drawnSmall();
    options.hasStory = true;
    SplashApp app(options);
    runUntil(app, splashOffersPlay, 30, 0.1f);
    CareerApp::standBefore("saga/41");
    StoryReader reader(app);
    reader.standBefore(209, 6);
    // Gives the player the leads of the actions before 209, as if he had played up to there.
    // Actions without a lead are passed over.
    for (const auto& action : Player::Instance()->StoryManager().AllActions()) {
        if (action->Id() < 209 && action->Lead()) Player::Instance()->State().CollectedItems.Add(action->Lead()->Id());
    }
    expectFewCalls(app, "The world with the story", 1);
    tapAt(app, app.find<Highfold::JournalButton>(), "Body/Button");
    expectFewCalls(app, "The journal", 1);
    app.key(Engine::Key::Back);
    // The journal has to be closed before the button of the world is pressed.
    runUntil(
        app, [] { return Kesmar::UI::PopupHost::Empty(); }, 5, 0.1f);

    pressPlayInWorld(app);
    expectFewCalls(app, "The start popup", 1);
    tapAt(app, Kesmar::UI::PopupHost::TopmostPopup(), "Panel/Play");
    // Long enough to take in the whole opening, as only the highest frame counts.
    expectFewCalls(app, "A level that opens", 8);
    const Point bomb{4, 4}; // between two line cleaners
    // Both taps go to the same cell.
    for (int tap = 0; tap < 2; ++tap) app.tap(LevelApp::on(bomb));
    expectFewCalls(app, "A cascade", 3);
}

TEST(DrawCalls, AreFewInTheShop) {
    TestServer server;
    ShopApp app(server, drawnSmall());
    app.openShop();
    expectFewCalls(app, "The shop", 1);
    // The front page was measured above; this opens the longer list.
    app.touch("Front/MoreDeals");
    expectFewCalls(app, "All of its products", 1);
}

} // namespace Dunmere
