// Opening, saving and testing.
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/devtools/level_editor/board_painter.h"
#include "client/devtools/level_editor/editor_settings.h"
#include "client/devtools/level_editor/file_panel.h"
#include "client/devtools/level_editor/level_editor_grid.h"
#include "client/devtools/level_editor/level_editor_scene.h"
#include "client/devtools/level_editor/level_files.h"
#include "client/devtools/level_editor/play_mode.h"
#include "client/scenes/scene_manager.h"
#include "core/rules/bot/level_play.h"

#include <stdexcept>

namespace Dunmere::LevelEditor {

void LevelEditorScene::OpenFirstLevel() {
    if (!Level().subGrids.IsEmpty()) { // back from a test play
        // The scene object is new after a test play, so its flag and board index come back from
        // PlayMode, where StartTestPlay left them.
        m_hasUnsavedWork = PlayMode::Get().hasUnsavedWork;
        return ShowBoard(PlayMode::Get().board, false);
    }
    // A new level is loaded first in any case. If the wanted one then fails, the editor still has
    // a level with a board, and the error from Try stays visible because it comes after the
    // message was cleared.
    Load(LevelFiles::NewLevel(), "");
    if (m_grid->levelConfigToLoad) {
        Try([this] { Load(*m_grid->levelConfigToLoad, m_grid->levelConfigToLoad->name); });
    } else if (!m_grid->levelToLoad.empty()) {
        Try([this] { OpenFile(m_grid->levelToLoad); });
    }
}

void LevelEditorScene::Load(const LevelConfiguration& level, const std::string& path) {
    Level().Load(level, path);
    m_hasUnsavedWork = false;
    LevelReplaced();
}

void LevelEditorScene::OpenFile(const std::string& name) {
    const std::string path = LevelFiles::ToPath(name);
    // The file is read before the level is touched, so one that cannot be read leaves the present
    // work as it is.
    Load(LevelFiles::Read(path), path);
}

void LevelEditorScene::LevelReplaced() {
    // Shared by Load and Restore. The respawning tiles and the played board belong to the level
    // that was there before.
    Level().respawningTiles.Clear();
    PlayMode::Get().playedBoard.reset();
    ShowBoard(0, false);
    Tell("");
}

void LevelEditorScene::AskToDropWork(Action action) {
    // The action runs now or after the answer, and inside Try both ways, so actions may throw
    // freely.
    if (m_hasUnsavedWork) return Ask("Drop the changes?", "This level is not saved.", "Drop them", std::move(action));
    Try(action);
}

void LevelEditorScene::New() {
    AskToDropWork([this] { Load(LevelFiles::NewLevel(), ""); });
}

void LevelEditorScene::Open() {
    m_filePanel->AskToOpen(Level().filePath,
                           [this](const std::string& name) { AskToDropWork([this, name] { OpenFile(name); }); });
}

void LevelEditorScene::Restore() {
    AskToDropWork([this] {
        if (!Level().RestoreTempFile()) throw std::runtime_error("There is nothing to restore");
        m_hasUnsavedWork = true;
        LevelReplaced();
        // LevelReplaced clears the message, so this has to follow it.
        Tell("Restored the last work");
    });
}

// Saving

// Some faults, such as a hose without a path, are found only by the rules as they lay out a board.
static void LayOutEachBoard(const LevelConfiguration& level) {
    for (const Core::GameShared::SubGrid& board : level.subGrids) {
        // Each board is tried in a copy of the level that holds it alone as number 1. Constructing
        // the play does the test, and the fixed seed makes it repeatable. The error names the
        // number in the real level: if the third board fails, it begins with "Board 3: ".
        const auto alone = std::make_shared<LevelConfiguration>(level);
        alone->subGrids = {board};
        alone->subGrids[0].number = 1;
        try {
            const Core::GameShared::LevelPlay play({.sessionConfig = {.randomSeed = 1},
                                                    .levelConfig = alone,
                                                    .masterConfig = Player::Instance()->MasterConfig()});
        } catch (const std::exception& error) {
            throw std::runtime_error("Board " + std::to_string(board.number) + ": " + error.what());
        }
    }
}

void LevelEditorScene::Check() {
    // The edits go into the configuration first, since the later checks read that. The first fault
    // ends the check with an exception, so callers run it inside Try. Laying out the boards comes
    // last, once the structure has passed.
    Level().ApplyToLevelConfig();
    Level().Validate(Data::GameData::Get()->staticConfig->GetTileConfigs());
    const LevelConfiguration& level = m_grid->GetLevelConfigForSaving(false);
    auto problem = level.Validate(*Data::GameData::Get()->GetStaticConfiguration());
    if (!problem) problem = level.CheckStructure();
    if (problem) throw std::runtime_error(*problem);
    LayOutEachBoard(level);
}

void LevelEditorScene::Save() {
    if (Level().filePath.empty()) return SaveAs();
    Try([this] { SaveTo(LevelFiles::ToPath(Level().filePath)); });
}

void LevelEditorScene::SaveAs() {
    m_filePanel->AskToSave(Level().filePath, [this](const std::string& name) {
        // The panel calls back after SaveAs has returned, so ToPath needs a Try here. Saving over
        // the level's own file asks nothing.
        Try([&] {
            const std::string path = LevelFiles::ToPath(name);
            if (path == Level().filePath || !LevelFiles::Exists(path)) return SaveTo(path);
            Ask("Replace the level?", path + " exists already.", "Replace", [this, path] { SaveTo(path); });
        });
    });
}

// The level takes its new name and revision only once the file has them.
void LevelEditorScene::SaveTo(const std::string& path) {
    Check();
    LevelEditorLevelData& level = Level();
    // The revision is raised in a copy, say from 4 to 5. If the check or the writing throws, the
    // level keeps its path and still counts as unsaved.
    LevelConfiguration saved = m_grid->GetLevelConfigForSaving(false);
    saved.name = path;
    ++saved.revision;
    LevelFiles::Write(saved, path);

    level.filePath = path;
    m_grid->GetLevelConfigForSaving(true);
    m_hasUnsavedWork = false;
    m_isOutOfDate = true;
    m_settings->Forget();
    Tell("Saved as revision " + std::to_string(saved.revision));
    level.ApplyToLevelConfig();
}

// Test plays

// The scene is loaded anew: its wake-up takes the level from the temporary files, and its start begins the play.
void LevelEditorScene::StartTestPlay(bool playsOnlyBoard) {
    // A second press is ignored once a play is on, and a level that fails the check does not
    // start.
    if (PlayMode::Get().isOn || !Try([this] { Check(); })) return;
    // Replaces the whole state, so a board kept from an earlier play goes as well.
    PlayMode::Get() = {
        .isOn = true, .board = m_boardIndex, .playsOnlyBoard = playsOnlyBoard, .hasUnsavedWork = m_hasUnsavedWork};
    SceneManager::LoadScene<LevelEditorScene>();
}

// Needs a played board. ShowLevel shows the button only while there is one.
void LevelEditorScene::TakePlayedBoard() {
    const std::string number = std::to_string(PlayMode::Get().playedBoard->index + 1);
    Ask("Take the played board?", "Board " + number + " becomes what it was at the end of the play.", "Take it",
        [this] {
            // Taken out as it is used, so it can be put in only once. Its index still fits:
            // resizing, removing a board and replacing the level all drop the played board, and
            // new boards are added at the end.
            const PlayMode::PlayedBoard played = *std::exchange(PlayMode::Get().playedBoard, std::nullopt);
            BoardPainter(Level(), played.index).PutPlayedBoard(played.layout);
            ShowBoard(played.index, false);
            Changed();
        });
}

} // namespace Dunmere::LevelEditor
