// The story as the server changes it after the game has shipped.
#include "base/pack/zip.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/bundles/asset_download_popup.h"
#include "client/data/cache/file_cache.h"
#include "client/data/content_database.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/support/string_utils.h"
#include "client/online/sync/network_error_popup.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/dialogue_view.h"
#include "client/support/career_app.h"
#include "client/support/story_reader.h"
#include "client/support/test_server.h"
#include "core/meta/operations/story_operations.h"
#include "core/wire/delivery.h"
#include "engine/content/files.h"

#include <gtest/gtest.h>
#include <set>

namespace Dunmere {

namespace {

// One device, on which the game is started against one server.
class StoryDelivery : public testing::Test {
protected:
    // The old game is gone before the new one is built, so two never run at once. The folder and
    // the server belong to the fixture and outlast the restart: a second start finds what the
    // first one left on the device and what the server delivers by then.
    void start() {
        app.reset();
        app.emplace(GameOptions{.hasStory = true, .data = folder.path(), .server = &server});
    }
    // Made anew for each call, because start() replaces the app that a kept reader was built on.
    StoryReader reader() { return StoryReader(*app); }

    // What the text box says first in the story's second action.
    std::string firstWords() {
        reader().standBefore(2, 0);
        // A dialogue that fails to open gives "nothing" rather than a failure here, so it shows up
        // in the comparison of the caller.
        if (!runUntil(
                *app, [] { return bool(StoryReader::dialogue()); }, 30, 0.1f))
            return "nothing";
        const auto box = StoryReader::dialogue()->getInChildren<Highfold::DialogueTextBoxView>();
        return below(box, "Text")->get<Engine::SdfText>()->text();
    }

    // The server hears of it too.
    void watchAllBefore(int actionId) {
        // actionId has to be an id of the story, since the loop below ends only there. The set
        // sorts the ids, because AllActions() follows one branch to its end before it turns to the
        // next and so does not count upwards.
        const auto player = Player::Instance();
        std::set<int> ids; // in the order of the screenplay
        for (const auto& action : player->StoryManager().AllActions()) ids.insert(action->Id());
        for (auto id = ids.begin(); *id != actionId; ++id) {
            player->GetMetaGame()->OperationManager().Apply<Core::GameShared::CutsceneWatchedOperation>(
                *id, GenericList<std::int32_t>(), std::nullopt);
        }
        reader().standBefore(actionId, 0);
    }

    // The second chapter gets a bundle that does not ship.
    void addBundleToSecondChapter() {
        const std::string bytes = Base::Pack::writeZip({{"bundle.json", R"({"name": "extra"})"}});
        // The hash stands in two places that have to agree: in the delivered hash map and in the
        // name under which the server offers the file. Both are taken from the same bytes here.
        const std::string hash = Kesmar::StringUtils::MD5(bytes);
        auto hashes = Base::fromJson<Kesmar::BundleHashMap>(server.delivered("assetBundleConfig.json"));
        hashes["extra"] = hash;
        server.deliver("assetBundleConfig.json", Base::toJson(hashes));
        server.deliver(AssetBundlePolicy::WithHash("extra", hash), bytes);

        auto config = Base::fromJson<MasterConfiguration>(server.delivered("masterConfig.json"));
        config.storyConfig.episodes[0].chapters[1].additionalAssetBundles.Add("extra");
        server.deliver("masterConfig.json", Base::toJson(config));
    }
    // Waits until the button itself is active, not just the popup, then taps it. ASSERT_TRUE
    // leaves only this function, so a test goes on after a popup that never came, with the failure
    // recorded under the name of the button.
    template<class Popup> void answer(const std::string& button) {
        const auto shows = [&] {
            return app->find<Popup>() && below(app->find<Popup>(), "Panel/" + button)->isActive();
        };
        ASSERT_TRUE(runUntil(*app, shows, 120, 0.1f)) << button;
        app->run(1);
        tapAt(*app, app->find<Popup>(), "Panel/" + button);
        app->run(0.5f);
    }
    std::vector<int> nextOffer() {
        // The condition does work too: each time it is asked, it skips a cutscene that is playing,
        // so that the story runs on until the player has a choice. If no offer comes in time the
        // result is empty, which equals none of the expected lists.
        const auto isOffered = [&] {
            if (StoryReader::isPlaying()) reader().skip();
            return Highfold::CutsceneController::Instance() && !StoryReader::offeredActions().empty();
        };
        if (!runUntil(*app, isOffered, 30, 0.1f)) return {};
        untilSceneStands(*app);
        app->run(0.6f);
        return StoryReader::offeredActions();
    }
    // Buys the last step before the second chapter and closes the popup of the failed download. It
    // stops at the question that follows, a NetworkErrorPopup, which the caller has to answer with
    // "No" or "Yes".
    void failToReachSecondChapter() {
        reader().buy(112);
        app->run(0.5f);
        reader().skip();
        answer<AssetDownloadPopup>("Failed/Close");
        EXPECT_TRUE(app->log().has(Engine::Log::Type::Error, "Failed to download asset bundle"));
    }

