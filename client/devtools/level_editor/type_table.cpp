/*
 * Gathers component types of the level editor in one constant table, with an entry made by
 * Engine::type for each. The headers above it supply the full classes; record_form.h, for one,
 * only declares Dropdown, TextInput, Toggle and UiRect ahead, and their definitions come from the
 * includes here.
 */
#include "client/type_table.h"

#include "client/board_view/grid_blueprint_mapping.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_path_view.h"
#include "client/devtools/level_editor/draw_camera_aspect_gizmo.h"
#include "client/devtools/level_editor/editor_board.h"
#include "client/devtools/level_editor/editor_palettes.h"
#include "client/devtools/level_editor/editor_settings.h"
#include "client/devtools/level_editor/editor_viewport.h"
#include "client/devtools/level_editor/file_panel.h"
#include "client/devtools/level_editor/level_editor_grid.h"
#include "client/devtools/level_editor/level_editor_scene.h"
#include "client/devtools/level_editor/level_editor_toolbars.h"
#include "client/devtools/level_editor/markers.h"
#include "client/devtools/level_editor/record_form.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text_input.h"
#include "engine/interface/toggle.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

// The table stands outside the namespaces, so the names are written in full, and they are kept in
// alphabetical order. A const at this level is private to its source file unless a header declares
// it extern.
const Engine::Types levelEditorTypes = {
    Engine::type<DrawCameraAspectGizmo>(),
    Engine::type<Dunmere::EditorTileGroup>(),
    Engine::type<Dunmere::LevelEditor::EditorBoard>(),
    Engine::type<Dunmere::LevelEditor::EditorPalettes>(),
    Engine::type<Dunmere::LevelEditor::EditorSettings>(),
    Engine::type<Dunmere::LevelEditor::EditorViewport>(),
    Engine::type<Dunmere::LevelEditor::FilePanel>(),
    Engine::type<Dunmere::LevelEditor::LevelEditorGrid>(),
    Engine::type<Dunmere::LevelEditor::LevelEditorScene>(),
    Engine::type<Dunmere::LevelEditor::LevelEditorTile>(),
    Engine::type<Dunmere::LevelEditor::LevelEditorToolbars>(),
    Engine::type<Dunmere::LevelEditor::RecordForm>(),
};
