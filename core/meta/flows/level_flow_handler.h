#pragma once

#include "core/board/config/consumable_balance.h"
#include "core/board/config/pre_game_booster.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/progression_configuration.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

class Gamelogic;

// What plays a level through the meta game: which level it is, what it costs, and what its end changes.
class IMetaGameLevelFlowHandler {
public:
    virtual ~IMetaGameLevelFlowHandler() = default;

    virtual void OnEnterLevel() = 0;
    virtual void OnLevelStarted(const Gamelogic& gamelogic) = 0; // with the first move
    // Applies the operation for the won level. Without an engine the level was won without being played.
    virtual void OnLevelCompleted(const Gamelogic* gamelogic) = 0;
    virtual void OnLevelFailed(const Gamelogic& gamelogic) = 0; // lost or left

    virtual int32_t LevelId() const = 0;
    virtual std::string LocationId() const = 0;
    virtual std::optional<GameShared::Location> Location() const = 0;
    virtual bool IsLocationUnlocked() const = 0;
    virtual GenericList<ConsumableBalance> EntryFee() const = 0;
    virtual bool IsFreePreGameBooster(const PreGameBooster& booster) const = 0;
    virtual GenericList<std::string> ValidMetaCollectibles() const = 0;
};

} // namespace Core::GameShared
