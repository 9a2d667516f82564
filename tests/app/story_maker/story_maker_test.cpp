/*
 * Follows a screenplay from its text to the finished story files, with and without a German
 * translation. The tests join short fixtures whose line counts are known, so the line number
 * expected in a message can be worked out by counting. Mistakes arrive as runtime errors, and
 * mistakeIn turns them into text to compare. The fixtures name sets, people and things, such as
 * House, Maren and Stove, that the stock in "content" has to hold.
 */
#include "app/story_maker/story_files.h"
#include "app/story_maker/translation.h"
#include "base/function_ref.h"
#include "base/json.h"

#include <gtest/gtest.h>

namespace StoryMaker {

namespace {

const std::string Opening = "chapter 0 \"Test\" in House\n== 1 Talk\nMaren stands Table\n"; // three lines
const std::string Fork = "== 2 Look \"A\" at Kettle in Kitchen, 1 star\nMaren stoops\n"
                         "== or 3 Use \"B\" at Door in Kitchen, 2 stars\n"; // three more
const std::string Join = "== 4 Go \"C\" at Out in Kitchen, free\n";

std::map<std::string, std::string> make(const std::string& screenplay) {
    return MakeStoryFiles({Screenplay::Parse("test.play", screenplay)}, Stock("content"));
}

// Gives "none" when the work succeeds. Exceptions that are not runtime errors pass through and
// fail the test.
std::string mistakeIn(Base::FunctionRef<void()> work) {
    try {
        work();
        return "none";
    } catch (const std::runtime_error& error) {
        return error.what();
    }
}
std::string mistakeIn(const std::string& screenplay) {
    return mistakeIn([&] { make(screenplay); });
}

// A chapter with every kind of text, and its German.
const std::string Spoken = "chapter 0 \"Test\" in House\ntext voice: Ho.\n== 1 Talk\nMaren stands Table\n"
                           "Nell unseen, called \"The loft\": One.\nNell unseen, called \"The loft\": One.\n"
                           "bubble Maren: Two.\nsubtitle: Three.\nperson 5 Nell \"Nell\": Four.\n"
                           "== 2 Go \"Leave\" at Out in Kitchen, free\n";
// English lines start at the margin with their German indented below, and "==" lines match the
// actions. "Nell: One." occurs twice with different German, so equal lines have to be told apart
// by their order. The loft is listed once although two lines use it.
const std::string German = "# A remark.\nTest\n    Probe\nHo.\n    Hoho, Mr Ho.\n\n== 1\nThe loft\n    Der Boden\n"
                           "Nell: One.\n    Eins.\nNell: One.\n    Noch eins.\nMaren: Two.\n    Zwei.\n"
                           "Three.\n    Drei.\nNell\n    Nell\nFour.\n    Vier.\n== 2\nLeave\n    Gehen\n";

// Changes the first occurrence only. The old text must occur: otherwise replace throws
// out_of_range, which is no runtime error and so is not caught by mistakeIn.
std::string replaced(std::string text, const std::string& old, const std::string& now) {
    return text.replace(text.find(old), old.size(), now);
}

} // namespace

TEST(StoryMaker, NamesFileAndLineOfAMistake) {
    const std::pair<std::string, std::string> cases[] = {
        {"Maren: Too early.", "1: this stands before the first action"},
        {"chapter 1 \"Test\" in House\n== 1 Talk", "1: expected chapter 0"},
        {"# a remark\n\nchapter 0 \"Test\" in Moon\n== 1 Talk", "3: there is no /story/sets/Moon/Moon.template.json"},
        {Opening + "maren flies", "4: this is no line of a screenplay"},
        {Opening + "== 2 Look at Kettle", "4: expected: == ID TYPE"},
        {Opening + "== 1 Talk\n== 2 Talk", "4: 1 is taken by test.play:2; 3 is free"},
        {Opening + "== 0 Talk", "4: an id is above 0"},
        {"episode \"A\"\nepisode \"B\"\n" + Opening, "2: a chapter begins one episode at most"},
        {Opening + "== or 2 Talk", "4: a fork needs an action before it"},
        {Opening + "== 2 Look \"A\" at Nowhere in Kitchen, 1 star", "4: the set has no such thing: Nowhere"},
        {Opening + "Maren walks Stove, Nowhere", "4: the set has no such thing: Nowhere"},
        {Opening + "show Nothing", "4: the set has no such thing: Nothing"},
        {Opening + "Nell walks Stove", "4: Nell is not in the scene"},
        {Opening + "Maren barks", "4: Maren cannot bark"},
        {Opening + "wheel 90", "4: the set has no wheel"},
        {Opening + "play Nothing", "4: there is no /story/sets/House/Nothing.timeline.json"},
        {Opening + "Maren: So.\nmeanwhile Maren stoops", "5: \"meanwhile\" needs a direction before it"},
        {Opening + "Nobody: Hello.", "4: there is no /story/people/Nobody/Portrait"},
        {Opening + "Maren, whispering: Hello.", "4: a spoken line cannot be whispering"},
        {Opening + "Maren, showing Nothing: Look.", "4: there is no picture Nothing"},
        {Opening + "Nell, called \"A\": So.\nNell, called \"B\": So.", "5: a person can be called by one other name"},
        {Opening + "lead 5 Letter \"A\": a\nlead 6 Letter \"B\": b", "5: an action brings one thing into the journal"},
        {Opening + "lead 5 Letter \"A\": a\nnotebook 5 Letter \"B\": b", "4: 5 is taken by test.play:5; 6 is free"},
        {Opening + Fork, "4: the actions of a fork and the one after it need the same view"},
        {Opening + Fork + "Maren walks Stove\n" + Join, "6: an action of a fork must leave the scene as it found it"},
        {Opening + Fork + "show Boot\n" + Join, "6: an action of a fork must leave the scene as it found it"},
    };
    for (const auto& [screenplay, mistake] : cases) {
        const std::string expected = "test.play:" + mistake;
        // Only the beginning is compared, so a message may go on after the expected words.
        EXPECT_EQ(mistakeIn(screenplay).substr(0, expected.size()), expected) << screenplay;
    }
    // The walk ends at the Table, where Opening put Maren, so the scene is as the fork found it
    // and the same detour is allowed.
    EXPECT_EQ(mistakeIn(Opening + Fork + "Maren walks Stove, Table\n" + Join), "none");
}

TEST(StoryMaker, GivesEachTextItsGerman) {
    Screenplay play = Screenplay::Parse("test.play", Spoken);
    // Works on the play itself, so it has to come before the files are made.
    Translate(play, "test.txt", German);
    const auto files = MakeStoryFiles({play}, Stock("content"));
    for (const char* file : {"/delivered/localization_intro_de-DE.json", "/resources/Story/de-DE.json"}) {
        const Base::JsonDocument table(files.at(file));
        std::string words;
        // A lambda cannot name itself, so it is handed in as an argument. The written return type
        // is needed because the call to itself comes before a type could be deduced.
        const auto collect = [&](auto& self, Base::JsonView group) -> void {
            for (const Base::JsonView member : group) {
                if (member.isObject()) self(self, member);
                if (member.isText()) words += std::string(member.text()) + " ";
            }
        };
        // The order of the groups decides the order of the expected words. "Der Boden" is not
        // among them, so the German for the loft has no place in these three groups.
        for (const char* group : {"DIALOGUES", "INVENTORY", "UI"}) collect(collect, table.root()["strings"][group]);
        // The plain space after "Mr" in the translation has become a no-break space.
        EXPECT_EQ(words, "Hoho, Mr\u00a0Ho. Zwei. Drei. Eins. Noch eins. Nell Vier. Gehen Probe ") << file;
    }
}

TEST(StoryMaker, NamesTheLineWhoseGermanIsOld) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Nell: One.", "Nell: Won.", "10: the German is old here. The screenplay has: Nell: One."},
        {"Three.\n    Drei.\n", "", "16: the German is old here. The screenplay has: Three."},
        {"== 2\n", "Five.\n    Fünf.\n== 2\n", "22: the German is old here. The screenplay has: == 2"},
        {"Leave\n    Gehen\n", "", "23: the German is old here. The screenplay has: Leave"},
        {"    Gehen\n", "    Gehen\nStay\n    Bleiben\n", "25: the screenplay does not have this"},
        {"    Zwei.\n", "", "14: this has no German"},
        {"== 1\n", "== 1\n    Eins\n", "8: this German has no English line above it"},
    };
    for (const auto& [old, now, mistake] : cases) {
        Screenplay play = Screenplay::Parse("test.play", Spoken);
        EXPECT_EQ(mistakeIn([&] { Translate(play, "test.txt", replaced(German, old, now)); }),
                  std::string("test.txt:") + mistake);
    }
}

