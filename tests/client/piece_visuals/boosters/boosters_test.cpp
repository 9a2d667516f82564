/*
 * Plays boosters in the running game: alone, swapped with each other, doubled, or started by hand
 * through their views. Some tests play a whole turn and note in each frame what is on the screen;
 * others run the coroutines of a view and look at it at chosen times. Effects are found among the
 * pooled objects by the names of their templates. After a turn that is checked to its end, the
 * board has to agree with the rules and none of the listed effects may be left.
 */
#include "base/fields.h"
#include "client/board_view/effects/move.h"
#include "client/board_view/effects/post_processing_stack.h"
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/grid_input.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "client/piece_visuals/boosters/booster_crossover_generic_view.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/piece_visuals/boosters/damage_random_view.h"
#include "client/piece_visuals/boosters/fever_tween_visuals.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "client/piece_visuals/sprites/skinned_object.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace Core::GameShared;
using namespace Dunmere;

namespace {

// An app with a level of 8 by 7 cells, in which a test chooses the two middle letters, the end of
// their row and whether there is a doubler. `begin` can be called again on the same app, so each
// case starts from a new board.
class BoosterLevel : public LevelApp {
public:
    static constexpr Point Left{3, 3}, Right{4, 3};

    explicit BoosterLevel(BoosterTimingVariant timing = BoosterTimingVariant::Full) {
        // The timing is written into the configuration that the player holds, hence the cast, and
        // before a level is begun.
        const auto master = std::const_pointer_cast<MasterConfiguration>(Player::Instance()->MasterConfig());
        master->clientConfig.core.boosterTimingVariant = timing;
    }

    // The letters are those of the cells `Left` and `Right`. A doubler can lie under the first.
    void begin(const std::string& middle, bool isDoubled = false, char rowEnd = 'G') {
        // The changing row has three fixed letters, the two of `middle`, two more and `rowEnd`, 8
        // in all, so `middle` must have exactly two. With 7 rows it is row 3 from either end.
        const auto level = textLevel(
            {"RGBPORGB", "GBPORGBP", "BPORGBPO", "POR" + middle + "PO" + rowEnd, "ORGBPORG", "RGBPORGB", "GBPORGBP"});
        if (isDoubled) {
            level->layerTypes = {LayerType::Doubler};
            // Each of the 56 cells gets a stack, mostly an empty one. Index 3 * 8 + 3 = 27 is the
            // cell `Left`, and the 0 in its stack points to the first entry of `layerTypes`.
            auto& stacks = level->subGrids[0].grid->layerStacks;
            for (int i = 0; i < 8 * 7; ++i)
                stacks.Add(i == 3 * 8 + 3 ? GenericList<int32_t>{0} : GenericList<int32_t>());
        }
        open(level, 1);
        untilTurn();
    }

    static Ref<GridView> board() { return GameScene::Instance()->GridView(); }
    static Ref<BoosterView> booster(Point cell) { return board()->GetGridObjectView<BoosterView>(cell.x, cell.y); }
    // A view in the cell `Left`, of which the rules know nothing.
    static Ref<TileView> add(TileType type, MatchGroup group) {
        const auto tile = std::make_shared<GroupedTileType>(type, group);
        return board()->CreateTileView(5000, tile, TileType::None, group, Left, {.childObjectiveValue = 0});
    }
    void setOff(Point cell) {
        tap(on(cell));
        tap(on(cell));
    }
    void swap(Point from, Point to) {
        // The press and the move each get a frame. None follows the release, so the caller can
        // watch the swap from its first frame.
        press(on(from));
        step();
        move(on(to));
        step();
        release();
    }

    // What has been taken from the pools, by the names of the templates.
    static std::multimap<std::string, Ref<Engine::SceneObject>> inUse() {
        std::multimap<std::string, Ref<Engine::SceneObject>> all;
        for (const auto& pooled : Engine::findAll<Kesmar::PooledSceneObject>()) {
            // Cuts the name at its first bracket, so that copies of one template share a key.
            // Without a bracket `find` gives npos and the name stays whole.
            all.emplace(pooled->name().substr(0, pooled->name().find('(')), pooled->object());
        }
        return all;
    }

