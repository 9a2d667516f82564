/*
 * Plays at random for a while and then finds the way back on purpose. runWild() spends its antics
 * through m_fingers while the line to the server is spoilt and healed, and ends with fingers
 * lifted and the line restored. comeToWorld() and startLevel() then use the ordinary looks of
 * Regular, with m_wantsLevel telling the overrides whether to get out or to go on into a level.
 * expectServerAgrees() belongs after the calm, when the line is whole again.
 */
#include "client/career/wild_regular.h"

#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/pause_popup.h"
#include "client/online/accounts/account_conflict_popup.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/support/story_reader.h"
#include "client/support/synced_app.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Dunmere {

using Engine::Key;
using Kesmar::UI::PopupHost;

// The options are copied into the base, not moved, because the server is read from them
// afterwards. It must be given and must outlive the player, who keeps a reference. The
// reachability found here is what healLine() puts back.
WildRegular::WildRegular(GameOptions options, unsigned seed)
    : Regular(options, seed), m_server(*options.server), m_reachability(Engine::Network::reachability()) {
    m_patience = 1500;
    m_fingers.emplace(app(), seed);
}

WildRegular::~WildRegular() { forgiveErrorsOfWildPlay(app(), true); }

void WildRegular::restart(Ending ending, double secondsLater) {
    healLine(); // a start waits for the login, and his patience is another test's
    forgiveErrorsOfWildPlay(app(), true);
    Regular::restart(ending, secondsLater);
    // The fingers hold on to the app they were given, so they are made anew after a start. Their
    // seed comes from his own generator, which keeps the run repeatable.
    m_fingers.emplace(app(), unsigned(below(1 << 30)));
}

// Wild

void WildRegular::runWild(int antics) {
    for (; antics > 0 && !testing::Test::HasFailure(); --antics) {
        // An antic may have closed the game, so it is started again before the next one touches
        // it.
        if (Engine::App::isQuitting()) restart(Ending::Quit, 20);
        if (below(12) == 0) changeLine();
        act();
        note();
    }
    m_fingers->liftFingers();
    healLine();
}

// Of 80 draws, one restarts the game, two leave it for a while and four press the back key. The
// other 73 go on to the touches below. The breaks are 20 seconds, ten minutes, three hours and a
// day.
void WildRegular::act() {
    constexpr double Breaks[] = {20, 600, 3 * 3600, 24 * 3600};
    switch (below(80)) {
    case 0:
        return restart(below(2) ? Ending::Quit : Ending::Killed, Breaks[below(4)]);
    case 1:
    case 2:
        return leaveForAWhile();
    case 3:
    case 4:
    case 5:
    case 6:
        app().key(Key::Back);
        return m_fingers->wait(below(30));
    }
    if (PopupHost::IsOpen<AccountConflictConfirmPopup>() && below(2)) app().type("ok");
    if (m_fingers->isAtBoard() && below(3)) return actInLevel();
    // The target is passed as a function, since what can be touched changes from one touch to the
    // next.
    m_fingers->hurry([this] { return anyTarget(); });
}

void WildRegular::actInLevel() {
    switch (below(12)) {
    case 0:
        return m_fingers->lose();
    case 1:
        return m_fingers->win();
    default:
        return m_fingers->act();
    }
}

// Focus goes before the pause and returns after it, so the game sees a whole absence with time
// passing inside. One in four lasts 18000, the others 5.
void WildRegular::leaveForAWhile() {
    app().focus(false);
    app().pause(true);
    app().passTime(below(4) ? 5 : 5 * 3600);
    app().pause(false);
    app().focus(true);
    m_fingers->wait(below(30));
}

