// Two fingers, double presses, the back key, pauses and restarts at any moment of the story.
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/support/career_app.h"
#include "client/support/story_reader.h"
#include "client/support/wild_player.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/hud/meta_hud.h"
#include "engine/device/screen.h"
#include "support/test_folder.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;
using Kesmar::UI::PopupHost;

namespace {

// The variable only has to be set: any value, even 0, turns the long runs on.
const bool IsHastyForLong = std::getenv("LONG_TESTS");

class HastyStory : public testing::TestWithParam<int> {
protected:
    // The whole balance is checked against this number at the end of each round: stars held must
    // equal 150 less the cost of all completed actions.
    static constexpr int StarsGiven = 150;

    static StoryManager& story() { return Player::Instance()->StoryManager(); }

    // Starts the program again on the same folder, so the saved progress carries over. The wild
    // player is built on the app and therefore goes first and returns last. Each start lies two
    // hours after the one before, and gets its own seed: parameter 2 yields 2000, 2001 and so on.
    void start() {
        wild.reset();
        app.reset();
        app.emplace(GameOptions{.hasStory = true, .data = folder.path(), .secondsLater = 7200.0 * starts});
        wild.emplace(*app, unsigned(GetParam() * 1000 + starts++));
    }

    // Where a player who is after the story would tap, or anything else that can be pressed.
    Vector2 anyTarget() {
        const auto controller = CutsceneController::Instance();
        // There is no controller outside the world, and the list is then empty.
        const auto hotspots = controller ? controller->VisibleHotspots() : std::vector<CutsceneController::Hotspot>();
        const auto card = app->find<ActionHotspotHUD>();
        const auto buy = card ? card->transform()->child("ActionCard(Clone)/Card/Buy") : nullptr;
        // One time in three it is any button at all. Otherwise the order matters: an open card
        // offers its buy button, then a visible hotspot is chosen, and with neither the tap goes
        // to the middle of the screen.
        if (wild->below(3) == 0) return wild->anyButton();
        if (buy) return onScreen(buy->object());
        if (hotspots.empty()) return Engine::Screen::size() / 2;
        const auto hotspot = hotspots[std::size_t(wild->below(int(hotspots.size())))];
        return Vector2(controller->CutsceneCamera()->worldToScreen(hotspot->transform()->position()));
    }
    Vector2 anyPlaceOfTheHud() { // whether it shows or not
        const Vector2 places[] = {{1200, 70}, {70, 70}, {1280, 700}, {1230, 700}, {420, 705}, {170, 705}};
        return places[wild->below(int(std::size(places)))];
    }

    void hurry() {
        const Vector2 target = anyTarget();
        // Eight of the twelve numbers have a case of their own; the other four, a third of all
        // calls, end in a plain tap on the target.
        switch (wild->below(12)) {
        case 0:
            return wild->hurry();
        case 1:
            return wild->tapTogether(target, target);
        case 2:
            return wild->tapTogether(target, wild->below(2) ? anyTarget() : anyPlaceOfTheHud());
        case 3:
            return wild->tapTogether(wild->anyButton(), target);
        case 4:
            return wild->tap(anyPlaceOfTheHud(), 0);
        case 5:
            return app->key(Engine::Key::Back);
        case 6: // a finger goes down now, and comes up much later
            // Finger 1 stays down while later calls go on with other antics, until case 7 lifts
            // it.
            return wild->press(wild->below(2) ? target : wild->anyButton(), 1);
        case 7:
            wild->release(1);
            // Three times in four it ends here; otherwise the app is paused and resumed at once.
            if (wild->below(4)) return;
            app->pause(true);
            return app->pause(false);
        default:
            wild->tap(target, 0);
        }
    }

    static bool isInLevel() { return SceneManager::IsIn<GameScene>(); }
    // At rest means in the world with no scene change, popup, playing cutscene, action card or
    // progress panel, and with at least one action on offer.
    bool isWorldAtRest() {
        if (isInLevel() || SceneManager::Instance()->IsChangingScene() || !PopupHost::Empty()) return false;
        if (StoryReader::isPlaying() || app->find<ActionHotspotHUD>() || app->find<ChapterProgressView>()) return false;
        return CutsceneController::Instance() && !StoryReader::offeredActions().empty();
    }
    std::string state() {
        const auto popup = PopupHost::TopmostPopup();
        std::string text = "after action " + std::to_string(story().GetLastWatchedActionId()) + " with popup " +
                           (popup ? popup->name() : "none") + ", signals";
        const auto signals = app->signals();
        // Prints the last 25 signals. Taking the maximum first keeps the unsigned subtraction from
        // wrapping: 10 signals start at 0, 40 start at 15.
        for (std::size_t i = std::max<std::size_t>(signals.size(), 25) - 25; i < signals.size(); ++i)
            text += " " + signals[i];
        return text;
    }

