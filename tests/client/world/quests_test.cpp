/*
 * Runs the quest hotspots, list entries, grind counter, hint arrow and quest popups inside a
 * running world and checks what the player would see. QuestApp swaps the first chapter's quests
 * for its own; winLevelFor then changes the player's state and fires QuestsUpdated, while arrive
 * opens the world so that the next quests begin. Tests read the screen back as short strings such
 * as "Door open, Desk open" and the rewards as one coin sum. Several expectations follow a signal
 * with no run or step between them, because they check that very frame.
 */
#include "client/data/configuration/story_assets.h"
#include "client/data/offline_meta_game_state.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/flows/game_flow.h"
#include "client/level/flows/quest_level_flow.h"
#include "client/support/career_app.h"
#include "client/support/set_field.h"
#include "client/world/map/location_controller.h"
#include "client/world/map/location_visuals.h"
#include "client/world/quests/hint_arrow.h"
#include "client/world/quests/quest_hotspot.h"
#include "client/world/quests/quest_hotspot_grind_counter.h"
#include "client/world/quests/quest_list_view.h"
#include "client/world/quests/quest_popups.h"
#include "client/world/quests/quest_target_view.h"
#include "client/world/quests/quest_view.h"
#include "client/world/world_scene.h"
#include "core/meta/operations/quest_operations.h"
#include "engine/content/assets.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The real world on a chapter of its own. The game offers no flows for quests, so this adds one for each active quest.
class QuestApp : public CareerApp {
public:
    // 1006 to 1008, the sub-tasks of LineUp, have no name here. Grind must stay the highest id, as
    // hotspots() walks from Single to Grind and would miss a quest beyond it.
    static constexpr int Single = 1001, Room = 1002, Door = 1003, Desk = 1004, LineUp = 1005, Grind = 1009;

    explicit QuestApp(Engine::Drawing drawing = Engine::Drawing::Off, Vector2 screen = {1334, 750})
        : CareerApp(drawing, screen) {
        writeChapter();
        world->OnFlowsUpdated.add([this] { addQuestFlows(); });
        const auto office = Engine::makeAsset<Data::LocationData>("Office");
        setField(office, "m_levelBackground", Engine::Assets::get<Engine::Texture>("/art/board/LevelBackground"));
        world->LocationController()->SetLocationBackground(office, false);
    }
    ~QuestApp() {
        log().has(Engine::Log::Warning, "LOCALIZATION KEY MISSING OR EMPTY: CHAPTERS/");
    } // its quests' names

    // Members are set after CareerApp's constructor and before the body of QuestApp's, which
    // already needs world.
    const Ref<IGameFlow> world = WorldScene::GameFlow();
    const Ref<Highfold::QuestListView> list = find<Highfold::QuestListView>();
    MetaGame& metaGame = *Player::Instance()->GetMetaGame();

    static const Quest& quest(int id) { return config().progressionConfig.GetQuest(id); }

    // Clears the active quests first, so that a test can begin anywhere in the chapter without
    // playing the quests before it.
    void startOnly(int id) {
        Player::Instance()->State().ActiveQuests.Clear();
        Core::GameShared::QuestStartOperation::StartQuest(Version, config(), Player::Instance()->State(),
                                                          metaGame.Logger(), id);
    }
    // What the world does when it opens, and once more for the quests that begin then.
    void arrive() {
        world->StartFlow();
        run(1);
        world->RefreshFlow(false);
        run(1);
    }
    // Only flags the win and announces it. What follows from a finished quest, such as the start
    // of the next one, shows after arrive(), so tests can look at the state in between.
    void winLevelFor(int id) {
        Core::GameShared::QuestCompleteOperation::FlagQuestAsCompleted(Version, config(), Player::Instance()->State(),
                                                                       id);
        Signals::Fire<GameEvents::QuestsUpdated>();
    }
    void tapHotspot(int id) {
        tapAt(*this, list->GetQuestHotspot(id), "Active/Bob/Button");
        run(1);
    }

