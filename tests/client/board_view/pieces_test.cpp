/*
 * Checks the pieces of the board from their first look to their return to the pool. Sheet sets out
 * tiles and layers from the static data on a board without a level, and most tests then call the
 * coroutines by which the playback tells a piece what happens to it. Pooled views live many times,
 * so two tests compare the drawn state before and after a life, as text. Others look at one trait:
 * animation, hit points, drawing order, wobble or flight. The tests about goals and carried things
 * open real levels with LevelApp.
 */
#include "client/board_view/grid_blueprint_mapping.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/grind_blocker_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/common.h"
#include "client/data/configuration/game_data.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/piece_visuals/objectives/meta_collectible_visuals.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "client/support/level_app.h"
#include "client/type_table.h"
#include "core/board/config/objective.h"
#include "core/board/config/tile_descriptor.h"
#include "core/meta/config/economy_configuration.h"
#include "core/rules/goals/economy.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <gtest/gtest.h>
#include <memory>
#include <set>

using namespace Core::GameShared;
using namespace Dunmere;

namespace {

// A board without a level, on which pieces stand side by side.
class Sheet {
public:
    // Drawing is off unless a test asks for it, since only the comparison with the accepted
    // picture needs pixels.
    explicit Sheet(Engine::Drawing drawing = Engine::Drawing::Off)
        : app({.types = clientTypes, .drawing = drawing}), data(Data::GameData::Get()->staticConfig) {
        // The camera and its tag come before the board, which is then instantiated into a scene
        // that has its main camera.
        const auto camera = Engine::make("Camera")->add<Engine::Camera>();
        camera->object()->setTag("MainCamera");
        camera->background = {0.58f, 0.41f, 0.29f, 1};
        camera->orthographicSize = 8.2f;
        camera->transform()->setPosition({11.5f, -7.6f, -10});
        board = Engine::instantiate(Engine::Assets::get<GridView>("/templates/level/Board"));
        for (const auto& component : board->getAll<Engine::Component>()) component->setEnabled(false); // no start
    }

    // Looks the type up in the static data, whose looks depend on the group. The hit points go
    // both into the descriptor and to the view, and the two must agree.
    Ref<TileView> addTile(TileType type, int hitPoints, MatchGroup group = MatchGroup::None) {
        const auto tile = data->GetTileData(type);
        const auto descriptor = std::make_shared<GroupedTileType>(type, group, hitPoints);
        const auto setKind = [&](TileView& view) { view.SetTile(descriptor, TileType::None, group); };
        return add<TileView>(tile, *tile->GetTileVisuals(group), group, hitPoints, setKind);
    }

    // The index is the height of the layer within its cell. It shifts the order in which layers
    // are drawn.
    Ref<LayerView> addLayer(LayerType type, int indexInCell, int hitPoints = 1) {
        const auto layer = data->GetLayerData(type);
        const auto setKind = [&](LayerView& view) { view.SetLayer(type, LayerType::None, indexInCell); };
        return add<LayerView>(layer, layer->Visuals(), MatchGroup::None, hitPoints, setKind);
    }

    // Every type of tile and layer with all its hit points.
    void addAll() {
        // Starts again at the first place, so that a second call puts the pieces where they stood
        // before and the texts of drawn can be equal.
        m_next = Point(0, 0);
        for (const auto& tile : data->tileData) {
            const auto& rules = tile->data;
            const MatchGroup group = rules.canChangeGroup ? MatchGroup::Red : rules.matchGroup;
            // Counts down from the larger of the two numbers: a piece with 1 hit point at the
            // start and 3 at most appears with 3, 2 and 1.
            for (int left = std::max(rules.maxHitPoints, rules.hitPoints); left >= 1; --left) {
                addTile(rules.type, left, group);
            }
        }
        for (const auto& layer : data->layerData) {
            for (int left = layer->data.hitPoints; left >= 1; --left) addLayer(layer->data.type, 0, left);
        }
    }
    // The view lets go of its own things, then its object returns to the pool. Clearing the list
    // also makes the ids begin at 1 again.
    void removeAll() {
        for (const auto& view : views) {
            view->Dispose(true);
            Kesmar::SceneObjectPool::Dispose(view->object(), true);
        }
        views.clear();
    }

