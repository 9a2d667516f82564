/*
 * Checks how hotspots of story actions look, when they take taps and which of them are shown. The
 * tests bring the story to a given action with a given number of stars, then read the sprites,
 * scales and active states of the hotspots or tap them. `offeredActions` serves as the common
 * measure of which hotspots are on offer.
 */
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/support/story_app.h"
#include "client/support/story_reader.h"
#include "client/world/action_hotspot_hud.h"
#include "engine/interface/image.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Highfold {

namespace {

using Dunmere::StoryApp;
using Dunmere::StoryReader;

Ref<CutsceneActionHotspot> hotspotOf(int actionId) { return StoryApp::hotspot(actionId)->get<CutsceneActionHotspot>(); }

// Joins the sprite names of ring and icon, so one comparison covers both: "HotspotRingBlue
// IconDog".
std::string lookOf(int actionId) {
    const auto tag = hotspotOf(actionId)->IconTag();
    return tag->Hotspot()->sprite->name() + " " + tag->Icon()->sprite->name();
}

} // namespace

TEST(Hotspots, ShowTheirActionAndWhetherItCanBePaid) {
    Dunmere::CareerApp app({.hasStory = true});
    StoryReader reader(app);
    reader.standBefore(104, 1);
    EXPECT_EQ(lookOf(104), "HotspotRingBlue IconDog");
    // Without a star the ring of 107 turns grey, while 104 had a blue one with a star in hand.
    reader.standBefore(107, 0);
    EXPECT_EQ(lookOf(107), "HotspotRingGrey IconUse");
    EXPECT_EQ(lookOf(112), "HotspotRing IconGo"); // it is free

    // The hotspot has a position in the world, so the cutscene camera has to turn it into a point
    // on the screen before it can be tapped.
    app.tap(Vector2(CutsceneController::Instance()->CutsceneCamera()->worldToScreen(
        StoryApp::hotspot(108)->transform()->position())));
    app.step();
    const auto onCard = Dunmere::below(app.find<ActionHotspotHUD>(), "ActionCard(Clone)/Card/Icon");
    EXPECT_EQ(onCard->get<Engine::Image>()->sprite()->name(), "IconTalk");
}

TEST(Hotspots, TheOtherOneOfAForkTakesTapsAgainAfterAPurchase) {
    StoryApp app;
    app.standAfter(3, 4);
    app.tapHotspot(5);
    // Tapping 5 enlarges the tag of 4 as well. The purchase of 5 has to undo this, or 4 would stay
    // in its selected look.
    EXPECT_FLOAT_EQ(hotspotOf(4)->IconTag()->transform()->localScale().x, 1.2f);
    app.tapBuy();
    app.untilSignal("WorldSceneReady");
    // Gives the tags time to settle once the world is ready. The scale is then expected back at
    // exactly 1.
    app.run(0.6f);

    ASSERT_EQ(StoryReader::offeredActions(), std::vector{4});
    EXPECT_FLOAT_EQ(hotspotOf(4)->IconTag()->transform()->localScale().x, 1);
    EXPECT_FALSE(Dunmere::below(hotspotOf(4), "Tag/Ring/Shine")->isActive());
    app.tapHotspot(4);
    EXPECT_TRUE(app.actionHud());
}

TEST(Hotspots, ACompletedOneShowsItsMarkAndOpensNothing) {
    StoryApp app;
    app.standAfter(1, 1);
    // Marks the hotspot alone, without playing the action, so the test is about how the hotspot
    // itself reacts.
    hotspotOf(2)->SetCompleted(true);
    app.tapHotspot(2);
    EXPECT_FALSE(app.actionHud());
    EXPECT_TRUE(Dunmere::below(hotspotOf(2), "Completed")->isActive());
    EXPECT_FALSE(hotspotOf(2)->IconTag()->isActive());
}

TEST(Hotspots, CanBeShownInOtherWays) {
    StoryApp app;
    app.standAfter(4, 0);
    const auto scene = CutsceneController::Instance();
    // Hides everything before each way of showing, so no result contains hotspots from the one
    // before. Sorting makes the comparison independent of the order in which they are found.
    const auto shownBy = [&](const std::function<void()>& show) {
        scene->HideAllHotspots();
        show();
        auto ids = StoryReader::offeredActions();
        std::ranges::sort(ids);
        return ids;
    };
    EXPECT_EQ(shownBy([&] { scene->ShowActiveHotspots(); }), std::vector{5});
    EXPECT_EQ(shownBy([&] { scene->ShowHotspotsByHolderId(3); }), std::vector{5}); // 4 does not follow itself
    // The ids passed are not those of the hotspots that appear: 1, 3 and 4 bring up 5 and 6.
    // `ShowHotspot` below does take the id of the hotspot itself, returns that hotspot, and
    // returns nothing for the unknown 99.
    EXPECT_EQ(shownBy([&] { scene->ShowHotspots({1, 3, 4}); }), (std::vector{5, 6}));
    EXPECT_EQ(shownBy([&] { EXPECT_EQ(scene->ShowHotspot(2), hotspotOf(2)); }), std::vector{2});
    EXPECT_FALSE(scene->ShowHotspot(99));
}

} // namespace Highfold
