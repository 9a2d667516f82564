/*
 * Drives the client's session calls against the fixture's test server: registering, restoring,
 * refreshing tokens, disposing and linking networks. Results arrive later through callbacks;
 * done() and failed() make ones that note a word, and outcome() lets time run and hands back the
 * notes since its last call, joined in order of arrival. The order of the words in an expectation
 * is thus the order of the callbacks. The tests share the fixture's session, server and app, so a
 * call left pending shows up in the next outcome().
 */
#include "base/pack/crypto.h"
#include "client/online/backend/backend_fixture.h"
#include "client/online/backend/consents.h"
#include "engine/content/files.h"
#include "engine/device/preferences.h"

#include <filesystem>

namespace {

using BackendSession = BackendFixture;
using Velcor::NetworkProvider;

TEST_F(BackendSession, TheLastOneIsRestoredFromATokenThatNobodyCanRead) {
    Velcor::Application::EnableInternalLogger(true);
    session->Restore(done(), failed());
    EXPECT_EQ(outcome(), "ErrorOtherReason");
    // The second registration is refused while the first is still under way, so its error comes
    // first. The first callback also checks that no session counts as restorable yet at the moment
    // when success is reported.
    session->RegisterPlayer([&] { tell(session->HasRestorableSession() ? "too early" : "done"); }, failed());
    session->RegisterPlayer(done(), failed());
    EXPECT_EQ(outcome(), "ErrorSessionAlreadyInitialized, done");

    const std::string token = session->RefreshToken();
    EXPECT_FALSE(app.log().has(Engine::Log::Info, token));
    // The walk also yields directories; whatever cannot be read counts as empty text and so cannot
    // contain the token.
    for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::Folders::data())) {
        EXPECT_EQ(Engine::Files::read(file.path()).value_or("").find(token), std::string::npos) << file.path();
    }

    // With preferences and writable folders emptied, the new session can only be restored from
    // what is kept outside of them.
    Engine::Preferences::removeAll();
    Engine::Folders::emptyWritable();
    const auto restored = newSession();
    restored->Restore(done(), failed());
    EXPECT_EQ(outcome(), "done");
    EXPECT_EQ(restored->GetAccountId(), session->GetAccountId());
    EXPECT_EQ(restored->GetEncodedAppEnv(), session->GetEncodedAppEnv());
    const Base::JsonDocument environment(Base::Pack::fromBase64(session->GetEncodedAppEnv()));
    EXPECT_EQ(environment.root()["clientVersion"].text(), "1.2.3");
    EXPECT_FALSE(environment.root()["buildId"]);

    Velcor::DLQSDK::RemoveSessionRefreshToken();
    EXPECT_FALSE(restored->HasRestorableSession());
}

TEST_F(BackendSession, OnlyTheBackendItselfCanSayThatAPlayerIsGone) {
    const std::pair<TestServer::Fault, const char*> cases[] = {
        {{}, "ErrorPlayerNotFound"},
        {TestServer::answer(410, R"({"reason":"PlayerDeleted","message":"Erased"})"), "ErrorPlayerDeleted"},
        {TestServer::answer(404), "ErrorOtherReason"},
        {TestServer::answer(404, R"({"message":"Player not found"})"), "ErrorOtherReason"},
        {TestServer::answer(500, "<html>"), "ErrorOtherReason"},
        {TestServer::answer(200, "{}"), "ErrorOtherReason"},
        {TestServer::gone(), "ErrorNetworkFailure"},
        {TestServer::answer(403, R"({"reason":"Banned","message":"No","banCode":7,"bannedUntil":60})"), "ErrorBanned"},
    };
    // The last case must stay the ban, since LastFailure() is examined after the loop: bannedUntil
    // 60 means 60 seconds after the epoch, hence Epoch + Minute.
    for (const auto& [fault, code] : cases) {
        server.fail("", fault, 1);
        session->Restore("unknown", done(), failed());
        EXPECT_EQ(outcome(), code);
    }
    EXPECT_EQ(session->LastFailure()->BannedUntil, Base::Epoch + Base::Minute);
    // One request for each case shows that no failure, not even a lost connection, is retried by
    // Restore itself.
    EXPECT_EQ(server.count(), int(std::size(cases)));
    EXPECT_FALSE(session->HasRestorableSession());
    // Eight failed restores must leave the same session able to log in.
    logIn();
}

