// The editor's life, its strokes and boards, and what it shows.
#include "client/devtools/level_editor/level_editor_scene.h"

#include "client/devtools/level_editor/editor_board.h"
#include "client/devtools/level_editor/editor_buttons.h"
#include "client/devtools/level_editor/editor_palettes.h"
#include "client/devtools/level_editor/editor_settings.h"
#include "client/devtools/level_editor/editor_viewport.h"
#include "client/devtools/level_editor/names.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/framework/platform/build_info.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_manager.h"
#include "engine/device/dialogs.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/input.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere::LevelEditor {

// With cheats on, the load waits until the login has finished. The name travels as scene data and
// OnAwake puts it into the grid's levelToLoad. An empty name leaves that empty too, and then
// OpenFirstLevel stays with the new level.
void LevelEditorScene::Launch(const std::string& file) {
    if (!BuildInfo::HasCheats("The level editor")) return;
    PlayerLoginSystem::WhenFinished(
        [file] { SceneManager::LoadScene<LevelEditorScene>(std::make_shared<std::string>(file)); });
}

void LevelEditorScene::OnAwake() {
    SceneView::OnAwake();
    if (const auto file = GetSceneData<std::string>()) m_grid->levelToLoad = *file;
}

void LevelEditorScene::OnStart() {
    SceneView::OnStart();
    SceneLoaded();
    if (!BuildInfo::HasCheats("The level editor")) return m_grid->object()->setActive(false);
    if (PlayMode::Get().isOn) return; // the grid starts the level

    m_screen->setActive(true);
    m_viewport->strokeBegan.add(Base::Callback<void(Point)>::of<&LevelEditorScene::StrokeBegan>(this));
    m_viewport->strokeWentOn.add(Base::Callback<void(Point, Point, Point)>::of<&LevelEditorScene::StrokeWentOn>(this));
    m_viewport->strokeEnded.add(Base::Callback<void()>::of<&LevelEditorScene::StrokeEnded>(this));
    m_settings->changed.add(Base::Callback<void()>::of<&LevelEditorScene::Changed>(this));
    m_settings->resizeAsked.add(Base::Callback<void(int, int)>::of<&LevelEditorScene::ResizeAsked>(this));
    // This comes before RegisterUpdate, because ShowLevel indexes the boards with m_boardIndex and
    // needs a level that has one.
    OpenFirstLevel();
    RegisterUpdate();
}

LevelEditorLevelData& LevelEditorScene::Level() const { return *m_grid->GetLevelData(); }

// Messages and questions

bool LevelEditorScene::Try(const Action& action) {
    try {
        // What the action did before it threw stays done, so an action should do its risky steps
        // first. The result tells the caller whether to go on.
        action();
        return true;
    } catch (const std::exception& error) {
        Tell(error.what(), true);
        return false;
    }
}

void LevelEditorScene::Tell(const std::string& message, bool isError) {
    m_message->setText(message);
    m_message->setColour(isError ? Engine::Colour32(255, 138, 120) : Engine::Colour32(169, 214, 160));
}

// Returns at once, and the action runs later, only on Confirm, and inside Try. Callers need no Try
// of their own around it. Their actions capture a bare this, so they rest on the test of self
// below.
void LevelEditorScene::Ask(const std::string& title, const std::string& text, const std::string& confirm,
                           Action action) {
    Engine::Dialogs::show({title, text, confirm, "Cancel", Engine::Dialog::Answer::Other},
                          [self = Ref<LevelEditorScene>(this), action](Engine::Dialog::Answer answer) {
                              if (self && answer == Engine::Dialog::Answer::Confirm) self->Try(action);
                          });
}

// Strokes

void LevelEditorScene::StrokeBegan(Point cell) {
    const Brush& brush = m_palettes->Chosen();
    // Shift is read once for the whole stroke. Letting go of it halfway does not turn erasing into
    // painting.
    m_isErasing = Engine::Input::isShiftDown();
    m_hasMetBoard = m_board->Size().Contains(cell);
    m_isOutOfDate = true;
    brush.kind == Brush::Kind::Placement ? m_settings->Forget() : m_settings->ForgetBoard();
    BoardPainter painter(Level(), m_boardIndex);
    if (brush.kind == Brush::Kind::Select) {
        m_settings->Select(m_hasMetBoard ? std::optional(cell) : std::nullopt);
    } else if (!m_isRefill) {
        m_isErasing ? painter.Erase(brush, cell) : painter.Begin(brush, cell);
    } else if (cell.y == 0) {
        m_isErasing ? painter.EraseRefill(cell.x) : painter.PaintRefill(brush, cell.x);
    }
}

