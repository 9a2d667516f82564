// From an empty data folder to the board of level 8, by touches alone.
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/online/scene_manager.h"
#include "client/playback/game_action_handler.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/typewriter.h"
#include "client/support/career_app.h"
#include "client/support/pupil.h"
#include "client/support/splash_app.h"
#include "client/support/story_reader.h"
#include "client/support/wild_player.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/rewards/reward_popup.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/operations/bundle_operations.h"
#include "engine/device/screen.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <optional>
#include <set>
#include <utility>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

constexpr int GoalLevel = 8;
const bool playsLong = std::getenv("LONG_TESTS") != nullptr;
const int hardGoalLevel = playsLong ? GoalLevel : 5; // of the runs with mishaps; the gift comes before level 5

// A player who knows nothing of the game, and presses where card, finger or hint say.
class Newcomer {
public:
    // Called when a card, popup, finger or scene shows that has not shown at this level and move before.
    using AtNewStep = std::function<void()>;

    Newcomer() { start(); }

    LevelApp& app() { return *m_app; }

    void playToLevel(int goal, const AtNewStep& atNewStep = {}) {
        constexpr int Patience = 1500; // looks at the screen, of a quarter of a second or more
        for (int looks = 0, reached = 0; !testing::Test::HasFailure(); ++looks) {
            if (Engine::App::isQuitting()) restart(Ending::Quit);
            if (std::exchange(reached, level()) != level()) looks = 0;
            if (reached >= goal && isAtBoard() && !FTUE::IsRunning()) return;
            ASSERT_LT(looks, Patience) << "No way on after " << m_trail;

            const std::string step = describeStep();
            if (!m_trail.ends_with(step)) m_trail = m_trail.substr(m_trail.size() > 600 ? 100 : 0) + " | " + step;
            SCOPED_TRACE(m_trail);
            if (m_steps.insert(step).second && atNewStep) {
                atNewStep();
            } else {
                follow();
                wait(0.25f);
            }
        }
    }

    enum class Ending { Quit, Killed };

    // Hours later, so that the levels that were cut short have not used up the energy.
    void restart(Ending ending) {
        namespace fs = std::filesystem;
        const fs::path next = fs::path(m_folder.path()) / std::to_string(m_runs + 1);
        if (ending == Ending::Killed)
            fs::copy(m_data, next, fs::copy_options::recursive); // without what quitting writes
        m_app.reset();
        if (ending == Ending::Killed) m_data = next;
        ++m_runs;
        start();
    }

    // The lessons and the tutorials of the guide that this run of the program has begun.
    std::vector<std::string> taught() {
        std::vector<std::string> names;
        for (const std::string& line : app().log().texts(Engine::Log::Info)) {
            for (const std::string begin : {"Showing tutorial: ", "Run tutorial "}) {
                if (line.starts_with(begin)) names.push_back(line.substr(begin.size()));
            }
        }
        return names;
    }

    void expectGiftPaidOnce() {
        const auto isGift = [](const auto& operation) {
            return dynamic_cast<const Core::GameShared::FtueEndOperation*>(&*operation) != nullptr;
        };
        EXPECT_EQ(std::ranges::count_if(Player::Instance()->Data().clientOperations.operations, isGift), 1) << m_trail;
    }

    void expectNothingHeld() {
        EXPECT_FALSE(GameTimeManager::GameClock()->IsPaused());
        EXPECT_FALSE(Kesmar::Managers::InputManager::Instance()->DisableBackButton);
        EXPECT_FALSE(FTUE::IsHidden());
        EXPECT_FALSE(Engine::find("FingerTip"));
    }

    void wait(float seconds) {
        for (; seconds > 0.01f; seconds -= 0.05f) app().step(0.05f);
    }

private:
    void start() {
        m_app.emplace(
            GameOptions{.isTaught = true, .hasStory = true, .data = m_data, .secondsLater = m_runs * 3 * 3600.});
        untilLoggedIn(*m_app);
    }

    static int level() { return Player::Instance()->CurrentLevelNumber(); }
    static bool isBetweenScenes() { return SceneManager::Instance()->IsChangingScene(); }
    static Ref<GameStateManager> game() {
        const auto scene = GameScene::Instance();
        return scene && scene->GameStateManager()->Gamelogic() ? scene->GameStateManager() : nullptr;
    }
    bool isAtBoard() {
        if (!game() || isBetweenScenes() || !PopupHost::Empty() || FTUE::IsBlocking() || app().isOver()) return false;
        const auto scene = GameScene::Instance();
        return !scene->GameActionHandler()->IsBusy() && !scene->IsInputLocked() && game()->IsTurnEnded();
    }

