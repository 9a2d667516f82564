// From an empty data folder to the board of level 8, by touches alone.
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/level_objectives_banner.h"
#include "client/story/content/story_manager.h"
#include "client/support/newcomer.h"
#include "client/support/story_reader.h"
#include "client/support/wild_player.h"
#include "client/support/world_app.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/meta/operations/bundle_operations.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <utility>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

constexpr int GoalLevel = 8;
const bool playsLong = std::getenv("LONG_TESTS") != nullptr;
const int hardGoalLevel = playsLong ? GoalLevel : 5; // of the runs with mishaps; the gift comes before level 5

// The lessons and the tutorials of the guide that this run of the program has begun.
std::vector<std::string> taught(Newcomer& player) {
    std::vector<std::string> names;
    for (const std::string& line : player.app().log().texts(Engine::Log::Info)) {
        for (const std::string begin : {"Showing tutorial: ", "Run tutorial "}) {
            if (line.starts_with(begin)) names.push_back(line.substr(begin.size()));
        }
    }
    return names;
}

void expectGiftPaidOnce(const Newcomer& player) {
    const auto isGift = [](const auto& operation) {
        return dynamic_cast<const Core::GameShared::FtueEndOperation*>(&*operation) != nullptr;
    };
    EXPECT_EQ(std::ranges::count_if(Player::Instance()->Data().clientOperations.operations, isGift), 1)
        << player.trail();
}

void expectNothingHeld() {
    EXPECT_FALSE(GameTimeManager::GameClock()->IsPaused());
    EXPECT_FALSE(Kesmar::Managers::InputManager::Instance()->DisableBackButton);
    EXPECT_FALSE(FTUE::IsHidden());
    EXPECT_FALSE(Engine::find("FingerTip"));
}

void expectNoPopupTwice() {
    std::set<std::string> kinds;
    for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
        EXPECT_TRUE(!popup || kinds.emplace(popup->type().shortName).second) << popup->name() << " is open twice";
    }
}

// Buttons twice and together, taps anywhere and the back key, with no regard to what is on the screen.
void goWild(WildPlayer& wild, LevelApp& app, int antics) {
    for (; antics > 0 && !Engine::App::isQuitting() && !testing::Test::HasFailure(); --antics) {
        switch (wild.below(5)) {
        case 0:
            app.key(Engine::Key::Back);
            wild.wait(1 + wild.below(10));
            break;
        case 1: {
            const int x = wild.below(Engine::Screen::width()), y = wild.below(Engine::Screen::height());
            wild.tap({float(x), float(y)}, 0);
            break;
        }
        case 2:
            wild.act();
            break;
        default:
            wild.hurry();
        }
        expectNoPopupTwice();
    }
    wild.liftFingers();
}

} // namespace

TEST(FirstMinutes, TeachEverythingOnceAndInOrder) {
    Newcomer player;
    player.playToLevel(GoalLevel);
    const std::vector<std::string> expected = {"FirstSwap",   "SecondSwap",       "ThirdSwap",    "ObjectivesAndMoves",
                                               "FirstAction", "FirstPlay",        "FourInARow",   "UseLineCleaner",
                                               "LeftBar",     "SecondAction",     "Square",       "UsePaperPlane",
                                               "CaseFile",    "NextLevel",        "Corner",       "UseBomb",
                                               "PicketFence", "BackToWorld",      "Gift",         "RescueItem",
                                               "Hammer",      "FiveInARow",       "UseLightning", "Dust",
                                               "TwoBoosters", "RocketBombBooster"};
    EXPECT_EQ(taught(player), expected);
    expectGiftPaidOnce(player);
    expectNothingHeld();
}

// The first hotspot comes before level 1 then, and without a star.
TEST(FirstMinutes, GoOnAfterASkipOverTheWayToTheFirstLevel) {
    Newcomer player;
    bool hasSkipped = false;
    player.playToLevel(3, [&] {
        if (StoryReader::line() != "dialogue_3_1:0") return;
        StoryReader reader(player.app());
        reader.watch(StoryReader::Pace::Skips);
        hasSkipped = true;
        ASSERT_EQ(reader.offeredActions(), std::vector{102});
    });
    EXPECT_TRUE(hasSkipped);
    EXPECT_EQ(std::ranges::count(taught(player), "FirstAction"), 1);
    EXPECT_TRUE(Player::Instance()->StoryManager().IsActionCompleted(103));
    expectNothingHeld();
}

