#pragma once

#include "client/support/newcomer.h"

#include <map>
#include <random>
#include <string>

namespace Dunmere {

bool playsLong(); // LONG_TESTS is set

// A newcomer who stays. The greedy bot chooses his moves, his stars go into the story, and he takes what he is offered.
// The same seed gives the same career.
class Regular : public Newcomer {
public:
    Regular(GameOptions options, unsigned seed);

    int below(int limit) { return int(m_random() % unsigned(limit)); }
    static bool isAdvertDue();   // after the level that he is about to win, or has just won
    static bool isQuestionDue(); // about reminders, after the level that he has just won
    bool isAtRestInWorld();

    // What he does next, apart from playing well.
    bool hasBadDay = false; // he plays his worst until he has bought moves, lost, run out of energy and bought that
    bool goesShopping = false;

    std::map<std::string, int> met; // popups by their classes, adverts by their placements, and what he has paid for

protected:
    void follow() override;
    void answer(Ref<Kesmar::UI::Popup> popup) override;
    void actOnBoard() override;
    void actInWorld() override;
    bool goesStraightOn() override;

private:
    void answerOutOfMoves(Ref<Kesmar::UI::Popup> popup, std::int64_t price);
    void answerOutOfEnergy(Ref<Kesmar::UI::Popup> popup);
    void answerShop(Ref<Kesmar::UI::Popup> shop);
    bool pay(Ref<Kesmar::UI::Popup> popup, std::int64_t price); // false while it takes no touches
    bool actInStory();
    Move chooseMove();

    std::mt19937 m_random;
    Ref<Kesmar::UI::Popup> m_lastPopup;
};

} // namespace Dunmere
