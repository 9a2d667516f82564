/*
 * Decides what a new tile becomes, by weighted draws held within spawn limits, spawner rules and
 * spawn conditions. A refill takes two steps: the source cell's spawner yields a list of tiles,
 * then one tile is drawn from that list. Both steps gather their weights in the shared m_weights,
 * so the first has to be finished before the second starts to fill it. Book reports a chosen tile
 * to the grid control, which CanSpawn consults, so checks made before and after a booking can
 * differ. The const methods answer questions without drawing or booking.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/objective.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/grid_object.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/board/runtime/game_random.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

namespace Core::GameShared {

namespace {

using Condition = TileSpawnCondition;

// The current count stands on the left: LowerThan with a value of 5 holds for 4 but not for 5.
bool Compare(int64_t number, Condition::ComparisonOperation operation, int32_t value) {
    switch (operation) {
    case Condition::ComparisonOperation::LowerThan:
        return number < value;
    case Condition::ComparisonOperation::LowerThanOrEqual:
        return number <= value;
    case Condition::ComparisonOperation::EqualTo:
        return number == value;
    case Condition::ComparisonOperation::HigherThanOrEqual:
        return number >= value;
    case Condition::ComparisonOperation::HigherThan:
        return number > value;
    }
    // Reached when the operation matches none of the cases above, so a new operation throws until
    // it gets a case.
    throw Exception("Operation not implemented");
}

} // namespace

TileType GridObjectFactory::TileTypeFromGroup(MatchGroup group) {
    // The cast keeps the number, so MultiColor has to be caught first or it would turn into
    // whatever type shares its number.
    return group == MatchGroup::MultiColor ? TileType::None : static_cast<TileType>(group);
}

MatchGroup GridObjectFactory::GroupFromTileType(TileType type) {
    // The cast is made only for types that ShouldIgnoreGroup accepts; the number of another type
    // is no colour.
    return Tile::ShouldIgnoreGroup(type) ? static_cast<MatchGroup>(type) : MatchGroup::None;
}

MatchGroup GridObjectFactory::GroupFromDescriptor(const GroupedTileType& descriptor) {
    // A group set on the descriptor wins over the colour that its type implies.
    return descriptor.group != MatchGroup::None ? descriptor.group : GroupFromTileType(descriptor.type);
}

bool GridObjectFactory::ContainsAllowedNewTile(const AllowedNewTiles& tiles, const AllowedNewTile& tile) {
    const GroupedTileType& wanted = *tile.runtimeGroupedTile;
    return tiles.FindIndex([&](const AllowedNewTile* other) {
        return other->runtimeGroupedTile->type == wanted.type && other->runtimeGroupedTile->group == wanted.group;
    }) >= 0;
}

bool GridObjectFactory::CanSpawn(const AllowedNewTile& tile, SpawnType spawnType, int32_t amount) const {
    return IsAllowedTile(tile.spawnType, spawnType) &&
           m_gamelogic.GridControl().CanSpawnTile(*tile.runtimeGroupedTile, amount);
}

GridObjectFactory::Descriptor GridObjectFactory::Book(const AllowedNewTile& tile) {
    // Call this once for a tile that is really given out: the booking is made here, before any
    // tile instance exists.
    m_gamelogic.GridControl().TileAdded(*tile.runtimeGroupedTile);
    return tile.runtimeGroupedTile;
}

// Weighted draws

int32_t GridObjectFactory::DrawByWeight() {
    // Subtracts weight after weight from the drawn number until it falls below 0. With weights 3,
    // 0, 2 the sum is 5; a drawn 3 becomes 0, stays 0, then becomes -2, which gives position 2. A
    // weight of 0 cannot turn the number negative, so its position is never chosen.
    int32_t sum = 0;
    for (const int32_t weight : m_weights) sum += weight;
    // Drawn even when the sum is 0, so that the number of draws does not depend on the weights.
    int32_t drawn = m_gamelogic.Random().Range(0, sum);
    for (int32_t i = 0; i < m_weights.Count(); ++i) {
        drawn -= m_weights[i];
        if (drawn < 0) return i;
    }
    return -1;
}

const AllowedNewTile* GridObjectFactory::GetRandomWithProbabilities(const AllowedNewTiles& tiles, GameRandom& random) {
    // Returns before the draw, so an empty list leaves the random source untouched, unlike a list
    // whose weights are all 0.
    if (tiles.IsEmpty()) return nullptr;
    int32_t sum = 0;
    for (const AllowedNewTile* tile : tiles) sum += tile->probability;
    int32_t drawn = random.Range(0, sum);
    for (const AllowedNewTile* tile : tiles) {
        drawn -= tile->probability;
        if (drawn < 0) return tile;
    }
    return nullptr;
}

GridObjectFactory::Descriptor GridObjectFactory::GetRandomNewTileType(SpawnType spawnType, const Cell* source) {
    const AllowedNewTiles* tiles = &m_allAllowedNewTiles;
    if (spawnType != SpawnType::Init) {
        DebugUtil::AssertTrue(source != nullptr, "A refill needs the cell that new tiles come from");
        tiles = GetRandomAllowedNewTilesForSpawner(spawnType, source->SpawnerGroup());
        // A null descriptor says that the spawner gives nothing now; m_noTile below says that
        // there was a list but no tile in it could be chosen.
        if (!tiles) return nullptr;
    } else if (source) {
        tiles = &GetAllowedNewTilesForGroup(source->InitTileGroup());
    }
    if (tiles->IsEmpty()) return m_noTile;

    // Has to come before the loop, because it also refreshes m_objectiveTileTypes, which the loop
    // reads when the boost is above 0.
    const int32_t boost = GetObjectiveBoost();
    m_weights.Clear();
    for (const AllowedNewTile* tile : *tiles) {
        int32_t weight = 0;
        // What the spawner has just given is allowed there.
        const bool isAllowed = spawnType != SpawnType::Init || IsAllowedTileSource(*tile, source, spawnType);
        if (isAllowed && CanSpawn(*tile, spawnType)) {
            weight = tile->probability;
            // The boost is added, not multiplied: with a boost of 5, a probability of 10 becomes
            // 15 and one of 0 becomes 5.
            if (boost > 0 && m_objectiveTileTypes.Contains(tile->runtimeGroupedTile->type)) weight += boost;
        }
        // Refused tiles are added with weight 0 instead of being skipped, so that a position in
        // m_weights is also the position in the list.
        m_weights.Add(weight);
    }
    const int32_t drawn = DrawByWeight();
    return drawn < 0 ? m_noTile : Book(*(*tiles)[drawn]);
}

MatchGroup GridObjectFactory::GetRandomAllowedMatchGroup(int32_t tileGroup) {
    return DrawGroup(GetAllowedNewTilesForGroup(tileGroup));
}

MatchGroup GridObjectFactory::DrawGroup(const AllowedNewTiles& tiles) {
    // Filters by kind only and does not ask CanSpawn; nothing is booked either, as the result is a
    // colour and not a tile.
    const AllowedNewTiles colored = tiles.FindAll(
        [&](const AllowedNewTile* tile) { return IsBasicMatchable(*GetTile(tile->runtimeGroupedTile->type)); });
    const AllowedNewTile* drawn = GetRandomWithProbabilities(colored, m_gamelogic.Random());
    return drawn ? GetTile(drawn->runtimeGroupedTile->type)->Group() : MatchGroup::None;
}

GenericList<TileType> GridObjectFactory::GetMatchableTileTypes(SpawnType spawnType, int32_t tileGroup,
                                                               int32_t matchAmount, bool generatableOnly) const {
    GenericList<TileType> types;
    for (const AllowedNewTile* tile : GetAllowedNewTilesForGroup(tileGroup)) {
        const Tile& type = *GetTile(tile->runtimeGroupedTile->type);
        if (!type.CanBeMatched() || (generatableOnly && !type.CanGenerateMatch())) continue;
        // The grid control is asked about the whole match at once, not about a single tile.
        if (CanSpawn(*tile, spawnType, matchAmount)) types.Add(type.Type());
    }
    return types;
}

// Spawners

const GridObjectFactory::AllowedNewTiles* GridObjectFactory::GetRandomAllowedNewTilesForSpawner(SpawnType spawnType,
                                                                                                int32_t spawnerGroup) {
    DebugUtil::AssertTrue(spawnerGroup >= 0, "Spawner group undefined");
    const TileSpawnerGroup* spawner = GetSpawnerGroup(spawnerGroup);
    if (!spawner) return nullptr;

    // Overwrites m_weights, so a caller must gather its own weights after this call. Groups come
    // first and the spawner's own tiles after them: with 2 groups and 3 own tiles, positions 0 and
    // 1 are groups and 2 to 4 are own tiles.
    m_weights.Clear();
    for (const AllowedRandomTileGroup& entry : spawner->tileGroups) {
        m_weights.Add(EvaluateTileGroupConditions(entry.group, spawnType) ? entry.weight : 0);
    }
    for (const AllowedNewTile& tile : spawner->tiles) {
        m_weights.Add(CanSpawn(tile, spawnType) ? tile.probability : 0);
    }
    const int32_t drawn = DrawByWeight();
    if (drawn < 0) return nullptr;
    // Any of the spawner's own tiles stands for all of them.
    if (drawn >= spawner->tileGroups.Count()) return &m_tilesOfSpawnerGroups[spawnerGroup];
    // A group that does not exist got weight 0 above and cannot be drawn, so the fallback to all
    // allowed tiles is not used here.
    return &GetAllowedNewTilesForGroup(spawner->tileGroups[drawn].group);
}

GridObjectFactory::AllowedNewTiles GridObjectFactory::GetAllValidAllowedNewTilesForSpawner(int32_t spawnerGroup,
                                                                                           SpawnType spawnType) const {
    AllowedNewTiles tiles;
    AddValidTilesForSpawner(tiles, spawnerGroup, spawnType);
    return tiles;
}

void GridObjectFactory::AddValidTilesForSpawner(AllowedNewTiles& tiles, int32_t spawnerGroup,
                                                SpawnType spawnType) const {
    const TileSpawnerGroup* spawner = GetSpawnerGroup(spawnerGroup);
    if (!spawner) return;
    const auto addValid = [&](const AllowedNewTiles& candidates) {
        for (const AllowedNewTile* tile : candidates) {
            // The list is not checked for duplicates: a kind offered by two groups is added twice,
            // and each entry brings its own probability to a later draw.
            if (tile->probability > 0 && CanSpawn(*tile, spawnType)) tiles.Add(tile);
        }
    };
    for (const AllowedRandomTileGroup& entry : spawner->tileGroups) {
        // The weight of a group only decides whether its tiles are added; it does not change their
        // probabilities.
        if (entry.weight > 0 && EvaluateTileGroupConditions(entry.group, spawnType)) {
            addValid(GetAllowedNewTilesForGroup(entry.group));
        }
    }
    addValid(m_tilesOfSpawnerGroups[spawnerGroup]);
}

bool GridObjectFactory::CanCascadeFromCell(const Cell& cell) {
    // Answers without a draw, and keeps a negative group away from the assertion in the spawner
    // draw.
    if (cell.SpawnerGroup() < 0) return false;
    const AllowedNewTiles* tiles = GetRandomAllowedNewTilesForSpawner(SpawnType::Cascade, cell.SpawnerGroup());
    return tiles && !tiles->IsEmpty();
}

bool GridObjectFactory::IsAllowedTileSource(const AllowedNewTile& tile, const Cell* source, SpawnType spawnType) const {
    const TileSpawnerGroup* spawner = source ? GetSpawnerGroup(source->SpawnerGroup()) : nullptr;
    // Without a spawner there is no restriction. A spawner that was found implies a source, so the
    // dereference after it is valid.
    if (!spawner || ContainsAllowedNewTile(m_tilesOfSpawnerGroups[source->SpawnerGroup()], tile)) return true;
    return spawner->tileGroups.FindIndex([&](const AllowedRandomTileGroup& entry) {
        // The group must exist before its number is used as an index. The weight of the entry
        // plays no part here.
        return GetTileGroup(entry.group) && ContainsAllowedNewTile(m_tilesOfTileGroups[entry.group], tile) &&
               EvaluateTileGroupConditions(entry.group, spawnType);
    }) >= 0;
}

bool GridObjectFactory::EvaluateTileGroupConditions(int32_t tileGroup, SpawnType spawnType) const {
    const RandomTileGroup* group = GetTileGroup(tileGroup);
    if (!group) return false;
    // A group with no tile that can spawn fails whatever its conditions say.
    if (group->tiles.FindIndex([&](const AllowedNewTile& tile) { return CanSpawn(tile, spawnType); }) < 0) return false;
    if (!group->conditions || group->conditions->conditions.IsEmpty()) return true;

    const GenericList<Condition>& conditions = group->conditions->conditions;
    const bool isOr = group->conditions->operation == TileSpawnConditions::BooleanOperation::Or;
    bool result = EvaluateTileSpawnCondition(conditions[0]);
    for (int32_t i = 1; i < conditions.Count(); ++i) {
        const bool next = EvaluateTileSpawnCondition(conditions[i]);
        result = isOr ? result || next : result && next;
        // The result is settled once it is true for Or, or false for And. With And over true,
        // false, true the third condition is not evaluated.
        if (result == isOr) break;
    }
    return result;
}

bool GridObjectFactory::EvaluateTileSpawnCondition(const Condition& condition) const {
    switch (condition.type) {
    case Condition::Type::TileCount:
        return Compare(m_gamelogic.GridControl().GetTileCount(condition.tileType), condition.operation,
                       condition.value);
    case Condition::Type::LayerCount:
        return Compare(m_grid.CountLayers(condition.layerType), condition.operation, condition.value);
    case Condition::Type::MoveCount:
        return Compare(m_gamelogic.MovesLeft(), condition.operation, condition.value);
    }
    throw Exception("Condition type not implemented");
}

// Objectives that are nearly done come a little faster.

int32_t GridObjectFactory::GetObjectiveBoost() {
    const std::optional<LevelObjectiveBoost>& boost = m_gamelogic.LevelConfiguration().objectiveBoost;
    // This return leaves m_objectiveTileTypes as it was, so the list may be stale whenever the
    // boost is 0.
    if (!boost || !m_gamelogic.HasInitializedEndConditions()) return 0;
    UpdateObjectiveTileTypes();
    // With a threshold of 2, a count of 3 gives no boost, while 2 or fewer gives the full amount.
    return boost->threshold >= m_gamelogic.CountObjectives(true) ? boost->amount : 0;
}

void GridObjectFactory::UpdateObjectiveTileTypes() {
    m_objectiveTileTypes.Clear();
    for (const Objective& objective : m_gamelogic.Objectives()) {
        const TileType type = Objective::TileFromObjective(objective.type);
        const ObjectiveStatus* status = m_gamelogic.GetObjectiveStatus(objective.type);
        // Objectives without a tile type or a status are left out, as are those that have reached
        // their target.
        if (type != TileType::None && status && status->current < status->target) m_objectiveTileTypes.Add(type);
    }
}

void GridObjectFactory::AssignRandomOnScreenLimitedNewTiles(SpawnType spawnType, const GenericList<Cell*>& cells,
                                                            const GenericList<Cell*>& sources,
                                                            GenericList<Descriptor>& slots, bool canGenerateMatches) {
    for (int32_t group = 0; group < m_tileGroups.Count(); ++group) {
        for (const AllowedNewTile& tile : m_tileGroups[group].tiles) {
            // Checked anew for each tile, so bookings made earlier in this call count against the
            // limits.
            if (tile.onGridLimit <= 0 || !CanSpawn(tile, spawnType)) continue;
            const GroupedTileType& descriptor = *tile.runtimeGroupedTile;
            const MatchGroup color = GroupFromDescriptor(descriptor);
            const bool mustNotMatch = !canGenerateMatches && GetTile(descriptor.type)->CanBeMatched();

            GenericList<int32_t> candidates;
            for (int32_t i = 0; i < cells.Count(); ++i) {
                if (slots[i] || sources[i]->SpawnerGroup() != group) continue;
                if (!IsAllowedTileSource(tile, sources[i], spawnType)) continue;
                // An empty answer means that the tile's colour would complete a match in this
                // cell.
                if (mustNotMatch && GetNonMatchingGroups(*cells[i], false, {color}).IsEmpty()) continue;
                candidates.Add(i);
            }
            if (candidates.IsEmpty()) continue;
            // The draw happens only when a cell is left, and it picks among cells evenly, whatever
            // the tile's probability.
            const int32_t chosen = candidates[m_gamelogic.Random().Range(0, candidates.Count())];
            slots[chosen] = Book(tile);
            // The cell must already hold a tile. Its colour is set at once, so that later match
            // checks on neighbouring cells take it into account.
            cells[chosen]->Tile()->SetGroup(descriptor.group);
        }
    }
}

} // namespace Core::GameShared
