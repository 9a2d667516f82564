#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/operations/event_operations.h"
#include "core/meta/state/synced_save_data.h"

#include <cstdint>
#include <string>
#include <utility>

namespace Core::GameShared {

// The live events of the client, which the game server delivers.

// Gives the player a state in a single-player event, with its reward tiers.
struct SinglePlayerJoinEventOperation : MetaGameOperation {
    std::string eventId;
    std::string eventType;
    GenericList<GameEventState::EventReward> rewards;
    int64_t lastUpdated = 0; // when the rewards were delivered, in milliseconds since 1970

    SinglePlayerJoinEventOperation() = default;
    SinglePlayerJoinEventOperation(std::string event, std::string typeOfEvent,
                                   GenericList<GameEventState::EventReward> tiers, int64_t updated)
        : MetaGameOperation(OperationType::SinglePlayerJoin), eventId(std::move(event)),
          eventType(std::move(typeOfEvent)), rewards(std::move(tiers)), lastUpdated(updated) {}
    OperationResult Apply(const Context& context) override;
    static void describe(Base::Record&) {} // its own texts default to "", so are never null
};
BOOST_DESCRIBE_STRUCT(SinglePlayerJoinEventOperation, (MetaGameOperation), (eventId, eventType, rewards, lastUpdated))

// Reports score for a single-player event.
struct SinglePlayerEventOperation : GameEventOperation {
    int32_t score = 0; // to add

    SinglePlayerEventOperation() = default;
    SinglePlayerEventOperation(int32_t addedScore, std::string event)
        : GameEventOperation(OperationType::SinglePlayer, std::move(event)), score(addedScore) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(SinglePlayerEventOperation, (GameEventOperation), (score))

// Claims one reward tier of a single-player event.
struct SinglePlayerClaimOperation : GameEventOperation {
    int32_t index = 0; // of the reward

    SinglePlayerClaimOperation() = default;
    SinglePlayerClaimOperation(std::string event, int32_t rewardIndex)
        : GameEventOperation(OperationType::SinglePlayerClaim, std::move(event)), index(rewardIndex) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(SinglePlayerClaimOperation, (GameEventOperation), (index))

// Ends the player's part in a single-player event.
struct SinglePlayerEndOperation : GameEventOperation {
    SinglePlayerEndOperation() = default;
    explicit SinglePlayerEndOperation(std::string event)
        : GameEventOperation(OperationType::SinglePlayerEnd, std::move(event)) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(SinglePlayerEndOperation, (GameEventOperation), ())

} // namespace Core::GameShared
