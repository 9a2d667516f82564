#include "client/common.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/components/blueprint_tile_map.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/flows/fallback_level_flow.h"
#include "client/level/flows/quest_level_flow.h"
#include "client/level/flows/radadedor_game_flow.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/services/event_flow.h"
#include "client/story/cutscene/cutscene_handler.h"
#include "client/support/level_app.h"
#include "client/support/set_field.h"
#include "client/world/map/location_controller.h"
#include "client/world/map/location_visuals.h"
#include "client/world/map/map_view.h"
#include "client/world/quests/quest_list_view.h"
#include "client/world/world_scene.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/state/consumable_state.h"
#include "core/rules/goals/game_stats.h"
#include "engine/content/assets.h"
#include "engine/interface/canvas.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Source = PreGameBooster::Source;
using Flow = std::shared_ptr<ILevelFlow>;

namespace {

// Stands in a level, so that there is an engine to tell the flows of.
class FlowApp : public LevelApp {
public:
    FlowApp() {
        open("saga/01", 1);
        untilTurn();
    }
    // Declared before metaGame, which is initialized through it; swapping the two lines would use
    // the player before it is set.
    Ref<Player> player = Player::Instance();
    MetaGame& metaGame = *player->GetMetaGame();

    // Levels count from 1 and progress counts finished levels, so be(9) sets 8.
    void be(int level) { metaGame.Cheats().SetSagaProgress(level - 1); }
    void hold(const char* type, std::int64_t amount) { metaGame.Cheats().SetConsumables(type, amount); }
    std::int64_t held(const char* type) { return metaGame.GetConsumables(type); }
    Flow nextLevel() { return std::make_shared<Highfold::RadadedorLevelFlow>(player); }
};

void start(ILevelFlow& flow, ILevelFlow::Boosters boosters = {}, bool cheatAllBoosters = false) {
    flow.StartNextLevel(std::move(boosters), Analytics::LevelEntryScreen::MapLocation, nullptr, nullptr, nullptr,
                        cheatAllBoosters);
}

} // namespace

TEST(LevelFlow, TheFirstMoveCostsEnergyAndTheBoostersThatAreNotFree) {
    // held is what the player owns when the level is started, paid is what the first move takes
    // away.
    struct Case {
        const char* what;
        int level;
        Source source;
        int held;
        bool cheatAllBoosters, isUnlimited;
        int paid;
    };
    // The first two rows differ in the level alone: on level 8, which unlocks the booster, it
    // costs nothing, on level 9 it costs one.
    const Case cases[] = {
        {"paid", 9, Source::Level, 1, false, false, 1},
        {"free on the level that unlocks it", 8, Source::Level, 1, false, false, 0},
        {"a reward", 9, Source::Reward, 1, false, false, 0},
        {"of a developer", 9, Source::Level, 1, true, false, 0},
        {"could not be paid, so the level begins without it", 9, Source::Level, 0, false, false, 0},
        {"unlimited", 9, Source::Level, 1, false, true, 0},
    };
    FlowApp app;
    for (const Case& test : cases) {
        SCOPED_TRACE(test.what);
        app.be(test.level);
        app.hold("BST_RocketBomb", test.held);
        // The app is shared by the rows and nothing here takes the unlimited time away again, so
        // this row stands last.
        if (test.isUnlimited) app.metaGame.GetConsumableState("BST_RocketBomb", true)->AddInifiniteTimeMin(5);
        const Flow flow = app.nextLevel();
        start(*flow, {{"PreGameBoosterRocketBomb", test.source}}, test.cheatAllBoosters);

        // Refilled between start and first move, so that payment is measured from known amounts.
        // The row that held none at the start still pays none, although three are there now: the
        // level began without the booster.
        app.hold("Energy", 5);
        app.hold("BST_RocketBomb", 3);
        // Stands for the first move: energy goes from 5 to 4, and a paid booster from 3 to 2.
        flow->OnLevelStarted(app.engine());
        EXPECT_EQ(app.held("Energy"), 4);
        EXPECT_EQ(app.held("BST_RocketBomb"), 3 - test.paid);
    }
}