    // Takes a view from the pool and puts it on the board, without looks or hit points. It does
    // not enter views, so removeAll leaves it alone.
    template<class View> Ref<View> add(Ref<Engine::SceneObject> blueprint, Point point) {
        const Ref<View> view = Kesmar::SceneObjectPool::New(blueprint)->template get<View>();
        view->transform()->setParent(board->transform(), Engine::Keep::Local);
        view->transform()->setLocalPosition(board->PointToPosition(point));
        view->Init(board);
        return view;
    }

    // Side by side, row by row from the top.
    Point place(int width, int height) {
        // At x 22 a piece of width 3 would end at 25, so it begins a new row, lower by the tallest
        // piece of the row before.
        if (m_next.x + width > 24) {
            m_next = Point(0, m_next.y - m_rowHeight);
            m_rowHeight = 1;
        }
        m_rowHeight = std::max(m_rowHeight, height);
        const Point place = m_next;
        m_next.x += width;
        return place;
    }

    // What shows, without the numbers of the objects.
    std::string drawn() {
        // Writes what is drawn as text, one line for each object, from back to front. Besides
        // place and order it holds the material and the properties of the renderer, so a tint or a
        // shader value left over from an earlier life shows up as a difference. Places are
        // rounded, which hides tiny differences of floating point.
        std::string all;
        for (const Engine::Drawn& one : app.drawn()) {
            const Engine::Rect rect = one.rect;
            all += one.object->name() + " " + one.layer + " " + std::to_string(one.order) + " " +
                   std::to_string(std::lround(rect.min.x)) + " " + std::to_string(std::lround(rect.min.y)) + " " +
                   std::to_string(std::lround(rect.size.x));
            if (const auto renderer = one.object->get<Engine::Renderer>()) {
                if (const auto material = renderer->sharedMaterial())
                    all += Base::toJson<Engine::Properties>(*material);
                all += Base::toJson(renderer->properties);
            }
            all += "\n";
        }
        return all;
    }

    // Must stay the first member: the static data and the board are made with its help, and the
    // members after it are destroyed before it.
    Engine::TestApp app;
    Ref<Data::StaticData> data;
    Ref<GridView> board;
    std::vector<Ref<GridObjectView>> views;

private:
    template<class View, class PieceData, class SetKind>
    Ref<View> add(const Ref<PieceData>& piece, const GridView::VisualsBlueprints& looks, MatchGroup group,
                  int hitPoints, const SetKind& setKind) {
        // The looks come before the hit points, and PostInit comes last, when position, kind and
        // sorting are set.
        const Point point = place(piece->data.width, piece->data.height);
        const Ref<View> view = add<View>(piece->View()->object(), point);
        // Follows the length of the list, so the same piece gets the same id again after removeAll
        // and addAll.
        view->id = int(views.size()) + 1;
        for (const auto& look : looks) view->AddVisuals(look);
        view->SetHitPoints(hitPoints);
        view->SetConfig(&piece->data);
        view->SetPosition(point);
        setKind(*view);
        view->SetSortingOrder(0);
        view->PostInit(group);
        views.push_back(view);
        return view;
    }

    Point m_next{0, 0};
    int m_rowHeight = 1;
};

} // namespace

