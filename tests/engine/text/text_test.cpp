/*
 * Lays out texts and reads their characters and vertices back to check tags, line breaks,
 * alignment, shrinking, measuring and fallback fonts. Most tests get their text from text(), which
 * rebuilds it at once, so no frame has to run; after a later change they rebuild or measure again
 * themselves. left(), height() and lines() turn the vertices into something that can be compared.
 */
#include "base/text.h"
#include "engine/device/screen.h"
#include "engine/drawing/scene/camera.h"
#include "engine/text/text.h"
#include "engine/text/text_renderer.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class Texts : public ::testing::Test {
protected:
    Ref<SdfText> text(std::string text, TextStyle style = {}, Vector2 area = {400, 200}) {
        const auto object = make<UiRect>("text");
        as<UiRect>(object->transform())->setSizeDelta(area);
        const auto made = object->add<SdfText>();
        made->setStyle(style);
        made->setText(std::move(text));
        made->rebuild();
        return made;
    }
    static float left(const Ref<SdfText>& text, std::size_t character) {
        return text->vertices()[text->characters()[character].firstVertex].position.x;
    }
    static float height(const Ref<SdfText>& text, std::size_t character) {
        const std::size_t first = text->characters()[character].firstVertex;
        return text->vertices()[first + 1].position.y - text->vertices()[first].position.y;
    }
    // As it was broken into lines.
    static std::string lines(const Ref<SdfText>& text) {
        std::string lines;
        float last = -1e9f;
        for (const TextCharacter& character : text->characters()) {
            // A visible character that begins to the left of the one before it is on a new line.
            // Spaces and line ends are skipped here, so the mark comes after them, as in "one two
            // |three".
            if (character.isVisible) {
                const float x = text->vertices()[character.firstVertex].position.x;
                if (x < last) lines += '|';
                last = x;
            }
            lines += Base::utf8(std::u32string(1, character.code));
        }
        return lines;
    }

    TestApp app;
};

} // namespace

TEST_F(Texts, CountCharactersWithoutTags) {
    const auto made = text("a <size=50%>b</size><color=#ff0000>c</color> <b>&\n<sprite=\"none\" index=0>");
    // Only the tags for size and colour are taken out. Those for b and sprite stay in the text as
    // characters, as does the &.
    EXPECT_EQ(made->characters().size(), std::string("a bc <b>&\n<sprite=\"none\" index=0>").size());
    EXPECT_FALSE(made->characters()[1].isVisible);
    EXPECT_NEAR(height(made, 2) / height(text("b"), 0), 0.5f, 0.01f);
    EXPECT_EQ(made->vertices()[made->characters()[3].firstVertex].colour, Colour32(255, 0, 0));

    made->setText("");
    made->rebuild();
    EXPECT_TRUE(made->characters().empty());
    EXPECT_TRUE(made->vertices().empty());
}

TEST_F(Texts, BreakWhereTheLanguageAllows) {
    const TextStyle style{.size = 40, .alignment = TextAlignment::TopLeft};
    // A word too long for the line is broken inside, and nobr moves "two" down with "three"
    // although it would still fit. In the Japanese cases four signs fit; in the last one the full
    // stop would be the fifth, so the sign before it goes down with it.
    const struct {
        const char *text, *lines;
        float width;
    } cases[] = {
        {"one two three", "one two |three", 200},       {"one <nobr>two three</nobr> x", "one |two three |x", 230},
        {"Donaudampfschiff", "Donauda|mpfschiff", 210}, {"one\ntwo", "one\n|two", 400},
        {"手紙、犯人。証拠", "手紙、犯|人。証拠", 179}, // no line begins with a full stop
        {"犯人証拠。手紙", "犯人証|拠。手紙", 179},
    };
    for (const auto& one : cases) EXPECT_EQ(lines(text(one.text, style, {one.width, 300})), one.lines);
    TextStyle single = style;
    single.wraps = false;
    EXPECT_EQ(lines(text("one two three", single, {100, 300})), "one two three");
}

