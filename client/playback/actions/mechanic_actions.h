#pragma once

#include "client/common.h"
#include "client/playback/game_action_handler.h"
#include "core/board/model/grid_object_edges.h"

#include <tuple>

namespace Dunmere {

// Elevators

class GameActionHandler::ElevateAction : public GameAction<ElevateAction, 2> {
public:
    int id = 0;
    Point from, to;
    int index = 0; // how many have risen before it
    auto Fields() { return std::tie(id, from, to, index); }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoElevate(bool callDispose);
};

// Follows the elevators that rise together, and ends with the last of them.
class GameActionHandler::ElevationSequenceAction : public GameAction<ElevationSequenceAction> {
protected:
    Running Play(bool callDispose) override;

private:
    Task CoElevationSequence();
};

// Hidden areas

class GameActionHandler::ExpansionAreaCreatedAction : public GameAction<ExpansionAreaCreatedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::ExpansionAreaRevealedAction : public GameAction<ExpansionAreaRevealedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoReveal();
};

class GameActionHandler::ExpansionAreaDisposedAction : public GameAction<ExpansionAreaDisposedAction> {
public:
    std::shared_ptr<const ExpansionArea> expansionArea;
    auto Fields() { return std::tie(expansionArea); }

protected:
    Running Play(bool callDispose) override;
};

// What spreads from cell to cell

class GameActionHandler::WaterSpreadStartedAction : public GameAction<WaterSpreadStartedAction> {
protected:
    Running Play(bool callDispose) override;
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
    Running Play(bool callDispose) override;

private:
    Task CoSpread();
};

class GameActionHandler::CarpetSpreadAction : public GameAction<CarpetSpreadAction, 10> {
public:
    Point position;
    auto Fields() { return std::tie(position); }
};

// Paths of tiles

class GameActionHandler::TilePathCreatedAction : public GameAction<TilePathCreatedAction> {
public:
    int id = 0;
    GenericList<Point> path;
    auto Fields() { return std::tie(id, path); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::TilePathShrunkAction : public GameAction<TilePathShrunkAction> {
public:
    int shrinkingTileId = 0, endPieceId = 0;
    int x = 0, y = 0; // the new end
    auto Fields() { return std::tie(shrinkingTileId, endPieceId, x, y); }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoShrink(bool callDispose);
    Task CoMove(Ref<TileView> shrinkingTile, Ref<TileView> endPiece);
};

class GameActionHandler::ShrinkingChargeChangedAction : public GameAction<ShrinkingChargeChangedAction> {
public:
    int id = 0, currentCharge = 0;
    auto Fields() { return std::tie(id, currentCharge); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::ShrinkingCompletedAction : public GameAction<ShrinkingCompletedAction> {
public:
    int shrinkingTileId = 0, targetId = 0;
    auto Fields() { return std::tie(shrinkingTileId, targetId); }
};

// Others

class GameActionHandler::ConsumerTargetChangedAction : public GameAction<ConsumerTargetChangedAction> {
public:
    int id = 0;
    ObjectiveType type{};
    int target = 0;
    auto Fields() { return std::tie(id, type, target); }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoSetTarget(bool callDispose);
};

class GameActionHandler::GridObjectEdgesUpdatedAction : public GameAction<GridObjectEdgesUpdatedAction, 0> {
public:
    int id = 0;
    GridObjectEdges edges;
    auto Fields() { return std::tie(id, edges); }

protected:
    Running Play(bool callDispose) override;
};

} // namespace Dunmere
