/*
 * Builds the board control for a level and brings its boards to life, from creating the helpers to
 * revealing areas and sliding the view. LoadLevel prepares the grid, tile types, controls and
 * mechanics, then either PreviewGrids runs through the boards of a multi-grid level or
 * LoadSingleGrid sets up the one board. Both paths set the predefined lists, fill the grid, start
 * the tile paths and fire GridFilled. Layout lists run from the top row down while y counts from
 * the bottom up, and ToLayoutIndex translates between them. The cells hidden by expansion areas
 * must be known before a layout is read, because they decide what kind of cell is made.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/config/session_configuration.h"
#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/level_heap.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/paths/shrinking_tile_path.h"
#include "core/mechanics/paths/tile_path_component.h"
#include "core/mechanics/pieces/consumer.h"
#include "core/mechanics/pieces/meta_collectible_control.h"
#include "core/mechanics/terrain/conveyor_belt_control.h"
#include "core/mechanics/terrain/elevator.h"
#include "core/mechanics/terrain/reveal.h"
#include "core/mechanics/terrain/water.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"
#include "core/rules/grid_action_handler.h"
#include "core/rules/luck/dynamic_tuner.h"
#include "core/rules/luck/luck_control.h"
#include "core/rules/matching/move_suggestion_finder.h"

namespace Core::GameShared {

GridControl::GridControl(Gamelogic& gamelogic) : m_gamelogic(gamelogic), m_preDefinedTiles(0), m_preDefinedLayers(0) {
    // The event manager must exist by now, as the control registers itself while it is being
    // built.
    GameEventManager& events = m_gamelogic.EventManager();
    events.RegisterEventCallback(GameEventType::GameplayRewardCollected, this);
    events.RegisterEventCallback(GameEventType::TileCollected, this);
    events.RegisterEventCallback(GameEventType::TileDetected, this);
}

// The unique_ptr members can be destroyed only where their types are complete, which the includes
// above provide.
GridControl::~GridControl() = default;

// The order of the steps is the order of the random draws: another order gives another board.
void GridControl::LoadLevel(LevelConfiguration& level, const LuckConfiguration& luckConfiguration) {
    // Only the address is kept, so the level has to outlive its use here. LoadExpansionAreas also
    // sorts the area lists inside it.
    m_level = &level;
    m_levelHeight = level.height;
    // Without a visible height the window is off, and UpdateVerticalRange takes the whole board.
    if (level.visibleHeight > 0) {
        m_visibleHeight = level.visibleHeight;
        m_slideSteps = level.slideSteps;
    }
    m_grid = std::make_unique<GameShared::Grid>(level.width, level.height);
    for (const CompositeGroupedTileType& tileType : level.tileTypes) {
        // The position in this list is the number that the layouts use for the tile, so the order
        // must stay that of the level.
        m_tileTypes.Add(tileType.BuildHierarchy());
        DebugUtil::AssertTrue(m_tileTypes[m_tileTypes.Count() - 1] != nullptr, "Empty composite tile");
    }
    m_butterflyMultiplier = ResolveButterflyMultiplier();
    CreateControls(luckConfiguration);
    // Needs the tile types and the tile groups of the factory, and has to run before GetTileList
    // asks for the mapping.
    InitRandomMatchableGroups();

    SubGrid& firstGrid = level.subGrids[0];
    // Passes the range to the finders when a window is set, so it cannot come before
    // CreateControls.
    UpdateVerticalRange();
    // Fills the set of hidden cells that InitCell asks for on the next line.
    LoadExpansionAreas(firstGrid);
    LoadGridLayout(firstGrid.grid.value());
    // Both ways of loading use the conveyor belt control, and LoadGrid also resets the water, so
    // the mechanics must exist first.
    CreateMechanics();
    // The preview ends with the first board loaded, so a multi-grid level needs no second load.
    if (!PreviewGrids()) LoadSingleGrid(firstGrid);
    DisposeObjects();
}

// The order follows the dependencies: the move finder needs the match finder, the tuner needs the
// tile groups of the factory, and the cascader needs the tile picker.
void GridControl::CreateControls(const LuckConfiguration& luckConfiguration) {
    m_tileFactory = std::make_unique<GameShared::GridObjectFactory>(m_gamelogic, *m_grid, m_level->tileGroups,
                                                                    m_level->spawnerGroups);
    m_matchFinder = std::make_unique<MatchFinder>(m_grid.get());
    m_moveFinder = std::make_unique<MoveFinder>(m_grid.get(), m_matchFinder.get());
    m_moveSuggester = std::make_unique<MoveSuggestionFinder>(m_grid.get(), m_matchFinder.get(), m_gamelogic.Random());
    m_boosterChainResolver = std::make_unique<GameShared::BoosterChainResolver>(&m_gamelogic);
    InitDynamicTuner();
    m_luckControl = std::make_unique<LuckControl>(luckConfiguration, m_gamelogic, *this);
    // Filler and picker are the same object, owned by m_luckControl. These two pointers must not
    // outlive it.
    m_tileFiller = m_luckControl.get();
    m_newTilePicker = m_luckControl.get();
    m_cascader = std::make_unique<Cascader>(m_gamelogic, *m_grid, *m_tileFactory, *m_newTilePicker);
    m_revealControl = std::make_unique<GameShared::RevealControl>(m_gamelogic);
}

void GridControl::CreateMechanics() {
    m_conveyorBeltControl = std::make_unique<GameShared::ConveyorBeltControl>(m_gamelogic);
    m_consumerControl = std::make_unique<GameShared::ConsumerControl>(m_gamelogic);
    m_shrinkingControl = std::make_unique<GameShared::ShrinkingControl>(m_gamelogic);
    m_waterControl = std::make_unique<GameShared::WaterControl>(m_gamelogic);
    m_metaCollectibleControl = std::make_unique<MetaCollectibleControl>(m_gamelogic);
    m_elevatorControl = std::make_unique<GameShared::ElevatorControl>(m_gamelogic);
}

void GridControl::LoadSingleGrid(SubGrid& subGrid) {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    m_conveyorBeltControl->Init(subGrid.conveyorBelts);
    // Without a sub-grid for the current number nothing is filled, but cells, generators and the
    // start of the level are still reported.
    if (GetCurrentSubGrid()) {
        // Builds the predefined lists that FillGrid works through on the next line.
        RigSpin();
        FillGrid();
    }
    RigCascade();
    NotifyCreatedCells();
    CreateGenerators();
    // Comes after the fill, because path components sign up while tiles are being created.
    InitTilePaths();
    m_gamelogic.EventManager().Fire(GameEventType::GridFilled);
    report.ConveyorBeltsCreated(subGrid.conveyorBelts);
    report.EndAction();
    report.LevelStarted();
    report.EndAction();
    m_gamelogic.GridChanged(1);
    // From offset 0, with 9 visible rows of 20, this slides by -11 and ends at offset 11, the top
    // of the level.
    if (m_visibleHeight > 0) Slide(m_visibleHeight - m_levelHeight);
}

// The view sees every board of a level once before the first one stands.
bool GridControl::PreviewGrids() {
    // The result tells LoadLevel whether the first board already stands.
    if (!m_gamelogic.IsMultiGrid()) return false;
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    report.LevelStarted();
    report.EndAction();
    // Goes backwards, so the last board is shown first and the view ends next to board 1. Numbers
    // up to 1 are skipped, as the first board follows after the loop.
    for (int32_t i = m_level->subGrids.Count() - 1; i >= 0; --i) {
        SubGrid& subGrid = m_level->subGrids[i];
        if (subGrid.number <= 1) continue;
        report.GridChanged(subGrid.number, true);
        // LoadGrid finds tiles and overrides through the current grid number, so that number has
        // to be changed first.
        m_gamelogic.GridChanged(subGrid.number);
        LoadGrid(&subGrid);
        report.EndAction();
    }
    report.GridChanged(1, false);
    m_gamelogic.GridChanged(1);
    LoadGrid(&m_level->subGrids[0]);
    report.EndAction();
    return true;
}

// A board depends only on the seed and on how often the level has looped, so that play reaches what the preview
// has shown.
void GridControl::LoadGrid(SubGrid* subGrid) {
    m_isLoadingGrid = true;
    // Has to come before the layout, which puts new cells into the grid. The old tiles could not
    // be reached through it afterwards.
    ClearGrid(true);
    // Null stands for the first sub-grid of the level.
    SubGrid& next = subGrid ? *subGrid : m_level->subGrids[0];
    LoadExpansionAreas(next);
    LoadGridLayout(next.grid.value());
    m_conveyorBeltControl->Init(next.conveyorBelts);
    m_waterControl->Reset();
    NotifyCreatedCells();
    CreateGenerators();
    m_gamelogic.GridActionHandler().ConveyorBeltsCreated(next.conveyorBelts);
    m_gamelogic.GridActionHandler().EndAction();

    GameRandom& random = m_gamelogic.Random();
    // Set right before the rigging and the fill, so that draws made earlier have no influence on
    // the board.
    random.SetSeed(m_gamelogic.SessionConfiguration().randomSeed);
    // After two loops two numbers are skipped. Each loop thus starts at another point of the same
    // sequence and can still be repeated.
    for (int32_t i = 0; i < m_multiGridLoopCount; ++i) random.Next();

    RigSpin();
    FillGrid();
    RigCascade();
    InitTilePaths();
    m_gamelogic.EventManager().Fire(GameEventType::GridFilled);
    m_gamelogic.GridChanged(next.number);
    m_isLoadingGrid = false;
}

// With clearStatic false only regular matchable tiles go. Other tiles, layers and generators stay.
void GridControl::ClearGrid(bool clearStatic) {
    for (int32_t x = 0; x < m_grid->Width(); ++x) {
        for (int32_t y = 0; y < m_grid->Height(); ++y) {
            Cell* cell = m_grid->Get(x, y);
            if (!cell || !cell->Exists()) continue;
            if (cell->Tile() && (clearStatic || cell->Tile()->IsRegularMatchable())) ClearTile(*cell);
            if (clearStatic) ClearLayers(*cell);
        }
    }
    if (!clearStatic) return;
    // Generators stand in no cell, so the loop over the grid does not meet them.
    for (TileInstance* generator : m_generatorTiles) m_tileFactory->DisposeTile(generator);
    m_generatorTiles.Clear();
}

void GridControl::ClearTile(Cell& cell) {
    TileInstance* tile = cell.Tile();
    // A tile that clears its cell by itself can still stand there while it waits for its disposal.
    if (!IsTileDisposed(tile)) m_tileFactory->DisposeTile(tile);
    cell.SetTile(nullptr);
}

void GridControl::ClearLayers(Cell& cell) {
    // A copy is walked, so the loop stays valid even if disposing of a layer changes the list of
    // the cell.
    const GenericList<LayerInstance*> layers = cell.Layers();
    for (LayerInstance* layer : layers) m_tileFactory->DisposeLayer(layer);
    cell.Layers().Clear();
}

// Returns a pointer into the level itself. If a number occurs twice, the first entry wins, and
// null means that there is none.
SubGrid* GridControl::GetSubGridConfig(int32_t number) const {
    for (SubGrid& subGrid : m_level->subGrids)
        if (subGrid.number == number) return &subGrid;
    return nullptr;
}

SubGrid* GridControl::GetCurrentSubGrid() const { return GetSubGridConfig(m_gamelogic.CurrentGrid()); }

int32_t GridControl::ToLayoutIndex(const Point& position) const {
    // On a 9 by 9 board the cell (2, 8) in the top row has index 2, and (2, 0) in the bottom row
    // has 2 + 9 * 8 = 74.
    return position.x + m_grid->Width() * (m_grid->Height() - 1 - position.y);
}

void GridControl::LoadGridLayout(const GridLayout& layout) {
    // The rows must go from the bottom up. A cascade source writes its spawner group into the
    // cells below it, and they have to be in the grid by then.
    for (int32_t y = 0; y < m_grid->Height(); ++y)
        for (int32_t x = 0; x < m_grid->Width(); ++x) InitCell(layout, {x, y});
    // Comes last, because it skips cells that already got a spawner group from a cascade source.
    InitGridTopSpawners(layout);
}

Cell* GridControl::InitCell(const GridLayout& layout, const Point& position) {
    const int32_t layoutIndex = ToLayoutIndex(position);
    const bool hidden = IsCellHiddenByExpansionArea(layoutIndex);
    // Null when the layout is shorter than the grid. The kind of the cell is then decided without
    // a tile type.
    const GroupedTileType* descriptor =
        layoutIndex < layout.tiles.Count() ? m_tileTypes[layout.tiles[layoutIndex]].get() : nullptr;
    // The level heap makes the cell, and the grid just gets the pointer, so nothing is deleted
    // here when a cell is replaced.
    Cell* cell = m_gamelogic.Heap().Make<Cell>(position, Cell::TileTypeToExists(descriptor, hidden),
                                               Cell::TileTypeToIsPassThrough(descriptor, hidden),
                                               Cell::TileTypeToIsCascadeSource(descriptor, hidden));
    if (descriptor) cell->SetInitTileGroup(descriptor->tileGroup);
    if (cell->IsCascadeSource()) InitSpawnersBelow(*cell);

    // Layers can lie in cells that do not exist, where nothing else clears them.
    if (Cell* previous = m_grid->Get(position)) ClearLayers(*previous);
    m_grid->Set(position, cell);
    return cell;
}

// A cascade source feeds the gap below it and the first cell that tiles can fall into.
void GridControl::InitSpawnersBelow(const Cell& source) {
    // With a source in row 7 and a gap in rows 6 and 5, the rows 6, 5 and 4 get the group and the
    // walk ends at 4. A hidden cell ends it too, as tiles will fall there once it is revealed.
    for (int32_t y = source.Y() - 1; y >= 0; --y) {
        Cell* cell = m_grid->Get(source.X(), y);
        cell->SetSpawnerGroup(source.InitTileGroup());
        if (cell->Exists() || IsHiddenByExpansionArea(*cell)) return;
    }
}

void GridControl::InitGridTopSpawners(const GridLayout& layout) {
    // Columns without an entry in the layout get no spawner here.
    const int32_t columns = std::min(m_grid->Width(), layout.spawners.Count());
    for (int32_t x = 0; x < columns; ++x) {
        for (int32_t y = m_grid->Height() - 1; y >= 0; --y) {
            Cell* cell = m_grid->Get(x, y);
            // A hidden cell counts as open, so it can hold the spawner of its column before the
            // reveal.
            const bool isOpen = cell->Exists() || IsHiddenByExpansionArea(*cell);
            if (!isOpen || cell->SpawnerGroup() >= 0) continue;
            cell->SetSpawnerGroup(layout.spawners[x]);
            break;
        }
    }
}

bool GridControl::IsHiddenByExpansionArea(const Cell& cell) const {
    return m_hiddenByExpansionArea.contains(m_grid->ToIndex(cell.X(), cell.Y()));
}

// Turns ToLayoutIndex around: on a 9 by 9 board index 74 gives x = 2 and y = 8 - 8 = 0.
bool GridControl::IsCellHiddenByExpansionArea(int32_t layoutIndex) const {
    const int32_t x = layoutIndex % m_grid->Width();
    const int32_t y = m_grid->Height() - 1 - layoutIndex / m_grid->Width();
    return m_hiddenByExpansionArea.contains(m_grid->ToIndex(x, y));
}

void GridControl::LoadExpansionAreas(SubGrid& subGrid) {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    // The areas of the board before are given up first, conditions included, so they cannot mix
    // with those of the next board.
    for (const ExpansionAreaState& state : m_expansionAreaStates) {
        state.revealCondition->Dispose();
        report.ExpansionAreaDisposed(state.expansionArea);
        report.EndAction();
    }
    m_expansionAreaStates.Clear();
    m_hiddenByExpansionArea.clear();

    for (ExpansionArea& area : subGrid.expansionAreas) {
        // An area without objectives or cells is ignored, and its cells are never hidden.
        if (area.objectives.IsEmpty() || area.area.IsEmpty()) continue;
        const auto revealCondition = std::make_shared<EndConditionGroup>();
        revealCondition->AddObjectives(area.objectives, m_gamelogic);
        // GetAreaTiles and FillGrid both walk this order, which matches the order of the layout.
        // The sort must come before the copy below, because the reveal works with that copy.
        area.area.Sort([this](int32_t a, int32_t b) { // top row first, left to right
            return ToLayoutIndex(m_grid->ToPoint(a)) - ToLayoutIndex(m_grid->ToPoint(b));
        });
        for (int32_t index : area.area) m_hiddenByExpansionArea.insert(index);
        m_expansionAreaStates.Add({std::make_shared<const ExpansionArea>(area), revealCondition});
        report.ExpansionAreaCreated(m_expansionAreaStates[m_expansionAreaStates.Count() - 1].expansionArea);
        report.EndAction();
    }
}

bool GridControl::HasCellBelow(const Cell& cell) const {
    if (m_grid->Exists(cell.X(), cell.Y() - 1)) return true;
    // Keeps row -1 away from ToIndex.
    if (cell.Y() == 0) return false;
    const int32_t indexBelow = m_grid->ToIndex(cell.X(), cell.Y() - 1);
    // A cell that will be revealed later counts as one below, so the cell above it is no rescue
    // exit.
    for (const ExpansionAreaState& state : m_expansionAreaStates)
        if (state.expansionArea->area.Contains(indexBelow)) return true;
    return false;
}

void GridControl::RevealExpansionArea(const ExpansionAreaState& state) {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    // Holds its own share of the area, which stays alive through the calls below even if the state
    // is dropped from its list.
    const std::shared_ptr<const ExpansionArea> area = state.expansionArea;
    DebugUtil::AssertTrue(GetCurrentSubGrid() != nullptr, "Expansion area on a board without a sub-grid of its number");
    const GridLayout& layout = GetCurrentSubGrid()->grid.value();
    state.revealCondition->Dispose();

    report.ExpansionAreaRevealed(area);
    for (int32_t index : area->area) {
        // Has to go before InitCell, which would otherwise build the cell as hidden again.
        m_hiddenByExpansionArea.erase(index);
        InitRevealedCellSpawnerGroup(*InitCell(layout, m_grid->ToPoint(index)));
    }
    // A second loop, because the exit check looks at the cell below, and that one is rebuilt later
    // than the cell above it.
    for (int32_t index : area->area) {
        NotifyCellCreated(*m_grid->Get(index));
        report.ExpansionAreaDisposed(area);
        report.EndAction();
    }
    // The reveal has put new cells into the grid, so a spawner group set on the old ones is gone.
    InitGridTopSpawners(layout);
    FillGrid(area.get());
    InitTilePaths();
    m_gamelogic.EventManager().Fire(GameEventType::GridFilled);
    m_gamelogic.EventManager().Fire(GameEventType::ExpansionAreaRevealed);
    // With the lists empty FillLayers returns at once, until RigSpin fills them again.
    m_preDefinedTiles.Clear();
    m_preDefinedLayers.Clear();
    report.EndAction();
}

// The area is rebuilt from the top down, so a source above may have written its group into the old
// cell that this one replaced. The group is therefore taken again from the cell directly above, if
// that is one where no tile can lie.
void GridControl::InitRevealedCellSpawnerGroup(Cell& cell) {
    const Cell* above = m_grid->Get(cell.X(), cell.Y() + 1);
    if (above && !above->Exists()) cell.SetSpawnerGroup(above->InitTileGroup());
}

// It is enough that one tile is marked to be shown, either in the group itself or in one of the
// tile groups it draws from.
bool GridControl::IsGeneratorSpawnerGroup(const TileSpawnerGroup& spawnerGroup) const {
    const auto isShown = [](const AllowedNewTile& tile) { return tile.showInGenerator; };
    if (spawnerGroup.tiles.FindIndex(isShown) >= 0) return true;
    for (const AllowedRandomTileGroup& entry : spawnerGroup.tileGroups) {
        const RandomTileGroup* tileGroup = m_tileFactory->GetTileGroup(entry.group);
        if (tileGroup && tileGroup->tiles.FindIndex(isShown) >= 0) return true;
    }
    return false;
}

// A generator only shows what will come: it stands in no cell.
void GridControl::CreateGenerators() {
    std::set<int32_t> generatorGroups;
    const GenericList<TileSpawnerGroup>& spawnerGroups = m_tileFactory->SpawnerGroups();
    for (int32_t i = 0; i < spawnerGroups.Count(); ++i)
        if (IsGeneratorSpawnerGroup(spawnerGroups[i])) generatorGroups.insert(i);

    for (int32_t y = 0; y < m_grid->Height(); ++y) {
        for (int32_t x = 0; x < m_grid->Width(); ++x) {
            const Cell* cell = m_grid->Get(x, y);
            // Cells that do not exist are checked as well, since a source also gives its group to
            // the gap below it.
            if (!generatorGroups.contains(cell->SpawnerGroup())) continue;
            TileInstance* generator =
                m_tileFactory->CreateTile(TileType::SpawnGroupGenerator, GetComponentOverrides(*cell));
            TileCreated(generator, cell->Position());
            // Remembered here because ClearGrid has no other way to find it.
            m_generatorTiles.Add(generator);
        }
    }
}

void GridControl::NotifyCellCreated(const Cell& cell) {
    // Looks at the neighbour below, so the whole grid must be laid out before cells are reported.
    const bool isRescueExit = HasRescueObjective() && !HasCellBelow(cell);
    m_gamelogic.GridActionHandler().CellCreated(cell.Position(), cell.Exists(), isRescueExit, cell.SpawnerGroup());
    m_gamelogic.GridActionHandler().EndAction();
}

void GridControl::NotifyCreatedCells() {
    for (int32_t x = 0; x < m_grid->Width(); ++x)
        for (int32_t y = 0; y < m_grid->Height(); ++y) NotifyCellCreated(*m_grid->Get(x, y));
}

void GridControl::TilePathCreated(ITilePathComponent* path) { m_tilePathsToInitialize.Add(path); }

void GridControl::InitTilePaths() {
    // Counts by index and asks for the size each time, so a path that signs up during the loop is
    // still handled and the loop stays valid.
    for (int32_t i = 0; i < m_tilePathsToInitialize.Count(); ++i) {
        ITilePathComponent* component = m_tilePathsToInitialize[i];
        const GridObjectInstance* head = component->Parent();
        if (!head) continue; // its tile has gone in the meantime
        const GenericList<Point> path = component->InitPathTiles(&m_gamelogic);
        if (path.IsEmpty()) continue;
        m_gamelogic.GridActionHandler().TilePathCreated(head->Id(), path);
        m_gamelogic.GridActionHandler().EndAction();
    }
    m_tilePathsToInitialize.Clear();
}

GenericList<GridControl::Descriptor> GridControl::GetTileList(const GenericList<int32_t>& entries) {
    auto tiles = GenericList<Descriptor>::WithCapacity(entries.Count());
    for (int32_t entry : entries) {
        const Descriptor& descriptor = m_tileTypes[entry];
        // The mapping is applied here, so the fill meets a real tile in place of a random
        // matchable type.
        tiles.Add(IsRandomMatchableGroup(*descriptor) ? MapRandomMatchableGroup(descriptor) : descriptor);
    }
    return tiles;
}

LayerTypeStack GridControl::GetLayerTypes(const LayerStack& stack) const {
    LayerTypeStack types;
    for (int32_t entry : stack) types.Add(m_level->layerTypes[entry]);
    return types;
}

GenericList<LayerTypeStack> GridControl::GetLayerList(const GenericList<LayerStack>& stacks) const {
    auto layers = GenericList<LayerTypeStack>::WithCapacity(stacks.Count());
    for (const LayerStack& stack : stacks) layers.Add(GetLayerTypes(stack));
    return layers;
}

void GridControl::RigSpin() {
    // Cleared before the sub-grid is looked up, so tiles and forced moves of the last board are
    // gone even if there is none.
    m_preDefinedTiles.Clear();
    m_forcedMoves.Clear();
    const SubGrid* subGrid = GetCurrentSubGrid();
    if (!subGrid) return;
    m_preDefinedTiles = PreDefinedTiles(GetTileList(subGrid->grid.value().tiles));
    m_preDefinedLayers = PreDefinedLayers(GetLayerList(subGrid->grid->layerStacks));
    m_forcedMoves = subGrid->forcedMoves;
}

void GridControl::RigCascade() {
    const SubGrid* subGrid = GetCurrentSubGrid();
    // Without a sub-grid the picker keeps the list it had.
    if (subGrid) m_newTilePicker->SetPreDefinedTiles(std::make_shared<PreDefinedTiles>(GetTileList(subGrid->cascade)));
}

// All searchers must share one range, or one of them would find moves that the others do not see.
// A new one with a range of its own has to be added here.
void GridControl::UpdateVerticalRange() {
    if (m_visibleHeight <= 0) {
        m_yMin = 0;
        m_yMax = m_grid->Height() - 1;
        return;
    }
    m_yMin = m_slideOffset;
    // Both ends belong to the range: offset 11 with 9 visible rows gives 11 to 19.
    m_yMax = m_yMin + m_visibleHeight - 1;
    m_moveFinder->SetVerticalRange(m_yMin, m_yMax);
    m_moveSuggester->SetVerticalRange(m_yMin, m_yMax);
    m_matchFinder->SetVerticalRange(m_yMin, m_yMax);
    m_boosterChainResolver->SetVerticalRange(m_yMin, m_yMax);
    m_luckControl->SetVerticalRange(m_yMin, m_yMax);
}

// Moves the window without telling the view, unlike Slide. FillGrid uses it to look at the top
// rows for a moment.
void GridControl::SetSlideOffset(int32_t offset) {
    m_slideOffset = offset;
    UpdateVerticalRange();
}

void GridControl::Slide(int32_t amount) {
    // A positive amount moves the window down towards row 0, a negative one moves it up.
    m_slideOffset -= amount;
    // Going below the bottom wraps round: offset 3 minus 5 in a level of 20 rows gives 18.
    if (m_slideOffset < 0) m_slideOffset += m_levelHeight;
    const bool isLevelTop = m_slideOffset == m_levelHeight - m_visibleHeight;
    m_gamelogic.GridActionHandler().GridSlide(amount, isLevelTop, m_slideOffset == 0);
    m_gamelogic.GridActionHandler().EndAction();
    UpdateVerticalRange();
}

void GridControl::Slide() {
    if (m_currentSlideStep >= m_slideSteps) return;
    const int32_t nextStep = m_currentSlideStep + 1;
    const int32_t distance = m_levelHeight - m_visibleHeight;
    // With a distance of 11 and 3 slide steps the targets are 11 - 11 / 2 = 6 and then 11 - 22 / 2
    // = 0. With a single step the target is 0 at once, and the division by zero is not reached.
    const int32_t target = nextStep < m_slideSteps ? distance - nextStep * distance / (m_slideSteps - 1) : 0;
    // The window is already there or lower, so neither the step nor the game state changes.
    if (m_slideOffset <= target) return;
    // When this returns true the step is not counted and the window stays. The cascade runs first,
    // and a later call tries the same step again.
    if (!DestroyCascadeBlockers()) {
        ++m_currentSlideStep;
        Slide(m_slideOffset - target);
    }
    m_gamelogic.ChangeState(GameState::Cascading);
}

// Runs before the first draw of the level, so that the tuned weights shape the first board too.
void GridControl::InitDynamicTuner() {
    m_dynamicTuner =
        std::make_unique<DynamicTuner>(m_gamelogic.CoreConfiguration(), *m_level,
                                       m_gamelogic.SessionConfiguration().dynamicTunerState, m_gamelogic.GameStats());
    // Works on the groups held by the factory, so the factory has to be created first.
    m_dynamicTuner->ApplyLevelStartTuning(m_tileFactory->TileGroups());
    m_dynamicTuner->ListenGameplayEvents(m_gamelogic);
}

// Has the factory set up its tile and spawner groups again, which is where the tuner was applied.
void GridControl::RevertDynamicTuner() { m_tileFactory->InitTileAndSpawnerGroups(true); }

int32_t GridControl::ResolveButterflyMultiplier() const {
    for (const PreGameBooster& booster : m_gamelogic.SessionConfiguration().preGameBoosters) {
        const PreGameBoosterConfig* config = m_gamelogic.StaticConfiguration().FindPreGameBooster(booster.id);
        // The first booster with a multiplier above 1 decides, even if a later one is larger.
        // Without any the result is 1, which multiplies nothing.
        if (config && config->butterflyMultiplier > 1)
            return std::min(config->butterflyMultiplier, PrimitiveHashtable::MaxCount);
    }
    return 1;
}

// Null when the current number has no sub-grid.
const Override* GridControl::GetComponentOverrides(const Cell& cell) const {
    const SubGrid* subGrid = GetCurrentSubGrid();
    return subGrid ? subGrid->grid.value().GetComponentOverrides(cell) : nullptr;
}

TileInstance* GridControl::CreateTile(Cell* cell, TileType type) {
    return CreateTile(cell, std::make_shared<const GroupedTileType>(type));
}

// Puts the tile into its cell but neither reports nor books it. Callers follow up with
// TileCreated, and with TileAdded when no draw has booked the tile.
TileInstance* GridControl::CreateTile(Cell* cell, const Descriptor& descriptor) {
    TileInstance* tile = m_tileFactory->CreateTile(descriptor, GetComponentOverrides(*cell));
    // Has to come before the covered parts, which are placed from the position of the tile.
    tile->MoveTo(cell);
    CreateCoveredParts(*tile);

    // A random tile has become another one than asked for, with a descriptor of its own.
    const Descriptor own = tile->GroupedTile();
    if (tile->Tile()->CanChangeGroup()) {
        tile->SetGroup(own->group);
        // A tile that can take a colour but has none in its descriptor gets a random allowed one.
        if (own->group == MatchGroup::None) tile->SetGroup(m_tileFactory->GetRandomAllowedMatchGroup());
    }
    tile->SetHitPoints(own->hp);
    RecomputeCompositeTileTypeId(*tile);
    return tile;
}

void GridControl::CreateCoveredParts(const TileInstance& tile) {
    for (int32_t row = 0; row < tile.Height(); ++row) {
        for (int32_t column = 0; column < tile.Width(); ++column) {
            // The tile's own cell is the top left corner. A tile of 2 by 2 at (3, 5) also covers
            // (4, 5), (3, 4) and (4, 4).
            Cell* cell = m_grid->Get(tile.X() + column, tile.Y() - row);
            if (!cell || !cell->Exists() || cell == tile.Cell()) continue;
            TileInstance* part = m_tileFactory->CreateTile(TileType::Reference);
            part->SetTile(&m_gamelogic, tile.Tile());
            // The id leads from the part back to the large tile. FillTile carries it over when it
            // replaces the part.
            part->SetReference(tile.Id());
            part->MoveTo(cell);
        }
    }
}

// The innermost level may have been replaced since the id was made. The limit that counts the tile changes with it.
void GridControl::RecomputeCompositeTileTypeId(TileInstance& tile) {
    // Works on a copy, which is set on the tile only if the id has really changed.
    auto recomputed = std::make_shared<GroupedTileType>(*tile.GroupedTile());
    recomputed->RecomputeCompositeTileTypeId();
    const int32_t previousId = tile.GroupedTile()->CompositeTileTypeId();
    const int32_t newId = recomputed->CompositeTileTypeId();
    if (newId == previousId) return;
    tile.SetGroupedTile(recomputed);
    TileUpdated(tile.Type(), previousId, newId);
}

void GridControl::TileCreated(TileInstance* tile, const Point& position) {
    IGridActionHandler& report = m_gamelogic.GridActionHandler();
    // Runs before the report, which reads colour, hit points and objective values from the tile.
    tile->OnPreCreated(&m_gamelogic);
    report.TileCreated(tile->Id(), tile->GroupedTile(), tile->Tile()->ObjectiveAlias(), tile->Group(),
                       tile->HitPoints(), position, tile->ObjectiveValue(), tile->ChildObjectiveValue(),
                       tile->IsBoosterBlocker());
    m_gamelogic.EventManager().FireWithParameter(GameEventType::TileCreated, tile);
    // Follows the report and the event, so whatever it sets off comes after the tile is known.
    // EndAction then closes the step.
    tile->OnCreated(&m_gamelogic);
    report.EndAction();
}

void GridControl::ApplyTileOverrides(TileInstance& tile) {
    const SubGrid* subGrid = GetCurrentSubGrid();
    if (!subGrid) return;
    for (const Override& entry : subGrid->grid.value().tileOverrides) {
        // Compares positions, so the tile must already stand in its cell. The first matching entry
        // is applied and later ones for the same cell are ignored.
        if (entry.x != tile.X() || entry.y != tile.Y()) continue;
        tile.ApplyOverrides(entry.fields);
        return;
    }
}

void GridControl::ReplaceTile(Cell* cell) {
    // An empty cell is left alone.
    if (cell->Tile()) ReplaceTile(cell->Tile());
}

} // namespace Core::GameShared
