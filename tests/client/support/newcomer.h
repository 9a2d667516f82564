#pragma once

#include "client/framework/views/popup.h"
#include "client/support/ear.h"
#include "client/support/splash_app.h"
#include "support/test_folder.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Dunmere {

// A player who knows nothing of the game. He starts it with lessons and story, on an empty data folder or a copy of the
// given one, presses where card or finger say, and plays for the goals. One with a mind of his own overrides what he
// chooses.
class Newcomer {
public:
    enum class Ending { Quit, Killed };
    // Called when a card, popup, finger or scene shows that has not shown at this level and move before.
    using AtNewStep = std::function<void()>;

    explicit Newcomer(GameOptions options = {});
    virtual ~Newcomer() = default;

    LevelApp& app() { return *m_app; }
    const std::string& trail() const { return m_trail; } // the last steps, for the message of a failure

    // Fails when he stays at one level for too long.
    void playUntil(const std::function<bool()>& isDone, const AtNewStep& atNewStep = {});
    void playToLevel(int goal, const AtNewStep& atNewStep = {}); // to its board

    // Hours later, so that the levels that were cut short have not used up the energy.
    virtual void restart(Ending ending, double secondsLater = 3 * 3600);

protected:
    using Move = Core::GameShared::MoveSuggestionFinder::Suggestion;
    using ScoredMove = std::pair<std::int64_t, Move>;

    virtual void follow(); // one look at the screen, and at most one touch
    virtual void answer(Ref<Kesmar::UI::Popup> popup);
    virtual void actOnBoard();
    virtual void actInWorld();
    virtual bool goesStraightOn(); // after a win, and not by the world

    static int level();
    bool isAtBoard();
    std::vector<ScoredMove> scoredMoves(); // all that the board has, by their worth for the goals
    void make(const Move& move);
    void note(); // where he is, in the trail

    int m_patience = 1500; // looks at one level, a quarter of a second or more apart
    int m_framesALook = 5;

private:
    void start();
    void look();
    std::string describeStep();

    const TestFolder m_folder;
    GameOptions m_options;
    int m_runs = 0, m_goal = 0;
    std::optional<SplashApp> m_app;
    Ear m_ear;
    Base::Date m_runBegan;
    std::set<std::string> m_steps;
    std::string m_trail;
};

} // namespace Dunmere