// From the last move of a level to the first of the next, in seconds of the game and not of the machine. Before level 2
// and 3 comes the story, before 5 a gift and how it is used.
TEST(FirstMinutes, KeepTheirPaceForWhoTapsThrough) {
    class Hurried : public Newcomer {
    public:
        using Newcomer::Newcomer;
        std::map<int, double> secondsTo; // a level

    protected:
        void follow() override {
            const auto game = GameScene::Instance();
            const bool isWon = game && game->GameStateManager()->Gamelogic() && app().isOver();
            const bool isShown = isWon || Engine::find<LevelObjectivesBanner>();
            if (isShown && PopupHost::Empty()) return app().tap(Engine::Screen::size() * 0.5f);
            Newcomer::follow();
        }
        void actOnBoard() override {
            const double now = Engine::Time::now();
            if (level() != std::exchange(m_level, level())) secondsTo[m_level] = now - m_lastMove;
            m_lastMove = now;
            Newcomer::actOnBoard();
        }
        bool goesStraightOn() override { return true; }

    private:
        int m_level = 0;
        double m_lastMove = 0;
    };
    Hurried player;
    player.playUntil([&] { return player.secondsTo.contains(7); });
    for (const int level : {4, 6, 7}) EXPECT_LT(player.secondsTo[level], 15) << "to level " << level;
}

// Each scripted turn once, by the way out or by closing the window. A newcomer fails where only one move counts and
// nobody says why.
TEST(FirstMinutes, SayAgainWhatAGivenUpLessonHasSaid) {
    class Waverer : public Newcomer {
    public:
        std::set<std::pair<int, int>> givenUp; // levels, and the moves made there

    protected:
        void actOnBoard() override {
            const auto scene = GameScene::Instance();
            const std::pair turn(level(), app().engine().MovesMade());
            m_isLeaving = scene->GameStateManager()->ForcedMove() && givenUp.insert(turn).second;
            if (!m_isLeaving) return Newcomer::actOnBoard();
            if (givenUp.size() % 2 == 0) return restart(Ending::Quit);
            const Vector3 button = scene->PauseButton()->transform()->position();
            app().tap(Vector2(Engine::Camera::main()->worldToScreen(button)));
        }
        void answer(Ref<Kesmar::UI::Popup> popup) override {
            if (m_isLeaving && popup->transform()->child("Panel/Leave")) return tapAt(app(), popup, "Panel/Leave");
            Newcomer::answer(popup);
        }

    private:
        bool m_isLeaving = false;
    };
    Waverer player;
    player.playToLevel(hardGoalLevel);
    EXPECT_GE(player.givenUp.size(), 9U);
    expectNothingHeld();
}

class WildFirstMinutes : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seed, WildFirstMinutes, testing::Range(0, playsLong ? 40 : 1));

TEST_P(WildFirstMinutes, MeetNoDeadEnd) {
    Newcomer player;
    auto seed = unsigned(GetParam()) * 1000;
    player.playToLevel(hardGoalLevel, [&] {
        WildPlayer wild(player.app(), ++seed);
        goWild(wild, player.app(), 1 + wild.below(4));
    });
    expectGiftPaidOnce(player);
    expectNothingHeld();
}

// At which of the steps the program ends, and how.
struct Restarts {
    int every, first;
    bool isKilled;
};
static void PrintTo(const Restarts& restarts, std::ostream* out) {
    *out << (restarts.isKilled ? "killed" : "quit") << " every " << restarts.every << " from " << restarts.first;
}

// A restart hides the later cards of a lesson without a scripted move, so some runs leave steps out.
static std::vector<Restarts> allRestarts() {
    if (!playsLong) return {{.every = 13, .first = 5, .isKilled = true}};
    std::vector<Restarts> all;
    for (const bool isKilled : {false, true}) {
        all.push_back({1, 0, isKilled});
        for (int first = 0; first < 4; ++first) all.push_back({4, first, isKilled});
    }
    return all;
}

class RestartedFirstMinutes : public testing::TestWithParam<Restarts> {};
INSTANTIATE_TEST_SUITE_P(Steps, RestartedFirstMinutes, testing::ValuesIn(allRestarts()));

TEST_P(RestartedFirstMinutes, GoOnWhereTheyWere) {
    const Restarts restarts = GetParam();
    Newcomer player;
    int steps = 0;
    player.playToLevel(hardGoalLevel, [&] {
        if (steps++ % restarts.every != restarts.first) return;
        const int level = Player::Instance()->CurrentLevelNumber();
        player.restart(restarts.isKilled ? Newcomer::Ending::Killed : Newcomer::Ending::Quit);
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), level);
    });
    expectGiftPaidOnce(player);
    expectNothingHeld();
}
