/*
 * Takes the save through JSON, through a copy and through Init, and compares the results field by
 * field with Base::difference. Fields have two spellings, one for the save and one for the
 * server's answers, and a text must be read in the spelling it was written in.
 */
#include "base/fields.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(SaveData, TheServerSpellsItsOwnWay) {
    const auto state = Base::fromJson<IMetaGameSyncedSaveData>(
        R"({"version": 9, "sagaProgress": 41, "xplevel": 1, "ftueprogress": {"ftueComplete": true},
            "activeQuests": [{"id": 1002, "count": 3}], "consumables": [{"type": "Coins", "amountFree": 5}],
            "dailyLoginBonusState": null, "XPLevel": 7})",
        Base::Spelling::Second);
    EXPECT_EQ(state.SagaProgress, 41);
    // "XPLevel" is not the second spelling of this field, so its 7 is ignored and "xplevel"
    // counts.
    EXPECT_EQ(state.XPLevel, 1);
    EXPECT_TRUE(state.FTUEProgress.ftueComplete);
    EXPECT_EQ(state.ActiveQuests[0]->count, 3);
    EXPECT_EQ((*state.Consumables)[0]->Amount(), 5);
    EXPECT_FALSE(state.GameEventStates);

    const std::string answer = Base::toJson(state, {.spelling = Base::Spelling::Second});
    const std::string save = Base::toJson(state);
    for (const Base::Field& field : Base::recordOf<IMetaGameSyncedSaveData>().fields()) {
        EXPECT_NE(field.name, field.secondName);
        // The key must be there even for an optional that holds nothing, such as GameEventStates
        // here.
        EXPECT_NE(answer.find("\"" + std::string(field.secondName) + "\":"), std::string::npos);
    }
    EXPECT_EQ(Base::difference(Base::fromJson<IMetaGameSyncedSaveData>(save), state), std::nullopt);
}

TEST(SaveData, ACopySharesNothingAndLosesNothing) {
    IMetaGameSyncedSaveData state;
    // The list holds shared pointers, so copying them alone would let both saves change together.
    // The copy of a ConsumableState in turn drops its timestamp, so the save has to restore it in
    // its own copy.
    state.Consumables = {{std::make_shared<ConsumableState>("Energy")}};
    state.Consumables->operator[](0)->timestamp = 1234;
    const IMetaGameSyncedSaveData copy = state;
    EXPECT_EQ(Base::difference(copy, state), std::nullopt);
    state.Consumables->operator[](0)->timestamp = 0;
    EXPECT_EQ(copy.Consumables->operator[](0)->timestamp, 1234);
}

TEST(SaveData, AHostIsSavedWithBothParts) {
    TestHost host, restored;
    host.SagaProgress = 4;
    host.LastEnergySpent = host.now;
    host.LevelSession = {{.randomSeed = 5}, host.now, true};
    host.UnlockedLocations = {"LOC_PD"};
    host.LevelPools["pool"].levelsPlayed = 3;
    // Naming MetaGameHost as the type keeps to the fields of that record, although the object is a
    // TestHost.
    const Base::JsonDocument save(Base::toJson<MetaGameHost>(host));
    Base::read<MetaGameHost>(restored, save.root());
    EXPECT_EQ(Base::difference<MetaGameHost>(host, restored), std::nullopt);
    // Looked up after the comparison, because [] adds an entry when the key is missing.
    EXPECT_EQ(restored.LevelPools["pool"].levelsPlayed, 3);
}

TEST(SaveData, WhatIsMissingIsMadeAndNullsAreDropped) {
    TestHost host;
    // Init has to remove nulls from the lists, so that later code can follow the pointers without
    // asking. The real bundle and the progress must survive it.
    host.Bundles = {nullptr, std::make_shared<ItemBundle>()};
    host.ActiveQuests = {nullptr};
    host.Consumables = {{nullptr}};
    host.SagaProgress = 4;
    host.Init();
    EXPECT_EQ(host.Bundles.Count(), 1);
    EXPECT_TRUE(host.ActiveQuests.IsEmpty());
    EXPECT_TRUE(host.Consumables->IsEmpty());
    EXPECT_TRUE(host.GameEventStates);
    EXPECT_TRUE(host.DailyLoginBonusState);
    EXPECT_EQ(host.SagaProgress, 4);
}

} // namespace
} // namespace Core::GameShared
