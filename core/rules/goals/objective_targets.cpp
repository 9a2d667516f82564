/*
 * Works out how much an objective asks for. Objectives that stand for a tile are counted on the
 * running board or from the level file, other layers from the file alone, and a carpet by the
 * cells it can still cover. The three AutoCountObjectives overloads end in the last one, which
 * picks the source and writes objective.target. A TargetCounter there walks the sub-grids and
 * resolves their descriptors through the level's type tables. CountSpreadObjectives does the
 * carpet's sum on a live grid instead.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/runtime/bounded_math.h"
#include "core/mechanics/terrain/conveyor_belt_control.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

#include <algorithm>

namespace Core::GameShared {

namespace {

// Counts from the level file what an objective can find on its boards.
class TargetCounter {
public:
    TargetCounter(const LevelConfiguration& level, const StaticConfiguration& staticConfig)
        : m_level(level), m_staticConfig(staticConfig) {}

    // Adds the tiles placed on the boards to those that the random tile groups promise to spawn.
    int32_t CountTiles(TileType counted) const {
        int32_t count = 0;
        for (const SubGrid& subGrid : m_level.subGrids) {
            if (subGrid.grid) count = BoundedSum(count, CountTiles(*subGrid.grid, counted));
        }
        if (!m_level.tileGroups) return count;
        for (const RandomTileGroup& group : *m_level.tileGroups) {
            for (const AllowedNewTile& spawned : group.tiles) {
                if (!Holds(spawned.tile, counted)) continue;
                // A negative initialMin counts as 0, so it can't lower the total.
                count = BoundedSum(count, std::max(spawned.initialMin, 0));
                // A positive limit replaces the running count, board tiles included, instead of
                // adding to it: 5 on the boards and an initialMin of 2 make 7, then a totalLimit
                // of 10 makes it 10.
                if (spawned.totalLimit > 0) count = spawned.totalLimit;
            }
        }
        return count;
    }

    int32_t CountLayers(LayerType counted) const {
        int32_t count = 0;
        for (const SubGrid& subGrid : m_level.subGrids) {
            if (subGrid.grid) count = BoundedSum(count, CountLayers(*subGrid.grid, counted));
        }
        return count;
    }

    // The cells that a layer of this type has yet to reach.
    int32_t CountSpread(LayerType counted) const {
        int32_t count = 0;
        for (const SubGrid& subGrid : m_level.subGrids) {
            if (subGrid.grid) count = BoundedSum(count, CountSpread(subGrid, counted));
        }
        return count;
    }

private:
    // Answers null for a type without a configuration, so callers must check. The pointer leads
    // into the list itself and is good only as long as that list is unchanged.
    template<class Config, class Type> static const Config* Find(const GenericList<Config>& configs, Type type) {
        const int32_t index = configs.FindIndex([type](const Config& config) { return config.type == type; });
        return index < 0 ? nullptr : &configs[index];
    }

    // An alias of 0 means none is set, and the object then counts as its own type.
    template<class Config> static auto AliasOf(const Config& config) {
        return static_cast<int32_t>(config.objectiveAlias) == 0 ? config.type : config.objectiveAlias;
    }

    // Compares the plain type, without the alias that the board counts go by.
    static bool Holds(const CompositeGroupedTileType& composite, TileType type) {
        return composite.tiles.FindIndex([type](const GroupedTileType& tile) { return tile.type == type; }) >= 0;
    }

    int32_t CountTiles(const GridLayout& layout, TileType counted) const {
        int32_t count = 0;
        // Each cell stores an index into the level's tileTypes, and one entry there can hold
        // several tiles, which are counted one by one.
        for (const int32_t descriptor : layout.tiles) {
            for (const GroupedTileType& tile : m_level.tileTypes[descriptor].tiles) {
                const TileObjectConfig* config = Find(m_staticConfig.tiles, tile.type);
                if (tile.type == TileType::None || !config || AliasOf(*config) != counted) continue;
                // Where damage is the objective, a tile with 3 hit points counts 3, otherwise 1.
                count = BoundedSum(count, config->damageIsObjectiveValue ? tile.hp : 1);
            }
        }
        return count;
    }

    int32_t CountLayers(const GridLayout& layout, LayerType counted) const {
        int32_t count = 0;
        ForEachLayer(layout, [&](LayerType type) {
            const LayerObjectConfig* config = Find(m_staticConfig.layers, type);
            // Each layer adds its configured objectiveValue, so a single layer can count more than
            // once.
            if (type != LayerType::None && config && AliasOf(*config) == counted)
                count = BoundedSum(count, config->objectiveValue);
        });
        return count;
    }

    int32_t CountSpread(const SubGrid& subGrid, LayerType counted) const {
        int32_t count = 0;
        for (int32_t i = 0; i < subGrid.grid->tiles.Count(); ++i) {
            // The list runs row by row from the top, while y grows upwards. With width 9 and
            // height 9, index 10 becomes x 1, y 7.
            const Point cell(i % m_level.width, m_level.height - 1 - i / m_level.width);
            // A belt keeps its cell out of the total, as in CountSpreadObjectives.
            if (HasBelt(subGrid, cell)) continue;
            const GenericList<GroupedTileType>& tiles = m_level.tileTypes[subGrid.grid->tiles[i]].tiles;
            // Only the first tile of the cell decides; a cell with no tiles adds nothing.
            if (!tiles.IsEmpty()) count = BoundedSum(count, CountSpreadOver(tiles[0]));
        }
        // Layers already lying there need no spreading, so each takes one off. Doubler layers
        // count as covered too.
        ForEachLayer(*subGrid.grid, [&](LayerType type) {
            if (type == counted || type == LayerType::Doubler) count = BoundedDifference(count, 1);
        });
        // Layers on cells that were left out above are subtracted as well, which could push the
        // count below zero.
        return std::max(count, 0);
    }

    // The cells below a tile that the layer reaches, now or once the tile is gone.
    int32_t CountSpreadOver(const GroupedTileType& tile) const {
        // A larger tile is counted with its whole area at once, so a Reference adds nothing of its
        // own.
        if (!Cell::TileTypeToExists(&tile, false) || tile.type == TileType::Reference) return 0;
        const TileObjectConfig* config = Find(m_staticConfig.tiles, tile.type);
        if (!config) return 0;
        // Being damageable is not enough: a tile that takes zero damage stays, unless it has one
        // of the two path components.
        const bool canGo = config->canBeDamaged &&
                           (!config->takesZeroDamage || config->HasComponent(ComponentType::ShrinkingTilePath) ||
                            config->HasComponent(ComponentType::TilePathBlock));
        const bool isReached = tile.type == TileType::Empty || config->canCascade || canGo;
        // A 2 by 2 tile that can cascade counts 4, a fixed one that can't be damaged 0.
        return isReached ? BoundedProduct(config->width, config->height) : 0;
    }

    static bool HasBelt(const SubGrid& subGrid, const Point& cell) {
        for (const ConveyorBelt& belt : subGrid.conveyorBelts) {
            for (const ConveyorBelt::FlowTile& tile : belt.flowTiles) {
                if (Point(tile.x, tile.y) == cell) return true;
            }
        }
        return false;
    }

    // Visits every entry of every stack, so a type that lies in several cells is visited once for
    // each.
    template<class Visit> void ForEachLayer(const GridLayout& layout, Visit visit) const {
        for (const LayerStack& stack : layout.layerStacks) {
            for (const int32_t layer : stack) visit(m_level.layerTypes[layer]);
        }
    }

    // Both are held by reference, so a counter must not outlive the configurations it was made
    // from.
    const LevelConfiguration& m_level;
    const StaticConfiguration& m_staticConfig;
};

} // namespace

void EndConditionGroup::AutoCountObjectives(Gamelogic& gamelogic, Objective& objective) {
    AutoCountObjectives(&gamelogic, objective, gamelogic.LevelConfiguration(), gamelogic.StaticConfiguration());
}

// Needs no running game: the null gamelogic sends tile objectives to the level file, whatever
// their autoCountType.
void EndConditionGroup::AutoCountObjectives(Objective& objective, const LevelConfiguration& level,
                                            const StaticConfiguration& staticConfig) {
    AutoCountObjectives(nullptr, objective, level, staticConfig);
}

// Tiles are tried before layers. An objective that stands for neither keeps the target it had.
void EndConditionGroup::AutoCountObjectives(Gamelogic* gamelogic, Objective& objective, const LevelConfiguration& level,
                                            const StaticConfiguration& staticConfig) {
    const TargetCounter counter(level, staticConfig);
    const TileType tile = Objective::TileFromObjective(objective.type);
    const LayerType layer = Objective::LayerFromObjective(objective.type);
    if (tile != TileType::None && gamelogic && objective.autoCountType != AutoCountType::LevelFile) {
        const Grid& grid = gamelogic->GridControl().Grid();
        const bool isKnown = objective.autoCountType == AutoCountType::Runtime;
        // Runtime counts all rows of the grid as it is now. Remaining types other than LevelFile
        // start from 0.
        objective.target = isKnown ? grid.CountObjectiveTiles(tile, true, gamelogic, 0, grid.Height() - 1) : 0;
    } else if (tile != TileType::None) {
        objective.target = counter.CountTiles(tile);
    } else if (layer == LayerType::Carpet) {
        objective.target = counter.CountSpread(layer);
    } else if (layer != LayerType::None) {
        objective.target = counter.CountLayers(layer);
    }
}

int32_t EndConditionGroup::CountSpreadObjectives(Gamelogic& gamelogic, const Grid& grid, LayerType layerType) {
    int32_t count = 0;
    for (int32_t i = 0; i < grid.Width() * grid.Height(); ++i) {
        const Cell* cell = grid.Get(i);
        if (!cell || !cell->Exists() || cell->GetLayerInstanceByObjectiveAlias(layerType)) continue;
        if (!gamelogic.GridControl().ConveyorBeltControl().HasBelt(*cell)) ++count;
    }
    return count;
}

} // namespace Core::GameShared