    // Plays the turn to its end, and tells the most objects that each template has had in use at once.
    template<class Look> std::map<std::string, std::size_t> watchTurn(Look&& look) {
        std::map<std::string, std::size_t> most;
        const auto playback = GameScene::Instance()->GameActionHandler();
        // Playback may not be busy at first, so half a second is watched in any case. After 30 s
        // the watching ends even if it is still busy.
        for (int frame = 0; frame < 60 * 30 && (frame < 30 || playback->IsBusy()); ++frame) {
            step();
            look();
            const auto now = inUse();
            // A name in use several times is visited as often, with the same count. A template
            // that was never seen gets no entry, and a caller reads it as 0 through `[]`.
            for (const auto& [name, object] : now) most[name] = std::max(most[name], now.count(name));
        }
        untilTurn();
        return most;
    }
    std::map<std::string, std::size_t> watchTurn() {
        return watchTurn([] {});
    }

    void expectAllOver() {
        EXPECT_FALSE(GameScene::Instance()->GameActionHandler()->HasUpcomingBoosterHits());
        expectBoardShowsEngine();
        run(2.1f); // trails fade
        const auto left = inUse();
        // Pieces on the board come from pools too, so only the effects are named here.
        for (const char* effect : {"NibLeft", "NibRight", "NibUp", "NibDown", "LineLight", "Blast", "BigBlast", "Bolt",
                                   "Storm", "Plane", "Born", "Crossover", "PartnerPen", "PartnerBomb"}) {
            EXPECT_FALSE(left.contains(effect)) << effect;
        }
    }
};

class BoosterCombinationsOnScreen : public testing::TestWithParam<BoosterTimingVariant> {};

} // namespace

TEST_P(BoosterCombinationsOnScreen, ShowTheirEffectsAndLeaveNothing) {
    // Each row gives a pair and the least number of one effect that must be in use in a single
    // frame. Two lying pens still give a `NibUp`, because one of them clears the other way. `load`
    // is a skin that must be seen at some time in the turn, where there is one.
    const struct {
        const char* pair;
        const char* effect;
        std::size_t atLeast; // at once
        const char* load = nullptr;
    } cases[] = {
        {"--", "NibUp", 1},
        {"-*", "NibUp", 3},
        {"*|", "NibLeft", 3},
        {"**", "BigBlast", 1},
        {"@-", "Bolt", 8},
        {"*@", "Bolt", 8},
        {"@@", "Bolt", 40},
        {"@%", "Plane", 8},
        {"%|", "Plane", 1, "ButterflyLineClear"},
        {"*%", "Plane", 1, "ButterflyBomb"},
        {"%%", "Plane", 3, "ButterflyDouble"},
        {"++", "LineLight", 4},
    };
    BoosterLevel app(GetParam());
    for (const auto& one : cases) {
        SCOPED_TRACE(one.pair);
        app.begin(one.pair);
        app.swap(app.Left, app.Right);
        std::set<std::string> loads;
        auto seen = app.watchTurn([&] {
            for (const auto& plane : Engine::findAll<SkinnedArmatureObject>()) loads.insert(plane->SkinName());
        });
        EXPECT_GE(seen[one.effect], one.atLeast);
        EXPECT_TRUE(!one.load || loads.contains(one.load));
        // A pair merges in one of these two effects, and just one is in use at a time. With the
        // immediate timing there is no merging.
        EXPECT_EQ(seen["Crossover"] + seen["DoubleLightning"], GetParam() == BoosterTimingVariant::Immediate ? 0u : 1u);
        app.expectAllOver();
    }
}

// The blast is seen when its first ring is hit, however long the bomb swells before.
TEST_P(BoosterCombinationsOnScreen, BlastWithTheirHits) {
    BoosterLevel app(GetParam());
    app.begin("*G");
    // Taken before the turn, since another piece may stand in this cell after the hit.
    const auto neighbour = app.board()->GetGridObjectView<TileView>(4, 3);
    const auto stack = app.find<PostProcessingStack>();
    app.setOff(app.Left);
    std::map<std::string, int> first;
    int frame = 0;
    app.watchTurn([&] {
        ++frame;
        // `emplace` keeps an entry that is there, so each name holds the frame in which it was
        // first seen.
        if (neighbour->IsCollected()) first.emplace("hit", frame);
        if (app.inUse().contains("Blast")) first.emplace("blast", frame);
        if (!stack->AllEffects().empty()) first.emplace("ripple", frame);
    });
    // A missing name would read as 0 through `[]`, so all three must be there before their frames
    // are compared.
    ASSERT_EQ(first.size(), 3u);
    EXPECT_NEAR(first["blast"], first["hit"], 2);
    EXPECT_NEAR(first["ripple"], first["hit"], 3);
}

