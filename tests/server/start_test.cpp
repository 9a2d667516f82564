// The server as a program, started by the script behind ./play. A small script stands for the game.

#include "base/disk.h"
#include "build_folder.h"
#include "server/database.h"
#include "server/listener.h"
#include "server/support/server_fixture.h"

#include <chrono>
#include <csignal>
#include <filesystem>
#include <httplib.h>
#include <netinet/in.h>
#include <pwd.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

class ServerStart : public ServerFixture {
protected:
    // One ./play, until its game has said how it was started.
    struct Play {
        pid_t process = 0;
        std::string output;

        // Takes what follows "--server ", nine characters long, up to the end of the line, so the
        // address has to be the last argument there. Empty if the game was started offline.
        std::string Address() const {
            const std::size_t at = output.find("--server ");
            return at == output.npos ? "" : output.substr(at + 9, output.find('\n', at) - at - 9);
        }
        bool Says(const std::string& text) const { return output.find(text) != output.npos; }
    };

    ServerStart() {
        // The base class has started a server on this state folder. It has to go first, or the one
        // started by the script would find the folder in use.
        server.reset();
        Base::Disk::makeFolders(folder + "/app");
        Base::Disk::makeFolders(folder + "/content/resources");
        Script("pack_content", "exec '" + InBuild("app/pack_content") + "' \"$@\"");
        Base::Disk::write(folder + "/content/resources/gameConfig.json", R"({"buildRevision": "77"})");
        // Through exec the sleeping program keeps the process id of the shell, so the game stays
        // alive and a signal to that id reaches it.
        Script("game", "echo \"game: $*\"; exec sleep 100");
        Script("server", "echo \"server: $*\" >&2; exec '" + InBuild("app/server") + "' --delivered '" +
                             options.deliveredFolder + "' \"$@\"");
    }
    // The server ends a little after its game, so this waits for it while the base class and its
    // folders still exist.
    ~ServerStart() override {
        while (!m_running.empty()) Kill(m_running.back());
        EXPECT_TRUE(ServerEnds());
    }

    void Script(const std::string& name, const std::string& text) {
        Base::Disk::write(folder + "/app/" + name, "#!/bin/sh\n" + text + "\n");
        // The start script runs these files as programs, which takes the right to execute.
        std::filesystem::permissions(folder + "/app/" + name, std::filesystem::perms::owner_all);
    }

