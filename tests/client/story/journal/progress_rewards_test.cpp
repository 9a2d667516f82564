/*
 * Buys story actions and follows the rewards that come with them, from the popup to the coins
 * held, the counter on the HUD and the stored index of the next step. The tests replace the reward
 * table with small ones whose amounts are easy to tell apart, then step the app while answering
 * popups until the world reports that it is ready. Others end the program in mid-sequence, watch
 * the percentage across a fork, or set up the reward popup directly.
 */
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/support/set_field.h"
#include "client/support/story_app.h"
#include "client/support/story_popups.h"
#include "client/support/story_reader.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/rewards/reward_item_view.h"
#include "core/meta/meta_game_host.h"
#include "engine/device/preferences.h"
#include "support/test_folder.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;
using Core::GameShared::RewardConfig;
using Engine::Preferences;
using Kesmar::UI::PopupHost;

namespace {

// Returns a reference into the configuration of the running app, so assigning to its lists changes
// what the next purchase pays.
RewardConfig& rewardTable() { return *CareerApp::config().clientConfig.progressRewards; }

// A step for each amount of coins; one without rewards for 0.
GenericList<Core::GameShared::ProgressReward> coinSteps(const std::vector<int>& amounts) {
    GenericList<Core::GameShared::ProgressReward> steps;
    for (const int amount : amounts) {
        Core::GameShared::ProgressReward step;
        if (amount > 0) step.rewards.Add({ConsumableType::Coins, amount});
        steps.Add(step);
    }
    return steps;
}

std::vector<std::string> amountsIn(Ref<ChapterCompletedPopup> popup) {
    std::vector<std::string> amounts;
    for (const auto& item : popup->getAllInChildren<RewardItemView>()) amounts.push_back(textAt(item, "Amount/Text"));
    return amounts;
}

// What a player sees from the purchase of an action until the world is ready again.
struct Seen {
    std::vector<std::string> popups; // "item", or the amount of a reward
    std::vector<int> percentages;
};

// Buys the action and then advances in tenths of a second, noting what is visible before answering
// it. The player must already stand where the action is offered and can be paid for.
Seen watch(StoryApp& app, int actionId) {
    Seen seen;
    app.tapHotspot(actionId);
    app.tapBuy();
    // Signals pile up over the life of the app, so finding the name is not enough. The count has
    // to grow beyond the one taken after the purchase.
    const auto timesReady = [&] { return std::ranges::count(app.signals(), "WorldSceneReady"); };
    Ref<Kesmar::UI::Popup> last;
    const auto before = timesReady();
    // Gives up after 300 steps, which is 30 seconds; the check behind the loop then reports the
    // timeout.
    for (int tenth = 0; tenth < 300 && timesReady() == before; ++tenth) {
        app.run(0.1f);
        if (const auto panel = app.find<ChapterProgressView>()) {
            seen.percentages.push_back(std::stoi(textAt(panel, "Percent")));
        }
        // A popup stays on top for several steps, so it is noted only when it differs from the
        // last one.
        if (const auto popup = PopupHost::TopmostPopup(); popup && popup != last) {
            const auto reward = Engine::as<ChapterCompletedPopup>(popup);
            seen.popups.push_back(reward ? amountsIn(reward).at(0) : "item");
            last = popup;
        }
        answerStoryPopup(app);
    }
    EXPECT_GT(timesReady(), before);
    return seen;
}

// The cases share one app, so without this an item found in an earlier case would still be held in
// the next.
void forgetItems() { Player::Instance()->GetMetaGame()->State().CollectedItems.Clear(); }

TEST(ProgressRewards, TheStepShownIsTheStepPaid) {
    struct Case {
        const char* what;
        bool isEntry;
        std::vector<int> table;
        int stored, paid, storedAfter;
    };
    // The stored index wraps around the table, also from below: 5 in a table of two becomes 1 and
    // pays 20, and -2 in a table of three becomes 1 and pays 20. The index saved is the one after
    // the step paid, back to 0 at the end. A step without rewards still moves it on; a table
    // without steps leaves it alone.
    const Case cases[] = {
        {"the first", false, {10, 20, 30}, 0, 10, 1},
        {"the last, then from the start", false, {10, 20, 30}, 2, 30, 0},
        {"the table has shrunk", false, {10, 20}, 5, 20, 0},
        {"a damaged index", false, {10, 20, 30}, -2, 20, 2},
        {"an empty step", false, {0, 20}, 0, 0, 1},
        {"no steps", false, {}, 1, 0, 1},
        {"an entry", true, {100, 200}, 1, 200, 0},
        {"an entry after its table has shrunk", true, {100, 200}, 2, 100, 1},
    };
    StoryApp app;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Leads and entries each keep their own index and table, so both must be chosen by the
        // same flag.
        const char* key = c.isEntry ? RewardConfig::RewardEntryIndexKey : RewardConfig::RewardLeadIndexKey;
        (c.isEntry ? rewardTable().entryReward : rewardTable().leadRewards) = coinSteps(c.table);
        Preferences::set(key, c.stored);
        forgetItems();
        // Action 2 brings a lead and action 6 an entry; the player stands right before the one
        // wanted, with one star to pay for it.
        app.standAfter(c.isEntry ? 5 : 1, 1);
        const auto coins = app.held(ConsumableType::Coins);

        std::vector<std::string> expected = {"item"};
        // When nothing is paid, no reward popup may open, so the item remains the only one seen.
        if (c.paid > 0) expected.push_back(std::to_string(c.paid));
        EXPECT_EQ(watch(app, c.isEntry ? 6 : 2).popups, expected);
        EXPECT_EQ(app.held(ConsumableType::Coins) - coins, c.paid);
        // The counter is compared as well as the balance, since it must have caught up with the
        // coins by the time the world is ready.
        EXPECT_EQ(app.find<MetaHUD>()->Coin()->Value(), coins + c.paid);
        EXPECT_EQ(Preferences::number(key), c.storedAfter);
        EXPECT_FALSE(app.find<ChapterProgressView>());
        EXPECT_FALSE(app.find("HUD/Reward")) << "the marker has stayed behind";
    }
}

