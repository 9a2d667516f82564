#pragma once

#include "base/describe.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>

namespace Base {
class Record;
}

namespace Core::GameShared {

enum class PowerUpType : int32_t;

// One scripted move of a tutorial, in level coordinates.
struct ForcedMove {
    PowerUpType powerUp{}; // none for a plain swap
    int32_t fromX = 0;
    int32_t fromY = 0;
    int32_t toX = 0;
    int32_t toY = 0;
    GenericList<Point> higlightedCells; // levels are stored with this spelling
    bool twoWay = true;                 // the swap may also be made from the target to the source

    bool HasPlace() const { return fromX >= 0 && fromY >= 0; } // without one it only lights up its cells
    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(ForcedMove, (), (powerUp, fromX, fromY, toX, toY, higlightedCells, twoWay))

// The moves the player may choose from in one scripted turn.
struct ForcedMoveGroup {
    bool disabled = false;
    GenericList<ForcedMove> moves;

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(ForcedMoveGroup, (), (disabled, moves))

} // namespace Core::GameShared
