/*
 * Checks through TestMetaGame that a host is handed an operation when it has succeeded, and not
 * when its type is empty or its bundle is missing.
 */
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(Operations, OnlySuccessesReachTheListener) {
    TestMetaGame game;
    game.host->Init();
    game->OperationManager().Apply(std::make_shared<InventoryDepositOperation>()); // has no type
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>{"Invalid operation type: "});
    game->OperationManager().Apply<ClaimItemBundleOperation>("Missing");
    // Both attempts so far have failed; the deposit below is the first that may be noted.
    EXPECT_TRUE(game.host->operations.empty());
    game->OperationManager().Apply<InventoryDepositOperation>("Coins", 5, ConsumableGainType::Free);
    EXPECT_EQ(game.host->operations.size(), 1);
}

} // namespace
} // namespace Core::GameShared
