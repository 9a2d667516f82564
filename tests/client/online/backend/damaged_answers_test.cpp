// Whatever a server answers: the game goes on, keeps what it had, and starts again. LONG_TESTS=1 tries much more.
#include "base/fields.h"
#include "client/online/backend/app_configuration.h"
#include "client/online/backend/assets.h"
#include "client/online/backend/backend_fixture.h"
#include "client/online/backend/billing.h"
#include "client/online/backend/consents.h"
#include "client/online/backend/erasure_dialog.h"
#include "client/online/backend/game_logs.h"
#include "client/online/backend/player_comm.h"
#include "client/online/backend/tos_dialog.h"
#include "core/wire/accounts.h"
#include "core/wire/billing.h"
#include "core/wire/delivery.h"
#include "core/wire/game_server.h"
#include "core/wire/inbox.h"
#include "core/wire/privacy.h"
#include "core/wire/reports.h"
#include "damage.h"
#include "engine/device/dialogs.h"
#include "engine/device/store.h"

#include <cstring>

namespace {

using namespace Core::Wire;

// Wins that bring a player to the letters of the server.
std::string winsUntil(int level) {
    // For level 9 this lists the levels 1 to 8, one operation each, with a comma before all but
    // the first.
    std::string wins;
    for (int won = 1; won < level; ++won) {
        const std::string number = std::to_string(won);
        wins += (won > 1 ? "," : "") + (R"({"type":"SagaLevel","metaVersion":9,"id":)" + number) +
                R"(,"sagaProgress":)" + number + "}";
    }
    return R"({"operations":[)" + wins + "]}";
}

// First collects one sound answer per path from the real server, then puts itself in the server's
// place and replays them, most of them damaged. The counters begun and ended must agree whenever a
// round has been pumped to its end.
class BackendAnswers : public BackendFixture {
protected:
    BackendAnswers() {
        // Must come first: the requests below carry the access token and the signature of this
        // session, and the erasure needs its player.
        logIn();
        server.deliver("a.zip", "bytes of a");
        ask("/gameserver/login", winsUntil(9));
        // Without a scheduled erasure, GetErasure and CancelErasure would have nothing to work on.
        server.responder().ScheduleErasure(session->GetCurrentPlayer()->CustomerId());
        const std::string& token = session->RefreshToken();
        // The requests are sent from left to right, so the order counts: the purchase comes before
        // the wallet is read, a gift is claimed before its view is reported, and the erasure is
        // cancelled only after it has been asked for.
        learn(Purchase{"Bundle1", "receipt"}, GetWallet(), GetCatalogue(), GetMail{"en", {"News"}, 50},
              GetConsents{"en"}, AnswerConsent{"tos", "1", ConsentAnswer::Yes}, GetErasure(), GetConfiguration(),
              DescribeAssets{{"a.zip"}}, ListAssets(), PostLog{"Log", {{.content = "YWJj"}}}, Restore{token},
              Refresh{token}, Link{{"facebook", "mine"}}, Unlink{"facebook"}, MarkRead{{"TownEvents", "", "News"}},
              ClaimGifts{{"Welcome"}}, ReportView{{"Welcome"}}, CancelErasure());
        // Registering and logging in are not asked here; the answer to Restore is replayed for
        // both.
        m_sound[Register::Path] = m_sound[LogIn::Path] = m_sound[Restore::Path];
        // Consume needs the id that the server gave to the purchase, so it can be learned only
        // after the first batch.
        const auto purchase = Base::fromJson<PurchaseResult>(m_sound[Purchase::Path]);
        learn(Consume{purchase.purchaseId});
        for (const auto& [path, body] : m_sound) EXPECT_GT(body.size(), 1u) << path;
    }

    // Goes to the responder directly and gets its answer at once, without a web request or a pump.
    // The signature covers path and body, so both must be the ones that are sent.
    std::string ask(const char* path, const std::string& body) {
        const auto answer = server.responder().Respond({.method = "POST",
                                                        .origin = TestServer::Address,
                                                        .target = path,
                                                        .accessToken = session->GetAccessToken().Token,
                                                        .signature = session->Signature(path, body),
                                                        .body = body});
        EXPECT_EQ(answer.status, 200) << path << answer.body;
        return answer.body;
    }
    // The comma fold keeps the order of the arguments; an answer learned later for the same path
    // replaces the earlier one.
    template<class... Requests> void learn(const Requests&... requests) {
        ((m_sound[Requests::Path] = ask(Requests::Path, Base::toJson(requests))), ...);
    }

    // From now on nobody else answers.
    void damageAnswers() {
        Engine::WebRequest::setServer([this](const Engine::WebRequest& request) {
            // An address shorter than the server's own would make substr throw; the minimum turns
            // it into an empty path instead.
            const std::size_t path = std::min(std::strlen(TestServer::Address), request.address.size());
            const auto sound = m_sound.find(request.address.substr(path));
            ++answers;
            // A path that was not learned gets the content of a.zip, which is what a download of
            // that file has to bring.
            std::string body = sound != m_sound.end() ? sound->second : "bytes of a";
            // About one answer in four stays sound. If all were damaged, hardly a round would get
            // beyond its first requests to the purchases and letters.
            if (m_random() % 4) body = DamagedJson(std::move(body), m_random);
            return Engine::WebAnswer{.status = 200, .body = std::move(body)};
        });
    }

