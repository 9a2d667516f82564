#pragma once

#include "client/playback/game_action_handler.h"
#include "core/board/config/piece_types.h"

#include <tuple>

namespace Dunmere {

// What concerns the level as a whole, its counters, and how its objects come and go.

// All that one step of the engine reported.
class GameActionHandler::RootAction : public GameAction<RootAction> {
public:
    GameActionChildOrder ChildOrder() const override { return GameActionChildOrder::Sequential; }
};

// Plays its children one after another.
class GameActionHandler::SequentialGroupAction : public GameAction<SequentialGroupAction, 2> {
public:
    GameActionChildOrder ChildOrder() const override { return GameActionChildOrder::Sequential; }
};

// Plays its children at the same time.
class GameActionHandler::ConcurrentGroupAction : public GameAction<ConcurrentGroupAction, 2> {};

// The board is complete: frames it and lets the scene transition in.
class GameActionHandler::LevelStartedAction : public GameAction<LevelStartedAction> {
public:
    Running Play() override;

private:
    Task CoStart();
};

// The win: shows the banner, then what becomes of the moves that are left.
class GameActionHandler::LevelCompletedAction : public GameAction<LevelCompletedAction> {
public:
    GameActionChildOrder ChildOrder() const override { return GameActionChildOrder::Sequential; }
    Running Play() override;

private:
    Task CoComplete();
};

// The loss: waits for the last flights to the HUD, and a moment longer.
class GameActionHandler::LevelFailedAction : public GameAction<LevelFailedAction> {
public:
    Running Play() override;

private:
    Task CoFail();
};

// Fires the signal that a move begins.
class GameActionHandler::PreGameplayMoveAction : public GameAction<PreGameplayMoveAction> {
public:
    Running Play() override;
};

// Tells the HUD how many moves are left.
class GameActionHandler::MovesUpdatedAction : public GameAction<MovesUpdatedAction, 2> {
public:
    std::int64_t moves = 0; // left
    auto Fields() { return std::tie(moves); }

    Running Play() override;
};

// The new total score. It shows nothing: the score pop-ups count the label up.
class GameActionHandler::ScoreUpdatedAction : public GameAction<ScoreUpdatedAction, 20> {
public:
    std::int64_t score = 0;
    auto Fields() { return std::tie(score); }
};

// Tells the HUD the progress of an objective that no flying piece counts.
class GameActionHandler::ObjectiveUpdatedAction : public GameAction<ObjectiveUpdatedAction, 10> {
public:
    ObjectiveType type{};
    std::int64_t currentValue = 0, maxValue = 0;
    auto Fields() { return std::tie(type, currentValue, maxValue); }

    Running Play() override;
};

// Tells the HUD a new balance; coins that a booster earns after the win fly there.
class GameActionHandler::CurrencyBalanceUpdatedAction : public GameAction<CurrencyBalanceUpdatedAction, 2> {
public:
    std::string type;
    std::int64_t amount = 0; // in all
    auto Fields() { return std::tie(type, amount); }

    Running Play() override;

private:
    void GiveLevelCompleteCoins();
};

// Makes the view of a cell.
class GameActionHandler::CellCreatedAction : public GameAction<CellCreatedAction, 10> {
public:
    Point position;
    bool exists = false, isRescueExit = false;
    int spawnerGroup = -1;
    auto Fields() { return std::tie(position, exists, isRescueExit, spawnerGroup); }

    Running Play() override;
};

// Makes the view of a layer.
class GameActionHandler::LayerCreatedAction : public GameAction<LayerCreatedAction, 80> {
public:
    int id = 0;
    LayerType type{}, objectiveAlias{};
    int hitPoints = 0;
    Point position;
    int objectiveValue = 0, indexInCell = 0;
    auto Fields() { return std::tie(id, type, objectiveAlias, hitPoints, position, objectiveValue, indexInCell); }

    Running Play() override;
};

// Adds the visuals of a collectible to the view of a piece.
class GameActionHandler::MetaCollectibleCreatedAction : public GameAction<MetaCollectibleCreatedAction, 0> {
public:
    int id = 0;
    std::string type;
    std::int64_t amount = 0;
    auto Fields() { return std::tie(id, type, amount); }
    std::optional<int> Id() const override { return id; }

    Running Play() override;
};

// Removes the visuals of a collectible from the view of a piece.
class GameActionHandler::MetaCollectibleRemovedAction : public GameAction<MetaCollectibleRemovedAction, 0> {
public:
    int id = 0;
    std::string type;
    auto Fields() { return std::tie(id, type); }
    std::optional<int> Id() const override { return id; }

    Running Play() override;
};

// Removes the view of a piece, unless its visuals do that themselves.
class GameActionHandler::GridObjectDisposedAction : public GameAction<GridObjectDisposedAction, 50> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

    Running Play() override;

private:
    void RemoveView();
    Task CoRemoveView();
};

} // namespace Dunmere
