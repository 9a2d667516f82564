/*
 * Checks that ContentDatabase answers each request for a bundle or a chapter once, and that the
 * download popup asks, reports and closes as it should. DownloadApp makes "props" out of date with
 * an update of a chosen size and collects the answers in `results` and `bundles`. The tests answer
 * the server's side through `velcor` and let frames pass with run or step, since most answers come
 * in a later frame.
 */
#include "client/data/bundles/asset_download_popup.h"
#include "client/data/content_database.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/scenes/scene_load_spinner_popup.h"
#include "client/support/bundle_app.h"
#include "client/support/set_field.h"
#include "engine/content/bundle.h"
#include "engine/device/device.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"
#include "engine/interface/canvas.h"
#include "support/accepted_picture.h"

#include <gtest/gtest.h>

namespace Dunmere {

namespace {

constexpr std::int64_t MB = 1 << 20;
// The name leads to the bundle "cutscene_Pier", which in turn needs "props", so an update of
// "props" concerns this chapter.
const ContentDatabase::Chapter pierChapter{.chapterDataName = "Pier"};

// The game at the moment when it wants a chapter whose props have an update of that size.
class DownloadApp : public BundleApp {
public:
    // The event system has to exist for touches to reach the popup. The size is written straight
    // into the update system, after updateProps, so that no server has to announce it.
    explicit DownloadApp(std::int64_t size, Engine::Drawing drawing = Engine::Drawing::Off) : BundleApp(drawing) {
        Engine::device().isDevelopment = false;
        Engine::make("Touches")->add<Engine::EventSystem>();
        Kesmar::UI::Localizer::PreWarm();
        updateProps();
        setField(AssetUpdateSystem::Instance(), "m_assetsRequiringUpdate",
                 std::map<std::string, AssetUpdateSystem::AssetInfo>{{"props", {size}}});
    }

    // The second that passes lets the popup appear and settle before a test touches it.
    void download() {
        ContentDatabase::DownloadCutsceneAssets(pierChapter, [this](bool result) { results.push_back(result); });
        run(1);
    }
    void get(const std::string& name, bool allowDownload) {
        ContentDatabase::GetBundle(name, allowDownload, [this](Ref<Engine::Bundle> got) { bundles.push_back(got); });
    }
    Ref<AssetDownloadPopup> popup() { return find<AssetDownloadPopup>(); }
    void touch(const std::string& button) {
        const Vector3 place = popup()->transform()->child("Panel/" + button)->position();
        const auto camera = popup()->canvas->touchCamera();
        // With a touch camera the button's place is in world units and has to be projected.
        // Without one it already is a place on the screen.
        tap(Vector2(camera ? camera->worldToScreen(place) : place));
        run(0.1f);
    }

