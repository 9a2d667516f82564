#pragma once

#include "base/describe.h"

#include <cstdint>

namespace Core::GameShared {

class Cell;
class TileInstance;

// The phase that the next step runs.
enum class GamelogicState : int32_t {
    Idle = 0,
    Cascading = 1,
    Matching = 2,
    Updating = 3,
    Reshuffling = 4,
};
BOOST_DESCRIBE_ENUM(GamelogicState, Idle, Cascading, Matching, Updating, Reshuffling)

struct OnStateChangedEvent {
    GamelogicState prev = GamelogicState::Idle;
    GamelogicState current = GamelogicState::Idle;
};

// A tile went from one cell to another across an edge that is marked on one of them.
struct EdgeCrossingArg {
    TileInstance* instance = nullptr;
    Cell* from = nullptr;
    Cell* to = nullptr;
};

} // namespace Core::GameShared
