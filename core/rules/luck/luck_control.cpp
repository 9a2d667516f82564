/*
 * Steers random tiles on three paths: refills, new boards and shuffles. For refills, game events
 * switch between two tile pickers, and a count of collected tiles decides when. For boards and
 * shuffles the match opportunity generator plants its tiles first, and the cells left over then
 * get tiles that avoid matches; the order matters because planting needs empty cells. The type
 * lists behind goal and non-goal matches are built once, on construction. Draws share the game's
 * random source, so adding, dropping or reordering one changes the results of those after it.
 */
#include "core/rules/luck/luck_control.h"

#include "core/board/config/level_configuration.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/weighted_draw.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"
#include "core/rules/luck/shuffle_helper.h"

#include <algorithm>

namespace Core::GameShared {

namespace {

constexpr GameEventType ObservedEvents[] = {GameEventType::MoveStarted, GameEventType::PowerUpActivated,
                                            GameEventType::MatchCollected, GameEventType::LevelCompleted};

// One draw. No entry when there is none or all weights are 0.
template<class Entry> const Entry* DrawEntry(const GenericList<Entry>& entries, GameRandom& random) {
    // The answer points into the list passed in, so it must not be kept longer than that list.
    const int32_t index = DrawByWeight(entries, random, [](const Entry& entry) { return entry.probability; });
    return index >= 0 ? &entries[index] : nullptr;
}

} // namespace

// Members are built in the order of their declaration, so the factory and random references must
// stay declared before m_matchOpportunityGenerator, which receives them. It also receives `*this`
// while the type lists are still empty, so it must not ask for types while being built.
LuckControl::LuckControl(const LuckConfiguration& config, Gamelogic& gamelogic, GridControl& gridControl)
    : m_config(config), m_gamelogic(gamelogic), m_gridControl(gridControl),
      m_tileFactory(gridControl.GridObjectFactory()), m_random(gamelogic.Random()), m_randomTilePicker(gridControl),
      m_cascadeLimitingTilePicker(gridControl),
      m_matchOpportunityGenerator(*this, gridControl.Grid(), m_tileFactory, m_random),
      m_yMax(gridControl.Grid().Height() - 1) {
    InitObjectTypeLists();
    for (const GameEventType type : ObservedEvents) m_gamelogic.EventManager().RegisterEventCallback(type, this);
}

// Must run while the event manager still exists and before this object goes, since no destructor
// unregisters it.
void LuckControl::Dispose() {
    for (const GameEventType type : ObservedEvents) m_gamelogic.EventManager().UnregisterEventCallback(type, this);
}

// Sorts the level's objectives into what a match can collect directly and what it can only hit
// from beside. A goal tile that can be matched but cannot generate a match lands in neither tile
// list.
void LuckControl::InitObjectTypeLists() {
    const auto canPlant = [](const Tile& tile) { return tile.CanBeMatched() && tile.CanGenerateMatch(); };
    for (const Objective& objective : m_gamelogic.LevelConfiguration().objectives) {
        const LayerType goalLayer = Objective::LayerFromObjective(objective.type);
        if (goalLayer != LayerType::None) m_goalLayers.Add(goalLayer);
        const TileType goalTile = Objective::TileFromObjective(objective.type);
        if (goalTile == TileType::None) continue;
        if (!m_tileFactory.GetTile(goalTile)->CanBeMatched()) m_otherGoalTiles.Add(goalTile);
        if (!canPlant(*m_tileFactory.GetTile(goalTile))) continue;
        for (const AllowedNewTile* allowed : m_tileFactory.AllAllowedNewTiles()) {
            const Tile& tile = *m_tileFactory.GetTile(allowed->runtimeGroupedTile->type);
            // Comparing the alias rather than the type lets variants of a goal tile count as goal
            // matchables too.
            if (tile.ObjectiveAlias() == goalTile) m_goalMatchables.Add(tile.Type());
        }
    }
    // Has to follow the loop over all objectives: before that m_goalMatchables is incomplete, and
    // a goal colour could end up among the non-goals.
    for (const AllowedNewTile* allowed : m_tileFactory.AllAllowedNewTiles()) {
        const Tile& tile = *m_tileFactory.GetTile(allowed->runtimeGroupedTile->type);
        if (canPlant(tile) && !m_goalMatchables.Contains(tile.Type())) m_nonGoalMatchables.Add(tile.Type());
    }
}

// Refills

// The refills of a move are random until its matches have collected a drawn number of tiles. All others avoid matches.
void LuckControl::OnEvent(const GameEventManager::Event& event) {
    switch (event.Type) {
    case GameEventType::MoveStarted:
    case GameEventType::PowerUpActivated:
        m_tilePickingBehaviour = TilePickingBehaviour::Random;
        m_matchCounter = 0;
        // The cap is drawn anew for each move or power-up, and the counter starts over with it.
        m_cascadeMatchableLimit = GetCascadeLimit();
        break;
    case GameEventType::MatchCollected:
        // Tiles are counted, not matches. With a limit of 9, matches of 3, 4 and 3 bring the
        // counter to 3, 7 and 10, so the third one switches the picker. A limit of 0 means no cap,
        // and the refills stay random.
        m_matchCounter += event.Get<const MatchFinder::Match*>()->Tiles().Count();
        if (m_cascadeMatchableLimit > 0 && m_matchCounter >= m_cascadeMatchableLimit)
            m_tilePickingBehaviour = TilePickingBehaviour::CascadeLimiting;
        break;
    case GameEventType::LevelCompleted:
        // Keeps refills after the end of the level from bringing new chains; another MoveStarted
        // or PowerUpActivated would switch back to random.
        m_tilePickingBehaviour = TilePickingBehaviour::CascadeLimiting;
        m_cascadeMatchableLimit = 0;
        break;
    default:
        break;
    }
}

int32_t LuckControl::GetCascadeLimit() {
    const auto* group = DrawEntry(m_config.cascadeLimitsOnMove, m_random);
    // The upper end of Range is excluded, hence the + 1: for 6 to 9 tiles the call is Range(6,
    // 10).
    return group ? m_random.Range(group->minMatchables, group->maxMatchables + 1) : 0;
}

void LuckControl::SetPreDefinedTiles(std::shared_ptr<RingBuffer<Descriptor>> tiles) {
    // Both pickers get the same buffer, not one each, because the active picker can change in the
    // middle of a move.
    m_randomTilePicker.SetPreDefinedTiles(tiles);
    m_cascadeLimitingTilePicker.SetPreDefinedTiles(std::move(tiles));
}

void LuckControl::GetNewTileTypes(const GenericList<Cell*>& cells, const GenericList<Cell*>& sources,
                                  SpawnType spawnType, GenericList<Descriptor>& types) {
    if (m_tilePickingBehaviour == TilePickingBehaviour::Random)
        m_randomTilePicker.GetNewTileTypes(cells, sources, spawnType, types);
    else
        m_cascadeLimitingTilePicker.GetNewTileTypes(cells, sources, spawnType, types);
}

// Opportunities

int32_t LuckControl::GetLevelProgress() const {
    const int32_t turns = m_gamelogic.LevelConfiguration().turns;
    // Integer percent: 7 of 30 turns give 23. Moves beyond the configured turns are capped at 100,
    // and a level with 0 turns stays at 0 instead of dividing by zero.
    return turns == 0 ? 0 : std::min(100, m_gamelogic.MovesMade() * 100 / turns);
}

int32_t LuckControl::GetMatchCount() {
    const auto* entry = DrawEntry(m_config.matchOpportunityCountProbabilities, m_random);
    return entry ? entry->count : 0;
}

int32_t LuckControl::GetMatchSize() {
    const auto* entry = DrawEntry(m_config.matchOpportunitySizeProbabilities, m_random);
    return entry ? entry->matchSize : 0;
}

// Picks a slice of the curves by progress and then draws by the three weights found there. The
// curves must not be empty, and all three need as many entries as goalMatches.
LuckControl::LuckBehaviour LuckControl::GetBehaviour(int32_t progress) {
    const LuckConfiguration::LuckCurves& curves = m_config.matchOpportunities;
    const int32_t sliceCount = curves.goalMatches.Count();
    // With 5 slices, progress 45 gives slice 2. Progress 100 would give 5, one past the end, so it
    // is capped at 4.
    const int32_t slice = std::min(progress * sliceCount / 100, sliceCount - 1);
    const int32_t noMatches = curves.noMatches[slice];
    const int32_t nonGoalMatches = curves.nonGoalMatches[slice];
    // The weights need not add up to 100. With 20, 30 and 50, a draw of 0 to 19 means no matches,
    // 20 to 49 non-goal matches and 50 to 99 goal matches.
    const int32_t drawn = m_random.Range(0, noMatches + nonGoalMatches + curves.goalMatches[slice]);
    if (drawn < noMatches) return LuckBehaviour::NoMatches;
    return drawn < noMatches + nonGoalMatches ? LuckBehaviour::NonGoalMatches : LuckBehaviour::GoalMatches;
}

bool LuckControl::CanFillTile(const Cell& cell, LuckBehaviour behaviour) const {
    if (!cell.Exists() || cell.Tile()) return false;
    return behaviour != LuckBehaviour::NonGoalMatches || !IsNextToOtherGoal(cell);
}

// Looks at goal layers on the cell itself and at goal tiles around it that cannot be matched,
// since a match here could reach both.
bool LuckControl::IsNextToOtherGoal(const Cell& cell) const {
    for (const LayerInstance* layer : cell.Layers())
        if (m_goalLayers.Contains(layer->Layer()->ObjectiveAlias())) return true;
    GenericList<TileInstance*> neighbors;
    m_gridControl.Grid().FindBreakableNeighbors(cell, neighbors, MatchGroup::None, true);
    return neighbors.FindIndex([this](const TileInstance* tile) {
        return m_otherGoalTiles.Contains(tile->Tile()->ObjectiveAlias());
    }) >= 0;
}

// Falls back to any matchable colour when the objectives name none that can be planted. If they do
// but this tile group cannot supply them, the answer stays empty. NoMatches gives an empty list
// too.
GenericList<TileType> LuckControl::GetValidMatchTileTypes(LuckBehaviour behaviour, int32_t tileGroup,
                                                          int32_t amount) const {
    if (behaviour == LuckBehaviour::NonGoalMatches) return GetMatchableTypes(m_nonGoalMatchables, tileGroup, amount);
    if (behaviour != LuckBehaviour::GoalMatches) return {};
    if (!m_goalMatchables.IsEmpty()) return GetMatchableTypes(m_goalMatchables, tileGroup, amount);
    return m_tileFactory.GetGeneratableMatchableTileTypes(SpawnType::Init, tileGroup, amount);
}

// Those of the types that the tile group can still give so often.
GenericList<TileType> LuckControl::GetMatchableTypes(const GenericList<TileType>& types, int32_t tileGroup,
                                                     int32_t amount) const {
    const auto& allowedTiles = m_tileFactory.GetAllowedNewTilesForGroup(tileGroup);
    return types.FindAll([&](TileType type) {
        return allowedTiles.FindIndex([&](const AllowedNewTile* allowed) {
            return allowed->runtimeGroupedTile->type == type &&
                   m_gridControl.CanSpawnTile(*allowed->runtimeGroupedTile, amount);
        }) >= 0;
    });
}

// Weights come from the entries of all tile groups, so restricting the types to one group is up to
// the caller, as GetValidMatchTileTypes does. Types that can no longer be spawned in the given
// amount drop out. None means that nothing was left to draw.
TileType LuckControl::GetRandomMatchableType(const GenericList<TileType>& types, int32_t amount) {
    struct WeightedType {
        TileType type;
        int32_t probability;
    };
    GenericList<WeightedType> candidates;
    for (TileType type : types) {
        const auto& allowedTiles = m_tileFactory.AllAllowedNewTiles();
        const int32_t index = allowedTiles.FindIndex([&](const AllowedNewTile* allowed) {
            return allowed->runtimeGroupedTile->type == type &&
                   m_gridControl.CanSpawnTile(*allowed->runtimeGroupedTile, amount);
        });
        if (index >= 0) candidates.Add({type, allowedTiles[index]->probability});
    }
    const WeightedType* drawn = DrawEntry(candidates, m_random);
    return drawn ? drawn->type : TileType::None;
}

// Fills

// Full chance, or a few opportunities among tiles that make no match.
void LuckControl::FillTiles(const GenericList<Cell*>& cells) {
    // The draw runs from 0 to 99, so a probability of 0 never takes this branch and 100 always
    // does.
    if (m_random.Range(0, 100) < m_config.fullRandomProbability) {
        const auto randomTile = std::make_shared<const GroupedTileType>(TileType::MatchableRandom);
        for (Cell* cell : cells) FillTile(cell, randomTile);
        return;
    }
    // A working copy, because the generator takes the cells it fills out of the list and the
    // caller's list is const.
    GenericList<Cell*> remainingCells = cells;
    m_matchOpportunityGenerator.FillMatchOpportunityTiles(remainingCells, GetLevelProgress(), nullptr);
    FillNonMatchingTiles(remainingCells, m_config.preventExtraMoveOpportunities, SpawnType::Init);
}

// Goes through three stages for a cell: a fitting tile from its own group, then any colour that
// makes no match, and at last a random tile that may match. Cells are filled one after another, so
// later ones are checked against the tiles already laid.
void LuckControl::FillNonMatchingTiles(const GenericList<Cell*>& cells, bool avoidMatchOpportunities,
                                       SpawnType spawnType) {
    for (Cell* cell : cells) {
        const Descriptor drawn = m_tileFactory.GetNonMatchingTileType(
            *cell, {.avoidMatchOpportunities = avoidMatchOpportunities}, spawnType);
        if (drawn->type != TileType::None) {
            FillTile(cell, drawn);
            continue;
        }
        // The cell's own group has nothing that fits; any other colour will do.
        const GenericList<MatchGroup> groups = m_tileFactory.GetNonMatchingGroups(*cell, false);
        // No number is drawn when there is no group to choose from; the cell then goes on to the
        // last stage.
        const MatchGroup group = groups.IsEmpty() ? MatchGroup::None : groups[m_random.Range(0, groups.Count())];
        const TileType type = GridObjectFactory::TileTypeFromGroup(group);
        if (type != TileType::None)
            FillTileOfType(cell, type);
        else
            FillTile(cell, GetRandomInitTile(*cell));
    }
}

void LuckControl::FillNonMatchingTile(Cell* cell) {
    const Descriptor drawn = m_tileFactory.GetNonMatchingTileType(*cell, {}, SpawnType::Init);
    FillTile(cell, drawn->type != TileType::None ? drawn : GetRandomInitTile(*cell));
}

// For types chosen here and not drawn by the factory. The type must be a real one: for None or
// Empty, FillTile creates nothing, yet TileAdded would still be called.
void LuckControl::FillTileOfType(Cell* cell, TileType type) {
    const auto descriptor = std::make_shared<const GroupedTileType>(type);
    FillTile(cell, descriptor);
    m_gridControl.TileAdded(*descriptor); // the factory books only what it draws
}

void LuckControl::FillTile(Cell* cell, const Descriptor& type) {
    if (type->type != TileType::Empty && type->type != TileType::None)
        m_gridControl.TileCreated(m_gridControl.CreateTile(cell, type), cell->Position());
}

LuckControl::Descriptor LuckControl::GetRandomInitTile(const Cell& cell) {
    // Even the second draw may answer None. FillTile then leaves the cell empty, which is why
    // ReportShuffled passes over cells without a tile.
    const Descriptor type = m_tileFactory.GetRandomNewTileType(SpawnType::Init, &cell);
    return type->type != TileType::None ? type : m_tileFactory.GetRandomNewTileType(SpawnType::Init);
}

// Shuffling

void LuckControl::SetVerticalRange(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
}

// Lays out the same tiles anew. When that brings no move, empty cells are filled too and a match is planted by force.
void LuckControl::Shuffle() {
    // Opens the action that the EndAction at the end closes; the reports of single tiles are
    // nested between the two.
    m_gamelogic.GridActionHandler().Reshuffle();
    ShuffleHelper helper(m_gamelogic, m_yMin, m_yMax, false);
    GenericList<Cell*> remainingCells = TryShuffle(helper, false);
    if (!m_gridControl.HasMoves()) {
        // The helper has been used by the first try and must be reset here, as TryShuffle does so
        // itself only from its second attempt on.
        helper.Reset(true);
        remainingCells = TryShuffle(helper, true);
    }
    helper.FinalizeTiles();
    // Whatever the shuffled tiles could not cover gets newly created ones, which are then reported
    // one by one.
    FillNonMatchingTiles(remainingCells, false, SpawnType::Both);
    ReportShuffled(remainingCells);
    m_gamelogic.GridActionHandler().EndAction();
}

// Answers the cells that got no tile.
GenericList<Cell*> LuckControl::TryShuffle(ShuffleHelper& helper, bool forceMove) {
    GenericList<Cell*> cells;
    for (int32_t attempt = 0; attempt < SHUFFLE_ATTEMPTS; ++attempt) {
        if (attempt > 0) helper.Reset(forceMove);
        cells = helper.CellsToFill();
        const bool hasMove = m_matchOpportunityGenerator.FillMatchOpportunityTiles(cells, GetLevelProgress(), &helper);
        // Forced planting is the last resort when the generator found no opportunity with the
        // shuffled tiles. Its cells are reported at once, since Shuffle reports only those that
        // TryShuffle returns.
        if (!hasMove && forceMove) ReportShuffled(m_matchOpportunityGenerator.FillForcedMatchOpportunity(cells));

        bool isDone = false;
        // A further pass can succeed where the last one failed, because the neighbours have
        // changed. Running out of tiles also ends it, as no pass could add anything then.
        for (int32_t i = 0; i < SHUFFLE_RANDOMIZE_ATTEMPTS && !isDone; ++i)
            isDone = FillNonMatchingTiles(cells, helper) || helper.IsEmpty();
        // A forced try ends after one attempt, complete or not.
        if (isDone || forceMove) break;
    }
    return cells;
}

bool LuckControl::FillNonMatchingTiles(GenericList<Cell*>& cells, ShuffleHelper& helper) {
    bool isComplete = true;
    // Runs backwards because RemoveAt shifts the entries behind the removed one, and those have
    // been visited already.
    for (int32_t i = cells.Count() - 1; i >= 0; --i) {
        if (helper.IsEmpty()) return false;
        Cell* cell = cells[i];
        const GenericList<MatchGroup> groups =
            m_tileFactory.GetNonMatchingGroups(*cell, false, helper.GetAvailableGroups());
        // The cell stays in the list, so a later pass or the final fill can still take it.
        if (groups.IsEmpty()) {
            isComplete = false;
            continue;
        }
        TileInstance* tile = helper.GetTile(groups[m_random.Range(0, groups.Count())]);
        cell->SetTile(tile);
        // Cell and tile refer to each other, so both sides have to be set. Consume then takes the
        // tile out of the helper so that it is not handed out twice.
        tile->ResetCell(cell);
        helper.Consume(tile, false);
        cells.RemoveAt(i);
    }
    return isComplete;
}

// Gives each tile an action of its own, so TileCascaded and EndAction must stay paired; the early
// `continue` skips both.
void LuckControl::ReportShuffled(const GenericList<Cell*>& cells) {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    for (const Cell* cell : cells) {
        if (!cell->Tile()) continue; // the level had no tile left to give
        report.TileCascaded(cell->Tile()->Id(), cell->Position());
        report.EndAction();
    }
}

} // namespace Core::GameShared
