#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/mechanics/paths/tile_path_component.h"

#include <cstdint>

namespace Core::GameShared {

// A block of several pieces along a path. Each piece takes one hit, and when all have had theirs, all go.
class TilePathBlockComponent final : public GameComponent, public ITilePathComponent {
public:
    GridObjectInstance* Parent() const override { return GameComponent::Parent(); }

    void OnCreated(Gamelogic* gamelogic) override;
    void OnDamaged(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::TilePathBlock; }
    bool BlocksDamage() const override { return m_hasBeenHit; }
    GenericList<Point> InitPathTiles(Gamelogic* gamelogic) override;
    void GetValidTargetCells(Gamelogic* gamelogic, GenericList<Cell*>& cells) override;

private:
    static TilePathBlockComponent* PieceAt(const Gamelogic& gamelogic, const Point& point);
    TilePathBlockComponent* Head();
    void PathTileDamaged(Gamelogic* gamelogic);

    GenericList<Point> m_path; // of the head only
    bool m_isPathTile = false;
    bool m_hasBeenHit = false;
    int32_t m_pathTilesHit = 0;                      // counted by the head
    TilePathBlockComponent* m_parentBlock = nullptr; // of a path piece: its head
};

} // namespace Core::GameShared
