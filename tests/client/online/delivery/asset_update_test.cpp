/*
 * Starts the game again and again on one folder and one test server, and checks which files it
 * fetches, keeps, refuses or asks for again. A test changes what the server delivers or makes
 * paths fail, starts the app, then compares request counts, cached hashes and the moves of a
 * level, which serve as the mark of a pack's version. The folder outlives each app, so a later
 * start finds what an earlier one cached. Request counts begin anew with each launch.
 */
#include "base/pack/zip.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/cache/file_cache.h"
#include "client/data/content_database.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/string_utils.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/sync/network_error_popup.h"
#include "client/support/test_server.h"
#include "client/support/world_app.h"
#include "core/wire/delivery.h"
#include "engine/content/files.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace Dunmere {

namespace {

using Core::GameShared::LevelPackOrderId;
using Core::Wire::DescribeAssets;
using Core::Wire::FilesPath;
using Core::Wire::GetConfiguration;
using Kesmar::StringUtils;
using Kesmar::UI::PopupHost;
using Names = AssetUpdateSystem::Names;

Ref<AssetUpdateSystem> assetUpdate() { return AssetUpdateSystem::Instance(); }
bool isUpdateThrough() { return assetUpdate()->DependencyManager().IsSystemInitialized(); }
// Level numbers count from 1, ids from 0. The tests rely on 20 levels to a pack: level 21 is index
// 20 and opens SagaPack2, level 41 opens SagaPack3.
int sagaLevel(int number) { return LevelId::Make(LevelPackOrderId::Saga, number - 1); }
int movesOfLevel(int number) { return Player::Instance()->State().LoadLevel(sagaLevel(number))->turns; }

// One device, on which the game is started against one server, as often as the test likes.
class Delivery : public testing::Test {
protected:
    // Folder and server are the same for each launch, which is what makes the second start of a
    // test find the cache of the first.
    GameOptions device() { return {.data = folder.path(), .server = &server}; }

    SplashApp& launch() {
        // The old app has to be gone before the counts are cleared; otherwise requests from its
        // last moments could be charged to the new one, and two apps would share the folder.
        app.reset();
        server.forgetRequests();
        return app.emplace(device());
    }
    void start() {
        launch();
        // Throws because a fatal assertion in a helper would only leave the helper, and the test
        // would go on without a running game.
        if (!runUntil(*app, splashOffersPlay)) throw std::runtime_error("The splash scene offers no Play");
    }
    bool waitFor(const std::function<bool()>& condition, float seconds) {
        return runUntil(*app, condition, seconds, 0.1f);
    }
    void pass(float seconds) {
        // The condition never holds, so the whole time is run through.
        waitFor([] { return false; }, seconds);
    }

    // An empty name counts every file request; a partial one such as "SagaPack" covers all packs.
    int downloads(const std::string& name = {}) const { return server.count(FilesPath + name); }

    // All levels of the pack get that many moves on the server.
    void changePack(const std::string& name, int moves) {
        Base::Pack::ZipReader pack(server.delivered(name));
        std::vector<Base::Pack::ZipFile> files;
        for (const std::string& file : pack.names()) {
            files.push_back({file, *pack.read(file)});
            // The list of levels is not a level configuration and is copied as it is.
            if (file == "levels.json") continue;
            auto level = Base::fromJson<LevelConfiguration>(files.back().bytes);
            level.turns = moves;
            files.back().bytes = Base::toJson(level);
        }
        server.deliver(name, Base::Pack::writeZip(files));
    }
    // Gives the new signature. The text is not the one that the cache will write.
    std::string changeConfiguration(const std::function<void(MasterConfiguration&)>& change) {
        auto config = Base::fromJson<MasterConfiguration>(server.delivered("masterConfig.json"));
        change(config);
        server.deliver("masterConfig.json", Base::toJson(config) + "\n");
        // The hash covers the delivered bytes with the added line break, so a client that hashed
        // its own rewritten text would arrive at another signature.
        return StringUtils::MD5(server.delivered("masterConfig.json"));
    }

