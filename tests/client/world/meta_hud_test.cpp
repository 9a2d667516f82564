/*
 * Works the buttons and popups that lie over the world as a player would, by taps, fingers and the
 * back key. Between an action and its check a test lets a set time pass, since popups, tooltips,
 * dimming and flying stars take a while to come and go. Several tests act again in the middle of
 * such a change, where an older animation could win over the newer wish.
 */
#include "client/data/player.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/services/helpdesk/settings_popup.h"
#include "client/support/career_app.h"
#include "client/world/hud/credits_popup.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/hud/small_widgets.h"
#include "client/world/world_scene.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;
using Kesmar::UI::PopupHost;

// The wait lets a popup finish opening or closing before anyone looks or presses again.
static void pressBack(Engine::TestApp& app) {
    app.key(Engine::Key::Back);
    app.run(0.4f);
}

TEST(MetaHud, TheBackKeyAsksWhetherToQuit) {
    CareerApp app;
    pressBack(app);
    EXPECT_TRUE(PopupHost::IsOpen<QuitGamePopup>());
    pressBack(app);
    EXPECT_TRUE(PopupHost::Empty());

    // With the block set, the back key opens nothing. Loading the world anew must lift it, or the
    // quit popup below would be missing.
    MetaHUD::SetBlockQuit(true);
    pressBack(app);
    EXPECT_TRUE(PopupHost::Empty());
    app.load("World"); // left before the payment
    app.run(1);
    pressBack(app);
    app.answer("Panel/Cancel");
    EXPECT_FALSE(Engine::App::isQuitting());
    pressBack(app);
    tapAt(app, PopupHost::TopmostPopup(), "Panel/Quit");
    EXPECT_TRUE(Engine::App::isQuitting());
}

TEST(MetaHud, AfterTheLastLevelPlayIsDisabledAndItsTwinLeadsOn) {
    CareerApp app;
    EXPECT_FALSE(app.find("HUD/Safe/PlayAfterEnd/Body")->isActive());
    const auto player = Player::Instance();
    player->LocalData().isEndOfContentStartShown = true;
    // Four are done, so the button's twin shows the number 5.
    player->LocalData().endOfLevelContentProgress = 4;
    // One past the limit, so that no regular level is left to play.
    app.standBefore(app.config().clientConfig.endOfContentLevelLimit + 1);
    app.run(3);
    const auto hud = app.find<MetaHUD>();
    hud->SetContent(Kesmar::ContentTable{{"isEndOfContent", true}});
    EXPECT_TRUE(below(hud, "Safe/Notes/StoryEnd")->isActive());
    EXPECT_EQ(textAt(hud, "Safe/PlayAfterEnd/Body/Button/Level/Number"), "5");
    EXPECT_FALSE(below(hud, "Safe/Play/Body/MoreLevels")->isActive());

    app.step();
    tapAt(app, hud, "Safe/Play/Body/Button");
    // The tap explains instead of opening a start popup: the note on the button and the tooltip of
    // its twin appear.
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_TRUE(below(hud, "Safe/Play/Body/MoreLevels")->isActive());
    EXPECT_TRUE(below(hud, "Safe/PlayAfterEnd/Body/Tooltip")->isActive());
}

TEST(MetaHud, PlayExplainsItselfOnlyWhileItStands) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    const auto play = app.find<PlayButton>();
    const auto tooltip = below(play, "Body/Tooltip");
    // The tooltip belongs to the visible button and has to go along with it when it is hidden.
    hud->SetPlayButtonVisible(true);
    EXPECT_TRUE(tooltip->isActive());
    hud->SetPlayButtonVisible(false);
    app.run(0.4f);
    EXPECT_FALSE(tooltip->isActive());

    play->ShowBar(true);
    app.run(0.4f);
    // A disabled button still takes the tap, but answers with its reason in the tooltip rather
    // than with a popup.
    play->ShowDisabled(true, "WORLD/storyEnd", true);
    tapAt(app, play, "Body/Button");
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_TRUE(tooltip->isActive());
    EXPECT_EQ(textAt(play, "Body/Tooltip/Bubble/Text"), "The story will be continued.");
}

TEST(MetaHud, AFingerThatHasSkippedTheStoryDoesNotOpenTheSettings) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    WorldScene::Instance()->ReopenMetaHud();
    // Comes right after the HUD returns and must be ignored. The same tap is accepted once 1.1 s
    // have gone by.
    tapAt(app, hud, "Safe/Settings/Body/Button");
    app.run(1.1f);
    EXPECT_TRUE(PopupHost::Empty());
    tapAt(app, hud, "Safe/Settings/Body/Button");
    app.step();
    EXPECT_TRUE(PopupHost::IsOpen<SettingsPopup>());
}

