/*
 * Copies the tile's item groups from its descriptor, replacing those held before.
 */
#include "core/mechanics/item_groups_component.h"

#include "core/board/tile_descriptor.h"

namespace Core::GameShared {

void ItemGroupsComponent::SetGroupedTileType(const GroupedTileType& groupedTile) { groups = groupedTile.itemGroups; }

} // namespace Core::GameShared