    // Members are destroyed in reverse order, so the app goes before the folder and the server
    // that it uses. Keep it last.
    TestServer server;
    const TestFolder folder;
    std::optional<SplashApp> app;
};

// The same, in the world, for files that are needed at once.
class DeliveryOnDemand : public Delivery {
protected:
    void SetUp() override {
        start();
        untilWorldShowsPlayButton(*app);
        // Drops what the start itself requested, so the tests count from zero.
        server.forgetRequests();
    }
    void ensureLevel(int number) {
        // The callback may run within this call or many steps later; results keeps the order in
        // which the answers came.
        ContentDatabase::EnsureLevelExists(sagaLevel(number), [this](bool result) { results.push_back(result); });
    }
    void answer(const std::string& button) {
        // The failed request needs a moment before the popup is up. After the tap, two more
        // seconds let a retry finish or fail again.
        pass(1);
        ASSERT_TRUE(PopupHost::Get<NetworkErrorPopup>());
        tapAt(*app, PopupHost::Get<NetworkErrorPopup>(), "Panel/Question/" + button);
        pass(2);
    }

    std::vector<bool> results;
};

} // namespace

TEST_F(Delivery, AChangedPackIsPlayedAtOnceAndFetchedOnlyOnce) {
    changePack("SagaPack1.zip", 77);
    start();
    EXPECT_EQ(downloads("SagaPack"), 1); // the second one is as it ships
    EXPECT_TRUE(FileCache::LevelTag().starts_with("Saga-"));
    enterLevelFromWorld(*app);
    app->untilTurn();
    EXPECT_EQ(app->engine().LevelConfiguration().turns, 77);

    // start() has cleared the counts, so zero here means that the pack came from the cache.
    start();
    EXPECT_EQ(downloads(), 0);
    EXPECT_EQ(movesOfLevel(1), 77);

    std::filesystem::remove(Engine::Folders::temporaryCache() + "/assets/SagaPack1.zip"); // as the system may
    start();
    EXPECT_EQ(downloads(), 1);
    EXPECT_EQ(movesOfLevel(1), 77);
}

TEST_F(Delivery, AChangedConfigurationCountsFromTheNextStart) {
    const std::string signature = changeConfiguration([](MasterConfiguration& config) { config.abGroup = "B"; });
    start();
    EXPECT_EQ(assetUpdate()->AppConfigStatus(), AppConfigStatus::Fetched);
    // The fetched configuration is only stored; the running game keeps the one it started with.
    EXPECT_NE(Player::Instance()->MasterConfig()->abGroup, "B");

    // With the server's configuration out of reach, "B" can only come from the cache.
    server.fail(GetConfiguration::Path, TestServer::gone());
    start();
    EXPECT_EQ(Player::Instance()->MasterConfig()->abGroup, "B");
    EXPECT_EQ(Player::Instance()->MasterConfig()->signature, signature);

    server.heal(); // too late for this run
    // Twelve seconds cover one retry interval of ten.
    EXPECT_TRUE(waitFor(isUpdateThrough, 12));
    EXPECT_EQ(assetUpdate()->AppConfigStatus(), AppConfigStatus::Cached);
}

TEST_F(Delivery, AConfigurationThatContradictsItselfLocksNobodyOut) {
    start();
    MasterConfiguration wrong = *Player::Instance()->MasterConfig();
    // Chapters without quests make the configuration unusable although it is well formed. It goes
    // straight into the cache, and the failing path keeps the server from replacing it before the
    // start has to judge it.
    for (auto& chapter : wrong.progressionConfig.chapters) chapter.quests.Clear();
    FileCache::CacheMasterConfiguration(wrong, "wrong");
    server.fail(GetConfiguration::Path, TestServer::gone());
    start();
    EXPECT_TRUE(app->log().has(Engine::Log::Error, "The configuration cannot be used: "));
    EXPECT_NE(Player::Instance()->MasterConfig()->signature, "wrong");
}

