// For the eye: SCREEN_PICTURES=FOLDER writes a picture of every screen and popup there. SCREEN_WIDTH gives the screen
// another width than 1334, at a height of 750, and LC_ALL=de_DE the device another language.
#include "client/data/bundles/asset_download_popup.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/views/spinner_popup.h"
#include "client/level/flows/end_of_content_popups.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/online/accounts/account_conflict_popup.h"
#include "client/online/accounts/account_disconnect_popup.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/accounts/consent_popup.h"
#include "client/online/sync/network_error_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_badge.h"
#include "client/services/events/event_controller_logic.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/services/inbox/player_comm_popups.h"
#include "client/services/notifications/local_notification_popups.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/story/journal/journal_popup.h"
#include "client/support/photographer.h"
#include "client/support/shop_app.h"
#include "client/support/story_reader.h"
#include "client/world/daily_login/daily_login_controller.h"
#include "client/world/force_update.h"
#include "client/world/hud/credits_popup.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/quests/quest_popups.h"
#include "client/world/rewards/reward_popup.h"
#include "client/world/world_scene.h"
#include "core/meta/meta_game_host.h"
#include "engine/content/assets.h"
#include "engine/device/adverts.h"
#include "engine/device/store.h"
#include "engine/drawing/scene/camera.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace Dunmere {

using Highfold::ChapterCompletedPopup;
using Kesmar::UI::PopupHost;

namespace {

// Skips itself unless a folder is named, so an ordinary test run spends no time on drawing. The
// tests check next to nothing themselves; a picture can come out wrong without a failure. Each
// test builds its own app from options(), brings it to a screen and calls take().
class ScreenPictures : public testing::Test {
protected:
    void SetUp() override {
        // A skip in SetUp keeps the test's body from running, so no app is started without a
        // folder.
        if (!photographer.hasFolder()) GTEST_SKIP() << "SCREEN_PICTURES names no folder";
    }

    // Takes the test's wishes by value and overwrites three of them: drawing, screen and cheats
    // are the fixture's, whatever the caller asked for. The other fields, such as server or
    // hasStory, pass through unchanged.
    GameOptions options(GameOptions wanted = {}) const {
        wanted.drawing = Engine::Drawing::InMemory;
        wanted.screen = photographer.smallScreen();
        wanted.hasCheats = false;
        return wanted;
    }
    // Counts the seconds down in steps of a tenth, so 1.5 seconds are about fifteen steps.
    // Rounding in the float can add one more step, and zero or less makes none.
    static void wait(Engine::TestApp& app, float seconds) {
        for (; seconds > 0; seconds -= 0.1f) app.step(0.1f);
    }
    // Waits first and takes the picture afterwards, so the screen has had time to come in. Callers
    // pass a longer time for slow arrivals and a shorter one for what soon goes away. The name has
    // to differ from those of the other pictures, which is why loops append their level, theme or
    // page.
    void take(Engine::TestApp& app, const std::string& name, float after = 1.5f) const {
        wait(app, after);
        photographer.take(app, name);
    }

