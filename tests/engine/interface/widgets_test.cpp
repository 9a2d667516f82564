/*
 * Puts widget templates on a canvas and works them by taps, keys and calls, then checks their
 * state and what their listeners were told. Form is an app with an event system and a canvas named
 * Form, which is why the paths for tapOn and find begin with that name. Tests collect
 * notifications in lists, so that order and silence can be compared as well as values. Raw input
 * takes effect in a frame, so a step or a run has to follow it.
 */
#include "engine/content/assets.h"
#include "engine/device/clipboard.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"
#include "engine/interface/canvas.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text_input.h"
#include "engine/interface/toggle.h"
#include "engine/text/text.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The widgets as the game's templates have them, on a canvas of the screen.
struct Form : TestApp {
    explicit Form(Drawing drawing = Drawing::Off) : TestApp(drawing) {
        make("Events")->add<EventSystem>();
        canvas->add<Canvas>();
        canvas->add<Raycaster>();
    }
    // The copy gets its name and place before the frame runs, so a test can tap it by its path as
    // soon as this returns.
    template<class Widget> Ref<Widget> add(const std::string& kind, const std::string& name, Vector2 place) {
        const auto widget = instantiate(Assets::get<Widget>("/templates/ui/" + kind), canvas->transform());
        widget->setName(name);
        as<UiRect>(widget->transform())->setAnchoredPosition(place);
        step();
        return widget;
    }
    Ref<Dropdown> addLevels(Vector2 place) {
        const auto dropdown = add<Dropdown>("Dropdown", "Levels", place);
        std::vector<std::string> levels;
        for (int i = 0; i < 30; ++i) levels.push_back("Level " + std::to_string(i));
        dropdown->setOptions(levels);
        return dropdown;
    }

    const Ref<SceneObject> canvas = make<UiRect>("Form");
};

using Texts = std::vector<std::string>;

} // namespace

TEST(Toggles, InAGroupTheOneThatGoesOffTellsFirst) {
    Form form;
    const auto group = form.canvas->add<ToggleGroup>();
    const auto a = form.add<Toggle>("Toggle", "A", {0, 100}), b = form.add<Toggle>("Toggle", "B", {0, 0});
    Texts told;
    for (const Ref<Toggle>& toggle : {a, b}) {
        toggle->setGroup(group);
        toggle->changed.add([&told, toggle](bool isOn) { told.push_back(toggle->name() + (isOn ? " on" : " off")); });
    }
    a->setOn(true);
    a->setOn(true);
    form.tapOn("Form/B");
    form.tapOn("Form/B"); // one must stay on
    EXPECT_EQ(told, (Texts{"A on", "A off", "B on"}));
    EXPECT_TRUE(form.find("Form/B/Box/Mark")->isActive());

    // Switches B off as well and just as quietly, so the list keeps its three entries. B then
    // refuses the tap.
    a->setOnQuietly(true);
    b->setInteractable(false);
    form.tapOn("Form/B");
    EXPECT_EQ(group->toggleThatIsOn(), a);
    EXPECT_FALSE(b->isOn());
    EXPECT_EQ(told.size(), 3u);

    a->setGroup(nullptr);
    form.tapOn("Form/A");
    EXPECT_EQ(told.back(), "A off");
}

TEST(Dropdowns, TellOfChangesOnly) {
    Form form;
    const auto levels = form.addLevels({0, 200});
    std::vector<int> told;
    levels->changed.add([&](int index) { told.push_back(index); });
    // 0 is the index already, so nothing is told; 99 is cut to the last of the 30 levels, 29, and
    // told. With two options left the quiet 20 becomes 1, which the caption shows but no listener
    // hears.
    levels->setIndex(0);
    levels->setIndex(99);
    levels->setIndexQuietly(20);
    levels->setOptions({"One", "Two"});
    EXPECT_EQ(told, std::vector{29});
    EXPECT_EQ(form.find("Form/Levels/Caption")->get<SdfText>()->text(), "Two");

    levels->setOptions({});
    form.tapOn("Form/Levels");
    EXPECT_FALSE(levels->isOpen());
    EXPECT_EQ(levels->index(), 0);
}

TEST(Dropdowns, TheListOpensOnTheScreenAtTheChoiceAndScrolls) {
    for (const float y : {300.f, -300.f}) {
        Form form;
        const auto levels = form.addLevels({0, y});
        const auto behind = form.add<Toggle>("Toggle", "Behind", {450, 0});
        levels->setIndexQuietly(20);
        form.tapOn("Form/Levels");
        // Level 23 can be tapped without scrolling because the list opens around the choice, 20.
        form.tapOn("Form/Levels/List/View/Items/Level 23");
        EXPECT_EQ(levels->index(), 23);
        EXPECT_FALSE(levels->isOpen());

        form.tapOn("Form/Levels");
        // The mouse goes over the open list before the wheel turns; 100 is enough to get from
        // Level 23 up to Level 0.
        Input::mouse({667, 375}, false, false);
        Input::turnWheel(100);
        form.step();
        form.tapOn("Form/Levels/List/View/Items/Level 0");
        EXPECT_EQ(levels->index(), 0);

        form.tapOn("Form/Levels");
        form.tapOn("Form/Behind"); // only closes the list
        EXPECT_FALSE(levels->isOpen());
        EXPECT_FALSE(behind->isOn());
    }
}

