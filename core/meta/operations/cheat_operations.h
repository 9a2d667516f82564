#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/meta/state/synced_save_data.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <utility>

namespace Core::GameShared {

// These set the state at will. Whoever accepts operations from outside refuses them, except for development.

// Takes the main parts of a state that was changed directly over to the server.
struct CheatOperation : MetaGameOperation {
    int32_t sagaProgress = -1;
    GenericList<std::shared_ptr<ConsumableState>> items; // without energy
    GenericList<std::shared_ptr<ItemBundle>> bundles;
    std::optional<DailyLoginBonusState> dailyLoginState;

    CheatOperation() = default;
    explicit CheatOperation(const IMetaGameSyncedSaveData& saveData);
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(CheatOperation, (MetaGameOperation), (sagaProgress, items, bundles, dailyLoginState))

// Sets which story actions count as watched and which leads as found.
struct CheatStoryProgressOperation : MetaGameOperation {
    GenericList<int32_t> watchedActionIds;
    GenericList<int32_t> leadIds;

    CheatStoryProgressOperation() = default;
    CheatStoryProgressOperation(GenericList<int32_t> watchedActions, GenericList<int32_t> leads)
        : MetaGameOperation(OperationType::CheatStoryProgress), watchedActionIds(std::move(watchedActions)),
          leadIds(std::move(leads)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(CheatStoryProgressOperation, (MetaGameOperation), (watchedActionIds, leadIds))

} // namespace Core::GameShared
