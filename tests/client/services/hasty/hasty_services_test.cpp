// A hasty player goes from the title screen through accounts, settings, shop, adverts, events and mail, while server,
// store and network come and go. He must never meet a dead end, and gets what he has paid for exactly once.
#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/online/accounts/account_conflict_popup.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/splash_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/support/synced_app.h"
#include "client/support/wild_player.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "core/rules/goals/economy.h"
#include "core/wire/billing.h"
#include "engine/device/network.h"
#include "engine/device/sign_in.h"
#include "engine/device/store.h"
#include "engine/device/system_sheet.h"
#include "engine/drawing/scene/camera.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace Dunmere;
using Engine::Button;
using Kesmar::UI::PopupHost;

namespace {

// Offline starts the game without a server, and Good leaves the line alone. Slow and Bad have it
// spoiled again and again while he plays.
enum class Line { Offline, Good, Slow, Bad };

// The part of an operation in a request that the counts below need. An index that stays at -1
// marks a bundle; from 0 on it is the tier of an event.
struct ToldOperation {
    int id = 0, index = -1;
    std::int64_t timestamp = 0;
    std::string type, bundleId, eventId;
};
struct ToldOperations {
    std::vector<ToldOperation> operations;
};
// Base::fromJson finds the members by these described names, so they have to match the keys the
// game sends.
BOOST_DESCRIBE_STRUCT(ToldOperation, (), (id, index, timestamp, type, bundleId, eventId))
BOOST_DESCRIBE_STRUCT(ToldOperations, (), (operations))

// One player on one device. When he quits the game, he starts it again.
class HastyCustomer {
public:
    // The order matters. The other player's game is played and flushed first, so that the server
    // knows its account, then this player's own past is written into his folder, and only then
    // does the watched game start. Each earlier game ends with its block before the next begins.
    // Offline there can be no other game to meet.
    HastyCustomer(Line line, int level, bool meetsOtherGame, unsigned seed)
        : m_line(line), m_meetsOtherGame(meetsOtherGame && line != Line::Offline), m_seed(seed) {
        if (m_meetsOtherGame) {
            SyncedApp other(m_server);
            SessionManager::Instance()->AddNetwork(Velcor::FacebookNetworkCredentialsBuilder::Create("theirs"), {});
            winUntil(12);
            other.flush();
        }
        // This uses the same folder as the later starts, so they find the player at the given
        // level. For level 1 an empty folder will do.
        if (level > 1) {
            CareerApp earlier(options());
            winUntil(level);
        }
        start();
    }
    ~HastyCustomer() { forgiveErrorsOfWildPlay(*m_app, m_line == Line::Bad); }

    // He does 20 to 99 things and changes the line before about one in ten. The loop ends at the
    // first failure, so that the trail still ends near its cause.
    void playAWhile() {
        for (int antics = 20 + m_wild->below(80); antics > 0 && !testing::Test::HasFailure(); --antics) {
            if (m_wild->below(10) == 0) changeTheLine();
            act();
            note();
        }
        // A finger still held down would disturb the calm steps that follow.
        m_wild->liftFingers();
    }

    // With the line healed, the player must get back to the world by calm steps and find it in
    // order: buttons on screen, the right number of coins, a running clock and a working Back key.
    // Callers have to look for failures themselves, as an ASSERT leaves just this function.
    void expectWayToWorld() {
        m_server.heal();
        Engine::Network::setReachability(m_reachability);
        for (int tries = 0; !staysInWorld(); ++tries) {
            ASSERT_LT(tries, 150) << "No way out of " << place() << " after " << m_trail;
            stepTowardsWorld(tries);
            wait(0.8f);
            note();
        }
        EXPECT_TRUE(m_app->find<PlayButton>()->IsOnScreen()) << m_trail;
        const auto coins = Highfold::MainHud::Instance()->Coin();
        EXPECT_TRUE(coins->IsOnScreen()) << m_trail;
        EXPECT_EQ(coins->Value(), WorldApp::held("Coins")) << m_trail;
        // Whatever paused the game clock on the way must have let it go again.
        EXPECT_FALSE(GameTimeManager::GameClock()->IsPaused()) << m_trail;

        // In the bare world Back has to open something, which place() then adds to the name. The
        // second Back is there to close it again.
        m_app->key(Engine::Key::Back);
        wait(0.5f);
        EXPECT_NE(place(), "World") << "The back key is dead after " << m_trail;
        m_app->key(Engine::Key::Back);
        wait(0.5f);
    }

