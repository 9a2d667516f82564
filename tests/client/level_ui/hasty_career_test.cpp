// A hasty player goes from the world through levels and all their popups, and must never meet a dead end.
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/support/wild_player.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud/play_button.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <set>
#include <utility>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The wild player, with what takes him quickly to either end of a level. Everything else he does with his fingers.
class HastyPlayer {
public:
    // Keeps a reference, so the app has to outlive the player. The test declares it first for that
    // reason.
    HastyPlayer(CareerApp& app, unsigned seed) : m_app(app), m_wild(app, seed) {}

    // Does at least five antics. The place is noted before the checks so that a failure's trail
    // includes it, and the fingers are lifted at the end so that no touch lasts into the next
    // phase.
    void playAWhile() {
        for (int antics = 5 + m_wild.below(60); antics > 0 && !testing::Test::HasFailure(); --antics) {
            act();
            note();
            ASSERT_GE(m_app.held(ConsumableType::Coins), 0) << m_trail;
            ASSERT_GE(m_app.held("Energy"), 0) << m_trail;
        }
        m_wild.liftFingers();
    }

    // Tries up to 80 times to get out, with 0.7 seconds after each step for popups and scenes to
    // follow. Arriving is not enough: play button and coins must be visible, and nothing may be
    // left held.
    void expectWayToWorld() {
        for (int tries = 0; tries < 80 && !staysInWorld(); ++tries) {
            stepTowardsWorld();
            m_app.run(0.7f);
            note();
        }
        ASSERT_TRUE(staysInWorld()) << "No way out of " << place() << " after " << m_trail;
        EXPECT_TRUE(m_app.find<PlayButton>()->IsOnScreen()) << m_trail;
        EXPECT_TRUE(Highfold::MainHud::Instance()->Coin()->IsOnScreen()) << m_trail;
        expectNothingHeld();
    }

    void expectPlayStartsLevel() {
        // An empty store gets one unit, so that a missing level means a dead end and not a lack of
        // energy.
        if (m_app.held("Energy") == 0) m_app.hold("Energy", 1);
        m_app.untilLevel();
        ASSERT_TRUE(m_wild.isAtBoard()) << place() << " after " << m_trail;
        expectNothingHeld();
        // The number of moves left is read before the hint is followed. If it is the same a second
        // later, the board has ignored the move.
        const int moves = m_app.engine().MovesLeft();
        m_wild.followHint();
        m_app.run(1);
        EXPECT_NE(m_app.engine().MovesLeft(), moves) << "The board takes no move after " << m_trail;
    }

    const std::set<std::string>& seen() const { return m_seen; }

private:
    void act() {
        if (!m_wild.isAtBoard()) return m_wild.hurry();
        // Of the twelve values one loses, one wins, four hurry and the rest play on with the
        // fingers.
        switch (m_wild.below(12)) {
        case 0:
            return m_wild.lose();
        case 1:
            return m_wild.win();
        case 2:
        case 3:
        case 4:
        case 5:
            return m_wild.hurry();
        default:
            return m_wild.act();
        }
    }

    // A popup is dealt with before the board, since it can lie on top of it. One with a Leave
    // button is answered there, others get the Back key. While scenes change and no popup is open,
    // nothing is done and the caller just waits.
    void stepTowardsWorld() {
        const auto popup = PopupHost::TopmostPopup();
        if (popup && popup->transform()->child("Panel/Leave")) {
            m_app.answer("Panel/Leave");
        } else if (popup) {
            m_app.key(Engine::Key::Back);
        } else if (m_wild.isAtBoard()) {
            m_app.pressPause();
        }
    }

    // Asks twice, two seconds apart, because a popup or another scene may follow the arrival. An
    // open popup counts as not being there: the place is then World/ and its name.
    bool staysInWorld() {
        if (place() != "World") return false;
        m_app.run(2);
        return place() == "World";
    }

    void expectNothingHeld() {
        EXPECT_FALSE(GameTimeManager::GameClock()->IsPaused()) << m_trail;
        EXPECT_EQ(FTUE::VisibilityLocks(), std::set<std::string>{}) << m_trail;
    }

    // A scene change comes first, as the current scene says little while it lasts. The names of
    // the open popups are appended, so a popup opening or closing also counts as a new place.
    static std::string place() {
        std::string place = SceneManager::Instance()->IsChangingScene() ? "Between"
                            : SceneManager::IsIn<WorldScene>()          ? "World"
                                                                        : "Level";
        for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
            if (popup) place += "/" + std::string(popup->type().shortName);
        }
        return place;
    }

    void note() {
        // The exchange stores the new place and returns the old one, so the trail grows only on a
        // change. m_place starts empty, which brings in the first place too.
        if (std::exchange(m_place, place()) != place()) m_trail += " " + m_place;
        // Cuts from the front, possibly in the middle of a name, to keep the last 250 characters.
        if (m_trail.size() > 250) m_trail.erase(0, m_trail.size() - 250);
        if (const auto popup = PopupHost::TopmostPopup()) m_seen.emplace(popup->type().shortName);
    }

    CareerApp& m_app;
    WildPlayer m_wild;
    std::string m_place;
    std::string m_trail; // the last places, for the message of a failure
    std::set<std::string> m_seen;
};

} // namespace

// LONG_TESTS=1 plays many more seeds.
class HastyCareer : public testing::TestWithParam<int> {};
// Any value of LONG_TESTS counts, even 0, as only its presence is asked for. The end of the range
// is exclusive: usually seeds 0 to 5.
INSTANTIATE_TEST_SUITE_P(Seed, HastyCareer, testing::Range(0, std::getenv("LONG_TESTS") ? 240 : 6));

TEST_P(HastyCareer, MeetsNoDeadEnd) {
    const int seed = GetParam();
    CareerApp app;
    // Seed 4 starts at 1, seed 5 at 14 + 5 = 19. Stake, coins and energy also follow from seed and
    // round, so each run can be repeated.
    app.standBefore(seed % 5 == 4 ? 1 : 14 + seed % 9);
    app.startEvent(CareerApp::Stake(seed % 3));
    HastyPlayer player(app, unsigned(seed));
    for (int round = 0; round < 4 && !HasFailure(); ++round) {
        app.hold(ConsumableType::Coins, seed % 2 ? 20000 : 500);
        app.hold("Energy", round % 2 ? 0 : 2);
        player.playAWhile();
        // A failed ASSERT leaves only the method it is in, so each phase asks for failures before
        // it goes on.
        if (!HasFailure()) player.expectWayToWorld();
        // Rounds 0 and 2 end at a board and rounds 1 and 3 in the world, so the antics begin in
        // both places.
        if (!HasFailure() && round % 2 == 0) player.expectPlayStartsLevel();
    }
    if (!HasFailure()) player.expectPlayStartsLevel();
    // Writes the popups that were met into the test report, which shows what the seeds have
    // reached.
    for (const auto& popup : player.seen()) RecordProperty(popup, "seen");
}
