#pragma once

#include "client/playback/game_action_handler.h"

#include <tuple>

namespace Dunmere {

// A power-up strikes: what it does to the board happens when its picture hits.
class GameActionHandler::PowerUpTapActivatedAction : public GameAction<PowerUpTapActivatedAction> {
public:
    PowerUpType type{};
    int x = 0, y = 0;
    auto Fields() { return std::tie(type, x, y); }

protected:
    Running Play() override;
};

// A power-up that takes two cells strikes; its children play when its picture hits.
class GameActionHandler::PowerUpSwapActivatedAction : public GameAction<PowerUpSwapActivatedAction> {
public:
    PowerUpType type{};
    int fromX = 0, fromY = 0, toX = 0, toY = 0;
    auto Fields() { return std::tie(type, fromX, fromY, toX, toY); }

protected:
    Running Play() override;
};

} // namespace Dunmere
