#pragma once

#include "core/board/config/piece_types.h"

#include <span>
#include <string_view>

namespace Core::GameShared {

// The tiles that a level editor must offer, by subject. Ours has its toolbars in content, and a test compares the two.
class GridObjectEditor {
public:
    struct TileGroup {
        std::string_view category;
        std::span<const TileType> tileTypes;
    };

    static const std::span<const TileGroup> EDITOR_TILE_GROUPS;
};

} // namespace Core::GameShared