TEST(LevelFlow, AWinGivesTheFeeBackUpToFullEnergy) {
    FlowApp app;
    // Five is full: 4 rises to 5, but 5 stays 5.
    for (const auto& [before, after] : {std::pair(0, 1), {1, 2}, {4, 5}, {5, 5}}) {
        app.hold("Energy", before);
        // The fee comes back although this flow was not started, and no engine is needed for it.
        app.nextLevel()->OnLevelCompleted(nullptr);
        EXPECT_EQ(app.held("Energy"), after);
    }
    app.hold("Energy", 2);
    app.metaGame.GetConsumableState("Energy", true)->AddInifiniteTimeMin(5);
    const Flow flow = app.nextLevel();
    // Here the same flow is started and won while energy is unlimited, so it takes nothing and 2
    // remains 2.
    flow->OnLevelStarted(app.engine());
    flow->OnLevelCompleted(nullptr);
    EXPECT_EQ(app.held("Energy"), 2) << "what costs nothing gives nothing back";
}

TEST(LevelFlow, BoostersThatGoOffAfterTheWinGiveCoins) {
    FlowApp app;
    const Flow flow = app.nextLevel();
    flow->OnLevelCompleted(&app.engine());
    // With no boosters left over, the rewards are absent altogether, not an empty list.
    EXPECT_FALSE(flow->LevelCompletionRewards());

    // A reference into the engine's own statistics, so what is added here is what the second
    // completion reads.
    auto& boosters = app.engine().GameStats().levelCompleteBoosters;
    boosters.Add(TileType::BoosterBomb, 2);
    boosters.Add(TileType::BoosterLineCleanerVertical, 1);
    boosters.Add(TileType::BoosterLightning, 1); // gives nothing
    flow->OnLevelCompleted(&app.engine());
    const auto rewards = flow->LevelCompletionRewards();
    ASSERT_TRUE(rewards && rewards->consumables);
    // Two kinds of booster pay, but the coins are added up in a single entry.
    ASSERT_EQ(rewards->consumables->Count(), 1);
    EXPECT_EQ((*rewards->consumables)[0].type, "Coins");
    EXPECT_EQ((*rewards->consumables)[0].amount, 5);
}

TEST(LevelFlow, TheLevelGetsWhatTheFlowHandsOn) {
    FlowApp app;
    app.be(3);
    const Flow flow = app.nextLevel();
    start(*flow, {{"PreGameBoosterRocketBomb", Source::Reward}});
    // A level is open already and stands at a turn. Without this second, untilTurn could be
    // content with the old level.
    app.run(1);
    app.untilTurn();
    const LevelEntryData& data = *GameScene::Instance()->SceneData().levelData;
    // Compares pointers: the scene must hold the very flow that started it, not an equal one.
    EXPECT_EQ(data.levelFlow, flow);
    EXPECT_EQ(data.entryScreen, Analytics::LevelEntryScreen::MapLocation);
    // The player is on level 3, which is index 2.
    EXPECT_EQ(data.entryResponse.levelConfig->name, app.player->State().LoadLevel(LevelId::Make(1, 2))->name);
    EXPECT_EQ(data.entryResponse.sessionConfig.preGameBoosters.Count(), 1);
}

TEST(LevelFlow, Names) {
    FlowApp app;
    app.be(7);
    const Quest quest{.id = 2005};
    // In a level id the level number makes up the last digits: level 7 of the saga is 1000007.
    struct Case {
        Flow flow;
        const char *name, *mode, *pack, *label;
        int levelId, number;
    };
    const Case cases[] = {
        {app.nextLevel(), "RadadedorLevelFlow", "undefined", "map", "undefined", 1000007, 0},
        {std::make_shared<CheatLevelFlow>(1000012, std::nullopt), "CheatLevelFlow", "undefined", "map", "undefined",
         1000012, 0},
        {std::make_shared<LevelEditorLevelFlow>(), "LevelEditorLevelFlow", "undefined", "map", "undefined", 0, 0},
        {std::make_shared<FallbackLevelFlow>(app.player, nullptr, nullptr), "FallbackLevelFlow", "undefined", "map",
         "undefined", 0, 0},
        {std::make_shared<SagaLevelFlow>(app.player, quest, nullptr, nullptr), "SagaLevelFlow Q:2005", "level",
         "SagaPackOrder", "7", 1000007, 7},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(test.flow->ToString(), test.name);
        EXPECT_EQ(test.flow->LevelId(), test.levelId) << test.name;
        EXPECT_EQ(test.flow->AnalyticsGameMode(), test.mode) << test.name;
        EXPECT_EQ(test.flow->AnalyticsLevelPack(), test.pack) << test.name;
        EXPECT_EQ(test.flow->AnalyticsLevelLabel(), test.label) << test.name;
        EXPECT_EQ(test.flow->AnalyticsLevelNumber(), test.number) << test.name;
        // Picks out rows 0 and 4 by address, so their places in the table matter. The other flows
        // do not even equal themselves.
        const bool isWorldFlow = &test == &cases[0] || &test == &cases[4];
        EXPECT_EQ(test.flow->Equals(*test.flow), isWorldFlow) << test.name;
        // Row 1 is the cheat flow, which equals none of them, itself included.
        EXPECT_FALSE(test.flow->Equals(*cases[1].flow)) << test.name;
    }
}