    // Tries for about 30 seconds, 3000 times 10 milliseconds. The condition is asked once more at
    // the end, so it must bear being called again after it has held.
    template<class Condition> static bool Soon(Condition holds) {
        for (int tries = 0; tries < 3000 && !holds(); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return holds();
    }

    // Runs the script in a child process and returns once the game has printed its arguments. The
    // output is a snapshot of that moment. The path of the script is relative, so the tests have
    // to run from the project's root.
    Play Start(const char* argument = nullptr) {
        const std::string file = folder + "/output" + std::to_string(++m_starts);
        Play play{fork()};
        if (play.process == 0) {
            // Both outputs go to one file, opened for appending so that several processes add to
            // it without overwriting each other.
            if (std::freopen(file.c_str(), "a", stdout) && dup2(1, 2) == 2) {
                // A null argument ends the list early, and the script then gets no extra option.
                execl("tools/start_game", "start_game", folder.c_str(), "--data", folder.c_str(), argument, nullptr);
            }
            // Unlike exit, this runs none of the test program's exit handlers in the child and
            // flushes none of its copied buffers.
            _exit(1);
        }
        m_running.push_back(play.process);
        EXPECT_TRUE(Soon([&] {
            play.output = Base::Disk::read(file).value_or("");
            return play.Says("game: ");
        })) << play.output;
        return play;
    }
    // SIGKILL can't be caught, so the script gets no chance to stop the server itself. The id is
    // passed by value because the destructor hands in an element of the very list that is changed
    // here.
    void Kill(pid_t process) {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        std::erase(m_running, process);
    }
    // A running server holds this lock, so being able to take it shows that the server has gone.
    // The lock is a temporary and is released at once.
    bool ServerEnds() {
        return Soon([&] { return Base::Disk::Lock::tryToTake(options.stateFolder + "/server.lock").has_value(); });
    }
    // Connects to the port after the last colon, on the local machine. The caller has to close the
    // socket.
    static int Connect(const std::string& address) {
        const int port = std::stoi(address.substr(address.rfind(':') + 1));
        const sockaddr_in to{AF_INET, htons(std::uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        EXPECT_EQ(connect(socket, reinterpret_cast<const sockaddr*>(&to), sizeof to), 0);
        return socket;
    }
    // What the server says to a request that comes some time after its connection.
    static std::string Exchange(const std::string& address, const std::string& request, int milliseconds = 0) {
        const int socket = Connect(address);
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
        // The server may have closed the connection by now; without the flag that could end the
        // test program with SIGPIPE.
        send(socket, request.data(), request.size(), MSG_NOSIGNAL);
        std::string answer(1000, 0);
        // One read of up to 1000 bytes, enough for the status line that the tests look at. An
        // error gives -1, which becomes an empty answer.
        answer.resize(std::size_t(std::max(recv(socket, answer.data(), answer.size(), 0), ssize_t(0))));
        close(socket);
        return answer;
    }
    static std::string Ping(const std::string& address) {
        const auto answer = httplib::Client(address).Get("/gameserver/ping");
        return answer ? answer->body : "";
    }

private:
    std::vector<pid_t> m_running;
    int m_starts = 0;
};

TEST_F(ServerStart, TheServerEndsWithAKilledGameAndASecondStartDisturbsNothing) {
    const Play first = Start();
    EXPECT_TRUE(first.Says("game: --data " + folder) && first.Says(" --server http://127.0.0.1:")) << first.output;
    EXPECT_FALSE(first.Says("--cheats"));

    const Play second = Start();
    EXPECT_TRUE(second.Says("in use by another server") && second.Says("goes on offline")) << second.output;
    EXPECT_EQ(second.Address(), "");
    Kill(second.process);
    // The second start was turned away and then killed, and neither may touch the server of the
    // first.
    EXPECT_EQ(Ping(first.Address()), "ok");

    Kill(first.process);
    EXPECT_TRUE(ServerEnds());
}

TEST_F(ServerStart, OnlyADeveloperGetsCheats) {
    // Both "--dev" and "7" are expected to bring cheats. The cast is needed because a bare nullptr
    // has another type than the strings, and the list would have no common one.
    for (const char* argument : {"--dev", "7", static_cast<const char*>(nullptr)}) {
        const Play play = Start(argument);
        EXPECT_EQ(play.Says("server: ") && play.Says("--cheats"), argument != nullptr) << play.output;
        EXPECT_TRUE(play.Says(argument ? R"("cheats":true)" : R"("cheats":false)")) << play.output;
        EXPECT_TRUE(play.Says(R"(--settings {"buildRevision":"77")")) << play.output;
        Kill(play.process);
        // The next round uses the same state folder and would go offline if this server still held
        // it.
        EXPECT_TRUE(ServerEnds());
    }
}

TEST_F(ServerStart, OfflineStartsNoServer) {
    const Play play = Start("--offline");
    EXPECT_TRUE(play.output.starts_with("game: ") && !play.Says("--server")) << play.output;
}

TEST_F(ServerStart, WithoutHomeTheSystemKnowsTheUsersFolder) {
    // This game writes down its arguments and ends, so the call below returns.
    Script("game", "echo \"$*\" >'" + folder + "/said'");
    const std::string start = "env -u XDG_DATA_HOME -u HOME tools/start_game '" + folder + "' --offline --dev";
    ASSERT_EQ(std::system(start.c_str()), 0);
    const std::string data = std::string("--data ") + getpwuid(getuid())->pw_dir + "/.local/share/match3-dev";
    EXPECT_TRUE(Base::Disk::read(folder + "/said")->starts_with(data));
}

TEST_F(ServerStart, AnAutomatedRunLeavesTheDataOfOneThatIsUnderWay) {
    const std::string data = folder + "/match3-automation";
    Base::Disk::makeFolders(data);
    Base::Disk::write(data + "/save", "of the first run");
    const std::string start = "XDG_DATA_HOME='" + folder + "' tools/start_game '" + folder + "' --automate --offline";
    {
        // Holds the lock as a run under way would. The start has to fail before it clears the
        // folder; once the block ends, the lock is free.
        const auto first = Base::Disk::Lock::tryToTake(data + ".lock");
        EXPECT_NE(std::system(start.c_str()), 0);
        EXPECT_TRUE(Base::Disk::read(data + "/save"));
    }
    Script("game", "exit");
    // Now the old data is cleared, but the start still reports failure, since this game ends
    // without having finished a run.
    EXPECT_NE(std::system(start.c_str()), 0) << "no run has come to its end";
    EXPECT_FALSE(Base::Disk::read(data + "/save"));
}

TEST_F(ServerStart, ADatabaseThatCannotBeReadIsSetAsideAndANewerOneLeftAsItIs) {
    const std::string path = options.stateFolder + "/state.sqlite", whole = *Base::Disk::read(path);
    int setAside = 0;
    // Three kinds of damage: no database at all, one cut off in the middle, and one with an intact
    // beginning whose 4096 bytes from 8192 on are overwritten.
    for (const std::string& bytes : {std::string(5000, 'x'), whole.substr(0, whole.size() / 2),
                                     std::string(whole).replace(8192, 4096, 4096, '\x7f')}) {
        Base::Disk::write(path, bytes);
        const Play play = Start();
        EXPECT_TRUE(play.Says(path + " is damaged")) << play.output;
        EXPECT_EQ(Ping(play.Address()), "ok");
        // The number rises with each file set aside, so none replaces an earlier one. Comparing
        // inside EXPECT_TRUE keeps the raw bytes out of a failure's message.
        EXPECT_TRUE(Base::Disk::read(path + ".unreadable" + std::to_string(++setAside)) == bytes);
        Kill(play.process);
        EXPECT_TRUE(ServerEnds());
    }

    // The temporary closes the database at the end of this statement, before the server opens it.
    Server::Database(options.stateFolder).Run("PRAGMA user_version = 99");
    const auto newer = Base::Disk::read(path);
    const Play play = Start();
    EXPECT_TRUE(play.Says(path + " was written by a newer server") && play.Says("goes on offline")) << play.output;
    EXPECT_EQ(play.Address(), "");
    EXPECT_TRUE(Base::Disk::read(path) == newer);
}

TEST_F(ServerStart, AnErasureIsScheduledWhileTheServerRuns) {
    Start();
    const auto erase = [&](const std::string& customer) {
        return std::system(
            ("'" + InBuild("app/server") + "' --data '" + folder + "' --erase " + customer + " >/dev/null 2>&1")
                .c_str());
    };
    EXPECT_NE(erase("nobody"), 0);
    EXPECT_EQ(erase(player.customerId), 0);
    // The player's row is still there with a time set: the command schedules the erasure and
    // leaves the row in place for now.
    EXPECT_TRUE(Server::Database(options.stateFolder).Number("SELECT 1 FROM players WHERE erase_at > 0"));
}

TEST_F(ServerStart, ATakenPortIsLeftToItsOwnerAndRequestsHaveLimits) {
    // The client may still be writing its large body when the server refuses it and closes; the
    // signal would then end the test program.
    std::signal(SIGPIPE, SIG_IGN);
    Restart();
    const Server::Listener first(*server, 0);
    // Asks for the port that the first listener holds and has to end up on another. Port 0 above
    // lets the system choose a free one.
    const Server::Listener second(*server, std::stoi(first.Address().substr(first.Address().rfind(':') + 1)));
    EXPECT_NE(second.Address(), first.Address());

    httplib::Client client(second.Address());
    client.set_default_headers({{"Kesmar-Access-Token", player.accessToken}, {"Accept-Encoding", "gzip"}});
    const auto login = client.Post("/gameserver/login", R"({"operations":[]})", "application/json");
    EXPECT_EQ(Base::fromJson<Synced>(login->body).lastOperationId, -1);
    // 17 << 20 is 17 MiB, or 17,825,792 bytes.
    EXPECT_EQ(client.Post("/gameserver/login", std::string(17 << 20, ' '), "application/json")->status, 413);
    EXPECT_EQ(client.Get("/pages/" + std::string(8000, 'a'))->status, 404);

    // What the library would read, unpack or copy without end
    const std::pair<httplib::Headers, const char*> refused[] = {
        {{{"Transfer-Encoding", "chunked"}}, "HTTP/1.1 411"},
        {{}, "HTTP/1.1 411"},
        {{{"Content-Length", "4"}, {"Content-Encoding", "gzip"}}, "HTTP/1.1 415"},
        {{{"Content-Length", "4"}, {"Filler", std::string(100'000, 'a')}}, "HTTP/1.1 400"},
    };
    for (const auto& [headers, beginning] : refused) {
        std::string text = "POST /gameserver/login HTTP/1.1\r\n";
        for (const auto& [name, value] : headers) text += name + ": " + value + "\r\n";
        // No body follows, even where four bytes are announced, so the answer has to come from the
        // headers alone.
        const std::string answer = Exchange(second.Address(), text + "\r\n");
        EXPECT_TRUE(answer.starts_with(beginning)) << answer;
    }
    // Three overlapping ranges are asked for, and the plain whole answer has to come back.
    const auto whole = client.Get("/gameserver/ping", {{"Range", "bytes=0-0,0-0,0-0"}});
    EXPECT_EQ(whole->body, "ok");
    EXPECT_EQ(Ping(second.Address()), "ok");

    // A game may be busy for a moment after it has connected.
    const std::string late = Exchange(second.Address(), "GET /gameserver/ping HTTP/1.1\r\n\r\n", 1500);
    EXPECT_TRUE(late.starts_with("HTTP/1.1 200")) << late;
}

TEST_F(ServerStart, SlowClientsHoldNobodyUpAndAreGivenUp) {
    Restart();
    const Server::Listener listener(*server, 0);
    std::vector<int> slow;
    // Half of the clients stop within the request line, the others after one of nine announced
    // bytes of the body.
    for (int i = 0; i < 40; ++i) {
        const std::string begun =
            i % 2 == 0 ? "GET /games" : "POST /gameserver/login HTTP/1.1\r\nContent-Length: 9\r\n\r\n{";
        slow.push_back(Connect(listener.Address()));
        send(slow.back(), begun.data(), begun.size(), MSG_NOSIGNAL);
    }
    EXPECT_EQ(Ping(listener.Address()), "ok");
    char byte = 0;
    // Without waiting, -1 means that the connection is open and silent. A 0 would mean that the
    // server had already given it up, so the ping came through only after that.
    for (const int socket : slow) EXPECT_EQ(recv(socket, &byte, 1, MSG_DONTWAIT), -1) << "The ping has waited for it";
    for (const int socket : slow) {
        // This read waits until the server closes the connection, which gives 0 and no answer.
        EXPECT_EQ(recv(socket, &byte, 1, 0), 0);
        close(socket);
    }
}

} // namespace