TEST(Pieces, AllHaveALook) {
    Sheet sheet(Engine::Drawing::InMemory);
    Data::ValidationReport report;
    sheet.data->Validate(report);
    EXPECT_EQ(report.ErrorString() + report.WarningString(), "");

    sheet.addAll();
    const auto cellBlueprint = Engine::Assets::get<Engine::SceneObject>("/templates/board/Cell");
    for (int i = 0; i < 5; ++i) {
        const Point point = sheet.place(1, 1);
        // Cells are judged by the picture alone. They are not in views, and the loop below does
        // not see them.
        const auto cell = sheet.add<CellView>(cellBlueprint, point);
        cell->SetCell(point, true, -1);
        cell->SetRescueExit(i == 4);
        cell->SetBorder({.left = i > 0, .right = i < 4});
        if (i < 3) cell->SetSelected(true, CellSelectionSprite(i));
    }
    sheet.app.step();
    expectAccepted(*sheet.app.picture(), "pieces");
    for (const auto& view : sheet.views) {
        const auto picture = view->getInChildren<Engine::SpriteRenderer>();
        const auto skeleton = view->getInChildren<Engine::MeshRenderer>();
        // A piece shows either a sprite or the mesh of a skeleton, and a mesh counts only if it
        // has vertices.
        EXPECT_TRUE((picture && picture->sprite) || (skeleton && !skeleton->mesh->vertices.empty())) << view->name();
    }
}

// Walks the nested tables and makes one object of each type that can be made, because the type of
// an object tells whether it is a Visuals. A type without make gives null, the cast of null is
// null, and its name is not listed.
static void listVisualsClasses(const Engine::Types& types, std::set<std::string_view>& names) {
    for (const Engine::Types* table : types.tables) listVisualsClasses(*table, names);
    for (const Engine::TypeEntry& entry : types.entries) {
        const std::unique_ptr<Engine::Object> sample(entry.type.make ? entry.type.make() : nullptr);
        if (dynamic_cast<Visuals*>(sample.get())) names.insert(entry.type.name);
    }
}

// A look that no piece wears is code that no level shows.
TEST(Pieces, WearEveryKindOfVisuals) {
    Sheet sheet;
    // Starts with all names and strikes out those that a piece wears. What is left at the end must
    // be exactly the one known exception.
    std::set<std::string_view> unworn;
    for (const Engine::Types* room : clientTypes) listVisualsClasses(*room, unworn);
    const auto wear = [&unworn](const GridView::VisualsBlueprints& looks) {
        for (const Ref<Visuals>& look : looks) {
            unworn.erase(look->type().name);
            // A look reports only the name of its own class, so the base has to be struck out when
            // a derived one is met.
            if (Engine::as<TilePathVisuals>(look)) unworn.erase("Dunmere.TilePathVisuals"); // it serves as a base
        }
    };
    for (const auto& tile : sheet.data->tileData) {
        for (const auto& group : tile->AllVisuals()) wear(group.visuals);
    }
    for (const auto& layer : sheet.data->layerData) wear(layer->Visuals());
    // This look comes with neither a tile nor a layer, but from the mapping of the board.
    const auto blueprints = Engine::Assets::get<GridBlueprintMapping>("/templates/board/Blueprints");
    wear({blueprints->FindMetaCollectibleVisualsBlueprint("SecretToken")});
    EXPECT_EQ(unworn, std::set<std::string_view>{"Dunmere.FeverTweenVisuals"}); // no rule spins a piece
}

// Everything that the playback tells pieces, and waits for.
using Happening = Task (*)(GridObjectView&);
// Lambdas without captures turn into plain function pointers. The order is that of a life, which
// matters to liveFully: created first, the hits from 1 down to 0 hit points, collected last. The
// names serve the messages of failures.
static const std::pair<const char*, Happening> happenings[] = {
    {"created", [](GridObjectView& view) { return view.CoCreated(); }},
    {"glows", [](GridObjectView& view) { return view.CoStartGlow(); }},
    {"glows no more", [](GridObjectView& view) { return view.CoStopGlow(); }},
    {"lands", [](GridObjectView& view) { return view.CoCascaded(); }},
    {"detected", [](GridObjectView& view) { return view.CoDetected(); }},
    {"consumes", [](GridObjectView& view) { return view.CoConsumedObject(1); }},
    {"charged", [](GridObjectView& view) { return view.CoCharged(); }},
    {"hit", [](GridObjectView& view) { return view.CoDamaged(1, MatchGroup::Red); }},
    {"hit for the last time", [](GridObjectView& view) { return view.CoDamaged(0, MatchGroup::Red); }},
    {"activated", [](GridObjectView& view) { return view.CoActivated(BoosterCombinations::None, false); }},
    {"matched", [](GridObjectView& view) { return view.CoMatched(0); }},
    {"replaced", [](GridObjectView& view) { return view.CoReplaced(); }},
    {"collected", [](GridObjectView& view) { return view.CoCollected(); }},
};