// Names each run after its timing, so that a failure tells `HalfDuration` and not an index.
INSTANTIATE_TEST_SUITE_P(Timings, BoosterCombinationsOnScreen,
                         testing::Values(BoosterTimingVariant::Full, BoosterTimingVariant::HalfDuration,
                                         BoosterTimingVariant::Immediate),
                         [](const auto& info) { return std::string(Base::enumName(info.param)); });

// The brick stands at the right end of the middle row.
TEST(Boosters, SendNibsAsFarAsTheirHitsGo) {
    // The brick stops a pen in row 3 but not the nibs of the rows beside it, and the cross goes
    // through.
    const struct {
        const char* pair;
        std::set<int> stoppedRows, passedRows;
    } cases[] = {{"-G", {3}, {}}, {"-*", {3}, {2, 4}}, {"+G", {}, {3}}};
    BoosterLevel app;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.pair);
        app.begin(one.pair, false, 'x');
        one.pair[1] == 'G' ? app.setOff(app.Left) : app.swap(app.Left, app.Right);
        std::map<int, float> reach; // by row
        app.watchTurn([&] {
            for (const auto& nib : Engine::findAll<Move>()) {
                const Vector3 place = nib->transform()->localPosition();
                if (nib->Speed().x > 0) reach[int(place.y)] = std::max(reach[int(place.y)], place.x);
            }
        });
        std::set<int> stopped, passed;
        for (const auto& [row, x] : reach) {
            // A stopped nib ends exactly on the brick at x 7, and one that passes gets beyond the
            // last column. A nib that ends between leaves its row out of both sets.
            if (x == 7) stopped.insert(row);
            if (x > 8) passed.insert(row);
        }
        EXPECT_EQ(stopped, one.stoppedRows);
        EXPECT_EQ(passed, one.passedRows);
    }
}

// Between its two activations a doubled booster is seen, and so is the one that it was combined with.
TEST(Boosters, GoOffTwiceWhenDoubled) {
    const struct {
        const char* pair;
        const char* effect;
        const char* partner;
    } cases[] = {{"-G", "NibLeft", nullptr},
                 {"*G", "Blast", nullptr},
                 {"@G", "Storm", nullptr},
                 {"**", "BigBlast", "PartnerBomb"},
                 {"-|", "NibUp", "PartnerPen"}};
    BoosterLevel app;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.pair);
        app.begin(one.pair, true);
        const auto booster = app.booster(app.Left);
        ASSERT_EQ(booster->ObjectiveValue(), 2);
        const auto picture = booster->GetVisual<BoosterAnimationVisuals>()->Renderers().front();
        const int id = booster->id;
        one.partner ? app.swap(app.Left, app.Right) : app.setOff(app.Left);
        int activations = 0;
        bool wasActivating = false, isSeenBetween = false;
        auto seen = app.watchTurn([&] {
            if (!app.board()->GridObjectExists(id)) return;
            // Counts the frames in which an activation begins, not those in which it runs. The
            // booster must be seen at rest for a frame between, or two would count as one.
            activations += booster->IsActivating() && !wasActivating;
            wasActivating = booster->IsActivating();
            // Written anew in each frame between the two activations, so the last one decides.
            // Without such a frame it stays false.
            if (activations == 1 && !wasActivating) isSeenBetween = picture->enabled();
        });
        EXPECT_EQ(activations, 2);
        EXPECT_TRUE(isSeenBetween);
        EXPECT_GT(seen[one.effect], 0u);
        EXPECT_TRUE(!one.partner || seen[one.partner] > 0);
        app.expectAllOver();
    }
}

