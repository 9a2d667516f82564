/*
 * Sends single requests through a transport of its own and checks how each of them ends.
 * TransportApp replaces the web with a list of answers, send() starts a request and settle() runs
 * the frames and closes error popups until nothing is in progress. The callback writes into one
 * text, so a missing or second report shows there. A numbered token tells whether it was renewed,
 * and a policy that only counts restarts keeps the app running after too many refusals.
 */
#include "client/data/player.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/backend/server_settings.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/online/sync/server_request_manager.h"
#include "client/support/world_app.h"
#include "engine/web/web_request.h"

#include <deque>
#include <gtest/gtest.h>

using namespace Dunmere;
using Core::GameShared::PlayerProfile;
using Engine::WebAnswer;
using Kesmar::Networking::ServerRequest;
using Kesmar::Networking::ServerRequestMethod;
using Kesmar::UI::PopupHost;

namespace {

// A session whose tokens are numbered.
class CountingWrapper : public Kesmar::Behaviour, public Kesmar::IVelcorWrapper {
public:
    bool isLoggedIn = true;
    int token = 1; // 0: there is none to be had

    bool IsLoggedIn() const override { return isLoggedIn; }
    Engine::Event<>& OnLogin() override { return m_onLogin; }
    Token AccessToken() const override { return token ? Token("secret-" + std::to_string(token)) : Token(); }
    bool IsAccessTokenExpired() const override { return token == 0; }
    void GetAccessToken(std::function<void(Token)> callback, bool forceRefresh) override {
        // A forced refresh gives the next number, so "secret-2" proves that a refused token was
        // replaced. The callback comes through Invoke and not from within this call, so callers
        // have to wait for it.
        token += forceRefresh;
        Kesmar::Invoke(object(), std::bind(callback, AccessToken()), 0);
    }
    std::string AppEnv() const override { return "env"; }
    void LoadAssets(const Kesmar::AssetNames&, Kesmar::AssetDownloadSuccessDelegate,
                    Kesmar::AssetDownloadFailureDelegate, Kesmar::AssetDownloadProgressDelegate) override {}

private:
    Engine::Event<> m_onLogin;

    BOOST_DESCRIBE_CLASS(CountingWrapper, (Kesmar::Behaviour), (), (), ())
};

// The policy of the game, but for the restart.
class PatientPolicy : public GameServerRequestPolicy {
public:
    int restarts = 0;
    // Only counts, and returns true since the count is no longer 0.
    bool UnauthorizedLimitReached() override { return ++restarts; }

    BOOST_DESCRIBE_CLASS(PatientPolicy, (GameServerRequestPolicy), (), (), ())
};

using Answer = std::optional<WebAnswer>; // none: silence
const Answer Fine = WebAnswer{.status = 200, .body = R"({"coins": 7})"};
const Answer Gone = WebAnswer{.error = "Couldn't connect to server"};
const Answer WrongDate =
    WebAnswer{.status = Engine::WebRequest::NotSecure, .error = "Unable to complete SSL connection"};
Answer Status(int status, std::string body = {}) {
    return WebAnswer{.status = status, .error = status < 400 ? "" : "HTTP error", .body = std::move(body)};
}

// A game with a second transport, whose server gives a list of answers.
class TransportApp : public WorldApp {
public:
    TransportApp() {
        ServerRequestManager::Instance(); // the game keeps its own
        const auto object = Engine::make("Transport");
        wrapper = object->add<CountingWrapper>();
        policy = object->add<PatientPolicy>();
        transport = object->add<ServerRequestManager>();
        ServerSettings::UseLocalServer("http://127.0.0.1:9");
        Engine::WebRequest::setServer([this](const Engine::WebRequest& request) -> Answer {
            // The game's own requests end here. They neither use up an answer nor appear in the
            // list.
            if (request.address != "http://127.0.0.1:9/gameserver/path") return Gone;
            // The server can be asked about the same request again, as long as it is silent. Only
            // a new request takes the next answer, and the others get the one already chosen.
            // Keeping the request in the list also keeps its address from being used by a later
            // one, on which this comparison relies.
            if (sent.empty() || sent.back().get() != &request) {
                sent.push_back(request.shared_from_this());
                // An unexpected request gets 418, so that it does not pass for one of the answers
                // a test has listed.
                m_answer = answers.empty() ? Status(418) : answers.front();
                if (!answers.empty()) answers.pop_front();
            }
            return m_answer;
        });
    }

