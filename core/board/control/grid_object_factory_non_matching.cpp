/*
 * Finds the tiles and colours that can enter a cell without completing a match there. Candidates
 * are gathered first, from the source's spawner or from a tile group, and then filtered by
 * Surroundings, which compares the neighbours with fixed patterns and remembers what they rule
 * out. Patterns for complete matches are applied strictly, those for matches one swap away only
 * while some candidate survives. The list methods leave the random source and the bookings alone;
 * GetNonMatchingTileType draws from what remains and books the result.
 */
#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/rules/gamelogic.h"

#include <algorithm>
#include <array>
#include <span>

namespace Core::GameShared {

namespace {

// Two or three places around a cell. When their tiles match each other, a tile like the first two of them must not
// come into the cell.
struct Pattern {
    Point first;
    Point second;
    Point third;

    constexpr Pattern() = default;
    // Repeats the second place as the third, so that pairs and triples go through the same check;
    // for a pair the last comparison is of a tile with itself.
    constexpr Pattern(Point first, Point second) : Pattern(first, second, second) {}
    constexpr Pattern(Point first, Point second, Point third) : first(first), second(second), third(third) {}
};

// A line of three or a square would be complete.
constexpr std::array Matches = {
    Pattern{{-2, 0}, {-1, 0}},         Pattern{{-1, 0}, {1, 0}},        Pattern{{1, 0}, {2, 0}},
    Pattern{{0, -2}, {0, -1}},         Pattern{{0, -1}, {0, 1}},        Pattern{{0, 1}, {0, 2}},
    Pattern{{-1, 1}, {0, 1}, {-1, 0}}, Pattern{{1, 1}, {0, 1}, {1, 0}}, Pattern{{-1, -1}, {0, -1}, {-1, 0}},
    Pattern{{1, -1}, {0, -1}, {1, 0}},
};

// One swap would complete it.
constexpr auto Opportunities = [] {
    // Three corners of a square whose fourth lies beside the cell. For the first one, moving the
    // new tile from {0, 0} to {0, 1} completes the square. All eight are written out, so they are
    // not turned below.
    constexpr std::array Triples = {
        Pattern{{-1, 1}, {-1, 2}, {0, 2}},  Pattern{{-1, -1}, {-1, -2}, {0, -2}}, Pattern{{1, 1}, {1, 2}, {0, 2}},
        Pattern{{1, -1}, {1, -2}, {0, -2}}, Pattern{{-2, 0}, {-2, 1}, {-1, 1}},   Pattern{{-2, 0}, {-2, -1}, {-1, -1}},
        Pattern{{2, 0}, {2, 1}, {1, 1}},    Pattern{{2, 0}, {2, -1}, {1, -1}},
    };
    // Each stands for four: itself and its quarter turns around the cell.
    constexpr std::array Pairs = {
        Pattern{{-1, 1}, {-2, 0}},  Pattern{{-1, 1}, {-2, 1}}, Pattern{{-1, 1}, {-1, 2}}, Pattern{{-1, 1}, {0, 2}},
        Pattern{{-1, 1}, {1, 0}},   Pattern{{-1, 1}, {0, -1}}, Pattern{{-1, 1}, {1, 1}},  Pattern{{-1, 0}, {-2, 1}},
        Pattern{{-1, 0}, {-2, -1}}, Pattern{{-1, 0}, {-3, 0}}, Pattern{{-2, 0}, {-3, 0}},
    };
    // Holds 8 triples and 4 times 11 pairs, 52 patterns in all. The size follows the two lists, so
    // a pattern can be added without changing it.
    std::array<Pattern, Triples.size() + 4 * Pairs.size()> all;
    auto next = std::copy(Triples.begin(), Triples.end(), all.begin());
    for (Pattern pair : Pairs) {
        for (int turns = 0; turns < 4; ++turns) {
            *next++ = pair;
            // A quarter turn maps {x, y} to {y, -x}: {-1, 1} becomes {1, 1}, then {1, -1}, then
            // {-1, -1}. The two-point constructor sets the third place again from the turned
            // second.
            pair = {{pair.first.y, -pair.first.x}, {pair.second.y, -pair.second.x}};
        }
    }
    return all;
}();

// The colour in which a tile can be matched, now or once its frames are gone.
MatchGroup GroupOf(const TileInstance& tile, bool checkInsideFrames) {
    const GroupedTileType* descriptor = tile.GroupedTile().get();
    // Only a tile with a child in its descriptor is looked into; any other keeps the colour that
    // it shows on the board.
    if (!checkInsideFrames || !descriptor || !descriptor->child) return tile.Group();
    return GridObjectFactory::GroupFromDescriptor(descriptor->GetBottomTile());
}

// What must not come into a cell because of the tiles around it.
class Surroundings {
public:
    Surroundings(const Grid& grid, const Cell& cell, bool checkInsideFrames, const GenericList<Cell*>& cellsToIgnore)
        : m_grid(grid), m_cell(cell), m_checkInsideFrames(checkInsideFrames), m_cellsToIgnore(cellsToIgnore) {}