// Lets all pieces go through the same event at once, one event after the other. Each task must end
// within 1.2 s, because the playback waits for it and would otherwise stand still.
static void liveFully(Sheet& sheet) {
    for (const auto& [name, happen] : happenings) {
        Kesmar::CoroutineList tasks;
        for (const auto& view : sheet.views) {
            view->CascadeStarted();
            tasks.push_back(RunGameGridCoroutine(view->object(), happen(*view)));
        }
        sheet.app.run(1.2f);
        // Task i belongs to view i, as both lists were filled in one order and no view has left in
        // between.
        for (std::size_t i = 0; i < tasks.size(); ++i) {
            EXPECT_TRUE(tasks[i]->IsFinished()) << sheet.views[i]->getInChildren<Visuals>()->name() << " " << name;
        }
    }
}

// Whatever has happened to a piece, the next one from the same pool shows nothing of it.
TEST(Pieces, LiveAgainAsIfNew) {
    Sheet sheet;
    // Counts the coroutines that are running now, to find those that outlive their piece.
    const auto tasks = [] { return Kesmar::CoroutineRunner::Instance()->Coroutines().size(); };
    sheet.addAll();
    sheet.app.step();
    // The state of new pieces, taken after one frame, as it is again for the second set.
    const std::string first = sheet.drawn();
    const std::size_t firstTasks = tasks();
    liveFully(sheet);
    EXPECT_TRUE(sheet.app.log().has(Engine::Log::Error, "failed to sync properly")); // a cloud is activated unprepared
    for (const auto& view : sheet.views) {
        RunGameGridCoroutine(view->object(), view->CoMatched(0)); // and is still at it when it goes
        // These calls and the one above leave as much behind as they can: a running task, a push,
        // an invisible view and a flag about its disposal. The pool must undo them all.
        view->AddForce({3, -2});
        view->SetVisible(false);
        view->SetDisposedManually(true);
    }
    // Proves that the pieces really look different now. Without this, the equality at the end
    // could hold because nothing had happened.
    EXPECT_NE(sheet.drawn(), first);
    sheet.removeAll();
    // Asked before another frame runs: the tweens must end with the pieces and not run out later.
    EXPECT_EQ(Engine::Tweens::count(), 0);
    sheet.app.run(2); // the flecks of the hits are gone
    EXPECT_EQ(tasks(), 0u);

    sheet.addAll();
    sheet.app.step();
    EXPECT_EQ(sheet.drawn(), first);
    // New pieces may have tasks of their own. There must be as many as the first time, not none.
    EXPECT_EQ(tasks(), firstTasks);
}

