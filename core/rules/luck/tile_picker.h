#pragma once

#include "core/rules/turns/cascader.h"

namespace Core::GameShared {

class GridControl;

// Hands out the types of refill tiles: first those that the level lays down, then tiles that are limited on the board,
// then whatever the picker chooses for each cell.
class TilePicker : public Cascader::INewTilePicker {
public:
    void SetPreDefinedTiles(std::shared_ptr<RingBuffer<Descriptor>> tiles) override;
    void GetNewTileTypes(const GenericList<Cell*>& cells, const GenericList<Cell*>& sources, SpawnType spawnType,
                         GenericList<Descriptor>& types) override;

protected:
    TilePicker(GridControl& gridControl, bool canGenerateMatches);
    virtual Descriptor PickTile(Cell* cell, const Cell* source, SpawnType spawnType) = 0;

    GridObjectFactory& m_factory;

private:
    bool HasPreDefinedTiles() const { return m_preDefinedTiles && m_preDefinedTiles->Count() > 0; }
    Descriptor GetPreDefinedTile();

    GridControl& m_gridControl;
    const bool m_canGenerateMatches;
    std::shared_ptr<RingBuffer<Descriptor>> m_preDefinedTiles;
};

// Plain weighted choice.
class RandomTilePicker final : public TilePicker {
public:
    explicit RandomTilePicker(GridControl& gridControl) : TilePicker(gridControl, true) {}

private:
    Descriptor PickTile(Cell* cell, const Cell* source, SpawnType spawnType) override;
};

// Types that make no match where they land, as long as there are any.
class CascadeLimitingTilePicker final : public TilePicker {
public:
    explicit CascadeLimitingTilePicker(GridControl& gridControl) : TilePicker(gridControl, false) {}

private:
    Descriptor PickTile(Cell* cell, const Cell* source, SpawnType spawnType) override;
};

} // namespace Core::GameShared