    // The player calms down, and does only what is asked.
    void expectWorldComesBack() {
        wild->liftFingers();
        // Rest must last for ten steps in a row, a full second, because a popup may follow shortly
        // after a quiet moment. Any disturbance sets the count back to 0.
        for (int tenth = 0, atRest = 0; atRest < 10; ++tenth) {
            // 1500 steps are 150 seconds. The assertion leaves only this function, so the caller
            // has to check for a fatal failure itself.
            ASSERT_LT(tenth, 1500) << "The world does not come back " << state();
            atRest = isWorldAtRest() ? atRest + 1 : 0;
            if (SceneManager::Instance()->IsChangingScene()) {
                untilSceneStands(*app);
            } else if (isInLevel() && PopupHost::Empty()) {
                leaveLevel();
            } else if (!StoryReader(*app).answer() && (!PopupHost::Empty() || app->find<ActionHotspotHUD>())) {
                // Back is pressed only when the story reader has found nothing to answer while a
                // popup or an action card is still open.
                app->key(Engine::Key::Back);
            }
            app->step(0.1f);
        }
        ASSERT_TRUE(app->find<PlayButton>()) << state();
        ASSERT_TRUE(app->find<PlayButton>()->IsOnScreen()) << state();

        // Rebuilds the expected balance and the list of open actions from the completed ones
        // alone, so a star lost or an action paid for twice shows up here.
        std::int64_t stars = StarsGiven;
        std::vector<int> open;
        for (const auto& action : story().AllActions()) {
            if (story().IsActionCompleted(action)) {
                stars -= action->Cost().amount;
                EXPECT_TRUE(Player::Instance()->State().WatchedCutscenes.Contains(action->Id())) << state();
                EXPECT_TRUE(!action->Lead() || StoryManager::IsItemCollected(action->Lead()->Id())) << state();
            } else if (!action->AutoPlay() && story().ParentActionsCompleted(action)) {
                // Actions that play by themselves are not offered for sale and stay out of the
                // list. The comparison below includes the order.
                open.push_back(action->Id());
            }
        }
        EXPECT_EQ(StoryReader::offeredActions(), open) << state();
        EXPECT_EQ(app->held(ConsumableType::Stars), stars) << state();
        EXPECT_EQ(MainHud::Instance()->Stars()->Value(), stars) << state();
        EXPECT_EQ(MainHud::Instance()->Coin()->Value(), app->held(ConsumableType::Coins)) << state();
    }

    void leaveLevel() {
        app->hold(ConsumableType::Energy, 5);
        // Makes a move and waits for the next turn before leaving, then waits until the level
        // scene is gone.
        app->makeMove();
        app->untilTurn();
        app->leave();
        ASSERT_TRUE(runUntil(*app, [] { return !isInLevel(); }));
    }

    const TestFolder folder;
    std::optional<CareerApp> app;
    std::optional<WildPlayer> wild;
    int starts = 0;
};
// One seed in a normal run, 40 in a long one.
INSTANTIATE_TEST_SUITE_P(Seed, HastyStory, testing::Range(0, IsHastyForLong ? 40 : 1));

TEST_P(HastyStory, LeavesTheWayToTheWorldAndToALevel) {
    start();
    app->hold(ConsumableType::Stars, StarsGiven);
    Player::Instance()->Save();
    for (int round = 0; round < (IsHastyForLong ? 30 : 6); ++round) {
        SCOPED_TRACE("round " + std::to_string(round));
        // Between 10 and 129 antics, cut short as soon as a level opens.
        for (int antics = 10 + wild->below(120); antics > 0 && !isInLevel(); --antics) {
            hurry();
            // Two waits in three are short, below 8; the others reach up to 49, so that taps also
            // fall into later parts of a sequence.
            wild->wait(wild->below(3) ? wild->below(8) : wild->below(50));
        }
        // One round in six restarts in the middle of whatever is going on; the checks then apply
        // to what was saved.
        if (wild->below(6) == 0) start();
        ASSERT_NO_FATAL_FAILURE(expectWorldComesBack());
        // The accounting uses expectations that do not stop the test, so this ends it at the first
        // broken round, before later ones build on a wrong state.
        if (HasFailure()) return;
    }
    // After all the rounds it must still be possible to reach a level.
    app->untilLevel();
}

} // namespace
