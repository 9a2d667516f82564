#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/config/tile_groups.h"
#include "core/board/control/component_factory.h"
#include "core/board/runtime/enum_dictionary.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Core::GameShared {

class Cell;
class GameRandom;
class Gamelogic;
class Grid;
class GridObjectInstance;
class Layer;
class LayerInstance;
class Tile;
class TileInstance;
struct GroupedTileType;
struct LayerObjectConfig;
struct Override;
struct TileObjectConfig;

// Makes and ends every tile and layer of one level, and draws what the random ones are. Draws come from the game's one
// random source, so each operation draws exactly as often as it says.
class GridObjectFactory {
public:
    using Descriptor = std::shared_ptr<const GroupedTileType>;
    // The entries stay in their tile group, whose weights can be tuned.
    using AllowedNewTiles = GenericList<const AllowedNewTile*>;

    GridObjectFactory(Gamelogic& gamelogic, Grid& grid, const std::optional<GenericList<RandomTileGroup>>& tileGroups,
                      const std::optional<GenericList<TileSpawnerGroup>>& spawnerGroups);

    // Starts the groups anew from those of the level. With `addAllMatchables` every group also gets the basic colours
    // that it lacks.
    void InitTileAndSpawnerGroups(bool addAllMatchables);
    GenericList<RandomTileGroup>& TileGroups() { return m_tileGroups; }
    const GenericList<TileSpawnerGroup>& SpawnerGroups() const { return m_spawnerGroups; }
    // Every allowed new tile of every tile group, each kind once.
    const AllowedNewTiles& AllAllowedNewTiles() const { return m_allAllowedNewTiles; }

    // The records of a type. They throw for a type that has none.
    const TileObjectConfig& GetTileConfig(TileType type) const;
    const LayerObjectConfig& GetLayerConfig(LayerType type) const;
    const Tile* GetTile(TileType type) const;

    // None for an index that names no group.
    const RandomTileGroup* GetTileGroup(int32_t index) const;
    const TileSpawnerGroup* GetSpawnerGroup(int32_t index) const;
    // All allowed new tiles for an index that names no group.
    const AllowedNewTiles& GetAllowedNewTilesForGroup(int32_t tileGroup) const;

    static bool IsAllowedTile(SpawnType tileSpawnType, SpawnType requested) {
        return requested == SpawnType::Both || tileSpawnType == SpawnType::Both || tileSpawnType == requested;
    }
    static bool IsBasicMatchable(const Tile& tile);
    // Colours and regular tile types of the same number belong together; None for all others.
    static TileType TileTypeFromGroup(MatchGroup group);
    static MatchGroup GroupFromTileType(TileType type);
    static MatchGroup GroupFromDescriptor(const GroupedTileType& descriptor);

    // The new tile is in no cell yet. A descriptor of a random tile gives any allowed new tile (1 draw).
    TileInstance* CreateTile(const Descriptor& descriptor, const Override* overrides = nullptr);
    TileInstance* CreateTile(TileType type, const Override* overrides = nullptr);
    TileInstance* CreateRandomTile();
    LayerInstance* CreateLayer(LayerType type, const Override* overrides = nullptr);

    // A tile that falls before it is decided what it is.
    TileInstance* CreatePlaceholderTile();
    void FinalizePlaceholderTile(TileInstance* placeholder, const Descriptor& descriptor);

    // The end of an object: its components are disposed, it leaves its cell and its id becomes -1.
    void DisposeTile(TileInstance* tile, bool notify = true);
    void DisposeLayer(LayerInstance* layer, bool notify = true);

    // A weighted draw, booked against the spawn limits. For a refill, the source cell's spawner is drawn from first
    // (1 draw more); where that has nothing, there is no descriptor. One of type None when there is no candidate.
    Descriptor GetRandomNewTileType(SpawnType spawnType, const Cell* source = nullptr);
    // 1 draw, none for an empty list. No tile when all weights are 0.
    static const AllowedNewTile* GetRandomWithProbabilities(const AllowedNewTiles& tiles, GameRandom& random);
    // Asks the spawner group what it gives now: 1 draw if there is such a group.
    const AllowedNewTiles* GetRandomAllowedNewTilesForSpawner(SpawnType spawnType, int32_t spawnerGroup);
    // Everything that the spawner group can give now.
    AllowedNewTiles GetAllValidAllowedNewTilesForSpawner(int32_t spawnerGroup, SpawnType spawnType) const;
    // Does a new tile come from the cell now? Draws as the spawner does, so ask once and only when it matters.
    bool CanCascadeFromCell(const Cell& cell);
    bool EvaluateTileGroupConditions(int32_t tileGroup, SpawnType spawnType) const;
    bool IsAllowedTileSource(const AllowedNewTile& tile, const Cell* source, SpawnType spawnType) const;

    // A colour by the weights of the group, whatever the spawn limits say (1 draw).
    MatchGroup GetRandomAllowedMatchGroup(int32_t tileGroup = -1);
    GenericList<TileType> GetMatchableTileTypes(SpawnType spawnType, int32_t tileGroup, int32_t matchAmount,
                                                bool generatableOnly = false) const;
    GenericList<TileType> GetGeneratableMatchableTileTypes(SpawnType spawnType, int32_t tileGroup,
                                                           int32_t matchAmount) const {
        return GetMatchableTileTypes(spawnType, tileGroup, matchAmount, true);
    }

