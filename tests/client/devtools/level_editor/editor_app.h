/*
 * Runs the level editor in a test app and offers its actions as short calls. The constructor
 * copies the levels into a folder of its own and launches the editor on them, so saves do not
 * touch the originals. Larger actions are built from smaller ones: paint takes a tool and strokes
 * cells, while set and saveAs click an input, type and press Enter. Most calls run some frames, so
 * references to level data should be fetched anew after them.
 */
#pragma once

#include "client/devtools/level_editor/editor_board.h"
#include "client/devtools/level_editor/level_editor_scene.h"
#include "client/devtools/project_folder.h"
#include "client/scenes/scene_manager.h"
#include "client/support/level_app.h"
#include "engine/device/dialogs.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"
#include "support/test_folder.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>

namespace Dunmere::LevelEditor {

// The editor on a copy of the project's levels, worked with mouse and keys.
class EditorApp : public LevelApp {
public:
    // The project folder has to be set before the launch, because the editor works on its files.
    // Without cheats the editor does not open, and waiting for it would fail the test.
    explicit EditorApp(const std::string& file = "", const GameOptions& options = {}) : LevelApp(options) {
        std::filesystem::create_directory(project());
        std::filesystem::copy("content/levels", project() + "/levels", std::filesystem::copy_options::recursive);
        ProjectFolder::SetData(project());
        LevelEditorScene::Launch(file);
        if (options.hasCheats) untilEditor();
    }

    // A level below the test folder, which leaves room beside it for the Temp folder that the
    // editor writes to.
    std::string project() const { return m_folder.path() + "/content"; }
    LevelEditorLevelData& level() { return *find<LevelEditorLevelData>(); }
    LevelEditorLevelData::SubGrid& board(int index = 0) { return level().subGrids[index]; }
    const CompositeGroupedTileType& tile(Point cell) { return board().grid->tiles[level().grid.ToIndex(cell)]; }
    const GenericList<LayerType>& layers(Point cell) { return board().grid->layers[level().grid.ToIndex(cell)]; }
    std::string text(const std::string& path) { return find("Screen/" + path)->get<Engine::SdfText>()->text(); }

    // Steps once before looking, so that a change of scene just asked for can begin, then allows
    // 600 more frames. Both the board and an active screen are needed, since the editor may exist
    // while hidden.
    void untilEditor() {
        const auto stands = [this] { return find<EditorBoard>() && find("Screen")->isActive(); };
        step();
        for (int frame = 0; frame < 600 && (!stands() || SceneManager::Instance()->IsChangingScene()); ++frame) step();
        ASSERT_TRUE(stands());
    }

    void scrollTo(Ref<Engine::SceneObject> object) {
        Engine::Canvas::updateAll();
        if (const auto view = object->getInParents<Engine::ScrollView>()) {
            // The object's place as seen from the viewport. At a y of -120 the content moves up by
            // 120, which brings the object to the viewport's origin.
            const Vector3 place = view->viewport()->toWorld().inverse().point(object->transform()->position());
            view->content()->setAnchoredPosition(view->content()->anchoredPosition() - Vector2(0, place.y));
            step();
        }
    }

    void click(const std::string& path) {
        const auto object = find("Screen/" + path);
        ASSERT_TRUE(object) << path;
        scrollTo(object);
        tapOn("Screen/" + path);
    }

    void answer(bool confirms) {
        run(0.5f);
        tapOn(confirms ? "Dialog/Panel/Buttons/Confirm" : "Dialog/Panel/Buttons/Other");
        run(0.5f);
    }

    void take(const std::string& tool) { click("Palettes/Scroll/View/Content/" + tool); }
    void clickRow(const std::string& row) { click(Rows + row); }

    void enter(const std::string& input, const std::string& typed) {
        click(input);
        // Selects the old text, so that typing replaces it instead of adding to it.
        key(Engine::Key::SelectAll);
        type(typed);
        key(Engine::Key::Enter);
        run(0.05f);
    }

    void set(const std::string& row, const std::string& typed) { enter(Rows + row + "/Value", typed); }

    void choose(const std::string& row, const std::string& option) {
        clickRow(row + "/Value");
        const auto dropdown = find("Screen/" + Rows + row + "/Value")->get<Engine::Dropdown>();
        const int index = int(std::ranges::find(dropdown->options(), option) - dropdown->options().begin());
        // Child 0 of the list is not an option, so option 0 is child 1. The item is renamed to
        // give it a path that can be clicked.
        dropdown->transform()->child("List/View/Items")->child(index + 1)->setName("Wanted");
        clickRow(row + "/Value/List/View/Items/Wanted");
    }

    void saveAs(const std::string& name) {
        click("Bar/SaveAs");
        enter("Files/Window/Name", name);
        click("Files/Window/Confirm");
    }

    Vector2 onCell(Point cell) {
        return Vector2(Engine::Camera::main()->worldToScreen(find<EditorBoard>()->PositionOf(cell)));
    }

    // Gives the editor one mouse position a frame and leaves the cells between them to it. The
    // button then goes up where the pointer stands, and shift is let go for the strokes that
    // follow.
    void stroke(std::initializer_list<Point> cells, bool withShift = false) {
        Engine::Input::holdShift(withShift);
        for (const Point cell : cells) {
            Engine::Input::mouse(onCell(cell), true, false);
            step();
        }
        Engine::Input::mouse(Engine::Input::mousePosition(), false, false);
        Engine::Input::holdShift(false);
        run(0.05f);
    }

    void paint(const std::string& tool, std::initializer_list<Point> cells) {
        take(tool);
        stroke(cells);
    }

private:
    static inline const std::string Rows = "Settings/Scroll/View/Content/";

    TestFolder m_folder;
};

} // namespace Dunmere::LevelEditor