void LevelEditorScene::StrokeWentOn(Point start, Point from, Point to) {
    const Brush& brush = m_palettes->Chosen();
    // Once true, this stays true until the next stroke begins. A drag that starts beside the board
    // and crosses it therefore counts as a change, even if it ends outside again.
    m_hasMetBoard = m_hasMetBoard || m_board->Size().Contains(to);
    m_isOutOfDate = true;
    BoardPainter painter(Level(), m_boardIndex);
    if (!m_isRefill) {
        m_isErasing ? painter.Erase(brush, to) : painter.DrawOn(brush, start, from, to);
    } else if (to.y == 0 && !m_isErasing) { // erasing moves the row under the mouse
        painter.PaintRefill(brush, to.x);
    }
}

void LevelEditorScene::StrokeEnded() {
    // While a stroke runs, the level is only drawn anew. It is marked unsaved and applied to the
    // configuration here, once per stroke, and not at all for a selection or a stroke that missed
    // the board.
    if (m_hasMetBoard && m_palettes->Chosen().kind != Brush::Kind::Select) Changed();
}

void LevelEditorScene::Changed() {
    m_hasUnsavedWork = m_isOutOfDate = true;
    // The old message goes first, so that an error from the next line remains on the screen.
    Tell("");
    Try([this] { Level().ApplyToLevelConfig(); });
}

// Boards

void LevelEditorScene::ResizeAsked(int width, int height) {
    if (std::min(width, height) < 1 || std::max(width, height) > LevelEditorLevelData::MaxSize) {
        Tell("A board has 1 to " + std::to_string(LevelEditorLevelData::MaxSize) + " cells along each side", true);
    } else if (width < Level().grid.width || height < Level().grid.height) {
        Ask("Shrink the boards?", "What lies beyond the new size goes, on all boards.", "Shrink",
            [=, this] { Resize(width, height); });
    } else {
        Try([=, this] { Resize(width, height); });
    }
}

void LevelEditorScene::Resize(int width, int height) {
    LevelEditorLevelData& level = Level();
    // The order matters. What sticks out is dropped while the level still has its old size, then
    // the configuration takes the trimmed boards, is resized from the old size to the new, and is
    // read back into the level.
    for (int i = 0; i < level.subGrids.Count(); ++i) BoardPainter(level, i).DropWhatSticksOut({width, height});
    level.ApplyToLevelConfig();
    level.ResizeGrid(level.grid.width, level.grid.height, width, height);
    level.LoadFromLevelConfig();
    // The board kept from a test play was laid out in the old size, so it can no longer be taken
    // over.
    PlayMode::Get().playedBoard.reset();
    ShowBoard(m_boardIndex, m_isRefill);
    Changed();
}

// It has the shape of the one that shows, and random tiles.
void LevelEditorScene::AddBoard() {
    LevelEditorLevelData& level = Level();
    const LevelEditorLevelData::GridLayout& shown = *level.subGrids[m_boardIndex].grid;
    LevelEditorLevelData::GridLayout layout{.spawners = shown.spawners};
    for (const CompositeGroupedTileType& tile : shown.tiles) {
        // Cells without a tile keep their None, which preserves the shape. Each tile gets an empty
        // list of layers beside it, because both lists are read with the same index.
        layout.tiles.Add(OuterType(tile) == TileType::None ? tile : BoardPainter::RandomTile());
        layout.layers.Add({});
    }
    const int count = level.subGrids.Count();
    // The number follows that of the last board, so 1, 2, 3 gets a 4. The count from before the
    // addition is the index of the new board.
    level.subGrids.Add({.number = level.subGrids[count - 1].number + 1, .grid = std::move(layout)});
    ShowBoard(count, false);
    Changed();
}

void LevelEditorScene::RemoveBoard() {
    if (Level().subGrids.Count() == 1) return Tell("A level needs a board", true);
    const int number = Level().subGrids[m_boardIndex].number;
    Ask("Remove board " + std::to_string(number) + "?", "All that is on it goes.", "Remove", [this, number] {
        LevelEditorLevelData& level = Level();
        level.subGrids.RemoveAt(m_boardIndex);
        // Closes the gap in the numbers, with the comparison counting as 0 or 1: without board 2,
        // boards 1, 2, 3 become 1 and 2.
        for (auto& board : level.subGrids) board.number -= board.number > number;
        int& loop = level.config.loopToGrid;
        // The loop follows its board when that moves down: without board 2, a loop to 3 becomes 2.
        // If its own board goes, the number stays and means the next board, or the new last one:
        // of three boards without the third, 3 is capped to 2.
        loop = std::min(loop - (loop > number), level.subGrids.Count());
        PlayMode::Get().playedBoard.reset();
        ShowBoard(std::min(m_boardIndex, level.subGrids.Count() - 1), false);
        Changed();
    });
}

void LevelEditorScene::ToggleRefill() { ShowBoard(m_boardIndex, !m_isRefill); }

// What shows