TEST(GameFlow, KnowsTheLevelThatWasPlayed) {
    // levels lists the flows the world should offer, in order; initialized is 0 when none of them
    // has a result to show.
    struct Case {
        const char* what;
        int played, levelNow; // none was played: 0
        std::vector<int> levels;
        int initialized; // the level of the flow that shows the world how it went
    };
    const Case cases[] = {
        {"the world opens first", 0, 3, {3}, 0},
        {"won", 3, 4, {3, 4}, 3},
        {"lost", 3, 3, {3}, 3},
    };
    FlowApp app;
    for (const Case& test : cases) {
        SCOPED_TRACE(test.what);
        WorldSceneData data;
        if (test.played > 0) {
            // The flow must be made while progress is at the played level; progress moves on
            // afterwards, and the flow still stands for the level that was played.
            app.be(test.played);
            data.levelFlow = app.nextLevel();
        }
        // After a win progress goes from 3 to 4, so the world holds the won level and the next
        // one. After a loss both are 3 and one flow is enough.
        app.be(test.levelNow);
        const auto world = Engine::make("World")->add<Highfold::RadadedorGameFlow>();
        EXPECT_TRUE(world->Init(data, false).empty());
        std::vector<int> levels;
        int initialized = 0;
        for (const Flow& flow : world->CurrentLevelFlows()) {
            levels.push_back(LevelId::GetLevelNumber(flow->LevelId()));
            // Keeps the number of the initialized flow, or 0 if there is none.
            if (flow->IsInitialized()) initialized = levels.back();
        }
        EXPECT_EQ(levels, test.levels);
        EXPECT_EQ(initialized, test.initialized);
    }

    WorldSceneData data;
    data.levelFlow = std::make_shared<CheatLevelFlow>(1000009, std::nullopt);
    const auto world = Engine::make("World")->add<Highfold::RadadedorGameFlow>();
    // Init changes the data it is given: it takes the developer's flow out, and the world offers
    // just the regular next level.
    world->Init(data, false);
    EXPECT_FALSE(data.levelFlow) << "the level of a developer leaves nothing behind";
    EXPECT_EQ(world->CurrentLevelFlows().size(), 1u);
}

TEST(GameFlow, PlayNeedsEnergy) {
    FlowApp app;
    app.hold("Energy", 0);
    const auto world = Engine::make("World")->add<Highfold::RadadedorGameFlow>();
    // With no energy, the click on the entry point answers with the popup for empty energy.
    EXPECT_TRUE(Engine::as<Highfold::OutOfEnergyPopup>(app.nextLevel()->EntryPointClicked(*world)));
}

