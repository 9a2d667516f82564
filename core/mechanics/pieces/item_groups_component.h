#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"

namespace Core::GameShared {

// Keeps the colours that the tile waits for.
class ItemGroupsComponent final : public GameComponent {
public:
    void SetGroupedTileType(const GroupedTileType& groupedTile) override;
    ComponentType GetComponentType() const override { return ComponentType::ItemGroups; }

    GenericList<MatchGroup> groups;
};

} // namespace Core::GameShared
