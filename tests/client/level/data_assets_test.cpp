/*
 * Checks how configuration assets turn into the values the client works with: file paths, luck
 * samples, story ids, test tags and level packs. Tests that read assets start their own app on the
 * content folder of the client tests, so the expected names and counts depend on the files there.
 * The luck curves are built in place and need no app.
 */
#include "client/data/configuration/game_data.h"
#include "client/data/configuration/level_ab_test_data.h"
#include "client/data/configuration/level_pack_data.h"
#include "client/data/configuration/luck_data.h"
#include "client/data/configuration/story_assets.h"
#include "client/support/level_app.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/device/device.h"
#include "support/test_app.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>

using namespace Dunmere;
using Data::LuckData;

TEST(GameData, ReadsFromADevelopersFolderOnlyInABuildWithCheats) {
    const std::string file = "level/data_assets_test.cpp";
    ::setenv("DNT_PATH", "tests/client", true);
    {
        // The braces end this app, the one with cheats, before the second one starts.
        Engine::TestApp app({.types = clientTypes});
        setCheats(true);
        EXPECT_EQ(Data::GameData::GetDunmerePath(file), "tests/client/" + file);
        EXPECT_EQ(Data::GameData::GetDunmerePath("missing"), "missing");
    }
    // DNT_PATH is still set here, so getting the path back unchanged shows that the variable alone
    // does not redirect it.
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    EXPECT_EQ(Data::GameData::GetDunmerePath(file), file);
    ::unsetenv("DNT_PATH");
}

TEST(LuckData, SamplesItsCurvesInPercent) {
    const auto sample = [](float value) { return LuckData::SampleCurve(Engine::Curve{{0, value}}); };
    // A half goes to the even number: 12.5 percent is expected as 12, not 13. The value below zero
    // is held at 0.
    const std::pair<float, int> cases[] = {{0.5f, 50}, {-0.2f, 0}, {0.125f, 12}, {0.135f, 14}};
    for (const auto& [value, percent] : cases) {
        // A curve with a single key is flat, so its 20 samples must be equal.
        const auto samples = sample(value);
        EXPECT_EQ(samples.Count(), 20);
        EXPECT_EQ(std::count(samples.begin(), samples.end(), percent), 20) << value;
    }
    EXPECT_TRUE(LuckData::SampleCurve({}).IsEmpty());
    // Both ends of the curve are sampled: the first of the 20 values is 0 and the last, at index
    // 19, is 100.
    const auto rising = LuckData::SampleCurve({{0, 0}, {1, 1}});
    EXPECT_EQ(rising[0], 0);
    EXPECT_EQ(rising[19], 100);
}

TEST(StoryAssets, TakeBlankNamesForNone) {
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    const auto harbour = Engine::Assets::get<Data::LocationData>("/data/Harbour")->BuildConfig();
    EXPECT_EQ(harbour.id, "LOC_Harbour");
    EXPECT_FALSE(harbour.parent);
    EXPECT_EQ(harbour.levelStartLocationOverride, "LOC_Pier");
    const auto sailor = Engine::Assets::get<Data::CharacterData>("/data/Sailor");
    EXPECT_EQ(sailor->BaseCharacterId(), "CHR_Sailor");
}

TEST(LevelABTestData, GivesTagsThatItsNamesFit) {
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    const auto tests = Engine::Assets::get<LevelABTestData>("/data/LevelTests");
    const auto& easier = tests->ABTestExperiments().at(0);
    EXPECT_EQ(easier.GetAssetTag(easier.variants.at(0)), "LevelAssets-1.2_Easier_B");
    EXPECT_EQ(easier.GetLevelTag(easier.variants.at(0)), "Easier_1.2_v3_2024-03-31_B");
    EXPECT_EQ(tests->BaseLevel().GetLevelTag(), Engine::device().version + "_v7_2024-02-29");
    EXPECT_EQ(tests->Validate().size(), 1) << "of the second variant, whose name has a blank";
}

TEST(LevelPacks, AreCountedAsOneList) {
    Engine::TestApp app({.types = clientTypes, .content = "tests/client/content"});
    const auto packs = Engine::Assets::get<Data::LevelPackOrderData>("/data/Packs");
    // Indices start at 0 and run on from pack to pack; 3 equals the count and therefore gives
    // nothing.
    EXPECT_EQ(packs->LevelCount(), 3);
    EXPECT_EQ(packs->GetLevel(1), "b");
    EXPECT_EQ(packs->GetLevel(2), "c");
    EXPECT_FALSE(packs->GetLevel(3));
}