    void expectPlayStartsLevel() {
        // The wild play may have used up or taken away all energy, and that is no dead end.
        if (WorldApp::held("Energy") == 0) WorldApp::hold("Energy", 1);
        enterLevelFromWorld(*m_app);
        m_app->untilTurn();
        ASSERT_TRUE(m_wild->isInLevel()) << place() << " after " << m_trail;
    }

    // What is still on its way arrives within some starts: of several equal packs, one at a time.
    void expectEachGoodOnce() {
        // Without a server there is no record of requests to count in.
        if (m_line == Line::Offline) return;
        // There is at least one start and there are at most eight. The loop ends early once the
        // server has heard as many claims as purchases for each product.
        for (int starts = 0; starts < 8 && (starts == 0 || bought() != claimedProducts()); ++starts) {
            start();
            m_confirmsPurchases = true;
            // Without this wrapper a fatal failure inside would end the inner function but not
            // this loop.
            ASSERT_NO_FATAL_FAILURE(expectWayToWorld());
            ClientOperationManager::Instance()->Flush();
            wait(2);
        }
        EXPECT_EQ(m_server.log(), std::vector<std::string>());
        if (m_meetsOtherGame) return; // each game has its own gifts, and goods may stay in the first
        // A product may be bought many times, so its claims are compared with its purchases. Event
        // tiers and gifts have no purchase to compare with and must come exactly once.
        EXPECT_EQ(claimedProducts(), bought()) << m_trail;
        for (const auto& [tier, times] : claimed("SinglePlayerClaim")) EXPECT_EQ(times, 1) << tier;
        for (const auto& [bundle, times] : claimed("ClaimBundle")) {
            if (bundle.starts_with("Gift-")) {
                EXPECT_EQ(times, 1) << bundle;
            }
        }
    }

private:
    // The game

    static void winUntil(int level) {
        while (Player::Instance()->CurrentLevelNumber() < level) SyncedApp::winAtOnce();
    }

    // The clock of the game must not run backwards between starts. Each start comes an hour after
    // the one before, plus all the time spent in the background: at the third start, after one
    // absence of five hours, it is 3 * 3600 + 18000 = 28800 seconds.
    GameOptions options() {
        return {.data = m_folder.path(),
                .secondsLater = 3600.0 * m_starts + m_secondsAway,
                .server = m_line == Line::Offline ? nullptr : &m_server};
    }

    // Ends the running game, if there is one, and starts it again on the same folder and server.
    // Everything that belongs to one run is set up anew here, while the trail and the clock go on.
    void start() {
        if (m_app) forgiveErrorsOfWildPlay(*m_app, m_line == Line::Bad);
        // The wild player works on the app, so he has to go before it does.
        m_wild.reset();
        m_app.reset();
        ++m_starts;
        GameOptions asPlayer = options();
        asPlayer.acceptsTerms = false;
        asPlayer.getsMail = true;
        // Each start gets a seed of its own, so he does not repeat himself, yet a failing run can
        // be played again: seed 2 gives 203 at its third start.
        m_wild.emplace(m_app.emplace(asPlayer), m_seed * 100 + unsigned(m_starts));
        // This is read before the line is first spoiled, for it is the value to which the line is
        // later healed.
        m_reachability = Engine::Network::reachability();
        changeTheLine();
        if (!m_meetsOtherGame) return;
        // A sign-in to Facebook yields the account that already belongs to the other game, which
        // brings about the conflict of accounts.
        Engine::SignIn::setScript([](const std::string& network) {
            const Engine::SignIn::Answer theirs{.account = Engine::SignIn::accountOf("theirs")};
            return network == "Facebook" ? std::optional(theirs) : std::nullopt;
        });
    }

    void wait(float seconds) {
        for (; seconds > 0; seconds -= 0.05f) m_app->step(0.05f);
    }

