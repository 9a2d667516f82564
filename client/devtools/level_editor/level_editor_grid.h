#pragma once

#include "client/devtools/level_editor/level_editor_level_data.h"
#include "engine/drawing/scene/guide_lines.h"

#include <optional>
#include <string>

namespace Engine {
class TextRenderer;
}

namespace Dunmere {
class GridBlueprintMapping;
class GridView;
} // namespace Dunmere

namespace Dunmere::LevelEditor {

class LevelEditorToolbars;

// Has the level that is edited, and draws the lines between its cells. In play mode it starts the test play.
class LevelEditorGrid : public Engine::Component, public Engine::GuideSource {
public:
    struct EditorData {
        Ref<GridView> gridView;
        Ref<GridBlueprintMapping> blueprints;       // the game's
        Ref<GridBlueprintMapping> editorBlueprints; // for what the game's would cover up
        Ref<LevelEditorToolbars> toolbars;
        Ref<Engine::TextRenderer> modifierTextBlueprint;
        Ref<Engine::Sprite> selectionToolIcon;
    };

    EditorData editorData;
    // What the editor opens first: this level, else this file, else a new level.
    std::optional<LevelConfiguration> levelConfigToLoad;
    std::string levelToLoad;

    void start() override;
    void drawGuides(std::vector<Engine::GuideLine>& lines) const override;

    Ref<LevelEditorLevelData> GetLevelData() const; // made when it is asked for first
    LevelEditorLevelData::Grid& GetGrid() const { return GetLevelData()->grid; }
    LevelEditorLevelData::Config& GetConfig() const { return GetLevelData()->config; }
    LevelConfiguration& GetLevelConfig() const { return GetLevelData()->levelConfig; }
    const LevelConfiguration& GetLevelConfigForSaving(bool incrementRevision) const {
        return GetLevelData()->CleanLevelConfig(incrementRevision);
    }

private:
    SessionConfiguration CreateSession(const LevelConfiguration& level) const;

    BOOST_DESCRIBE_CLASS(LevelEditorGrid, (Engine::Component), (editorData, levelToLoad), (), ())
};
BOOST_DESCRIBE_STRUCT(LevelEditorGrid::EditorData, (),
                      (gridView, blueprints, editorBlueprints, toolbars, modifierTextBlueprint, selectionToolIcon))

} // namespace Dunmere::LevelEditor
