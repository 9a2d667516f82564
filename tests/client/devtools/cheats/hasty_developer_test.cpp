/*
 * Plays the app with seeded random input while cheats and console are within reach, then checks
 * that a player can still get back to the world. The first phase makes up to 150 antics of taps,
 * keys, scrolling and typing. The second removes the console and the cheat buttons and has up to
 * 300 tries to close what is open. The seed picks the starting place and is handed to WildPlayer.
 * A program that quits ends both phases and counts as a pass.
 */
#include "client/devtools/cheats/cheat.h"
#include "client/devtools/cheats/level_cheats_popup.h"
#include "client/devtools/logs/console.h"
#include "client/scenes/scene_manager.h"
#include "client/support/synced_app.h"
#include "client/support/wild_player.h"
#include "engine/device/dialogs.h"
#include "engine/interface/button.h"
#include "engine/interface/scroll_view.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace Dunmere {
namespace {

using Kesmar::UI::PopupHost;

void pressCheatsButton(LevelApp& app, WildPlayer& wild) {
    if (const auto button = app.find("Cheats/Safe/Button")) wild.tap(onScreen(button), 0);
}

class WildDeveloper : public testing::TestWithParam<int> {};
// Setting LONG_TESTS to anything, even an empty string, raises the seeds from 2 to 40, as the
// pointer alone is tested.
INSTANTIATE_TEST_SUITE_P(Seed, WildDeveloper, testing::Range(0, std::getenv("LONG_TESTS") ? 40 : 2));

TEST_P(WildDeveloper, CanStillPlayAfterwards) {
    TestServer server(true);
    SyncedApp app(server, {.showsCheats = true});
    Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Other; });
    if (GetParam() % 2) app.untilLevel();
    WildPlayer wild(app, unsigned(GetParam()));
    const auto pressInConsole = [&] {
        // Counts back from the last button: of 20 buttons, fromEnd 0 to 7 taps index 19 down to
        // 12.
        const auto buttons = Console::Instance()->getAllInChildren<Engine::Button>();
        const int fromEnd = wild.below(std::min(8, int(buttons.size()))); // before them stand the rows
        wild.tap(onScreen(buttons[buttons.size() - 1 - std::size_t(fromEnd)]->object()), 0);
    };
    const auto scrollAnywhere = [&] {
        const auto popup = PopupHost::TopmostPopup();
        const auto view = popup ? popup->getInChildren<Engine::ScrollView>() : nullptr;
        if (view) view->setNormalisedPosition(Engine::Axis::Vertical, float(wild.below(11)) / 10);
    };
    const auto forgiveRefusals = [&] {
        // The results are dropped on purpose: these entries may turn up or not, depending on the
        // antics.
        app.log().has(Engine::Log::Exception, "is no number");
        app.log().has(Engine::Log::Exception, "is not a valid placement"); // until a new day's login is through
        app.log().has(Engine::Log::Error, "----- Error with ");            // the store's sheet was not paid
    };
    for (int antic = 0; antic < 150 && !Engine::App::isQuitting() && !HasFailure(); ++antic) {
        SCOPED_TRACE("antic " + std::to_string(antic));
        const int kind = wild.below(20);
        // Kind 0 presses in the console in any case. While Show() is true, so do kinds 1 to 13,
        // and 14 to 19 go on to the popup branches below.
        if (kind == 0 || (Console::Instance()->Show() && kind < 14)) {
            pressInConsole();
        } else if (kind == 1) {
            app.key(Engine::Key::Backspace);
        } else if (kind == 2) {
            wild.act();
        } else if (PopupHost::Empty()) {
            if (wild.isInLevel() && kind < 10) wild.act();
            pressCheatsButton(app, wild);
        } else {
            if (const auto cheats = PopupHost::Get<LevelCheatsPopup>(); cheats && kind < 12) {
                wild.tap(onScreen(cheats->getInChildren<Engine::TextInput>()->object()), 0);
                app.type("7");
            }
            scrollAnywhere();
            wild.hurry();
        }
        wild.wait(1 + wild.below(15));
        forgiveRefusals();
    }

    wild.liftFingers();
    Engine::destroy(Console::Instance()->object()); // its buttons, and those of the cheats, would lead round in circles
    Cheat::LeaveOutObjects();
    for (const auto& button : Engine::findAll<Kesmar::UI::CheatsVisibilityTag>()) Engine::destroy(button->object());
    for (int tries = 0; tries < 300 && !Engine::App::isQuitting(); ++tries) { // a reset ends the program
        app.run(0.5f);
        const bool isInWorld = Engine::find<PlayButton>() && !SceneManager::Instance()->IsChangingScene();
        // This return is the pass. After 300 tries without it, the check below holds only if the
        // program is quitting.
        if (isInWorld && PopupHost::Empty()) return;
        wild.below(3) == 0 ? app.key(Engine::Key::Back) : wild.tapAnyButton();
        forgiveRefusals();
    }
    const auto popup = PopupHost::TopmostPopup();
    EXPECT_TRUE(Engine::App::isQuitting())
        << "No way leads back to the world from " << SceneManager::GetActiveSceneNames().at(0) << " "
        << (popup ? popup->name() : "");
}

} // namespace
} // namespace Dunmere