    ServerRequest request(bool quiet) { return {.host = transport->object(), .url = "path", .quiet = quiet}; }
    void send(ServerRequest request) {
        sent.clear();
        reports.clear();
        transport->Send<PlayerProfile>(std::move(request), [this](auto status, auto answer) {
            reports += std::string(Base::enumName(status)) + (answer ? std::to_string(answer->coins) : "");
        });
        // The callback must not run inside Send, even if the answer is at hand.
        EXPECT_EQ(reports, "");
    }
    int settle() { // and tells how many popups the player had to answer
        int popups = 0;
        for (int i = 0; i < 100 && !transport->RequestsInProgress().empty(); ++i) {
            // Frames of two seconds bring a silent request to its timeout quickly.
            step(2);
            if (const auto popup = PopupHost::Get<NetworkErrorPopup>()) {
                ++popups;
                // While the popup is open nothing may be sent. The player's answer starts the next
                // attempt.
                const auto before = sent.size();
                run(0.5f);
                EXPECT_EQ(sent.size(), before);
                key(Engine::Key::Back);
                // Closing takes some frames, and the same popup would be counted twice if the loop
                // went on at once.
                for (int frame = 0; popup && frame < 100; ++frame) step(0.1f);
            }
        }
        EXPECT_TRUE(transport->RequestsInProgress().empty());
        return popups;
    }

    std::deque<Answer> answers;
    std::vector<std::shared_ptr<const Engine::WebRequest>> sent;
    std::string reports;
    Ref<CountingWrapper> wrapper;
    Ref<PatientPolicy> policy;
    Ref<ServerRequestManager> transport;

private:
    Answer m_answer;
};

} // namespace

TEST(Transport, EachAnswerEndsInOneReport) {
    // A player the server does not know is handled like a refused token, with another attempt,
    // while other 404 answers are final.
    const Answer unknown = Status(404, R"({"message": "PLAYER NOT FOUND"})");
    const struct {
        const char* name;
        bool quiet;
        std::deque<Answer> answers; // each is asked for
        const char* report;
        int popups = 0;
        const char* error = nullptr;
    } cases[] = {
        {"fine", true, {Fine}, "Success7"},
        {"401 twice", true, {Status(401), Status(401), Fine}, "Success7"},
        {"401 three times", false, {Status(401), Status(401), Status(401)}, ""},
        {"unknown player", true, {unknown, Fine}, "Success7"},
        {"404", false, {Status(404, R"({"message": "No profile"})")}, "ServerError404", 0, "failed with 404"},
        {"404 of a stranger", false, {Status(404, "<html>")}, "ServerError404", 0, "failed with 404"},
        {"500", false, {Status(500)}, "ServerError500", 0, "failed with 500: Get: http"},
        {"403", false, {Status(403, R"({"message": "Too old"})")}, "Error", 0, "403: Too old"},
        {"bad JSON", false, {Status(200, "{")}, "Error", 0, "Deserializing server response failed"},
        {"null", false, {Status(200, "null")}, "Error", 0, "Deserializing server response failed"},
        {"gone, quiet", true, {Gone}, "Error"},
        {"silent, quiet", true, {Answer()}, "Timeout"},
        {"wrong date, quiet", true, {WrongDate}, "DeviceTimeError"},
        {"gone", false, {Gone, Gone, Fine}, "Success7", 2},
        {"silent", false, {Answer(), Fine}, "Success7", 1},
        {"wrong date", false, {WrongDate, Fine}, "Success7", 1},
        {"401 around a popup", false, {Status(401), Gone, unknown, Status(401)}, "", 1},
    };
    TransportApp app;
    const auto& counts = Player::Instance()->LocalData().analytics;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        // A copy, as counts refers to the numbers that go on changing.
        const auto before = counts;
        app.log().clear();
        app.policy->restarts = 0;
        app.answers = one.answers;
        app.send(app.request(one.quiet));
        EXPECT_EQ(app.settle(), one.popups);
        EXPECT_EQ(app.reports, one.report);
        EXPECT_EQ(app.sent.size(), one.answers.size());
        // A request without a report has reached the limit exactly once, and one with a report
        // never has. The first kind is also missing from the totals below.
        EXPECT_EQ(app.policy->restarts, app.reports.empty());
        EXPECT_EQ(counts.sessionTotalNetworkRequests - before.sessionTotalNetworkRequests, !app.reports.empty());
        EXPECT_EQ(counts.sessionSuccessfulNetworkRequests - before.sessionSuccessfulNetworkRequests,
                  app.reports == "Success7");
        EXPECT_EQ(app.log().texts(Engine::Log::Error).size(), one.error ? 1u : 0u);
        EXPECT_TRUE(!one.error || app.log().has(Engine::Log::Error, one.error));
        EXPECT_FALSE(app.log().has(Engine::Log::Info, "secret-"));
    }
}

