/*
 * Plays the game erratically from a seeded generator and checks that the board and the way out
 * survive it. playLevel() repeats act(), which answers a popup or runs one entry of the weighted
 * list m_antics. Antics are made of presses, moves, releases and waits, and m_isDown keeps track
 * of fingers that stay down from one antic to another. The draws share one generator, so adding or
 * reordering one changes the play that follows from a seed.
 */
#include "client/support/wild_player.h"

#include "client/board_view/grid_view.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "core/board/config/level_configuration.h"
#include "core/rules/goals/economy.h"
#include "engine/device/screen.h"
#include "engine/device/system_sheet.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/ui_rect.h"

#include <gtest/gtest.h>

namespace Dunmere {

using Kesmar::UI::PopupHost;

Vector2 middleOnScreen(const Engine::Component& widget) {
    const auto rect = Engine::as<Engine::UiRect>(widget.transform());
    // Local points count from the pivot. With the pivot at (0, 1) and a size of 200 by 100 the
    // middle is at (100, -50). A canvas without a touch camera already has its world coordinates
    // on the screen.
    const Vector3 middle = rect->toWorld().point(Vector3((Vector2(0.5f, 0.5f) - rect->pivot()) * rect->size(), 0));
    const auto camera = widget.getInParents<Engine::Canvas>()->root()->touchCamera();
    return camera ? camera->worldToScreen(middle) : middle;
}

std::vector<Ref<Engine::Button>> buttonsInReach() {
    const auto sheets = Engine::findAll<Engine::SystemSheet>();
    // An open sheet hides the game's buttons from the result, and only the last sheet found
    // counts.
    if (!sheets.empty()) return sheets.back()->getAllInChildren<Engine::Button>();
    auto all = Engine::findAll<Engine::Button>();
    std::erase_if(all, [](const Ref<Engine::Button>& button) {
        if (!button->isInteractable() || !Engine::as<Engine::UiRect>(button->transform())) return true;
        const auto hits = Engine::EventSystem::cast(middleOnScreen(*button));
        // The front hit may be a part of the button, such as its label, so the button is looked
        // for among its parents. A covered button yields something else and is dropped.
        return hits.empty() || hits.front()->getInParents<Engine::Button>() != button;
    });
    return all;
}

void forgiveErrorsOfWildPlay(Engine::TestApp& app, bool hasBadLine) {
    // None of these errors has to occur, so the results are ignored.
    app.log().has(Engine::Log::Error, "----- Error with ");                          // the store's sheet was not paid
    app.log().has(Engine::Log::Error, "The access token is unknown or has expired"); // it came in a long pause
    app.log().has(Engine::Log::Error, "Session was disposed"); // a restart has overtaken a request
    if (!hasBadLine) return;
    for (const char* text : {"Couldn't connect to server", "failed with 500", "status 500", "Failed to remove network",
                             "Server side error during login"}) {
        app.log().has(Engine::Log::Error, text);
    }
}

WildPlayer::WildPlayer(LevelApp& app, unsigned seed) : m_app(app), m_random(seed) {
    // Outside a level such an antic does nothing but still uses its turn. The stored functions
    // keep the this pointer, so the player must not be copied or moved while they are in use.
    const auto inLevel = [this](int weight, std::function<void()> antic) {
        addAntic(weight, [this, antic] {
            if (isInLevel()) antic();
        });
    };
    inLevel(14, [this] { swipe(anyMatch()); });
    inLevel(8, [this] {
        const Point cell = anyCell();
        swipe({cell, anyNeighbour(cell)});
    });
    inLevel(6, [this] { // a move, and more swaps among the tiles that it brings down
        const auto move = anyMatch();
        swipe(move);
        for (int swaps = 0; swaps < 4; ++swaps) {
            wait(5 + below(15));
            // The level may have ended during the wait, and the choice of cells below needs its
            // scene.
            if (!isInLevel()) return;
            // From one column left to one right of the move's target and up to three rows above
            // it.
            const int across = below(3) - 1, up = below(4);
            const Point cell = move.second + Point(across, up);
            swipe(below(3) ? std::pair(cell, anyNeighbour(cell)) : anyMatch());
        }
    });
    inLevel(4, [this] { // a swap by two taps
        const auto [from, to] = anyMatch();
        // Half of the time the second tap goes to a random neighbour, which need not make a match.
        const Vector2 first = m_app.on(from), second = m_app.on(below(2) ? to : anyNeighbour(from));
        tap(first, 0);
        tap(second, 0);
    });
    inLevel(3, [this] { // a second tap sets a booster off
        const Vector2 point = m_app.on(anyCell());
        for (int taps = 1 + below(2); taps > 0; --taps) tap(point, 0);
    });
    inLevel(4, [this] { // a finger lies on a tile while other things happen, and drags it much later
        // This antic takes two turns. The first puts finger 1 down and remembers the cell; the
        // next one drawn drags and lifts it, unless liftFingers() came between. Swipes use finger
        // 0 and buttons finger 2, so they can happen meanwhile.
        if (!m_isDown[1]) return press(m_app.on(m_heldCell = anyCell()), 1);
        m_app.move(m_app.on(anyNeighbour(m_heldCell)), 1);
        wait(1);
        release(1);
    });
    inLevel(2, [this] {
        const auto buttons = Engine::findAll<PowerUpButtonView>();
        if (!buttons.empty()) tap(middleOnScreen(*buttons[std::size_t(below(int(buttons.size())))]), 2);
    });
    addAntic(1, [this] { tapAnyButton(); });
    addAntic(1, [this] { m_app.key(Engine::Key::Back); });
    addAntic(1, [this] {
        const bool isPaused = below(2);
        m_app.focus(false);
        if (isPaused) m_app.pause(true);
        if (isPaused) m_app.pause(false);
        wait(below(3));
        m_app.focus(true);
    });
}

void WildPlayer::addAntic(int weight, std::function<void()> antic) {
    // Storing a copy per unit of weight lets act() draw evenly. The constructor's weights add up
    // to 44, so the matching swipe comes 14 times in 44, and a further antic of weight 6 would
    // come 6 times in 50.
    m_antics.insert(m_antics.end(), std::size_t(weight), antic);
}

void WildPlayer::act() {
    // Half of the turns ignore an open popup, so antics also run while it is up.
    if (!PopupHost::Empty() && below(2)) {
        answerPopup();
    } else {
        m_antics[std::size_t(below(int(m_antics.size())))]();
    }
    // Two times in three the pause is 0 to 7 frames, otherwise 0 to 39.
    wait(below(3) ? below(8) : below(40));
}

// Mostly it goes back, or it would soon have left every level.
void WildPlayer::answerPopup() { below(4) ? m_app.key(Engine::Key::Back) : tapAnyButton(); }

// Fingers

void WildPlayer::wait(int frames) {
    // Most frames last 8 to 33 milliseconds, and about one in twenty is a hitch of 150. A wait is
    // therefore a number of frames, not a span of time.
    for (; frames > 0; --frames) m_app.step(below(20) ? float(8 + below(26)) / 1000 : 0.15f);
}

void WildPlayer::press(Vector2 point, int finger) {
    // A finger that is still down has to lift before it can press again.
    release(finger);
    m_app.press(point, finger);
    m_isDown[finger] = true;
    wait(1);
}

void WildPlayer::release(int finger) {
    // The flag is cleared as it is read, and a finger that is not down costs no frame. That is why
    // liftFingers() can call this for all of them.
    if (!std::exchange(m_isDown[finger], false)) return;
    m_app.release(finger);
    wait(1);
}

void WildPlayer::liftFingers() {
    for (int finger = 0; finger < Fingers; ++finger) release(finger);
}

void WildPlayer::tap(Vector2 point, int finger) {
    press(point, finger);
    release(finger);
}

void WildPlayer::drag(Vector2 from, Vector2 to, int finger) {
    press(from, finger);
    // The finger covers the whole way in a single move, with one frame before it and one after.
    m_app.move(to, finger);
    wait(1);
    release(finger);
}

Vector2 WildPlayer::anyButton() {
    const auto popup = PopupHost::TopmostPopup();
    auto buttons = popup ? popup->getAllInChildren<Engine::Button>() : Engine::findAll<Engine::Button>();
    std::erase_if(buttons, [](const auto& button) { return !button->isInteractable(); });
    const auto count = int(buttons.size());
    // With no button to choose, the middle of the screen is returned, so callers have a point to
    // tap in any case. Unlike buttonsInReach(), this does not check whether the button is covered.
    return count > 0 ? middleOnScreen(*buttons[std::size_t(below(count))]) : Engine::Screen::size() / 2;
}

void WildPlayer::tapAnyButton() { tap(anyButton(), 2); }

void WildPlayer::tapTogether(Vector2 first, Vector2 second) {
    // press() and release() each step a frame, so this goes to the app directly to get both
    // fingers down in the same one. Lifting them first keeps m_isDown true to the app's state.
    liftFingers();
    m_app.press(first, 0);
    m_app.press(second, 2);
    wait(1);
    m_app.release(0);
    wait(below(2) ? 0 : below(20));
    m_app.release(2);
    wait(1);
}

void WildPlayer::hurry() {
    hurry([this] { return anyButton(); });
}

void WildPlayer::hurry(const std::function<Vector2()>& anyButton) {
    const Vector2 button = anyButton();
    // Draws 5 to 7 take the default, so three in eight are a plain tap.
    switch (below(8)) {
    case 0:
        tapTogether(button, button);
        break;
    case 1:
        // The second draw may give the same button again.
        tapTogether(button, anyButton());
        break;
    case 2: // impatiently, also on what comes to lie there next
        for (int taps = 2 + below(3); taps > 0; --taps) {
            tap(button, 2);
            wait(below(20));
        }
        break;
    case 3: // the back key while the finger is down, or as it lifts
        press(button, 2);
        m_app.key(Engine::Key::Back);
        // With 0 frames the finger lifts right after the key, with 1 it stays down a frame longer.
        wait(below(2));
        release(2);
        break;
    case 4:
        tap(button, 2);
        wait(below(20));
        m_app.key(Engine::Key::Back);
        break;
    default:
        tap(button, 2);
    }
    wait(below(2) ? below(10) : below(60));
}

// The board

bool WildPlayer::isInLevel() const {
    const auto scene = GameScene::Instance();
    // The scene is tested first because the rest goes through it. One that is being left may still
    // exist, hence the check for a scene change.
    return scene && scene->GameStateManager()->IsLevelLoaded() && !SceneManager::Instance()->IsChangingScene();
}

Point WildPlayer::anyCell() {
    const auto board = GameScene::Instance()->GridView();
    // Cells are drawn until one lies on the board, so this needs an open level with at least one
    // such cell.
    for (;;) {
        const int x = below(board->GridWidth()), y = below(board->LevelConfig().height);
        if (!board->IsOffScreen(x, y)) return {x, y};
    }
}

Point WildPlayer::anyNeighbour(Point cell) {
    const Point steps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    // The result may lie outside the board.
    return cell + steps[below(4)];
}

std::pair<Point, Point> WildPlayer::anyMatch() {
    const auto game = GameScene::Instance()->GameStateManager();
    const auto& locked = GameScene::Instance()->GridView()->LockedTiles();
    // After 200 rejected pairs the next one is returned whatever it is, so the search ends even on
    // a board without a match. Callers cannot count on a valid swap.
    for (int tries = 200;; --tries) {
        const Point from = anyCell(), to = anyNeighbour(from);
        const bool isFree = !locked.contains(game->GetTileId(from)) && !locked.contains(game->GetTileId(to));
        if (tries == 0 || (isFree && game->CanMove(from, to) && game->IsValidMove(from, to))) return {from, to};
    }
}

void WildPlayer::swipe(std::pair<Point, Point> swap) { drag(m_app.on(swap.first), m_app.on(swap.second), 0); }

// A level

bool WildPlayer::isAtBoard() const { return isInLevel() && PopupHost::Empty() && !m_app.isOver(); }

void WildPlayer::followHint() {
    // Without a hint no move is made.
    if (const auto hint = m_app.engine().GetSuggestedMove(false)) swipe({hint->source, hint->target});
}

// Uses up the moves directly until one is left. The last is spent by a real swipe, so the level
// ends the way it does in play.
void WildPlayer::lose() {
    while (m_app.engine().MovesLeft() > 1) m_app.engine().Economy().ConsumeMove();
    followHint();
}

void WildPlayer::win() {
    if (m_app.engine().MovesLeft() == 0) return;
    // A long run of hints must not end for lack of moves.
    m_app.engine().Economy().GainItem("Moves", 100, Core::GameShared::ConsumableGainType::Free);
    for (int moves = 0; moves < 150 && isAtBoard(); ++moves) {
        wait(40);
        // The level may have been won during the wait, so the board is checked again.
        if (isAtBoard()) followHint();
    }
}

void WildPlayer::playLevel(int antics) {
    m_app.untilTurn();
    // This reference tells whether the level still stands: the loops here and in the checks stop
    // once it tests false.
    m_level = GameScene::Instance();
    for (int i = 1; i <= antics && m_level && !testing::Test::HasFailure(); ++i) {
        SCOPED_TRACE("antic " + std::to_string(i));
        act();
        // With 40 antics the board is checked after the 15th and the 30th.
        if (i % 15 == 0) expectBoardAtRest();
    }
    if (!testing::Test::HasFailure()) expectWayOut();
}

void WildPlayer::expectBoardAtRest() {
    liftFingers();
    m_app.run(0.6f);
    // Up to five back presses clear the popups. If that does not lead back to the board, the check
    // is skipped and not counted as a failure.
    for (int tries = 0; tries < 5 && m_level && !PopupHost::Empty() && !m_app.isOver(); ++tries) {
        m_app.key(Engine::Key::Back);
        m_app.run(0.6f);
    }
    const auto isPlaying = [this] {
        return m_level && isInLevel() && PopupHost::Empty() && !m_app.isOver() &&
               GameScene::Instance()->GameStateManager()->ClientLevelInfo().exitScreen ==
                   Analytics::LevelExitScreen::None;
    };
    if (!isPlaying()) return;
    m_app.run(0.6f); // the last swap is made, or has glided back
    m_app.untilTurn();
    m_app.run(0.6f);
    // Asked again, because the level may have ended while the board came to rest.
    if (isPlaying()) m_app.expectBoardShowsEngine();
}

void WildPlayer::expectWayOut() {
    liftFingers();
    // Random buttons must lead out within 600 taps. Winning, losing and quitting all count, as
    // only the end of the level's scene matters.
    for (int tries = 0; tries < 600 && m_level; ++tries) {
        tapAnyButton();
        m_app.run(0.3f);
    }
    EXPECT_FALSE(m_level) << "The player can neither finish nor leave the level";
}

} // namespace Dunmere
