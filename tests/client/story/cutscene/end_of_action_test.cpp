/*
 * Plays action 2 of a test story once for each entry of a table and checks that nothing of it is
 * left over when it ends, whichever way it ends. An entry's script is laid on the timeline by the
 * `stage` callback, its touches are played after the purchase, and the recorded signals are
 * compared with the expected ones. Action 3 is bought afterwards to show that the next action
 * starts clean. A separate test covers an action whose dialogues and items lie on a nested
 * timeline of its own.
 */
#include "client/data/player.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/cutscene_chapter_resources.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/support/story_app.h"
#include "client/support/story_reader.h"
#include "client/support/timelines.h"
#include "client/world/world_scene.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;

namespace {

using Lines = std::vector<std::string>;
using TrackType = CutsceneSignalTrack::CutsceneTrackType;

const std::string Thinking = "dialogue_3_1"; // a tutorial takes over at its first line

// Puts a dialogue on the track at the given time, with blank lines, since the tests look at names
// and line numbers and not at words. With `lines` at 0 the dialogue opens with nothing to read.
// The field names have to match the class as it spells them, `m_dialugue` included.
void addDialogue(Engine::Track& track, double time, const std::string& name, std::size_t lines = 2) {
    const auto dialogue = Engine::makeAsset<DialogueData>(name);
    setField(dialogue, "m_dialugue", DialogueData::Dialogue{std::vector<DialogueData::DialogueLine>(lines)});
    setField(addSignal<DialogueSignalEmitter>(track, time, "ShowDialogue"), "m_dialogueData", dialogue);
}

// Gives an action a nested timeline and returns it for the caller to fill. The clip on the root
// timeline, the director it names and the mapping share the name "Nested". The clip starts where
// the action starts and lasts `seconds`. The whole list of mappings is replaced, so a second call
// on the same scene would drop the first action's mapping.
Ref<Engine::Timeline> mapAction(Ref<CutsceneController> scene, Engine::Timeline& root, int actionId, double seconds) {
    const auto director = Engine::make("Nested", scene->transform())->add<Engine::Director>();
    director->timeline = Engine::makeAsset<Engine::Timeline>("Nested");
    director->root = scene->object();
    const auto clip = inlay<Engine::ControlClip>(inlay<Engine::ControlTrack>(root.tracks)->clips);
    clip->displayName = clip->director = "Nested";
    clip->start = StoryApp::startOf(actionId);
    clip->duration = seconds;
    const auto action = Player::Instance()->StoryManager().FindCutsceneActionById(actionId);
    setField(scene, "m_nestedTimelines",
             std::vector<CutsceneController::TimelineMapping>{{"Nested", action, director}});
    return director->timeline;
}

// Without those for single lines.
std::string cutsceneSignals(StoryApp& app) {
    std::string all;
    for (const std::string& signal : app.signals()) {
        // The prefix "Cutscene." has 9 characters. A signal from elsewhere becomes an empty name
        // and is dropped below.
        const std::string name = signal.starts_with("Cutscene.") ? signal.substr(9) : "";
        if (name.empty() || name == "SceneLoaded" || name == "NextDialogue" || name == "DialogueLineShown") continue;
        all += (all.empty() ? "" : " ") + name;
    }
    return all;
}

struct Ending {
    const char* what;
    Lines script;        // a cue every half second: a dialogue's name, "empty", "tap", "end"; with "=": at once
    std::string touches; // on what shows next: answer, skip
    std::string signals; // between the first `StartPlaying` and `EndOfAction`
    bool isMapped = false;
    Lines afterLevel = {}; // the lines that are left when a tutorial has interrupted
};
// GoogleTest finds this by its name and prints a failing case by its description instead of by the
// bytes of the struct.
void PrintTo(const Ending& ending, std::ostream* out) { *out << ending.what; }

// What one dialogue adds to the record when it is read to its end. It has to stand above the
// table, as does `Thinking`, because objects at namespace scope in one file are initialised from
// top to bottom.
const std::string Read = "ShowDialogue EndDialogue StartPlaying ";
// The touches have to fit the script: A, a tap and B take "aaaaa", which is two lines, one tap and
// two lines. In "clip" the script has no "end", so the end marker stays 9 seconds away and the
// mapped clip of one second is what ends the action.
const Ending endings[] = {
    {"signal", {"end"}, "", ""},
    {"signal after dialogues and a tap", {"A", "tap", "B", "end"}, "aaaaa", Read + "WaitForInput StartPlaying " + Read},
    {"signal after a dialogue without lines", {"empty", "end"}, "", Read},
    {"signal with a dialogue queued and skip", {"end", "=A"}, "s", ""},
    {"clip", {"A"}, "aa", Read, true},
    {"skip", {}, "s", ""},
    {"skip with a dialogue open and one queued", {"A", "B", "end"}, "as", Read},
    {"skip while waiting for a tap", {"tap", "A", "end"}, "s", "WaitForInput "},
    {"skip at the line of a trigger", {Thinking, "end"}, "s", Read},
    {"trigger", {Thinking, "end"}, "a", Read + "TutorialTriggered ", false, {Thinking + ":1"}},
    {"skip with a trigger queued",
     {"A", Thinking, "end"},
     "s",
     "ShowDialogue TutorialTriggered EndDialogue ShowDialogue EndDialogue ",
     false,
     {Thinking + ":1"}},
};

class EndOfAction : public testing::TestWithParam<Ending> {};
INSTANTIATE_TEST_SUITE_P(By, EndOfAction, testing::ValuesIn(endings));

TEST_P(EndOfAction, LeavesNothingBehind) {
    const Ending& ending = GetParam();
    StoryApp app;
    StoryReader reader(app);
    Ref<Engine::SceneObject> figure;
    app.stage = [&](Ref<CutsceneController> scene, Engine::Timeline& root) {
        figure = Engine::make("Figure", scene->transform());
        figure->setTag(CutsceneController::CHARACTER_TAG);
        // The marker that ends action 2. It is first moved 9 seconds past the start, out of reach
        // of the waits below, and a script with "end" then pulls it back to its own cue.
        const Ref<Engine::Marker> end = root.tracks[0]->markers[1];
        const auto track = addSignalTrack(root, TrackType::Dialogue);
        double time = StoryApp::startOf(2);
        end->time = time + 9;
        for (const std::string& cue : ending.script) {
            // The first cue lies half a second after the start: A, tap, B, end come at 0.5, 1, 1.5
            // and 2 seconds. "=A" after "end" stays at 0.5 and shares its moment with the end
            // signal. The sign remains part of the dialogue's name.
            if (!cue.starts_with('=')) time += 0.5;
            if (cue == "end") {
                end->time = time;
            } else if (cue == "tap") {
                addSignal<Engine::SignalEmitter>(*track, time, "WaitForInput");
            } else {
                addDialogue(*track, time, cue, cue == "empty" ? 0 : 2);
            }
        }
        if (ending.isMapped) mapAction(scene, root, 2, 1);
        // Belongs to action 3. Its two lines are what the last check of the test expects to read.
        addDialogue(*track, StoryApp::startOf(3) + 0.01, "Next");
    };
    int ends = 0;
    // The checks run inside the signal, so the screen has to be clean at the very moment when
    // listeners hear of the end, not some frames later.
    Signals::Register<GameEvents::Cutscene::EndOfAction>([&] {
        ++ends;
        EXPECT_FALSE(reader.dialogue());
        EXPECT_FALSE(app.find("CutsceneHud/Bars")->isActiveSelf());
        EXPECT_FALSE(app.find("CutsceneHud/TapToContinue")->isActiveSelf());
        EXPECT_TRUE(figure->isActive());
    });

    app.standAfter(1, 5);
    // Drops what the way to action 1 has logged, so that the later look for a warning covers the
    // purchase and what follows it.
    app.log().clear();
    reader.buy(2);
    for (const char touch : ending.touches) {
        // A little more than the half second between two cues, so the next thing to touch has come
        // up by then. The action must not have ended while touches are left.
        app.run(0.6f);
        ASSERT_EQ(ends, 0);
        // Exactly one of the two holds: the character is visible, or a dialogue is open.
        EXPECT_NE(figure->isActive(), bool(reader.dialogue()));
        if (touch == 's') reader.skip();
        // For a skip the condition is met before `answer` is called, so one touch does not do
        // both.
        ASSERT_TRUE(touch == 's' || reader.answer());
    }
    ASSERT_TRUE(runUntil(
        app, [&] { return ends > 0; }, 1.5f));
    // Forgets the lines read during the touches. After an interruption, the list then holds just
    // what is read once the level has been left.
    reader.linesRead.clear();
    reader.watch();
    // Compared after `watch`, so a stray signal after the end of the action would show here too.
    EXPECT_EQ(cutsceneSignals(app), "CutsceneReady StartPlaying " + ending.signals + "EndOfAction");
    EXPECT_FALSE(app.log().has(Engine::Log::Warning, "Faulty"));

    // A case that names remaining lines must have led into a level, and the others must not.
    ASSERT_EQ(SceneManager::IsIn<GameScene>(), !ending.afterLevel.empty());
    if (SceneManager::IsIn<GameScene>()) {
        EXPECT_FALSE(Player::Instance()->StoryManager().IsActionCompleted(2));
        app.untilTurn();
        app.arrive();
        // The interrupted action does not count as completed, so it is bought again. It goes on
        // behind the line that had the trigger: after "dialogue_3_1:0" just "dialogue_3_1:1" is
        // left.
        reader.buy(2);
        reader.watch();
        // Takes the lines out of the list, so that the last comparison sees those of action 3
        // alone.
        EXPECT_EQ(std::exchange(reader.linesRead, {}), ending.afterLevel);
    }
    reader.buy(3);
    reader.watch();
    EXPECT_EQ(reader.linesRead, (Lines{"Next:0", "Next:1"}));
}

TEST(MappedAction, HasTheDialoguesAndItemsOfItsOwnTimeline) {
    StoryApp app;
    StoryReader reader(app);
    app.stage = [](Ref<CutsceneController> scene, Engine::Timeline& root) {
        root.tracks[0]->markers.pop_back(); // the last action has no end signal
        const auto track = addSignalTrack(*mapAction(scene, root, 10, 1), TrackType::Dialogue);
        // Added before "Early" although it comes later, so the order of reading has to come from
        // the times and not from the order on the track.
        addDialogue(*track, 0.8, "Late", 1);
        addDialogue(*track, 0.1, "Early", 1);
        for (const auto& [time, item] : {std::pair(0.3, 21), std::pair(0.6, 22)}) {
            setField(addSignal<JournalItemSignalEmitter>(*track, time, "ShowJournalItem"), "m_itemData",
                     Player::Instance()->StoryManager().FindItemById(item));
        }
    };
    std::vector<int> items;
    Signals::Register<GameEvents::Cutscene::ShowJournalItem>(
        [&](Ref<JournalItemData> one) { items.push_back(one->Id()); });
    app.standAfter(9, 0);
    const auto scene = CutsceneController::Instance();
    scene->SetTimeByMarker(10, true);
    // The end of the clip of one second, less one frame at 60 frames a second.
    EXPECT_NEAR(scene->get<Engine::Director>()->time(), StoryApp::startOf(10) + 1 - 1 / 60.0, 1e-6);
    scene->Seek(1);
    // Seeking to action 1 lands at its end, which is the start of action 2.
    EXPECT_EQ(scene->get<Engine::Director>()->time(), StoryApp::startOf(2));

    Signals::Fire<GameEvents::Cutscene::JournalItemShown>(); // of the journal: nothing starts
    WorldScene::PlayCutscene(scene->ActiveFlow()->NextFlows().at(0));
    reader.watch();
    EXPECT_EQ(reader.linesRead, (Lines{"Early:0", "Late:0"}));
    EXPECT_EQ(items, (std::vector{21, 22}));
}

} // namespace