// Unlike the test above, this one takes the pieces away 0.08 s into an event, while tasks and
// tweens are under way. It does so for each event in turn, always with the pieces that the last
// round has left in the pool.
TEST(Pieces, LiveAgainAfterAnEndInTheMiddleOfAnything) {
    Sheet sheet;
    sheet.addAll();
    sheet.app.step();
    const std::string first = sheet.drawn();
    for (const auto& [name, happen] : happenings) {
        for (const auto& view : sheet.views) RunGameGridCoroutine(view->object(), happen(*view));
        sheet.app.run(0.08f);
        sheet.removeAll();
        // Ten frames of 0.3 s make three seconds.
        for (int frame = 0; frame < 10; ++frame) sheet.app.step(0.3f); // the flecks of the hits go
        EXPECT_EQ(Kesmar::CoroutineRunner::Instance()->Coroutines().size(), 0u) << name;

        // Whoever still listened would begin to move.
        Kesmar::CoroutineList answers;
        // Pieces on a board answer this signal with a coroutine. With all of them in the pool, an
        // answer could come only from one that has kept its subscription.
        Signals::Fire<GameEvents::Ingame::TransitionIn>(sheet.board, answers);
        EXPECT_TRUE(answers.empty()) << name;
        EXPECT_EQ(Engine::Tweens::count(), 0) << name;
        sheet.addAll();
        sheet.app.step();
        EXPECT_EQ(sheet.drawn(), first) << name;
    }
    EXPECT_TRUE(sheet.app.log().has(Engine::Log::Error, "failed to sync properly")); // a cloud is activated unprepared
}

// No piece is made anew while the player watches.
TEST(Pieces, WaitInTheirPools) {
    Sheet sheet;
    sheet.board->PreLoad();
    // The count belongs to the current frame, so the test does not step the app. The number before
    // the loops stays comparable.
    const auto made = [] { return Kesmar::SceneObjectPool::Instance()->Stats().count; }; // in this frame
    const int before = made();
    for (const auto& tile : sheet.data->tileData) {
        sheet.addTile(tile->data.type, 1, tile->data.canChangeGroup ? MatchGroup::Red : tile->data.matchGroup);
        // Each piece goes back before the next one comes, so one waiting view of a kind is enough
        // to pass.
        sheet.removeAll();
        EXPECT_EQ(made(), before) << tile->name();
    }
    for (const auto& layer : sheet.data->layerData) {
        sheet.addLayer(layer->data.type, 0);
        sheet.removeAll();
        EXPECT_EQ(made(), before) << layer->name();
    }
}

// Animations of a skeleton follow each other. One that another has replaced never comes back.
TEST(Pieces, ComeAlive) {
    Sheet sheet;
    const auto hedgehog = sheet.addTile(TileType::Hedgehog, 3);
    const auto animator = hedgehog->getInChildren<DunmereSkeletonAnimation>();
    const auto playing = [&] { return animator->state().current(0)->name(); };
    // Brings the mesh up to date, as no frame has run since the last change, and counts its
    // pictures of four vertices. Two of them are not apples: 20 vertices make 5 pictures and 3
    // apples.
    const auto apples = [&] {
        animator->lateUpdate();
        return int(hedgehog->getInChildren<Engine::MeshRenderer>()->mesh->vertices.size() / 4) - 2;
    };
    EXPECT_EQ(playing(), "breathe");
    EXPECT_EQ(apples(), 3);

    // The first argument is what is left: 3 hit points become 2, and then 1.
    RunGameGridCoroutine(hedgehog->object(), hedgehog->CoDamaged(2, MatchGroup::Red));
    EXPECT_EQ(playing(), "shiver");
    sheet.app.run(0.3f);
    RunGameGridCoroutine(hedgehog->object(), hedgehog->CoDamaged(1, MatchGroup::Red)); // before the first one is over
    // 0.6 s after the first hit and 0.3 s after the second. The first shiver must not bring back
    // the breathing while the second still plays. By 0.9 s the second is over too.
    sheet.app.run(0.3f);
    EXPECT_EQ(playing(), "shiver");
    sheet.app.run(0.3f);
    EXPECT_EQ(playing(), "breathe");
    EXPECT_EQ(apples(), 1);

    GameTimeManager::GameClock()->SetIsPaused(true);
    const float time = animator->state().current(0)->time;
    sheet.app.run(0.3f);
    // The app runs on, but the animation follows the game clock and must stand exactly where it
    // was.
    EXPECT_EQ(animator->state().current(0)->time, time);
    GameTimeManager::GameClock()->SetIsPaused(false);

    const auto collected = RunGameGridCoroutine(hedgehog->object(), hedgehog->CoCollected());
    EXPECT_EQ(playing(), "cheer");
    EXPECT_FALSE(collected->IsFinished());
    sheet.app.run(0.3f);
    EXPECT_TRUE(collected->IsFinished());

    // It flickers now and then, and its skeleton rests between.
    const auto bulb = sheet.addTile(TileType::LightBulb, 1)->getInChildren<DunmereSkeletonAnimation>();
    int began = 0, frames = 0;
    // Counts the changes from off to on over 1800 frames, half a minute at 60 frames a second. The
    // limits below allow 5 to 15 beginnings, which is one in every 2 to 6 seconds.
    for (bool wasOn = false; frames < 60 * 30; ++frames) {
        sheet.app.step();
        const bool isOn = bulb->enabled();
        began += isOn && !wasOn;
        wasOn = isOn;
    }
    EXPECT_GE(began, 30 / 6);
    EXPECT_LE(began, 30 / 2);
}

