#pragma once

#include "client/support/level_app.h"
#include "core/board/runtime/point.h"

#include <functional>
#include <random>
#include <string>
#include <utility>
#include <vector>

namespace Engine {
class Button;
}

namespace Dunmere {

Vector2 middleOnScreen(const Engine::Component& widget); // of its rectangle, wherever the pivot lies
std::vector<Ref<Engine::Button>> buttonsInReach();       // those that a finger would press, also of the device's sheets

// What refused purchases, long pauses and restarts may log, and a bad line besides. Any other error fails the test when
// the game ends.
void forgiveErrorsOfWildPlay(Engine::TestApp& app, bool hasBadLine);

// A hasty player who waits for nothing: quick swaps with and without a match, taps, second fingers, buttons, the back
// key and lost focus, at any moment and with uneven frames. The same seed gives the same play.
//
// Buttons are found by their class, so a new screen is played as it is. What else it needs becomes a new antic.
class WildPlayer {
public:
    WildPlayer(LevelApp& app, unsigned seed);

    void addAntic(int weight, std::function<void()> antic);
    void act(); // one antic, and a moment until the next

    // So many antics in the level that is open, or fewer if the player leaves it. Whenever the board rests, it must
    // show what the engine has. At the end the player must be able to get out.
    void playLevel(int antics);

    // What antics are made of
    int below(int limit) { return int(m_random() % unsigned(limit)); }
    void wait(int frames); // each of another length
    void tap(Vector2 point, int finger);
    void drag(Vector2 from, Vector2 to, int finger);
    void tapAnyButton();                                   // of the topmost popup, if there is one
    void hurry();                                          // buttons twice, two at once, or together with the back key
    void hurry(const std::function<Vector2()>& anyButton); // among those that the test chooses
    void press(Vector2 point, int finger);
    void release(int finger);
    Vector2 anyButton();
    void tapTogether(Vector2 first, Vector2 second);
    void swipe(std::pair<Point, Point> swap);
    void liftFingers();
    bool isInLevel() const;

    // A level's ends, quickly. Then its moves count no more.
    bool isAtBoard() const; // with nothing before it
    void followHint();
    void lose(); // with this move
    void win();

private:
    static constexpr int Fingers = 3;

    Point anyCell();
    Point anyNeighbour(Point cell);
    std::pair<Point, Point> anyMatch(); // a swap that makes one, if there is any
    void answerPopup();
    void expectBoardAtRest();
    void expectWayOut();

    LevelApp& m_app;
    std::mt19937 m_random;
    std::vector<std::function<void()>> m_antics; // each as often as it weighs
    bool m_isDown[Fingers] = {};
    Point m_heldCell;
    Ref<Engine::Object> m_level;
};

} // namespace Dunmere
