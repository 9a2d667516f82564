/*
 * Decides, look by look, what a simulated player touches next. follow() handles an advert first,
 * then the store sheet, then the topmost popup, and leaves the rest to Newcomer; the overrides
 * here settle popups, the board and the world. The flags hasBadDay and goesShopping bend these
 * choices, and met records what he has seen and paid for, which later decisions read back. Chance
 * comes from below(), so one more or one fewer draw shifts the choices that follow it for the same
 * seed.
 */
#include "client/career/regular.h"

#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/level_ui/popups/pause_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/services/shop/shop_popup.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/support/career_app.h"
#include "client/support/story_reader.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/daily_login/daily_login_popup.h"
#include "client/world/hud/main_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/rules/goals/game_stats.h"
#include "engine/device/adverts.h"
#include "engine/interface/button.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>

namespace Dunmere {

bool playsLong() { return std::getenv("LONG_TESTS") != nullptr; }

using Kesmar::UI::Popup;
using Kesmar::UI::PopupHost;

static std::int64_t coins() { return WorldApp::held(ConsumableType::Coins); }

// A part that does not exist counts as hidden, so callers may ask for clones that have not been
// made yet.
static bool shows(Ref<Engine::Component> root, std::string_view path) {
    const auto part = root->transform()->child(path);
    return part && part->object()->isActive();
}

Regular::Regular(GameOptions options, unsigned seed) : Newcomer(std::move(options)), m_random(seed) {
    m_patience = 6000; // a hard level may take many tries
    m_framesALook = 2;
}

// The upper end is one higher because level() has already moved on once a level is won. With a
// range from 5 to 9 this holds from 5 to 10: at 10 he may have just won 9. It therefore also holds
// at 10 before that level is won.
bool Regular::isAdvertDue() {
    for (const auto& [name, range] : CareerApp::config().clientConfig.ads->levelCompletedAdLevelRanges) {
        if (level() >= range.min && level() <= range.max + 1) return true;
    }
    return false;
}

bool Regular::isQuestionDue() {
    using GameNotifications::LocalNotificationManager;
    return LocalNotificationManager::GetPermissionPopUpLevel(level() - 1) != LocalNotificationManager::NO_LEVEL;
}

// An empty popup host is not enough: the play button must also have come onto the screen, which it
// has not while the world is still moving in.
bool Regular::isAtRestInWorld() {
    if (!WorldScene::Instance() || SceneManager::Instance()->IsChangingScene()) return false;
    if (StoryReader::isPlaying() || !PopupHost::Empty()) return false;
    return std::ranges::any_of(Engine::findAll<PlayButton>(), [](const auto& play) { return play->IsOnScreen(); });
}

// The order is from the top layer down. An advert or the store sheet takes the touch before any
// popup of the game is looked at.
void Regular::follow() {
    if (Engine::Adverts::isShown()) {
        ++met[Engine::Adverts::shown().back().placement];
        return app().tapOn("Advert/Close");
    }
    if (Engine::find("StoreSheet")) return app().tapOn("StoreSheet/Panel/Buttons/Buy");
    const auto popup = PopupHost::TopmostPopup();
    // The exchange remembers the new popup and compares the old one. A popup is thus counted and
    // left alone on the first look, and answered from the second. If A gives way to B and then
    // comes back, A is counted twice. Without a popup the remembered one stays as it is.
    if (popup && std::exchange(m_lastPopup, popup) != popup) {
        ++met[std::string(popup->type().shortName)];
        return; // he reads it first
    }
    Newcomer::follow();
}

// Popups

void Regular::answer(Ref<Popup> popup) {
    if (const auto offer = Engine::as<OutOfMovesPopup>(popup))
        return answerOutOfMoves(popup, offer->Product()->price->amount);
    if (Engine::as<Highfold::OutOfEnergyPopup>(popup)) return answerOutOfEnergy(popup);
    if (Engine::as<Highfold::Shop::ShopPopup>(popup)) return answerShop(popup);
    if (Engine::as<PausePopup>(popup) || Engine::as<LevelExitPopup>(popup)) return tapAt(app(), popup, "Panel/Leave");
    // Takes the first button that can be pressed, other than Close. When there is none he waits
    // and looks again.
    if (Engine::as<Highfold::DailyLogin::DailyLoginPopup>(popup)) {
        for (const auto& button : popup->getAllInChildren<Engine::Button>()) {
            if (button->isInteractable() && button->name() != "Close") return app().tap(onScreen(button->object()));
        }
        return;
    }
    // The first of these that shows is pressed, so a claim goes before a plain Ok.
    for (const char* yes : {"Panel/Buttons/Claim", "Panel/Buttons/A", "Panel/Yes", "Panel/Ok"}) {
        if (shows(popup, yes)) return tapAt(app(), popup, yes);
    }
    Newcomer::answer(popup);
}

// Presses Buy and waits briefly for the coins to change. When they do not, nothing has been
// recorded, and the caller can try again on a later look. When they do, the change must be exactly
// the price.
bool Regular::pay(Ref<Popup> popup, std::int64_t price) {
    const std::int64_t before = coins();
    tapAt(app(), popup, "Panel/Buy");
    if (!runUntil(
            app(), [&] { return coins() != before; }, 0.5f))
        return false;
    EXPECT_EQ(coins(), before - price);
    return true;
}

// Once a try at most, and he keeps enough for energy.
void Regular::answerOutOfMoves(Ref<Popup> popup, std::int64_t price) {
    // On a bad day he buys moves once, and the record in met ends it for good. Otherwise the count
    // of this try decides, so each new try allows one purchase.
    const bool wantsMore = hasBadDay ? !met.contains("moves bought") : app().engine().GameStats().movePurchases == 0;
    // With moves at 900 and a refill at 600 he needs 1500 coins, or he gives up. A payment that
    // did not go through returns without giving up.
    if (wantsMore && coins() >= price + CareerApp::config().economyConfig.energyRefill.price->amount) {
        if (pay(popup, price)) ++met["moves bought"];
        return;
    }
    ++met["given up"];
    tapAt(app(), popup, "Panel/GiveUp");
}

void Regular::answerOutOfEnergy(Ref<Popup> popup) {
    const std::int64_t price = CareerApp::config().economyConfig.energyRefill.price->amount;
    // Too few coins, or an ordinary day, leave the answer to Newcomer. The bad day ends below only
    // after a refill has really been paid.
    if (!hasBadDay || coins() < price) return Newcomer::answer(popup);
    if (!pay(popup, price)) return;
    ++met["energy bought"];
    EXPECT_GT(Player::GetEnergy(), 0);
    hasBadDay = false;
}

void Regular::answerShop(Ref<Popup> shop) {
    if (shows(shop, "Success/Bought(Clone)/Confirm")) {
        // Clearing the flag here makes the next look close the shop rather than buy again. A
        // success that shows while he is not shopping is confirmed but not counted.
        if (std::exchange(goesShopping, false)) ++met["bundle bought"];
        return tapAt(app(), shop, "Success/Bought(Clone)/Confirm");
    }
    if (shows(shop, "Feedback/Panel/Confirm")) return tapAt(app(), shop, "Feedback/Panel/Confirm");
    if (shows(shop, "Success") || shows(shop, "Loading")) return;
    const char* button = goesShopping ? "Front/Bundle1/Buy" : "Safe/Close";
    if (shows(shop, button)) tapAt(app(), shop, button);
}

// The draw comes last, so it is made only when no advert is due and he is not shopping.
bool Regular::goesStraightOn() { return !isAdvertDue() && !goesShopping && below(4) == 0; }

// The world

void Regular::actInWorld() {
    // The story goes first, since it may have to be tapped on or paid for before the world counts
    // as at rest.
    if (actInStory() || !isAtRestInWorld()) return;
    if (goesShopping) return tapAt(app(), Highfold::MainHud::Instance()->Coin(), "Body/Button");
    Newcomer::actInWorld();
}

// False when the story has nothing that he can pay for.
bool Regular::actInStory() {
    if (StoryReader::isPlaying()) return true;
    if (const auto hud = Engine::find<Highfold::ActionHotspotHUD>()) {
        if (shows(hud, "ActionCard(Clone)/Card/Buy")) tapAt(app(), hud, "ActionCard(Clone)/Card/Buy");
        // While the card is there it holds the turn, even if its Buy button is not showing yet.
        return true;
    }
    const auto controller = Highfold::CutsceneController::Instance();
    if (!controller) return false;
    auto hotspots = controller->VisibleHotspots();
    // The end of the story is kept until its popup has been met, and is sorted out before the cost
    // is asked for. Others go when inactive or too dear.
    std::erase_if(hotspots, [&](const auto& hotspot) {
        if (hotspot->IsEndOfStory) return met.contains("EndOfStoryContentPopup");
        return hotspot->Inactive || !Player::Instance()->GetMetaGame()->CanPay(hotspot->ActionData()->Cost());
    });
    // below() takes the remainder by its limit, so it must not be called with an empty list.
    if (hotspots.empty()) return false;
    const auto chosen = hotspots[std::size_t(below(int(hotspots.size())))];
    app().tap(Vector2(controller->CutsceneCamera()->worldToScreen(chosen->transform()->position())));
    return true;
}

// The board

void Regular::actOnBoard() {
    const bool isScripted = GameScene::Instance()->GameStateManager()->ForcedMove().has_value();
    const bool hasHadEnough = hasBadDay && met.contains("moves bought") && met.contains("given up");
    if (hasHadEnough && !isScripted && app().engine().MovesMade() > 0 && !FTUE::IsRunning()) {
        // A bad day ends by running out of energy, which cannot happen while it is infinite. So
        // time is moved on before he leaves.
        if (Player::IsEnergyInfinite()) app().passTime(1800);
        return app().tap(onScreen(GameScene::Instance()->PauseButton()));
    }
    isScripted ? Newcomer::actOnBoard() : make(chooseMove());
}

Regular::Move Regular::chooseMove() {
    // The score ranks first and a random number second. Scores 2, 5 and 5 give the 2 on a bad day
    // and one of the two 5s otherwise. There must be at least one move, as both ends of the map
    // are read unchecked.
    std::map<std::pair<std::int64_t, int>, Move> ranked; // equal ones by chance
    for (const auto& [score, move] : scoredMoves()) ranked[{score, below(1000)}] = move;
    return hasBadDay ? ranked.begin()->second : ranked.rbegin()->second;
}

} // namespace Dunmere
