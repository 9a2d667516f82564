#pragma once

#include "client/common.h"
#include "client/playback/game_action_handler.h"
#include "core/board/model/grid_object_edges.h"

#include <tuple>

namespace Dunmere {

// Elevators

// An elevator rises.
class GameActionHandler::ElevateAction : public GameAction<ElevateAction, 2> {
public:
    int id = 0;
    Point from, to;
    int index = 0; // how many have risen before it
    auto Fields() { return std::tie(id, from, to, index); }

protected:
    Running Play() override;

private:
    Task CoElevate();
};

// Follows the elevators that rise together, and ends with the last of them.
class GameActionHandler::ElevationSequenceAction : public GameAction<ElevationSequenceAction> {
protected:
    Running Play() override;

private:
    Task CoElevationSequence();
};

// Hidden areas

// Makes the covers of a hidden area.
class GameActionHandler::ExpansionAreaCreatedAction : public GameAction<ExpansionAreaCreatedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }

protected:
    Running Play() override;
};

// Dissolves the covers of a hidden area and makes the cells below them.
class GameActionHandler::ExpansionAreaRevealedAction : public GameAction<ExpansionAreaRevealedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }

protected:
    Running Play() override;

private:
    Task CoReveal();
};

// Removes the covers of a hidden area.
class GameActionHandler::ExpansionAreaDisposedAction : public GameAction<ExpansionAreaDisposedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }

protected:
    Running Play() override;
};

// What spreads from cell to cell

// All cells that water reaches in one phase. It sets their speed.
class GameActionHandler::WaterSpreadStartedAction : public GameAction<WaterSpreadStartedAction> {
protected:
    Running Play() override;
};

// One cell gets its water, or the second carpet, which flows like it.
class GameActionHandler::WaterSpreadAction : public GameAction<WaterSpreadAction, 10> {
public:
    Point from, to;
    int distance = 0, squareDistance = 0; // from where it began; one of them is given
    float speed = 0;
    bool audio = true;
    auto Fields() { return std::tie(from, to, distance, squareDistance, speed, audio); }

protected:
    Running Play() override;

private:
    Task CoSpread();
};

// Carpet reaches a cell. Its child makes the layer.
class GameActionHandler::CarpetSpreadAction : public GameAction<CarpetSpreadAction, 10> {
public:
    Point position;
    auto Fields() { return std::tie(position); }
};

// Paths of tiles

// Draws the path of a tile.
class GameActionHandler::TilePathCreatedAction : public GameAction<TilePathCreatedAction> {
public:
    int id = 0;
    GenericList<Point> path;
    auto Fields() { return std::tie(id, path); }

protected:
    Running Play() override;
};

// The end piece of a path moves back by a cell.
class GameActionHandler::TilePathShrunkAction : public GameAction<TilePathShrunkAction> {
public:
    int shrinkingTileId = 0, endPieceId = 0;
    int x = 0, y = 0; // the new end
    auto Fields() { return std::tie(shrinkingTileId, endPieceId, x, y); }

protected:
    Running Play() override;

private:
    Task CoShrink();
    Task CoMove(Ref<TileView> shrinkingTile, Ref<TileView> endPiece);
};

// Shows the new charge of a shrinking path.
class GameActionHandler::ShrinkingChargeChangedAction : public GameAction<ShrinkingChargeChangedAction> {
public:
    int id = 0, currentCharge = 0;
    auto Fields() { return std::tie(id, currentCharge); }

protected:
    Running Play() override;
};

// A path has shrunk to its head. Its children show what follows.
class GameActionHandler::ShrinkingCompletedAction : public GameAction<ShrinkingCompletedAction> {
public:
    int shrinkingTileId = 0, targetId = 0;
    auto Fields() { return std::tie(shrinkingTileId, targetId); }
};

// Others

// Shows what a consumer wants next, and how many.
class GameActionHandler::ConsumerTargetChangedAction : public GameAction<ConsumerTargetChangedAction> {
public:
    int id = 0;
    ObjectiveType type{};
    int target = 0;
    auto Fields() { return std::tie(id, type, target); }

protected:
    Running Play() override;

private:
    Task CoSetTarget();
};

// Shows which edges of a piece are active.
class GameActionHandler::GridObjectEdgesUpdatedAction : public GameAction<GridObjectEdgesUpdatedAction, 0> {
public:
    int id = 0;
    GridObjectEdges edges;
    auto Fields() { return std::tie(id, edges); }

protected:
    Running Play() override;
};

} // namespace Dunmere
