/*
 * Checks how a level configuration comes out of a zip pack: the manifest levels.json lists paths,
 * the level id picks one of them, and the loader gives the parsed file, or null with an error in
 * the log. The packs are built in memory, and the log is cleared between groups of cases so that a
 * comparison sees only the messages since then. A second test walks the bundled levels and holds
 * their number against the master configuration.
 */
#include "base/fields.h"
#include "base/pack/zip.h"
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/level_pack_loader.h"
#include "client/data/player.h"
#include "client/type_table.h"
#include "core/board/config/level_configuration.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Core::GameShared;
using Highfold::LevelPackLoader;

TEST(LevelPackLoader, GivesTheLevelOrSaysWhyNot) {
    Engine::TestApp app({.types = clientTypes});
    const std::string manifest = R"({"levelPackOrderId": 1, "packNumber": 2, "levels": ["a/1.json", "2", "gone"]})";
    // The entry 1.json is a decoy with 9 turns: only a lookup by the full path a/1.json gives 7.
    // Later cases take files[0] and files[3] out of this list, so its order matters.
    const std::vector<Base::Pack::ZipFile> files = {
        {"levels.json", manifest}, {"2", "{"}, {"1.json", R"({"turns": 9})"}, {"a/1.json", R"({"turns": 7})"}};
    const auto load = [](std::vector<Base::Pack::ZipFile> pack, int levelId) {
        Base::Pack::ZipReader archive(Base::Pack::writeZip(pack));
        return LevelPackLoader().LoadLevelConfigurationFromZip("SagaPack2", levelId, archive);
    };
    const auto errors = [&app] { return app.log().texts(Engine::Log::Type::Error); };
    using Texts = std::vector<std::string>;

    // The ids 1000021 to 1000023 pick the three entries of the manifest in turn, and 1000024 falls
    // behind the last one.
    ASSERT_TRUE(load(files, 1000021));
    EXPECT_EQ(load(files, 1000021)->turns, 7);
    EXPECT_FALSE(load(files, 1000022));
    EXPECT_EQ(errors(), Texts{"Could not load level file from cache: 1000022"});
    EXPECT_FALSE(load(files, 1000023)) << "The manifest names a file that is not there";
    app.log().clear();
    EXPECT_FALSE(load(files, 1000024));
    EXPECT_EQ(errors(), Texts{"Level 1000024 is outside levels array in SagaPack pack 2"});
    app.log().clear();
    EXPECT_FALSE(load({files[3]}, 1000021)) << "A pack without a manifest";
    EXPECT_FALSE(load({{"levels.json", "["}, files[3]}, 1000021));
    EXPECT_EQ(errors(), Texts{"Could not load level pack manifest: SagaPack2"});
    app.log().clear();
    // Blanks after a JSON value are legal, so the padded texts would still parse. Only their size,
    // now above the limit, can be the reason to refuse them.
    const std::string blanks(LevelPackLoader::FILE_SIZE_LIMIT, ' ');
    EXPECT_FALSE(load({files[0], {"a/1.json", files[3].bytes + blanks}}, 1000021));
    EXPECT_EQ(errors(), Texts{"Could not load level file from cache: 1000021"});
    app.log().clear();
    EXPECT_FALSE(load({{"levels.json", manifest + blanks}, files[3]}, 1000021));
    EXPECT_EQ(errors(), Texts{"Could not load level pack manifest: SagaPack2"});
    app.log().clear();

    // Damage inside the large file would throw if it were unpacked.
    std::string bytes = Base::Pack::writeZip({files[0], {"a/1.json", blanks + " "}});
    // XOR with 0x55 flips four bits, so the byte is sure to change. The usual error instead of an
    // exception then shows that the size is judged before anything is unpacked.
    bytes[bytes.size() / 2] ^= 0x55;
    Base::Pack::ZipReader damaged(bytes);
    EXPECT_FALSE(LevelPackLoader().LoadLevelConfigurationFromZip("SagaPack2", 1000021, damaged));
    EXPECT_EQ(errors(), Texts{"Could not load level file from cache: 1000021"});
}

// Players go on as long as there are levels, so the limit has to be their number.
TEST(LevelPacks, HoldAsManyLevelsAsTheConfigurationSays) {
    Engine::TestApp app({.types = clientTypes});
    const auto master = Dunmere::Data::GameData::Get()->GetMasterConfiguration();
    const int count = master->clientConfig.endOfContentLevelLimit;
    EXPECT_EQ(master->progressionConfig.GetLevelCount(LevelPackOrderId::Saga), count);
    const LevelPackLoader loader;
    // Indices start at 0, so count - 1 is the last level that has to load and count itself is the
    // first that must not.
    for (int i = 0; i < count; ++i) {
        EXPECT_TRUE(loader.GetBundledLevel(LevelId::Make(LevelPackOrderId::Saga, i))) << "Level " << i + 1;
    }
    EXPECT_FALSE(loader.GetBundledLevel(LevelId::Make(LevelPackOrderId::Saga, count)));
    app.log().texts(Engine::Log::Type::Error); // it is outside of the last pack
}
