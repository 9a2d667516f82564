/*
 * Gives each test a server with folders, clock and log of its own, and one registered player. The
 * constructor writes the delivered configuration, builds the server from the options and then
 * registers. Requests are signed in one place and handed to the server object directly, without a
 * network. Operations travel as JSON through SyncText, on which Sync and ReachLevel rest.
 */
#include "server/support/server_fixture.h"

#include "base/disk.h"
#include "build_folder.h"
#include "content.h"
#include "core/meta/config/master_configuration.h"

using namespace Core::GameShared;

// Of the game's own files, so that these tests need not wait for the client to be built.
static std::string DeliveredConfiguration() {
    MasterConfiguration master;
    master.economyConfig = Content::Read<EconomyConfiguration>("configuration/economy.json");
    master.progressionConfig = Content::Read<ProgressionConfiguration>("configuration/progression.json");
    // Three short chapters set here, so that tests can count on them whatever the progression file
    // says.
    master.progressionConfig.chapterOrder = {1, 2, 3};
    master.progressionConfig.chapterEndProgress = {10, 15, 15};
    return Base::toJson(master);
}

// The clock reads the member at each call, so moving "now" moves the server's time. The former
// clock is kept for the destructor, as this one must not outlive the fixture.
ServerFixture::ServerFixture() : m_clockBefore(Base::setClock([this] { return now; })) {
    options = {.stateFolder = folder + "/server",
               .deliveredFolder = folder + "/delivered",
               .dataFolder = InBuild("content/server"),
               .clientId = "game",
               .clientSecret = "secret",
               .log = [this](const std::string& line) { logged += line + "\n"; }};
    Base::Disk::makeFolders(options.stateFolder);
    Base::Disk::makeFolders(options.deliveredFolder);
    Base::Disk::write(options.deliveredFolder + "/masterConfig.json", DeliveredConfiguration());
    Restart();
    player = Register();
}

ServerFixture::~ServerFixture() { Base::setClock(m_clockBefore); }

// Builds a new server from the options as they are now; what the old one stored in the state
// folder carries over.
void ServerFixture::Restart() { server.emplace(options); }

void ServerFixture::Pass(Base::TimeSpan time) {
    now = now + time;
    // The access token may have run out in the time that passed, so a new one is fetched at the
    // new time.
    player.accessToken = Ask(Core::Wire::Refresh{player.refreshToken}).accessToken;
}

Server::Request ServerFixture::Request(const std::string& method, const std::string& target,
                                       const std::string& body) const {
    // The signature covers target and body joined together, so changing either afterwards makes it
    // invalid.
    const std::string signature = Base::Pack::hex(Base::Pack::hmacSha256(options.clientSecret, target + body));
    return {method, Origin, target, player.accessToken, signature, body};
}

ServerFixture::Synced ServerFixture::SyncText(const std::string& body, const char* path) {
    const Server::Answer answer = server->Respond(Request("POST", std::string("/gameserver/") + path, body));
    if (answer.status != 200) throw std::runtime_error(answer.body);
    return Base::fromJson<Synced>(answer.body);
}

ServerFixture::Synced ServerFixture::Sync(Operations operations, const char* path) {
    return SyncText(Dunmere::Network::Data::ClientOperationRequest{"", std::move(operations)}.ToJson(), path);
}

ServerFixture::Synced ServerFixture::ReachLevel(int level) {
    std::string wins;
    // Sends just the wins that are lacking, in one request. From progress 0, level 8 takes wins 1
    // to 7. A level below the present one adds none and fails the check at the end.
    for (int won = Sync().state->SagaProgress + 1; won < level; ++won) {
        wins += std::string(wins.empty() ? "" : ",") + R"({"type":"SagaLevel","metaVersion":9,"id":)" +
                std::to_string(nextId++) + R"(,"sagaProgress":)" + std::to_string(won) + "}";
    }
    const Synced synced = SyncText(R"({"operations":[)" + wins + "]}");
    EXPECT_EQ(synced.state->SagaProgress, level - 1) << logged;
    return synced;
}