TEST(ProgressRewards, ALastActionWithALeadBringsBothAndNoLevelStartsInBetween) {
    StoryApp app;
    auto& story = Player::Instance()->StoryManager();
    // Moves item 21 from action 2 to action 6, the last of its chapter. Clearing the old place
    // keeps the item from belonging to two actions.
    setField(story.FindCutsceneActionById(6), "m_lead", story.FindItemById(21));
    setField(story.FindCutsceneActionById(2), "m_lead", Ref<JournalItemData>());
    rewardTable().leadRewards = coinSteps({10});
    rewardTable().entryReward = coinSteps({100});
    app.standAfter(5, 1);
    const auto coins = app.held(ConsumableType::Coins);
    app.tapHotspot(6);
    app.tapBuy();
    app.waitFor<JournalItemPopup>();
    app.run(0.1f);
    app.answer("Panel/Close");
    EXPECT_EQ(amountsIn(app.waitFor<ChapterCompletedPopup>()), std::vector<std::string>{"10"});
    app.answer("Panel/Content/Ok");

    // Presses Play in every tenth of a second between the two popups, for at most ten seconds. The
    // loop has to end with the next item popup and not in a level.
    for (int tenth = 0; tenth < 100 && PopupHost::Empty(); ++tenth) {
        tapAt(app, app.find<MetaHUD>(), "Safe/Play/Body/Button");
        app.run(0.1f);
    }
    ASSERT_TRUE(PopupHost::IsOpen<JournalItemPopup>());
    app.untilSignal("WorldSceneReady");
    // 10 for the lead and 100 for the entry.
    EXPECT_EQ(app.held(ConsumableType::Coins) - coins, 110);
}

