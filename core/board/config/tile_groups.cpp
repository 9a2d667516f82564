/*
 * Prepares the configured tile groups for a play by copying them and building each allowed tile's
 * chain once. The chains are written into the copies, and absent groups give an empty list.
 */
#include "core/board/config/tile_groups.h"

namespace Core::GameShared {

GenericList<RandomTileGroup> RandomTileGroup::InitGroups(const std::optional<GenericList<RandomTileGroup>>& groups) {
    if (!groups) return {};
    GenericList<RandomTileGroup> copies = *groups;
    for (RandomTileGroup& group : copies)
        for (AllowedNewTile& allowed : group.tiles)
            allowed.runtimeGroupedTile = allowed.tile.BuildHierarchy(allowed.strictComposition);
    return copies;
}

GenericList<TileSpawnerGroup> TileSpawnerGroup::InitGroups(const std::optional<GenericList<TileSpawnerGroup>>& groups) {
    if (!groups) return {};
    GenericList<TileSpawnerGroup> copies = *groups;
    for (TileSpawnerGroup& group : copies)
        for (AllowedNewTile& allowed : group.tiles) allowed.runtimeGroupedTile = allowed.tile.BuildHierarchy();
    return copies;
}

} // namespace Core::GameShared
