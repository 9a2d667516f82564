#pragma once

#include "client/common.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/game_version.h"
#include "engine/loop/per_run.h"
#include "engine/objects/scene_object.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Core::GameShared {
class Cell;
}

namespace Dunmere::LevelEditor {

using Core::GameShared::CompositeGroupedTileType;

// On which side of its end a belt goes on.
enum class WarpDirection : int { None = 0, Left = 1, Right = 2, Above = 3, Below = 4 };
BOOST_DESCRIBE_ENUM(WarpDirection, None, Left, Right, Above, Below)

// The type of the outermost level; None for a tile without levels.
inline TileType OuterType(const CompositeGroupedTileType& tile) {
    return tile.tiles.IsEmpty() ? TileType::None : tile.tiles[0].type;
}

inline bool IsBlinder(LayerType type) { return type >= LayerType::BlindersHz && type <= LayerType::BlindersVtInv; }

// One level while it is edited. The tools work on the editor's form, in which every cell holds its tile and layers
// themselves; `levelConfig` is the form of the files, with registries and positions in them. Through temporary files
// the level travels into a test play and back.
class LevelEditorLevelData : public Engine::Component {
public:
    using Override = Core::GameShared::Override;
    using TileRegistry = GenericList<CompositeGroupedTileType>;
    using LayerRegistry = GenericList<LayerType>;
    using TileConfigs = std::map<TileType, const TileObjectConfig*>;

    static constexpr int MaxSize = 64; // of a board, along each side

    // What holds for the whole level.
    struct Config {
        int revision = 0;
        Core::GameShared::LevelDifficulty difficulty{};
        int moves = 1;
        GenericList<int> fixedSeeds;
        int loopToGrid = 0;
        GenericList<Core::GameShared::RandomTileGroup> tileGroups;
        GenericList<Core::GameShared::TileSpawnerGroup> spawnerGroups;
        GenericList<Objective> objectives;
        int boostThreshold = 0;
        int boostAmount = 0;
        GenericList<Core::GameShared::PreGameBoosterPlacement> preGameBoosterPlacement;
    };

    // The size of all boards.
    struct Grid {
        int width = 5;
        int height = 5;
        int visibleHeight = 0;
        int slideSteps = 0;

        bool Contains(Point cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < width && cell.y < height; }
        int ToIndex(Point cell) const { return cell.x + width * cell.y; }
        Point ToPoint(int index) const { return {index % width, index / width}; }
    };

    // The cells of one board, the bottom row first.
    struct GridLayout {
        GenericList<int> spawners;
        GenericList<CompositeGroupedTileType> tiles;
        GenericList<GenericList<LayerType>> layers;
        GenericList<Override> tileOverrides, componentOverrides;
    };

    struct ConveyorBeltConfig {
        GenericList<ConveyorBelt::FlowTile> flowTiles;
        WarpDirection warpIn = WarpDirection::None, warpOut = WarpDirection::None;
        std::optional<GenericList<ConveyorBelt::AllowedFeedTile>> feedTiles;
        std::optional<GenericList<ConveyorBelt::AllowedFeedLayer>> feedLayers;
    };

    struct ExpansionAreaConfig {
        GenericList<Point> area;
        GenericList<Objective> objectives;
    };

    // One board.
    struct SubGrid {
        bool isLoaded = false; // the editor shows it
        int number = 0;
        std::optional<GridLayout> grid;
        GenericList<Core::GameShared::ForcedMoveGroup> forcedMoves;
        GenericList<CompositeGroupedTileType> cascade;
        GenericList<TileType> multiGridTiles;
        GenericList<LayerType> multiGridLayers;
        GenericList<ConveyorBeltConfig> conveyorBeltConfigs;
        GenericList<ExpansionAreaConfig> expansionAreas;
    };

    Config config;
    Grid grid;
    GenericList<ConveyorBeltConfig> conveyorBeltConfigs; // the conversions use those of the sub-grids
    LevelConfiguration levelConfig;
    std::string filePath; // below the project's data folder; empty for a level that was never saved
    GenericList<SubGrid> subGrids;
    GenericList<Point> respawningTiles;
    GenericList<bool> preGameBoosters;  // of a test play, by position in the static configuration
    GenericList<bool> metaCollectibles; // the same, in the economy's
    GenericList<Core::GameShared::LevelTuningSession> tuningSessions;

    static std::shared_ptr<const LevelConfiguration> ConfigurationToTest() { return *s_configurationToTest; }
    Core::GameShared::GameVersion RequiredVersion() const { return m_requiredVersion; }

    void wake() override;

    void ApplyToLevelConfig(); // also writes the temporary files
    // These two throw for a level that the editor's form cannot hold; then nothing has changed.
    void LoadFromLevelConfig();
    void Load(LevelConfiguration level, std::string path);
    const LevelConfiguration& CleanLevelConfig(bool incrementRevision);
    void Validate(const TileConfigs& tileConfigs) const; // throws the first error
    void RefreshRequiredVersion();
    bool RestoreTempFile(); // false when there is none

    // Between the two orders of cells, in both directions.
    static int GetFlippedIndex(int index, int width, int height) {
        return index % width + width * (height - 1 - index / width);
    }
    static GenericList<ConveyorBelt> GetConveyorBelts(const GenericList<ConveyorBeltConfig>& belts);

    // A board as it stands in a play.
    static GridLayout GetLayout(const ::Grid& gameGrid, const GridLayout* baseLayout,
                                const GenericList<const Core::GameShared::Cell*>& spawnerCells);
    // These work on `levelConfig`: apply the editor's form first. New cells get the tile 0, which only then is None.
    LevelConfiguration CreateSpinLevel(int gridId) const;
    void ResizeGrid(int oldWidth, int oldHeight, int width, int height);
    static Core::GameShared::GridLayout ResizeGridLayout(const Core::GameShared::GridLayout& layout, int oldWidth,
                                                         int oldHeight, int width, int height);

private:
    void SaveTempFile();
    static std::optional<LevelConfiguration> LoadTempFile();

    Core::GameShared::GameVersion m_requiredVersion{0, 0, 0};
    static inline Engine::PerRun<std::shared_ptr<const LevelConfiguration>> s_configurationToTest;

    BOOST_DESCRIBE_CLASS(LevelEditorLevelData, (Engine::Component), (), (), ())
};
// In the order in which the editor's form shows them.
BOOST_DESCRIBE_STRUCT(LevelEditorLevelData::Config, (),
                      (moves, difficulty, objectives, tileGroups, spawnerGroups, preGameBoosterPlacement, fixedSeeds,
                       loopToGrid, boostThreshold, boostAmount, revision))
BOOST_DESCRIBE_STRUCT(LevelEditorLevelData::Grid, (), (width, height, visibleHeight, slideSteps))
BOOST_DESCRIBE_STRUCT(LevelEditorLevelData::ConveyorBeltConfig, (), (warpIn, warpOut, feedTiles, feedLayers, flowTiles))
BOOST_DESCRIBE_STRUCT(LevelEditorLevelData::ExpansionAreaConfig, (), (objectives, area))

} // namespace Dunmere::LevelEditor