    // Has to stand before photographer: members are initialised in the order of their declaration,
    // and photographer reads width. A value that does not begin with a number makes std::stof
    // throw, and this happens before SetUp can skip the test.
    const char* const width = std::getenv("SCREEN_WIDTH");
    const Photographer photographer{"SCREEN_PICTURES", {width ? std::stof(width) : 1334, 750}};
};

// Shared by the gift, lead and chapter popups, so that their pictures differ by the popup and not
// by what is in it.
ChapterCompletedPopup::Rewards gift() { return {{"Coins", 150}, {"PWR_Hammer", 1}, {"UL_UnlimitedLives", 30}}; }

// Those that come over whatever the player is doing.
const struct {
    // Also names the picture, so two entries must not share a name.
    const char* name;
    // A plain function pointer, so an entry's lambda cannot capture anything. It has to leave its
    // popup open, as the picture is taken after it returns.
    void (*show)();
} Popups[] = {
    {"account_connected",
     [] {
         PopupHost::Show<AccountLoginPopup>({{"accountType", AccountType::Google}});
     }},
    {"account_disconnect",
     [] {
         PopupHost::Show<AccountDisconnectPopup>({{"accountType", AccountType::Google}});
     }},
    {"account_conflict",
     [] {
         PopupHost::Show<AccountConflictPopup>({{"existingProgress", 41}, {"existingCoins", std::int64_t(12500)}});
     }},
    {"account_confirm", [] { PopupHost::Show<AccountConflictConfirmPopup>(); }},
    {"network_error", [] { NetworkErrorPopup::Show(NetworkErrorPopup::Message::ConnectionErrorWithRetry); }},
    {"network_error_notice", [] { NetworkErrorPopup::Show(NetworkErrorPopup::Message::DeviceTimeError); }},
    {"message", [] { PopupHost::Show<MessagePopup>("MESSAGES/saveErrorTitle", "MESSAGES/saveErrorMessage"); }},
    {"spinner", [] { PopupHost::Show<SpinnerPopup>("ASSET_DOWNLOAD/downloading"); }},
    {"force_update", [] { PopupHost::Show<ForceUpdatePopup>(); }},
    {"quit", [] { PopupHost::Show<QuitGamePopup>(); }},
    {"credits", [] { PopupHost::Show<CreditsPopup>(); }},
    {"out_of_energy", [] { PopupHost::Show<Highfold::OutOfEnergyPopup>(); }},
    {"item_info", [] { PopupHost::Show<ItemInfoPopup>()->SetConsumable("PWR_Sledgehammer", true); }},
    {"reminder_question", [] { LocalNotifications::LocalNotificationPermissionPopup::Show(6); }},
    {"reminder_later", [] { PopupHost::Show<LocalNotifications::LocalNotificationReminderPopup>(); }},
    {"reminder_blocked", [] { LocalNotifications::LocalNotificationConfirmationPopup::Show(); }},
    {"gift", [] { PopupHost::Show<Highfold::RewardPopup>()->Setup(gift(), {}); }},
    {"lead_reward", [] { PopupHost::Show<ChapterCompletedPopup>()->Setup(false, 1, gift()); }},
    {"chapter_reward", [] { PopupHost::Show<ChapterCompletedPopup>()->Setup(true, 1, gift()); }},
    {"quest_completed",
     [] {
         PopupHost::Show<QuestCompletedPopup>({{"questName", "CHAPTERS/Chapters/1/Quests/001_001/name"}});
     }},
    {"end_of_story", [] { PopupHost::Show<EndOfStoryContentPopup>(); }},
    {"new_story", [] { PopupHost::Show<EndOfStoryContentNewContentPopup>(); }},
    {"end_of_levels", [] { PopupHost::Show<EndOfContentStartPopUp>(); }},
    {"new_levels", [] { PopupHost::Show<EndOfContentEndPopUp>(); }},
    {"mail_error", [] { PopupHost::Show<Puzzle::PlayerCommunication::PlayerCommErrorPopup>(); }},
};

} // namespace

// Follows a first start from the terms to the title and on to signing in. Each tap needs the
// screen that the step before it has brought, so the order is fixed.
TEST_F(ScreenPictures, Start) {
    // Declared before the app, which gets a pointer to it: locals are destroyed in reverse order,
    // so the server outlives the app.
    TestServer server;
    SplashApp app(options({.server = &server, .acceptsTerms = false}));
    take(app, "terms", 4);
    app.tapOn("Dialog/Panel/Buttons/Confirm");
    // The title comes at no fixed moment after the terms are confirmed, so this waits for its
    // state and not for a number of seconds.
    runUntil(app, splashOffersPlay);
    take(app, "title", 4);
    app.tapOn("Cover/Front/SignIn");
    take(app, "sign_in");
    tapAt(app, PopupHost::TopmostPopup(), "Panel/Networks/Facebook");
    take(app, "sign_in_sheet");
}

// One app serves the whole table, so whatever a popup changes in the world can show in the
// pictures after it. The steps at the end of the loop set things back as far as the next picture
// needs.
TEST_F(ScreenPictures, Popups) {
    CareerApp app(options());
    app.standBefore(9);
    app.hold("Coins", 2450);
    // Fits the out_of_energy entry, which would otherwise be pictured beside a stock of energy.
    app.hold("Energy", 0);
    wait(app, 2);
    for (const auto& popup : Popups) {
        popup.show();
        take(app, popup.name);
        // The next popup must not come on top of this one or wait behind it.
        PopupHost::CloseAll();
        // Puts the bars back for the next picture, whatever the last popup did to them.
        Highfold::MainHud::Instance()->SetUIBars(true);
        wait(app, 1);
    }
}

