#pragma once

#include "client/playback/game_action_handler.h"
#include "core/board/config/piece_types.h"

#include <tuple>

namespace Dunmere {

// All matches of one phase at once, each with the boosters that it sets off.
class GameActionHandler::CollectMatchesAction : public GameAction<CollectMatchesAction> {
protected:
    Running Play(bool callDispose) override;

private:
    Task CoRunMatches();
};

class GameActionHandler::MatchCollectedAction : public GameAction<MatchCollectedAction, 10> {
public:
    GenericList<int> ids; // of the tiles
    MatchType matchType{};
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(ids, matchType, score, totalScore); }

    std::vector<IGameAction*> boosterGroups; // that it sets off
    void Dispose() override;

protected:
    Running Play(bool callDispose) override;

private:
    Task CoCollectMatch();
    Task CoGather(Point target, std::vector<int> survivors);
};

class GameActionHandler::TileCollectedAction : public GameAction<TileCollectedAction, 10> {
public:
    int id = 0;
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, score, totalScore); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoCollect(bool callDispose);
};

class GameActionHandler::TileDamagedAction : public GameAction<TileDamagedAction, 20> {
public:
    int id = 0, hitPointsLeft = 0;
    MatchGroup damageGroup{}; // of what hit it
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, hitPointsLeft, damageGroup, score, totalScore); }
    std::optional<int> Id() const override { return id; }
    bool IsConsumption() const; // of what a consumer takes in

protected:
    Running Play(bool callDispose) override;

private:
    Task CoHit(bool callDispose);
};

class GameActionHandler::TileReplacedAction : public GameAction<TileReplacedAction, 10> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoReplace(bool callDispose);
};

class GameActionHandler::TileConsumedAction : public GameAction<TileConsumedAction, 10> {
public:
    int id = 0, consumerId = 0;
    auto Fields() { return std::tie(id, consumerId); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::TileDetectedAction : public GameAction<TileDetectedAction, 10> {
public:
    int id = 0, detectorId = 0;
    bool wasDetected = false;
    auto Fields() { return std::tie(id, detectorId, wasDetected); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::LayerCollectedAction : public GameAction<LayerCollectedAction, 10> {
public:
    int id = 0;
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, score, totalScore); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoCollect(bool callDispose);
};

class GameActionHandler::LayerDamagedAction : public GameAction<LayerDamagedAction, 20> {
public:
    int id = 0, hitPointsLeft = 0;
    MatchGroup damageGroup{};
    std::int64_t score = 0, totalScore = 0;
    auto Fields() { return std::tie(id, hitPointsLeft, damageGroup, score, totalScore); }
    std::optional<int> Id() const override { return id; }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoHit(bool callDispose);
};

class GameActionHandler::LayerReplacedAction : public GameAction<LayerReplacedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }

protected:
    Running Play(bool callDispose) override;

private:
    Task CoReplace(bool callDispose);
};

class GameActionHandler::LayerConsumedAction : public GameAction<LayerConsumedAction, 10> {
public:
    int id = 0, consumerId = 0;
    auto Fields() { return std::tie(id, consumerId); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::GridObjectObjectiveValueChangedAction
    : public GameAction<GridObjectObjectiveValueChangedAction, 0> {
public:
    int id = 0, value = 0;
    auto Fields() { return std::tie(id, value); }
    std::optional<int> Id() const override { return id; }
    void PreProcess() override;

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::GridObjectChildObjectiveValueChangedAction
    : public GameAction<GridObjectChildObjectiveValueChangedAction, 0> {
public:
    int id = 0, value = 0;
    auto Fields() { return std::tie(id, value); }
    std::optional<int> Id() const override { return id; }
    void PreProcess() override;

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::TreasureCollectedAction : public GameAction<TreasureCollectedAction, 2> {
public:
    std::string type; // of consumable
    std::int64_t amount = 0;
    auto Fields() { return std::tie(type, amount); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::GameplayTreasureCollectedAction : public GameAction<GameplayTreasureCollectedAction, 2> {
public:
    GameplayRewardType type{};
    TileType tileType{};
    std::int64_t amount = 0, totalScore = 0;
    auto Fields() { return std::tie(type, tileType, amount, totalScore); }

protected:
    Running Play(bool callDispose) override;
};

} // namespace Dunmere