    void changeTheLine() {
        if (m_line != Line::Slow && m_line != Line::Bad) return;
        // Healing first keeps one disturbance from piling up on another. The new one draws its
        // chances from the wild player, so it too can be repeated from the seed.
        m_server.heal();
        Engine::Network::setReachability(m_reachability);
        m_server.spoilLine(m_line == Line::Slow ? 2 : 7, [this](int count) { return m_wild->below(count); });
    }

    // Haste

    void act() {
        // One choice of 0 to 19 decides everything below. 0 and 1 are used up before the board is
        // asked about, so there 2 to 11 lose, 12 to 16 win and 17 to 19 pause.
        const int choice = m_wild->below(20);
        if (choice == 0) return leaveForAWhile();
        if (choice == 1) {
            m_app->key(Engine::Key::Back);
            return m_wild->wait(m_wild->below(30));
        }
        if (isAtBoard()) return choice < 12 ? lose() : choice < 17 ? win() : pressPause();
        if (PopupHost::IsOpen<AccountConflictConfirmPopup>() && choice < 10) m_app->type("ok");
        // Only 2 and 3 are left below 4 here, so he gets no energy or 3. Being short of energy or
        // coins leads him to offers he would otherwise seldom see.
        if (place() == "World" && choice < 4) WorldApp::hold("Energy", choice == 2 ? 0 : 3);
        if (place() == "World" && choice == 4) WorldApp::hold("Coins", 20);
        // The hasty way is handed a function instead of a point, so a button can be picked from
        // what is on the screen at that time. The other way is one tap and then some patience.
        if (choice < 12) return m_wild->hurry([this] { return anyButton(); });
        m_wild->tap(anyButton(), 0);
        m_wild->wait(m_wild->below(40));
    }

    // On the title screen the back key ends the game, unless a popup takes it.
    bool wouldQuit() const { return SceneManager::IsIn<SplashScene>() && !PopupHost::Empty(); }

    // Focus goes before the pause and comes back after it. Three times in four he is away for 5
    // seconds, otherwise for 5 hours. The sum is kept for the clock of later starts.
    void leaveForAWhile() {
        m_app->focus(false);
        m_app->pause(true);
        const int seconds = m_wild->below(4) ? 5 : 5 * 3600;
        m_app->passTime(seconds);
        m_secondsAway += seconds;
        m_app->pause(false);
        m_app->focus(true);
        m_wild->wait(m_wild->below(30));
    }

    // The place is exactly "Level" only when no popup, help desk or system sheet lies above the
    // board.
    bool isAtBoard() { return m_wild->isInLevel() && place() == "Level" && !m_app->isOver(); }

    // The button stands in the scene and not on a canvas, so the camera has to turn its position
    // into a point on the screen.
    void pressPause() {
        const Vector3 button = GameScene::Instance()->PauseButton()->transform()->position();
        m_wild->tap(Vector2(Engine::Camera::main()->worldToScreen(button)), 0);
    }

    void followHint() {
        const auto hint = m_app->engine().GetSuggestedMove(false);
        if (hint) m_wild->swipe({hint->source, hint->target});
    }

    // The engine uses up all moves but one, and the last is swiped so that the level ends through
    // play. With 5 moves left, 4 are consumed.
    void lose() {
        while (m_app->engine().MovesLeft() > 1) m_app->engine().Economy().ConsumeMove();
        followHint();
        wait(2);
    }

    void win() {
        if (m_app->engine().MovesLeft() == 0) return;
        m_app->engine().Economy().GainItem("Moves", 100, Core::GameShared::ConsumableGainType::Free);
        // The bound keeps a level that will not end from holding up the test. The loop also stops
        // as soon as a popup covers the board.
        for (int moves = 0; moves < 150 && isAtBoard(); ++moves) {
            followHint();
            wait(1);
        }
    }

    // What a finger can reach

    static Ref<Engine::SystemSheet> sheet() {
        const auto sheets = Engine::findAll<Engine::SystemSheet>();
        return sheets.empty() ? nullptr : sheets.back();
    }