TEST(Pieces, ShowTheirHitPoints) {
    Sheet sheet;
    const auto visuals = sheet.addTile(TileType::Brick, 3)->GetVisual<SpriteVisuals>();
    const auto renderer = visuals->getInChildren<Engine::SpriteRenderer>();
    // Below 1 the last picture stays: a piece hit more often than needed still has a look until it
    // goes.
    for (const auto& [hitPoints, sprite] :
         {std::pair(3, "Brick"), {2, "Brick_2"}, {1, "Brick_1"}, {0, "Brick_1"}, {-4, "Brick_1"}}) {
        visuals->SetHitPoints(hitPoints);
        EXPECT_EQ(renderer->sprite->name(), sprite) << hitPoints;
    }
    // One more than the brick has pictures for. The sprite is dropped and the error logged, so a
    // wrong configuration is noticed.
    visuals->SetHitPoints(4);
    EXPECT_FALSE(renderer->sprite);
    EXPECT_TRUE(sheet.app.log().has(Engine::Log::Error, "Missing state for 4 hit points"));
}

// Pieces lower down and further right are drawn later, layers of a cell one above the other.
TEST(Pieces, AreDrawnInOrder) {
    Sheet sheet;
    const auto box = sheet.addTile(TileType::CascadingBox, 1);
    const auto dust = sheet.addLayer(LayerType::Dust, 2);
    // Takes away the order that the view itself reports, which leaves the part that comes from the
    // cell and the kind of piece.
    const auto order = [](const Ref<GridObjectView>& view) {
        return view->getInChildren<Engine::SpriteRenderer>()->sortingOrder() - view->Sorting().order;
    };
    for (const Ref<GridObjectView>& view : {Ref<GridObjectView>(box), Ref<GridObjectView>(dust)}) {
        // Both go to the same cell, so that the difference between them comes from what they are
        // and not from where they stand.
        view->SetPosition({3, 2});
        view->SetSortingOrder(0);
    }
    EXPECT_EQ(order(box), 630);
    EXPECT_EQ(order(dust), 650);
    // A suggested piece is lifted by one over its like, from 630 to 631, and landing puts it back.
    // Otherwise the lift would pile up with each suggestion.
    RunGameGridCoroutine(box->object(), box->CoSuggest({}));
    EXPECT_EQ(order(box), 631);
    RunGameGridCoroutine(box->object(), box->CoCascaded());
    EXPECT_EQ(order(box), 630);
}

