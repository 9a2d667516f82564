/*
 * Runs CutsceneWatchedOperation against a test host whose lead and entry rewards are short lists
 * of steps. The RewardInfo names the step to pay from either list and the two indexes to store, so
 * the test can follow coins, boosters and unlimited time back to their step.
 */
#include "core/meta/operations/story_operations.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(Story, WatchedActionsAreNotedOnceAndRewardedByTheirSteps) {
    TestMetaGame game;
    TestHost& host = *game.host;
    host.Init();
    host.config->clientConfig.progressRewards.emplace();
    host.config->clientConfig.progressRewards->leadRewards = {{"", {{"Coins", 50}}}, {"", {{"UL_UnlimitedLives", 30}}}};
    host.config->clientConfig.progressRewards->entryReward = {{"", {{"Coins", 150}, {"BST_Disco", 1}}}};
    using Info = CutsceneWatchedOperation::RewardInfo;
    using Leads = std::optional<GenericList<int32_t>>;
    const auto watch = [&](int32_t action, const Leads& leads, std::optional<Info> info) {
        game->OperationManager().Apply<CutsceneWatchedOperation>(action, leads, info);
    };

    watch(7, {{1, 2}}, {});
    watch(7, {{2, 3}}, Info{0, -1, 1, 4});
    // Lead step 0 paid 50 coins before, with -1 meaning no entry step; entry step 0 now adds 150,
    // which makes 200.
    watch(8, {}, Info{1, 0, 2, 5});
    EXPECT_EQ(host.WatchedCutscenes, (GenericList<int32_t>{7, 8}));
    EXPECT_EQ(host.CollectedItems, (GenericList<int32_t>{1, 2, 3}));
    EXPECT_EQ(host.CollectibleRewardIndex, 2);
    EXPECT_EQ(host.EntryRewardIndex, 5);
    EXPECT_EQ(game->GetConsumables("Coins"), 200);
    EXPECT_EQ(game->GetConsumables("BST_Disco"), 1);
    EXPECT_EQ(game->GetConsumableState("Energy", false)->timestamp,
              (host.now + 30 * Base::Minute - Base::Epoch).whole(Base::Second));

    EXPECT_THROW(watch(9, {}, Info{0, 1, 9, 9}), std::out_of_range); // there is one step only
    // Lead step 0 exists and would pay 50 coins, so a total still at 200 shows that the bad entry
    // step fails before anything is paid.
    EXPECT_EQ(game->GetConsumables("Coins"), 200);
    EXPECT_EQ(host.EntryRewardIndex, 5);
}

} // namespace
} // namespace Core::GameShared
