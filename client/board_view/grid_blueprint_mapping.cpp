/*
 * Picks templates from the asset's lists by linear search: the first entry that fits wins, and no
 * fit gives null. Belt pieces are chosen by the steps into and out of a tile, belt ends by the
 * step from the tile to its warp, and collectibles by their exact type string.
 */
#include "client/board_view/grid_blueprint_mapping.h"

namespace Dunmere {

Ref<Engine::SceneObject> GridBlueprintMapping::FindConveyorBeltBlueprint(const FlowTile& tile) const {
    for (const ConveyorBeltBlueprint& piece : m_conveyorBeltBlueprints.beltBlueprints) {
        // Both steps run along the flow. A tile at (3, 2) entered from (2, 2) and left towards (3,
        // 3) has dxPrev 1, dyPrev 0, dx 0 and dy 1, so a belt running the other way through the
        // same corner needs its own entry.
        if (piece.dx == tile.outX - tile.x && piece.dy == tile.outY - tile.y && piece.dxPrev == tile.x - tile.inX &&
            piece.dyPrev == tile.y - tile.inY) {
            return piece.blueprint;
        }
    }
    return nullptr;
}

static Ref<Engine::SceneObject> FindEnd(const std::vector<GridBlueprintMapping::ConveyorEndBlueprint>& ends,
                                        const GridBlueprintMapping::FlowTile& tile,
                                        const std::optional<GridBlueprintMapping::Warp>& warp) {
    // A missing or disabled warp gives the same null as a step that is not listed.
    if (!warp || !warp->enabled) return nullptr;
    for (const auto& end : ends) {
        if (end.dx == warp->point.x - tile.x && end.dy == warp->point.y - tile.y) return end.blueprint;
    }
    return nullptr;
}

Ref<Engine::SceneObject> GridBlueprintMapping::FindConveyorBeltInputBlueprint(const FlowTile& tile,
                                                                              const std::optional<Warp>& warp) const {
    return FindEnd(m_conveyorBeltBlueprints.inputBlueprints, tile, warp);
}

Ref<Engine::SceneObject> GridBlueprintMapping::FindConveyorBeltOutputBlueprint(const FlowTile& tile,
                                                                               const std::optional<Warp>& warp) const {
    return FindEnd(m_conveyorBeltBlueprints.outputBlueprints, tile, warp);
}

Ref<Visuals> GridBlueprintMapping::FindMetaCollectibleVisualsBlueprint(const std::string& type) const {
    for (const MetaCollectibleVisualsConfig& config : m_metaCollectibleVisuals) {
        if (config.type == type) return config.blueprint;
    }
    return nullptr;
}

} // namespace Dunmere
