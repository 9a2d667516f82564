// From a fresh start through the intro and level 1 to the first hotspots, by touches.
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/support/career_app.h"
#include "client/support/story_reader.h"
#include "engine/device/dialogs.h"
#include "engine/sound/sound_events.h"
#include "support/test_folder.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Highfold::StoryManager;
using Pace = StoryReader::Pace;

namespace {

// Two lines of one dialogue, written as name and line number. The first level comes between them,
// so which one is read first after a level or a restart tells where the intro has resumed.
const std::string FirstThought = "dialogue_3_1:0", SecondThought = "dialogue_3_1:1";

// A player in the intro.
struct Beginner {
    explicit Beginner(GameOptions options = {}) : app(withStory(std::move(options))) {}
    // Static because it runs while `app` is still being built. It switches the story on whatever
    // the caller passed and leaves the other options as they are.
    static GameOptions withStory(GameOptions options) {
        options.hasStory = true;
        return options;
    }

    // Wins the level and taps through whatever follows until the level scene is gone. The point is
    // the middle of a screen of 1334 by 750. The lines read so far are forgotten, so a test can
    // ask for the first line after the level.
    void winLevel() {
        app.win();
        while (SceneManager::IsIn<GameScene>()) {
            app.tap({667, 375});
            app.run(0.5f);
        }
        reader.linesRead.clear();
    }
    // The common end of the intro: 102 is on offer, items 1 and 2 are collected and no tutorial
    // trigger is pending. The stars tell how the level went: 1 when it was won, 0 when it was
    // lost.
    void expectAtFirstHotspot(int stars) {
        EXPECT_EQ(reader.offeredActions(), std::vector{102});
        EXPECT_EQ(app.held(ConsumableType::Stars), stars);
        EXPECT_TRUE(StoryManager::IsItemCollected(1) && StoryManager::IsItemCollected(2));
        EXPECT_FALSE(Player::Instance()->StoryManager().ActiveTutorialTrigger);
    }

