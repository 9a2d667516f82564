#pragma once

#include "core/board/model/game_component.h"

namespace Core::GameShared {

// Collects its tile as soon as that stands on the board, such as an item that was packed in a frame.
class SelfCollectComponent final : public GameComponent {
public:
    void OnCreated(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::SelfCollect; }
};

} // namespace Core::GameShared
