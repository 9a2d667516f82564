/*
 * Compares the files prepared for delivery with what the game will ask for: names come from the
 * master configuration and the bundle manifest, and hashes are taken from the bytes on disk. The
 * second test packs a small set of bundles before and after a change and compares the results by
 * their index. Failed expectations in the first test do not end it, so one run reports every wrong
 * name.
 */
#include "base/pack/crypto.h"
#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/game_data.h"
#include "client/framework/platform/build_info.h"
#include "client/support/bundle_app.h"
#include "client/type_table.h"
#include "engine/content/bundle_packer.h"
#include "engine/content/files.h"
#include "engine/device/device.h"

#include <gtest/gtest.h>

namespace Dunmere {

// One missing name would cost every start its wait for a retry.
TEST(Content, DeliveredFolderHasEveryFileThatTheGameAsksFor) {
    Engine::TestApp app({.types = clientTypes});
    // A file that cannot be read fails the expectation with its name, and the empty fallback lets
    // the loops go on to the next one.
    const auto hashOf = [](const std::string& name) {
        const auto bytes = Engine::Files::read(Engine::Folders::content() + "/../delivered/" + name);
        EXPECT_TRUE(bytes) << name;
        return Base::Pack::hex(Base::Pack::md5(bytes.value_or("")));
    };
    const auto master = Data::GameData::Get()->GetMasterConfiguration();
    EXPECT_EQ(hashOf("masterConfig.json"), master->signature);
    EXPECT_EQ(FileCache::GetMasterConfigurationHash(), master->signature);
    EXPECT_EQ(BuildInfo::Get()->buildVersion, Engine::device().version);

    const int saga = Core::GameShared::LevelPackOrderId::Saga, levels = master->progressionConfig.GetLevelCount(saga);
    // The loop runs past the packs that hold levels. With 20 levels to a pack and 45 levels, say,
    // it visits packs 1 to 4; packs 1 to 3 start at 0, 20 and 40 and are compared, while pack 4
    // starts at 60 and only has to exist.
    for (int pack = 1; pack <= (levels + 1) / LevelId::LEVELS_PER_PACK + 2; ++pack) {
        const std::string name = LevelId::GetNameForLevelPack(saga, pack);
        const std::string hash = hashOf(LevelId::GetLevelPackAssetName(name));
        if ((pack - 1) * LevelId::LEVELS_PER_PACK < levels) {
            EXPECT_EQ(FileCache::GetLevelPackHash(name), hash);
        }
    }
    // The hash is dropped here, as only the presence of the file counts.
    for (const int id : master->progressionConfig.chapterOrder) hashOf("chapter" + std::to_string(id) + ".json");
    for (const char* name : {"en-EN", "de-DE", "LevelTagMeta", "SecretsLevelPool", "assetBundleConfig"}) {
        hashOf(name + std::string(".json"));
    }
    const auto manager = Kesmar::AssetBundleManager::Instance();
    for (const auto& bundle : manager->Manifest()->bundles) {
        EXPECT_EQ(hashOf(manager->Downloader()->GetRemoteFileName(bundle.name)), bundle.hash);
        EXPECT_TRUE(manager->IsAssetBundleIncluded(bundle.name));
    }
}

TEST(BundlePacker, FindsDependenciesAndChangesOnlyWhatHasChanged) {
    const BundleContent content;
    const auto pack = [] { return Engine::packBundles(BundleContent::folder() + "/bundles"); };
    const auto before = pack();
    // Props now points back at the first bundle, which already needs props, so the packer has to
    // follow a circle without hanging.
    content.write("bundles/props/Lamp.asset.json",
                  R"({"a": ["/bundles/cutscenes_data/Pier", "/bundles/cutscene_Pier/Sky"]})");
    const auto after = pack();
    ASSERT_EQ(after.size(), 3u);
    // Its bytes stay the same although its list of dependencies grows through props: dependencies
    // are followed further than one step.
    EXPECT_EQ(after[0].bytes, before[0].bytes);
    EXPECT_NE(after[2].hash, before[2].hash);
    EXPECT_EQ(before[0].dependencies, std::vector<std::string>{"props"});
    EXPECT_EQ(after[0].dependencies, (std::vector<std::string>{"cutscenes_data", "props"})); // and never itself

    // A path into a bundle that does not exist has to stop the packing.
    content.write("bundles/props/Lamp.asset.json", R"({"a": "/bundles/nowhere/Oil"})");
    EXPECT_THROW(pack(), std::runtime_error);
}

} // namespace Dunmere
