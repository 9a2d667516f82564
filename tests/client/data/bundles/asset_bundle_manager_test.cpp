/*
 * Checks how bundles are found, loaded, downloaded and dropped, through the shared
 * AssetBundleManager and the downloader it hands out. Each test starts its own BundleApp, whose
 * `velcor` holds the requests to the server until the test answers them with deliver, fail or
 * take, so a download ends exactly where the test says. A load prefers a downloaded copy that is
 * up to date and otherwise uses the one that ships. What was downloaded is recorded in the
 * preference "DownloadedAssetBundles", which is why several tests restart the manager or write
 * that preference themselves.
 */
#include "base/fields.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/support/bundle_app.h"
#include "engine/content/bundle_packer.h"
#include "engine/content/files.h"
#include "engine/device/preferences.h"
#include "engine/drawing/scene/sprite_renderer.h"

#include <gtest/gtest.h>

namespace Dunmere {

using Engine::Files;
using Kesmar::AssetBundleDownloader;
using Kesmar::AssetBundleManager;
using BundleNames = AssetBundleManager::Names;
using DownloadState = AssetBundleDownloader::DownloadingOperation::States;

// Whether the version of "props" that is loaded now is the updated one.
static bool loadsUpdatedProps() {
    // A bundle that is still loaded would be handed out again, so it is unloaded first to make the
    // manager choose a file anew. "Anchor" is found only in the updated version, so its presence
    // tells which file was chosen.
    const auto manager = AssetBundleManager::Instance();
    manager->UnloadBundle("props", true);
    return bool(manager->LoadAssetBundle("props").value().assetBundle->asset<Engine::Asset>("Anchor"));
}

TEST(Bundles, ASceneLoadsWithWhatItNeedsAndLeavesNoTexture) {
    BundleApp app;
    const auto manager = AssetBundleManager::Instance();
    BundleNames told;
    // Records the order of the reports: the bundle that was asked for comes before "props", which
    // it needs. The second load of the same bundle adds nothing to the list.
    manager->OnAssetBundleLoaded.add([&](const auto& loaded) { told.push_back(loaded.assetBundle->name()); });
    // The scene becomes known only with its bundle, so this attempt must come before the load.
    EXPECT_FALSE(Engine::Scenes::load("Pier"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "There is no scene Pier"));

    const auto pier = manager->LoadAssetBundle("cutscene_Pier").value().assetBundle;
    EXPECT_EQ(manager->LoadAssetBundle("cutscene_Pier")->assetBundle, pier);
    EXPECT_EQ(told, (BundleNames{"cutscene_Pier", "props"}));
    const auto textureOf = [&](const char* name) {
        return app.find(name)->get<Engine::SpriteRenderer>()->sprite->texture();
    };
    app.load("Pier");
    const auto sky = textureOf("Sky"), crate = textureOf("Crate"), star = textureOf("Star");

    // With true the textures of the bundle go too. Sky belongs to this bundle and turns null,
    // while Crate and Star come from "props" and stay.
    manager->UnloadBundle("cutscene_Pier", true);
    EXPECT_FALSE(pier || sky);
    EXPECT_TRUE(crate && star);
    // With false the bundle goes but a texture in use outlives it.
    manager->UnloadBundle("props", false);
    EXPECT_TRUE(crate);

    manager->LoadAssetBundle("cutscene_Pier");
    app.load("Pier");
    EXPECT_TRUE(textureOf("Sky"));
    // A bundle name is not a path: one that climbs out of the folder and back in loads nothing.
    EXPECT_FALSE(manager->LoadAssetBundle("../Bundles/props"));
}

TEST(Bundles, ADownloadGoesBeforeTheShippedCopyUntilItIsStale) {
    BundleApp app;
    const auto manager = AssetBundleManager::Instance();
    auto downloader = AssetBundleManager::Downloader();
    // Nothing is downloaded yet, so the first list has all three bundles. The second, asked with
    // true, has only those with an update: none here, and just "props" after updateProps.
    EXPECT_EQ(manager->GetAllFilesToDownloadOrUpdate(), (BundleNames{"cutscene_Pier", "cutscenes_data", "props"}));
    EXPECT_EQ(manager->GetAllFilesToDownload(true), BundleNames{});

    const auto old = downloader->DownloadFiles("old", {"props", "cutscenes_data"});
    // While an operation runs, its key alone decides: the same operation comes back although the
    // list of files differs.
    EXPECT_EQ(downloader->DownloadFiles("old", {"other"}), old);
    // Both counts are zero, so a plain division would give not-a-number and the next comparison
    // would fail.
    app.velcor->requests.at(0).progress({}, {}, 0, 0);
    EXPECT_EQ(old->progress, 0);
    app.velcor->deliver();
    EXPECT_EQ(old->state, DownloadState::Complete);
    // A finished operation is forgotten by its key, while the caller's own reference still shows
    // the final state.
    EXPECT_FALSE(downloader->GetDownloadingOperation("old"));
    EXPECT_EQ(manager->GetAllFilesToDownloadOrUpdate(), BundleNames{"cutscene_Pier"});
    // The path has to be taken now, because the downloader gives up the file once an update makes
    // it stale.
    const std::string stale = downloader->GetDowloadedFilePath("props").value();

    app.updateProps();
    EXPECT_EQ(manager->GetAllFilesToDownload(true), BundleNames{"props"});
    EXPECT_FALSE(Files::exists(stale));
    // With the stale download gone the load falls back on the shipped copy, which has no "Anchor".
    EXPECT_FALSE(loadsUpdatedProps());

    downloader->DownloadFiles("new", {"props"});
    app.velcor->deliver();
    // The new manager knows of the download only through what was stored, so this proves that the
    // record survives a restart.
    app.restartManager();
    EXPECT_TRUE(loadsUpdatedProps());

    const std::string current = AssetBundleManager::Downloader()->GetDowloadedFilePath("props").value();
    AssetBundleDownloader::DebugDeleteDowloadedFiles();
    EXPECT_FALSE(Files::exists(current));
    EXPECT_FALSE(loadsUpdatedProps());
}

TEST(Bundles, OnlyADownloadIsDeletedWhenItIsBroken) {
    BundleApp app;
    const auto manager = AssetBundleManager::Instance();
    const auto downloader = AssetBundleManager::Downloader();
    downloader->DownloadFiles("props", {"props"});
    app.velcor->deliver("no archive");
    const std::string broken = downloader->GetDowloadedFilePath("props").value();
    // The load meets the broken download, logs its path, deletes the file and its record, and
    // still succeeds with the shipped copy.
    EXPECT_TRUE(manager->LoadAssetBundle("props"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, broken));
    EXPECT_FALSE(Files::exists(broken));
    EXPECT_EQ(Engine::Preferences::text("DownloadedAssetBundles"), "{}");

    // Without this the next load would find "props" in memory and never read the file that is
    // broken below.
    manager->UnloadBundle("props", true);
    const std::string shipped = AssetBundleManager::ShippedFolder() + "/props";
    Files::write(shipped, "no archive");
    // The scene bundle itself is sound, but it cannot load without "props". The broken shipped
    // file must stay, since no download could take its place on disk.
    EXPECT_FALSE(manager->LoadAssetBundle("cutscene_Pier"));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, shipped));
    EXPECT_TRUE(Files::exists(shipped));
}