// Closed, it has paid already. After a crash the action is offered again.
TEST(ProgressRewards, AProgramThatEndsInsideTheSequenceLosesNoStarAndPaysOnce) {
    // The first folder sees the app close normally. The second receives a copy made while the app
    // is still running, which is what a crash at that moment would leave behind.
    const TestFolder closed, crashed;
    GameOptions options{.hasStory = true, .data = closed.path()};
    int actionId = 0;
    std::int64_t coins = 0, paid = 0;
    {
        CareerApp app(options);
        StoryReader reader(app);
        const auto actions = Player::Instance()->StoryManager().GetChapterData(1, 1)->Actions();
        // Takes the first action of the chapter that has a lead; the story must contain one, as
        // the result is used unchecked.
        actionId = (*std::ranges::find_if(actions, [](const auto& action) { return bool(action->Lead()); }))->Id();
        reader.standBefore(actionId, 1);
        coins = app.held(ConsumableType::Coins);
        paid = coins + rewardTable().leadRewards[0].rewards[0].amount;
        reader.buy(actionId);
        app.run(0.5f);
        reader.skip();
        app.waitFor<JournalItemPopup>();
        app.run(0.1f);
        app.answer("Panel/Close");
        app.waitFor<ChapterCompletedPopup>();
        app.answer("Panel/Close"); // the coins are in the air
        Player::Instance()->Save();
        // The copy must be made inside this block: leaving it destroys the app, and the closed
        // folder then holds the finished payment.
        std::filesystem::copy(closed.path(), crashed.path(), std::filesystem::copy_options::recursive);
    }
    {
        CareerApp app(options);
        // After a normal end the purchase stands complete: action done, star spent and coins paid,
        // though they never landed on screen.
        EXPECT_TRUE(Player::Instance()->StoryManager().IsActionCompleted(actionId));
        EXPECT_EQ(app.held(ConsumableType::Stars), 0);
        EXPECT_EQ(app.held(ConsumableType::Coins), paid);
    }
    options.data = crashed.path();
    CareerApp app(options);
    StoryReader reader(app);
    // In the copy neither side of the purchase has been saved, despite the Save just before it.
    // The star is still there, so buying again pays the reward once in total.
    EXPECT_EQ(app.held(ConsumableType::Stars), 1);
    EXPECT_EQ(app.held(ConsumableType::Coins), coins);
    reader.buy(actionId);
    reader.watch(StoryReader::Pace::Skips);
    EXPECT_EQ(app.held(ConsumableType::Stars), 0);
    EXPECT_EQ(app.held(ConsumableType::Coins), paid);
}

TEST(ProgressBar, OnlyRisesWhenAForkIsTakenInTheOtherOrder) {
    StoryApp app;
    app.standAfter(3, 5);
    std::vector<int> all, ends;
    for (const int action : {5, 4, 6}) {
        const Seen seen = watch(app, action);
        // The percentages of all three purchases go into one list, so the order check also catches
        // a drop between two of them.
        all.insert(all.end(), seen.percentages.begin(), seen.percentages.end());
        ends.push_back(all.back());
        app.run(0.6f);
    }
    EXPECT_TRUE(std::ranges::is_sorted(all)) << testing::PrintToString(all);
    // The values are sevenths, rounded: 3 / 7 gives 43, 6 / 7 gives 86 and 7 / 7 gives 100.
    EXPECT_EQ(ends, (std::vector{43, 86, 100}));
}

TEST(RewardPopupOfTheStory, MergesWhatComesTwiceAndHasAHeadingForEachUse) {
    CareerApp app;
    const ChapterCompletedPopup::Rewards rewards = {
        {ConsumableType::Coins, 50}, {ConsumableType::Stars, 2}, {ConsumableType::Coins, 100}};
    const auto shows = [](auto popup, const char* path) { return below(popup, path)->isActive(); };

    auto popup = PopupHost::Show<ChapterCompletedPopup>();
    popup->Setup(true, 3, rewards);
    // Both coin entries become one of 50 + 100 = 150, which takes the place of the first; the
    // stars follow.
    EXPECT_EQ(amountsIn(popup), (std::vector<std::string>{"150", "2"}));
    EXPECT_EQ(textAt(popup, "Panel/ChapterTitle"), "Chapter 3 complete");
    EXPECT_FALSE(shows(popup, "Panel/Title"));

    popup = PopupHost::Show<ChapterCompletedPopup>();
    popup->Setup("Prize", "The last one", true, rewards);
    EXPECT_EQ(textAt(popup, "Panel/Title"), "Prize");
    EXPECT_TRUE(shows(popup, "Panel/Content/Tray/FinalPrize"));
    EXPECT_FALSE(shows(popup, "Panel/ChapterTitle"));
}

TEST(RewardPopupOfTheInbox, CannotBeClosedWhileItWaitsForTheServer) {
    CareerApp app;
    const auto popup = PopupHost::Show<ChapterCompletedPopup>();
    popup->Loading();
    app.run(0.5f);
    app.answer("Panel/Close");
    // The reference tests false once its popup is gone, so this shows that the close button had no
    // effect during loading.
    ASSERT_TRUE(popup);
    EXPECT_FALSE(below(popup, "Panel/Title")->isActive());

    // Fills the popup that was waiting instead of opening another; from here on the close button
    // works.
    popup->Setup("A gift", "For you", {{ConsumableType::Coins, 5}});
    EXPECT_TRUE(popup->IsOpen());
    EXPECT_EQ(amountsIn(popup), std::vector<std::string>{"5"});
    app.answer("Panel/Close");
    EXPECT_FALSE(popup);
}

} // namespace