    // Has to be declared before `reader`, which is built from it. Members are built in this order
    // and destroyed in the reverse one.
    CareerApp app;
    StoryReader reader{app};
};

TEST(Intro, StopsForTheFirstLevelAndGoesOnAtTheNextLine) {
    Beginner player;
    std::string shown;
    player.reader.beforeStep = [&] { // in every frame
        const bool isInWorld = bool(Engine::find<LevelNumberBadge>());
        const std::string now = StoryReader::isPlaying() ? "story " : isInWorld ? "world " : "";
        // Records changes, not frames. A frame with neither gives an empty string, which any text
        // ends with, so it adds nothing. A world that came up between two actions would leave
        // "story world story ".
        if (!shown.ends_with(now)) shown += now;
    };
    player.reader.watch();
    ASSERT_TRUE(SceneManager::IsIn<GameScene>());
    EXPECT_EQ(shown, "story ") << "something else flashes between its actions";
    // Ends the recording, since the world may rightly appear after the level.
    player.reader.beforeStep = nullptr;
    EXPECT_EQ(player.reader.linesRead.back(), FirstThought);

    player.winLevel();
    player.reader.watch();
    EXPECT_EQ(player.reader.linesRead.front(), SecondThought);
    player.expectAtFirstHotspot(1);
}

TEST(Intro, SkipsPassOverNeitherTheLevelNorThePeople) {
    Beginner player;
    // Even with skipping the player has to land in the level, and afterwards at the same hotspot
    // with the same items as one who has read it all.
    player.reader.watch(Pace::Skips);
    ASSERT_TRUE(SceneManager::IsIn<GameScene>());
    player.winLevel();
    player.reader.watch(Pace::Skips);
    player.expectAtFirstHotspot(1);
}

TEST(Intro, GoesOnAfterALostLevel) {
    Beginner player;
    player.reader.watch(Pace::Skips);
    // Loses the level by using up the moves and giving up, then closes the offer to start it
    // again. The story resumes at the second line without a star being earned.
    tapAt(player.app, player.app.useUpMoves(), "Panel/GiveUp");
    tapAt(player.app, player.app.waitFor<LevelStartPopup>(), "Panel/Close");
    runUntil(player.app, StoryReader::isPlaying);
    player.reader.watch();
    EXPECT_EQ(player.reader.linesRead.front(), SecondThought);
    player.expectAtFirstHotspot(0);
}

TEST(Intro, BeginsItsLastTalkAnewWhenTheProgramHasEndedInTheLevel) {
    const TestFolder folder;
    {
        // The inner block ends the first run before the second one starts. The folder is declared
        // outside it and carries the saved state from one to the other, here 600 seconds later.
        Beginner player({.data = folder.path()});
        player.reader.watch(Pace::Skips);
        player.app.makeMove();
    }
    Beginner player({.data = folder.path(), .secondsLater = 600});
    player.reader.watch();
    // Exactly one line is read, then the level opens again. The check of the sounds below shows
    // that the intro's voice is not played a second time.
    EXPECT_EQ(player.reader.linesRead, std::vector{FirstThought});
    EXPECT_TRUE(SceneManager::IsIn<GameScene>());
    EXPECT_TRUE(std::ranges::none_of(Engine::SoundEvents::current()->posts(), [](const auto& post) {
        return post.event.starts_with("SFX/Characters/Maren/Intro");
    }));
}

// Or each day would begin with its last talk, and lead on into a level.
TEST(Intro, EndsOnceTheFirstLevelIsWonAlsoWhenTheProgramHasEndedAtItsResult) {
    const TestFolder folder;
    {
        Beginner player({.data = folder.path()});
        player.reader.watch(Pace::Skips);
        // Wins without tapping through the result, so the program ends while that is still on the
        // screen.
        player.app.win();
    }
    Beginner player({.data = folder.path(), .secondsLater = 24 * 3600});
    player.reader.watch();
    // The talk starts from its first line again, but this time it runs on to the hotspot instead
    // of into a level, and the star from the first run is kept.
    EXPECT_EQ(player.reader.linesRead.front(), FirstThought);
    player.expectAtFirstHotspot(1);
}

TEST(Intro, ShowsEachPhraseOfTheVoiceWhileItSoundsAlsoAfterAQuestion) {
    Beginner player;
    const auto subtitle = player.app.find("Cutscene/Words/Subtitle/Text")->get<Kesmar::UI::LocalizedSdfText>();
    for (const std::string number : {"1", "2", "3", "4", "5", "6", "7", "8", "9"}) {
        // Looks through the posted sounds for the one of this phrase. The short steps of 0.05
        // seconds below catch its start closely, so the subtitle can be compared a tenth of a
        // second later.
        const auto hasBegun = [&] {
            return std::ranges::any_of(Engine::SoundEvents::current()->posts(), [&](const auto& post) {
                return post.event == "SFX/Characters/Maren/Intro/Intro0" + number;
            });
        };
        ASSERT_TRUE(runUntil(player.app, hasBegun, 10, 0.05f));
        player.app.run(0.1f);
        EXPECT_TRUE(subtitle->isActive());
        EXPECT_EQ(subtitle->LocalizationKey(), "DIALOGUES/prologue_" + number);
        if (number == "3") {
            player.app.key(Engine::Key::Back);
            // Far longer than the 10 seconds allowed for the next phrase. When the question is
            // closed, voice and subtitle still have to agree on phrase 4. The dialog at phrase 5
            // tests the same with another kind of window.
            player.app.run(20);
            player.app.answer("Panel/Cancel");
        }
        if (number == "5") { // the terms come as soon as the backend can be reached
            Engine::Dialogs::show({.title = "Terms", .confirm = "Accept"}, [](Engine::Dialog::Answer) {});
            player.app.run(20);
            player.app.tapOn("Dialog/Panel/Buttons/Confirm");
        }
    }
}

} // namespace
