#pragma once

#include "core/board/game_component.h"
#include "core/board/generic_list.h"

namespace Core::GameShared {

// Keeps the colours that the tile waits for.
class ItemGroupsComponent final : public GameComponent {
public:
    void SetGroupedTileType(const GroupedTileType& groupedTile) override;
    ComponentType GetComponentType() const override { return ComponentType::ItemGroups; }

    GenericList<MatchGroup> groups;
};

} // namespace Core::GameShared