    std::string describeStep() {
        std::string step = "level " + std::to_string(level());
        if (isBetweenScenes()) return step + " loading";
        step += WorldScene::Instance() ? " world" : game() ? " board" : splashOffersPlay() ? " title" : "";
        if (game() && !app().isOver()) step += " move " + std::to_string(std::min(app().engine().MovesMade(), 3));
        if (StoryReader::isPlaying()) step += " story " + StoryReader::line().substr(0, StoryReader::line().find(':'));
        for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
            if (popup) step += " " + std::string(popup->type().shortName);
        }
        for (const auto& typed : Engine::findAll<Typewriter>()) {
            if (const auto text = typed->get<Kesmar::UI::LocalizedSdfText>()) step += " " + text->LocalizationKey();
        }
        return Engine::find("FingerTip") ? step + " finger" : step;
    }

    void follow() {
        if (isBetweenScenes()) return;
        if (splashOffersPlay()) return app().tap(onScreen(app().find("Cover/Front/Play")));
        if (StoryReader(app()).answer()) return;
        if (const auto tip = Engine::find("FingerTip"); tip && isUnderGuide()) return app().tap(onScreen(tip));
        if (!FTUE::IsHidden() && followLesson(app())) return;
        if (const auto popup = PopupHost::TopmostPopup()) return answer(popup);
        if (isAtBoard()) return makeMove();
        if (Engine::find("Guide face")) return app().tap(Engine::Screen::size() * 0.5f);
        if (const auto play = WorldScene::Instance() ? app().find("HUD/Safe/Play/Body/Button") : nullptr) {
            if (play->isActive()) app().tap(onScreen(play));
        }
    }

    static bool isUnderGuide() {
        const auto popup = PopupHost::TopmostPopup();
        return !popup || Engine::as<LevelStartPopup>(popup) || Engine::as<LevelCompletedPopup>(popup);
    }

    void answer(Ref<Kesmar::UI::Popup> popup) {
        if (Engine::as<LevelStartPopup>(popup)) return tapAt(app(), popup, "Panel/Play");
        if (const auto offer = Engine::as<OutOfMovesPopup>(popup)) {
            const bool canPay = WorldApp::held(ConsumableType::Coins) >= offer->Product()->price->amount;
            return tapAt(app(), popup, canPay ? "Panel/Buy" : "Panel/GiveUp");
        }
        if (popup->transform()->child("Panel/GoOn"))
            return tapAt(app(), popup, "Panel/GoOn"); // lessons hold the back key
        if (Engine::as<LevelCompletedPopup>(popup)) {
            const bool takesNext = level() == GoalLevel - 1; // otherwise he goes by the world
            return takesNext ? tapAt(app(), popup, "Stage/Next") : app().tap(Engine::Screen::size() * 0.5f);
        }
        if (const auto gift = Engine::as<Highfold::RewardPopup>(popup)) {
            return app().tap(onScreen(gift->ClaimButton()->object()));
        }
        if (Engine::as<Highfold::OutOfEnergyPopup>(popup)) app().passTime(3600);
        app().key(Engine::Key::Back);
    }

    void makeMove() {
        const auto move = app().engine().GetSuggestedMove(game()->ForcedMove().has_value());
        ASSERT_TRUE(move);
        const Vector2 from = app().on(move->source), to = app().on(move->target);
        if (move->source == move->target) { // a power-up takes one tap, a booster two
            app().tap(to);
            if (move->powerUp == PowerUpType::None) app().tap(to);
            return;
        }
        app().press(from);
        app().step();
        app().move(to);
        app().step();
        app().release();
    }

    const TestFolder m_folder;
    std::string m_data = std::filesystem::path(m_folder.path()) / "0";
    int m_runs = 0;
    std::optional<SplashApp> m_app;
    std::set<std::string> m_steps;
    std::string m_trail; // the last steps, for the message of a failure
};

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
    const std::vector<std::string> expected = {
        "FirstSwap",  "SecondSwap",     "ThirdSwap",   "ObjectivesAndMoves", "FirstAction", "FirstPlay",
        "FourInARow", "UseLineCleaner", "LeftBar",     "SecondAction",       "Square",      "UsePaperPlane",
        "NextLevel",  "Corner",         "UseBomb",     "BackToWorld",        "Gift",        "Hammer",
        "FiveInARow", "UseLightning",   "TwoBoosters", "RocketBombBooster"};
    EXPECT_EQ(player.taught(), expected);
    player.expectGiftPaidOnce();
    player.expectNothingHeld();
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
    EXPECT_EQ(std::ranges::count(player.taught(), "FirstAction"), 1);
    EXPECT_TRUE(Player::Instance()->StoryManager().IsActionCompleted(103));
    player.expectNothingHeld();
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
    player.expectGiftPaidOnce();
    player.expectNothingHeld();
}

// At which of the steps the program ends, and how.
struct Restarts {
    int every, first;
    bool isKilled;
};
static void PrintTo(const Restarts& restarts, std::ostream* out) {
    *out << (restarts.isKilled ? "killed" : "quit") << " every " << restarts.every << " from " << restarts.first;
}

// A restart hides the later cards of its lesson, so some runs leave steps out.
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
    player.expectGiftPaidOnce();
    player.expectNothingHeld();
}
