/*
 * Draws the pieces of the game on one sheet and compares it with an accepted picture. SheetBoard
 * stands in for the real board without starting a level, and Sheet takes views from the pool, sets
 * them up as a board would and finds each a free place. The test walks through the static data of
 * tiles and layers, adds a row of cells, steps the app once and takes the picture. Only then does
 * it check the sprites and give the views back to the pool.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/scene_object_pool.h"
#include "client/level/data/game_data.h"
#include "client/types.h"
#include "core/board/tile_descriptor.h"
#include "engine/content/assets.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Core::GameShared;
using namespace Dunmere;
using Engine::Ref;

namespace {

// A board without a level.
class SheetBoard : public GridView {
public:
    // Empty on purpose: the start and the end of GridView do not run, so the board needs no level
    // around it.
    void OnStart() override {}
    void OnDestroy() override {}

private:
    BOOST_DESCRIBE_CLASS(SheetBoard, (GridView), (), (), ())
};

// Lays pieces out side by side, row by row from the top.
class Sheet {
public:
    // The columns 0 to 23 have their middle at 11.5, which is where the camera of the test stands.
    // Another number here needs another camera position.
    static constexpr int Columns = 24;

    explicit Sheet(Ref<GridView> board) : m_board(board) {}

    // Sets a view up in a fixed order. The looks come first and the hit points after them, then
    // rules, position and kind, and PostInit last, when all of that is known. The setKind callback
    // does the one step that differs between tiles and layers.
    template<class View, class Data, class SetKind> Ref<View> add(const Ref<Data>& data,
                                                                  const GridView::VisualsBlueprints& looks,
                                                                  MatchGroup group, int hitPoints, SetKind&& setKind) {
        const Point point = place(data->data.width, data->data.height);
        const Ref<View> view = add<View>(data->View()->object(), point);
        // Ids start at 1 and are not used twice on a sheet.
        view->id = ++m_id;
        for (const auto& look : looks) view->AddVisuals(look);
        view->SetHitPoints(hitPoints);
        view->SetConfig(&data->data);
        view->SetPosition(point);
        setKind(*view);
        view->SetSortingOrder(0);
        view->PostInit(group);
        return view;
    }

    // Only places a bare view and hands it the board. Cells use it directly, because they have
    // neither looks nor hit points.
    template<class View> Ref<View> add(Ref<Engine::SceneObject> blueprint, Point point) {
        const Ref<View> view = Kesmar::SceneObjectPool::New(blueprint)->template get<View>();
        view->transform()->setParent(m_board->transform());
        view->transform()->setLocalPosition(m_board->PointToPosition(point));
        view->Init(m_board);
        return view;
    }

    // Starts a new row when the piece would pass the last column: at x 23 a piece of width 2 would
    // end at 25. The new row lies lower by the tallest piece of the old one, so a height of 2
    // leads from y 0 to y -2.
    Point place(int width, int height) {
        if (m_next.x + width > Columns) {
            m_next = Point(0, m_next.y - m_rowHeight);
            m_rowHeight = 1;
        }
        m_rowHeight = std::max(m_rowHeight, height);
        const Point place = m_next;
        m_next.x += width;
        return place;
    }

private:
    const Ref<GridView> m_board;
    Point m_next{0, 0};
    int m_rowHeight = 1;
    int m_id = 0;
};

} // namespace

// Every type of tile and layer with all its hit points, and cells with their frame and with each kind of selection.
TEST(Pieces, AllHaveALook) {
    Engine::TestApp app({.types = clientTypes, .drawing = Engine::Drawing::InMemory});
    const auto camera = Engine::make("Camera")->add<Engine::Camera>();
    camera->object()->setTag("MainCamera");
    camera->background = {0.58f, 0.41f, 0.29f, 1};
    camera->orthographicSize = 8.2f;
    camera->transform()->setPosition({11.5f, -7.6f, -10});
    const Ref<GridView> board = Engine::make("Board")->add<SheetBoard>();

    const auto pieces = Data::GameData::Get()->staticConfig;
    // Checked before anything is drawn. Comparing the joined texts with an empty one makes a
    // failure print what is wrong with the data.
    Data::ValidationReport report;
    pieces->Validate(report);
    EXPECT_EQ(report.ErrorString() + report.WarningString(), "");

    Sheet sheet(board);
    std::vector<Ref<GridObjectView>> views;
    for (const auto& data : pieces->tileData) {
        // A piece that can take several colours is shown in red, one that cannot in its own group.
        const MatchGroup group = data->data.canChangeGroup ? MatchGroup::Red : data->data.matchGroup;
        // Some pieces start with fewer hit points than they can have, so the larger number counts:
        // 1 at the start and 3 at most give three views, for 3, 2 and 1.
        for (int hitPoints = std::max(data->data.maxHitPoints, data->data.hitPoints); hitPoints >= 1; --hitPoints) {
            const auto tile = std::make_shared<GroupedTileType>(data->data.type, group, hitPoints);
            const auto setKind = [&](TileView& view) { view.SetTile(tile, TileType::None, group); };
            views.push_back(sheet.add<TileView>(data, *data->GetTileVisuals(group), group, hitPoints, setKind));
        }
    }
    for (const auto& data : pieces->layerData) {
        for (int hitPoints = data->data.hitPoints; hitPoints >= 1; --hitPoints) {
            const auto setKind = [&](LayerView& view) { view.SetLayer(data->data.type, LayerType::None, 0); };
            views.push_back(sheet.add<LayerView>(data, data->Visuals(), MatchGroup::None, hitPoints, setKind));
        }
    }
    const auto cellBlueprint = Engine::Assets::get<Engine::SceneObject>("/templates/board/Cell");
    for (int i = 0; i < 5; ++i) {
        // Five cells in a row: the first three carry one kind of selection each, the last is the
        // rescue exit. The borders leave out the left one of the first cell and the right one of
        // the last. Cells are not put into views, so only the picture checks them.
        const Point point = sheet.place(1, 1);
        const auto cell = sheet.add<CellView>(cellBlueprint, point);
        cell->SetCell(point, true, -1);
        cell->SetRescueExit(i == 4);
        cell->SetBorder({.left = i > 0, .right = i < 4});
        if (i < 3) cell->SetSelected(true, CellSelectionSprite(i));
    }

    app.step();
    expectAccepted(*app.picture(), "pieces");
    // After the picture, because this loop also takes the pieces off the board.
    for (const auto& view : views) {
        const auto renderer = view->getInChildren<Engine::SpriteRenderer>();
        EXPECT_TRUE(renderer && renderer->sprite) << view->name();
        view->Dispose(true);
        Kesmar::SceneObjectPool::Dispose(view->object(), true);
    }
}
