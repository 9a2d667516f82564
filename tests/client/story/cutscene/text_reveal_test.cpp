/*
 * Checks the two ways in which text appears bit by bit: the typewriter, which raises the number of
 * shown characters, and the speech bubble, whose letters are judged by the alpha of their
 * vertices. The objects are built by hand inside a canvas and time is advanced in small runs, so a
 * check can look at the text halfway. Tests of the bubble's text are repeated with `m_textAlphaFx`
 * on and off, and both settings have to meet the same expectations.
 */
#include "client/framework/tasks/game_time_manager.h"
#include "client/story/cutscene/speech_bubble.h"
#include "client/story/cutscene/typewriter.h"
#include "client/support/level_app.h"
#include "client/support/set_field.h"

#include <gtest/gtest.h>

using Dunmere::Typewriter;
using Highfold::SpeechBubble;

static Ref<Engine::SceneObject> makeInCanvas(std::string name) {
    const auto canvas = Engine::make<Engine::UiRect>("Canvas");
    canvas->add<Engine::Canvas>();
    return Engine::make<Engine::UiRect>(std::move(name), canvas->transform());
}

// Sixty letters take two seconds at this speed. After one second about 30 are shown, and the tag
// in front is not counted among them.
TEST(Typewriter, TypesThirtyCharactersASecondUnlessItIsSkipped) {
    for (const bool skips : {false, true}) {
        Dunmere::LevelApp app;
        const auto label = makeInCanvas("Text")->add<Engine::SdfText>();
        label->setText("<size=20>" + std::string(60, 'a'));
        const auto typewriter = label->object()->add<Typewriter>();
        int ends = 0;
        typewriter->OnFinished.add([&ends] { ++ends; });
        app.run(1);
        EXPECT_NEAR(label->shownCharacters(), 30, 2);
        EXPECT_TRUE(typewriter->IsAnimating());
        if (skips) typewriter->Skip();
        // Without a skip, 1 + 1.1 seconds is just past the end. With a skip, a tenth of a second
        // has to be enough.
        app.run(skips ? 0.1f : 1.1f);
        EXPECT_GE(label->shownCharacters(), 60);
        // Waits well beyond the natural end, so a skipped text that reported its end a second time
        // would be caught.
        app.run(1.5f);
        EXPECT_EQ(ends, 1);
    }
}

static std::pair<Ref<SpeechBubble>, Ref<Kesmar::UI::LocalizedSdfText>> makeBubble(bool fades) {
    const auto bubble = makeInCanvas("Bubble")->add<SpeechBubble>();
    const auto text = bubble->object()->add<Kesmar::UI::LocalizedSdfText>();
    setField(bubble, "m_text", text);
    setField(bubble, "m_textAlphaFx", fades);
    return {bubble, text};
}

TEST(SpeechBubble, RevealsItsTextInOrderAndKeepsIt) {
    for (const bool fades : {false, true}) {
        Dunmere::LevelApp app;
        const auto [bubble, text] = makeBubble(fades);
        // Alpha of a character's first vertex: 0 while it is hidden, 255 once it is fully shown.
        const auto alpha = [&](std::size_t i) { return text->vertices()[text->characters()[i].firstVertex].colour.a; };
        const auto reveal = Engine::start(bubble, bubble->SetTextSequence("LESSONS/skip", Engine::TextAlignment::Left));
        EXPECT_EQ(alpha(0), 0);
        // Early enough that the first character is complete and the fourth has not begun. That
        // shows the order of the reveal.
        app.run(0.18f);
        EXPECT_EQ(alpha(0), 255);
        EXPECT_EQ(alpha(3), 0);
        app.run(0.5f);
        EXPECT_FALSE(reveal.isRunning());
        bubble->SetSize(300, 80);
        // A rebuild writes the vertices anew. The characters must stay visible after it, even
        // though the coroutine that revealed them has ended.
        text->rebuild();
        EXPECT_EQ(alpha(3), 255);
    }
}

TEST(SpeechBubble, ATapShowsTheWholeTextAndAnswersNothingElse) {
    for (const bool fades : {false, true}) {
        Dunmere::LevelApp app;
        const auto [bubble, text] = makeBubble(fades);
        const auto reveal = Engine::start(bubble, bubble->SetTextSequence("LESSONS/skip", Engine::TextAlignment::Left));
        app.run(0.1f);
        // The finger stays down. The whole text appears at once, but the coroutine keeps running
        // until the release, so whoever waits for it does not go on during the same touch.
        app.press({5, 5});
        app.run(0.2f);
        text->rebuild();
        EXPECT_EQ(text->vertices()[text->characters().back().firstVertex].colour.a, 255);
        EXPECT_TRUE(reveal.isRunning());
        app.release();
        app.run(0.1f);
        EXPECT_FALSE(reveal.isRunning());
    }
}

TEST(SpeechBubble, OpensAwayFromTheParentOfItsTarget) {
    Dunmere::LevelApp app;
    const auto bubble = makeInCanvas("Bubble")->add<SpeechBubble>();
    const auto mouth = Engine::make("Mouth", Engine::make("Speaker")->transform())->transform();
    // Moves the speaker away from the origin, so the side cannot be judged correctly from the
    // mouth's world position alone.
    mouth->parent()->setLocalPosition({400, 300, 0});
    setField(bubble, "m_target", mouth);
    for (const float x : {20.f, 0.f, -20.f}) {
        mouth->setLocalPosition({x, 0, 0});
        app.run(0.05f);
        // A mouth to the right of its parent gets pivot 0, so the bubble extends to the right. To
        // the left, and at exactly 0, it is pivot 1 and the bubble extends to the left.
        EXPECT_EQ(bubble->get<Engine::UiRect>()->pivot(), Vector2(x > 0 ? 0 : 1, 0));
        EXPECT_LT((bubble->transform()->position() - mouth->position()).length(), 0.01f);
    }
}
