/*
 * Checks the covers that hide an area of the board until it is opened: their borders, their common
 * look, their objectives and how they dissolve. The fixture builds a board whose components are
 * switched off and lays one pooled view on each cell of an area. A view knows the whole area and
 * its own cell, and from these it picks its border pieces. Tests call cover, look at the views and
 * call uncover, which gives them back to the pool for the next round.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/common.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/coroutine.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <gtest/gtest.h>
#include <set>

using namespace Core::GameShared;
using namespace Dunmere;

namespace {

// Holds the board, the camera and the views that lie on it now. The order of covers is the order
// of the cells in the area, and the tests pick views by that index.
class HiddenArea : public testing::Test {
protected:
    HiddenArea() {
        Engine::Screen::set({800, 560});
        const auto camera = Engine::make("Camera")->add<Engine::Camera>();
        camera->object()->setTag("MainCamera");
        // The middle of the largest area drawn here, 9 by 6 cells: x from 0 to 8 gives 4, y from 0
        // to 5 gives 2.5.
        camera->transform()->setPosition({4, 2.5f, -10});
        camera->orthographicSize = 3.5f;
        board = Engine::instantiate(Engine::Assets::get<GridView>("/templates/level/Board"));
        for (const auto& component : board->getAll<Engine::Component>()) component->setEnabled(false); // no start
        board->SetGridParent(board->transform());
    }

    // Gives each view the full list of cells, since its border depends on which neighbours belong
    // to the area too.
    void cover(const std::vector<Point>& area, const ExpansionAreaView::Objectives& objectives = {}) {
        const auto blueprint = Engine::Assets::get<Engine::SceneObject>("/templates/board/AreaCover");
        for (const Point point : area) {
            const auto view = Kesmar::SceneObjectPool::New(blueprint)->get<ExpansionAreaView>();
            view->transform()->setParent(board->transform());
            view->transform()->setLocalPosition(board->PointToPosition(point));
            view->Init(board);
            view->SetPosition(point);
            view->SetExpansionArea(area, objectives, point);
            covers.push_back(view);
        }
    }
    // The view lets go of its own things first, then its object goes to the pool. Without the
    // clear, the next cover would append to these views and the indices would point at old ones.
    void uncover() {
        for (const auto& view : covers) {
            view->Dispose(true);
            Kesmar::SceneObjectPool::Dispose(view->object(), true);
        }
        covers.clear();
    }

    // The pieces of the border that show, without the sides themselves.
    static std::set<std::string> corners(const ExpansionAreaView& view) {
        std::set<std::string> names;
        for (const auto& piece : view.transform()->child("Borders")->getAllInChildren<Engine::SpriteRenderer>()) {
            // A plain side such as Bottom has a name of at most six letters. The names of corner
            // pieces are longer, and that tells them apart.
            if (piece->enabled() && piece->name().length() > 6) names.insert(piece->name());
        }
        return names;
    }

    // First of the members, so that it is made before the board and the covers and destroyed after
    // them.
    Engine::TestApp app{{.types = clientTypes, .drawing = Engine::Drawing::InMemory}};
    Ref<GridView> board;
    std::vector<Ref<ExpansionAreaView>> covers;
};

} // namespace

TEST_F(HiddenArea, HasABorderAllAround) {
    using Names = std::set<std::string>;
    const std::vector<Point> pair{{0, 0}, {1, 0}}, corner{{0, 0}, {1, 0}, {0, 1}}, diagonal{{0, 0}, {1, 1}};
    struct Case {
        std::vector<Point> area;
        // The index in the area of the cell whose corners are compared.
        std::size_t cell;
        Names corners;
    };
    const Names alone{"InnerTopLeft", "InnerTopRight", "InnerBottomLeft", "InnerBottomRight"};
    // Cells that touch only by a corner keep all four inner corners, and the lower one gets two
    // outer pieces where the other begins.
    Names touching = alone;
    touching.insert({"OuterTopRightRight", "OuterTopRightTop"});
    // A side towards a neighbour of the area has no corner. The left cell of the pair keeps its
    // two left corners, and its upper and lower border go straight on to the right.
    for (const Case& one : {
             Case{{{3, 2}}, 0, alone},
             {pair, 0, {"InnerTopLeft", "InnerBottomLeft", "StraightTopRightRight", "StraightBottomRightRight"}},
             {corner, 0, {"InnerBottomLeft", "StraightTopLeftTop", "StraightBottomRightRight"}},
             {corner, 1, {"InnerTopRight", "InnerBottomRight", "OuterTopLeftTop", "StraightBottomLeftLeft"}},
             {diagonal, 0, touching},
         }) {
        cover(one.area);
        EXPECT_EQ(corners(*covers[one.cell]), one.corners);
        uncover();
    }
}

TEST_F(HiddenArea, LooksLikeOnePiece) {
    const std::string_view rows[] = {"####.#.##", "#..#.#.##", "#..#.#...", "####.####", "#.......#", "##.##.#.#"};
    std::vector<Point> area;
    for (int y = 0; y < 6; ++y) {
        for (int x = 0; x < 9; ++x) {
            // The strings are written from the top, while y grows upwards, so y = 0 reads the last
            // one: its first marks are the cells (0, 0) and (1, 0).
            if (rows[5 - y][std::size_t(x)] == '#') area.emplace_back(x, y);
        }
    }
    cover(area, {{.type = ObjectiveType::Brick, .target = 8}, {.type = ObjectiveType::Green, .target = 12}});
    app.step();
    Engine::expectAccepted(*app.picture(), "hidden_area");
}

TEST_F(HiddenArea, CountsItsObjectivesAndDissolvesAsAWhole) {
    // The first life ends with views shrunk to nothing and without their material. The second
    // takes them from the pool and must find none of that.
    for (int life = 0; life < 2; ++life) { // the second one with the same views
        SCOPED_TRACE(life);
        cover({{2, 2}, {3, 2}, {2, 3}}, {{.type = ObjectiveType::Green, .target = 12}});
        EXPECT_FALSE(covers[1]->GetObjectiveItem(ObjectiveType::Green)); // one panel for the area
        EXPECT_FALSE(covers[0]->GetObjectiveItem(ObjectiveType::Red));
        const auto item = covers[0]->GetObjectiveItem(ObjectiveType::Green);
        ASSERT_TRUE(item);
        EXPECT_GT(item->transform()->scale().x, 0);
        // The panel follows the signal by itself: 5 of 12 are done, and nobody tells the view.
        Signals::Fire<GameEvents::Ingame::ObjectiveUpdated>(ObjectiveType::Green, 5, 12);
        EXPECT_EQ(item->Status().current, 5);

        std::vector<Running> reveals;
        // The first view leads. The others get its running task, so that the area goes as one and
        // not cell by cell.
        for (const auto& view : covers) reveals.push_back(view->Reveal(reveals.empty() ? nullptr : reveals[0]));
        app.run(0.2f);
        EXPECT_FALSE(reveals[0]->IsFinished());
        while (!reveals[0]->IsFinished()) app.step();
        // The leader is done at this point, and one more frame lets those that were given its task
        // finish as well.
        app.step();
        for (std::size_t i = 0; i < covers.size(); ++i) {
            EXPECT_TRUE(reveals[i]->IsFinished());
            EXPECT_EQ(covers[i]->transform()->localScale(), Vector3()); // until somebody removes it
            EXPECT_FALSE(covers[i]->getInChildren<Engine::SpriteRenderer>()->sharedMaterial());
        }
        uncover();
    }
}
