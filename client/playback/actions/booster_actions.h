#pragma once

#include "client/playback/game_action_handler.h"
#include "core/mechanics/booster_types.h"

#include <tuple>
#include <unordered_set>

namespace Dunmere {

class GameActionHandler::BoosterChainAction : public GameAction<BoosterChainAction, 2> {
public:
    BoosterType boosterType{}; // of the first booster, as is the combination
    BoosterCombinations combination{};
    auto Fields() { return std::tie(boosterType, combination); }
};

// What one booster does in one step of its chain.
class GameActionHandler::BoosterStepAction : public GameAction<BoosterStepAction, 2> {
public:
    int id = 0;
    int step = 0;
    auto Fields() { return std::tie(id, step); }
    std::optional<int> Id() const override { return id; }
};

class GameActionHandler::BoosterHitAction : public GameAction<BoosterHitAction, 2> {
public:
    int id = 0;
    BoosterType type{};
    Point position;
    auto Fields() { return std::tie(id, type, position); }

protected:
    Running Play(bool callDispose) override;
};

class GameActionHandler::BoosterRotatedAction : public GameAction<BoosterRotatedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }
};

class GameActionHandler::BoosterChargedAction : public GameAction<BoosterChargedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }
};

class GameActionHandler::BoosterQueuedAction : public GameAction<BoosterQueuedAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }
    std::optional<int> Id() const override { return id; }
};

class GameActionHandler::BoosterWillActivateAgainAction : public GameAction<BoosterWillActivateAgainAction, 2> {
public:
    int id = 0;
    auto Fields() { return std::tie(id); }
    std::optional<int> Id() const override { return id; }
};

class GameActionHandler::LevelCompleteBoosterCreatedAction : public GameAction<LevelCompleteBoosterCreatedAction, 2> {};

class GameActionHandler::PreGameBoosterCreatedAction : public GameAction<PreGameBoosterCreatedAction> {
public:
    std::string id;
    auto Fields() { return std::tie(id); }
};

} // namespace Dunmere
