#pragma once

#include "core/board/config/booster_types.h"
#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

class BoosterComponent;
class Cell;
class LayerInstance;
class TileInstance;

// What one activation of a booster has hit. Nothing in here is hit again.
struct BoosterHits {
    GenericList<Cell*> cells;
    GenericList<TileInstance*> tiles;
    GenericList<LayerInstance*> layers;

    void Clear();
    BoosterHitOptions Options(BoosterActivationDirection direction = BoosterActivationDirection::None);
};

// One end of a line that runs over the board cell by cell and takes carpet along.
struct LineArm {
    bool isBlocked = false; // by a booster blocker
    LayerType carpetType = LayerType::None;
    std::optional<Point> carpetOrigin;

    // Does nothing once the arm is blocked.
    void Hit(BoosterComponent& booster, BoosterChainResolver& chainResolver, const Point& point,
             BoosterActivationDirection direction, BoosterHits& hits);
};

// Whether a line that runs both ways has left the board at either end.
inline bool HasLeftBoard(int32_t origin, int32_t distance, int32_t boardSize) {
    return origin < distance && origin + distance >= boardSize;
}

} // namespace Core::GameShared
