/*
 * Runs the configuration and asset services against sound, altered, missing and silent answers,
 * and checks what the callbacks tell as well as which files stay in the cache. The fixture logs in
 * and puts six small files on the server. A test then sets a fault, starts a load or a fetch and
 * pumps. Nearly all faults are set for one request, so that the next attempt shows whether the
 * service recovers.
 */
#include "client/online/backend/app_configuration.h"
#include "client/online/backend/assets.h"
#include "client/online/backend/backend_fixture.h"
#include "engine/content/files.h"

#include <filesystem>

namespace {

using Velcor::Assets;

class BackendDelivery : public BackendFixture {
protected:
    BackendDelivery() {
        logIn();
        for (const std::string& name : names) server.deliver(name, "bytes of " + name);
    }

    // The text to replace must occur in the answer, as replace throws when find has found nothing.
    // Both strings are captured by value because the change is made later, when the answer is
    // given.
    static TestServer::Fault replacing(std::string from, std::string to) {
        return TestServer::changed(
            [=](Engine::WebAnswer& answer) { answer.body.replace(answer.body.find(from), from.size(), to); });
    }

    const Assets::Names names = {"a.zip", "b.zip", "c.zip", "d.zip", "e.zip", "f.zip"};
    // Made after the base has set session, but before the constructor's body logs in.
    const std::shared_ptr<Assets> assets = make<Assets>();
    Assets::Paths paths;
};

TEST_F(BackendDelivery, TheConfigurationIsHandedOnOnlyWithItsSignature) {
    const auto configuration = make<Velcor::AppConfiguration>();
    const std::pair<TestServer::Fault, const char*> cases[] = {
        {replacing("\":\"ey", "\":\"ez"), "ErrorSignatureMismatch: Signature didn't match"},
        {TestServer::answer(200, "{}"), "ErrorSignatureMismatch: Signature didn't match"},
        {TestServer::answer(200, "{"), "ErrorOther: Parse error"},
        {TestServer::answer(400), "ErrorInvalidParameters: Refused with status 400"},
        {TestServer::gone(), "ErrorNetwork: Could not connect to the server: Couldn't connect to server"},
        {{}, "done"},
    };
    std::string json;
    for (const auto& [fault, expected] : cases) {
        server.fail("", fault, 1);
        configuration->Fetch(into(json), failed());
        EXPECT_EQ(outcome(), expected);
    }
    // Only the last case told "done", so the refused answers have written nothing into json.
    EXPECT_TRUE(json == server.delivered("masterConfig.json"));
}

TEST_F(BackendDelivery, AFileIsFetchedOnlyWhenItIsNotCurrent) {
    std::vector<double> shares;
    assets->Load(names, into(paths), failed(),
                 [&](auto&, auto&, double total, double loaded) { shares.push_back(loaded / total); });
    EXPECT_EQ(outcome(), "done");
    EXPECT_EQ(paths.at("f.zip"), Engine::Folders::temporaryCache() + "/assets/f.zip");
    // The progress starts at 0, never falls back and ends at exactly 1.
    EXPECT_TRUE(std::ranges::is_sorted(shares) && shares.front() == 0 && shares.back() == 1);

    server.forgetRequests();
    server.deliver("a.zip", "changed");
    Engine::Files::write(paths.at("b.zip"), "damaged");
    assets->Load(names, into(paths), failed());
    EXPECT_EQ(outcome(), "done");
    // One file has changed on the server and one has been damaged in the cache; the other four are
    // current and not fetched again.
    EXPECT_EQ(server.count("/files/"), 2);
    for (const std::string& name : names) EXPECT_EQ(Engine::Files::read(paths.at(name)), server.delivered(name));

    server.deliver("c.zip", std::nullopt);
    // A list without names must be an error. Taken as an empty list, it would make every cached
    // file obsolete.
    server.fail("list", TestServer::answer(200, "{}"), 1);
    Assets::Names removed;
    assets->RemoveObsoleteAssets(into(removed), failed());
    assets->RemoveObsoleteAssets(into(removed), failed());
    EXPECT_EQ(outcome(), "ErrorOther: Parse error: no names, done");
    EXPECT_EQ(removed, Assets::Names{"c.zip"});
    EXPECT_FALSE(assets->GetChecksum("c.zip"));
}

TEST_F(BackendDelivery, OnlyWhatTheBackendLacksIsMissing) {
    const auto tellMissing = [&](auto&, const Assets::Names& missing, auto code, auto&) {
        tell(std::string(Base::enumName(code)) + (missing.empty() ? "" : " " + missing[0]));
    };
    assets->Load({"a.zip", "unknown"}, done(), tellMissing);
    EXPECT_EQ(outcome(), "ErrorAssetNotFound unknown");
    // Now the description itself speaks of ../a, and still the name counts as missing and no file
    // is requested.
    server.fail("describe", replacing("a.zip", "../a"), 1);
    assets->Load({"../a", "a.zip"}, done(), tellMissing);
    EXPECT_EQ(outcome(), "ErrorAssetNotFound ../a");
    EXPECT_EQ(server.count("/files/"), 0);

    // The backend knows this file, so the error names nothing as missing. "bites" is as long as
    // "bytes": the length alone would not give the change away.
    for (const auto& fault : {replacing("bytes", "bites"), TestServer::answer(404), TestServer::gone()}) {
        server.fail("files/e.zip", fault, 1);
        assets->Load(names, done(), tellMissing);
        EXPECT_EQ(outcome(), "ErrorOther");
        EXPECT_FALSE(assets->GetChecksum("e.zip"));
    }

    server.fail("files/", TestServer::silent());
    assets->Load(names, done(), tellMissing);
    EXPECT_EQ(outcome(), "");
    // A load without an answer stays open for as long as it is pumped here; Dispose ends it, and
    // its callback comes with the next pump.
    assets->Dispose();
    EXPECT_EQ(outcome(), "ErrorOther");
}

TEST_F(BackendDelivery, ALyingPeerGetsNothingWrongIntoTheCache) {
    server.fail("", TestServer::lying(1));
    const auto configuration = make<Velcor::AppConfiguration>();
    const std::string folder = Engine::Folders::temporaryCache() + "/assets";
    const std::string trueConfiguration = server.delivered("masterConfig.json");
    const auto ended = [&](auto&&...) { tell("ended"); };
    int stored = 0;
    for (int round = std::getenv("LONG_TESTS") ? 2000 : 40; round > 0; --round) {
        assets->Load({"a.zip", "b.zip"}, ended, ended);
        // Failing is allowed under this fault, but a configuration that is handed on must be the
        // true one.
        configuration->Fetch([&](const std::string& json) { tell(json == trueConfiguration ? "ended" : "forged"); },
                             ended);
        ASSERT_EQ(outcome(0.5f), "ended, ended");
        for (const std::string& name : Engine::Files::list(folder)) {
            EXPECT_EQ(Engine::Files::read(folder + "/" + name), "bytes of " + name);
            ++stored;
        }
        // Without the files of this round, the next one has to fetch them again.
        std::filesystem::remove_all(folder);
    }
    // If every load failed, the checks in the loop would prove nothing; so more than ten files
    // must have been stored.
    EXPECT_GT(stored, 10);
    EXPECT_TRUE(Engine::Files::list(Engine::Folders::temporaryCache()).empty());
}

} // namespace
