/*
 * Runs tutorials made up by the tests on a level that stands at the player's turn, and checks what
 * a step takes from the game and that all of it comes back. A test builds items with step, wraps
 * them with make and hands them to FTUE with trigger or show. It then lets time pass, compares
 * held() with what it expects, ends the step and calls expectAllGivenBack. Shown steps are counted
 * by their signals in the app, which add up over a whole test.
 */
#include "base/fields.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/story/cutscene/typewriter.h"
#include "client/support/pupil.h"
#include "client/support/reports.h"
#include "client/support/set_field.h"
#include "client/support/world_app.h"
#include "client/world/level_tutorials/ftue.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

using Close = ClientConfiguration::CloseTrigger;
using Panel = ClientConfiguration::FTUEBlueprint;
using Target = ClientConfiguration::IndicationTarget;
using Item = FTUETutorial::Item;
using Action = FTUE::UIAction;

// What a step holds.
struct Held {
    // A default Held has nothing set, and this is the state to which the game must return after a
    // tutorial.
    bool blocker = false, backKey = false, clock = false, turn = false, action = false, panel = false;
    // Compares all six fields, so something held without need fails as surely as something
    // missing.
    bool operator==(const Held&) const = default;
};
// Makes the fields known to toJson by name, and PrintTo is what gtest calls when a comparison
// fails. The message then shows names and values instead of raw bytes.
BOOST_DESCRIBE_STRUCT(Held, (), (blocker, backKey, clock, turn, action, panel))
void PrintTo(const Held& held, std::ostream* out) { *out << Base::toJson(held); }

// A level at the player's turn, in which a test shows tutorials of its own.
class LessonSteps : public testing::Test {
protected:
    // Waits for the player's turn, so that whatever is held later comes from the tutorial and not
    // from the start of the level.
    LessonSteps() {
        app.load("Splash");
        app.run(0.5f);
        app.open("saga/02", 1);
        app.untilTurn();
    }

    static Item step(Close trigger, Panel panel = Panel::Tutorial) {
        return {.tutorialBlueprint = panel, .text = "LESSONS/firstSwap", .closeTrigger = trigger};
    }
    // The counter gives each tutorial of a test a name of its own: Lesson1, Lesson2 and so on.
    Ref<FTUETutorial> make(GenericList<Item> items) {
        const auto tutorial = Engine::makeAsset<FTUETutorial>("Lesson" + std::to_string(++m_made));
        tutorial->Load({.items = std::move(items)});
        return tutorial;
    }
    // Goes straight to Trigger with a config that has nothing but the tutorial, so no level or
    // move has to be reached first.
    static void trigger(Ref<FTUETutorial> tutorial) {
        FTUE::Instance()->Trigger(std::make_shared<FTUEData::FTUEConfig>(FTUEData::FTUEConfig{.tutorial = tutorial}));
    }
    void show(Ref<FTUETutorial> tutorial) { // until its first text is typed
        trigger(tutorial);
        app.run(2.5f);
    }
    void tapScreen() {
        app.tap({667, 400});
        app.step();
    }
    // Reads the state from the places where the game keeps it. The panel is looked for among
    // inactive objects too, so a card that is merely hidden still counts as held. Action::None is
    // refused only while a step asks for a certain action.
    Held held() {
        return {.blocker = FTUE::Instance()->BlockInput(),
                .backKey = Kesmar::Managers::InputManager::Instance()->DisableBackButton,
                .clock = GameTimeManager::GameClock()->IsPaused(),
                .turn = FTUE::IsBlocking(),
                .action = !FTUE::IsAllowedAction(Action::None),
                .panel = bool(FTUE::Instance()->Root()->getInChildren<Tutorial>(Engine::See::All))};
    }
    // Half a second lets the card and the shade go before everything is compared.
    void expectAllGivenBack() {
        app.run(0.5f);
        EXPECT_EQ(held(), Held());
        EXPECT_FALSE(FTUE::IsRunning());
        EXPECT_FALSE(FTUE::Instance()->IsDimmerVisible());
    }
    int stepsShown() { return int(std::ranges::count(app.signals(), "Tutorial.TutorialItemShown")); }

    LevelApp app;

private:
    int m_made = 0;
};

} // namespace

