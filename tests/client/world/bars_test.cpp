/*
 * Compares what the bars of the world show with what the player holds. A locked bar keeps its old
 * number until the rewards given to it arrive, and the energy bar switches between full, counting
 * down, empty and unlimited. Time is moved by hand, so a bar needs a short run before its text is
 * read.
 */
#include "base/clock.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/support/world_app.h"
#include "client/world/hud/main_hud.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Highfold::MainHud;
using Kesmar::UI::PopupHost;

TEST(WorldBars, ALockedBarWaitsForItsReward) {
    WorldApp app;
    const auto hud = MainHud::Instance();
    hud->Coin()->LockValue(500);
    hud->Stars()->LockValue(-1);
    app.hold("Coins", 1525);
    app.hold("Stars", 2);
    int arrived = 0;
    // The coins add up: 500 locked and 1025 given make the 1525 held. The last list leaves out
    // Stars and names Teacups, which nobody gives; both bars must still catch up and the callback
    // run once.
    hud->GiveRewards({{"Coins", 1025}, {"Stars", 2}}, [&] { ++arrived; }, {"Coins", "Teacups"});
    app.run(0.9f);
    EXPECT_EQ(textAt(hud->Coin(), "Body/Button/Text"), "500");
    EXPECT_EQ(textAt(hud->Stars(), "Body/Button/Text"), "0");
    app.run(0.5f);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(textAt(hud->Coin(), "Body/Button/Text"), "1,525");
    EXPECT_EQ(textAt(hud->Stars(), "Body/Button/Text"), "2");
}

TEST(WorldBars, EnergyCountsDownAndIsSoldOnlyWhenThereIsNone) {
    WorldApp app;
    const auto bar = MainHud::Instance()->Energy();
    // Gives amount, start of the text and a plus if it is offered, as in "0|28mi|+". Four
    // characters are enough to tell the states apart.
    const auto reading = [&] {
        app.run(0.1f);
        return textAt(bar, "Body/Button/Amount") + "|" + textAt(bar, "Body/Button/Text").substr(0, 4) +
               (below(bar, "Body/Button/Plus")->isActive() ? "|+" : "");
    };
    EXPECT_EQ(reading(), "5|Full");
    bar->Reset(); // as whenever it comes in
    EXPECT_FALSE(below(bar, "Body/Button/Plus")->isActive());
    Kesmar::UI::Localizer::Instance()->SetLocale("de-DE");
    EXPECT_EQ(reading(), "5|Voll");

    app.hold("Energy", 0);
    app.passTime(90);
    EXPECT_EQ(reading(), "0|28mi|+");
    tapAt(app, bar, "Body/Button");
    EXPECT_TRUE(PopupHost::IsOpen<Highfold::OutOfEnergyPopup>());
    PopupHost::CloseAll();

    app.passTime(30 * 60);
    EXPECT_EQ(reading(), "1|28mi");
    bool isFull = true;
    // Four of five units are missing: 28 whole minutes for the current one and 30 for each of the
    // other three, 118 in all. `isFull` starts as true to prove that the call writes it.
    EXPECT_EQ((Player::GetEnergyFullTime(isFull) - Base::now()).whole(Base::Minute), 3 * 30 + 28);
    EXPECT_FALSE(isFull);

    Player::AddMinutesToUnlimitedLives(145);
    EXPECT_EQ(reading(), "|2h 2");
    app.hold("Energy", 0);
    EXPECT_EQ(reading(), "|2h 2");
    tapAt(app, bar, "Body/Button");
    EXPECT_TRUE(PopupHost::Empty()) << "nobody needs more";
}
