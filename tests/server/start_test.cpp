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

        std::string Address() const {
            const std::size_t at = output.find("--server ");
            return at == output.npos ? "" : output.substr(at + 9, output.find('\n', at) - at - 9);
        }
        bool Says(const std::string& text) const { return output.find(text) != output.npos; }
    };

    ServerStart() {
        server.reset();
        Base::Disk::makeFolders(folder + "/app");
        Base::Disk::makeFolders(folder + "/content/resources");
        Script("pack_content", "exec '" + InBuild("app/pack_content") + "' \"$@\"");
        Base::Disk::write(SettingsFile(), R"({"buildRevision": "77"})");
        Script("game", "echo \"game: $*\"; exec sleep 100");
        Script("server", "echo \"server: $*\" >&2; exec '" + InBuild("app/server") + "' --delivered '" +
                             options.deliveredFolder + "' \"$@\"");
    }
    ~ServerStart() override {
        while (!m_running.empty()) Kill(m_running.back());
        EXPECT_TRUE(ServerEnds());
    }

    void Script(const std::string& name, const std::string& text) {
        Base::Disk::write(folder + "/app/" + name, "#!/bin/sh\n" + text + "\n");
        std::filesystem::permissions(folder + "/app/" + name, std::filesystem::perms::owner_all);
    }
    std::string SettingsFile() const { return folder + "/content/resources/gameConfig.json"; }
    bool SettingsSay(const char* text) const {
        return Base::Disk::read(SettingsFile())->find(text) != std::string::npos;
    }

    template<class Condition> static bool Soon(Condition holds) {
        for (int tries = 0; tries < 3000 && !holds(); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return holds();
    }

    Play Start(const char* argument = nullptr) {
        const std::string file = folder + "/output" + std::to_string(++m_starts);
        Play play{fork()};
        if (play.process == 0) {
            if (std::freopen(file.c_str(), "a", stdout) && dup2(1, 2) == 2) {
                execl("tools/start_game", "start_game", folder.c_str(), "--data", folder.c_str(), argument, nullptr);
            }
            _exit(1);
        }
        m_running.push_back(play.process);
        EXPECT_TRUE(Soon([&] {
            play.output = Base::Disk::read(file).value_or("");
            return play.Says("game: ");
        })) << play.output;
        return play;
    }
    void Kill(pid_t process) {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        std::erase(m_running, process);
    }
    bool ServerEnds() {
        return Soon([&] { return Base::Disk::Lock::tryToTake(options.stateFolder + "/server.lock").has_value(); });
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
    EXPECT_TRUE(first.Says("game: --data " + folder + " --server http://127.0.0.1:")) << first.output;
    EXPECT_FALSE(first.Says("--cheats"));

    const Play second = Start();
    EXPECT_TRUE(second.Says("in use by another server") && second.Says("goes on offline")) << second.output;
    EXPECT_EQ(second.Address(), "");
    Kill(second.process);
    EXPECT_EQ(Ping(first.Address()), "ok");

    Kill(first.process);
    EXPECT_TRUE(ServerEnds());
}

TEST_F(ServerStart, OnlyADeveloperGetsCheatsAndTheNextStartIsAPlayersAgain) {
    for (const char* argument : {"--dev", "7", static_cast<const char*>(nullptr)}) {
        const Play play = Start(argument);
        EXPECT_EQ(play.Says("--cheats"), argument != nullptr) << play.output;
        EXPECT_EQ(SettingsSay(R"("cheats": true)"), argument != nullptr);
        EXPECT_TRUE(SettingsSay(R"("buildRevision": "77")"));
        Kill(play.process);
        EXPECT_TRUE(ServerEnds());
    }
}

TEST_F(ServerStart, OfflineStartsNoServer) { EXPECT_EQ(Start("--offline").output, "game: --data " + folder + "\n"); }

TEST_F(ServerStart, ADatabaseThatCannotBeUsedIsLeftAsItIs) {
    const std::string path = options.stateFolder + "/state.sqlite", whole = *Base::Disk::read(path);
    Server::Database(options.stateFolder).Run("PRAGMA user_version = 99");
    const std::pair<std::string, const char*> cases[] = {
        {*Base::Disk::read(path), "was written by a newer server"},
        {std::string(5000, 'x'), "is damaged"},
        {whole.substr(0, whole.size() / 2), "is damaged"},
        {std::string(whole).replace(8192, 4096, 4096, '\x7f'), "is damaged"},
    };
    for (const auto& [bytes, reason] : cases) {
        Base::Disk::write(path, bytes);
        const Play play = Start();
        EXPECT_TRUE(play.Says(path + " " + reason) && play.Says("goes on offline")) << play.output;
        EXPECT_EQ(play.Address(), "");
        EXPECT_TRUE(Base::Disk::read(path) == bytes) << reason;
    }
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
    EXPECT_TRUE(Server::Database(options.stateFolder).Number("SELECT 1 FROM players WHERE erase_at > 0"));
}

TEST_F(ServerStart, ATakenPortIsLeftToItsOwnerAndRequestsHaveLimits) {
    std::signal(SIGPIPE, SIG_IGN);
    Restart();
    const Server::Listener first(*server, 0);
    const Server::Listener second(*server, std::stoi(first.Address().substr(first.Address().rfind(':') + 1)));
    EXPECT_NE(second.Address(), first.Address());

    httplib::Client client(second.Address());
    client.set_default_headers({{"Kesmar-Access-Token", player.accessToken}, {"Accept-Encoding", "gzip"}});
    const auto login = client.Post("/gameserver/login", R"({"operations":[]})", "application/json");
    EXPECT_EQ(Base::fromJson<Synced>(login->body).lastOperationId, -1);
    EXPECT_EQ(client.Post("/gameserver/login", std::string(17 << 20, ' '), "application/json")->status, 413);
    EXPECT_EQ(client.Get("/pages/" + std::string(8000, 'a'))->status, 404);
    EXPECT_EQ(Ping(second.Address()), "ok");
}

} // namespace
