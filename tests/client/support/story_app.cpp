/*
 * Builds a ten-action story in memory and plays it in the world scene. The constructor puts the
 * story into the player's StoryManager and registers two listeners: one builds the cutscene
 * objects whenever the world starts, the other records each applied operation as text. Tests then
 * call standAfter to set the progress and open the world, and go on with taps and untilSignal.
 * Action ids tie it all together: they give the hotspots their names and the markers their places
 * on the timeline.
 */
#include "client/support/story_app.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/signals/world_scene_events.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/cutscene_chapter_resources.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/support/set_field.h"
#include "client/support/story_popups.h"
#include "client/support/timelines.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/world_scene.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/story_operations.h"
#include "engine/content/assets.h"

#include <algorithm>

namespace Dunmere {

using namespace Highfold;

static Ref<JournalItemData> makeItem(int id) {
    const auto item = Engine::makeAsset<JournalItemData>("Item" + std::to_string(id));
    setField(item, "m_id", id);
    return item;
}

// Replaces whatever story was there. The actions are all made first and filled in afterwards,
// because their links point forwards as well as sideways: 3 leads to 4 and 5, which name each
// other as alternatives.
static void addStory(StoryManager& story) {
    story.Reset();
    struct Row {
        int id, price;
        std::vector<int> next, alternatives = {};
    };
    // Id, price, next actions, alternatives. A row without next actions ends its chapter and
    // becomes a Go action, here 7 and 10.
    const Row rows[] = {{1, 0, {2}}, {2, 1, {3}}, {3, 1, {4, 5}}, {4, 3, {6}, {5}}, {5, 1, {6}, {4}},
                        {6, 1, {7}}, {7, 2, {}},  {8, 0, {9}},    {9, 1, {10}},     {10, 0, {}}};
    // The empty entry at index 0 makes an action's id its index too. This holds only while the
    // rows are numbered from 1 without gaps and in order.
    CutsceneActionData::Actions actions(1);
    for (const Row& row : rows)
        actions.push_back(Engine::makeAsset<CutsceneActionData>("Action" + std::to_string(row.id)));
    const auto byIds = [&](const std::vector<int>& ids) {
        CutsceneActionData::Actions found;
        for (const int id : ids) found.push_back(actions[std::size_t(id)]);
        return found;
    };
    for (const Row& row : rows) {
        const auto action = actions[std::size_t(row.id)];
        const bool isGo = row.next.empty();
        setField(action, "m_id", row.id);
        setField(action, "m_actionType", isGo ? CutsceneActionType::Go : CutsceneActionType::Look);
        // setField writes through a pointer to the argument's own type, so the argument must have
        // exactly the field's type; a bare literal would be written as a char pointer.
        setField(action, "m_cutscene", std::string(row.id < 8 ? "cutscene_house" : "cutscene_mill"));
        setField(action, "m_cost", ConsumableBalance(ConsumableType::Stars, row.price));
        // Progress equals the stars paid, except for Go: action 4 costs 3 and gives 3, while 7
        // costs 2 and gives 0.
        setField(action, "m_progressPoints", isGo ? 0 : row.price);
        setField(action, "m_nextActions", byIds(row.next));
        setField(action, "m_alternativeActions", byIds(row.alternatives));
    }
    setField(actions[2], "m_lead", makeItem(21));

    for (const int number : {1, 2}) {
        const auto chapter = Engine::makeAsset<CutsceneChapterData>("Chapter" + std::to_string(number));
        setField(chapter, "m_episodeNumber", 1);
        setField(chapter, "m_chapterNumber", number);
        // Chapter 1 begins at action 1 and chapter 2 at action 8, the two rows that no other row
        // leads to.
        setField(chapter, "m_firstAction", actions[number == 1 ? 1 : 8]);
        if (number == 1) setField(chapter, "m_notebookEntry", makeItem(22));
        story.AddChapter(chapter);
    }
    // Comes last, when the chapters and the links between their actions are complete.
    story.InitActions();
}

// Makes a fresh controller, timeline and set of hotspots for the world that is starting.
// Everything hangs under an inactive holder until the end, so that the components wake with their
// fields set and with the changes of stage already made.
void StoryApp::addCutsceneScene() {
    const auto holder = Engine::make("Story");
    holder->setActive(false);
    const auto controller =
        Engine::instantiate(Engine::Assets::get<CutsceneController>("/story/scene/Cutscene"), holder->transform());
    const auto timeline = Engine::makeAsset<Engine::Timeline>("Root");
    const auto ends = addSignalTrack(*timeline, CutsceneSignalTrack::CutsceneTrackType::EnfOfAction);
    controller->get<Engine::Director>()->timeline = timeline;
    setField(controller, "m_resources", Engine::makeAsset<CutsceneChapterResources>("Resources"));

    const auto hotspots = below(controller, "Hotspots");
    for (const auto& action : Player::Instance()->StoryManager().AllActions()) {
        const auto hotspot = Engine::instantiate(Engine::Assets::get<CutsceneActionHotspot>("/story/scene/Hotspot"),
                                                 hotspots->transform());
        hotspot->setName("Hotspot" + std::to_string(action->Id()));
        // Even ids stand on the left and odd ones on the right, which keeps 4 and 5 apart when
        // both are offered.
        hotspot->transform()->setPosition({action->Id() % 2 == 0 ? -1.f : 2.f, 0.5f, 0});
        setField(hotspot, "m_nextActionData", action);

        // Each action has a marker where its part of the timeline starts and an end signal 0.02
        // seconds later: action 3 starts at 30 and ends at 30.02. The ten seconds between starts
        // keep the actions from running into each other.
        const auto marker = inlay<ActionMarker>(timeline->markers);
        marker->time = startOf(action->Id());
        setField(marker, "m_cutsceneAction", action);
        addSignal<Engine::SignalEmitter>(*ends, marker->time + 0.02, "EndOfAction");
    }
    if (stage) stage(controller, *timeline);
    holder->setActive(true);
}

// Gives a short text that tests can compare. Watching action 2 with lead 21 reads "watched 2 +21",
// with " with rewards" after it if the operation carries info; progress reads like "progress
// 1.2.9", for episode, chapter and action. Other operations give just their type.
static std::string describe(const Core::GameShared::MetaGameOperation& operation) {
    using namespace Core::GameShared;
    if (const auto* watched = dynamic_cast<const CutsceneWatchedOperation*>(&operation)) {
        std::string text = "watched " + std::to_string(watched->actionId);
        for (const int lead : watched->leads.value()) text += " +" + std::to_string(lead);
        return watched->info ? text + " with rewards" : text;
    }
    if (const auto* progress = dynamic_cast<const StoryProgressOperation*>(&operation)) {
        return "progress " + std::to_string(progress->episode) + "." + std::to_string(progress->chapter) + "." +
               std::to_string(progress->action);
    }
    return operation.type;
}

StoryApp::StoryApp(Engine::Drawing drawing, Vector2 screen) : CareerApp(drawing, screen) {
    tellStory();
    addStory(Player::Instance()->StoryManager());
    // The scene that is loaded is empty: the controller stands there already.
    for (const char* name : {"cutscene_house", "cutscene_mill"})
        config().storyConfig.sceneMappings.Add({name, "Empty"});
    // Registered as a listener because the cutscene objects have to be built again each time a
    // world starts.
    Signals::Register<GameEvents::WorldScene::WorldSceneOnStart>([this] { addCutsceneScene(); });
    Signals::Register<GameEvents::MetaGameOperationApplied>(
        [this](const Core::GameShared::MetaGameOperation& operation, bool) {
            operations.push_back(describe(operation));
        });
}

StoryApp::~StoryApp() {
    for (const char* key : {"UI/ACTION_NAMES/", "INVENTORY/ITEMS/"}) { // the small story has no texts
        log().has(Engine::Log::Warning, std::string("LOCALIZATION KEY MISSING OR EMPTY: ") + key);
    }
}

// Writes the progress straight into the state, without operations. The ids from 1 to actionId
// count as watched, both branches of the fork included, and 0 leaves none watched.
void StoryApp::standAfter(int actionId, int stars, int levelNumber) {
    MetaGame& metaGame = *Player::Instance()->GetMetaGame();
    metaGame.State().WatchedCutscenes.Clear();
    for (int id = 1; id <= actionId; ++id) metaGame.State().WatchedCutscenes.Add(id);
    // The StoryManager keeps its own view of what is completed, so it must be refreshed after the
    // watched set changes and before the world loads.
    Player::Instance()->StoryManager().RefreshCompletedActions(metaGame.State());
    metaGame.Cheats().SetSagaProgress(levelNumber - 1);
    hold(ConsumableType::Stars, stars);
    // Cleared before the world opens, so that operations applied during the opening are recorded.
    operations.clear();
    arrive();
}

void StoryApp::arrive() {
    SceneManager::LoadScene<WorldScene>();
    untilSignal("WorldSceneReady");
    run(0.6f);
}

// Counts the signals of that name first, so that one from earlier does not end the wait. It then
// allows 200 steps of 0.1 seconds, about 20 seconds of game time, and answers story popups on the
// way because they could hold the story up.
void StoryApp::untilSignal(const std::string& name) {
    const auto before = std::ranges::count(signals(), name);
    for (int tenth = 0; tenth < 200; ++tenth) {
        run(0.1f);
        answerStoryPopup(*this);
        if (std::ranges::count(signals(), name) > before) return;
    }
    throw std::runtime_error("No signal comes: " + name);
}

Ref<Engine::SceneObject> StoryApp::hotspot(int actionId) {
    return below(CutsceneController::Instance(), "Hotspots/Hotspot" + std::to_string(actionId));
}

void StoryApp::tapHotspot(int actionId) {
    // The hotspot stands in the world, so its position goes through the cutscene camera to become
    // a point on the screen.
    tap(Vector2(
        CutsceneController::Instance()->CutsceneCamera()->worldToScreen(hotspot(actionId)->transform()->position())));
    run(0.5f);
}

void StoryApp::tapBuy() { tapAt(*this, actionHud(), "ActionCard(Clone)/Card/Buy"); }

Ref<ActionHotspotHUD> StoryApp::actionHud() { return find<ActionHotspotHUD>(); }

void StoryApp::pressBack() {
    key(Engine::Key::Back);
    step();
}

} // namespace Dunmere
