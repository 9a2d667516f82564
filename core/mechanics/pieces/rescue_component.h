#pragma once

#include "core/board/model/game_component.h"

namespace Core::GameShared {

// Marks a tile that is to be brought to the bottom of the board.
class RescueComponent final : public GameComponent {
public:
    ComponentType GetComponentType() const override { return ComponentType::RescueItem; }
};

} // namespace Core::GameShared
