// The two conversions, the checks and the temporary files.
#include "client/devtools/level_editor/level_editor_level_data.h"

#include "client/data/configuration/game_data.h"
#include "client/devtools/data_tools/json_export.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/devtools/project_folder.h"
#include "engine/content/files.h"
#include "engine/log/log.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace Dunmere::LevelEditor {

namespace Stored = Core::GameShared;
using LevelData = LevelEditorLevelData;

static constexpr const char* LevelTempFile = "level.tmp.json";
static constexpr const char* BoostersTempFile = "level.boosters.tmp.json";
static constexpr const char* CollectiblesTempFile = "level.metacollectibles.tmp.json";

// To the form of the files

template<class T> static int Registered(GenericList<T>& registry, const T& entry) {
    // Entries are added at the end and equal ones share a position, so a position handed out
    // earlier stays valid while the registry grows.
    if (const int index = registry.IndexOf(entry); index >= 0) return index;
    registry.Add(entry);
    return registry.Count() - 1;
}

// A colour stays only where it says something: the type can change its colour, and has another of its own.
static void CleanLayout(LevelData::GridLayout& layout) {
    const auto configs = Data::GameData::Get()->staticConfig->GetTileConfigs();
    for (CompositeGroupedTileType& composite : layout.tiles) {
        for (GroupedTileType& tile : composite.tiles) {
            // Random tiles keep their colour whatever their configuration says, and so does a type
            // that has no configuration.
            const bool isRandom =
                tile.type == TileType::MatchableRandom || tile.type == TileType::MatchableRandomNonMatching;
            const auto config = configs.find(tile.type);
            if (isRandom || config == configs.end()) continue;
            if (config->second->matchGroup == tile.group || !config->second->canChangeGroup) {
                tile.group = MatchGroup::None;
            }
        }
    }
}

// Orders one cell's layers by the sorting order of their types. The sort is stable, so layers of
// equal order keep the editor's sequence; a type without layer data counts as 0.
static void SortLayerStack(Stored::LayerStack& stack, const LevelData::LayerRegistry& layerTypes) {
    std::ranges::stable_sort(stack, {}, [&](int entry) {
        const auto layer = Data::GameData::Get()->staticConfig->GetLayerData(layerTypes[entry]);
        return layer ? layer->data.sortingOrder : 0;
    });
}

static Stored::GridLayout FromEditorLayout(LevelData::GridLayout& editorLayout, int width, int height,
                                           LevelData::TileRegistry& tileTypes, LevelData::LayerRegistry& layerTypes) {
    // This changes the editor's own layout too. It has to come before the registration below, or
    // two tiles that differ only in a meaningless colour would take two registry entries.
    CleanLayout(editorLayout);
    Stored::GridLayout layout{.spawners = editorLayout.spawners,
                              .tiles = GenericList<int>::Filled(editorLayout.tiles.Count(), 0),
                              .layerStacks = GenericList<Stored::LayerStack>::Filled(editorLayout.layers.Count(), {}),
                              .tileOverrides = editorLayout.tileOverrides,
                              .componentOverrides = editorLayout.componentOverrides};
    // With an empty registry this puts None at position 0, the value that new cells get in
    // ResizeGridLayout. The search goes by outer type, so a tile without levels also counts as
    // None.
    if (std::ranges::find(tileTypes, TileType::None, OuterType) == tileTypes.end()) {
        tileTypes.Add(CompositeGroupedTileType(TileType::None));
    }
    Registered(layerTypes, LayerType::None);

    for (int i = 0; i < editorLayout.tiles.Count(); ++i) {
        // The editor has the bottom row first, the files the top row. On a 5 by 5 board, cell 0 at
        // the bottom left goes to 0 + 5 * (4 - 0) = 20, the start of the last stored row.
        layout.tiles[LevelData::GetFlippedIndex(i, width, height)] = Registered(tileTypes, editorLayout.tiles[i]);
    }
    bool hasLayers = false;
    for (int i = 0; i < editorLayout.layers.Count(); ++i) {
        Stored::LayerStack& stack = layout.layerStacks[LevelData::GetFlippedIndex(i, width, height)];
        for (const LayerType type : editorLayout.layers[i]) {
            if (type == LayerType::Reference) continue; // the loader makes its own
            stack.Add(Registered(layerTypes, type));
            hasLayers = hasLayers || type != LayerType::None;
        }
        // The entries are positions in layerTypes by now, and the sort looks up their types there,
        // so it has to follow the registration.
        SortLayerStack(stack, layerTypes);
    }
    // A board whose stacks hold nothing but None is stored without stacks; ToEditorLayout reads a
    // missing stack as an empty one.
    if (!hasLayers) layout.layerStacks.Clear();
    return layout;
}

