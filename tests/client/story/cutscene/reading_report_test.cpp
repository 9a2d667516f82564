/*
 * Checks the report on how long the lines of a dialogue were read and how long they are. Three
 * lines with markup, odd spacing and an emoji replace the real ones of action 102, the first is
 * read, the second is shown briefly and the rest is skipped.
 */
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/story/content/story_manager.h"
#include "client/support/reports.h"
#include "client/support/story_reader.h"
#include "client/support/world_app.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(CutsceneAnalytics, ReportEachLineOfAnActionOnceAlsoThoseThatWereSkipped) {
    WorldApp app(GameOptions{.hasStory = true});
    StoryReader reader(app);
    Kesmar::UI::Localizer::Instance()->LoadExternalLocalization(Kesmar::UI::Localization(R"({
        "localeId": "en-EN",
        "strings": {"DIALOGUES": {"a": "Hello, world.", "b": "<b>Run!</b>  Now", "c": " Tür 🔑\nzu "}}})"));
    Player::Instance()->StoryManager().LoadDialogueConfig({{"dialogue_102_1", {{{"a"}, {"b"}, {"c"}}}}});
    reader.standBefore(102, 1);
    reader.buy(102);
    // A first purchase is cut off here. `Reports` is created after it and so sees the second run.
    reader.standBefore(102, 1); // the world opens anew in the middle of the action
    const Reports reports;
    reader.buy(102);
    ASSERT_TRUE(runUntil(app, [] { return bool(StoryReader::dialogue()); }));

    app.run(0.7f);      // until its first page can be turned
    app.passTime(64.6); // whole minutes do not count
    reader.answer();
    app.run(0.5f);
    reader.watch(StoryReader::Pace::Skips);
    // Seconds, words and characters per line. The first line was open for 0.7 + 64.6 = 65.3
    // seconds, of which 5.3 remain without the whole minute. "Hello, world." gives 10 characters
    // without space and punctuation marks. The second gives two words, as its tags do not count,
    // and the third gives three, with the emoji as one of them.
    EXPECT_EQ(reports.of("dialogue_length", {"action_id", "dialogues_collection", "word_count", "character_count"}),
              "102 5.3,0.5,0 2,2,3 10,7,8");
    EXPECT_EQ(reports.of("dialogue_skipped ", {"action_id"}), "102");
}