    // A callback that has to be called once.
    auto once() {
        // The same callback is handed over for success and for failure. Copies share the flag
        // through the pointer, so an operation that calls both is caught just like one that calls
        // the same one twice.
        ++begun;
        return [this, isCalled = std::make_shared<bool>(false)](const auto&...) {
            EXPECT_FALSE(std::exchange(*isCalled, true));
            ++ended;
        };
    }

    int begun = 0, ended = 0, answers = 0;

private:
    std::map<std::string, std::string> m_sound; // answers, by path
    std::mt19937 m_random = DamageRandom();
};

} // namespace

TEST_F(BackendAnswers, EndEveryRequestOnceHoweverDamaged) {
    // Store and dialogs agree to everything, so that a round gets past the player and on to the
    // server's answers.
    Engine::Store::setScript([](const auto&) { return Engine::Store::Scripted{Engine::Store::Outcome::Bought}; });
    Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Confirm; });
    damageAnswers();
    // These services live through all rounds and carry their state from one damaged answer to the
    // next, while billing, the dialogs and the second session are made anew in each round.
    const auto consents = make<Velcor::Consents>();
    const auto assets = make<Velcor::Assets>();
    const auto configuration = make<Velcor::AppConfiguration>();
    const auto logs = make<Velcor::GameLogs>();
    const auto inbox = make<Velcor::PlayerComm>(std::vector<std::string>{"News"});
    int bought = 0;
    const int count = DamageRounds(3'000, 150'000);
    // The limit counts answers, not rounds. It stops at the first failure, and the trace names the
    // number of answers given by then.
    while (answers < count && !HasFailure()) {
        SCOPED_TRACE(answers);
        const auto end = once();
        consents->GetConsents("en", end, end);
        const auto answered = once();
        consents->UpdateAnswer("tos", "1", ConsentAnswer::Yes, answered, answered);
        const auto loaded = once();
        assets->Load({"a.zip"}, loaded, loaded);
        const auto removed = once();
        assets->RemoveObsoleteAssets(removed, removed);
        const auto fetched = once();
        configuration->Fetch(fetched, fetched);
        const auto posted = once();
        logs->Post("Log", {{"Log", "game.log", "text/plain", "abc"}}, posted, posted);

        const auto billing = make<Velcor::Billing>();
        const auto opened = once();
        billing->Initialize(opened, opened, [](const auto&) {});
        const auto synced = once();
        inbox->Sync(synced, synced);
        const auto terms = make<Velcor::TosDialog>("");
        const auto known = once();
        terms->Initialize(known, known);
        const auto erasure = make<Velcor::ErasureDialog>("");
        const auto scheduled = once();
        erasure->Initialize(scheduled, scheduled);
        const auto other = newSession();
        const auto begin = once();
        other->RegisterPlayer(begin, begin);
        const auto refreshed = once();
        session->UpdateAccessToken(refreshed, refreshed);
        // The second half of the round uses what these first requests have brought, so they get
        // half a second to end.
        pump(0.5f);
        if (HasFailure()) break;

        for (const auto& letter : inbox->GetDirectMessages()) {
            const auto read = once(), claimed = once();
            inbox->MarkMessageAsRead(*letter, read, read);
            inbox->ClaimMessageReward(*letter, claimed, claimed);
        }
        // Damaged answers may leave billing without products, and front() must not be called on an
        // empty list.
        if (billing->IsInitialized() && !billing->GetProducts()->empty()) {
            ++bought;
            const auto paid = once();
            billing->Purchase(billing->GetProducts()->front(), paid, paid);
        }
        if (other->Status() == Velcor::Session::InitStatus::Initialized) {
            const auto linked = once();
            other->GetCurrentPlayer()->AddNetwork(Velcor::FacebookNetworkCredentialsBuilder::Create("mine"), linked,
                                                  linked);
        }
        // Shown whether or not Initialize succeeded: even a dialog that knows nothing has to call
        // back once.
        const auto accepted = once();
        terms->Show(accepted);
        const auto cancelled = once();
        erasure->Show(cancelled);
        pump(0.5f);
        // A callback that never came leaves ended below begun, one that came twice lifts it above;
        // once() reports the second case by itself.
        EXPECT_EQ(ended, begun);
        app.log().clear();
        // Only now, as a consumable can come from the purchase that has just ended.
        if (billing->IsInitialized() && !billing->GetConsumables().empty()) {
            const auto consumed = once();
            billing->Consume(billing->GetConsumables().front(), consumed, consumed);
            pump(0.2f);
            EXPECT_EQ(ended, begun);
        }
        billing->Dispose();
    }
    // Shows that the damage did not cut off the deeper steps: with a count of 3000, more than 30
    // rounds must have come as far as a purchase.
    EXPECT_GT(bought, count / 100);
}