// The cascade shares the tile registry with the boards, so its entries and those of the cells are
// positions in the same list. Repeated tiles stay repeated, in their order.
static GenericList<int> FromEditorCascade(const GenericList<CompositeGroupedTileType>& cascade,
                                          LevelData::TileRegistry& tileTypes) {
    GenericList<int> entries;
    for (const CompositeGroupedTileType& tile : cascade) entries.Add(Registered(tileTypes, tile));
    return entries;
}

// Turns a side into the cell next to the belt's end. For a tile at 3, 2, Left gives dx = 0 - 1 =
// -1 and the point 2, 2, while Above gives 3, 3, as y grows upwards. GetWarpDirection is the way
// back.
static std::optional<ConveyorBelt::Warp> GetWarpValue(const ConveyorBelt::FlowTile& tile, WarpDirection direction) {
    if (direction == WarpDirection::None) return {};
    const int dx = (direction == WarpDirection::Right) - (direction == WarpDirection::Left);
    const int dy = (direction == WarpDirection::Above) - (direction == WarpDirection::Below);
    return ConveyorBelt::Warp{.enabled = true, .point = {tile.x + dx, tile.y + dy}};
}

// What follows from the neighbours is left out.
static GenericList<ConveyorBelt::FlowTile> SaveFlowTiles(GenericList<ConveyorBelt::FlowTile> tiles) {
    // Each axis is compared on its own, and -1 marks a value left out. For neighbours at 2, 3 and
    // 3, 3, an entry of 2, 3 in the second becomes -1, -1. The entry of the first tile and the
    // exit of the last have no neighbour here and stay as they are.
    for (int i = 1; i < tiles.Count(); ++i) {
        ConveyorBelt::FlowTile &previous = tiles[i - 1], &tile = tiles[i];
        if (tile.inX == previous.x) tile.inX = -1;
        if (tile.inY == previous.y) tile.inY = -1;
        if (previous.outX == tile.x) previous.outX = -1;
        if (previous.outY == tile.y) previous.outY = -1;
    }
    return tiles;
}

GenericList<ConveyorBelt> LevelEditorLevelData::GetConveyorBelts(const GenericList<ConveyorBeltConfig>& belts) {
    GenericList<ConveyorBelt> stored;
    for (const ConveyorBeltConfig& belt : belts) {
        // A belt without tiles is dropped, as the warps below need a first and a last tile.
        if (belt.flowTiles.IsEmpty()) continue;
        stored.Add({.flowTiles = SaveFlowTiles(belt.flowTiles),
                    .warpIn = GetWarpValue(belt.flowTiles[0], belt.warpIn),
                    .warpOut = GetWarpValue(belt.flowTiles[belt.flowTiles.Count() - 1], belt.warpOut),
                    .feedTiles = belt.feedTiles,
                    .feedLayers = belt.feedLayers});
    }
    return stored;
}

