/*
 * Here the player's event, reward and inbox models are driven through the player, and the results
 * are read from its data, the popups or the coins held. The event test matters most for order:
 * operations are queued first, then the server's answer arrives without them, and the local record
 * has to keep both. The other tests check when a reward's presentation ends and which gifts are
 * paid out.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/player/player_model.h"
#include "client/services/events/single_player_event.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/support/career_app.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(EventModel, AnAnswerKeepsTheRecordAndWhatIsStillQueued) {
    LevelApp app;
    const auto player = Player::Instance();
    EXPECT_TRUE(player->SinglePlayerEvents().empty());
    Core::Wire::LiveEvent seals{.eventId = "seals", .score = 8};
    seals.rewards = {{.price = 10, .items = {{"Coins", 5}}}, {.price = 20, .items = {{"Coins", 9}}}};
    // "gone" takes index 0, so the record under test is at index 1. The later answers leave "gone"
    // out, and it has to disappear.
    player->UpdateSinglePlayerEvents({{.eventId = "gone"}, seals});
    const auto record = player->Data().singlePlayerEvents.at(1);

    player->SendEventJoin("seals", "SINGLE_PLAYER", {{.price = 10, .items = {{"Coins", 5}}}}, 1);
    player->SendEventUpdate("seals", 3);
    player->SendEventClaim("seals", 0);
    record->SetLastScoreAddition(3);
    seals.theme = "Letters";
    // Each answer still says 8, and the queued update adds 3, which makes 11. The second answer
    // shows that the 3 is not added twice.
    for (int answers = 0; answers < 2; ++answers) player->UpdateSinglePlayerEvents({seals});

    // The list holds pointers, so this also proves that the record was updated in place and not
    // replaced.
    EXPECT_EQ(player->SinglePlayerEvents(), Player::EventList{record});
    EXPECT_EQ(record->Theme(), "Letters");
    EXPECT_EQ(record->score, 11);
    EXPECT_EQ(record->LastScoreAddition(), 3);
    EXPECT_FALSE(record->HasReward()); // it would be paid again

    player->SetSinglePlayerEvents({});
    EXPECT_EQ(player->Data().singlePlayerEvents.size(), 1u);
    // Nothing saves explicitly here, yet the event has to be back when the guest is loaded again.
    player->Load("other");
    player->LoadGuest();
    EXPECT_EQ(player->SinglePlayerEvents().size(), 1u);
}

TEST(EventModel, ARewardIsShownAndThenFliesIntoTheBars) {
    CareerApp app;
    app.run(2);
    const Engine::Routine presenting = Player::Instance()->ProcessReward("Seals", "Well done", false, {{"Coins", 50}});
    Engine::start(Player::Instance(), presenting);
    const auto popup = app.waitFor<Highfold::ChapterCompletedPopup>();
    EXPECT_EQ(textAt(popup, "Panel/Text"), "Well done");
    app.run(3);
    // The routine waits for the player to close the popup, however long that takes. Only then can
    // it finish.
    EXPECT_TRUE(presenting.isRunning());
    app.answer("Panel/Close");
    app.run(8);
    EXPECT_FALSE(presenting.isRunning());
}

TEST(InboxModel, ClaimsEveryGiftThatHasArrived) {
    LevelApp app;
    const std::int64_t coins = WorldApp::held("Coins");
    for (const char* id : {"earlier", "now", "bought"}) {
        // Only "bought" begins with a b. It is a purchase and stays unclaimed, so the two
        // donations of 10 give 20 coins.
        const auto source = id[0] == 'b' ? ItemBundle::SourceType::HardIAP : ItemBundle::SourceType::Donation;
        Player::Instance()->State().Bundles.Add(std::make_shared<ItemBundle>(
            ItemBundle{.id = id, .source = source, .consumables = GenericList<ConsumableBalance>{{"Coins", 10}}}));
    }
    Player::Instance()->get<PlayerModel>()->ClaimReward();
    EXPECT_EQ(WorldApp::held("Coins"), coins + 20);
}

TEST(InboxModel, DoesNotWaitForAHudThatIsNotThere) {
    LevelApp app;
    const auto model = Player::Instance()->get<PlayerModel>();
    model->SetUI(false);
    int answers = 0;
    // No frame runs before the check, so the callback has to come within the call. Otherwise a
    // caller would wait for an animation that nothing shows.
    model->AnimateReward({{.type = "Coins", .amount = 10}}, [&] { ++answers; });
    EXPECT_EQ(answers, 1);
}
