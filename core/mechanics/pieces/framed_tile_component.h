#pragma once

#include "core/board/model/game_component.h"

#include <memory>

namespace Core::GameShared {

class GridObjectFactory;
class TileInstance;

// A tile around another one, which is set free when the frame goes.
class FramedTileComponent final : public GameComponent {
public:
    void OnPreCreated(Gamelogic* gamelogic) override;
    void OnBeforeDispose(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::FramedTile; }

private:
    using Descriptor = std::shared_ptr<const GroupedTileType>;

    MatchGroup ResolveRandomTile(Gamelogic& gamelogic, TileInstance& frame);
    bool HoldsBoosterBlocker(const GridObjectFactory& factory) const;

    Descriptor m_tileToSpawn; // none when the frame is empty
};

} // namespace Core::GameShared