static GenericList<Stored::ExpansionArea> GetExpansionAreas(const GenericList<LevelData::ExpansionAreaConfig>& areas,
                                                            const LevelData::Grid& grid) {
    GenericList<Stored::ExpansionArea> stored;
    for (const LevelData::ExpansionAreaConfig& area : areas) {
        GenericList<int> cells;
        for (const Point point : area.area) {
            // On a board 5 wide, the point 5, 0 would become index 5, which is the cell 0, 1.
            // Unlike the tiles, these indices are not flipped: they count from the bottom row in
            // the files too.
            if (grid.Contains(point)) cells.Add(grid.ToIndex(point)); // another would name a cell of the next row
        }
        stored.Add({std::move(cells), area.objectives});
    }
    return stored;
}

// Rebuilds the files' form from the editor's. The registries start empty, so types no longer in
// use disappear and positions may change; that is why the sub-grids are rebuilt in the same pass.
// Fields without a counterpart in the editor's form keep what levelConfig had.
void LevelEditorLevelData::ApplyToLevelConfig() {
    LevelConfiguration& level = levelConfig;
    level.tileTypes.Clear();
    level.layerTypes.Clear();
    level.subGrids.Clear();
    for (SubGrid& subGrid : subGrids) {
        Stored::SubGrid stored{.number = subGrid.number,
                               .forcedMoves = subGrid.forcedMoves,
                               .multiGridTiles = subGrid.multiGridTiles,
                               .multiGridLayers = subGrid.multiGridLayers,
                               .conveyorBelts = GetConveyorBelts(subGrid.conveyorBeltConfigs),
                               .expansionAreas = GetExpansionAreas(subGrid.expansionAreas, grid)};
        if (subGrid.grid) {
            stored.grid = FromEditorLayout(*subGrid.grid, grid.width, grid.height, level.tileTypes, level.layerTypes);
        }
        stored.cascade = FromEditorCascade(subGrid.cascade, level.tileTypes);
        level.subGrids.Add(std::move(stored));
    }

    // This has to compare before level.difficulty is overwritten below. While the difficulty stays
    // the same, a label that was loaded with the level is kept, even if it is not the usual one
    // for that difficulty.
    if (level.difficulty != int(config.difficulty)) { // the rewards go by the label
        level.difficultyLabel = int(LevelConfiguration::LevelDifficultyToLabel(config.difficulty));
    }
    level.revision = config.revision;
    level.difficulty = int(config.difficulty);
    level.width = grid.width;
    level.height = grid.height;
    level.visibleHeight = grid.visibleHeight;
    level.slideSteps = grid.slideSteps;
    level.turns = config.moves;
    level.objectives = config.objectives;
    level.tileGroups = config.tileGroups;
    level.spawnerGroups = config.spawnerGroups;
    level.fixedSeeds = config.fixedSeeds;
    level.loopToGrid = config.loopToGrid;
    level.objectiveBoost.reset();
    // A threshold below 1 means no boost, and the field is left unset; Load then reads a missing
    // boost as the default values.
    if (config.boostThreshold >= 1) level.objectiveBoost = {config.boostThreshold, config.boostAmount};
    level.preGameBoosterPlacement =
        config.preGameBoosterPlacement.FindAll([](const auto& placement) { return !placement.points.IsEmpty(); });
    level.tuningSessions = tuningSessions;
    // The assignment above has just given tileGroups a value, so it can be dereferenced even if
    // the loaded level had none.
    for (Stored::RandomTileGroup& group : *level.tileGroups) {
        if (group.conditions && group.conditions->conditions.IsEmpty()) group.conditions.reset();
    }

    // Comes after the last change to levelConfig, since a test play reads its level from the file
    // written here.
    SaveTempFile();
    RefreshRequiredVersion();
}

// Other empty lists need nothing here: the format of the files leaves them out.
const LevelConfiguration& LevelEditorLevelData::CleanLevelConfig(bool incrementRevision) {
    // Both copies of the revision are raised together; otherwise the next ApplyToLevelConfig would
    // write the old number from config back over the new one.
    if (incrementRevision) config.revision = ++levelConfig.revision;
    for (Stored::SubGrid& subGrid : levelConfig.subGrids) {
        for (ConveyorBelt& belt : subGrid.conveyorBelts) {
            // An empty list is turned into a missing one, so that the file does not hold a list
            // without entries.
            if (belt.feedTiles && belt.feedTiles->IsEmpty()) belt.feedTiles.reset();
            if (belt.feedLayers && belt.feedLayers->IsEmpty()) belt.feedLayers.reset();
            if (!belt.HasEntry()) belt.warpIn.reset();
            if (!belt.HasExit()) belt.warpOut.reset();
        }
    }
    return levelConfig;
}