TEST_F(Delivery, PacksAndChapterFollowTheProgress) {
    changePack("SagaPack3.zip", 77);
    start();
    const auto packsAfter = [](int wins) {
        // Sets the progress for good, not only for the query: the last call below leaves it at 19,
        // and the rest of the test builds on that.
        Player::Instance()->State().SagaProgress = wins;
        return AssetUpdateSystem::GetLevelPackAssetsToDownload(false);
    };
    const std::string pool = Engine::Folders::temporaryCache() + "/pool.json";
    // Level 81 brings in the fifth pack, (81 - 1) / 20 + 1 = 5, whatever the progress. Level 21
    // lies in pack 2, which both lists hold anyway.
    Engine::Files::write(pool, Base::toJson(FileCache::LevelPool{.ftueLevels = {sagaLevel(21), sagaLevel(81)}}));
    FileCache::CacheSecretsLevelPool(pool, "hash");
    // The switch comes one win before the pack is used up: 18 wins still ask for packs 1 and 2, 19
    // wins for 2 and 3.
    EXPECT_EQ(packsAfter(18), (Names{"SagaPack1.zip", "SagaPack2.zip", "SagaPack5.zip"}));
    EXPECT_EQ(packsAfter(19), (Names{"SagaPack2.zip", "SagaPack3.zip", "SagaPack5.zip"}));

    const auto& progression = Player::Instance()->MasterConfig()->progressionConfig;
    const int chapter = progression.GetChapterId(progression.GetChapterLevel(20)->chapterNumber);
    server.forgetRequests();
    // Two signals half a second apart must lead to a single refresh; three seconds give it time to
    // finish.
    Signals::Fire<GameEvents::ProgressIncreased>();
    pass(0.5f);
    Signals::Fire<GameEvents::ProgressIncreased>();
    pass(3);
    EXPECT_EQ(server.count(DescribeAssets::Path), 3); // one refresh: the hashes, a pack and a chapter
    EXPECT_EQ(movesOfLevel(41), 77);
    EXPECT_EQ(FileCache::GetChapterConfigurationHash(chapter),
              StringUtils::MD5(server.delivered("chapter" + std::to_string(chapter) + ".json")));
}

TEST_F(Delivery, AFailureLetsThePlayerInAndIsTriedAgainEveryTenSeconds) {
    // Counts up before each round, 71 to 73, so that the pack differs from the cached one and has
    // to be fetched again. The text file gets one more line break for the same reason.
    int moves = 70;
    for (const std::string& failing : Names{GetConfiguration::Path, FilesPath + std::string("en-EN.json"),
                                            FilesPath + std::string("SagaPack1.zip")}) {
        SCOPED_TRACE(failing);
        changePack("SagaPack1.zip", ++moves);
        server.deliver("en-EN.json", server.delivered("en-EN.json") + "\n");
        server.fail(failing, TestServer::gone());
        // Play must be offered within 8 seconds although the update has not succeeded.
        ASSERT_TRUE(runUntil(launch(), splashOffersPlay, 8));
        EXPECT_FALSE(waitFor(isUpdateThrough, 21));
        // The first attempt and those after about 10 and 20 seconds make three within the time run
        // so far.
        EXPECT_EQ(server.count(failing), 3);
        // Whichever of the three files fails, the new pack is not in use yet.
        EXPECT_NE(movesOfLevel(1), moves);

        server.heal();
        EXPECT_TRUE(waitFor(isUpdateThrough, 12));
        EXPECT_EQ(movesOfLevel(1), moves);
    }
}

