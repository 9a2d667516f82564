#pragma once

#include "client/devtools/level_editor/board_painter.h"
#include "client/devtools/level_editor/level_editor_grid.h"
#include "client/devtools/level_editor/level_editor_toolbars.h"

#include <string>
#include <tuple>
#include <vector>

namespace Engine {
class Button;
class SdfText;
class UiRect;
} // namespace Engine

namespace Dunmere::LevelEditor {

// The tools beside the board: those of the toolbar asset, and those that the level itself brings, such as its tile
// groups. One is chosen. A tool's button is named like the tool.
class EditorPalettes : public Engine::Component {
public:
    void Show(ToolModes mode, int board); // does nothing while the tools stay the same

    const Brush& Chosen() const { return m_chosen; }
    std::string NameAt(Vector2 screenPoint) const; // of the tool there, or empty

private:
    struct Tool {
        Brush brush;
        std::string name;
        Ref<Engine::Sprite> icon;
        std::string text;
        Ref<Engine::Sprite> innerIcon; // of what a frame holds
    };

    struct Palette {
        std::string name;
        Ref<Engine::Sprite> icon;
        int width = 6;
        std::vector<Tool> tools;
    };

    class Collector;

    void AddPalette(const Palette& palette, float& top);
    void Choose(const Tool& tool);

    // Set by the scene
    Ref<LevelEditorGrid> m_grid;
    Ref<Engine::UiRect> m_content;
    Ref<Engine::SdfText> m_chosenName;
    Ref<Engine::SceneObject> m_heading;
    Ref<Engine::Button> m_tool;
    Ref<Engine::Sprite> m_beltIcon, m_areaIcon, m_placementIcon;

    std::tuple<ToolModes, int, int> m_shownFor; // and for how many tile groups and areas
    std::vector<std::pair<Ref<Engine::Button>, Brush>> m_buttons;
    Brush m_chosen;

    BOOST_DESCRIBE_CLASS(EditorPalettes, (Engine::Component), (), (),
                         (m_grid, m_content, m_chosenName, m_heading, m_tool, m_beltIcon, m_areaIcon, m_placementIcon))
};

} // namespace Dunmere::LevelEditor