// Goes through 7 triggers with 3 ends each, 21 rounds in one level. A step ends by its own
// trigger, by Skip or by Clear, and each way must give back the same things.
TEST_F(LessonSteps, EachWaitsForItsOwnTriggerAndGivesAllBack) {
    const auto move = [&] {
        const auto hint = app.engine().GetSuggestedMove(false);
        GameScene::Instance()->GameStateManager()->Move(hint->source, hint->target);
    };
    const auto openPopup = [] { PopupHost::Show<MessagePopup>("LESSONS/skip"); };
    // The order matters: the row for PopupOpened leaves its popup open, and the row for
    // PopupClosed closes that one. With the other two ends close isn't called, so no popup is
    // opened at all.
    const struct {
        Close trigger;
        Held during;
        std::function<void()> close;
    } cases[] = {
        {Close::Tap, {.blocker = true, .clock = true, .turn = true}, [&] { tapScreen(); }},
        {Close::Gameplay, {}, move},
        {Close::PopupOpened, {}, openPopup},
        {Close::PopupClosed, {}, [] { PopupHost::TopmostPopup()->Close(); }},
        {Close::Action, {.turn = true, .action = true}, [] { EXPECT_TRUE(FTUE::TryAction(Action::Pause)); }},
        {Close::SceneChange, {.clock = true, .turn = true}, [] { Signals::Fire<GameEvents::SceneChanged>(); }},
        {Close::SceneStarted, {.turn = true}, [] { Signals::Fire<GameEvents::SceneStarted>(); }},
    };
    enum class End { Trigger, Skip, Clear };
    for (const End end : {End::Trigger, End::Skip, End::Clear}) {
        // A copy, because two fields of the expectation are filled in below and the table serves
        // all three ends.
        for (auto each : cases) {
            SCOPED_TRACE(std::string(Base::enumName(each.trigger)) + ", end " + std::to_string(int(end)));
            Item item = step(each.trigger);
            item.pauseGame = each.during.clock;
            // Set for all triggers, though only Close::Action may hold the action. The others must
            // leave it alone.
            item.forcedAction = Action::Pause;
            item.indicationTarget = Target::MovesBar;
            const int stepsBefore = stepsShown();
            // For Skip and Clear a second, equal step waits behind the first. They have to drop it
            // too, which the count of one more step shown proves.
            trigger(make(end == End::Trigger ? GenericList<Item>{item} : GenericList<Item>{item, item}));
            EXPECT_TRUE(held().blocker) << "while the card comes";
            app.run(2.5f);
            // Held in every round once the card stands, which is why the table leaves them out.
            each.during.backKey = each.during.panel = true;
            EXPECT_EQ(held(), each.during);

            if (end == End::Trigger) each.close();
            if (end == End::Skip) FTUE::Instance()->Skip();
            if (end == End::Clear) FTUE::Clear();
            app.run(0.5f);
            expectAllGivenBack();
            EXPECT_EQ(stepsShown(), stepsBefore + 1);
            // The move makes the board fall, and the next round needs the player's turn again.
            // While the popup for the next row is open, there is no waiting for it.
            if (PopupHost::Empty()) app.untilTurn();
        }
    }
}

TEST_F(LessonSteps, TheTapThatEndsTheTypingLeavesTheCardOpen) {
    const auto tutorial = make({step(Close::Tap)});
    // Made before the tutorial starts and kept to the end, so that it can take in what is reported
    // in between.
    const Reports reports;
    setField(tutorial, "m_isSkippable", true);
    trigger(tutorial);
    app.run(0.5f);
    const auto typewriter = app.find<Typewriter>();
    // The text must still be typing after 0.5 s, or the first tap would close the card and prove
    // nothing.
    ASSERT_TRUE(typewriter->IsAnimating());
    tapScreen();
    EXPECT_FALSE(typewriter->IsAnimating());
    app.run(1);
    EXPECT_TRUE(FTUE::IsRunning());
    tapScreen();
    expectAllGivenBack();
    // One tap would have done for the one step, so the second is an extra of 100 percent.
    EXPECT_EQ(reports.of("tutorial_extra_clicks", {"extra_click_percentage"}), "100") << "two taps for one step";
}

TEST_F(LessonSteps, APopupHidesThemAndHasTheTapsAndTheBackKeyForItself) {
    const auto tutorial = make({step(Close::Tap), step(Close::Tap)});
    setField(tutorial, "m_isSkippable", true);
    show(tutorial);
    FTUE::Hide("Popup");
    // Hidden twice under the same name and restored once below: names are remembered, not counted.
    FTUE::Hide("Popup");
    EXPECT_FALSE(app.find<Tutorial>());
    EXPECT_FALSE(FTUE::Instance()->InputBlocker()->isActive());
    EXPECT_FALSE(held().backKey);
    // This tap belongs to the popup. If it reached the hidden card, the second step would be shown
    // and the count below would be 2.
    tapScreen();
    FTUE::Restore("Popup");
    EXPECT_TRUE(held().backKey);
    app.run(1);
    EXPECT_EQ(stepsShown(), 1);
    tapAt(app, FTUE::Instance(), "Controls/Safe/Skip");
    expectAllGivenBack();
    EXPECT_EQ(stepsShown(), 1);
}

TEST_F(LessonSteps, OneWithoutATemplateEndsItsTutorialAndThoseThatWait) {
    // No template has the number 99. The step also asks for a pause and an action, which must not
    // stay behind when it fails.
    Item broken = step(Close::Action, Panel(99));
    broken.pauseGame = true;
    broken.forcedAction = Action::Pause;
    trigger(make({broken, step(Close::Tap)}));
    trigger(make({step(Close::Tap)}));
    expectAllGivenBack();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing tutorial blueprint: "));
    // The failed step still counts as shown. Neither the one after it nor the waiting tutorial may
    // come.
    EXPECT_EQ(stepsShown(), 1);
}

TEST_F(LessonSteps, TutorialsTakeTurnsAndAreShownOnce) {
    const auto first = make({step(Close::Tap)}), second = make({step(Close::Tap, Panel::Choice)});
    // Three are triggered, but the second is a repeat of the first, so two steps are shown in all,
    // the choice only after the first card is closed.
    for (const auto& tutorial : {first, first, second}) trigger(tutorial);
    app.run(2.5f);
    EXPECT_EQ(stepsShown(), 1);
    tapScreen();
    app.run(2.5f);
    // A tap beside the answers, which would close a card of the Tap kind but not this one.
    app.tap({5, 700});
    app.run(0.5f);
    EXPECT_TRUE(FTUE::IsRunning()) << "only an answer closes a choice";
    EXPECT_TRUE(followLesson(app));
    expectAllGivenBack();
    EXPECT_EQ(stepsShown(), 2);
}

TEST_F(LessonSteps, AnActionThatNobodyCanTakeIsGivenUp) {
    for (const Action action : {Action::ActivateDisco, Action::ActivateHammer}) { // no button, and one switched off
        Item item = step(Close::Action);
        // The step points at the button of its forced action. With no button that can be pressed
        // it would wait for ever, so it must end by itself within the time that show runs.
        item.indicationTarget = Target::Action;
        item.forcedAction = action;
        show(make({item}));
        expectAllGivenBack();
    }
}