    // Those that lead deeper count more, or he would seldom get to the end of a purchase or a sign-in.
    static int weightOf(const Button& button) {
        static const std::map<std::string, int> weights = {{"Quit", 1},     {"Buy", 30},      {"Confirm", 30},
                                                           {"Connect", 40}, {"Facebook", 30}, {"Disconnect", 30},
                                                           {"Choose", 20}};
        if (button.getInParents<CoinBar>() && place() == "World") return 20;
        const auto found = weights.find(button.name());
        return found != weights.end() ? found->second : 8;
    }

    // Each button goes into the list as often as its weight says, and one entry is drawn. With
    // Buy, Quit and one unlisted button there are 30 + 1 + 8 = 39 entries, so Buy is taken 30
    // times in 39.
    Vector2 anyButton() {
        std::vector<Ref<Button>> all;
        for (const auto& button : buttonsInReach()) all.insert(all.end(), std::size_t(weightOf(*button)), button);
        // Callers need a point to tap even when no button is in reach.
        if (all.empty()) return {667, 375};
        const auto button = all[std::size_t(m_wild->below(int(all.size())))];
        return middleOnScreen(*button);
    }

    // The order of the names is their rank, not the order on the screen. It taps the first name
    // that is found and tells whether there was one.
    bool tapIfThere(std::initializer_list<std::string_view> names) {
        const auto all = buttonsInReach();
        for (const std::string_view name : names) {
            const auto found = std::ranges::find_if(all, [&](const auto& button) { return button->name() == name; });
            if (found == all.end()) continue;
            m_wild->tap(middleOnScreen(**found), 0);
            return true;
        }
        return false;
    }

    void tapOrWait(std::string_view name) { tapIfThere({name}); }

    // The calm way back

    void stepTowardsWorld(int tries) {
        // Takes one step for each try, and the caller waits after it. The whole name of the place
        // is compared where nothing may lie above, and just its end where the topmost window
        // counts.
        const std::string here = place();
        if (here == "Title") return tapOrWait("Play");
        if (here == "World" || here.ends_with("SpinnerPopup")) return;
        // Five tries in six look for Confirm, so that bought goods are taken. The sixth goes on
        // below, or a shop with nothing to confirm would never be left.
        if (m_confirmsPurchases && here.ends_with("ShopPopup") && tries % 6 != 5) return tapOrWait("Confirm");
        if (isAtBoard()) return pressPause();
        if (tapIfThere({"Leave", "Pet", "Claim"})) return;
        const bool hasNoBackKey = sheet() || wouldQuit() || tries % 4 == 3;
        if (hasNoBackKey &&
            tapIfThere({"Close", "Cancel", "No", "Confirm", "Continue", "Accept", "Choose", "Later", "A"}))
            return;
        if (!wouldQuit()) m_app->key(Engine::Key::Back);
    }

    // Being in the world for a moment is not enough, as something may still open by itself. It has
    // to stay bare for 4 seconds, which is 40 frames, and longer if the store still has a question
    // to answer.
    bool staysInWorld() {
        const int seconds = Engine::Store::asked().empty() ? 4 : 4 + int(Engine::Store::SlowSeconds);
        for (int frames = 0; frames < 10 * seconds && place() == "World"; ++frames) m_app->step(0.1f);
        return place() == "World";
    }

    // Names the scene and then everything above it, such as "World/ShopPopup". The bare "World"
    // therefore means that nothing is open, and many checks rest on that.
    static std::string place() {
        std::string place = SceneManager::Instance()->IsChangingScene() ? "Between"
                            : SceneManager::IsIn<WorldScene>()          ? "World"
                            : SceneManager::IsIn<SplashScene>()         ? "Title"
                                                                        : "Level";
        for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
            if (popup) place += "/" + std::string(popup->type().shortName);
        }
        if (KesmarHelpDesk::Instance() && KesmarHelpDesk::Instance()->IsHelpDeskOpen()) place += "/HelpDesk";
        return sheet() ? place + "/" + sheet()->name() : place;
    }

    // To be called after each action. It starts the game again if he has quit and adds the place
    // to the trail when it has changed. Of a long trail the last 400 characters are kept.
    void note() {
        if (Engine::App::isQuitting()) {
            m_trail += " (quit)";
            start();
        }
        if (std::exchange(m_place, place()) != place()) m_trail += " " + m_place;
        if (m_trail.size() > 400) m_trail.erase(0, m_trail.size() - 400);
    }

