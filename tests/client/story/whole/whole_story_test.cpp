// From the intro to the end of the case, by touches and against the server. Without LONG_TESTS, into chapter 2.
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_popup.h"
#include "client/support/story_reader.h"
#include "client/support/synced_app.h"
#include "client/world/action_hotspot_hud.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <map>

using namespace Dunmere;
using namespace Highfold;

namespace {

// Only the pointer is tested, so any value turns the long run on, even "0" or an empty one. Unset,
// the pointer is null and the short run is taken.
const bool IsToldToTheEnd = std::getenv("LONG_TESTS");

struct WayThroughStory {
    bool isImpatient; // skips, takes forks in the other order, and begins actions from the journal
    // Counted in actions bought: 6 restarts after the sixth, the twelfth and so on, 1 after each
    // of them.
    int restartsEvery;
};

class WholeStory : public testing::TestWithParam<WayThroughStory> {
protected:
    static constexpr int StarsGiven = 150;

    WholeStory() { start(); }
    static StoryManager& story() { return Player::Instance()->StoryManager(); }

    // Starts the game, or starts it again as if the player had closed it. The server, the folder
    // and the percentages belong to the fixture and stay, so progress has to come back from them.
    void start() {
        // The reader is built on the app, so it goes first; otherwise it would refer to an app
        // that is gone.
        reader.reset();
        app.reset();
        // Each start lies ten minutes further on: the first passes 0 seconds, the second 600, the
        // third 1200.
        app.emplace(server, GameOptions{.hasStory = true, .data = folder.path(), .secondsLater = 600.0 * starts++});
        reader.emplace(*app);
        // The hook belongs to the reader, and each start makes a new one, so it is set again here.
        reader->beforeStep = [this] { readBar(); };
    }
    void watch() { reader->watch(GetParam().isImpatient ? StoryReader::Pace::Skips : StoryReader::Pace::Reads); }

    // Watches what comes before the first level, wins the level, and watches what follows. A
    // failed ASSERT leaves only this function, so the caller wraps the call in
    // ASSERT_NO_FATAL_FAILURE.
    void playIntro() {
        watch();
        ASSERT_TRUE(SceneManager::IsIn<GameScene>());
        app->win();
        // Taps the same spot about twice a second until the level scene has given way. The loop
        // has no limit of its own.
        while (SceneManager::IsIn<GameScene>()) {
            app->tap({667, 375});
            app->run(0.5f);
        }
        watch();
    }

    // Takes the long way to an action: the journal, the card with this id, and then the card that
    // the hotspot's HUD shows. The first Buy only leads to the HUD; the story has to play after
    // the second.
    void buyInJournal(int actionId) {
        tapAt(*app, app->find<JournalButton>(), "Body/Button");
        const auto cards = app->waitFor<JournalPopup>()->getAllInChildren<CutsceneActionHotspotView>();
        const auto card = std::ranges::find(cards, actionId, [](const auto& one) { return one->ActionData()->Id(); });
        ASSERT_NE(card, cards.end());
        tapAt(*app, *card, "Card/Buy");
        app->run(0.8f);
        ASSERT_TRUE(app->find<ActionHotspotHUD>());
        tapAt(*app, app->find<ActionHotspotHUD>(), "ActionCard(Clone)/Card/Buy");
        ASSERT_TRUE(runUntil(*app, StoryReader::isPlaying, 10));
    }

    // Runs before the reader's steps and checks that a chapter's bar does not fall, also across
    // restarts. Without a bar on the screen there is nothing to check.
    void readBar() {
        const auto bar = app->find<ChapterProgressView>();
        if (!bar) return;
        const int percent = std::stoi(textAt(bar, "Percent"));
        // A chapter met for the first time starts at 0, as the map creates its entry here.
        int& highest = percentOfChapter[story().GetLastWatchedCutsceneAction()->Chapter->ChapterNumber()];
        EXPECT_GE(percent, highest);
        // Stored even if it fell: after 60, a bar at 40 fails once, and later steps are compared
        // with 40.
        highest = percent;
    }

