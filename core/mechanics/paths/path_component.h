#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

namespace Core::GameShared {

// Keeps the path of a tile for the components that follow it, and for the level editor what lies on it.
class PathComponent final : public GameComponent {
public:
    static constexpr const char* PATH_TILE_TYPE_KEY = "pathTileType";
    static constexpr const char* END_TILE_TYPE_KEY = "endTileType";

    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void SetGroupedTileType(const GroupedTileType& groupedTile) override;
    ComponentType GetComponentType() const override { return ComponentType::Path; }

    GenericList<Point> points;
    TileType pathTileType = TileType::None;
    TileType endTileType = TileType::None;
};

} // namespace Core::GameShared