namespace {

// The list of quests, the place in the world and what follows on a quest write down what a flow tells them.
std::vector<std::string> told;

class QuestList : public Kesmar::Behaviour, public IQuestListView {
public:
    void InitQuest(const Quest& quest, bool isInit) override {
        told.push_back((isInit ? "has " : "goes on with ") + std::to_string(quest.id));
    }
    // Writes the call down and returns null, as there is no animation to wait for.
    Running AddNewQuest(const Quest& quest, bool) override {
        told.push_back("gets " + std::to_string(quest.id));
        return nullptr;
    }
    void StartIndicateQuests() override { told.push_back("indicates"); }
    void HideQuestTargets(bool) override { told.push_back("hides"); }
    Ref<QuestView> GetQuestView(int) const override { return nullptr; }
    Ref<QuestHotspot> GetQuestHotspot(int) const override { return nullptr; }
    Ref<ILocationController> LocationController() const override { return nullptr; }
    Ref<IHUDController> HudController() const override { return nullptr; }
    BOOST_DESCRIBE_CLASS(QuestList, (Kesmar::Behaviour), (), (), ())
};

// A game flow whose surroundings are replaced: it finds the recording list on its own object, and
// it writes down the offer to play again where a popup would open.
class QuestWorld : public Highfold::RadadedorGameFlow {
public:
    Ref<IQuestListView> QuestListView() const override { return object()->get<QuestList>(); }
    Ref<Engine::CanvasGroup> EndOfContentGroup() const override {
        // Relies on makeWorld, which gives the host EndOfContent as its first child.
        return transform()->child(0)->get<Engine::CanvasGroup>();
    }
    Popup ShowLevelStartPopup(Flow, LevelEndReason reason, bool, bool) override {
        told.push_back("offers it again: " + std::string(Base::enumName(reason)));
        return nullptr;
    }
    BOOST_DESCRIBE_CLASS(QuestWorld, (Highfold::RadadedorGameFlow), (), (), ())
};

// Builds the least that quest flows need of a world: the recording list, a cutscene handler, the
// map template and a controller for the places.
Ref<QuestWorld> makeWorld(FlowApp& app) {
    const auto host = Engine::make("World");
    const auto endOfContent = Engine::make("EndOfContent", host->transform());
    endOfContent->add<Engine::CanvasGroup>();
    // Starts hidden, so a test can see a flow show it.
    endOfContent->setActive(false);
    host->add<QuestList>();
    host->add<CutsceneHandler>();
    const auto world = host->add<QuestWorld>();
    const auto map = Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/map/Map"));
    const auto locations = host->add<Highfold::LocationController>();
    // Sets the controller's links by hand; this comes before Init, which is called with the world.
    setField(locations, "m_objectLinks",
             Highfold::LocationController::ObjectLinks{
                 Engine::Assets::get<LocationVisuals>("/templates/map/FallbackVisuals"),
                 map->transform()->child("Location/Background")->get<Engine::UiRect>(),
                 map->getInChildren<Kesmar::BlueprintTileMap>(), map->getInChildren<MapView>(),
                 map->getInChildren<Engine::Camera>()});
    locations->Init(*world);
    app.step();
    return world;
}

// Stands in for what follows on a finished quest. QuestCompleted also sets the flow inactive, and
// the test of the quest's course checks that afterwards.
class Completed : public IQuestCompletedFlowHandler {
public:
    void Init(const Quest&, QuestLevelFlow&, IGameFlow&) override { told.push_back("shows the completion"); }
    Running QuestCompleted(const Quest&, QuestLevelFlow& flow, IGameFlow&) override {
        told.push_back("completes");
        flow.SetInactive();
        return nullptr;
    }
    void QuestClaimed(const Quest&, QuestLevelFlow&, IGameFlow&, const Rewards&) override {}
};

} // namespace

TEST(QuestFlow, IsActiveOnceThePlayerKnowsTheQuest) {
    // hasBegun puts a state for the quest among the active ones. That is not enough: the flow is
    // active if the quest also has a count, is completed, is in the player's list or belongs to a
    // group.
    struct Case {
        const char* what;
        bool hasBegun;
        int count;
        bool isCompleted, isListed;
        int group;
        bool isActive;
    };
    // The row "new" has begun but has none of the other marks and stays inactive; "not begun" is
    // in the list but has no state and stays inactive as well.
    const Case cases[] = {
        {"not begun", false, 0, false, true, 0, false}, {"new", true, 0, false, false, 0, false},
        {"in the list", true, 0, false, true, 0, true}, {"part of a group", true, 0, false, false, 2009, true},
        {"begun", true, 1, false, false, 0, true},      {"completed", true, 0, true, false, 0, true},
    };
    FlowApp app;
    for (const Case& test : cases) {
        // The player is shared by the rows, so both the active quests and the list are emptied for
        // each.
        auto& quests = app.player->State().ActiveQuests;
        quests.Clear();
        if (test.hasBegun) {
            quests.Add(std::make_shared<Core::GameShared::QuestState>(
                Core::GameShared::QuestState{2001, test.count, test.isCompleted}));
        }
        app.player->LocalData().questListQuests.clear();
        // The list keeps quest ids as text, the quest itself has a number.
        if (test.isListed) app.player->LocalData().questListQuests.insert("2001");
        const Quest quest{.id = 2001, .parentGroup = test.group};
        const SagaLevelFlow flow(app.player, quest, nullptr, nullptr);
        EXPECT_EQ(flow.IsActive(), test.isActive) << test.what;
        // A flow should start exactly when it is not active yet.
        EXPECT_EQ(flow.ShouldStart(), !test.isActive) << test.what;
    }
}