TEST(Pieces, WobbleWhenPushedAndComeToRest) {
    Sheet sheet;
    const auto tile = sheet.addTile(TileType::MatchableRed, 1, MatchGroup::Red);
    // How far the visuals are from their tile. The wobble moves only them, while the tile keeps
    // its place on the grid.
    const auto place = [&] { return Vector2(tile->VisualsRoot()->position() - tile->transform()->position()); };
    GameTimeManager::GameGridClock()->SetIsPaused(true);
    // Pushed while the clock stands. The push must wait and not be lost, because the dip measured
    // below comes from this same call.
    tile->AddForce({0, -4});
    sheet.app.run(0.2f);
    EXPECT_EQ(place(), Vector2());

    GameTimeManager::GameGridClock()->SetIsPaused(false);
    float deepest = 0;
    for (int frame = 0; frame < 60; ++frame) {
        sheet.app.step();
        deepest = std::min(deepest, place().y);
    }
    EXPECT_NEAR(deepest, -0.12f, 0.03f);
    // Exactly zero, not nearly: a wobble that only faded would leave the pieces slightly off and
    // never be over.
    EXPECT_EQ(place(), Vector2());
    EXPECT_EQ(tile->VisualsRoot()->scale(), Vector3(1, 1, 1));
}

// The end of a turn waits for what flies, so a flight must end in every case.
TEST(Pieces, FlyToTheInterface) {
    Sheet sheet;
    const auto target = Engine::make("Counter");
    // The target lies at another depth. The object must arrive at its x and y but keep its own z
    // of 0, as the check of the distance shows.
    target->transform()->setPosition({4, 0, 7});
    for (const bool isStopped : {false, true}) {
        const auto object = Engine::make("Flying");
        const auto flight =
            RunGameUICoroutine(object, TweenVisuals::CoTweenToUI(sheet.board, object, target, 2,
                                                                 TweenVisuals::CollectTweenType::Normal, 1));
        sheet.app.run(0.1f);
        EXPECT_TRUE(sheet.board->IsTweeningObjectives());
        // Start and target both have y = 0, so a height above 0.2 halfway can only come from the
        // arc.
        EXPECT_GT(object->transform()->position().y, 0.2f); // in an arc
        if (isStopped) {
            // Stopped in flight, the coroutine never reaches its end. The board must still stop
            // counting it, or the turn would not end.
            flight->Stop();
            sheet.app.step();
        } else {
            sheet.app.run(0.15f); // 0.2 s in all
            EXPECT_LT((object->transform()->position() - Vector3(4, 0, 0)).length(), 1e-5f);
        }
        EXPECT_FALSE(sheet.board->IsTweeningObjectives());
    }
}

// On a narrow screen the way to the goals is short. A carpet stays where it is.
TEST(Pieces, LeaveFromBelowAMatchForTheFrontOfTheirGoal) {
    // The first level has the dust among its goals. The second has no goal for what is cleared, so
    // there is no item, no card, and nothing may fly to one.
    for (const auto& [level, goal] : {std::pair("saga/03", ObjectiveType::Dust), {"saga/39", ObjectiveType::None}}) {
        SCOPED_TRACE(level);
        LevelApp app(Engine::Drawing::Off, {1000, 750});
        app.open(level, 1);
        app.untilTurn();
        const auto item = GameScene::Instance()->GridView()->GetObjectiveItem(goal);
        const auto card = item ? item->IconObject() : nullptr;
        const auto move = app.engine().GetSuggestedMove(false);
        GameScene::Instance()->GameStateManager()->Move(move->source, move->target);
        int overTiles = 0, underTiles = 0, overCard = 0, underCard = 0;
        for (int frame = 0; frame < 90; ++frame) {
            app.step();
            const auto all = app.drawn(); // from back to front
            // Compares positions in the list: what stands earlier is drawn earlier and lies below.
            // Cleared layers that overlap a matched tile must always come before it, and those
            // that overlap the card after it.
            for (auto cleared = all.begin(); cleared != all.end(); ++cleared) {
                const auto layer = cleared->object->getInParents<LayerView>();
                if (!layer || !layer->IsCollected()) continue;
                for (auto other = all.begin(); other != all.end(); ++other) {
                    if (!other->rect.overlaps(cleared->rect)) continue;
                    // Tiles at rest are drawn in the layer GridMatchables. A tile in another one
                    // is taken as matched and on its way.
                    const bool isMatched = other->layer != "GridMatchables" && other->object->getInParents<TileView>();
                    if (isMatched) ++(other < cleared ? overTiles : underTiles);
                    if (card && other->object == card) ++(other < cleared ? overCard : underCard);
                }
            }
        }
        EXPECT_EQ(overTiles, 0);
        // Without this, the check above would also pass if nothing had ever overlapped.
        EXPECT_GT(underTiles, 0);
        EXPECT_EQ(overCard > 0, goal == ObjectiveType::Dust);
        EXPECT_EQ(underCard, 0);
    }
}