TEST(MetaHud, EachStarThatFliesLeavesItsBarAtOnce) {
    WorldApp app;
    app.hold("Stars", 5);
    const auto hud = app.find<MetaHUD>();
    const auto target = below(hud, "Rewards/Items")->transform();
    int arrived = 0;
    for (const int left : {4, 3}) {
        Kesmar::RunCoroutine(hud->object(), hud->Stars()->CoSpawnFlyingStars(target, [&] { ++arrived; }));
        // The value falls as the star takes off, from 5 to 4 and then to 3, while none has arrived
        // yet.
        EXPECT_EQ(hud->Stars()->Value(), left);
        app.run(0.25f);
    }
    // The second star starts 0.25 s after the first, and both are still in the air. When they
    // arrive, each calls back and its object is removed.
    EXPECT_EQ(target->childCount(), 2);
    app.run(1);
    EXPECT_EQ(arrived, 2);
    EXPECT_EQ(target->childCount(), 0);
}

TEST(MetaHud, TheDimmingEndsAsItWasAskedLast) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    const auto dimming = below(hud, "Rewards/Dimming");
    hud->SetBlockingBg(false);
    app.run(0.1f);
    // Turned on again 0.1 s into the fade-out. If the old fade ran on to its end, it would switch
    // the object off.
    hud->SetBlockingBg(true);
    app.run(0.3f);
    EXPECT_TRUE(dimming->isActive());
    EXPECT_FLOAT_EQ(dimming->get<Engine::Image>()->colour().a, 0.4f);
    hud->SetBlockingBg(false);
    app.run(0.3f);
    EXPECT_FALSE(dimming->isActive());
}

TEST(Credits, RollGiveWayToAFingerAndBeginAgain) {
    CareerApp app;
    app.run(0.2f);
    tapAt(app, app.find<MetaHUD>(), "Safe/Settings/Body/Button");
    app.waitFor<SettingsPopup>();
    app.answer("Panel/Rows/Pages/Credits");
    const auto text = below(app.waitFor<CreditsPopup>(), "Panel/Roll/Text")->transform();
    // Gives the distance the text has moved up in the given time, so 60 for one second means 60
    // units a second.
    const auto rolledIn = [&](float seconds) {
        const float before = text->localPosition().y;
        app.run(seconds);
        return text->localPosition().y - before;
    };
    EXPECT_NEAR(rolledIn(1), 60, 1.5f);
    const auto libraries = Engine::as<Engine::UiRect>(text->child("Libraries"));
    EXPECT_GT(libraries->size().y, 300);
    // The heading must begin below the lower edge of the long list: its middle less half its
    // height. A list that didn't push the next part down would overlap it.
    EXPECT_LT(text->child("FontsHeading")->localPosition().y, libraries->localPosition().y - libraries->size().y / 2);

    app.press({667, 300});
    app.run(0.1f);
    app.move({667, 330});
    app.step();
    app.move({667, 400});
    // The text follows the finger, which has just gone up by 70. While the finger then rests on
    // it, the text stands still.
    EXPECT_GT(rolledIn(0.1f), 50);
    EXPECT_NEAR(rolledIn(1), 0, 0.1f);
    app.release();
    // The roll goes on by itself a short while after the release, at its old speed.
    app.run(0.6f);
    EXPECT_NEAR(rolledIn(1), 60, 1.5f);

    // Waits at most 60 steps of a second for the roll to reach its end and start over, which shows
    // as a height back under 100.
    for (int second = 0; second < 60 && text->localPosition().y > 100; ++second) app.step(1);
    EXPECT_LT(text->localPosition().y, 100);
    EXPECT_NEAR(rolledIn(1), 60, 1.5f);
}

TEST(GenericMessagePopup, IsConfirmedOnce) {
    CareerApp app;
    int confirmed = 0;
    PopupHost::Show<GenericMessagePopup>("QUIT/title", "QUIT/message")->onConformClicked.add([&] { ++confirmed; });
    app.run(0.4f);
    // Both taps come before the popup can close, and the second must not confirm again.
    app.tapTwiceAtOnce("Panel/Confirm");
    EXPECT_EQ(confirmed, 1);
    EXPECT_TRUE(PopupHost::Empty());
}
