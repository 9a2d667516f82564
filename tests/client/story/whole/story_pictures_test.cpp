// For the eye: STORY_PICTURES=FOLDER writes pictures of every action there, and a sheet of all portraits.
// STORY_WIDTH gives the screen another width than 1334, at a height of 750.
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/dialogue_view.h"
#include "client/support/photographer.h"
#include "client/support/story_reader.h"
#include "client/support/world_app.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <set>

using namespace Dunmere;

namespace {

// The name of the environment variable, not a path.
const char* const Folder = "STORY_PICTURES";

class PhotographedApp : public WorldApp {
public:
    // The base class is built before the member, so the screen size has to come from the parameter
    // and not from m_photographer.
    explicit PhotographedApp(const Photographer& photographer)
        : WorldApp(GameOptions{
              .drawing = Engine::Drawing::InMemory, .screen = photographer.smallScreen(), .hasStory = true}),
          m_photographer(photographer) {}

    void photograph(const std::string& name) { m_photographer.take(*this, name); }

    // Its hotspots, the first line of each dialogue and those with a picture, and the scene after each dialogue.
    void photographAction(int id) {
        int count = 0;
        // Numbers begin at 10 so that the names of one action sort in the order taken:
        // 7_10_hotspot, then 7_11_line. That holds for up to 90 pictures.
        const auto keep = [&](const std::string& what) {
            photograph(std::to_string(id) + "_" + std::to_string(10 + count++) + "_" + what);
        };
        StoryReader reader(*this);
        reader.standBefore(id, 5);
        // An action that plays by itself is already running and has no hotspot to show or buy.
        if (!reader.isPlaying()) {
            keep("hotspot");
            // The last action of the story is pictured by its hotspot alone and is not bought.
            if (id == Player::Instance()->StoryManager().LastChapter()->LastAction()->Id()) return;
            reader.buy(id);
        }
        const auto plays = [id] { // the next one may follow at once
            const auto controller = Highfold::CutsceneController::Instance();
            return StoryReader::isPlaying() && controller->ActiveFlow()->ActionData()->Id() == id;
        };
        // Counts steps of 0.2 seconds. It starts at 1 so that no scene is taken at once, and an
        // answer sets it to 0, which makes a scene due in that same step if the dialogue has gone.
        // Without answers one follows every 25 steps, or 5 seconds.
        for (int fifth = 1; plays(); ++fifth) {
            // Asked before the answer below, which may end the dialogue or move it to another
            // line.
            const bool wasTalking = bool(reader.dialogue());
            if (wasTalking && (reader.line().ends_with(":0") || showsPicture())) {
                for (int frame = 0; frame < 3; ++frame) step(0.2f); // it fades in
                keep("line");
            }
            const bool hasAnswered = reader.answer();
            if (hasAnswered) fifth = 0;
            const bool isSceneSeen = plays() && !reader.dialogue() && Kesmar::UI::PopupHost::Empty();
            if (isSceneSeen && fifth % 25 == 0) keep("scene");
            step(0.2f);
        }
    }

private:
    // Needs an open dialogue, as it reads a tag from it; its caller checks that first.
    bool showsPicture() {
        return StoryReader::dialogue()->FindTag("referenceImageVisible")->isActive() ||
               find("Cutscene/CutsceneCamera/Featured")->transform()->childCount() > 0;
    }

    Photographer m_photographer;
};

// Skips its tests unless the variable names a folder, so an ordinary run writes no pictures. The
// portrait sheet shares this fixture without a parameter, so SetUp must not ask for one.
class StoryPictures : public testing::TestWithParam<int> {
    void SetUp() override {
        if (!Photographer(Folder, {}).hasFolder()) GTEST_SKIP() << "STORY_PICTURES names no folder";
    }
};
// One run for each of the chapters 0 to 5. The lookup is checked, so a story with fewer chapters
// fails instead of reading past the end.
INSTANTIATE_TEST_SUITE_P(Chapter, StoryPictures, testing::Range(0, 6));

TEST_P(StoryPictures, ShowEveryAction) {
    const char* width = std::getenv("STORY_WIDTH");
    PhotographedApp app(Photographer(Folder, {width ? std::stof(width) : 1334, 750}));
    std::set<int> ids; // which puts the branches of a fork in their place
    for (const auto& action : Player::Instance()->StoryManager().AllChapters().at(std::size_t(GetParam()))->Actions())
        ids.insert(action->Id());
    for (const int id : ids) app.photographAction(id);
}

using PortraitSheet = StoryPictures;

// A row for each person, a column for each emotion. Faces that the story never asks for leave a gap.
TEST_F(PortraitSheet, ShowsEveryFace) {
    using Emotion = Highfold::DialogueEmotionData::CharacterEmotion;
    const std::string people[] = {"Maren", "Nell", "Barnaby", "Loame", "Hester", "Pell", "Garrow"};
    constexpr int Columns = 10;
    // Ten columns of 240 and seven rows of 300 make a screen of 2400 by 2100.
    const Vector2 cell(240, 300), size = cell * Vector2(Columns, std::size(people));
    PhotographedApp app(Photographer(Folder, size));
    app.load("Empty");
    const auto sheet = Engine::make<Engine::UiRect>("Sheet")->add<Engine::Canvas>();
    const auto paper = sheet->object()->add<Engine::Image>();
    paper->setColour({0.85f, 0.8f, 0.7f, 1});

    for (int row = 0; const std::string& person : people) {
        const auto emotions = Player::Instance()->StoryManager().FindCharacterEmotions(person);
        ++row;
        for (int column = 0; column < Columns; ++column) {
            // The first nine columns are the emotions with the values 0 to 8. The tenth is the
            // custom one, which is looked up by the name given below.
            const Emotion emotion = column < Columns - 1 ? Emotion(column) : Emotion::Custom;
            const auto face = emotions->FindEmotionPortrait(emotion, "cornered");
            if (!face) continue;
            const auto rect = Engine::instantiate(face, sheet->transform())->get<Engine::UiRect>();
            rect->setAnchors({0, 1}, {0, 1});
            // Measured from the upper left corner with y pointing up. The row was raised before
            // this loop, so the first face stands at (120, -300), in the middle of its column and
            // at the lower edge of its row.
            rect->setAnchoredPosition(cell * Vector2(float(column) + 0.5f, float(-row)));
            rect->setLocalScale({0.5f, 0.5f, 1});
        }
    }
    app.photograph("portraits");
}

} // namespace