TEST_F(Texts, AlignAndShrink) {
    const auto at = [&](TextAlignment alignment) { return left(text("ab", {.alignment = alignment}), 0); };
    const float middle = at(TextAlignment::Centre);
    EXPECT_LT(at(TextAlignment::Left), -190);
    // In an area of 400 a text of width w begins at -200 on the left, at -w / 2 in the centre and
    // at 200 - w on the right, so left and right add up to twice the centre.
    EXPECT_NEAR(at(TextAlignment::BottomRight) + at(TextAlignment::TopLeft), 2 * middle, 0.1f);

    // The size may go down to 10, so in the narrow area the word shrinks and stays whole instead
    // of breaking.
    const TextStyle style{.size = 100, .minSize = 10};
    const auto large = text("Überraschung", style, {2000, 200}), small = text("Überraschung", style, {200, 200});
    EXPECT_EQ(lines(small), "Überraschung");
    EXPECT_LT(height(small, 0), height(large, 0) / 2);
    EXPECT_GT(left(small, 0), -110);
}

TEST_F(Texts, AskForTheRoomTheyNeed) {
    const auto made = text("one two", {.size = 40});
    made->measure(Axis::Horizontal);
    made->measure(Axis::Vertical);
    const float width = made->layoutSize(Axis::Horizontal).preferred, line = made->layoutSize(Axis::Vertical).preferred;
    EXPECT_GT(width, 100);
    // Ten less than the line needs forces a second line. The height follows from the width, so it
    // has to be measured again afterwards.
    made->rect()->setSize(Axis::Horizontal, width - 10);
    made->measure(Axis::Vertical);
    EXPECT_GT(made->layoutSize(Axis::Vertical).preferred, 1.8f * line);
}

TEST_F(Texts, TellWhenTheyWereLaidOut) {
    std::vector<Ref<TextGraphic>> told;
    TextGraphic::laidOut().add([&](Ref<TextGraphic> text) { told.push_back(text); });
    const auto one = text("one"), two = text("two");
    EXPECT_EQ(told, (std::vector<Ref<TextGraphic>>{one, two}));
}

TEST_F(Texts, FindLettersInFallbacks) {
    const auto plain = makeAsset<Font>("plain"); // names no file
    const auto letter = text("語", {.font = plain});
    EXPECT_TRUE(app.log().has(Log::Error, "The font plain cannot be read"));
    // A letter that no font has is still listed, only not visible.
    EXPECT_FALSE(letter->characters()[0].isVisible);
    plain->setFallbacks({Font::standard()}); // which has its own
    letter->rebuild();
    EXPECT_TRUE(letter->characters()[0].isVisible);
    EXPECT_TRUE(text("語é", {.font = Font::ofSystem()})->characters()[1].isVisible);
}

TEST_F(Texts, StandInTheWorldToo) {
    const auto camera = make("camera")->add<Camera>();
    camera->orthographicSize = Screen::size().y / 2; // a unit is a pixel
    camera->transform()->setPosition({0, 0, -10});
    const auto counter = make("counter")->add<TextRenderer>();
    counter->transform()->setPosition({100, 50});
    counter->transform()->setLocalScale({40, 40, 1});
    counter->setText("12");
    // The frame lays this text out, without a call of rebuild().
    app.step();
    const std::vector<Drawn> drawn = app.drawn();
    ASSERT_EQ(drawn.size(), 1u);
    // Measured from the middle of the screen, where the camera has the origin, so 100 and 50 units
    // are as many pixels.
    const Vector2 middle = drawn[0].rect.centre() - Screen::size() * 0.5f;
    EXPECT_NEAR(middle.x, 100, 4);
    EXPECT_NEAR(middle.y, 50, 8);
    EXPECT_NEAR(drawn[0].rect.size.y, 40, 8);
}