// To the editor's form

// The arrays of a file may end before the board does.
static LevelData::GridLayout ToEditorLayout(const Stored::GridLayout& layout, const LevelConfiguration& level) {
    // The reverse of FromEditorLayout. Cells start out as None without layers and are then
    // overwritten as far as the stored arrays reach, so a default layout gives an empty board of
    // full size.
    const int cells = level.width * level.height;
    LevelData::GridLayout editorLayout{
        .spawners = layout.spawners.IsEmpty() ? GenericList<int>::Filled(level.width, 0) : layout.spawners,
        .tiles = LevelData::TileRegistry::Filled(cells, CompositeGroupedTileType(TileType::None)),
        .layers = GenericList<GenericList<LayerType>>::Filled(cells, {}),
        .tileOverrides = layout.tileOverrides,
        .componentOverrides = layout.componentOverrides};
    for (int i = 0; i < cells; ++i) {
        // Flipping twice gives the first index again, so the same function serves both directions:
        // on a 5 by 5 board 20 goes to 0, and 0 to 20.
        const int cell = LevelData::GetFlippedIndex(i, level.width, level.height);
        if (i < layout.tiles.Count()) editorLayout.tiles[cell] = level.tileTypes[layout.tiles[i]];
        if (i >= layout.layerStacks.Count()) continue;
        for (const int entry : layout.layerStacks[i]) editorLayout.layers[cell].Add(level.layerTypes[entry]);
    }
    return editorLayout;
}

// Keeps the side of the warp but not its distance. The horizontal axis is looked at first, so a
// point off on both axes gives Left or Right; a disabled warp, or one on the tile itself, gives
// None.
static WarpDirection GetWarpDirection(const ConveyorBelt::FlowTile& tile,
                                      const std::optional<ConveyorBelt::Warp>& warp) {
    if (!warp || !warp->enabled) return WarpDirection::None;
    if (warp->point.x != tile.x) return warp->point.x > tile.x ? WarpDirection::Right : WarpDirection::Left;
    if (warp->point.y != tile.y) return warp->point.y > tile.y ? WarpDirection::Above : WarpDirection::Below;
    return WarpDirection::None;
}

static GenericList<LevelData::ConveyorBeltConfig> GetConveyorBeltConfigs(GenericList<ConveyorBelt> belts) {
    GenericList<LevelData::ConveyorBeltConfig> configs;
    for (ConveyorBelt& belt : belts) {
        if (belt.flowTiles.IsEmpty()) continue;
        // A belt whose flow cannot be built is logged and still added, so it does not keep the
        // rest of the level from opening.
        try {
            belt.BuildFlow();
        } catch (const std::exception& error) {
            Engine::Log::error(error.what());
        }
        configs.Add({.flowTiles = belt.flowTiles,
                     .warpIn = GetWarpDirection(belt.flowTiles[0], belt.warpIn),
                     .warpOut = GetWarpDirection(belt.flowTiles[belt.flowTiles.Count() - 1], belt.warpOut),
                     .feedTiles = belt.feedTiles,
                     .feedLayers = belt.feedLayers});
    }
    return configs;
}