TEST(TextInputs, EditWithTheKeys) {
    struct Case {
        std::vector<Keystroke> strokes; // with the caret behind "Grüße"
        std::string text;
    };
    // Delete at the end and Backspace at the start change nothing. Left without shift drops the
    // mark and goes to its start, so the tag lands before the G, as plain text. Typing and pasting
    // replace what is marked, and a pasted line break is left out. Enter ends the editing, so
    // later typing is lost. The last case stops at 1000 characters, 5 + 995, counted as letters
    // and not as bytes.
    const Case cases[] = {
        {{{"!"}}, "Grüße!"},
        {{{Key::Backspace}, {Key::Backspace}}, "Grü"},
        {{{Key::Delete}, {Key::Home}, {Key::Backspace}, {Key::Delete}}, "rüße"},
        {{{Key::Left}, {Key::Left, true}, {"ss"}}, "Grüsse"},
        {{{Key::Home, true}, {Key::Left}, {"<nobr>"}, {Key::Right}, {"-"}}, "<nobr>G-rüße"},
        {{{Key::Left, true}, {Key::Left, true}, {Key::Cut}, {Key::Home}, {Key::Paste}}, "ßeGrü"},
        {{{Key::SelectAll}, {Key::Copy}, {Key::End}, {Key::Paste}}, "GrüßeGrüße"},
        {{{Key::SelectAll}, {Key::Paste}}, "twolines"},
        {{{Key::Enter}, {"late"}}, "Grüße"},
        {{{std::string(2000, 'x')}}, "Grüße" + std::string(995, 'x')},
    };
    Form form;
    const auto input = form.add<TextInput>("TextInput", "Name", {});
    for (const Case& one : cases) {
        // Refilled for each case because cutting and copying overwrite it: otherwise the case that
        // pastes two lines would find Grüße.
        Clipboard::setText("two\nlines");
        input->setText("Grüße");
        form.run(0.4f); // no double tap
        form.tapOn("Form/Name");
        for (const Keystroke& stroke : one.strokes) {
            Input::holdShift(stroke.withShift);
            const Key* key = std::get_if<Key>(&stroke.typed);
            key ? Input::repeat(*key) : form.type(std::get<std::string>(stroke.typed));
        }
        Input::holdShift(false);
        form.step();
        EXPECT_EQ(input->text(), one.text);
    }
    // Relies on the last case above, which leaves 1000 characters in the field.
    const float caret = form.find("Form/Name/Area/Label/Caret")->transform()->position().x;
    EXPECT_NEAR(caret, 667 + 165, 5) << "the end of a long text shows at the right edge";
}

TEST(TextInputs, OnlyThePlayerEditsAndHotkeysRestMeanwhile) {
    Form form;
    const auto input = form.add<TextInput>("TextInput", "Seed", {});
    Texts told;
    input->textChanged.add([&](std::string text) { told.push_back("changed " + text); });
    input->edited.add([&](std::string text) { told.push_back("edited " + text); });
    input->selected.add([&] { told.push_back("selected"); });
    input->deselected.add([&] { told.push_back("deselected"); });

    input->setTextQuietly("1");
    input->setText("123");
    form.tapOn("Form/Seed");
    form.tap({10, 10});
    // The player has typed nothing yet, so no edited is told; exchange empties the list for the
    // next part.
    EXPECT_EQ(std::exchange(told, {}), (Texts{"changed 123", "selected", "deselected"}));

    form.tapOn("Form/Seed");
    // The field uses up both keys: Backspace removes the 3, Back ends the editing, and neither
    // counts as pressed elsewhere.
    for (const Key key : {Key::Backspace, Key::Back}) {
        form.key(key);
        form.step();
        EXPECT_FALSE(Input::wentDown(key));
    }
    EXPECT_EQ(told, (Texts{"selected", "changed 12", "edited 12", "deselected"}));

    input->beginEditing();
    // A field destroyed in the middle of editing must give the keys back.
    destroy(input->object());
    form.key(Key::Back);
    form.step();
    EXPECT_TRUE(Input::wentDown(Key::Back));
}

TEST(TextInputs, ADragMarksAndADoubleTapMarksAll) {
    Form form;
    const auto input = form.add<TextInput>("TextInput", "Name", {});
    input->setText("mmmm");
    form.press({667 - 166 + 22, 375}); // behind the first letter
    form.step();
    // Move and release fall into one frame, yet the mark has to reach the end: e then replaces the
    // last three letters of mmmm.
    form.move({1000, 375});
    form.release();
    form.step();
    form.type("e");
    form.run(0.5f);
    EXPECT_EQ(input->text(), "me");
    form.tapOn("Form/Name");
    form.tapOn("Form/Name");
    form.type("you");
    form.step();
    EXPECT_EQ(input->text(), "you");
}

TEST(Widgets, LookAsAccepted) {
    Form form(Drawing::InMemory);
    make("Camera")->add<Camera>()->background = Colour32(243, 227, 198);
    form.addLevels({-250, 250})->setIndex(12);
    form.add<Toggle>("Toggle", "On", {250, 100})->setOn(true);
    form.find("Form/On/Label")->get<SdfText>()->setText("Pause on error");
    const auto input = form.add<TextInput>("TextInput", "Name", {250, 250});
    input->setText("The case of the missing caret");
    form.tapOn("Form/Levels");
    // Started by a call, as a tap would close the open list and the picture is to show both.
    input->beginEditing();
    form.step();
    expectAccepted(*form.picture(), "widgets");
}
