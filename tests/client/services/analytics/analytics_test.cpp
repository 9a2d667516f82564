/*
 * Checks analytics events by what arrives in Reports: a name, its keys in order and their values.
 * Most cases call one reporting function and read back what it sent, with parametersOf cutting off
 * the player's state that stands before an event's own parameters. Counts in the player's local
 * data carry on from report to report within one app, so the order of calls matters there. Further
 * tests cover reports that fail, a build without cheats, errors before the login, milestones and
 * the summary of a level.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/level/game_scene.h"
#include "client/level/level_state_manager.h"
#include "client/online/backend/billing_records.h"
#include "client/services/analytics/analytics.h"
#include "client/support/level_app.h"
#include "client/support/reports.h"
#include "client/support/text_level.h"
#include "core/rules/goals/game_stats.h"
#include "engine/content/files.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

using A = Analytics;

// From that key on, or behind the player's state.
std::string parametersOf(const Reports::Event& event, const std::string& first = {}) {
    // streak_record is the last key of the player's state. Without a name in first, the text
    // begins one key behind it, as first.empty() adds 1; with a name it begins at that key itself.
    // If the key is not there, the text holds the event's parameters from the start.
    auto key = std::ranges::find(event.keys, first.empty() ? "streak_record" : first);
    key = key == event.keys.end() ? event.keys.begin() : key + first.empty();
    std::string text;
    for (; key != event.keys.end(); ++key) text += " " + *key + "=" + event.values.at(*key);
    return text;
}

// Leaves the price unset, so a purchase without details is reported with price 0.
Velcor::PurchaseInfo coinPack() {
    Velcor::PurchaseInfo info;
    info.PurchaseId = "p1";
    info.Product.VirtualProductName = "CoinPack2";
    return info;
}

} // namespace

TEST(Analytics, EachEventHasItsParameters) {
    using Gain = A::CurrencyGainSource;
    using Result = Velcor::Ads::RewardResult;
    // The rows share one app and cannot be reordered freely. The first purchase reports 0 previous
    // ones and raises the count; the failed one reports 1 and leaves it there, so the second
    // purchase also reports 1. Tutorial steps are padded to three digits, 7 to 007 while 1200
    // stays, and a true flag gives 000_o_ in place of the number. An empty text means that no
    // event is sent, as for dialogues with a negative action id.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { A::TutorialStarted("Swap", 2, 7, false); },
         "tutorial_step_start tutorial_version=2 tutorial_step=007_Swap"},
        {[] { A::TutorialExtraClicks("Mud", 1, 7, true, 50); },
         "tutorial_extra_clicks tutorial_version=1 tutorial_step=000_o_Mud extra_click_percentage=50"},
        {[] { A::TutorialSkipped("Mud", 1, 1200, false); },
         "tutorial_skipped tutorial_version=1 tutorial_step=1200_Mud"},
        {[] { A::FTUE(A::EventFTUE::tap_play_next); }, "ftue sequential_id=10 ftue_description=tap_play_next"},
        {[] { A::SkipDialogue(1003); }, "dialogue_skipped  action_id=1003"},
        {[] {
             A::LogDialogues(1003, {1.5f, 0.1f}, {3, 1}, {});
         },
         "dialogue_length action_id=1003 dialogues_collection=1.5,0.1 word_count=3,1 character_count= action_index=-1"},
        {[] { A::LogDialogues(-1, {1}, {1}, {1}); }, ""},
        {[] { A::ChapterCompleted(3); }, "chapter_complete completed_chapter=3"},
        {[] { A::EpisodeCompleted(1); }, "episode_complete completed_episode=1"},
        {[] { A::CaseItemTooltipShown(2005); }, "case_item_tooltip_shown case_item=002_005"},
        {[] { A::CurrencyUsed("Teacups", 2, 3, A::CurrencyUseAction::Claim, A::CurrencyUseTarget::Level, 1, {}); },
         "currency_use currency=[missing] amount_cur_free=2 amount_cur_paid=3 amount_cur_total=5 amount_item=1 "
         "action=claim action_sub1=level_entry"},
        {[] {
             // SecretToken is reported as an item and not as a currency: free and paid are added
             // up, 2 + 3 = 5, and its name moves to action_sub2.
             A::CurrencyUsed("SecretToken", 2, 3, A::CurrencyUseAction::None, A::CurrencyUseTarget::SecretTile, 1, "x");
         },
         "item_use amount_item=5 action=secret_tile action_sub1=currency action_sub2=SecretToken"},
        {[] { A::CurrencyGained("Coins", 0, 9, A::CurrencyGainAction::IAP, Gain::Shop, ""); },
         "currency_gain currency=Coins amount_cur_free=0 amount_cur_paid=9 amount_cur_total=9 action=iap "
         "action_sub1=shop action_sub2="},
        {[] { A::CurrencyGained("BST_Disco", 1, 1, A::CurrencyGainAction::IAP, Gain::ProgressionRewardBox, "box"); },
         "item_gain amount_item=2 action=mysterybox action_sub1=boosters action_sub2=BST_Disco action_sub3=box"},
        {[] {
             const auto info = coinPack();
             A::IAPPurchased(&info.Product, nullptr, "p1");
         },
         "iap iap_receipt_id=p1 iap_product_id=CoinPack2 price=0 offer=0 origin_element=shop_button "
         "iap_previous_purchases=0"},
        {[] { A::IAPPurchaseFailed(coinPack(), "ErrorNetwork"); },
         "iap_fail error_msg=ErrorNetwork iap_receipt_id=p1 iap_product_id=CoinPack2 origin_element=shop_button "
         "iap_previous_purchases=1"},
        {[] {
             const auto info = coinPack();
             Velcor::PurchaseDetails details;
             // Prices come in millionths, so 4'990'000 is reported as 4.99.
             details.UsdPrice.PriceAmountMicros = 4'990'000;
             // The source saved for a product becomes the origin of its next purchase. The rows
             // above saved none and report shop_button.
             Player::Instance()->SavePurchaseShopSource("CoinPack2", A::ShopOpenSource::OutOfEnergy);
             A::IAPPurchased(&info.Product, &details, "p2");
         },
         "iap iap_receipt_id=p2 iap_product_id=CoinPack2 price=4.99 offer=0 origin_element=out_of_lives "
         "iap_previous_purchases=1"},
        {[] { A::ShopOpened(A::ShopOpenSource::ItemInfo, {}); }, "shop_open origin_element=item_info shop_type=iap"},
        {[] { A::OutOfCoins(A::ShopOpenSource::Location, "x"); }, "out_of_hc_popup origin_element=location detail=x"},
        {[] { A::OfferShown("o", A::OfferEntryPoint::Trigger); }, "offer_shown offer_type=o offer_entry_point=trigger"},
        {[] { A::AppRate(A::AppRatingResponse::Never, 2); }, "app_rate app_rate_response=never shown_times=2"},
        {[] { A::SurveyShown("Poster"); }, "survey_shown placement=Poster"},
        {[] { A::VideoAdShown("u", "Video", false, Result::RewardFailed, 1); },
         "videoad_started ad_unique_id=u ad_placement=Video"},
        {[] { A::VideoAdShown("u", "Video", true, Result::RewardConfirmed, 12.34f); },
         "videoad_completed ad_unique_id=u ad_placement=Video ad_result=RewardConfirmed ad_duration=12.3"},
        {[] {
             // The account type gives the event its name, here apple_login.
             A::NetworkProviderLogin(A::LoginEntryPoint::Settings, AccountType::Apple,
                                     NetworkProviderManagerResult::Canceled);
         },
         "apple_login screen=settings result=cancelled"},
        {[] { A::GDPR(A::GDPREvent::TosShown, "de"); }, "gdpr_api gdpr_event=tos_dialog_shown locale=de"},
        {[] { A::GDPR(A::GDPREvent::TosAccepted); }, "gdpr_api gdpr_event=tos_dialog_accepted"},
        {[] { A::TrackingPermissionRequest(true, false); },
         "idfa_permission_request idfa_response=1 idfa_permission=0"},
        {[] { A::UiAction("click", {}, "button", ""); },
         "ui_action action=click action_sub2= ui_element=button origin_element="},
        {[] {
             // life_cap is already among the parameters of the player's state, so it is not added
             // again behind them and music alone is left.
             A::LogAudioSession({{"music", "on"}, {"life_cap", "9"}});
         },
         "audio_session music=on"},
        {[] { A::LevelUp(); }, "level_up"},
        {[] { A::SecretsIntroShown(); }, "endgame_accessed"},
        {[] { A::SecretTileRevealed(1, "Vault", 4, 30); },
         "secrets_tile_revealed secret=1 secret_name=Vault tile=4 tokens_limit=30"},
        {[] { A::SecretRevealed(1, "Vault"); }, "secret_revealed secret=1 secret_name=Vault"},
    };
    LevelApp app;
    const Reports reports;
    for (const auto& [report, expected] : cases) {
        reports.clear();
        report();
        // The events are run together into one text, so a second event sent by a row fails it just
        // as a wrong parameter does.
        std::string sent;
        for (const Reports::Event& event : reports.all()) sent += event.name + parametersOf(event);
        EXPECT_EQ(sent, expected);
    }
}

TEST(Analytics, WhatCannotBeReportedIsLoggedAndDisturbsNobody) {
    LevelApp app;
    const Reports reports;
    A::CurrencyUsed("Coins", 1, 0, A::CurrencyUseAction::Purchase, A::CurrencyUseTarget::None, 0, {});
    A::IAPPurchased(nullptr, nullptr, "p");
    A::NetworkProviderLogin(A::LoginEntryPoint::Splash, AccountType::None, NetworkProviderManagerResult::Success);
    EXPECT_TRUE(reports.all().empty());
    // A purchase that could not be reported must not count as a previous one for the next.
    EXPECT_EQ(Player::Instance()->LocalData().analytics.iapPurchases, 0);

    // Puts a folder where the funnel log file belongs, so the file cannot be written. The event
    // itself still has to go out, hence the one report below.
    Engine::Files::makeFolders(A::AnalyticsFunnelLogFile());
    A::TutorialStarted("Swap", 1, 1, false);
    EXPECT_EQ(reports.all().size(), 1u);
    for (const char* error :
         {"Failed to log currency_use\n", "Failed to log iap\n", "Failed to write analytics funnel log: ",
          "Failed to log network provider login\nUnsupported AccountType: None"}) {
        EXPECT_TRUE(app.log().has(Engine::Log::Error, error)) << error;
    }
}

TEST(Analytics, APlayersBuildWritesNoFile) {
    LevelApp app;
    // Turning cheats off is what makes this a player's build. It comes before the calls below,
    // since they decide by it whether to write.
    const_cast<BuildInfo*>(BuildInfo::Get())->cheats = false;
    A::ClearLogs();
    A::TutorialStarted("Swap", 1, 1, false);
    A::LogLevelInputs("{}");
    // The sizes are joined with ||, so a single byte in one of the three logs is enough to fail.
    EXPECT_FALSE(A::GetLogBytes() || A::GetFunnelLogBytes() || A::GetLevelInputLogBytes());
}

TEST(Analytics, AnEarlyErrorWaitsForThePlayersState) {
    // The app is handed over before the login is through, so the error below comes at a time
    // without the player's state.
    LevelApp app(GameOptions{.waitsForLogin = false});
    const Reports reports;
    A::Error(A::ErrorType::SessionStartNetworkDisconnected);
    AnalyticsData& counts = Player::Instance()->LocalData().analytics;
    // Set after the error was raised and still found in its report: the parameters are worked out
    // when the event is sent. 6 successes in 8 requests give the network_quality of 0.75.
    counts.sessionTotalNetworkRequests = 8;
    counts.sessionSuccessfulNetworkRequests = 6;
    EXPECT_TRUE(reports.all().empty());
    untilLoggedIn(app);
    app.run(0.1f);
    const auto events = reports.all();
    // The login may send events of its own, so the error is looked up by name and not by position.
    const auto error = std::ranges::find(events, "error", &Reports::Event::name);
    ASSERT_NE(error, events.end());
    const std::pair<const char*, const char*> expected[] = {
        {"session_id", "0"},
        {"life_cap", "5"},
        {"network_quality", "0.75"},
        {"network_type", "wifi"},
        {"local_push_allowed", "False"},
        {"distribution_build", "0"},
        {"level_max", "1"},
        {"level_label", "1"},
        {"game_mode", "map"},
        {"bal_life", "5"},
        {"bal_Coins", "500"},
        {"bal_hc_free", "500"},
        {"bal_hc_paid", "0"},
    };
    for (const auto& [key, value] : expected) EXPECT_EQ(error->values.at(key), value) << key;
    // The player is on the map, so there is no level to report.
    EXPECT_FALSE(error->values.contains("bal_Energy") || error->values.contains("level"));
}

TEST(Analytics, MilestonesRepeatAndTellOfTheFirstTwoDays) {
    LevelApp app;
    A::Initialize();
    const Reports reports;
    std::string sent;
    Signals::Register<GameEvents::SingularEventSent>([&](const std::string& name) { sent += name + " "; });
    // Sets the progress and the first start directly, fires the signal as a won level would, and
    // returns the names sent since the last call. std::exchange empties the text, so calls do not
    // see each other's names.
    const auto reach = [&](int progress, Base::TimeSpan sinceFirstStart) {
        Player::Instance()->State().SagaProgress = progress;
        Player::Instance()->LocalData().analytics.firstStartTime = Base::now() - sinceFirstStart;
        Signals::Fire<GameEvents::ProgressIncreased>();
        return std::exchange(sent, "");
    };
    // 4 is no milestone. 5 is sent again on a second signal, as nothing remembers that it was
    // reached. For 30 a second name is added up to and including 48 hours after the first start;
    // one second later it is gone. That makes 1 + 1 + 2 + 1 = 5 events.
    EXPECT_EQ(reach(4, {}), "");
    EXPECT_EQ(reach(5, {}), "level_5_completed ");
    EXPECT_EQ(reach(5, {}), "level_5_completed ");
    EXPECT_EQ(reach(30, 48 * Base::Hour), "level_30_completed level_30_completed_in_48h ");
    EXPECT_EQ(reach(30, 48 * Base::Hour + Base::Second), "level_30_completed ");
    EXPECT_EQ(reports.all().size(), 5u);
}

TEST(Analytics, ALevelsSummaryIsWorkedOutFromItsCounts) {
    using Core::GameShared::GameStats;
    LevelApp app;
    const auto level = textLevel({"RGBPO", "GRPOB", "RBOGP", "POGBR", "*GBPO"});
    // Blinders stands between the two colours but gets no goal entry in the summary and leaves no
    // gap in the numbering: red is goal 1 and blue is goal 2.
    level->objectives = {{ObjectiveType::Red, 60}, {ObjectiveType::Blinders, 5}, {ObjectiveType::Blue, 40}};
    app.open(level, 7);
    app.untilTurn();
    // Made once the level stands, since the summary has to be the first event in it.
    const Reports reports;
    // A reference into the running engine, so the counts are planted without a move being played;
    // moves_used stays 0.
    GameStats& stats = app.engine().GameStats();
    stats.objectivesCollected.Set(ObjectiveType::Red, 11);
    // 5 more than the goal asks for. The summary caps it at the target, so goal_done_2 is 40.
    stats.objectivesCollected.Set(ObjectiveType::Blue, 45);
    // The state at the first purchase of extra moves is optional and has to be created before it
    // can be filled. The source set below decides the name of its parameter, which ends in
    // videoad.
    stats.objectivesCollectedAtFirstMovePurchase.emplace().Set(ObjectiveType::Red, 50);
    stats.firstExtraMovesSource = GameStats::ExtraMovesSource::VideoAd;
    // Sizes from 10 up share one count, so 10, 12 and 12 give match_10_plus_count=3. The 3 has its
    // own count, and the match of 2 appears nowhere.
    for (const int size : {2, 3, 10, 12, 12}) stats.matchSizes.Add(size, 1);
    stats.powerUpActivations.Add(PowerUpType::Glove, 2);
    stats.boosterActivations.Add(TileType::BoosterBomb, 3);
    // Exactly halfway between two values of two decimals; the report has 4.12. In the same way the
    // avgFps of 59.999 becomes 60.00, and the 2.5 seconds from 1 to 3.5 are reported as 2.
    stats.numAverageMatches = 4.125;
    A::LevelEnded(app.engine(), GameScene::Instance()->SceneData().levelData->entryResponse,
                  {.levelStartTime = 1,
                   .levelEndTime = 3.5f,
                   .exitScreen = A::LevelExitScreen::LevelExitToMap,
                   .avgFps = 59.999f});
    EXPECT_EQ(parametersOf(reports.all().at(0), "total_score"),
              " total_score=0 moves_used=0 powerup_1_used=0 powerup_2_used=0 powerup_3_used=2 boost_1_used=0"
              " boost_2_used=0 boost_3_used=3 boost_4_used=0 boost_5_used=0 max_boost_combo=0 match_3_count=1"
              " match_4_count=0 match_5_count=0 match_6_count=0 match_7_count=0 match_8_count=0 match_9_count=0"
              " match_10_plus_count=3 moves_left=20 moves_modified=0 movesplus5_used=0 grids_cleared=0 booster_combos=0"
              " booster_tap_activations=0 booster_swap_activations=0 disco_rocket_count=0 disco_bomb_count=0"
              " disco_plane_count=0 disco_disco_count=0 tokens_collected=0 avg_available_moves=4.12"
              " play_area_increasing_moves=0 exit_screen=pause_map time_spent=2 avg_fps=60.00 median_fps=0.00"
              " max_fps=0.00 min_fps=0.00 goal_type_1=red goal_target_1=60 goal_done_1=11 goal_type_2=blue"
              " goal_target_2=40 goal_done_2=40 objective_cleared=52 objective_cleared_extra_moves_videoad=50"
              " vanilla_attempt=0 events_info=[]");
}