// A stored board without a grid gets an empty one here, so after loading, each sub-grid has a
// layout to edit. Tile and layer positions are replaced by the types they stand for in the
// registries of the level.
static LevelData::SubGrid ToEditorSubGrid(const Stored::SubGrid& stored, const LevelConfiguration& level) {
    LevelData::SubGrid subGrid{.number = stored.number,
                               .grid = ToEditorLayout(stored.grid.value_or(Stored::GridLayout()), level),
                               .forcedMoves = stored.forcedMoves,
                               .multiGridTiles = stored.multiGridTiles,
                               .multiGridLayers = stored.multiGridLayers,
                               .conveyorBeltConfigs = GetConveyorBeltConfigs(stored.conveyorBelts)};
    for (const int entry : stored.cascade) subGrid.cascade.Add(level.tileTypes[entry]);
    for (const Stored::ExpansionArea& area : stored.expansionAreas) {
        GenericList<Point> points;
        // The reverse of Grid::ToIndex: on a board 5 wide, cell 7 is the point 2, 1.
        for (const int cell : area.area) points.Add({cell % level.width, cell / level.width});
        subGrid.expansionAreas.Add({std::move(points), area.objectives});
    }
    return subGrid;
}

// Load takes the level by value, so levelConfig stays as it is until the conversion has succeeded.
void LevelEditorLevelData::LoadFromLevelConfig() { Load(levelConfig, filePath); }

void LevelEditorLevelData::Load(LevelConfiguration level, std::string path) {
    // The upgrade comes first, so that the checks and the conversion see the upgraded level. The
    // checks, the required version and the boards are worked out in locals before the first member
    // is assigned; a new step that can throw belongs up here as well.
    level.Upgrade();
    // Sides of 1 and 64 are accepted, 0 and 65 are refused.
    if (std::min(level.width, level.height) < 1 || std::max(level.width, level.height) > MaxSize) {
        throw std::runtime_error("A board has 1 to " + std::to_string(MaxSize) + " cells along each side");
    }
    if (level.subGrids.IsEmpty()) throw std::runtime_error("Missing sub-grids");
    const auto version = Data::GameData::Get()->staticConfig->GetRequiredVersionForLevel(level);
    GenericList<SubGrid> boards;
    for (const Stored::SubGrid& stored : level.subGrids) boards.Add(ToEditorSubGrid(stored, level));
    // Sub-grids with the same number keep the order of the file. Only the editor's form is sorted:
    // levelConfig keeps the file's order until the next ApplyToLevelConfig.
    std::ranges::stable_sort(boards, {}, &SubGrid::number);

    const auto boost = level.objectiveBoost.value_or(Stored::LevelObjectiveBoost());
    config = {.revision = level.revision,
              .difficulty = Stored::LevelDifficulty(level.difficulty),
              .moves = level.turns,
              .fixedSeeds = level.fixedSeeds,
              .loopToGrid = level.loopToGrid,
              .tileGroups = level.tileGroups.value_or(GenericList<Stored::RandomTileGroup>()),
              .spawnerGroups = level.spawnerGroups.value_or(GenericList<Stored::TileSpawnerGroup>()),
              .objectives = level.objectives,
              .boostThreshold = boost.threshold,
              .boostAmount = boost.amount,
              .preGameBoosterPlacement = level.preGameBoosterPlacement};
    grid = {level.width, level.height, level.visibleHeight, level.slideSteps};
    subGrids = std::move(boards);
    tuningSessions = level.tuningSessions;
    m_requiredVersion = version;
    // The level is moved away only at the end, because the assignments above still read from it.
    levelConfig = std::move(level);
    filePath = std::move(path);
}

// Checks