    // Members are destroyed from the last to the first, so the app goes before the folder and the
    // server it was given. Keep app at the end.
    TestServer server;
    const TestFolder folder;
    std::optional<CareerApp> app;
};

} // namespace

TEST_F(StoryDelivery, AChangedLineShowsAfterTheNextStartUnlessItsFileIsDamaged) {
    const std::string dialogues = "dialogues_intro.json", texts = "localization_intro_en-EN.json";
    start();
    const std::string shipped = firstWords();
    ASSERT_EQ(shipped, Kesmar::UI::Localizer::Localize("DIALOGUES/dialogue_2_1_1"));

    // The text of a line is a key, not the words: "late" is looked up under DIALOGUES in the
    // localization file, so both files have to arrive before the new words can show.
    server.deliver(dialogues, R"({"dialogue_2_1": {"lines": [{"text": "late", "character": "Nell"}]}})");
    server.deliver(texts, R"({"localeId": "en-EN", "strings": {"DIALOGUES": {"late": "You are late."}}})");
    start();
    EXPECT_EQ(firstWords(), "You are late.");

    // Both sources are damaged, the copy on the device and the one on the server, so that only the
    // shipped lines are left to fall back on.
    Engine::Files::write(FileCache::CachePath() + dialogues, R"({"dialogue_2_1": {"lines": [{"te)");
    // This file breaks off after a complete dialogue_2_1. Had the readable part been kept, the box
    // would say "You are late." once more.
    server.deliver(dialogues, R"({"dialogue_2_1": {"lines": [{"text": "late"}]}, "cut": )");
    start();
    EXPECT_TRUE(app->log().has(Engine::Log::Type::Error, "Failed to deserialize texts " + dialogues));
    EXPECT_EQ(firstWords(), shipped);
}

TEST_F(StoryDelivery, SpeaksTheLanguageOfTheDeviceAndHearsOfItsChanges) {
    const auto startIn = [this](const char* locale) {
        // The locale is set before the start, and for the whole process, so it holds until the
        // next call. The last call of this test leaves en_GB.
        setenv("LC_ALL", locale, 1);
        start();
        return firstWords();
    };
    const std::string english = startIn("en_GB"), german = startIn("de_DE");
    EXPECT_NE(german, english);
    // Only the German file changes, under the key the shipped line already uses. The last check
    // shows that English keeps its words.
    server.deliver("localization_intro_de-DE.json",
                   R"({"localeId": "de-DE", "strings": {"DIALOGUES": {"dialogue_2_1_1": "Zu spät."}}})");
    EXPECT_EQ(startIn("de_DE"), "Zu spät.");
    EXPECT_EQ(startIn("en_GB"), english);
}

TEST_F(StoryDelivery, AChapterThatCannotBeFetchedIsLeftOrTriedAgain) {
    addBundleToSecondChapter();
    server.fail(Core::Wire::FilesPath + std::string("extra"), TestServer::gone());
    start();
    start(); // a new configuration counts from the next start
    watchAllBefore(112);

    failToReachSecondChapter();
    // "No" gives up the chapter, and 112 is offered again as if it had not been bought. After
    // "Yes" with a healed server the story moves on to 202.
    answer<NetworkErrorPopup>("Question/No");
    EXPECT_EQ(nextOffer(), std::vector{112});

    failToReachSecondChapter();
    server.heal();
    answer<NetworkErrorPopup>("Question/Yes");
    EXPECT_EQ(nextOffer(), std::vector{202});

    // Also the bundles that were in use have come, or each return to the world would announce them again.
    const auto chapter = ContentDatabase::FindChapterConfig(
        Highfold::CutsceneController::Instance()->ActiveFlow()->ActionData()->CutsceneName());
    for (const std::string& bundle : ContentDatabase::GetBundleWithDependencies(chapter.value())) {
        EXPECT_TRUE(Kesmar::AssetBundleManager::Downloader()->GetDowloadedFilePath(bundle)) << bundle;
    }
}

TEST_F(StoryDelivery, AConfigurationWithoutAStoryLeavesTheShippedOne) {
    auto config = Base::fromJson<MasterConfiguration>(server.delivered("masterConfig.json"));
    config.storyConfig = {};
    server.deliver("masterConfig.json", Base::toJson(config));
    start();
    start();
    // Proves that the empty configuration has really arrived. Without this check the next line
    // would also pass if the delivery had been ignored.
    ASSERT_TRUE(Player::Instance()->MasterConfig()->storyConfig.episodes.IsEmpty());
    EXPECT_EQ(firstWords(), Kesmar::UI::Localizer::Localize("DIALOGUES/dialogue_2_1_1"));
}

} // namespace Dunmere
