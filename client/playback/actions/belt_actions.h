#pragma once

#include "client/common.h"
#include "client/playback/game_action_handler.h"
#include "core/mechanics/terrain/conveyor_belt.h"

#include <tuple>

namespace Dunmere {

// Makes the views of all belts of a board.
class GameActionHandler::ConveyorBeltsCreatedAction : public GameAction<ConveyorBeltsCreatedAction> {
public:
    GenericList<ConveyorBelt> belts;
    auto Fields() { return std::tie(belts); }
    void Dispose() override;

protected:
    Running Play() override;
};

// One object moves on by a cell, out of the belt or onto it.
class GameActionHandler::ConveyorBeltGridObjectMovedAction : public GameAction<ConveyorBeltGridObjectMovedAction, 10> {
public:
    int id = 0;
    Point newPosition;
    std::optional<Point> warpIn; // where it enters when it comes back onto the belt
    auto Fields() { return std::tie(id, newPosition, warpIn); }

    // Plays the way out of the belt with a copy of the object, while the object itself comes in again.
    Running RunWithCopy();

protected:
    Running Play() override;

private:
    Task CoPlay();
    Task CoWarpCopy();
    void ExitReplaced() const;
};

// A belt moves on by a cell, with everything that lies on it.
class GameActionHandler::ConveyorBeltUpdatedAction : public GameAction<ConveyorBeltUpdatedAction, 2> {
public:
    static constexpr float MOVE_DURATION = 0.3f;
    static constexpr Ease MOVE_TWEEN_TYPE = Ease::InOutSine;

    int id = 0; // of the belt
    auto Fields() { return std::tie(id); }

protected:
    Running Play() override;

private:
    Task CoMove();
};

} // namespace Dunmere
