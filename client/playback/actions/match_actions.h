#pragma once

#include "client/playback/game_action_handler.h"
#include "core/board/config/piece_types.h"

#include <tuple>

namespace Dunmere {

// All matches of one phase at once, each with the boosters that it sets off.
class GameActionHandler::CollectMatchesAction : public GameAction<CollectMatchesAction> {
protected:
    Running Play() override;

private:
    Task CoRunMatches();
};

// One match: its tiles play their animation, and gather where it makes a booster.
class GameActionHandler::MatchCollectedAction : public GameAction<MatchCollectedAction, 10> {
public:
    GenericList<int> ids; // of the tiles
    MatchType matchType{};
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(ids, matchType, score, totalScore); }

    std::vector<IGameAction*> boosterActions; // that it sets off
    void Dispose() override;

protected:
    Running Play() override;

private:
    Task CoCollectMatch();
    Task CoSpawnMatchTile(Point target, std::vector<int> survivors);
};

// A tile leaves the board, with its score.
class GameActionHandler::TileCollectedAction : public GameAction<TileCollectedAction, 10> {
public:
    int id = 0;
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, score, totalScore); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play() override;

private:
    Task CoCollect();
};

// A tile loses hit points. The hits on one tile begin in the order in which they were recorded.
class GameActionHandler::TileDamagedAction : public GameAction<TileDamagedAction, 20> {
public:
    int id = 0, hitPointsLeft = 0;
    MatchGroup damageGroup{}; // of what hit it
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, hitPointsLeft, damageGroup, score, totalScore); }
    std::optional<int> Id() const override { return id; }
    bool IsConsumption() const; // of what a consumer takes in

protected:
    Running Play() override;

private:
    Task CoHit();
};

// A tile makes way for another one.
class GameActionHandler::TileReplacedAction : public GameAction<TileReplacedAction, 10> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

protected:
    Running Play() override;

private:
    Task CoReplace();
};

// Hands a tile to its consumer. The children play when it has arrived.
class GameActionHandler::TileConsumedAction : public GameAction<TileConsumedAction, 10> {
public:
    int id = 0, consumerId = 0;
    auto Fields() { return std::tie(id, consumerId); }

protected:
    Running Play() override;
};

// A tile passes a detector.
class GameActionHandler::TileDetectedAction : public GameAction<TileDetectedAction, 10> {
public:
    int id = 0, detectorId = 0;
    bool wasDetected = false;
    auto Fields() { return std::tie(id, detectorId, wasDetected); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play() override;
};

// A layer leaves the board, with its score.
class GameActionHandler::LayerCollectedAction : public GameAction<LayerCollectedAction, 10> {
public:
    int id = 0;
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, score, totalScore); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play() override;

private:
    Task CoCollect();
};

// A layer loses hit points. The hits on one layer begin in the order in which they were recorded.
class GameActionHandler::LayerDamagedAction : public GameAction<LayerDamagedAction, 20> {
public:
    int id = 0, hitPointsLeft = 0;
    MatchGroup damageGroup{};
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, hitPointsLeft, damageGroup, score, totalScore); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play() override;

private:
    Task CoHit();
};

// A layer makes way for another one.
class GameActionHandler::LayerReplacedAction : public GameAction<LayerReplacedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

protected:
    Running Play() override;

private:
    Task CoReplace();
};

// Hands a layer to its consumer. The children play when it has arrived.
class GameActionHandler::LayerConsumedAction : public GameAction<LayerConsumedAction, 10> {
public:
    int id = 0, consumerId = 0;
    auto Fields() { return std::tie(id, consumerId); }

protected:
    Running Play() override;
};

// Changes what a piece adds to its objective.
class GameActionHandler::GridObjectObjectiveValueChangedAction
    : public GameAction<GridObjectObjectiveValueChangedAction, 0> {
public:
    int id = 0, value = 0;
    auto Fields() { return std::tie(id, value); }
    std::optional<int> Id() const override { return id; }
    void PreProcess() override;

protected:
    Running Play() override;
};

// Changes what the piece inside a piece adds to its objective.
class GameActionHandler::GridObjectChildObjectiveValueChangedAction
    : public GameAction<GridObjectChildObjectiveValueChangedAction, 0> {
public:
    int id = 0, value = 0;
    auto Fields() { return std::tie(id, value); }
    std::optional<int> Id() const override { return id; }
    void PreProcess() override;

protected:
    Running Play() override;
};

// Gives the view of a collected tile the consumables that it shows as its reward.
class GameActionHandler::TreasureCollectedAction : public GameAction<TreasureCollectedAction, 2> {
public:
    std::string type; // of consumable
    std::int64_t amount = 0;
    auto Fields() { return std::tie(type, amount); }

protected:
    Running Play() override;
};

// Gives the view of a collected tile the moves, score or tiles that it shows as its reward.
class GameActionHandler::GameplayTreasureCollectedAction : public GameAction<GameplayTreasureCollectedAction, 2> {
public:
    GameplayRewardType type{};
    TileType tileType{};
    std::int64_t amount = 0, totalScore = 0;
    auto Fields() { return std::tie(type, tileType, amount, totalScore); }

protected:
    Running Play() override;
};

} // namespace Dunmere
