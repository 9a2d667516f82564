#pragma once

#include "client/devtools/level_editor/level_editor_grid.h"
#include "engine/objects/event.h"

#include <optional>
#include <vector>

namespace Engine {
class Button;
class ScrollView;
} // namespace Engine

namespace Dunmere::LevelEditor {

class RecordForm;

// The panel with the settings of the level, of the board that shows, and of the selected cell.
class EditorSettings : public Engine::Component {
public:
    Engine::Event<> changed;
    Engine::Event<int, int> resizeAsked; // width and height

    void wake() override;

    // The level has changed in another way, or is about to. Nothing can be set until the next `Refresh`.
    void Forget();
    void ForgetBoard(); // only a board changes, of which the level's page shows nothing
    void Refresh(int board, bool isRefill);
    void Select(std::optional<Point> cell);
    const std::optional<Point>& Selected() const { return m_cell; }

private:
    enum class Page { Level, Board, Cell };
    using OverrideFields = GenericList<Core::GameShared::OverrideField>;

    void Turn(Page page);
    void FillLevel(LevelEditorLevelData& level);
    void FillBoard(LevelEditorLevelData::SubGrid& board);
    void FillCell(LevelEditorLevelData& level, Point cell);
    void FormChanged();

    // Set by the scene
    Ref<LevelEditorGrid> m_grid;
    Ref<RecordForm> m_form;
    Ref<Engine::ScrollView> m_scrollView;
    std::vector<Ref<Engine::Button>> m_tabs; // of the pages

    Page m_page = Page::Level;
    int m_board = 0;
    bool m_isRefill = false;
    std::optional<Point> m_cell;
    // The form edits these in place of the level's own.
    LevelEditorLevelData::Grid m_size;
    OverrideFields m_tileOverrides, m_componentOverrides;

    BOOST_DESCRIBE_CLASS(EditorSettings, (Engine::Component), (), (), (m_grid, m_form, m_scrollView, m_tabs))
};

} // namespace Dunmere::LevelEditor