    // Of each hotspot, in the order of the quests: "open" takes a tap, "waiting" does not, "done" is ticked off.
    std::string hotspots() {
        std::string all;
        for (int id = Single; id <= Grind; ++id) {
            // A quest whose hotspot was never made, or is hidden, adds nothing, so an empty string
            // means that none is on screen.
            const auto hotspot = list->GetQuestHotspot(id);
            if (!hotspot || !hotspot->object()->isActive()) continue;
            const auto button = below(hotspot, "Active/Bob/Button")->get<Engine::Button>();
            if (button->isActive()) all += hotspot->name() + (button->isInteractable() ? " open, " : " waiting, ");
            if (below(hotspot, "Cleared")->isActive()) all += hotspot->name() + " done, ";
        }
        // Cuts the last ", ". With no hotspots the size is 0 and the subtraction wraps to a huge
        // count, which substr limits to the empty string's length, so the result is "".
        return all.substr(0, all.size() - 2);
    }

    // Puts a template under the quest list without going through the list. The list does not know
    // the new object until a test hands it over, as the entry test does through m_views.
    template<class T> Ref<T> place(const std::string& name, Vector2 position = {}) {
        const auto made = Engine::instantiate(Engine::Assets::get<T>("/templates/quests/" + name), list->transform());
        made->transform()->setLocalPosition(position);
        return made;
    }

private:
    static constexpr int Version = Core::GameShared::MetaGameOperation::VERSION;

    // Each quest pays a coin amount of its own, so that a sum tells which have been paid, and how often.
    static void writeChapter() {
        auto& quests = config().progressionConfig.chapters[0].quests;
        // nextQuests makes the chain 1001, 1002, 1005, 1009. Groups and sub-tasks point at each
        // other through subTasks and parentGroup, so both sides must be changed together.
        quests = Base::fromJson<GenericList<Quest>>(R"([
            {"id": 1001, "hotspot": "Bell", "hotspotIcon": "Action", "nextQuests": [1002]},
            {"id": 1002, "type": "Group", "groupType": "Location", "subTasks": [1003, 1004], "nextQuests": [1005]},
            {"id": 1003, "parentGroup": 1002, "hotspot": "Door", "hotspotIcon": "Search"},
            {"id": 1004, "parentGroup": 1002, "hotspot": "Desk", "hotspotIcon": "Question"},
            {"id": 1005, "type": "Group", "groupType": "LineUp", "subTasks": [1006, 1007, 1008], "nextQuests": [1009]},
            {"id": 1006, "parentGroup": 1005, "hotspotIcon": "Introduce"},
            {"id": 1007, "parentGroup": 1005, "hotspotIcon": "Question"},
            {"id": 1008, "parentGroup": 1005},
            {"id": 1009, "type": "Grind", "grindAmount": 20, "hotspot": "Files"}
        ])");
        // 1001 pays 1, 1002 pays 10, and so on up to 100,000,000 for 1009. A sum of 1,001
        // therefore means 1001 and 1004 once each, and a digit of 2 would show a reward paid
        // twice.
        std::int64_t coins = 1;
        for (Quest& each : quests) {
            each.locationId = "LOC_PD";
            each.rewards = MetaGameRewards{.consumables = GenericList<ConsumableBalance>{{"Coins", coins}}};
            coins *= 10;
        }
        // The configured normal reward is dropped and the purse emptied, so that the sums hold
        // nothing but the amounts given above.
        config().economyConfig.questRewards.normal.reset();
        hold("Coins", 0);
    }

    void addQuestFlows() {
        // The world hands out its flows as const, so the cast is what lets this add to them. It
        // runs on each OnFlowsUpdated, for the quests active at that moment.
        auto& flows = const_cast<IGameFlow::Flows&>(world->CurrentLevelFlows());
        const auto handler = std::make_shared<QuestCompletedFlowHandler>();
        for (const auto& state : Player::Instance()->State().ActiveQuests) {
            const Quest& active = quest(state->id);
            // Sub-tasks decide the kind of flow: 1002 and 1005 get a group flow, while 1001 and
            // 1009 are played as plain levels.
            if (active.subTasks.IsEmpty()) {
                flows.push_back(std::make_shared<SagaLevelFlow>(Player::Instance(), active, nullptr, handler));
            } else {
                flows.push_back(std::make_shared<QuestGroupFlow>(Player::Instance(), active, nullptr, handler));
            }
        }
    }
};

} // namespace