TEST_F(Delivery, ARequiredLoginWaitsForTheConfigurationWithoutFloodingTheServer) {
    start();
    // Set in the running game and read by the next launch, which then may not offer Play without a
    // login.
    Player::Instance()->LocalData().isScheduledForErasure = true;
    server.fail(GetConfiguration::Path, TestServer::gone());
    EXPECT_FALSE(runUntil(launch(), splashOffersPlay, 20));
    // Over 20 seconds these bounds mean a request at least every four seconds and at most one a
    // second on average, so a waiting login retries faster than the usual ten seconds.
    EXPECT_GE(server.count(GetConfiguration::Path), 5);
    EXPECT_LE(server.count(GetConfiguration::Path), 20);
    server.heal();
    EXPECT_TRUE(runUntil(*app, splashOffersPlay, 5));
}

TEST_F(Delivery, AFileThatIsMissingOrNoGoodKeepsItsEarlierVersionAndCostsNoOther) {
    changeConfiguration([](MasterConfiguration& config) {
        config.storyConfig = {.episodes = {{.chapters = {{1, 1}, {1, 2}}}}};
    });
    const std::string one = "dialogues_episode1_chapter1.json", two = "dialogues_episode1_chapter2.json";
    const std::string texts = "localization_episode1_chapter1_en-EN.json";
    const std::string english = server.delivered("en-EN.json");
    const std::string said = R"({"Pier": {"lines": [{"text": "Hello", "emotion": "Sad"}]}})";
    server.deliver(one, said);
    server.deliver(two, said);
    server.deliver(texts, english);
    // Chapter 2 has no texts on the server. That holds up the first start until its retry, after
    // which the update counts as through although the file is still missing.
    server.deliver("localization_episode1_chapter2_en-EN.json", std::nullopt);
    start();
    EXPECT_FALSE(isUpdateThrough());
    ASSERT_TRUE(waitFor(isUpdateThrough, 12));
    const std::string tag = FileCache::LevelTag();

    // Supplies the missing file so that the second start has only the damaged ones to deal with.
    server.deliver("localization_episode1_chapter2_en-EN.json", english);
    // Three files are cut off in the middle of their JSON, which gives the three logged errors
    // below. The other dialogue, "{}", is valid and must be taken over even so.
    for (const std::string& name : Names{one, texts, "LevelTagMeta.json"}) server.deliver(name, "{\"cut\": ");
    server.deliver(two, "{}");
    start();
    EXPECT_TRUE(isUpdateThrough());
    EXPECT_EQ(app->log().texts(Engine::Log::Error).size(), 3u);
    // The old hash must stay along with the old content; a hash of the damaged text would make the
    // next start believe that it is up to date.
    EXPECT_EQ(FileCache::GetDialogueConfigHash(one), StringUtils::MD5(said));
    EXPECT_EQ(FileCache::GetDialogueConfigHash(two), StringUtils::MD5("{}"));
    EXPECT_EQ(FileCache::GetLocalizationHash(texts), StringUtils::MD5(english));
    EXPECT_EQ(FileCache::LevelTag(), tag);
    EXPECT_NE(Engine::Files::read(FileCache::CachePath() + one).value().find("Sad"), std::string::npos);
}

TEST_F(Delivery, ABundleNeedsItsUpdateUntilItIsDownloaded) {
    const std::string bytes = "a bundle", hash = StringUtils::MD5(bytes);
    auto hashes = Base::fromJson<Kesmar::BundleHashMap>(server.delivered("assetBundleConfig.json"));
    hashes["extra"] = hash;
    server.deliver("assetBundleConfig.json", Base::toJson(hashes));
    server.deliver(AssetBundlePolicy::WithHash("extra", hash), bytes);
    start();
    ASSERT_TRUE(assetUpdate()->GetAssetUpdateInfo("extra"));
    // The text "a bundle" is 8 bytes long.
    EXPECT_EQ(assetUpdate()->GetAssetUpdateInfo("extra")->size, 8);
    EXPECT_EQ(downloads("extra"), 0); // the player is asked first

    Kesmar::AssetBundleManager::Downloader()->DownloadFiles("extra", {"extra"});
    pass(1);
    // The update info is worked out again only by this check, which now finds the bundle
    // downloaded.
    assetUpdate()->CheckUpdatedAssets();
    pass(1);
    EXPECT_FALSE(assetUpdate()->GetAssetUpdateInfo("extra"));
}

