/*
 * Checks how rewards fly from the middle of the screen to the bars of the HUD, and how one reward
 * item and the gift popup behave. The bars may run ahead of the inventory: a flight adds its coins
 * to the shown value when it lands, while the purse changes only when somebody credits it. The
 * tests therefore compare the shown value with the held one, often frame by frame, and check that
 * each flight calls back, even when its target is destroyed.
 */
#include "client/support/career_app.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/rewards/reward_popup.h"
#include "engine/content/assets.h"
#include "engine/sound/sound_events.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;
using Kesmar::UI::PopupHost;

// Counts all posts so far of one event; "Coin" stands for "SFX/UI/CoinGain". A landing is heard,
// so this tells which rewards have arrived.
static int gainsHeard(const std::string& what) {
    return int(std::ranges::count(Engine::find<Engine::SoundEvents>()->posts(), "SFX/UI/" + what + "Gain",
                                  &Engine::SoundEvents::Post::event));
}

TEST(Rewards, BurstOutAndLandOneAfterTheOtherWhereTheyBelong) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    const std::int64_t coins = app.held("Coins");
    bool hasArrived = false;
    hud->GiveRewardsSequence({{"Coins", 40}, {"UL_UnlimitedLives", 15}, {"PWR_Hammer", 1}, {"Teacups", 1}},
                             [&] { hasArrived = true; });
    app.run(0.5f);
    const auto container = below(hud, "Rewards/Items");
    std::map<std::string, Ref<Engine::Transform>> items;
    for (const auto& view : container->getAllInChildren<RewardItemView>()) {
        items[view->Consumable().type] = view->transform();
        EXPECT_EQ(textAt(view, "Amount/Text"), "");
    }
    // The items are moved by animation, so their places are compared with a small tolerance.
    const auto isAt = [&](const char* type, Vector3 place) {
        return (items.at(type)->position() - place).length() < 0.01f;
    };
    const Vector3 middle = container->transform()->position();
    EXPECT_TRUE(isAt("Coins", middle + Vector3(-1.5f, 0)));
    EXPECT_TRUE(isAt("UL_UnlimitedLives", middle + Vector3(0, 0.75f)));
    EXPECT_TRUE(isAt("PWR_Hammer", middle + Vector3(1.5f, 0)));

    // While rewards are in flight the play button does nothing. The loop below then steps to the
    // coin's landing, and hasArrived keeps it from running forever if no sound comes.
    tapAt(app, hud, "Safe/Play/Body/Button");
    EXPECT_TRUE(PopupHost::Empty());
    while (!hasArrived && gainsHeard("Coin") == 0) app.step();
    EXPECT_EQ(hud->Coin()->Value(), coins + 40);
    EXPECT_EQ(gainsHeard("Heart"), 0);
    app.run(0.4f);
    EXPECT_EQ(gainsHeard("Heart"), 1);
    EXPECT_TRUE(isAt("Coins", hud->Coin()->transform()->position()));
    EXPECT_TRUE(isAt("UL_UnlimitedLives", hud->Energy()->transform()->position()));
    EXPECT_TRUE(isAt("Teacups", hud->PlayerTweenTarget()->position()));

    app.run(0.6f);
    EXPECT_TRUE(hasArrived);
    EXPECT_EQ(hud->Coin()->Value(), coins); // nobody has credited them
    EXPECT_EQ(container->transform()->childCount(), 0);
    tapAt(app, hud, "Safe/Play/Body/Button");
    EXPECT_FALSE(PopupHost::Empty());
}

TEST(Rewards, FlightsThatOverlapCountEachCoinOnce) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    // The lock holds the bar at 0 although 13 coins are already in the purse; otherwise it would
    // show 13 before a flight has landed.
    hud->Coin()->LockValue(0);
    app.hold("Coins", 13);
    hud->GiveRewardsSequence({{"Coins", 10}}, nullptr);
    app.run(0.5f);
    // Starts while the first flight is under way. That one adds its 10 in one go, these 3 land as
    // single coins, which gives 10, 11, 12, 13.
    hud->GiveRewards({.consumables = {{"Coins", 3}}}, {.giveIndividualItems = true}, nullptr);
    std::vector<std::int64_t> shown = {0};
    for (int frame = 0; frame < 120; ++frame) {
        app.step();
        // Keeps changes only. A value that fell back and rose again would leave extra entries and
        // fail the comparison.
        if (hud->Coin()->Value() != shown.back()) shown.push_back(hud->Coin()->Value());
    }
    EXPECT_EQ(shown, (std::vector<std::int64_t>{0, 10, 11, 12, 13}));
}