    // The hotspots, and where the camera and the people are.
    std::string scene() {
        const auto controller = CutsceneController::Instance();
        std::string text = controller->ActiveFlow()->ActionData()->CutsceneName();
        const auto add = [&text](const std::string& name, Vector3 place) {
            // Only x counts, rounded to tenths: 1.234 becomes 12. Smaller shifts do not make two
            // scenes differ.
            text += ", " + name + " at " + std::to_string(std::lround(place.x * 10));
        };
        add("camera", controller->CutsceneCamera()->transform()->position());
        for (const auto& hotspot : controller->VisibleHotspots())
            add(hotspot->name(), hotspot->transform()->position());
        for (const auto& person : Engine::findAllTagged(CutsceneController::CHARACTER_TAG))
            add(person->name(), person->transform()->position());
        return text;
    }

    // Text and stars are noted first, because start() destroys the app they are read from. The
    // texts are compared whole, so the order of the hotspots and people counts too.
    void expectSameAfterRestart() {
        const std::string before = scene();
        const auto stars = app->held(ConsumableType::Stars);
        start();
        app->run(1);
        EXPECT_EQ(scene(), before);
        EXPECT_EQ(app->held(ConsumableType::Stars), stars);
    }

    void expectEndOfStory() {
        const auto controller = CutsceneController::Instance();
        // The hotspot stands in the cutscene's world, so its place goes through the cutscene
        // camera to become a point to tap.
        const Vector3 hotspot = controller->GetCurrentActionHotspot()->transform()->position();
        app->tap(Vector2(controller->CutsceneCamera()->worldToScreen(hotspot)));
        app->waitFor<EndOfStoryContentPopup>();
        app->key(Engine::Key::Back);
        app->run(1);
    }

    // Members are destroyed from the last to the first, so the reader and the app go before the
    // folder and the server they use. Keep this order.
    TestServer server{true};
    const TestFolder folder;
    std::optional<SyncedApp> app;
    std::optional<StoryReader> reader;
    int starts = 0;
    std::map<int, int> percentOfChapter;
};

// The short run has a patient reader who hardly restarts and an impatient one who restarts after
// every sixth action. The long run has both kinds of player, each with rare restarts and with one
// after every action.
INSTANTIATE_TEST_SUITE_P(
    Way, WholeStory,
    testing::ValuesIn(IsToldToTheEnd ? std::vector<WayThroughStory>{{false, 99}, {true, 99}, {false, 1}, {true, 1}}
                                     : std::vector<WayThroughStory>{{false, 99}, {true, 6}}));

TEST_P(WholeStory, CostsItsStarsAndFillsTheJournal) {
    ASSERT_NO_FATAL_FAILURE(playIntro());
    app->hold(ConsumableType::Stars, StarsGiven);

    const int chapters = IsToldToTheEnd ? 5 : 1, lastOffer = IsToldToTheEnd ? 518 : 202;
    // Ends when the last offer is the only one left, and leaves it unbought. If another action is
    // offered beside it, the loop goes on.
    for (int count = 1; reader->offeredActions() != std::vector{lastOffer}; ++count) {
        const std::vector<int> offered = reader->offeredActions();
        ASSERT_FALSE(offered.empty());
        // With several on offer, the patient player takes the first and the impatient one the
        // last, so the two go through the forks in different orders.
        const int id = GetParam().isImpatient ? offered.back() : offered.front();
        SCOPED_TRACE("action " + std::to_string(id));
        ASSERT_FALSE(story().IsActionCompleted(id));
        GetParam().isImpatient ? buyInJournal(id) : reader->buy(id);
        // A fatal failure in a helper returns only from that helper, so the test has to stop
        // itself here.
        ASSERT_FALSE(HasFailure());
        watch();
        if (count % GetParam().restartsEvery == 0) expectSameAfterRestart();
    }

    // Of the 150 stars, 38 are left in the long run and 140 in the short one.
    EXPECT_EQ(StarsGiven - app->held(ConsumableType::Stars), IsToldToTheEnd ? 112 : 10);
    // A chapter whose bar was not seen reads as 0 here and fails.
    for (int chapter = 1; chapter <= chapters; ++chapter) EXPECT_EQ(percentOfChapter[chapter], 100) << chapter;
    // The id without its last digit is compared with the number of chapters: 23 gives 2, so it
    // must be collected in the long run and must not be in the short one.
    for (const auto& item : story().AllItems())
        EXPECT_EQ(StoryManager::IsItemCollected(item->Id()), item->Id() / 10 <= chapters) << item->name();
    // Two items and six more for each chapter: 8 in the short run, 32 in the long one.
    EXPECT_EQ(story().CollectedItems().size(), 2 + 6 * chapters);
    app->flush();
    app->expectInSync();
    if (IsToldToTheEnd) expectEndOfStory();
    app->untilLevel();
}

} // namespace