    // What counts as matching, beyond a line or a square that the tile completes.
    struct NonMatchingOptions {
        bool avoidMatchOpportunities = false; // a match that is a single swap away, as long as there are other tiles
        bool checkInsideFrames = false;       // the tiles that frames hold
    };
    // New tiles that complete no line and no square in the cell.
    Descriptor GetNonMatchingTileType(const Cell& cell, NonMatchingOptions options, SpawnType spawnType,
                                      const Cell* source = nullptr, const GenericList<TileType>& invalidTileTypes = {});
    AllowedNewTiles GetNonMatchingTileTypes(const Cell& cell, NonMatchingOptions options, SpawnType spawnType,
                                            const Cell* source = nullptr) const;
    AllowedNewTiles GetNonMatchingInitialTileTypes(const Cell& cell, bool avoidMatchOpportunities,
                                                   bool checkInsideFrames,
                                                   const GenericList<Cell*>& cellsToIgnore = {}) const;
    // The colours that complete nothing in the cell: of all allowed new tiles, or of those given.
    GenericList<MatchGroup> GetNonMatchingGroups(const Cell& cell, bool avoidMatchOpportunities) const;
    GenericList<MatchGroup> GetNonMatchingGroups(const Cell& cell, bool avoidMatchOpportunities,
                                                 const GenericList<MatchGroup>& groups) const;
    MatchGroup GetNonMatchingAllowedMatchGroup(const Cell& cell, bool avoidMatchOpportunities, bool checkInsideFrames,
                                               SpawnType spawnType);

    // Gives tiles that are limited on the board their place in a fill, before the other cells are drawn: each gets at
    // most one of the cells whose slot is still free.
    void AssignRandomOnScreenLimitedNewTiles(SpawnType spawnType, const GenericList<Cell*>& cells,
                                             const GenericList<Cell*>& sources, GenericList<Descriptor>& slots,
                                             bool canGenerateMatches);

private:
    static AllowedNewTiles PointersTo(const GenericList<AllowedNewTile>& tiles);
    static void AddMissingMatchables(RandomTileGroup& group);
    // Limits and sources know tiles by type and colour alone.
    static bool ContainsAllowedNewTile(const AllowedNewTiles& tiles, const AllowedNewTile& tile);

    template<class T> T* NewInstance();
    void InitializeComponents(GridObjectInstance* object, const GenericList<ComponentConfig>& configs,
                              const GroupedTileType* descriptor, const Override* overrides);
    void DisposeGridObject(GridObjectInstance* object, bool notify);

    bool CanSpawn(const AllowedNewTile& tile, SpawnType spawnType, int32_t amount = 1) const;
    void AddValidTilesForSpawner(AllowedNewTiles& tiles, int32_t spawnerGroup, SpawnType spawnType) const;
    bool EvaluateTileSpawnCondition(const TileSpawnCondition& condition) const;
    int32_t GetObjectiveBoost();
    void UpdateObjectiveTileTypes();
    // 1 draw over the weights that were gathered last: the position drawn, or -1 when all weights are 0.
    int32_t DrawByWeight();
    Descriptor Book(const AllowedNewTile& tile);

    // 1 draw among the tiles with a colour of their own, none without one.
    MatchGroup DrawGroup(const AllowedNewTiles& tiles);

    void AddSpawnable(AllowedNewTiles& tiles, const AllowedNewTiles& candidates, SpawnType spawnType) const;
    void AddSpawnableFor(AllowedNewTiles& tiles, const Cell& cell, SpawnType spawnType, const Cell* source) const;
    void RemoveMatching(AllowedNewTiles& tiles, const Cell& cell, bool avoidMatchOpportunities, bool checkInsideFrames,
                        const GenericList<Cell*>& cellsToIgnore) const;
    GenericList<MatchGroup> NonMatchingGroupsOf(GenericList<const Tile*> types, const Cell& cell,
                                                bool avoidMatchOpportunities) const;

    Gamelogic& m_gamelogic;
    Grid& m_grid;
    ComponentFactory m_componentFactory;
    SortedEnumDictionary<TileType, const TileObjectConfig*> m_tileConfigs;
    SortedEnumDictionary<LayerType, const LayerObjectConfig*> m_layerConfigs;
    EnumDictionary<TileType, const Tile*> m_tileTypes; // all but the placeholder
    EnumDictionary<LayerType, const Layer*> m_layerTypes;
    const Tile* m_placeholderTile = nullptr;
    const std::optional<GenericList<RandomTileGroup>>& m_originalTileGroups;
    const std::optional<GenericList<TileSpawnerGroup>>& m_originalSpawnerGroups;
    GenericList<RandomTileGroup> m_tileGroups;
    GenericList<TileSpawnerGroup> m_spawnerGroups;
    GenericList<AllowedNewTiles> m_tilesOfTileGroups;    // the tiles of each group
    GenericList<AllowedNewTiles> m_tilesOfSpawnerGroups; // the own tiles of each spawner
    AllowedNewTiles m_allAllowedNewTiles;
    GenericList<TileType> m_objectiveTileTypes; // of the objectives still open
    const Descriptor m_noTile = std::make_shared<const GroupedTileType>();

    // Refills draw for every new tile, so what a draw gathers is kept here instead of being allocated anew.
    GenericList<int32_t> m_weights;
    AllowedNewTiles m_candidates;
};

} // namespace Core::GameShared
