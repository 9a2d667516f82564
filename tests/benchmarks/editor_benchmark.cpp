// What a brush stroke costs in the level editor, on a board of 9 by 18 cells with a layer in each, without drawing.
#include "benchmarks/measures.h"
#include "client/devtools/level_editor/editor_board.h"
#include "client/devtools/level_editor/level_editor_scene.h"
#include "client/devtools/level_editor/level_files.h"
#include "client/devtools/project_folder.h"
#include "client/framework/platform/build_info.h"
#include "client/type_table.h"
#include "engine/app/app.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/input.h"
#include "engine/interface/button.h"
#include "engine/objects/scenes.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <vector>

using namespace Dunmere;
using namespace Dunmere::LevelEditor;

namespace {

constexpr float Frame = 1 / 60.f;
constexpr int Width = 9, Height = 18;

// A new level stretched to 9 by 18. Both lists are filled with width times height entries, 162
// here, so they must change together with the size.
LevelConfiguration tallLevel() {
    LevelConfiguration level = LevelFiles::NewLevel();
    level.width = Width;
    level.height = Height;
    level.layerTypes = {LayerType::Dust};
    level.subGrids[0].grid->tiles = GenericList<int>::Filled(Width * Height, 0);
    level.subGrids[0].grid->layerStacks = GenericList<Core::GameShared::LayerStack>::Filled(Width * Height, {0});
    return level;
}

// A stroke along each row, a cell a frame.
void measureStrokes(Engine::App& app, const char* tool) {
    // The tool is found by the name of its object, and its button is fired directly instead of
    // being clicked with the mouse.
    Engine::find(tool)->get<Engine::Button>()->click.fire();
    std::vector<double> cells, ends;
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < Width; ++x) {
            const Vector3 place = Engine::find<EditorBoard>()->PositionOf({x, y});
            // The button is held at the middle of the stroke's next cell before the frame is
            // timed, because the frame is what acts on the input. Finding the place stays outside
            // the time.
            Engine::Input::mouse(Vector2(Engine::Camera::main()->worldToScreen(place)), true, false);
            cells.push_back(milliseconds([&] { app.frame(Frame); }));
        }
        // Letting go at the same position ends the stroke without touching another cell. That
        // frame is kept apart, as it would otherwise distort the cost of painting: there are 18
        // ends beside 162 painted cells.
        Engine::Input::mouse(Engine::Input::mousePosition(), false, false);
        ends.push_back(milliseconds([&] { app.frame(Frame); }));
    }
    // Sorting puts the median in the middle, at index 81 of 162, and the worst frame at the back.
    std::ranges::sort(cells);
    std::ranges::sort(ends);
    std::printf("%-16s a frame that paints a cell %.2f ms (at worst %.2f); the end of a stroke %.2f ms\n", tool,
                cells[cells.size() / 2], cells.back(), ends[ends.size() / 2]);
}

} // namespace

int main() {
    const TestFolder folder;
    Engine::App app({.types = clientTypes, .data = folder.path(), .drawing = Engine::Drawing::Off});
    const_cast<BuildInfo*>(BuildInfo::Get())->cheats = true;
    ProjectFolder::SetData(folder.path() + "/content");
    LevelFiles::Write(tallLevel(), "levels/tall.json");
    // The level is opened by the name of the file just written, without folder or ending, so the
    // file must exist by now.
    LevelEditorScene::Launch("tall");
    for (int frame = 0; frame < 300; ++frame) app.frame(Frame);
    // The tools are looked up without a check later on, so an editor that has not opened has to
    // stop the run here.
    if (!Engine::find("Select")) throw std::runtime_error("The editor does not open");
    // All tools go over the same board, so the later ones paint cells that the earlier ones have
    // already changed.
    for (const char* tool : {"Matchable red", "Chain 2 hp", "Carpet"}) measureStrokes(app, tool);
    return 0;
}