TEST(Rewards, CoinsThatAreCreditedAfterTheirFlightStayInTheBar) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    const std::int64_t before = app.held("Coins");
    int framesSince = -1;
    hud->GiveRewardsSequence({{"Coins", 40}, {"PWR_Hammer", 1}}, [&] { framesSince = 0; });
    std::vector<std::int64_t> shown = {before};
    for (int frame = 0; frame < 150; ++frame) {
        app.step();
        // The callback sets 0 during a step and the same pass makes it 1, so the coins are
        // credited three frames later. The bar must not drop back to the old value in that gap.
        if (framesSince >= 0 && ++framesSince == 4) app.hold("Coins", before + 40);
        if (hud->Coin()->Value() != shown.back()) shown.push_back(hud->Coin()->Value());
    }
    EXPECT_EQ(shown, (std::vector{before, before + 40}));
}

TEST(Rewards, AFlightEndsWheneverItsTargetGoes) {
    WorldApp app;
    const auto hud = app.find<MetaHUD>();
    // The target goes before the first step, in the first frames, and well into the flight. In
    // each case the callback must still come, or whoever waits for it would hang.
    for (const int frames : {0, 1, 2, 30, 60}) {
        const auto target = Engine::make<Engine::UiRect>("Target", hud->transform());
        hud->SetPlayerTweenTarget(target->get<Engine::UiRect>());
        // Shared, because the callback may outlive this pass of the loop.
        const auto hasArrived = std::make_shared<bool>(false);
        hud->GiveRewardsSequence({{"PWR_Hammer", 1}}, [hasArrived] { *hasArrived = true; });
        for (int frame = 0; frame < frames; ++frame) app.step();
        Engine::destroy(target);
        app.run(2);
        EXPECT_TRUE(*hasArrived) << frames;
    }
}

TEST(Rewards, AnItemSaysHowMuchItIs) {
    WorldApp app;
    const auto make = [&] {
        return Engine::instantiate(Engine::Assets::get<RewardItemView>("/templates/world/RewardItem"),
                                   below(app.find<MetaHUD>(), "Rewards/Items")->transform());
    };
    const struct {
        ConsumableBalance reward;
        bool isMain;
        // Unlimited lives are given in minutes, so 90 reads "1h30m". A zero, the main reward and
        // the unknown Teacups show no amount, and for Teacups Init also returns false.
        const char* amount;
    } cases[] = {{{"Coins", 25}, false, "25"}, {{"Coins", 0}, false, ""}, {{"UL_UnlimitedLives", 90}, false, "1h30m"},
                 {{"Stars", 2}, false, "2"},   {{"Stars", 2}, true, ""},  {{"Teacups", 2}, false, ""}};
    for (const auto& each : cases) {
        const auto view = make();
        EXPECT_EQ(view->Init(each.reward, each.isMain), each.reward.type != "Teacups");
        EXPECT_EQ(below(view, "Amount")->isActive() ? textAt(view, "Amount/Text") : "", each.amount);
    }

    const auto view = make();
    const auto token = Engine::Assets::get<Engine::Sprite>("/art/icons/XP");
    // The tag shows the gain from 5 to 7. With 5 and 5 there is no gain and it is hidden.
    view->Init(token, 7, 5, 1);
    EXPECT_EQ(textAt(view, "Tag/Text"), "+2");
    const auto firstGlow = below(view, "Light")->get<Engine::RawImage>()->texture();
    view->Init(token, 5, 5, 0);
    EXPECT_FALSE(below(view, "Tag")->isActive());
    const auto secondGlow = below(view, "Light")->get<Engine::RawImage>()->texture();
    // Both Init calls leave a glow texture behind, and neither may outlive the view. Without this
    // check an empty second glow would pass the last expectation.
    ASSERT_TRUE(secondGlow);
    Engine::destroy(view->object());
    app.step();
    EXPECT_FALSE(firstGlow);
    EXPECT_FALSE(secondGlow);
}

TEST(Rewards, AGiftCanOnlyBeClaimed) {
    CareerApp app;
    const auto hud = MainHud::Instance();
    int claims = 0;
    // The callback comes some time after the popup has closed, and exactly once for a double tap.
    // The bars are not yet all back when it runs.
    PopupHost::Show<RewardPopup>()->Setup({{"Coins", 100}, {"Teacups", 1}}, [&] {
        ++claims;
        EXPECT_FALSE(hud->Coin()->IsOnScreen() && hud->Stars()->IsOnScreen());
    });
    app.run(0.5f);
    app.key(Engine::Key::Back);
    app.tap({30, 400});
    ASSERT_EQ(PopupHost::PopupCount(), 1);
    EXPECT_FALSE(hud->Coin()->IsOnScreen());

    app.tapTwiceAtOnce("Panel/Claim");
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_EQ(claims, 0);
    app.run(2.2f);
    EXPECT_EQ(claims, 1);
    for (const auto& bar : hud->RewardItems()) EXPECT_TRUE(bar->IsOnScreen()) << bar->name();
}
