#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/mechanics/paths/tile_path_component.h"

#include <cstdint>

namespace Core::GameShared {

class ShrinkingTilePathComponent;

// Pulls in the charged paths once per update phase.
class ShrinkingControl {
public:
    explicit ShrinkingControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic) {}

    void ShrinkingTileCreated(ShrinkingTilePathComponent* head);
    void ShrinkingTileDisposed(ShrinkingTilePathComponent* head);
    // Answers whether anything shrank.
    bool UpdateShrinkingTiles();

private:
    Gamelogic& m_gamelogic;
    GenericList<ShrinkingTilePathComponent*> m_shrinkingTiles;
};

// Sits on the head of a path and on each tile of it. Every hit on any of them charges the head, and every
// charge pulls the piece at the far end one cell nearer. When it arrives, head and end piece are collected.
class ShrinkingTilePathComponent : public GameComponent, public ITilePathComponent {
public:
    GridObjectInstance* Parent() const override { return GameComponent::Parent(); }

    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void OnDamaged(Gamelogic* gamelogic) override;
    void OnBeforeDispose(Gamelogic* gamelogic) override;
    void OnHitByBooster(Gamelogic* gamelogic, BoosterComponent* booster) override;
    ComponentType GetComponentType() const override { return ComponentType::ShrinkingTilePath; }
    GenericList<Point> InitPathTiles(Gamelogic* gamelogic) override;
    void GetValidTargetCells(Gamelogic* gamelogic, GenericList<Cell*>& cells) override;

    // Uses up one charge; false without one or when the end piece has arrived.
    bool Shrink(Gamelogic* gamelogic);

private:
    void AddCharge(Gamelogic* gamelogic);

    GenericList<Point> m_path; // from the head outwards
    int32_t m_pathIndex = -1;  // where the end piece lies
    int32_t m_charge = 0;
    bool m_isPathTile = false;
    ShrinkingTilePathComponent* m_parentShrinkingTilePath = nullptr; // of a path tile: its head
};

} // namespace Core::GameShared