TEST(StoryMaker, KeepsTheGermanThatStillStands) {
    const auto update = [](const std::string& screenplay, const std::string& translation) {
        return UpdatedTranslation(Screenplay::Parse("test.play", screenplay), "test.txt", translation);
    };
    // The update drops the blank line but keeps the remark at the top.
    const std::string same = replaced(German, "\n\n", "\n");
    EXPECT_EQ(update(Spoken, German), same);
    const std::string changed = update(replaced(Spoken, "Two.", "Too."), German);
    // The new English gets an empty German line to fill in. The old pair is kept as remarks at the
    // end of its action, just before "== 2".
    EXPECT_EQ(changed, replaced(replaced(same, "Maren: Two.\n    Zwei.", "Maren: Too.\n    "), "== 2",
                                "# Maren: Two.\n#    Zwei.\n== 2"));
    // A second update changes nothing: the gap stays open and the remarks are not doubled.
    EXPECT_EQ(update(replaced(Spoken, "Two.", "Too."), changed), changed);
}

TEST(StoryMaker, PutsWhoSpokeBeforeOnTheOtherSide) {
    // Maren keeps the left side while Nell and Garrow take turns on the right, and whoever listens
    // keeps the face of their last line. That is why Maren still shows Natural_2 while Garrow
    // speaks. An unseen speaker has nobody opposite, and neither has the last line, which follows
    // a direction.
    const auto files = make(Opening + "Nell sad, unnamed: One.\nMaren dry: Two.\nGarrow cornered: Three.\n"
                                      "Maren: Four.\nNell unseen: Five.\nMaren stoops\nMaren: Alone.");
    const Base::JsonDocument delivered(files.at("/delivered/dialogues_intro.json"));
    std::vector<std::string> stage;
    for (const Base::JsonView dialogue : delivered.root()) {
        for (const Base::JsonView line : dialogue["lines"]) {
            std::string words;
            for (const char* field : {"characterSide", "character", "emotion", "customEmotion", "secondCharacter",
                                      "secondCharacterEmotion", "secondCharacterCustomEmotion"}) {
                // Missing and empty fields are skipped, so the expected lines name only what is
                // set.
                if (line[field] && !line[field].text().empty()) words += " " + std::string(line[field].text());
            }
            stage.push_back(words.substr(1));
        }
    }
    EXPECT_EQ(stage, (std::vector<std::string>{"Right Nell Sad Maren Natural_1", "Left Maren Natural_2 Nell Sad",
                                               "Right Garrow Custom cornered Maren Natural_2",
                                               "Left Maren Natural_1 Garrow Custom cornered", "Right Nell NoPortrait",
                                               "Left Maren Natural_1"}));
    // A mood passed on as Custom needs a file of its own for that person.
    EXPECT_TRUE(files.contains("/bundles/character_garrow/cornered.template.json"));
    EXPECT_TRUE(files.contains("/bundles/cutscene_intro/dialogue_1_2.asset.json"));
}

} // namespace StoryMaker
