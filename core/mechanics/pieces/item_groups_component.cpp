/*
 * Puts the item groups of the given tile type in place of those held before.
 */
#include "core/mechanics/pieces/item_groups_component.h"

#include "core/board/config/tile_descriptor.h"

namespace Core::GameShared {

void ItemGroupsComponent::SetGroupedTileType(const GroupedTileType& groupedTile) { groups = groupedTile.itemGroups; }

} // namespace Core::GameShared