// Mostly a button; else what the story or the guide offers, or a tap that only wants the talk to go on.
Vector2 WildRegular::anyTarget() {
    const auto controller = Highfold::CutsceneController::Instance();
    const auto hotspots = controller && !StoryReader::isPlaying()
                              ? controller->VisibleHotspots()
                              : std::vector<Highfold::CutsceneController::Hotspot>();
    // Nothing is drawn when there is no hotspot, so the same seed takes other choices as soon as
    // the screen differs.
    if (!hotspots.empty() && below(3) == 0) {
        const auto hotspot = hotspots[std::size_t(below(int(hotspots.size())))];
        return Vector2(controller->CutsceneCamera()->worldToScreen(hotspot->transform()->position()));
    }
    if (const auto tip = Engine::find("FingerTip"); tip && below(3) == 0) return onScreen(tip);
    const auto buttons = buttonsInReach();
    if (buttons.empty() || below(6) == 0) return Engine::Screen::size() / 2;
    return middleOnScreen(*buttons[std::size_t(below(int(buttons.size())))]);
}

// Healing first keeps one spoilt line from piling onto the last. The server draws from his
// generator too.
void WildRegular::changeLine() {
    healLine();
    m_server.spoilLine(8, [this](int count) { return below(count); });
}

void WildRegular::healLine() {
    m_server.heal();
    Engine::Network::setReachability(m_reachability);
}

// Calm

void WildRegular::comeToWorld() {
    m_wantsLevel = false;
    int restful = 0; // looks: what comes after an arrival takes its time
    playUntil([&] {
        // Nine restful looks in a row are needed. A popup after the eighth sets the count back to
        // 0, and so does an open action card.
        restful = isAtRestInWorld() && !Engine::find<Highfold::ActionHotspotHUD>() ? restful + 1 : 0;
        return restful > 8;
    });
}

void WildRegular::startLevel() {
    m_wantsLevel = true;
    playUntil([&] { return isAtBoard(); });
}

// Answering here skips the count in met and the look for reading that Regular gives a new popup.
void WildRegular::follow() {
    const auto popup = PopupHost::TopmostPopup();
    if (popup && FTUE::IsRunning() && below(3) == 0) return answer(popup); // the lesson may lie behind it
    Regular::follow();
}

void WildRegular::answer(Ref<Kesmar::UI::Popup> popup) {
    if (m_wantsLevel || Engine::as<PausePopup>(popup) || Engine::as<LevelExitPopup>(popup))
        return Regular::answer(popup);
    const auto buttons = buttonsInReach();
    // Two looks press the back key and the third a random button, for popups that do not yield to
    // the key. The count runs on from one popup to the next.
    if (++m_looks % 3 > 0 || buttons.empty()) return app().key(Key::Back);
    app().tap(middleOnScreen(*buttons[std::size_t(below(int(buttons.size())))]));
}

// Lessons bind him to some moves, and hold back the button for the pause.
void WildRegular::actOnBoard() {
    const auto pause = GameScene::Instance()->PauseButton();
    const auto isPause = [&](const auto& button) { return button->object() == pause; };
    // With the pause button in reach he leaves through it, and answer() sends the popups after it
    // to Regular, which presses Leave. Otherwise he plays on as a newcomer.
    if (std::ranges::none_of(buttonsInReach(), isPause)) return Newcomer::actOnBoard();
    app().tap(onScreen(pause));
}

void WildRegular::actInWorld() {
    if (Engine::find<Highfold::ActionHotspotHUD>()) return app().key(Key::Back);
    // Without the wish for a level he touches nothing here, which lets comeToWorld() count its
    // restful looks.
    if (m_wantsLevel) Newcomer::actInWorld();
}

void WildRegular::expectServerAgrees() {
    // Operations still waiting would make the two sides differ, so they are sent and finished
    // before the comparison.
    const Running flush = ClientOperationManager::Instance()->Flush(nullptr, SyncedApp::RequestType::Optional);
    EXPECT_TRUE(runUntil(app(), [&] { return flush->IsFinished(); }));
    SyncedApp::expectInSyncWith(m_server);
}

} // namespace Dunmere
