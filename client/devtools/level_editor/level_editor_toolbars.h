#pragma once

#include "client/common.h"
#include "core/board/config/piece_types.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"

#include <string>
#include <vector>

namespace Dunmere::LevelEditor {

// What is edited: the first board, another one, or the rigged refill. Flags.
enum class ToolModes : int { Main = 1, Spin = 2, Grid = 3, Cascade = 4, All = 7 };
BOOST_DESCRIBE_ENUM(ToolModes, Main, Spin, Grid, Cascade, All)

// The tools of the editor's palettes. Categories of the same name make one palette.
class LevelEditorToolbars : public Engine::DataAsset {
public:
    template<class Tool> struct Category {
        std::string name;
        Ref<Engine::Sprite> icon;
        int width = 6; // tools in a row
        bool visible = true;
        ToolModes modes = ToolModes::Grid;
        std::vector<Tool> tools;

        bool IsShownIn(ToolModes mode) const { return visible && (int(modes) & int(mode)) != 0; }

        BOOST_DESCRIBE_CLASS(Category, (), (name, icon, width, visible, modes, tools), (), ())
    };

    template<class Tool> struct ToolbarIcon {
        Tool tool{};
        Ref<Engine::Sprite> icon;
        std::string text; // written on it

        BOOST_DESCRIBE_CLASS(ToolbarIcon, (), (tool, icon, text), (), ())
    };

    struct GroupedTile {
        TileType tile = TileType::None;
        MatchGroup group = MatchGroup::None;
        int hp = 1;

        bool operator==(const GroupedTile&) const = default;
    };

    struct Frame {
        TileType tile = TileType::None;
        int hp = 1;
    };

    struct CompositeTileFrame {
        TileType tile = TileType::None;
        int maxHP = 1;
    };

    struct CompositeTileFrameGroup {
        std::vector<CompositeTileFrame> frames;
    };

    // Stands for each base tile inside one frame of each group, the first group innermost, with all hit points.
    struct CompositeTile {
        std::vector<GroupedTile> baseTiles;
        std::vector<CompositeTileFrameGroup> frameGroups;
    };

    struct LayerCategory : Category<LayerType> {
        bool addBeforeTiles = false; // its palette stands above those of the tiles
    };

    using TileCategory = Category<TileType>;
    using GroupedTileCategory = Category<GroupedTile>;
    using FrameCategory = Category<Frame>;
    using CompositeTileCategory = Category<CompositeTile>;
    using TileIcon = ToolbarIcon<TileType>;
    using GroupedTileIcon = ToolbarIcon<GroupedTile>;
    using LayerIcon = ToolbarIcon<LayerType>;

    std::vector<TileCategory> tileCategories;
    std::vector<TileIcon> tileIcons;
    std::vector<GroupedTileCategory> groupedTileCategories, pathTileCategories;
    std::vector<GroupedTileIcon> groupedTileIcons;
    std::vector<FrameCategory> frameCategories;
    std::vector<CompositeTileCategory> compositeTileCategories;
    std::vector<LayerCategory> layerCategories;
    std::vector<LayerIcon> layerIcons;

    // An empty one for a tool that has none.
    template<class Tool> static ToolbarIcon<Tool> FindIcon(const std::vector<ToolbarIcon<Tool>>& icons, Tool tool) {
        for (const ToolbarIcon<Tool>& icon : icons) {
            if (icon.tool == tool) return icon;
        }
        return {};
    }

private:
    BOOST_DESCRIBE_CLASS(LevelEditorToolbars, (Engine::DataAsset),
                         (tileCategories, tileIcons, groupedTileCategories, pathTileCategories, groupedTileIcons,
                          frameCategories, compositeTileCategories, layerCategories, layerIcons),
                         (), ())
};
BOOST_DESCRIBE_STRUCT(LevelEditorToolbars::GroupedTile, (), (tile, group, hp))
BOOST_DESCRIBE_STRUCT(LevelEditorToolbars::Frame, (), (tile, hp))
BOOST_DESCRIBE_STRUCT(LevelEditorToolbars::CompositeTileFrame, (), (tile, maxHP))
BOOST_DESCRIBE_STRUCT(LevelEditorToolbars::CompositeTileFrameGroup, (), (frames))
BOOST_DESCRIBE_STRUCT(LevelEditorToolbars::CompositeTile, (), (baseTiles, frameGroups))
BOOST_DESCRIBE_STRUCT(LevelEditorToolbars::LayerCategory, (LevelEditorToolbars::Category<LayerType>), (addBeforeTiles))

} // namespace Dunmere::LevelEditor