TEST(Quests, AChapterIsPlayedThroughItsHotspots) {
    QuestApp app;
    const auto win = [&](int id) {
        app.winLevelFor(id);
        app.arrive();
    };
    app.arrive();
    EXPECT_EQ(app.hotspots(), "Bell open");
    EXPECT_EQ(textAt(app.list->GetQuestHotspot(app.Single), "Active/Card/Title"), "Ring the bell");
    app.tapHotspot(app.Single);
    // Quest 1001 has no type in the chapter and is treated as Level, for which a tap finds no
    // flow. The tap ends in this logged exception and pays nothing.
    EXPECT_TRUE(app.log().has(Engine::Log::Exception, "No quest flow defined for quest type: Level"));

    win(app.Single);
    EXPECT_EQ(app.held("Coins"), 1);
    EXPECT_EQ(app.world->CompletedQuest()->id, app.Single);
    EXPECT_EQ(app.hotspots(), "") << "a group shows nothing before its first level";

    win(app.Room);
    EXPECT_EQ(app.hotspots(), "Door open, Desk open");
    // One level has been won for the group, so one sub-task can be ticked off. After Desk, Door
    // only waits and the tap on it pays nothing: 1 for the bell and 1,000 for Desk.
    app.tapHotspot(app.Desk);
    EXPECT_EQ(app.hotspots(), "Door waiting, Desk done");
    app.tapHotspot(app.Door);
    EXPECT_EQ(app.held("Coins"), 1'001) << "one level pays for one sub-task";

    win(app.Room);
    // Two taps with no run between them must pay once. Door adds 100 and the finished group 10, so
    // 1,001 becomes 1,111.
    tapAt(app, app.list->GetQuestHotspot(app.Door), "Active/Bob/Button");
    app.tapHotspot(app.Door);
    EXPECT_EQ(app.held("Coins"), 1'111);
    EXPECT_EQ(app.hotspots(), "") << "its ticks go when the next quest begins";

    // Three wins in a row are saved up, so all three sub-tasks can be tapped without a level in
    // between, and in any order. They pay 11,100,000 and the group 10,000 on top of 1,111.
    for (int level = 0; level < 3; ++level) win(app.LineUp);
    EXPECT_EQ(app.hotspots(), "Place1 open, Place2 open, Place3 open");
    for (const int suspect : {1008, 1006, 1007}) app.tapHotspot(suspect);
    app.arrive();
    EXPECT_EQ(app.held("Coins"), 11'111'111);
    EXPECT_EQ(app.hotspots(), "Files open");
}

TEST(Quests, HotspotsStayOnTheirSpotOfTheBackgroundOnEveryScreen) {
    // The expected scale equals the larger of width / 1334 and height / 750 divided by the
    // smaller. For 2340 x 1080 that is 1.754 / 1.44 = 1.218, for 1024 x 768 it is 1.024 / 0.768 =
    // 1.334.
    const std::pair<Vector2, float> cases[] = {{{1334, 750}, 1}, {{2340, 1080}, 1.2181f}, {{1024, 768}, 1.334f}};
    for (const auto& [screen, scale] : cases) {
        QuestApp app(Engine::Drawing::Off, screen);
        app.list->InitQuest(app.quest(app.Single), true);
        app.step();
        const auto visuals = app.world->LocationController()->LocationVisuals();
        const auto hotspot = app.list->GetQuestHotspot(app.Single)->transform();
        // Both axes are taken as a share of the height 750, so the picture keeps its proportions.
        // A spot at 150 is a share of 0.2 and lies at 200 when the visuals are 1000 high.
        const Vector2 share = Vector2(visuals->FindHotspot("Bell")->transform()->localPosition()) * (1 / 750.f);
        const Vector2 spot = share * visuals->get<Engine::UiRect>()->size().y;
        EXPECT_LT((Vector2(hotspot->localPosition()) - spot).length(), 0.5f) << screen.x;
        EXPECT_NEAR(hotspot->localScale().x, scale, 0.0001f);
    }
}

TEST(Quests, WhatIsMissingIsLoggedAndTheRestIsShown) {
    QuestApp app;
    app.list->CreateQuestElement(1777, false);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing quest: 1777"));

    // The results are dropped; the calls count for what they leave behind. Without them Desk and
    // Door both find a place, as the chapter test shows, but after them just one of the two does.
    for (const char* taken : {"A", "B", "C"}) app.world->LocationController()->LocationVisuals()->FindHotspot(taken);
    // Desk now comes first and gets the place that is left, which makes Door the one reported as
    // missing.
    app.config().progressionConfig.chapters[0].quests[1].subTasks = {app.Desk, app.Door};
    app.startOnly(app.Room);
    app.list->InitQuest(app.quest(app.Room), true);
    EXPECT_TRUE(app.list->GetQuestHotspot(app.Desk));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Missing location hotspot for quest 1003: Door"));

    // No step may come between Clear and the win: QuestsUpdated has to reach the list while the
    // hotspot is still on its way out.
    app.find<Highfold::QuestTargetUniversalView>()->Clear();
    app.winLevelFor(app.Room); // in the frame in which the hotspot goes
    EXPECT_FALSE(app.list->GetQuestHotspot(app.Desk));
}

// The label jumps to the new number at once, while the bar runs after it and the glow outlasts the
// run. The signals change the display alone; the quest's own progress stays at 5 until the next
// win.
TEST(Quests, TheCounterRunsUpToAGainAndDropsAtOnce) {
    QuestApp app;
    app.startOnly(app.Grind);
    for (int level = 0; level < 5; ++level) app.winLevelFor(app.Grind);
    const auto counter = app.place<QuestHotspotGrindCounter>("GrindCounter");
    const auto reading = [&] {
        const float fill = below(counter, "Fill")->get<Engine::Image>()->fillAmount();
        // Rounded, because a fill such as 0.4 is not exact as a float and could be cut to 39%.
        return textAt(counter, "Label") + " " + std::to_string(std::lround(fill * 100)) + "%" +
               (counter->IsAnimating() ? " running" : "") + (below(counter, "Glow")->isActive() ? " glowing" : "");
    };
    counter->SetQuest(&app.quest(app.Grind));
    EXPECT_EQ(reading(), "5/20 25%");
    Signals::Fire<GameEvents::GrindQuestProgressIncreased>(3);
    EXPECT_EQ(reading(), "8/20 25% running glowing");
    app.run(0.6f);
    EXPECT_EQ(reading(), "8/20 40% glowing");
    app.run(1);
    EXPECT_EQ(reading(), "8/20 40%");

    // The label goes from 8 to 10, and the announced 7 are taken off to leave 3, which is 15%. The
    // interrupted run must not write its own end value over that.
    counter->Gain(2);
    app.run(0.1f);
    Signals::Fire<GameEvents::GrindQuestProgressWillIncrease>(7);
    app.run(1);
    EXPECT_EQ(reading(), "3/20 15%") << "the gain that was running does not come back";

    // The win raises the stored progress from 5 to 6, and QuestsUpdated makes the counter read it
    // afresh instead of counting on from the 3 it showed.
    app.winLevelFor(app.Grind);
    EXPECT_EQ(reading(), "6/20 30%");
    counter->SetQuest(&app.quest(app.Single));
    EXPECT_FALSE(counter->isActive());
}

TEST(Quests, AnEntryAppearsCountsAndGoesWithItsQuest) {
    QuestApp app;
    app.startOnly(app.Grind);
    const auto entry = app.place<QuestView>("Entry");
    // The list looks up its entries in m_views, so the entry placed by hand must be there for
    // GetQuestView and for the removal at the end.
    setField(app.list, "m_views", std::vector{entry});
    entry->SetQuest(app.quest(app.Single), true);
    EXPECT_FALSE(below(entry, "Card/Counter")->isActive());
    entry->SetQuest(app.quest(app.Grind), false);
    EXPECT_TRUE(below(entry, "Card/Counter")->isActive());

    // Hidden first, so that its being active later is the coroutine's doing. The entry appears
    // before its indication, hence the two looks at 0.3 and 0.7.
    entry->object()->setActive(false);
    Kesmar::RunCoroutine(app.list->object(), app.list->CoAddNewQuest(entry, 0.15f));
    app.run(0.3f);
    EXPECT_TRUE(entry->isActive());
    EXPECT_FALSE(app.find<NewQuestIndication>());
    app.run(0.4f);
    EXPECT_EQ(app.find<NewQuestIndication>()->IndicatedView(), entry);

    app.winLevelFor(app.Grind);
    EXPECT_EQ(textAt(app.list->GetQuestView(app.Grind), "Card/Counter"), "1/20");
    // Takes Grind out of the active quests. The list removes the entry on the signal, and after
    // the step the reference is empty.
    app.startOnly(app.Single);
    Signals::Fire<GameEvents::QuestsUpdated>();
    app.step();
    EXPECT_FALSE(entry);
}

TEST(Quests, ArrowAndIndicationTakeTurnsAndGiveWayToPopups) {
    QuestApp app;
    const auto entry = app.place<QuestView>("Entry");
    const auto wishes = entry->object()->add<HintArrowTarget>();
    setField(wishes, "m_direction", HintArrow::Direction::Down);
    setField(wishes, "m_offset", Vector2(0, 40));
    // One star for each indication on the entry, then the arrow's state. The arrow object exists
    // before it can be seen, so the alpha of its image tells "arrow" from "waiting".
    const auto seen = [&] {
        const auto arrow = app.find<HintArrow>();
        const bool points = arrow && arrow->getInChildren<Engine::Image>()->colour().a > 0;
        return std::string(entry->getAllInChildren<NewQuestIndication>().size(), '*') + (points ? "arrow"
                                                                                         : HintArrow::IsIndicating()
                                                                                             ? "waiting"
                                                                                             : "");
    };
    const auto interrupt = [&] {
        PopupHost::Show<QuestCompletedPopup>();
        PopupHost::CloseAll();
    };

    // The second call must not add a second star. The arrow asked for next waits until the
    // indication is over, and while it points a new indication is refused.
    entry->IndicateNewQuest();
    entry->IndicateNewQuest();
    const auto arrow = HintArrow::Indicate(entry->object());
    EXPECT_EQ(arrow->transform()->localAngles().z, -90);
    EXPECT_EQ(arrow->get<Engine::UiRect>()->anchoredPosition(), Vector2(0, 40));
    app.run(1);
    EXPECT_EQ(seen(), "*waiting");
    app.run(2);
    entry->IndicateNewQuest();
    EXPECT_EQ(seen(), "arrow");
    app.run(2.5f);
    EXPECT_EQ(seen(), "");

    entry->IndicateNewQuest();
    HintArrow::Indicate(entry->object());
    // Opening a popup ends both for good: they do not return although it closes at once.
    interrupt();
    EXPECT_EQ(seen(), "");
    entry->IndicateNewQuest();
    EXPECT_EQ(seen(), "*") << "one that was cut short can come again";

    HintArrow::Indicate(entry->object());
    Engine::destroyNow(entry->object());
    EXPECT_FALSE(HintArrow::IsIndicating());
}

TEST(Quests, TheRewardBoxPopupNeedsItsBox) {
    QuestApp app;
    // Without a "box" argument the popup has nothing to show and must take itself away, or it
    // would block the screen.
    PopupHost::Show<ProgressionRewardBoxPopup>();
    app.run(1);
    EXPECT_TRUE(PopupHost::Empty());

    const auto box = std::make_shared<Core::GameShared::ProgressionRewardBox>();
    box->calculatedLevelNumber = 12;
    const auto popup = PopupHost::Show<ProgressionRewardBoxPopup>({{"box", box}});
    app.run(1);
    EXPECT_EQ(textAt(popup, "Panel/Message"), "You may open it at level 12.");
    app.answer("Panel/GoOn");
    EXPECT_TRUE(PopupHost::Empty());
}