void LevelEditorLevelData::Validate(const TileConfigs&) const {
    // Goes cell by cell and looks at each board in turn, so the error reported is the one with the
    // lowest cell index, counted from the bottom left. Each layout needs a tile for each cell of
    // the grid.
    for (int i = 0; i < grid.width * grid.height; ++i) {
        for (const SubGrid& subGrid : subGrids) {
            if (!subGrid.grid) continue;
            const CompositeGroupedTileType& tile = subGrid.grid->tiles[i];
            const char* fault = nullptr;
            if (OuterType(tile) == TileType::LightBulb) fault = "Light bulb not in bubble wrap";
            if (OuterType(tile) == TileType::CascadeSource && tile.tiles[0].tileGroup >= config.spawnerGroups.Count()) {
                fault = "Cascade source of a missing spawner group";
            }
            if (!fault) continue;
            const auto [x, y] = grid.ToPoint(i);
            throw std::runtime_error(fault + (" in grid " + std::to_string(subGrid.number)) + " at " +
                                     std::to_string(x) + ", " + std::to_string(y));
        }
    }
    for (int i = 0; i < config.spawnerGroups.Count(); ++i) {
        // An entry is a position in config.tileGroups, so with 3 groups 0 to 2 are valid. The
        // message counts spawner groups from 1, the loop from 0.
        for (const Stored::AllowedRandomTileGroup& entry : config.spawnerGroups[i].tileGroups) {
            if (entry.group >= 0 && entry.group < config.tileGroups.Count()) continue;
            throw std::runtime_error("Invalid tile group in spawner group #" + std::to_string(i + 1));
        }
    }
}

void LevelEditorLevelData::RefreshRequiredVersion() {
    // Reads levelConfig, so edits count only once ApplyToLevelConfig has carried them over.
    m_requiredVersion = Data::GameData::Get()->staticConfig->GetRequiredVersionForLevel(levelConfig);
}

// Temporary files

static std::string TempFolder() {
    // The folder lies beside the data folder, not in it: for Project/Data it is Project/Temp.
    return (std::filesystem::path(ProjectFolder::Data()).parent_path() / "Temp").string();
}

template<class T> static std::optional<T> ReadTempFile(const char* name) {
    const auto text = Engine::Files::read(TempFolder() + "/" + name);
    return text ? std::optional(Base::fromJson<T>(*text)) : std::nullopt;
}

// Each write waits for the disk, at the end of every stroke, so a file that would stay the same is left alone.
template<class T> static void WriteTempFile(const T& value, const char* name) {
    const std::string path = TempFolder() + "/" + name;
    // The text compared has to match what the export writes, down to the indentation and the last
    // line break. If the two formats drift apart, the file is written on each call.
    if (Engine::Files::read(path) == Base::toJson(value, {.indented = true}) + "\n") return;
    Kesmar::IO::JsonExport::Export(value, path, {.prettyPrint = true});
}

void LevelEditorLevelData::SaveTempFile() {
    // The path travels in the name of the level, where RestoreTempFile and wake find it again.
    levelConfig.name = filePath;
    Engine::Files::makeFolders(TempFolder());
    WriteTempFile(levelConfig, LevelTempFile);
    WriteTempFile(preGameBoosters, BoostersTempFile);
    WriteTempFile(metaCollectibles, CollectiblesTempFile);
}

std::optional<LevelConfiguration> LevelEditorLevelData::LoadTempFile() {
    return ReadTempFile<LevelConfiguration>(LevelTempFile);
}

// The path comes back too, or the next save would put this level over the one that was open.
bool LevelEditorLevelData::RestoreTempFile() {
    const auto level = LoadTempFile();
    if (level) Load(*level, level->name);
    return level.has_value();
}

void LevelEditorLevelData::wake() {
    // Without a file, the flags that the component already has are kept.
    preGameBoosters = ReadTempFile<GenericList<bool>>(BoostersTempFile).value_or(preGameBoosters);
    metaCollectibles = ReadTempFile<GenericList<bool>>(CollectiblesTempFile).value_or(metaCollectibles);

    // In play mode the level is only put aside for the grid's start, and the editor's form is left
    // alone. Back in the editor, a level set aside shows that a test play came before: it is taken
    // out, so that a later wake does not load it again, and the file is preferred over it if there
    // is one.
    if (PlayMode::Get().isOn) {
        const auto level = LoadTempFile();
        *s_configurationToTest = level ? std::make_shared<const LevelConfiguration>(*level) : nullptr;
    } else if (const auto tested = std::exchange(*s_configurationToTest, nullptr)) {
        Load(LoadTempFile().value_or(*tested), tested->name);
    }
}

} // namespace Dunmere::LevelEditor