    // Adds to what earlier calls found, so refusals pile up. Use each pattern set at most once per
    // object, because m_refused has room for exactly that.
    void Refuse(std::span<const Pattern> patterns) {
        for (const Pattern& pattern : patterns) {
            const Neighbor first = At(pattern.first);
            // An empty place or one off the board has no colour, so the pattern is given up before
            // the other places are read.
            if (first.group == MatchGroup::None) continue;
            const Neighbor second = At(pattern.second);
            if (!TileInstance::MatchGroupsMatch(first.group, second.group)) continue;
            if (!TileInstance::MatchGroupsMatch(second.group, At(pattern.third).group)) continue;
            if (m_cellsToIgnore.Contains(first.cell) || m_cellsToIgnore.Contains(second.cell)) continue;
            // Both are recorded, because Refuses compares types as well as colours and two tiles
            // that match may differ in type.
            m_refused[m_count++] = first;
            m_refused[m_count++] = second;
        }
    }

    bool Refuses(const Tile& tile) const {
        for (size_t i = 0; i < m_count; ++i) {
            // A tile of the same type is refused even if its colour does not match.
            if (m_refused[i].type == tile.Type()) return true;
            if (TileInstance::MatchGroupsMatch(m_refused[i].group, tile.Group())) return true;
        }
        return false;
    }

private:
    struct Neighbor {
        Cell* cell;
        TileType type;
        MatchGroup group; // None also where no tile is
    };

    Neighbor At(const Point& offset) const {
        Cell* cell = m_grid.Get(m_cell.Position() + offset);
        // The cell may be null here, for a place off the board; a caller has to look at the group
        // before it uses the cell.
        if (!cell || !cell->Tile()) return {cell, TileType::None, MatchGroup::None};
        return {cell, cell->Tile()->Type(), GroupOf(*cell->Tile(), m_checkInsideFrames)};
    }