TEST(Bundles, ADownloadWithoutEveryFileHasFailed) {
    BundleApp app;
    Engine::device().isDevelopment = true;
    const auto downloader = AssetBundleManager::Downloader();
    const auto operation = downloader->DownloadFiles("two", {"props", "unknown"});
    const auto request = app.velcor->take();
    // Answers for the first of two names only. The operation fails as a whole, and not even the
    // file that did arrive is recorded.
    request.succeed({{request.names[0], "somewhere"}});
    EXPECT_EQ(operation->state, DownloadState::Failed);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing: unknown"));
    EXPECT_FALSE(Engine::Preferences::has("DownloadedAssetBundles"));

    // An empty list is complete at once and sends no request. The key "two" is free again after
    // the failure.
    EXPECT_EQ(downloader->DownloadFiles("two", {})->state, DownloadState::Complete);
    EXPECT_TRUE(app.velcor->requests.empty());
}

TEST(Bundles, OnlyAGoodTableOfHashesFetchedByThisBuildCounts) {
    BundleApp app;
    // Asked for anew at each use, because restartManager comes between the uses.
    const auto downloader = [] { return AssetBundleManager::Downloader(); };
    app.velcor->logIn();
    app.velcor->logIn();
    // The second login joins the fetch that is already running instead of starting another.
    ASSERT_EQ(app.velcor->requests.size(), 1u);
    EXPECT_TRUE(downloader()->IsDownloadingConfig());
    app.velcor->deliver(R"({"zebra": "1", "props": "2", "ant": "3"})");

    // Three ways to get no table: the request fails, the JSON is cut off, or the answer succeeds
    // without a file.
    const std::function<void()> failures[] = {
        [&] { app.velcor->fail(); },
        [&] { app.velcor->deliver("{ cut off"); },
        [&] { app.velcor->take().succeed({}); },
    };
    for (const auto& failure : failures) {
        app.velcor->logIn();
        failure();
        EXPECT_FALSE(downloader()->IsDownloadingConfig());
        app.restartManager();
        // The good table from before the loop is still in force after each failure and restart.
        // Its own order is kept, zebra before ant, and "props" is left out because it ships.
        EXPECT_EQ(downloader()->NewAssetBundles(), (BundleNames{"zebra", "ant"}));
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to download assetBundleConfig: "));
    // A name in the table gets its hash appended, "props" with "2" giving "props_2". A name that
    // is not in it passes unchanged.
    EXPECT_EQ(downloader()->RemoteFileNames({"props", "other"}), (BundleNames{"props_2", "other"}));
    Engine::device().graphics = Engine::Graphics::OpenGLES2;
    EXPECT_EQ(downloader()->GetRemoteFileName("props"), "LORES_props_2");

    // The build now ships another table, so the fetched one no longer counts and the hash changes
    // from 2 to 4.
    BundleContent::write("resources/assetBundleConfig.json", R"({"props": "4"})");
    app.restartManager();
    EXPECT_EQ(downloader()->GetRemoteFileName("props"), "LORES_props_4");
    EXPECT_FALSE(downloader()->HasAssetBundleBeenUpdated("props"));
}

TEST(Bundles, APreferenceCannotNameAFileOutsideTheCache) {
    BundleApp app;
    const std::string save = Engine::Folders::persistent() + "/precious";
    // Stands for a file of the player outside the cache, which neither deleting downloads nor
    // loading a bundle may touch.
    Files::write(save, "progress");
    Engine::Preferences::set("DownloadedAssetBundles", Base::toJson(Kesmar::AssetPaths{{"props", save}}));
    AssetBundleDownloader::DebugDeleteDowloadedFiles();
    // The first value is sound JSON with a foreign path, the second is cut off. Both times the
    // load has to fall back on the shipped copy.
    for (const std::string& stored : {Base::toJson(Kesmar::AssetPaths{{"props", save}}), std::string("[1")}) {
        Engine::Preferences::set("DownloadedAssetBundles", stored);
        app.restartManager();
        EXPECT_TRUE(AssetBundleManager::Instance()->LoadAssetBundle("props"));
    }
    EXPECT_TRUE(Files::exists(save));
}

TEST(Bundles, APlainNameFindsTheBundleThatCarriesItsHash) {
    BundleApp app;
    // Repacks "props" under a name that ends in its hash, with a manifest to match. The list of
    // included bundles also holds the number 7, which must be passed over without losing the name
    // after it.
    Engine::PackedBundle props = Engine::packBundles(BundleContent::folder() + "/bundles").back();
    props.name += "_" + props.hash;
    BundleContent::write("streaming/Bundles/" + props.name, props.bytes);
    BundleContent::write("streaming/Bundles/iOS", Engine::packManifest("iOS", {props}));
    BundleContent::write("resources/IncludedAssetBundles.json", R"({"included": [7, ")" + props.name + "\"]}");
    // The platform decides which manifest is read, so it has to be set before the manager
    // restarts.
    Engine::device().platform = Engine::Platform::IPhonePlayer;
    app.restartManager();
    EXPECT_EQ(AssetBundleManager::Instance()->GetAssetBundleNameWithHash("props"), props.name);
    EXPECT_TRUE(AssetBundleManager::Instance()->LoadAssetBundle("props"));
}

TEST(Bundles, NothingLoadsWithoutAManifest) {
    BundleApp app;
    Engine::device().platform = Engine::Platform::WindowsPlayer;
    app.restartManager();
    // Without a manifest even a bundle that ships is refused, and the list of downloads is empty
    // rather than full.
    EXPECT_FALSE(AssetBundleManager::Instance()->LoadAssetBundle("props"));
    EXPECT_EQ(AssetBundleManager::Instance()->GetAllFilesToDownloadOrUpdate(), BundleNames{});
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to load AssetBundle manifest bundle from "));
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Failed to Load Asset Bundle Manifest: iOS"));
}

} // namespace Dunmere