// While the player tries a swap of two pens, one of them shows that it would clear the other way.
TEST(Boosters, TurnUnderADragAndTurnBack) {
    BoosterLevel app;
    app.begin("--");
    // With cancelling allowed the swap waits for the release, so the drag can still be taken back.
    const Base::JsonDocument swapsAtRelease(R"({"m_allowCancel": true})");
    Base::read(*app.find<GridInput>(), swapsAtRelease.root());
    const auto upright = [&] { return app.inUse().count("BoosterLineCleanerVertical"); };
    const auto lying = [&] { return app.inUse().count("BoosterLineCleanerHorizontal"); };
    app.press(app.on(app.Left));
    app.step();
    app.move(Engine::mix(app.on(app.Left), app.on(app.Right), 0.7f));
    app.run(0.3f);
    EXPECT_EQ(std::pair(lying(), upright()), std::pair(1ul, 1ul));

    app.move(app.on(app.Left) + Vector2(2, 0));
    app.run(0.3f);
    EXPECT_EQ(std::pair(lying(), upright()), std::pair(2ul, 0ul));
}

TEST(Boosters, LeaveWhenTheyAreCollectedAndNoActivationRuns) {
    const struct {
        const char* what;
        const char* booster;
        std::optional<bool> willActivateAgain; // none: it does not go off
        float collectedAfter, goneAfter;
    } cases[] = {{"at rest", "*G", std::nullopt, 0, 0},
                 {"while it swells", "*G", false, 0.05f, 0.43f},
                 {"before its second activation", "*G", true, 0.6f, 0.6f},
                 {"while its plane flies", "%G", false, 0.1f, 0.77f}};
    BoosterLevel app;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        app.begin(one.booster);
        const auto booster = app.booster(app.Left);
        const int id = booster->id;
        // The board hosts the coroutines, as the booster's own object may be gone before they end.
        const auto host = app.board()->object();
        // Asks whether there is a value, not whether it is true: `false` also sets the booster
        // off.
        if (one.willActivateAgain) {
            RunGameGridCoroutine(host, booster->CoActivated(BoosterCombinations::None, *one.willActivateAgain));
        }
        app.run(one.collectedAfter);
        RunGameGridCoroutine(host, booster->CoCollected());
        // Time counts from the activation. A collection at 0.05 s waits for the activation to end,
        // at about 0.43 s, while at rest or between two activations the view goes at once. The
        // loop gives up at 2 s, which is too late for each case.
        float time = one.collectedAfter;
        for (; time < 2 && app.board()->GridObjectExists(id); time += 1 / 60.f) app.step();
        EXPECT_NEAR(time, one.goneAfter, 0.1f);
    }
}

TEST(Boosters, MergeAsWhatTheyAre) {
    BoosterLevel app;
    app.begin("++");
    // Makes the merging effect directly, without a swap. Both halves must show the picture of a
    // cross.
    const auto effect = app.board()->CreateBoosterCrossoverEffects(*app.booster(app.Left), *app.booster(app.Right));
    for (const char* place : {"A", "B"}) {
        EXPECT_EQ(effect->transform()->child(place)->get<Engine::SpriteRenderer>()->sprite->name(), "BoosterCross");
    }
}

// The rules count a piece when it is matched, the strongbox when it arrives.
TEST(Boosters, StrikeFromAConsumerOnceItIsFull) {
    LevelApp app;
    app.open("mechanics/consumer", 1);
    app.untilTurn();
    const auto board = GameScene::Instance()->GridView();
    const auto consumers = board->GetGridObjectViews<DamageRandomView>();
    const auto large = *std::ranges::find(consumers, 2, [](const auto& view) { return view->Width(); });
    large->SetAffectedObjects({}, {board->GetCellView(0, 0)}, {});
    // Begins before the consumer is full, so the strike has to wait through the next second and go
    // on once the remaining points are consumed.
    const Running strike = RunGameGridCoroutine(board->object(), large->CoActivated(BoosterCombinations::None, false));
    app.run(1);
    EXPECT_FALSE(BoosterLevel::inUse().contains("Bolt"));

    RunGameGridCoroutine(board->object(),
                         large->CoConsumedObject(large->getInChildren<IConsumerVisuals>()->HitPoints()));
    app.step();
    const auto inUse = BoosterLevel::inUse();
    ASSERT_EQ(inUse.count("Bolt"), 1u);
    // The bolt starts from the middle of the large view, which is half a cell from its `Position`
    // in both directions.
    EXPECT_EQ(Vector2(inUse.find("Bolt")->second->transform()->localPosition()),
              Vector2(board->PointToPosition(large->Position())) + Vector2(0.5f, -0.5f));
    app.run(1);
    EXPECT_TRUE(strike->IsFinished());
    // The view was filled by hand, so it needs a target again before the board is compared with
    // the rules.
    large->getInChildren<IConsumerVisuals>()->SetTarget(ObjectiveType::Red, 20); // the rules have fed it nothing
    app.expectBoardShowsEngine();
}