TEST_F(BackendSession, TheTimeOutCountsWholeSeconds) {
    server.fail("", TestServer::silent());
    // Milliseconds are cut down to whole seconds: 2999 gives 2, while 999 gives 0, for which 60
    // seconds apply. Each limit is bracketed: for 2 seconds nothing is heard by 1.7, and the
    // failure is there by 2.3.
    for (const auto& [milliseconds, seconds] : {std::pair{2999, 2.f}, {999, 60.f}}) {
        Velcor::Application::SetRequestTimeout(milliseconds);
        session->RegisterPlayer(done(), failed());
        EXPECT_EQ(outcome(seconds - 0.3f), "");
        EXPECT_EQ(outcome(0.6f), "ErrorNetworkFailure");
        EXPECT_EQ(session->LastFailure()->Message, "The request timed out");
    }
}

TEST_F(BackendSession, AllWhoNeedANewTokenShareOneRefresh) {
    const auto consents = make<Velcor::Consents>();
    // Without a login both calls fail on the client, so the server sees no request.
    session->UpdateAccessToken(done(), failed());
    consents->GetConsents("", done(), failed());
    EXPECT_EQ(outcome(), "ErrorOtherReason, NetworkError: Could not connect to the server: not logged in");
    EXPECT_EQ(server.count(), 0);

    logIn();
    app.passTime(3601);
    EXPECT_TRUE(session->GetAccessToken().IsExpired());
    // The unreachable round goes first because it leaves the token expired; after a successful
    // refresh, the next round would start with a fresh one.
    for (const bool isReachable : {false, true}) {
        server.forgetRequests();
        server.fail("refresh", isReachable ? TestServer::Fault() : TestServer::gone(), 1);
        session->UpdateAccessToken(done(), failed());
        session->UpdateAccessToken(done(), failed());
        // Notes the code alone, because failed() would add the message for this type of error.
        consents->GetConsents("", done(), [&](auto code, auto&) { tell(Base::enumName(code)); });
        EXPECT_EQ(outcome(),
                  isReachable ? "done, done, done" : "ErrorNetworkFailure, ErrorNetworkFailure, NetworkError");
        EXPECT_EQ(server.count("refresh"), 1);
    }

    server.responder().ScheduleErasure(session->GetCurrentPlayer()->CustomerId());
    // Fifteen days of 86,400 seconds take the clock past the scheduled erasure, which the client
    // learns of through its next refresh.
    app.passTime(15 * 86'400);
    session->UpdateAccessToken(done(), failed());
    EXPECT_EQ(outcome(), "ErrorPlayerDeleted");
}

TEST_F(BackendSession, DisposingEndsEveryRequestOnce) {
    logIn();
    auto consents = make<Velcor::Consents>();
    // This request never gets an answer, so it is still open when the object is disposed of.
    server.fail("answer", TestServer::silent());
    consents->UpdateAnswer("tos", "1", Velcor::Consents::Answer::Yes, done(), failed());
    // Disposes of the object and drops the test's reference from inside one of its own callbacks.
    // "done" is noted after Dispose() and yet comes first in the outcome, so the open requests are
    // not failed within Dispose() but afterwards.
    const auto disposeOfIt = [&](auto&) {
        consents->Dispose();
        EXPECT_THROW(consents->GetConsents("", done(), failed()), Velcor::ObjectDisposedError);
        consents.reset();
        tell("done");
    };
    consents->GetConsents("", disposeOfIt, failed());
    consents->GetConsents("", done(), failed()); // its answer is there already
    EXPECT_THROW(consents->GetConsents("", done(), {}), std::invalid_argument);
    EXPECT_EQ(outcome(), "done, OtherError: Session was disposed, OtherError: Session was disposed");

    consents = make<Velcor::Consents>();
    // An expired token makes the next call wait for a refresh, so the session is disposed of while
    // another object depends on it.
    session->ExpireAccessToken();
    consents->GetConsents("", done(), failed());
    session->Dispose();
    // Consents itself is not disposed, so this call reports through its callback where a disposed
    // Consents would throw.
    consents->GetConsents("", done(), failed());
    session.reset();
    // Seventy seconds give a late answer or a time-out the chance to appear as a third note.
    EXPECT_EQ(outcome(70), "OtherError: Session was disposed, OtherError: Session was disposed");
}

TEST_F(BackendSession, NetworksAreLinkedAndLeadBackToTheirPlayer) {
    const Velcor::NetworkCredentials all[] = {
        Velcor::FacebookNetworkCredentialsBuilder::Create("token"),
        Velcor::GoogleNetworkCredentialsBuilder::Create("app", "token"),
        Velcor::SignInWithAppleNetworkCredentialsBuilder::Create("token", "code")};
    logIn();
    // logIn() and the loop work on the fixture's session, which is replaced below; this reference
    // keeps the first player's session alive.
    const auto first = session;
    const auto player = first->GetCurrentPlayer();
    for (const auto& credentials : all) {
        session = newSession();
        // The login fails because nobody has linked these credentials yet. The same session tries
        // again after AddNetwork and must then reach the first player.
        session->Login(credentials, done(), failed());
        player->AddNetwork(credentials, done(), failed());
        EXPECT_EQ(outcome(), "ErrorPlayerNotFound, done");
        EXPECT_EQ(player->Networks().at(credentials.Provider()), Base::Pack::hex(Base::Pack::sha256("token")));
        session->Login(credentials, done(), failed());
        EXPECT_EQ(outcome(), "done");
        EXPECT_EQ(session->GetAccountId(), player->PlayerId());
        EXPECT_EQ(session->GetCurrentPlayer()->Networks(), player->Networks());
    }

    session = newSession();
    logIn();
    // A second player cannot take a Facebook identity that belongs to the first (ErrorConflict),
    // and the first cannot add another Facebook identity beside the one it has
    // (ErrorDuplicateNetwork).
    session->GetCurrentPlayer()->AddNetwork(all[0], done(), failed());
    player->AddNetwork(Velcor::FacebookNetworkCredentialsBuilder::Create("other"), done(), failed());
    player->AddNetwork(Velcor::FacebookNetworkCredentialsBuilder::Create(""), done(), failed());
    player->RemoveNetwork(NetworkProvider::ProviderFacebook, done(), failed());
    EXPECT_EQ(outcome(), "ErrorConflict, ErrorDuplicateNetwork, ErrorInvalidParameters, done");
    EXPECT_THROW(player->RemoveNetwork(NetworkProvider::ProviderGameserver, done(), failed()), std::invalid_argument);

    // The server unlinks but its answer is lost, so the client keeps Google in its list. The
    // second attempt gets ErrorNotFound, and that is what clears the entry; with Facebook removed
    // above, only Apple remains.
    server.fail("unlink", TestServer::lostAnswer(), 1);
    for (const char* code : {"ErrorNetworkFailure", "ErrorNotFound"}) {
        EXPECT_TRUE(player->Networks().contains(NetworkProvider::ProviderGoogle));
        player->RemoveNetwork(NetworkProvider::ProviderGoogle, done(), failed());
        EXPECT_EQ(outcome(), code);
    }
    EXPECT_EQ(player->Networks().size(), 1u);
}

TEST_F(BackendSession, OnlyTheLocalEnvironmentNeedsNoSettings) {
    EXPECT_EQ(BuildInfo::Get()->serverEnvironment, BuildInfo::Environment::Local);
    EXPECT_FALSE(BuildInfo::Get()->offlineAssets);
    EXPECT_TRUE(Engine::Folders::temporaryCache().ends_with("/Local"));
    try {
        Dunmere::ServerSettings::Of(BuildInfo::Environment::Staging);
        // Reached only if the settings were found without an exception.
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_TRUE(std::string(error.what()).ends_with("lack staging.serverUrl")) << error.what();
    }
}

} // namespace