// LONG_TESTS=1 tries a hundred seeds.
TEST_F(Delivery, OfALyingServerOnlyTheTruthIsKept) {
    const std::string signature = changeConfiguration([](MasterConfiguration& config) { config.abGroup = "B"; });
    // This start still meets an honest server, so the true configuration and the account are in
    // place before the lies begin.
    start();
    const std::string account = Player::Instance()->SaveFileUserId();
    const int seeds = std::getenv("LONG_TESTS") ? 100 : 4;
    for (int seed = 1; seed <= seeds; ++seed) {
        SCOPED_TRACE(seed);
        // Each seed has its own number of moves, so the level shows whether it comes from this
        // round, from the one before or from neither.
        const int before = movesOfLevel(1), moves = 100 + seed;
        changePack("SagaPack1.zip", moves);
        server.deliver("en-EN.json", server.delivered("en-EN.json") + "\n");
        server.heal();
        for (const char* path : {GetConfiguration::Path, "/backend/assets/", FilesPath}) {
            // Path length and seed give each path its own repeatable sequence: for seed 1,
            // "/backend/assets/" with its 16 characters gets 1016.
            server.fail(path, TestServer::lying(unsigned(seed) * 1000 + unsigned(std::string_view(path).size())));
        }
        start();
        // Up to ten minutes of game time, since a lie can cost one retry after another.
        EXPECT_TRUE(runUntil(*app, isUpdateThrough, 600, 0.25f));
        pass(1);
        // The result is dropped on purpose; the call is made for its effect on the log.
        app->log().texts(Engine::Log::Error); // refusals may be logged, exceptions may not

        EXPECT_EQ(FileCache::GetMasterConfigurationHash(), signature);
        EXPECT_EQ(Player::Instance()->SaveFileUserId(), account);
        const std::string assets = Engine::Folders::temporaryCache() + "/assets/";
        for (const std::string& name : Engine::Files::list(assets)) {
            // Only these two files change from round to round, so only they may lag behind. Any
            // other cached file must equal the server's, byte for byte.
            const bool mayBeOlder = name == "SagaPack1.zip" || name == "en-EN.json";
            EXPECT_TRUE(mayBeOlder || Engine::Files::read(assets + name) == server.delivered(name)) << name;
        }
        if (FileCache::GetLevel(sagaLevel(1))) { // a damaged list of names may have had it removed as obsolete
            EXPECT_TRUE(movesOfLevel(1) == moves || movesOfLevel(1) == before);
        }
    }
    server.heal();
    start();
    // An honest start must repair whatever the lies left behind: after 4 seeds the level has 104
    // moves.
    EXPECT_EQ(movesOfLevel(1), 100 + seeds);
}

TEST_F(DeliveryOnDemand, ThePlayerMayTryAgainOrGiveUp) {
    changePack("SagaPack2.zip", 77);
    // The three failures are used up in turn: one by the first request, one by the second, one by
    // its first retry. The next retry succeeds, which makes the four downloads counted at the end.
    server.fail(FilesPath, TestServer::answer(500), 3);
    ensureLevel(21);
    answer("No");
    EXPECT_EQ(results, std::vector{false});
    EXPECT_FALSE(PopupHost::TopmostPopup());
    EXPECT_TRUE(app->log().has(Engine::Log::Error, "Failed to download level pack SagaPack2: ErrorOther - "));

    ensureLevel(21);
    answer("Yes");
    EXPECT_TRUE(PopupHost::Get<SpinnerPopup>());
    answer("Yes");
    EXPECT_EQ(app->log().texts(Engine::Log::Error).size(), 3u);
    EXPECT_FALSE(PopupHost::TopmostPopup());
    EXPECT_EQ(movesOfLevel(21), 77);

    // Level 40 is the last one in pack 2, just downloaded, so its answer needs no passing time and
    // no request.
    ensureLevel(40); // inside the call
    EXPECT_EQ(results, (std::vector{false, true, true}));
    EXPECT_EQ(downloads(), 4);
}