    const Grid& m_grid;
    const Cell& m_cell;
    bool m_checkInsideFrames;
    // Only a reference: callers pass a temporary empty list, which lives until the end of the
    // call, so an object of this class must not be kept longer.
    const GenericList<Cell*>& m_cellsToIgnore;
    // Two entries for each pattern, so 2 * (10 + 52) = 124 at most. Entries from m_count on are
    // not initialised and must not be read.
    std::array<Neighbor, 2 * (Matches.size() + Opportunities.size())> m_refused;
    size_t m_count = 0;
};

// Removes what would match in the cell, and then what would nearly match, unless nothing else is left.
template<class T, class TypeOf> void RemoveMatching(GenericList<T>& items, Surroundings surroundings,
                                                    bool avoidMatchOpportunities, const TypeOf& typeOf) {
    // Captures the surroundings by reference, so the same check becomes stricter once the
    // opportunities have been added.
    const auto isAllowed = [&](const T& item) { return !surroundings.Refuses(*typeOf(item)); };
    surroundings.Refuse(Matches);
    items.KeepAll(isAllowed);
    if (!avoidMatchOpportunities || items.IsEmpty()) return;

    surroundings.Refuse(Opportunities);
    // Looks before it removes. If red and blue are left and both would nearly match, both stay,
    // since a near match is better than no tile.
    if (items.FindIndex(isAllowed) >= 0) {
        items.KeepAll(isAllowed);
    } else {
        DebugUtil::Print("Failed to avoid opportunities");
    }
}

} // namespace

void GridObjectFactory::RemoveMatching(AllowedNewTiles& tiles, const Cell& cell, bool avoidMatchOpportunities,
                                       bool checkInsideFrames, const GenericList<Cell*>& cellsToIgnore) const {
    // The qualified name is needed: inside the class, the member of the same name hides the
    // template.
    GameShared::RemoveMatching(tiles, Surroundings(m_grid, cell, checkInsideFrames, cellsToIgnore),
                               avoidMatchOpportunities,
                               [&](const AllowedNewTile* tile) { return GetTile(tile->runtimeGroupedTile->type); });
}

void GridObjectFactory::AddSpawnable(AllowedNewTiles& tiles, const AllowedNewTiles& candidates,
                                     SpawnType spawnType) const {
    // Tiles with probability 0 are added too. They cannot be drawn later, but they do count as
    // candidates while matches are filtered.
    for (const AllowedNewTile* tile : candidates) {
        if (CanSpawn(*tile, spawnType)) tiles.Add(tile);
    }
}

void GridObjectFactory::AddSpawnableFor(AllowedNewTiles& tiles, const Cell& cell, SpawnType spawnType,
                                        const Cell* source) const {
    // Only a cascade with a source uses the spawner. Everything else takes the cell's initial
    // group and checks it as SpawnType::Init, whatever spawn type was passed.
    if (spawnType == SpawnType::Cascade && source) {
        AddValidTilesForSpawner(tiles, source->SpawnerGroup(), spawnType);
    } else {
        AddSpawnable(tiles, GetAllowedNewTilesForGroup(cell.InitTileGroup()), SpawnType::Init);
    }
}

GridObjectFactory::Descriptor GridObjectFactory::GetNonMatchingTileType(const Cell& cell, NonMatchingOptions options,
                                                                        SpawnType spawnType, const Cell* source,
                                                                        const GenericList<TileType>& invalidTileTypes) {
    // While a won level clears itself, a spawner with a single kind of tile would match for ever.
    const bool allowsAnySource = source && m_gamelogic.IsRunningLevelComplete() &&
                                 GetAllValidAllowedNewTilesForSpawner(source->SpawnerGroup(), spawnType).Count() < 2;
    // This shared list keeps its contents between calls, so it has to be cleared before use.
    AllowedNewTiles& tiles = m_candidates;
    tiles.Clear();
    if (allowsAnySource) {
        // Takes the whole level's tiles in place of the spawner's, so that the filter below has
        // something else to choose from.
        AddSpawnable(tiles, m_allAllowedNewTiles, spawnType);
    } else {
        AddSpawnableFor(tiles, cell, spawnType, source);
    }
    RemoveMatching(tiles, cell, options.avoidMatchOpportunities, options.checkInsideFrames, {});
    // Cascade candidates from a source already come from its spawner. When any source is allowed,
    // this filter would remove the very tiles that were added for that purpose.
    if (!allowsAnySource && spawnType != SpawnType::Cascade) {
        tiles.KeepAll([&](const AllowedNewTile* tile) { return IsAllowedTileSource(*tile, source, spawnType); });
    }
    for (const TileType invalid : invalidTileTypes) {
        const int32_t index =
            tiles.FindIndex([&](const AllowedNewTile* tile) { return tile->runtimeGroupedTile->type == invalid; });
        if (index >= 0) tiles.RemoveAt(index);
    }
    // With nothing left there is no draw, and the result is m_noTile, not a null descriptor.
    const AllowedNewTile* drawn = GetRandomWithProbabilities(tiles, m_gamelogic.Random());
    return drawn ? Book(*drawn) : m_noTile;
}

GridObjectFactory::AllowedNewTiles GridObjectFactory::GetNonMatchingTileTypes(const Cell& cell,
                                                                              NonMatchingOptions options,
                                                                              SpawnType spawnType,
                                                                              const Cell* source) const {
    // Without a source there is no spawner to ask, so only an initial fill may leave it out.
    DebugUtil::AssertTrue(source || spawnType == SpawnType::Init);
    AllowedNewTiles tiles;
    AddSpawnableFor(tiles, cell, spawnType, source);
    RemoveMatching(tiles, cell, options.avoidMatchOpportunities, options.checkInsideFrames, {});
    return tiles;
}

GridObjectFactory::AllowedNewTiles
GridObjectFactory::GetNonMatchingInitialTileTypes(const Cell& cell, bool avoidMatchOpportunities,
                                                  bool checkInsideFrames,
                                                  const GenericList<Cell*>& cellsToIgnore) const {
    AllowedNewTiles tiles;
    AddSpawnableFor(tiles, cell, SpawnType::Init, nullptr);
    RemoveMatching(tiles, cell, avoidMatchOpportunities, checkInsideFrames, cellsToIgnore);
    return tiles;
}

GenericList<MatchGroup> GridObjectFactory::GetNonMatchingGroups(const Cell& cell, bool avoidMatchOpportunities) const {
    GenericList<const Tile*> types;
    // Spawn limits are not asked here, so a colour can be returned although its tile could not
    // spawn now.
    for (const AllowedNewTile* tile : m_allAllowedNewTiles) types.Add(GetTile(tile->runtimeGroupedTile->type));
    return NonMatchingGroupsOf(std::move(types), cell, avoidMatchOpportunities);
}

GenericList<MatchGroup> GridObjectFactory::GetNonMatchingGroups(const Cell& cell, bool avoidMatchOpportunities,
                                                                const GenericList<MatchGroup>& groups) const {
    GenericList<const Tile*> types;
    for (const MatchGroup group : groups) {
        const TileType type = TileTypeFromGroup(group);
        // A colour without a tile type, such as MultiColor, is dropped, so asking for that colour
        // alone gives an empty list.
        if (type != TileType::None) types.Add(GetTile(type));
    }
    return NonMatchingGroupsOf(std::move(types), cell, avoidMatchOpportunities);
}

GenericList<MatchGroup> GridObjectFactory::NonMatchingGroupsOf(GenericList<const Tile*> types, const Cell& cell,
                                                               bool avoidMatchOpportunities) const {
    // The list was taken by value and is filtered in place. Frames are not looked into: neighbours
    // count with the colour they show.
    GameShared::RemoveMatching(types, Surroundings(m_grid, cell, false, {}), avoidMatchOpportunities,
                               [](const Tile* type) { return type; });
    GenericList<MatchGroup> groups;
    for (const Tile* type : types) {
        // Types without a colour can pass the filter but have nothing to report. Types that share
        // a colour list it more than once.
        if (type->Group() != MatchGroup::None) groups.Add(type->Group());
    }
    return groups;
}

MatchGroup GridObjectFactory::GetNonMatchingAllowedMatchGroup(const Cell& cell, bool avoidMatchOpportunities,
                                                              bool checkInsideFrames, SpawnType spawnType) {
    // No source is passed on, so the assertion in GetNonMatchingTileTypes holds only for
    // SpawnType::Init.
    AllowedNewTiles tiles = GetNonMatchingTileTypes(
        cell, {.avoidMatchOpportunities = avoidMatchOpportunities, .checkInsideFrames = checkInsideFrames}, spawnType);
    return DrawGroup(tiles);
}

} // namespace Core::GameShared
