#pragma once

#include "client/playback/game_action_handler.h"

#include <tuple>

namespace Dunmere {

// A tile moves to another cell. The cascade or reshuffle above it shows the move.
class GameActionHandler::TileCascadedAction : public GameAction<TileCascadedAction, 80> {
public:
    int id = 0;
    Point position; // the new one
    auto Fields() { return std::tie(id, position); }
};

// Makes the view of a tile.
class GameActionHandler::TileCreatedAction : public GameAction<TileCreatedAction, 80> {
public:
    int id = 0;
    std::shared_ptr<const GroupedTileType> groupedTile;
    TileType objectiveAlias{};
    MatchGroup group{};
    int hitPoints = 0;
    Point position;
    int objectiveValue = 0, childObjectiveValue = 0;
    bool isBoosterBlocker = false;
    auto Fields() {
        return std::tie(id, groupedTile, objectiveAlias, group, hitPoints, position, objectiveValue,
                        childObjectiveValue, isBoosterBlocker);
    }
    std::optional<int> Id() const override { return id; }

    Running Play() override;
    void Dispose() override;
};

// One step of a cascade: holds the moves of all tiles that fall by one cell.
class GameActionHandler::CascadeStepAction : public GameAction<CascadeStepAction, 10> {
public:
    Running Play() override;
};

// All tiles that fall in one phase. The engine reports them step by step. Played like that they would stop at every
// step, so each tile gets one path through all its steps and glides along it, and what happened to it on the way
// happens where it passes.
class GameActionHandler::CascadeStartedAction : public GameAction<CascadeStartedAction> {
public:
    static constexpr float CascadeStepDuration = 0.075f;

    GameActionChildOrder ChildOrder() const override { return GameActionChildOrder::Sequential; }
    Running Play() override;
    void Dispose() override;

private:
    struct CascadingTile {
        int startDelay = 0; // in steps
        int id = 0;
        std::vector<Point> path;                            // where it is after each step in which it moves
        std::vector<std::vector<IGameAction*>> pathActions; // for each of them
        TileCreatedAction* createAction = nullptr;          // of a tile that comes in now
    };

    void CollectCascadingTiles();
    void AddCascadeStep(int index, IGameAction& step, const TileCascadedAction& move);
    Task CoRunCascades();
    Task CoCascade(std::size_t index);
    void PassPoint(CascadingTile& tile, std::size_t index); // plays what belongs to a point of its path
    void PutAtEnd(const CascadingTile& tile, TileView& view);
    void Land(const CascadingTile& tile, TileView& view);

    std::vector<CascadingTile> m_cascadingTiles; // in the order in which they first move
};

} // namespace Dunmere
