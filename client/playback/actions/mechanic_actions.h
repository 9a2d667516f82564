#pragma once

#include "client/playback/game_action_handler.h"
#include "core/board/grid_object_edges.h"
#include "core/mechanics/conveyor_belt.h"

#include <tuple>

namespace Dunmere {

class GameActionHandler::ConveyorBeltsCreatedAction : public GameAction<ConveyorBeltsCreatedAction> {
public:
    GenericList<ConveyorBelt> belts;
    auto Fields() { return std::tie(belts); }
};

class GameActionHandler::ConveyorBeltUpdatedAction : public GameAction<ConveyorBeltUpdatedAction, 2> {
public:
    int id = 0; // of the belt
    auto Fields() { return std::tie(id); }
};

class GameActionHandler::ConveyorBeltGridObjectMovedAction : public GameAction<ConveyorBeltGridObjectMovedAction, 10> {
public:
    int id = 0;
    Point newPosition;
    std::optional<Point> warpIn; // where it enters when it comes back onto the belt
    auto Fields() { return std::tie(id, newPosition, warpIn); }
};

class GameActionHandler::ElevationSequenceAction : public GameAction<ElevationSequenceAction> {};

class GameActionHandler::ElevateAction : public GameAction<ElevateAction, 2> {
public:
    int id = 0;
    Point from, to;
    int index = 0;
    auto Fields() { return std::tie(id, from, to, index); }
};

class GameActionHandler::ExpansionAreaCreatedAction : public GameAction<ExpansionAreaCreatedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }
};

class GameActionHandler::ExpansionAreaRevealedAction : public GameAction<ExpansionAreaRevealedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }
};

class GameActionHandler::ExpansionAreaDisposedAction : public GameAction<ExpansionAreaDisposedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }
};

class GameActionHandler::WaterSpreadStartedAction : public GameAction<WaterSpreadStartedAction> {};

class GameActionHandler::WaterSpreadAction : public GameAction<WaterSpreadAction, 10> {
public:
    Point from, to;
    int distance = 0, squareDistance = 0;
    float speed = 0;
    bool audio = true;
    auto Fields() { return std::tie(from, to, distance, squareDistance, speed, audio); }
};

class GameActionHandler::CarpetSpreadAction : public GameAction<CarpetSpreadAction, 10> {
public:
    Point position;
    auto Fields() { return std::tie(position); }
};

class GameActionHandler::TilePathCreatedAction : public GameAction<TilePathCreatedAction> {
public:
    int id = 0;
    GenericList<Point> path;
    auto Fields() { return std::tie(id, path); }
};

class GameActionHandler::TilePathShrunkAction : public GameAction<TilePathShrunkAction> {
public:
    int shrinkingTileId = 0, endPieceId = 0;
    int x = 0, y = 0; // the new end
    auto Fields() { return std::tie(shrinkingTileId, endPieceId, x, y); }
};

class GameActionHandler::ShrinkingChargeChangedAction : public GameAction<ShrinkingChargeChangedAction> {
public:
    int id = 0, currentCharge = 0;
    auto Fields() { return std::tie(id, currentCharge); }
};

class GameActionHandler::ShrinkingCompletedAction : public GameAction<ShrinkingCompletedAction> {
public:
    int shrinkingTileId = 0, targetId = 0;
    auto Fields() { return std::tie(shrinkingTileId, targetId); }
};

class GameActionHandler::ConsumerTargetChangedAction : public GameAction<ConsumerTargetChangedAction> {
public:
    int id = 0;
    ObjectiveType type{};
    int target = 0;
    auto Fields() { return std::tie(id, type, target); }
};

class GameActionHandler::GridObjectEdgesUpdatedAction : public GameAction<GridObjectEdgesUpdatedAction, 0> {
public:
    int id = 0;
    GridObjectEdges edges;
    auto Fields() { return std::tie(id, edges); }
};

} // namespace Dunmere
