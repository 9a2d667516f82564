#pragma once

#include "client/common.h"
#include "client/playback/game_action_handler.h"

#include <tuple>

namespace Dunmere {

class BoosterView;

// All tiles fly to the middle of the board and from there to their new places.
class GameActionHandler::ReshuffleAction : public GameAction<ReshuffleAction> {
protected:
    Task CoRun(bool callDispose) override;
};

// A level with several boards goes on to another one. With the first of them it opens.
class GameActionHandler::GridChangedAction : public GameAction<GridChangedAction> {
public:
    int gridNumber = 0;
    bool isPreview = false;
    auto Fields() { return std::tie(gridNumber, isPreview); }

protected:
    Running Play() override;
    bool CallEnd() const override { return true; }
    Running End() override;

private:
    Task CoChange();
    Task CoEnd();
    Task CoOpenLevel();
};

// A tall board shows other rows.
class GameActionHandler::GridSlideAction : public GameAction<GridSlideAction> {
public:
    int amount = 0;                                 // rows, down the board
    bool isLevelTop = false, isLevelBottom = false; // what shows then
    auto Fields() { return std::tie(amount, isLevelTop, isLevelBottom); }

protected:
    Running Play() override;

private:
    Task CoSlide();
};

// One of several boards is done: shows the praise.
class GameActionHandler::GridClearedAction : public GameAction<GridClearedAction> {
protected:
    Running Play() override;

private:
    Task CoPraise();
};

// Puts two swapped tiles on their new cells; two boosters merge in a flash.
class GameActionHandler::TileSwappedAction : public GameAction<TileSwappedAction> {
public:
    int tile1Id = 0;
    Point tile1Position;
    int tile2Id = -1; // negative: the first one moved to an empty cell
    Point tile2Position;
    bool triggerBoosters = false;
    auto Fields() { return std::tie(tile1Id, tile1Position, tile2Id, tile2Position, triggerBoosters); }
    GameActionChildOrder ChildOrder() const override { return GameActionChildOrder::Sequential; }

protected:
    Running Play() override;

private:
    Ref<TileView> Put(int id, Point position) const;
    Task CoCombine(Ref<BoosterView> booster1, Ref<BoosterView> booster2);
};

} // namespace Dunmere