// An action from its card to a line, and the notebook with what the way there has brought.
TEST_F(ScreenPictures, StoryAndJournal) {
    // The story has to be asked for in the options; the other tests go without it.
    CareerApp app(options({.hasStory = true}));
    app.standBefore(21);
    StoryReader reader(app);
    reader.standBefore(209, 6);
    // Standing before action 209 is a jump, so the leads found on the way are added by hand for
    // the journal to show. Ids are taken as the order of the story: the lead of 208 would be in,
    // that of 209 is not, as this action is bought further down. Actions without a lead are passed
    // over.
    for (const auto& action : Player::Instance()->StoryManager().AllActions()) {
        if (action->Id() < 209 && action->Lead()) Player::Instance()->State().CollectedItems.Add(action->Lead()->Id());
    }
    take(app, "world_story");

    tapAt(app, app.find<Highfold::JournalButton>(), "Body/Button");
    take(app, "journal_episode");
    const auto journal = PopupHost::Get<Highfold::JournalPopup>();
    for (const std::string page : {"People", "Memories"}) {
        app.tap(onScreen(below(journal, "Panel/Ribbons/" + page)) + Vector2(0, 3)); // its end sticks out of the book
        take(app, "journal_" + page);
    }
    PopupHost::CloseAll();
    for (const int id : {21, 11}) { // a person and a thing
        Highfold::JournalItemPopup::Show(Player::Instance()->StoryManager().FindItemById(id), true);
        take(app, "journal_item_" + std::to_string(id));
        PopupHost::CloseAll();
    }
    // Gives the closed popups time to go, so that the tap below reaches the hotspot.
    wait(app, 1);

    const auto controller = Highfold::CutsceneController::Instance();
    // Needs at least one visible hotspot, which the place before action 209 provides.
    const auto hotspot = controller->VisibleHotspots().at(0);
    // The hotspot stands in the world, so its position goes through the cutscene's own camera to
    // become a point on the screen that can be tapped.
    app.tap(Vector2(controller->CutsceneCamera()->worldToScreen(hotspot->transform()->position())));
    take(app, "action_card");
    reader.buy(209);
    // Does more than ask: while there is no dialogue it lets the reader answer what is in the way,
    // and the comma then yields false, so runUntil goes on. It turns true at the first line of
    // dialogue, which is left unanswered for the picture.
    const auto talks = [&] { return StoryReader::dialogue() || (reader.answer(), false); };
    runUntil(app, talks, 30, 0.1f);
    take(app, "dialogue");
}

TEST_F(ScreenPictures, WorldAndDailyLogin) {
    TestServer server;
    SyncedApp app(server, options());
    while (Player::Instance()->SagaProgress() < 8) app.winAtOnce();
    SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
    take(app, "world_map", 4);
    tapAt(app, app.find<Highfold::MetaHUD>(), "Safe/Settings/Body/Button");
    take(app, "settings");
    app.answer("Panel/Rows/Pages/Help");
    take(app, "help_desk");
    tapAt(app, app.find<HelpDeskUI>(), "ButtonLayer/Panel/Ask");
    take(app, "help_desk_question");
    // The help desk is closed through its own instance, the popups beneath it through the popup
    // host.
    KesmarHelpDesk::Instance()->CloseHelpDeskMenu();
    PopupHost::CloseAll();

    // 24 * 3600 is 86400 seconds, one whole day, so the daily login finds a new day when its
    // sequence starts below.
    app.passTime(24 * 3600);
    app.step();
    app.flush();
    const auto daily =
        Engine::Assets::get<Highfold::DailyLogin::DailyLoginController>("/templates/daily_login/DailyLoginController");
    // The sequence is started by hand on the player, so the picture does not depend on what else
    // the world would show on arrival. It gets 5 seconds to reach the state in which the pet can
    // be tapped.
    Engine::start(Player::Instance(), daily->LandingSequence());
    take(app, "daily_login", 5);
    app.answer("Panel/Mascot/Pet");
    take(app, "daily_login_reward", 5);
}