TEST(Transport, ARefusedTokenIsReplacedAndOwnHeadersCount) {
    TransportApp app;
    ServerRequest request = app.request(true);
    request.method = ServerRequestMethod::Post;
    request.data = "body";
    // A header without a value removes the default one, a line break inside a value gets the
    // header dropped with an error, and a value of one's own replaces the default Content-Type.
    request.headers = {{"User-Agent", std::nullopt}, {"Broken", "a\nb"}, {"Content-Type", "text/plain"}};
    app.answers = {Status(401), Fine};
    app.send(request);
    app.settle();

    ASSERT_EQ(app.sent.size(), 2u);
    EXPECT_EQ(app.sent[1]->method + " " + app.sent[1]->body, "POST body");
    const std::vector<std::pair<std::string, std::string>> expected = {
        {"Kesmar-Access-Token", "secret-2"},
        {"Kesmar-App-Env", "env"},
        {"Accept-Encoding", "gzip"},
        {"Client-Version", BuildInfo::Get()->VersionWithoutEnv()},
        {"Content-Type", "text/plain"}};
    EXPECT_EQ(app.sent[1]->headers(), expected);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, ": Broken"));
}

TEST(Transport, WaitsForTheLoginAndReportsWhenThereIsNoToken) {
    TransportApp app;
    app.wrapper->isLoggedIn = false;
    // The request first waits for the login. Then it finds no token, and must end in an error
    // without being sent.
    app.wrapper->token = 0;
    app.send(app.request(false));
    app.run(0.2f);
    EXPECT_EQ(app.reports, "");
    app.wrapper->isLoggedIn = true;
    app.settle();
    EXPECT_EQ(app.reports, "Error");
    EXPECT_TRUE(app.sent.empty());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Velcor access token is null"));
}

TEST(Transport, APauseExcusesOneBrokenConnection) {
    TransportApp app;
    app.answers = {Gone, Gone, Fine};
    app.send(app.request(false));
    // The pause falls into the first attempt. Its broken connection is then tried again without a
    // popup, and only the second one asks the player: one popup, where the same answers give two
    // without a pause.
    app.pause();
    app.pause(false);
    EXPECT_EQ(app.settle(), 1);
    EXPECT_EQ(app.reports, "Success7");
}

TEST(Transport, ARequestThatNobodyWantsAnyMoreIsDropped) {
    TransportApp app;
    for (int frames = 0; frames < 2; ++frames) { // on the way, and while it is decoded
        ServerRequest request = app.request(true);
        request.host = Engine::make("Asker");
        app.answers = {Fine};
        app.send(request);
        for (int i = 0; i < frames; ++i) app.step();
        // If the report is there after one frame, there is nothing left to drop.
        if (!app.reports.empty()) continue;
        Engine::destroy(request.host);
        app.settle();
        EXPECT_EQ(app.reports, "");
    }

    app.answers = {Gone, Fine};
    app.send(app.request(false));
    app.run(0.5f);
    // The request is waiting for the player's answer to the popup. Once it is aborted, closing the
    // popup must not start the second attempt, so Fine is never asked for.
    app.transport->AbortAllRequests();
    EXPECT_TRUE(app.transport->RequestsInProgress().empty());
    EXPECT_TRUE(PopupHost::IsOpen<NetworkErrorPopup>());
    PopupHost::CloseAll();
    app.run(1);
    EXPECT_EQ(app.sent.size(), 1u);
    EXPECT_EQ(app.reports, "");
}

TEST(Transport, ACallbackMayThrowOrAbort) {
    TransportApp app;
    int calls = 0;
    Signals::Register<Kesmar::KesmarEvents::ServerCallSucceeded>([&] { ++calls; });
    app.answers = {Fine, Fine};
    // The exception ends in the log, and the signal for the successful call must still be given.
    app.transport->Send<PlayerProfile>(app.request(true), [](auto, auto) { throw std::runtime_error("Oops"); });
    app.settle();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "ServerRequestManager callback exception: Oops"));
    EXPECT_EQ(calls, 1);

    // Aborts everything from within the report of a request that is itself just ending.
    app.transport->Send<PlayerProfile>(app.request(true), [&](auto, auto) { app.transport->AbortAllRequests(); });
    app.settle();
}

TEST(Transport, WithoutAServerAFlushFailsQuietlyAndKeepsTheQueue) {
    WorldApp app;
    const auto queue = ClientOperationManager::Instance();
    const int queued = queue->QueueSize();
    // With an empty queue, the last comparison would not show that a failed flush keeps it.
    ASSERT_GT(queued, 0);
    std::vector<ServerRequestStatus> reports;
    queue->Flush([&](auto status) { reports.push_back(status); }, ClientOperationManager::RequestType::Mandatory);
    GameServer::Instance()->GetProfile([&](auto status, auto) { reports.push_back(status); }, false);
    // Both fail for want of a server, but report only in a later frame, so a caller is never
    // called back before its call has returned.
    EXPECT_TRUE(reports.empty());
    app.run(0.2f);
    EXPECT_EQ(reports, std::vector(2, ServerRequestStatus::Error));
    EXPECT_EQ(queue->QueueSize(), queued);
    EXPECT_TRUE(PopupHost::Empty());
}
