#pragma once

#include "client/devtools/level_editor/level_editor_grid.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {
class TilePathViewConfig;
class TileView;
} // namespace Dunmere

namespace Dunmere::LevelEditor {

class LevelEditorTile;

// Shows a board of the editor: a marker for each piece, and the game's own view of it. Only what has changed since the
// last time is made anew.
class EditorBoard : public Engine::Component {
public:
    void Show(const LevelEditorLevelData& level, int board);
    void ShowRow(const GenericList<CompositeGroupedTileType>& tiles); // and a free place behind them
    void Select(std::optional<Point> cell);

    const LevelEditorLevelData::Grid& Size() const { return m_size; }
    Vector3 PositionOf(Point cell) const; // in the world
    Point CellAt(Vector3 position) const; // also beside the board

private:
    using SceneObject = Ref<Engine::SceneObject>;
    using Layout = LevelEditorLevelData::GridLayout;

    // Markers, and the ids of the views that belong to them.
    struct Shown {
        std::vector<SceneObject> objects;
        std::vector<int> views;
    };

    struct ShownCell {
        std::optional<CompositeGroupedTileType> tile; // none: nothing has been shown yet
        GenericList<LayerType> layers;
        Shown ofTile, ofLayers;
    };

    void Resize(int width, int height);
    void Remove(Shown& shown);
    void ShowCells(const Layout& layout);
    bool ShowGround(Point point, const CompositeGroupedTileType& tile);
    void AddTile(Point point, const CompositeGroupedTileType& tile, Shown& shown);
    void ShowContents(const TileView& view) const;
    void AddLayers(Point point, const GenericList<LayerType>& layers, Shown& shown);
    void ShowPaths();
    void ShowDetectorEdges();
    void AddBelts(const GenericList<LevelEditorLevelData::ConveyorBeltConfig>& belts);
    void AddMarks(const LevelEditorLevelData& level, int board);

    SceneObject AddObject(SceneObject blueprint, Point point, Shown& shown) const; // none: an empty one
    void AddText(const std::string& text, SceneObject marker, Vector2 offset) const;
    const LevelEditorGrid::EditorData& Parts() const { return m_grid->editorData; }

    // Set by the scene
    Ref<LevelEditorGrid> m_grid;
    Ref<LevelEditorTile> m_tileMarker;
    SceneObject m_placementMark, m_selection;
    Ref<TilePathViewConfig> m_withoutPathPieces; // for shapes, whose views have none

    std::shared_ptr<const StaticConfiguration> m_rules;
    LevelEditorLevelData::Grid m_size{0, 0};
    std::vector<ShownCell> m_cells;
    Shown m_paths, m_marks;
    int m_lastViewId = 0;

    BOOST_DESCRIBE_CLASS(EditorBoard, (Engine::Component), (), (),
                         (m_grid, m_tileMarker, m_placementMark, m_selection, m_withoutPathPieces))
};

} // namespace Dunmere::LevelEditor