TEST(Boosters, ASuitcaseFliesStraightAndItsPapersShrinkAway) {
    BoosterLevel app;
    app.begin("RG");
    const auto suitcase = Engine::as<LightningBoosterView>(app.add(TileType::SuitcaseProjectile, MatchGroup::None));
    // The way leads from x 3 to x 7, so half of a straight flight is at (5, 3). The check allows
    // 0.2 cells around it.
    suitcase->SetAffectedObjects({}, {app.board()->GetCellView(7, 3)}, {});
    const Running flight =
        RunGameGridCoroutine(app.board()->object(), suitcase->CoActivated(BoosterCombinations::None, false));
    app.run(0.37f); // half of its way
    const auto inUse = app.inUse();
    ASSERT_EQ(inUse.count("Suitcase"), 1u);
    EXPECT_LT((Vector2(inUse.find("Suitcase")->second->transform()->localPosition()) - Vector2(5, 3)).length(), 0.2f);
    app.run(0.75f);
    EXPECT_TRUE(flight->IsFinished());
    EXPECT_EQ(suitcase->VisualsRoot()->localScale(), Vector3());
}

TEST(Boosters, ALollipopWearsItsColourAndPulsesUntilItGoesOff) {
    BoosterLevel app;
    app.begin("RG");
    const auto lollipop = app.add(TileType::BoosterLollipop, MatchGroup::Blue);
    const auto swirl = lollipop->AllVisuals().front()->transform()->child("Figure/Swirl")->get<Engine::Renderer>();
    EXPECT_EQ(swirl->sharedMaterial()->name(), "SweetBlue");

    RunGameGridCoroutine(lollipop->object(), lollipop->CoCharged());
    app.run(1); // two pulses and a half
    // 2.5 pulses in 1 s make 0.4 s for each, and half a pulse brings the scale to its far end,
    // 0.8.
    EXPECT_NEAR(lollipop->VisualsRoot()->localScale().x, 0.8f, 0.03f);
    RunGameGridCoroutine(lollipop->object(), lollipop->CoActivated(BoosterCombinations::None, false));
    app.run(0.6f);
    // Going off has to end the pulse and give back the full scale.
    EXPECT_EQ(lollipop->VisualsRoot()->localScale(), Vector3(1, 1, 1));
    EXPECT_TRUE(swirl->enabled()); // it is seen while it fires
}

TEST(Boosters, ANewBombIsSmallFromItsFirstFrameOn) {
    BoosterLevel app;
    app.begin("RG");
    const auto bomb = app.add(TileType::BoosterBomb, MatchGroup::None);
    const auto figure = bomb->getInChildren<DunmereSkeletonAnimation>();
    const auto size = [&] { return figure->skeleton().findBone("pose")->localScale.x; };
    EXPECT_EQ(size(), 1);
    // No frame is stepped before the next check, so the first pose has to be set as the coroutine
    // starts. Otherwise the bomb could be seen at full size for a frame.
    RunGameGridCoroutine(bomb->object(), bomb->CoCreated());
    EXPECT_LT(size(), 0.5f);
}

TEST(Boosters, FeverCirclesOutAndBack) {
    BoosterLevel app;
    app.begin("*G");
    const auto view = app.booster(app.Left);
    const auto fever = Engine::make("Fever")->add<FeverTweenVisuals>();
    fever->Init(view, view->VisualsRoot(), false);
    const Running spiral = RunGameGridCoroutine(view->object(), fever->CoStoppedSpinning());
    app.run(0.5f); // one turn, and farthest out
    EXPECT_LT((view->VisualsRoot()->localPosition() - Vector3(0.25f, 0, 0)).length(), 0.06f);
    // The way back takes about as long as the way out, and 0.05 s are added for the last frames.
    // The root has to return to its place, or the booster would stay beside its cell.
    app.run(0.55f);
    EXPECT_TRUE(spiral->IsFinished());
    EXPECT_LT(view->VisualsRoot()->localPosition().length(), 1e-4f);
}
