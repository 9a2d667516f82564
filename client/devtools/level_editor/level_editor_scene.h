#pragma once

#include "client/common.h"
#include "client/scenes/scene_view.h"
#include "core/board/runtime/point.h"

#include <functional>
#include <string>
#include <vector>

namespace Engine {
class Button;
class Camera;
class SdfText;
} // namespace Engine

namespace Dunmere::LevelEditor {

class EditorBoard;
class EditorPalettes;
class EditorSettings;
class EditorViewport;
class FilePanel;
class LevelEditorGrid;
class LevelEditorLevelData;

// The root of the level editor. It joins the panels, and does what its buttons say. After each change the level goes
// into the temporary files, so that "Restore" finds it after the window was closed or another level was opened.
class LevelEditorScene : public SceneView {
public:
    static void Launch(const std::string& file); // once the player is logged in; no file: a new level

    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;

    // The buttons
    void New();
    void Open();
    void Save();
    void SaveAs();
    void Restore();
    void Play() { StartTestPlay(false); }
    void PlayBoard() { StartTestPlay(true); }
    void TakePlayedBoard();
    void AddBoard();
    void RemoveBoard();
    void ToggleRefill();

private:
    using Action = std::function<void()>;

    LevelEditorLevelData& Level() const;
    bool Try(const Action& action); // shows what it throws
    void Ask(const std::string& title, const std::string& text, const std::string& confirm, Action action);
    void AskToDropWork(Action action);
    void Tell(const std::string& message, bool isError = false);

    // Files and test plays
    void OpenFirstLevel();
    void Load(const LevelConfiguration& level, const std::string& path);
    void OpenFile(const std::string& name);
    void LevelReplaced();
    void Check();
    void SaveTo(const std::string& path);
    void StartTestPlay(bool playsOnlyBoard);

    // Editing
    void StrokeBegan(Point cell);
    void StrokeWentOn(Point start, Point from, Point to);
    void StrokeEnded();
    void ResizeAsked(int width, int height);
    void Resize(int width, int height);
    void Changed();

    // What shows
    void ShowBoard(int board, bool isRefill);
    void ShowLevel();
    void ShowTabs();
    void ShowPlayersView();
    std::string DescribeCell(Point cell) const;

    // Set by the scene
    Ref<LevelEditorGrid> m_grid;
    Ref<EditorBoard> m_board;
    Ref<EditorViewport> m_viewport;
    Ref<EditorPalettes> m_palettes;
    Ref<EditorSettings> m_settings;
    Ref<FilePanel> m_filePanel;
    Ref<Engine::SceneObject> m_screen, m_takeButton;
    Ref<Engine::Camera> m_playersView; // never draws: the aspect guides show what it would see
    Ref<Engine::Transform> m_tabRow;
    Ref<Engine::Button> m_tab, m_refillButton;
    Ref<Engine::SdfText> m_title, m_pointedAt, m_version, m_message;

    int m_boardIndex = 0;
    bool m_isRefill = false;
    bool m_hasUnsavedWork = false;
    bool m_isOutOfDate = false; // the board and the panels are shown anew in the next update
    bool m_needsFit = false;
    bool m_isErasing = false, m_hasMetBoard = false; // the running stroke
    Vector2 m_mouse;

    BOOST_DESCRIBE_CLASS(LevelEditorScene, (SceneView),
                         (New, Open, Save, SaveAs, Restore, Play, PlayBoard, TakePlayedBoard, AddBoard, RemoveBoard,
                          ToggleRefill),
                         (),
                         (m_grid, m_board, m_viewport, m_palettes, m_settings, m_filePanel, m_screen, m_takeButton,
                          m_playersView, m_tabRow, m_tab, m_refillButton, m_title, m_pointedAt, m_version, m_message))
};

} // namespace Dunmere::LevelEditor