    // What the server has heard

    std::map<std::string, int> bought() const {
        // A purchase may be sent again after a bad answer, so requests with the same receipt count
        // once. Two receipts for CoinPack1, one of them sent three times, give 2.
        std::map<std::string, std::string> byReceipt;
        for (const TestServer::Seen& request : m_server.requests()) {
            if (!request.address.ends_with(Core::Wire::Purchase::Path)) continue;
            const auto purchase = Base::fromJson<Core::Wire::Purchase>(request.body);
            byReceipt[purchase.receipt] = purchase.product;
        }
        std::map<std::string, int> times;
        for (const auto& [receipt, product] : byReceipt) ++times[product];
        return times;
    }

    // Bundles or tiers. An operation that was sent twice counts once, as on the server.
    std::map<std::string, int> claimed(const std::string& type) const {
        // Id and timestamp together tell one operation from another.
        std::set<std::pair<int, std::int64_t>> known;
        std::map<std::string, int> times;
        for (const TestServer::Seen& request : m_server.requests()) {
            // A cheap look at the text passes over requests that cannot hold such an operation
            // before anything is parsed.
            if (request.body.find(type) == std::string::npos) continue;
            for (const ToldOperation& told : Base::fromJson<ToldOperations>(request.body).operations) {
                if (told.type != type || !known.emplace(told.id, told.timestamp).second) continue;
                ++times[told.index < 0 ? told.bundleId : told.eventId + " " + std::to_string(told.index)];
            }
        }
        return times;
    }

    // Leaves out gifts and other bundles that nobody pays for, so that the result can be compared
    // with bought().
    std::map<std::string, int> claimedProducts() const {
        auto times = claimed("ClaimBundle");
        std::erase_if(times, [](const auto& bundle) {
            return !bundle.first.starts_with("CoinPack") && !bundle.first.starts_with("Bundle");
        });
        return times;
    }

    const Line m_line;
    const bool m_meetsOtherGame; // the account of one network belongs to it
    const unsigned m_seed;
    // Server and folder outlast all starts: one has heard every request, the other holds what the
    // game has saved.
    TestServer m_server{true};
    const TestFolder m_folder;
    // The app stands before the wild player, so that he is destroyed first.
    std::optional<SplashApp> m_app;
    std::optional<WildPlayer> m_wild;
    Engine::Reachability m_reachability{};
    int m_starts = 0, m_secondsAway = 0;
    // Set for the final count, when goods still waiting in the shop have to be taken.
    bool m_confirmsPurchases = false;
    std::string m_place;
    std::string m_trail; // the last places, for the message of a failure
};

} // namespace

// LONG_TESTS=1 plays many more seeds.
class HastyServices : public testing::TestWithParam<int> {};
// The 210 seeds are twice 3 * 5 * 7, so each mix of line entry, level entry and other game comes
// up twice.
INSTANTIATE_TEST_SUITE_P(Seed, HastyServices, testing::Range(0, std::getenv("LONG_TESTS") ? 210 : 3));

TEST_P(HastyServices, MeetNoDeadEndAndGrantOnce) {
    const int seed = GetParam();
    constexpr Line Lines[] = {Line::Good, Line::Bad, Line::Slow, Line::Offline, Line::Bad};
    constexpr int Levels[] = {15, 11, 1, 6, 15, 25, 14};
    // Seed 2, for example, plays on a slow line from level 1 and meets the other game.
    HastyCustomer player(Lines[seed % 5], Levels[seed % 7], seed % 3 == 2, unsigned(seed));
    // The second round ends inside a level, so the third begins its wild play there.
    for (int round = 0; round < 3 && !HasFailure(); ++round) {
        player.playAWhile();
        if (!HasFailure()) player.expectWayToWorld();
        if (!HasFailure() && round == 1) player.expectPlayStartsLevel();
    }
    if (!HasFailure()) player.expectEachGoodOnce();
    if (!HasFailure()) player.expectPlayStartsLevel();
}