TEST_F(DeliveryOnDemand, AsksNobodyInVain) {
    // Index 9000 falls into pack 9000 / 20 + 1 = 451, which the server does not have. Trying again
    // could not help, so no popup may open.
    ensureLevel(9001);
    pass(2);
    EXPECT_TRUE(app->log().has(Engine::Log::Error, "SagaPack451: ErrorAssetNotFound - Assets not found"));
    EXPECT_FALSE(PopupHost::TopmostPopup());

    server.forgetRequests();
    Player::Instance()->Data().debug.disableLevelDownloads = true;
    ensureLevel(21);
    // Blocked downloads still raise the question, and answering it must not reach the server.
    answer("No");
    EXPECT_EQ(server.count(DescribeAssets::Path), 0);

    FileCache::Clear();
    // The flag is still set, but it does not hold back the level pool.
    ContentDatabase::EnsureSecretsLevelPool([this](bool result) { results.push_back(result); });
    pass(2);
    EXPECT_TRUE(FileCache::GetSecretsLevelPool());
    EXPECT_EQ(results, (std::vector{false, false, true}));
}

// One missing name would cost every start its wait for a retry, or all the packs that are asked for with it.
TEST(Content, TheServerHasEveryNameThatTheAssetUpdateCanForm) {
    TestServer server;
    SplashApp app({.server = &server});
    ASSERT_TRUE(runUntil(app, splashOffersPlay));
    ASSERT_EQ(assetUpdate()->AppConfigStatus(), AppConfigStatus::Fetched);

    std::set<std::string> names;
    const auto ask = [&](const Names& more) { names.insert(more.begin(), more.end()); };
    ask(AssetUpdateSystem::GetClientAssetsToDownload());
    ask(AssetUpdateSystem::GetLevelPackAssetsToDownload(true));
    ask(assetUpdate()->GetChapterAssetsToDownload(true));

    const auto player = Player::Instance();
    const int levels = player->MasterConfig()->progressionConfig.GetLevelCount(LevelPackOrderId::Saga);
    // Runs up to and including the full count, since a player who has won every level still asks
    // for packs and chapters.
    for (int wins = 0; wins <= levels; ++wins) {
        player->State().SagaProgress = wins;
        ask(AssetUpdateSystem::GetLevelPackAssetsToDownload(false));
        ask(assetUpdate()->GetChapterAssetsToDownload(false));
    }
    const FileCache::LevelPool pool = FileCache::GetSecretsLevelPool().value();
    auto lists = pool.pool.levels;
    lists.Add(pool.ftueLevels);
    for (const auto& ids : lists) {
        for (const int id : ids) names.insert(LevelId::GetLevelPackAssetName(LevelId::GetLevelPackName(id)));
    }
    const auto localizer = Kesmar::UI::Localizer::Instance();
    for (const auto& locale : localizer->AvailableLocales()) {
        // Dialogue names contain the language, so the list has to be formed again for each locale.
        localizer->SetLocale(locale.ToString());
        ask(assetUpdate()->GetDialogueAssetsToDownload());
    }

    // The loops have turned.
    EXPECT_TRUE(names.contains("localization_intro_de-DE.json") && names.contains("chapter2.json"));
    // delivered() throws for a name that the server does not have, so each missing file is
    // reported by name.
    for (const std::string& name : names) EXPECT_NO_THROW(server.delivered(name)) << name;
}

} // namespace Dunmere
