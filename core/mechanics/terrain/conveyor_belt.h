#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Base {
class Record;
}

namespace Core::GameShared {

// A chain of cells whose content moves on by one cell a turn. It closes into a loop or ends in warps.
struct ConveyorBelt {
    // A cell of the belt, the cell that it receives from and the one that it hands on to.
    struct FlowTile {
        int32_t x = 0;
        int32_t y = 0;
        int32_t inX = -1;
        int32_t inY = -1;
        int32_t outX = -1;
        int32_t outY = -1;

        static void describe(Base::Record& record);
    };

    struct Warp {
        bool enabled = false;
        Point point;
    };

    // Limits above 0 bound how many of the type are on the belt.
    struct AllowedFeedTile {
        CompositeGroupedTileType tile;
        int32_t probability = 0; // weight
        int32_t limit = 0;

        std::shared_ptr<const GroupedTileType> runtimeGroupedTile; // never stored
    };

    struct AllowedFeedLayer {
        LayerType layerType = LayerType::None;
        int32_t probability = 0; // weight
        int32_t limit = 0;

        static void describe(Base::Record& record);
    };

    int32_t id = 0; // given when the board loads
    GenericList<FlowTile> flowTiles;
    std::optional<Warp> warpIn;
    std::optional<Warp> warpOut;
    // An empty list still takes a draw whenever something is fed, an absent one does not.
    std::optional<GenericList<AllowedFeedTile>> feedTiles;
    std::optional<GenericList<AllowedFeedLayer>> feedLayers;

    bool HasEntry() const { return warpIn && warpIn->enabled; }
    bool HasExit() const { return warpOut && warpOut->enabled; }

    // Completes where each cell receives from and hands on to.
    void BuildFlow();

    static void describe(Base::Record& record);
};
BOOST_DESCRIBE_STRUCT(ConveyorBelt::FlowTile, (), (x, y, inX, inY, outX, outY))
BOOST_DESCRIBE_STRUCT(ConveyorBelt::Warp, (), (enabled, point))
BOOST_DESCRIBE_STRUCT(ConveyorBelt::AllowedFeedTile, (), (tile, probability, limit))
BOOST_DESCRIBE_STRUCT(ConveyorBelt::AllowedFeedLayer, (), (layerType, probability, limit))
BOOST_DESCRIBE_STRUCT(ConveyorBelt, (), (id, flowTiles, warpIn, warpOut, feedTiles, feedLayers))

} // namespace Core::GameShared