void LevelEditorScene::ShowBoard(int board, bool isRefill) {
    m_boardIndex = board;
    m_isRefill = isRefill;
    for (int i = 0; i < Level().subGrids.Count(); ++i) Level().subGrids[i].isLoaded = i == board;
    m_settings->Select(std::nullopt);
    // Nothing is drawn here. The next update sees these flags and calls ShowLevel, so several
    // changes in one frame cost one drawing.
    m_isOutOfDate = m_needsFit = true;
}

void LevelEditorScene::OnUpdate() {
    // The flag is cleared before the drawing, so a change asked for meanwhile is kept for the next
    // update.
    const bool hasChanged = std::exchange(m_isOutOfDate, false);
    if (hasChanged) ShowLevel();
    if (!m_viewport->IsDrawing()) m_settings->Refresh(m_boardIndex, m_isRefill);

    const Vector2 mouse = Engine::Input::mousePosition();
    // The mouse position is stored in either case. A still mouse needs a new text too when the
    // level has changed, since another tile may lie under it.
    if (std::exchange(m_mouse, mouse) == mouse && !hasChanged) return;
    const auto cell = m_viewport->CellUnderMouse();
    m_pointedAt->setText(cell ? DescribeCell(*cell) : m_palettes->NameAt(mouse));
}

void LevelEditorScene::ShowLevel() {
    const LevelEditorLevelData& level = Level();
    m_isRefill ? m_board->ShowRow(level.subGrids[m_boardIndex].cascade) : m_board->Show(level, m_boardIndex);
    m_board->Select(m_settings->Selected());
    // During a stroke only the board keeps up. The panels wait for an update after it, and so does
    // m_needsFit, which is cleared only where the view is really fitted.
    if (m_viewport->IsDrawing()) return;

    m_palettes->Show(m_isRefill          ? ToolModes::Cascade
                     : m_boardIndex == 0 ? ToolModes::Main
                                         : ToolModes::Spin,
                     m_boardIndex);
    ShowTabs();
    ShowPlayersView();
    m_takeButton->setActive(PlayMode::Get().playedBoard.has_value());
    m_title->setText((level.filePath.empty() ? "New level" : level.filePath) + (m_hasUnsavedWork ? " *" : ""));
    m_version->setText("needs " + level.RequiredVersion().ToString());
    if (std::exchange(m_needsFit, false)) m_viewport->Fit();
}

// Their buttons stay as long as their number does: the press that has ended an editing may be on one of them.
void LevelEditorScene::ShowTabs() {
    const int count = Level().subGrids.Count();
    // A tab stands for a position, not for a certain board, so its captured index stays right when
    // boards change but their count does not.
    if (m_tabRow->childCount() != count) {
        RemoveChildren(m_tabRow);
        for (int i = 0; i < count; ++i) {
            const std::string number = std::to_string(i + 1);
            AddButton(m_tab, m_tabRow, number, number)->click.add([this, i] { ShowBoard(i, false); });
        }
    }
    for (int i = 0; i < count; ++i) ShowChosen(m_tabRow->child(i)->get<Engine::Button>(), i == m_boardIndex);
    ShowChosen(m_refillButton, m_isRefill);
}

// The level's scene scales a board so that eight or nine rows fill the same height. A sliding one begins at its top.
void LevelEditorScene::ShowPlayersView() {
    constexpr float SizeOfLevelCamera = 5.2f;
    const LevelEditorLevelData::Grid& grid = Level().grid;
    const int rows = grid.visibleHeight > 0 ? std::min(grid.visibleHeight, grid.height) : grid.height;
    // With 8 or 9 rows the size is 5.2. Beyond that it grows with the rows, 10 giving 5.2 * 10 /
    // 9, about 5.78, and below it shrinks, 6 giving 5.2 * 6 / 8 = 3.9.
    m_playersView->orthographicSize = SizeOfLevelCamera * float(rows) / float(std::clamp(rows, 8, 9));
    m_playersView->transform()->setPosition(
        (m_board->PositionOf({0, grid.height - rows}) + m_board->PositionOf({grid.width - 1, grid.height - 1})) * 0.5f);
    m_playersView->object()->setActive(!m_isRefill);
    m_grid->get<Engine::GuideLines>()->setEnabled(!m_isRefill);
}

std::string LevelEditorScene::DescribeCell(Point cell) const {
    const LevelEditorLevelData::SubGrid& board = Level().subGrids[m_boardIndex];
    // In the refill x may lie past the end of the cascade. This returns before ToIndex, which is
    // meant for cells of a board.
    if (m_isRefill) return cell.x < board.cascade.Count() ? TileName(board.cascade[cell.x]) : "The next tile";
    const int index = Level().grid.ToIndex(cell);
    std::string text = cell.ToString() + "  " + TileName(board.grid->tiles[index]);
    for (const LayerType layer : board.grid->layers[index]) text += ", " + LayerName(layer);
    return text;
}

} // namespace Dunmere::LevelEditor
