#pragma once

#include "client/devtools/level_editor/level_editor_level_data.h"
#include "engine/loop/per_run.h"

#include <optional>
#include <set>
#include <string>

namespace Dunmere::LevelEditor {

// What outlasts the editor's scene while a level is tested. The level itself travels in the temporary files.
struct PlayMode {
    // A board as it last stood in the test play.
    struct PlayedBoard {
        int index = 0; // among the sub-grids
        LevelEditorLevelData::GridLayout layout;
    };

    bool isOn = false;
    int board = 0;               // the one that the editor showed
    bool playsOnlyBoard = false; // instead of the whole level
    bool hasUnsavedWork = false;
    std::optional<PlayedBoard> playedBoard;
    // In place of those in the save: each try teaches what the level would teach a new player.
    std::set<std::string> tutorialNamesShown{}, forcedMovesShown{};

    static PlayMode& Get() {
        static Engine::PerRun<PlayMode> mode;
        return *mode;
    }
};

} // namespace Dunmere::LevelEditor
