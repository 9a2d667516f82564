/*
 * Gives the refill of the board two interchangeable ways to choose the types of new tiles, both
 * behind Cascader::INewTilePicker. Code that holds the interface can switch between them, because
 * each is built from the same factory and takes its predefined tiles through the same call.
 */
#pragma once

#include "core/rules/cascader.h"

namespace Core::GameShared {

// Plain weighted random refill.
class RandomTilePicker final : public Cascader::INewTilePicker {
public:
    explicit RandomTilePicker(GridObjectFactory& factory) : m_factory(factory) {}

    void SetPreDefinedTiles(std::shared_ptr<RingBuffer<std::shared_ptr<const GroupedTileType>>> tiles) override;
    GenericList<std::shared_ptr<const GroupedTileType>> GetNewTileTypes(Grid& grid, const GenericList<Cell*>& cells,
                                                                        const GenericList<Cell*>& sources,
                                                                        SpawnType spawnType,
                                                                        Gamelogic& gamelogic) override;

private:
    // Held by reference, so the factory has to outlive the picker.
    GridObjectFactory& m_factory;
    // Null until a buffer is handed over, so its use needs a check. Shared ownership keeps the
    // buffer alive even if the giver lets go of it.
    std::shared_ptr<RingBuffer<std::shared_ptr<const GroupedTileType>>> m_preDefinedTiles;
};

// Refill with types that make no match where they land, as long as there are any.
class CascadeLimitingTilePicker final : public Cascader::INewTilePicker {
public:
    explicit CascadeLimitingTilePicker(GridObjectFactory& factory) : m_factory(factory) {}

    void SetPreDefinedTiles(std::shared_ptr<RingBuffer<std::shared_ptr<const GroupedTileType>>> tiles) override;
    GenericList<std::shared_ptr<const GroupedTileType>> GetNewTileTypes(Grid& grid, const GenericList<Cell*>& cells,
                                                                        const GenericList<Cell*>& sources,
                                                                        SpawnType spawnType,
                                                                        Gamelogic& gamelogic) override;

private:
    GridObjectFactory& m_factory;
    // Independent of the other picker's buffer, unless both are given the same pointer.
    std::shared_ptr<RingBuffer<std::shared_ptr<const GroupedTileType>>> m_preDefinedTiles;
};

} // namespace Core::GameShared