TEST(QuestFlow, TellsTheWorldHowTheQuestGoes) {
    FlowApp app;
    const auto world = makeWorld(app);
    const Quest quest{.id = 2001, .locationId = "LOC_PD"};
    // The pointer is kept, so that setting isCompleted further down changes the state the player
    // holds.
    const auto state = std::make_shared<Core::GameShared::QuestState>(Core::GameShared::QuestState{2001, 1, false});
    app.player->State().ActiveQuests.Add(state);
    const auto flow = std::make_shared<SagaLevelFlow>(app.player, quest, nullptr, std::make_shared<Completed>());

    // Empties the record, acts, and lets a tenth of a second pass so that steps spread over frames
    // can write their lines too; then it returns a copy.
    const auto tell = [&](auto&& action) {
        told.clear();
        action();
        app.run(0.1f);
        return told;
    };
    using Told = std::vector<std::string>;
    const auto open = [&](LevelEndReason reason) {
        return tell([&] { flow->InitWorldScene(*world, {.levelEndReason = reason}, true); });
    };
    EXPECT_EQ(open(LevelEndReason::None), Told{"has 2001"});
    // After a loss the level is offered again before the quest is entered in the list.
    EXPECT_EQ(open(LevelEndReason::Failed), (Told{"offers it again: Failed", "has 2001"}));
    EXPECT_EQ(tell([&] { flow->TryStartFlow(*world); }), Told{"gets 2001"});
    EXPECT_EQ(tell([&] { flow->ResumeFlow(*world); }), Told{"goes on with 2001"});
    // The quest is not completed yet, so trying to complete the flow tells the world nothing.
    EXPECT_EQ(tell([&] { flow->TryCompleteFlow(*world); }), Told{});
    state->isCompleted = true;
    // Once the state says completed, opening the world also prepares the completion, after the
    // list has its quest.
    EXPECT_EQ(open(LevelEndReason::Completed), (Told{"has 2001", "shows the completion"}));
    EXPECT_EQ(tell([&] { flow->TryCompleteFlow(*world); }), Told{"completes"});
    EXPECT_FALSE(flow->IsActive());
    EXPECT_EQ(world->LocationController()->LocationId(), "LOC_PD");
    app.log().texts(Engine::Log::Error); // there are no places yet
}

TEST(FallbackFlow, ShowsThatTheContentHasEndedWhereThePlayerWasLast) {
    FlowApp app;
    const auto world = makeWorld(app);
    // Looks at the object of the group, which makeWorld left inactive.
    const auto isShown = [&] { return world->EndOfContentGroup()->object()->isActive(); };
    const auto flow = std::make_shared<FallbackLevelFlow>(app.player, nullptr, nullptr);
    const auto& quests = app.player->State().ActiveQuests;
    // The first active quest supplies the expected place below, so there has to be one.
    ASSERT_FALSE(quests.IsEmpty());
    const auto* quest = app.player->MasterConfig()->progressionConfig.FindQuest(quests[0]->id);

    // With false as the last argument the flow neither moves to a place nor shows the end of the
    // content.
    flow->InitWorldScene(*world, {}, false);
    EXPECT_EQ(world->LocationController()->LocationId(), "");
    EXPECT_FALSE(isShown());
    flow->InitWorldScene(*world, {}, true);
    // No place was visited last so far, so the flow falls back to the place of the first active
    // quest.
    EXPECT_EQ(world->LocationController()->LocationId(), quest->locationId);
    EXPECT_TRUE(isShown());
    // From here on the last visited place takes precedence over that of the quest.
    app.player->LocalData().lastVisitedLocation = "LOC_BookStore";
    flow->InitWorldScene(*world, {}, true);
    EXPECT_EQ(world->LocationController()->LocationId(), "LOC_BookStore");
    flow->HideFlow(*world);
    EXPECT_FALSE(isShown());
    app.log().texts(Engine::Log::Error); // the places have no backgrounds yet
}
