#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/meta_game_operation.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace Core::GameShared {

struct GameEventState;

// An operation on the player's part in one event.
struct GameEventOperation : MetaGameOperation {
    std::string eventId;

    GameEventOperation() = default;
    GameEventOperation(OperationType operationType, std::string event)
        : MetaGameOperation(operationType), eventId(std::move(event)) {}

    std::shared_ptr<GameEventState> GetGameEventState(const IMetaGameSyncedSaveData& saveData) const {
        return GetGameEventState(saveData, eventId);
    }
    static std::shared_ptr<GameEventState> GetGameEventState(const IMetaGameSyncedSaveData& saveData,
                                                             const std::string& eventId);
    static void RemoveGameEventState(IMetaGameSyncedSaveData& saveData, const std::string& eventId);

protected:
    // The same with a warning when there is none.
    std::shared_ptr<GameEventState> RequireGameEventState(const Context& context) const;
};
BOOST_DESCRIBE_STRUCT(GameEventOperation, (MetaGameOperation), (eventId))

// Gives the player a state in an event.
struct JoinEventOperation : MetaGameOperation {
    std::string eventId;
    std::string eventType;

    JoinEventOperation() = default;
    JoinEventOperation(std::string event, std::string typeOfEvent)
        : MetaGameOperation(OperationType::JoinEvent), eventId(std::move(event)), eventType(std::move(typeOfEvent)) {}
    OperationResult Apply(const Context& context) override;
    static void describe(Base::Record&) {} // its own texts default to "", so are never null
};
BOOST_DESCRIBE_STRUCT(JoinEventOperation, (MetaGameOperation), (eventId, eventType))

// Notes that a level of the event is being played.
struct GameEventLevelStartOperation : GameEventOperation {
    GameEventLevelStartOperation() = default;
    explicit GameEventLevelStartOperation(std::string event)
        : GameEventOperation(OperationType::GameEventLevelStart, std::move(event)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(GameEventLevelStartOperation, (GameEventOperation), ())

// Erases the states of one type of event whose events are over.
struct GameEventStateCleanUpOperation : MetaGameOperation {
    std::string eventTypeStr;
    std::optional<GenericList<std::string>> activeEventIds;

    GameEventStateCleanUpOperation() = default;
    GameEventStateCleanUpOperation(std::string typeOfEvent, GenericList<std::string> activeEvents)
        : MetaGameOperation(OperationType::GameEventStateCleanUp), eventTypeStr(std::move(typeOfEvent)),
          activeEventIds(std::move(activeEvents)) {}
    OperationResult Apply(const Context& context) override;
    static void describe(Base::Record&) {} // its own texts default to "", so are never null
};
BOOST_DESCRIBE_STRUCT(GameEventStateCleanUpOperation, (MetaGameOperation), (eventTypeStr, activeEventIds))

// Claims the reward of an event, which ends the player's part in it.
struct ClaimEventRewardOperation : ClaimItemBundleOperation {
    std::string eventId;

    ClaimEventRewardOperation() = default;
    ClaimEventRewardOperation(std::string event, std::string bundle)
        : ClaimItemBundleOperation(OperationType::ClaimEventReward, std::move(bundle)), eventId(std::move(event)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(ClaimEventRewardOperation, (ClaimItemBundleOperation), (eventId))

} // namespace Core::GameShared
