// Game and server are processes of their own that talk over real sockets. LONG_TESTS=1 kills many more of them.
#include "base/text.h"
#include "build_folder.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/online/backend/server_settings.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "client/type_table.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/session_operations.h"
#include "engine/app/app.h"
#include "engine/device/dialogs.h"
#include "engine/objects/scenes.h"
#include "support/test_folder.h"

#include <csignal>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <random>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Dunmere;

namespace {

// A child process and what it writes. It is killed when this goes.
class Child {
public:
    // The parent closes its copy of the writing end, so reading meets the end of the output once
    // the child is dead. O_CLOEXEC keeps both ends out of a program that the body starts. What is
    // to stay open there must be copied with dup2, as startServer() does for the standard output.
    explicit Child(const std::function<void(int output)>& body) {
        int ends[2];
        if (::pipe2(ends, O_CLOEXEC) != 0 || (m_process = ::fork()) < 0) throw std::runtime_error("No child process");
        // The child never leaves this block. It ends by _exit, so the destructors and exit
        // handlers it has copied from the test do not run a second time. The signal set here ends
        // it if the test itself dies first.
        if (m_process == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            Engine::guarded([&] { body(ends[1]); });
            ::_exit(1);
        }
        ::close(ends[1]);
        m_output = ends[0];
    }
    Child(const Child&) = delete;
    ~Child() {
        kill();
        ::close(m_output);
    }

    // A second call does nothing, so the destructor may follow an explicit kill. The status tells
    // a child that was still running from one that had crashed or returned from its body, and the
    // latter fails the test.
    void kill() {
        if (m_process == 0) return;
        int status = 0;
        ::kill(m_process, SIGKILL);
        ::waitpid(std::exchange(m_process, 0), &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "It had ended by itself";
    }
    std::string line() const { // waits for it; empty at the end
        std::string text;
        for (char letter = 0; ::read(m_output, &letter, 1) == 1 && letter != '\n';) text += letter;
        return text;
    }

private:
    pid_t m_process = 0;
    int m_output = -1;
};

// The game on its title screen, some fifty times as fast as the clock. One flush follows the other.
class HastyGame {
public:
    HastyGame(const std::string& folder, const std::string& server) : m_app({.types = clientTypes, .data = folder}) {
        ServerSettings::UseLocalServer(server);
        Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Confirm; });
        Engine::Scenes::load("Splash");
    }

    // A frame passes 0.05 seconds of game time and sleeps for one millisecond. canPlay() is asked
    // first, so the flag is not set while there is nobody to flush for. The callback clears it,
    // and the next frame flushes again.
    void step() {
        m_app.frame(0.05f);
        if (canPlay() && !std::exchange(m_isFlushing, true)) {
            ClientOperationManager::Instance()->Flush([this] { m_isFlushing = false; });
        }
        ::usleep(1000);
    }
    static bool canPlay() { return PlayerLoginSystem::IsInstantiated() && PlayerLoginSystem::HasFinished(); }

    // A win sets a number and adds a trophy. So the two differ when one is lost or counts twice.
    static std::string wins() { return Player::Instance()->State().UserData["wins"]; }
    static std::int64_t trophies() { return Player::Instance()->GetMetaGame()->GetConsumables("Trophy"); }
    // The number comes from the state and not from a counter here, so a restarted game goes on
    // from what it has loaded. Save comes last, so a win is reported to the test only after both
    // of its operations are on the disk.
    static void win() {
        using namespace Core::GameShared;
        auto& operations = Player::Instance()->GetMetaGame()->OperationManager();
        const std::string number = std::to_string(Base::toNumber<int>(wins()).value_or(0) + 1);
        operations.Apply<SetUserValueOperation>("wins", number);
        operations.Apply<InventoryDepositOperation>("Trophy", 1, ConsumableGainType::Free);
        Player::Instance()->Save();
    }

private:
    bool m_isFlushing = false;
    Engine::App m_app;
};

class KilledSync : public testing::Test {
protected:
    void startServer() {
        // Port 0 lets the system choose a free one. The server's first line is its address, and
        // later starts ask for the port behind its last colon, so that a running game finds the
        // new server where the old one was.
        const std::string port = address.empty() ? "0" : address.substr(address.rfind(':') + 1);
        server.emplace([&](int output) {
            ::dup2(output, STDOUT_FILENO);
            ::execl(InBuild("app/server").c_str(), "server", "--data", folder.path().c_str(), "--port", port.c_str(),
                    nullptr);
        });
        const std::string before = std::exchange(address, server->line());
        if (game && address != before) restartGame(); // somebody else has taken the port
    }

    // Lines written before the kill are still in the pipe. They are read to the end, so savedWins
    // knows of the last win that was reported.
    void stopGame() {
        game->kill();
        while (readWin()) {
        }
    }
    void restartGame() {
        if (game) stopGame();
        game.emplace([&](int output) {
            // The folder outlives the process, so each new game starts from whatever the killed
            // one has left there. The address is the one known at the fork.
            for (HastyGame hasty(folder.path(), address);; hasty.step()) {
                if (!hasty.canPlay()) continue;
                hasty.win();
                ::dprintf(output, "%s\n", hasty.wins().c_str());
            }
        });
    }
    bool readWin() {
        const auto number = Base::toNumber<int>(game->line());
        if (!number) return false;
        // If win 8 was reported and then lost, the restarted game would report 8 again, and 8 is
        // not greater than 8.
        EXPECT_GT(*number, savedWins) << "A saved win was lost";
        savedWins = *number;
        return true;
    }

    // Declared first and so destroyed last, after both children that write into it are dead.
    const TestFolder folder;
    std::string address;
    std::optional<Child> server, game;
    int savedWins = 0;
};

} // namespace

TEST_F(KilledSync, EverySavedWinCountsOnce) {
    // A fixed seed gives the same delays in every run, though the processes still meet them
    // differently.
    std::mt19937 random(4);
    startServer();
    restartGame();
    for (int round = 0; round < (std::getenv("LONG_TESTS") ? 150 : 7); ++round) {
        if (round >= 3 && round % 4 != 2) { // the other rounds meet the start, and at first the registration
            ASSERT_TRUE(readWin());
        }
        ::usleep(unsigned(random() % 200'000));
        // Of seven rounds, 1 and 4 kill the server under a running game, and the other five kill
        // the game.
        if (round % 3 == 1) {
            server.reset();
            ::usleep(unsigned(random() % 50'000));
            startServer();
        } else {
            restartGame();
        }
    }
    stopGame();

    // This one runs in the test's own process, so its state can be looked at.
    HastyGame last(folder.path(), address);
    const auto isInSync = [&] {
        return last.canPlay() && GameServer::IsLoggedIn() && ClientOperationManager::Instance()->QueueSize() == 0;
    };
    for (int frame = 0; frame < 30'000 && !isInSync(); ++frame) last.step();
    ASSERT_TRUE(isInSync()); // so the state is the server's
    // It may be more: a game can be killed after it has saved a win and before it has written the
    // number.
    EXPECT_GE(last.trophies(), savedWins);
    EXPECT_EQ(std::to_string(last.trophies()), last.wins());
}
