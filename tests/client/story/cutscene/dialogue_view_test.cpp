/*
 * Plays dialogues in a running world and checks what the player gets to see. The first test
 * replaces a shipped dialogue with made-up lines and turns each screen into one string, which it
 * compares with the expected one. The others use the shipped story and check timing: when a click
 * may turn a page, and how a speech bubble holds up its cutscene.
 */
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/dialogue_view.h"
#include "client/story/cutscene/typewriter.h"
#include "client/support/story_reader.h"
#include "client/support/world_app.h"
#include "engine/interface/image.h"
#include "engine/motion/skeleton_graphic.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold;

namespace {

// What the screen shows of a line: "left portrait | name and its side | right portrait | pictures".
std::string describeLine(Ref<DialogueView> view) {
    // Gives the skeleton and its skin, or nothing if the side is empty. A scale below 1 is
    // reported as "small": in the second line below, Maren is the second character while Nell
    // speaks.
    const auto portrait = [&](const std::string& side) -> std::string {
        const auto parent = below(view, side + "/Portrait");
        const auto body = parent->getInChildren<Engine::SkeletonGraphic>();
        if (!body) return "";
        return body->data->name() + " " + body->initialSkin + (parent->transform()->localScale().x < 1 ? " small" : "");
    };
    // Tells a missing box from a box without a name: a line without text gives "no box", a hidden
    // name gives an empty string.
    std::string name = "no box";
    if (const auto box = view->getInChildren<DialogueTextBoxView>()) {
        const bool isLeft = below(box, "Name/LeftArrow")->isActive(),
                   isRight = below(box, "Name/RightArrow")->isActive();
        name =
            below(box, "Name")->isActive() ? (isLeft ? "<" : "") + textAt(box, "Name/Text") + (isRight ? ">" : "") : "";
        // The arrow alone could point the wrong way, so the name must also stand in the right half
        // exactly when the right arrow shows. 667 is the middle of the screen here.
        EXPECT_TRUE(name.empty() || (onScreen(below(box, "Name")).x > 667) == isRight);
        if (box->name().starts_with("Featured")) name += " unseen";
    }
    std::string pictures = below(view, "Reference")->getInChildren<Engine::Image>() ? "reference" : "";
    if (CutsceneController::Instance()->FeaturedImageContainer()->childCount() > 0) pictures += "featured";
    return portrait("Left") + "|" + name + "|" + portrait("Right") + "|" + pictures;
}

TEST(DialogueView, ShowsWhatEachDeliveredLineAsksFor) {
    using enum DialogueData::CharacterSide;
    using enum DialogueData::CharacterNameStyle;
    using enum DialogueEmotionData::CharacterEmotion;
    const std::string text = "prologue_1";
    // Each line stands beside the string it should produce. The same list feeds the delivered
    // dialogue and the checks, so the two cannot get out of step.
    const std::pair<DialogueData::DialogueLine, std::string> lines[] = {
        {{.text = text, .character = "Maren", .emotion = Curious}, "Maren curious|<Maren||"},
        {{.text = text, .character = "Nell", .characterSide = Right, .secondCharacter = "Maren"},
         "Maren natural small|Nell>|Nell natural|"},
        {{.text = text, .character = "Maren", .nameStyle = Hidden, .referenceImageName = "Bags"},
         "Maren natural|||reference"},
        {{.text = text, .character = "Nell", .nameStyle = Alias, .emotion = NoPortrait, .featuredImageName = "Bags"},
         "|<??? unseen||featured"},
        {{.character = "Maren"}, "Maren natural|no box||"},
        {{.text = text, .character = "Nobody", .nameStyle = Hidden, .featuredImageName = "Bags"}, "|||featured"},
    };
    WorldApp app(GameOptions{.hasStory = true});
    StoryReader reader(app);
    DialogueData::Dialogue delivered;
    for (const auto& [line, shown] : lines) delivered.lines.push_back(line);
    // Has to come before standBefore, which leads to this dialogue; the lines must be in place
    // when it opens.
    Player::Instance()->StoryManager().LoadDialogueConfig({{"dialogue_201_1", delivered}});
    reader.standBefore(201, 0);
    ASSERT_TRUE(runUntil(
        app, [] { return bool(StoryReader::dialogue()); }, 20, 0.1f));

    for (const auto& [line, shown] : lines) {
        app.run(0.1f);
        EXPECT_EQ(describeLine(reader.dialogue()), shown);
        reader.answer();
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Character 'Nobody' not found"));
    // The last line shows a featured image, so this also checks that the end of the dialogue
    // clears it away.
    EXPECT_EQ(CutsceneController::Instance()->FeaturedImageContainer()->childCount(), 0);
}

// The click was meant for what came before. Later pages turn at once.
TEST(DialogueView, TurnsItsFirstPageOnceThePlayerHasSeenIt) {
    WorldApp app(GameOptions{.hasStory = true});
    StoryReader reader(app);
    reader.standBefore(201, 0);
    ASSERT_TRUE(runUntil(
        app, [] { return bool(StoryReader::dialogue()); }, 20, 0.1f));
    const auto lineAfterClick = [&](float wait) {
        app.run(wait);
        app.tapHastily({667, 375});
        return StoryReader::line();
    };
    // The waits add up. Leaving aside the time the clicks take, these three come 0, 0.2 and 0.35
    // after the dialogue appears and change nothing; the next comes after 0.65 and turns the page.
    // The last one needs no wait.
    for (const float wait : {0.f, 0.2f, 0.15f}) EXPECT_EQ(lineAfterClick(wait), "dialogue_201_1:0");
    EXPECT_EQ(lineAfterClick(0.3f), "dialogue_201_1:1");
    EXPECT_EQ(lineAfterClick(0), "dialogue_201_1:2");
}

TEST(DialogueBubble, HoldsTheCutsceneUntilItsTextIsTyped) {
    WorldApp app(GameOptions{.hasStory = true});
    StoryReader reader(app);
    reader.standBefore(309, 3);
    reader.buy(309);
    const auto director = CutsceneController::Instance()->get<Engine::Director>();
    // Counts the steps in which text was being typed. Without the check at the end, the test would
    // also pass if no bubble ever appeared.
    int typing = 0;
    reader.beforeStep = [&] {
        const auto typewriter = director->getInChildren<Typewriter>();
        if (!typewriter) return;
        typing += typewriter->IsAnimating();
        // Works both ways: the director has to pause while the text is typed and run again as soon
        // as it is complete, even if the bubble is still there.
        EXPECT_EQ(director->state() == Engine::Director::State::Paused, typewriter->IsAnimating());
    };
    reader.watch();
    EXPECT_GT(typing, 0);
}

} // namespace