    std::vector<bool> results;
    std::vector<Ref<Engine::Bundle>> bundles;
};

} // namespace

TEST(ContentDatabase, TwoRequestsShareOneLoad) {
    DownloadApp app(MB);
    app.get("props", true);
    app.get("props", true);
    app.run(0.1f);
    // Both calls came before any frame had passed, yet they lead to a single request.
    ASSERT_EQ(app.velcor->requests.size(), 1u);
    app.velcor->deliver();
    app.run(0.1f);
    app.get("props", true); // answered inside the call
    ASSERT_EQ(app.bundles.size(), 3u);
    EXPECT_TRUE(app.bundles[0]->asset<Engine::Asset>("Anchor"));
    // All three answers are the same bundle, including the one given after the load had ended.
    EXPECT_EQ(std::ranges::count(app.bundles, app.bundles[0]), 3);
}

TEST(ContentDatabase, EveryCallerIsAnsweredOnceWhateverFails) {
    DownloadApp app(MB);
    // Turns the answers since the last call into text, "+" for a bundle and "-" for null, and
    // empties the list. An answer that is missing or given twice therefore changes the length.
    const auto answers = [&] {
        app.run(0.2f);
        std::string text;
        for (const auto& bundle : std::exchange(app.bundles, {})) text += bundle ? '+' : '-';
        return text;
    };
    app.get("unknown", false); // ends in its first step, and must not be waited for by the next
    app.get("unknown", false);
    EXPECT_EQ(answers(), "--");

    app.get("props", true);
    // This caller allows no download but joins the load that the first one began, so the failure
    // is told to both.
    app.get("props", false);
    app.velcor->fail();
    EXPECT_EQ(answers(), "--");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to download asset bundle: props"));
    EXPECT_EQ(app.log().texts(Engine::Log::Error).back(), "Bundle loading failed: props");

    app.get("props", false);
    // Unloading in mid-load must not leave the caller waiting: it gets null.
    ContentDatabase::UnloadBundle("props", true); // before the load has ended
    EXPECT_EQ(answers(), "-");

    app.get("props", false);
    // Makes the database forget the running load, so the next call starts its own. The first
    // caller is still answered, hence two bundles.
    ContentDatabase::ClearLoadingBundles();
    app.get("props", false);
    EXPECT_EQ(answers(), "++");
    EXPECT_TRUE(app.velcor->requests.empty());
}

TEST(ContentDatabase, AChapterThatShipsLoadsWithoutAQuestion) {
    // The update is far above the size that needs a question, yet the shipped copies are enough
    // and no request is sent.
    DownloadApp app(100 * MB);
    ContentDatabase::Chapter chapter = pierChapter;
    chapter.additionalAssetBundles = {"cutscenes_data", "props"};
    // A bundle comes after those it needs, and "props" appears once although it is both a
    // dependency and an additional bundle.
    EXPECT_EQ(ContentDatabase::GetBundleWithDependencies(chapter),
              (ContentDatabase::BundleNames{"props", "cutscenes_data", "cutscene_Pier"}));
    const auto note = [&](bool result) { app.results.push_back(result); };
    ContentDatabase::DownloadMandatoryCutsceneAssets(
        chapter, [&] { note(true); }, [&] { note(false); });
    // A cutscene without a bundle has nothing to load and counts as success. This answer and the
    // one before it come inside the calls, so no frame is needed before the count.
    ContentDatabase::LoadCutsceneAssets("cutscene_Nowhere", note);
    EXPECT_EQ(app.results.size(), 2u);
    ContentDatabase::LoadStoryContentAssets(chapter, note);
    app.run(0.3f);
    app.load("Pier");

    // A path in place of a name is not taken as a shipped bundle, and the load answers false.
    chapter.additionalAssetBundles = {"../Bundles/props"};
    EXPECT_FALSE(ContentDatabase::HasBundledCutsceneAssets(chapter));
    ContentDatabase::LoadStoryContentAssets(chapter, note);
    app.run(0.3f);
    EXPECT_EQ(app.results, (std::vector{true, true, true, false}));
    EXPECT_TRUE(app.velcor->requests.empty());
}

TEST(DownloadPopup, ASmallDownloadNeitherAsksNorStays) {
    // One byte below the 30 MB at which the popup starts to ask. As no question was put, the
    // player's permission must stay unset.
    DownloadApp app(30 * MB - 1);
    app.download();
    app.velcor->deliver();
    app.run(0.3f);
    EXPECT_EQ(app.results, std::vector{true});
    EXPECT_FALSE(Player::Instance()->HasAllowedDownloads());
}

TEST(DownloadPopup, AsksUntilThePlayerHasSaidYes) {
    DownloadApp app(30 * MB);
    app.download();
    // Three ways to refuse follow: the button, the back key, and the popup being destroyed from
    // outside. Each has to answer false once and send nothing.
    app.touch("Ask/No");
    app.download();
    app.key(Engine::Key::Back);
    app.run(0.1f);
    app.download();
    Engine::destroy(app.popup()->object());
    app.run(0.1f);
    EXPECT_EQ(std::exchange(app.results, {}), (std::vector{false, false, false}));
    EXPECT_TRUE(app.velcor->requests.empty());

    app.download();
    app.touch("Ask/Yes");
    app.velcor->fail();
    app.run(1);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to download asset bundle: props"));
    // After a failure the answer waits until the player closes the message.
    EXPECT_TRUE(app.results.empty());
    app.touch("Failed/Close");

    // The earlier yes is remembered, so the download starts without a question. The one answer so
    // far is the false from the failed attempt; true follows only when the popup is closed.
    app.download();
    app.velcor->deliver();
    app.run(1);
    EXPECT_EQ(app.results, std::vector{false});
    app.touch("Done/Close");
    EXPECT_EQ(app.results, (std::vector{false, true}));
}

TEST(DownloadPopup, TakesTouchesOnTheLoadingScreen) {
    DownloadApp app(30 * MB);
    const auto spinner = SceneLoadSpinnerPopup::ShowBefore("World");
    app.download();
    // The popup has to hang below the spinner, or the loading screen would keep the touches from
    // it.
    EXPECT_EQ(app.popup()->transform()->parent(), spinner->transform());
    app.touch("Ask/No");
    EXPECT_EQ(app.results, std::vector{false});
}

TEST(DownloadPopup, LooksRightInItsFourStates) {
    DownloadApp app(48 * MB, Engine::Drawing::InMemory);
    Engine::make("Camera")->add<Engine::Camera>();
    const auto expectLook = [&](const char* state) {
        app.step();
        app.step();
        Engine::expectAccepted(*app.picture(), std::string("download_") + state);
    };
    // The callback is empty, which the popup must bear when it closes.
    ContentDatabase::DownloadCutsceneAssets(pierChapter, {});
    // Five steps of a quarter second give 1.25 seconds in fixed portions, so the picture is the
    // same on each run.
    for (int i = 0; i < 5; ++i) app.step(0.25f);
    expectLook("question");
    app.popup()->YesClicked();
    app.step();
    app.velcor->requests.at(0).progress({}, {}, 8, 5);
    expectLook("progress");
    app.velcor->fail();
    app.step();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to download asset bundle: props"));
    expectLook("failed");
    app.popup()->Close();

    // Permission was given above, so this one goes straight to the download and can be delivered
    // without a touch.
    ContentDatabase::DownloadCutsceneAssets(pierChapter, {});
    for (int i = 0; i < 5; ++i) app.step(0.25f);
    app.velcor->deliver();
    for (int i = 0; i < 3; ++i) app.step();
    expectLook("done");
}

} // namespace Dunmere