// Goes through a whole level three times: start, pause, exit questions, defeat, retry and victory.
// A fresh app for each level keeps the coins, the event and the progress of one round out of the
// next.
TEST_F(ScreenPictures, Level) {
    for (const std::string level : {"saga/14", "saga/15", "saga/30"}) {
        // The suffix keeps the three rounds' pictures apart, as in "pause", "pause_hard" and
        // "pause_extreme". Any level but the first two counts as extreme, so a fourth one in the
        // list needs a case of its own.
        const std::string kind = level == "saga/14" ? "" : level == "saga/15" ? "_hard" : "_extreme";
        CareerApp app(options());
        app.hold("Coins", 2450);
        app.standBefore(level);
        app.startEvent(CareerApp::Stake::Reward);
        app.openStartPopup();
        take(app, "level_start" + kind);
        app.answer("Panel/Play");
        take(app, "level_banner" + kind, 3);
        app.untilLevel();
        take(app, "level" + kind);
        app.makeMove();
        // Lets the move play out first, so that the pause is pressed on a board at rest.
        app.untilTurn();
        app.pressPause();
        take(app, "pause" + kind);
        app.answer("Panel/GoOn");
        // The three questions are shown directly by their class, so one running event is enough
        // for all of them. They are set up through LevelExitPopup, which the other two therefore
        // have to derive from, and the class's short name becomes the picture's, as in
        // "LevelExitPopup_hard".
        for (const auto* question : {&Engine::Class::of<LevelExitPopup>(), &Engine::Class::of<LevelExitEventPopup>(),
                                     &Engine::Class::of<LevelExitEventRewardPopup>()}) {
            const auto popup = Engine::as<LevelExitPopup>(PopupHost::Show(*question));
            popup->Setup(nullptr, GameScene::Instance()->GameStateManager()->GetObjectiveStatus(), {});
            take(app, std::string(question->shortName) + kind);
            app.answer("Panel/GoOn");
        }
        app.useUpMoves();
        // The names follow the order in which the game makes its offers. Giving up one brings the
        // next, and giving up the third leads to the retry screen.
        for (const std::string offer : {"out_of_moves", "loss_tokens", "loss_reward"}) {
            take(app, offer + kind);
            app.answer("Panel/GiveUp");
        }
        take(app, "retry" + kind);
        app.play();
        app.win();
        take(app, "completed" + kind);
    }
}

TEST_F(ScreenPictures, Shop) {
    TestServer server(true);
    ShopApp app(server, options());
    app.openShop();
    take(app, "shop");
    app.touch("Front/MoreDeals");
    take(app, "shop_deals");
    // Makes purchases fail without a store sheet. The script stays in force until it is set to
    // nullptr below, which has to happen before Bundle1 is ordered, as that picture needs the real
    // sheet.
    Engine::Store::setScript([](const auto&) { return Engine::Store::Scripted{Engine::Store::Outcome::Failed}; });
    tapAt(app, below(app.shop(), "Deals")->getAllInChildren<Highfold::Shop::ShopCoin>().front(), "Buy");
    take(app, "shop_failure");
    app.log().texts(Engine::Log::Error); // it is told there too
    app.touch("Feedback/Panel/Confirm");
    Engine::Store::setScript(nullptr);
    app.closeShop();
    app.openShop();
    app.order("Bundle1");
    take(app, "store_sheet");
    app.tapOn("StoreSheet/Panel/Buttons/Buy");
    app.untilShown("Success");
    take(app, "shop_success");
    app.receive();
    app.closeShop();
    // Shown straight through the device, with no ads service involved, so nobody waits for the
    // result and the callback is empty.
    Engine::Adverts::show({"Picture"}, [](Engine::Adverts::Result) {});
    take(app, "advert");
}

TEST_F(ScreenPictures, Events) {
    for (const std::string theme : {"NightMarket", "MaskedBall"}) {
        CareerApp app(options());
        const auto event = app.startEvent(CareerApp::Stake::Tokens);
        // The theme and the bonus are changed before InitController, so that the controller and
        // the badge meet the event as altered.
        event->theme = theme;
        event->firstAttemptBonus = 5;
        app.standBefore(15);
        app.events()->Logic().InitController();
        take(app, "event_badge_" + theme, 3);
        tapAt(app, app.find<Highfold::Events::MetaEventBadge>(), "Sign");
        take(app, "event_" + theme);
        app.answer("Panel/Progress/Prize");
        take(app, "event_prize_" + theme);
        app.answer("Panel/Info");
        take(app, "event_rules_" + theme);
        PopupHost::CloseAll();
        app.untilLevel();
        // Taken after 0.8 seconds and not the usual 1.5, to catch the toast while it is up.
        take(app, "event_toast_" + theme, 0.8f);
    }
}

TEST_F(ScreenPictures, Mail) {
    TestServer server;
    ShopApp app(server, options({.getsMail = true}));
    for (int level = 1; level < 9; ++level) app.winAtOnce();
    app.config().economyConfig.dailyLoginBonusConfig->minLevel = 100; // it would come first
    app.flush();
    SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
    // The letters arrive one at a time and in this order. Closing the first makes room for the
    // second, and both use the same popup class, so the name in the list is what tells the
    // pictures apart.
    for (const std::string letter : {"letter_gifts", "letter_news"}) {
        app.waitFor<Puzzle::PlayerCommunication::PlayerCommGenericPopup>();
        take(app, letter);
        app.answer("Panel/Close");
    }
}

} // namespace Dunmere