// Its pooled object has flown before.
TEST(Pieces, TheSparkOfABulbSetsOutFromTheBulb) {
    Sheet sheet;
    // The second life gets the spark that the first has left in the pool, with the place where its
    // flight broke off.
    for (int life = 0; life < 2; ++life) {
        const auto bulb = sheet.addTile(TileType::LightBulb, 1);
        sheet.app.step();
        RunGameGridCoroutine(bulb->object(), bulb->CoCollected());
        const auto all = sheet.app.drawn();
        const auto spark = std::ranges::find(all, "Spark", [](const auto& one) { return one.object->name(); });
        ASSERT_NE(spark, all.end());
        // Asked in the very frame of its start, before a step could move it. A spark that still
        // stood at its old place would be farther away.
        EXPECT_LT(Vector2(spark->object->transform()->position() - bulb->transform()->position()).length(), 0.5f);
        sheet.app.run(0.27f); // and is still at it when it goes
        sheet.removeAll();
    }
}

// What a camera has counted is counted, also when it goes before its photographs have arrived.
TEST(Pieces, CountWhatHasLeftThem) {
    LevelApp app;
    app.open("mechanics/cameras", 1);
    app.untilTurn();
    const auto board = GameScene::Instance()->GridView();
    const auto item = board->GetObjectiveItem(ObjectiveType::Camera);
    // The count is compared with this one, so that the start of the level may have any value.
    const std::int64_t before = item->Status().current;
    for (const auto& camera : board->GetGridObjectViews<GrindBlockerView>()) {
        camera->SetObjectiveValue(3);
        RunGameGridCoroutine(camera->object(), camera->CoDamaged(0, MatchGroup::Red));
        app.run(0.1f);
        // Only 0.1 s after the last hit, while the photographs are still flying. The view goes,
        // but the three that it has counted must arrive.
        board->DestroyGridObjectView(camera->id);
        // One camera is enough, and its view has just been destroyed, so the loop does not go on.
        break;
    }
    app.run(3);
    // Exactly three more: nothing is lost with the view and nothing is counted twice.
    EXPECT_EQ(item->Status().current, before + 3);
    EXPECT_FALSE(board->IsTweeningObjectives());
}

// Whatever a level may hide in pieces for the world outside is seen on them.
TEST(Pieces, ShowWhatTheyCarry) {
    LevelApp app;
    app.open("mechanics/cameras", 1);
    app.untilTurn();
    const auto board = GameScene::Instance()->GridView();
    const auto tile = board->GetGridObjectViews<TileView>().front();
    // The looks of the tile alone. Each round must come back to this number, or the next type
    // would start on a tile that still carries something.
    const std::size_t looks = tile->AllVisuals().size();
    for (const auto& carried : app.engine().Economy().Config().metaCollectibleSpawnConfigs) {
        board->CreateMetaCollectible(tile->id, carried.type, 1);
        const auto mark = tile->GetVisual<MetaCollectibleVisuals>();
        ASSERT_TRUE(mark) << carried.type;
        EXPECT_TRUE(mark->getInChildren<Engine::SpriteRenderer>()->sprite) << carried.type;
        // A name that the tile does not carry removes nothing. Only the matching one, below, takes
        // the mark away.
        board->DestroyMetaCollectible(tile->id, "another");
        EXPECT_EQ(tile->AllVisuals().size(), looks + 1);
        board->DestroyMetaCollectible(tile->id, carried.type);
        EXPECT_EQ(tile->AllVisuals().size(), looks);
    }
}
