/*
 * Checks the lessons of the shipped game data against the levels they belong to, then plays some
 * of them. The first three tests read data: they compare triggers and items with the level order,
 * the level files, the texts and the list of unlocked features. The others open a level or a start
 * popup and run the app until a title, a card or the player's turn comes. Each test calls
 * teachLessons on a fresh app before it reads or opens anything.
 */
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/support/career_app.h"
#include "client/support/pupil.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/ftue_highlighter.h"
#include "content.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace Dunmere;

using LessonPlacement = FTUE::FTUETrigger::Placement;
using LessonClose = ClientConfiguration::CloseTrigger;

// Hands out a reference into the game data singleton, so the tests ask for it while their app is
// alive.
static const std::vector<FTUEData::FTUEConfig>& allLessons() { return Data::GameData::Get()->ftueData->AllConfigs(); }

TEST(Lessons, FitTheirLevelsAndCannotHang) {
    LevelApp app;
    app.teachLessons();
    const std::vector<std::string> order = Content::LevelOrder();
    const std::string texts[] = {Content::ReadFile("resources/Localization/en-EN.json"),
                                 Content::ReadFile("resources/Localization/de-DE.json")};
    // The places already taken. Two lessons for the same placement, level, grid and move would
    // compete for one moment, and the second emplace then returns false.
    std::set<std::tuple<LessonPlacement, std::string, int, int>> places;
    for (const auto& lesson : allLessons()) {
        SCOPED_TRACE(lesson.tutorial->name());
        const auto& trigger = lesson.trigger;
        const auto& items = lesson.tutorial->TutorialItems();
        // The level file is read below, so the path has to be in the order, and just once. A
        // failure here leaves the whole test, not only this lesson.
        ASSERT_EQ(std::ranges::count(order, trigger.levelPath), 1);
        EXPECT_TRUE(places.emplace(trigger.placement, trigger.levelPath, trigger.grid, trigger.move).second);
        for (const auto& item : items) {
            // The key as it stands in the file: "LESSONS/firstSwap" becomes "firstSwap" with its
            // quotes and colon. Without a slash, find gives npos, npos + 1 wraps to 0 and the
            // whole text is kept.
            const std::string key = '"' + item.text.substr(item.text.find('/') + 1) + "\":";
            // The search starts at the LESSONS section, so a key of the same name before it
            // doesn't count. If the section is missing, the start is npos and nothing is found.
            for (const std::string& file : texts) EXPECT_NE(file.find(key, file.find("\"LESSONS\"")), file.npos) << key;
            EXPECT_NE(item.forcedAction, FTUE::UIAction::EnterLevel) << "Play is ignored until the lesson ends";
        }
        // What follows needs a board, so lessons with another placement are done here.
        if (trigger.placement != LessonPlacement::Level) continue;

        const auto level = Content::Read<LevelConfiguration>(trigger.levelPath);
        // Grids count from 1, and 0 is a case of its own below. The upper bound protects the index
        // grid - 1.
        ASSERT_LE(trigger.grid, level.subGrids.Count());
        // Moves count from 0: a level of 20 turns has the moves 0 to 19.
        EXPECT_LT(trigger.move, level.turns);
        if (trigger.grid == 0) { // the playback waits for it
            EXPECT_GT(level.subGrids.Count(), 1) << "The only board is grid 1";
            for (const auto& item : items) EXPECT_EQ(item.closeTrigger, LessonClose::Tap);
            continue;
        }
        // Without a scripted move the player can move on while the board falls, and that turn never ends.
        const auto& script = level.subGrids[trigger.grid - 1].forcedMoves;
        // Leaves the test before the script is read past its end, which also covers an empty
        // script.
        ASSERT_LT(trigger.move, script.Count());
        const auto& move = script[trigger.move].moves[0];
        // A toX of 0 or more means that the script names a target. Then the last card must wait
        // for that move, and without a target it must close in another way.
        EXPECT_EQ(items[items.Count() - 1].closeTrigger == LessonClose::Gameplay, move.toX >= 0);
        EXPECT_EQ(lesson.tutorial->AlwaysShow(), move.toX >= 0) << "A new try prescribes the move again";
        // Cells count from 0, so on a board 9 wide x may be 0 to 8.
        for (const Point cell : move.higlightedCells) {
            EXPECT_TRUE(cell.x >= 0 && cell.x < level.width && cell.y >= 0 && cell.y < level.height);
        }
        // After a move of the player's own other pieces lie there, and a sliding board counts its rows anew.
        bool isAsDrawn = level.visibleHeight == 0;
        // Looks at the moves before this one: for move 2 these are script[0] and script[1], and
        // one without a target is enough to spoil the drawing. For move 0 the loop doesn't run and
        // the height alone decides.
        for (int before = 0; before < trigger.move; ++before) isAsDrawn &= script[before].moves[0].toX >= 0;
        EXPECT_TRUE(isAsDrawn || move.higlightedCells.IsEmpty()) << "It lifts anything";
    }
}

// Gathers for each lesson the words that betray its mechanic in a level file, then walks the
// levels in playing order. The first level with such a word must be the one that the lesson is
// triggered in, and a level soon after must use the mechanic without scripted moves.
TEST(Lessons, EveryMechanicIsTaughtWhereItIsFirstMetAndUsedSoonAfter) {
    LevelApp app;
    app.teachLessons();
    // By how its name begins. Variants of a piece share a lesson.
    const std::pair<std::string, std::string> taughtBy[] = {{"CascadingBoxReskin", "HatBox"},
                                                            {"BlockConsumer", "Consumer"},
                                                            {"CustomShapeBlocker", "Sign"},
                                                            {"ColoredBlockerBomb", "AlarmClock"},
                                                            {"Elevat", "Elevator"},
                                                            {"Detect", "Detector"},
                                                            {"DetonatorPhone", "Telephone"},
                                                            {"DoubleDust", "Dust"},
                                                            {"DoubleMud", "Mud"},
                                                            {"BoosterCross", "Cross"},
                                                            {"BoosterLollipop", "Lollipop"}};
    const std::string untaught[] = {"Matchable",        "BoosterLine", "BoosterBomb",       "BoosterButterfly",
                                    "BoosterLightning", "Empty",       "Reference",         "CascadeSource",
                                    "SpawnGroup",       "Placeholder", "SuitcaseProjectile"};
    std::map<std::string, std::string> levelOfLesson;
    for (const auto& lesson : allLessons()) {
        // Skippable lessons are taken as those about mechanics. A piece can find its lesson by
        // name only if the lesson is in this map.
        if (lesson.tutorial->IsSkippable()) levelOfLesson[lesson.tutorial->name()] = lesson.trigger.levelPath;
    }

    // By lesson, the words by which a level file shows that it has the mechanic.
    std::map<std::string, std::vector<std::string>> marks = {{"Belt", {"conveyorBelts"}},
                                                             {"HiddenArea", {"expansionAreas"}},
                                                             {"TallBoard", {"visibleHeight"}},
                                                             {"SeveralBoards", {"multiGridTiles"}}};
    // Files a piece under its lesson, trying the untaught names first, then the table above, then
    // the lessons' own names. "DoubleDust" goes to the lesson "Dust", but the mark stays
    // "DoubleDust", since that is the word to look for in the level files.
    const auto addMark = [&](std::string_view piece) {
        const auto beginsWith = [&](const std::string& begin) { return piece.starts_with(begin); };
        const auto isItsEntry = [&](const auto& entry) { return beginsWith(entry.first); };
        if (std::ranges::any_of(untaught, beginsWith)) return;
        const auto other = std::ranges::find_if(taughtBy, isItsEntry);
        // The map is sorted, so if two lesson names both begin the piece's name, the shorter one
        // comes first and wins.
        const auto own = std::ranges::find_if(levelOfLesson, isItsEntry);
        // Inside the lambda a failed ASSERT returns from the lambda alone, so the remaining pieces
        // are still checked. It also keeps the next line from reading through an end iterator.
        ASSERT_TRUE(other != std::end(taughtBy) || own != levelOfLesson.end()) << piece << " has no lesson";
        marks[other != std::end(taughtBy) ? other->second : own->first].emplace_back(piece);
    };
    const auto rules = Data::GameData::Get()->GetBundledStaticConfiguration();
    for (const auto& tile : rules->tiles) addMark(Base::enumName(tile.type));
    for (const auto& layer : rules->layers) addMark(Base::enumName(layer.type));

    const std::vector<std::string> order = Content::LevelOrder();
    std::map<std::string, std::string> files;
    // Read once and kept, because the search below goes through the files again for every mark.
    for (const std::string& level : order) files[level] = Content::ReadFile(level);
    // The quotes make it match whole words: a search for "Mud" doesn't stop at "DoubleMud".
    const auto has = [&](const std::string& level, const std::string& word) {
        return files[level].find('"' + word + '"') != std::string::npos;
    };
    for (const auto& mechanic : marks) {
        SCOPED_TRACE(mechanic.first);
        const auto holdsIt = [&](const std::string& level) {
            return std::ranges::any_of(mechanic.second, [&](const std::string& mark) { return has(level, mark); });
        };
        const auto first = std::ranges::find_if(order, holdsIt);
        // Without a level that holds it, the two checks below would read past the end.
        ASSERT_NE(first, order.end());
        // For a name without a skippable lesson, operator[] adds an empty path, which equals no
        // level, so the check fails instead of crashing.
        EXPECT_EQ(*first, levelOfLesson[mechanic.first]);
        const auto usesIt = [&](const std::string& level) { return holdsIt(level) && !has(level, "forcedMoves"); };
        // Looks at the five levels after the first: if that is order[10], at order[11] to
        // order[15]. Close to the end next stops at end() and fewer are left, and after the very
        // last level there are none, which fails.
        EXPECT_TRUE(std::any_of(first + 1, std::ranges::next(first, 6, order.end()), usesIt));
    }
}

TEST(Lessons, EachFeatureIsTaughtWhereItOpens) {
    LevelApp app;
    app.teachLessons();
    using enum FTUE::UIAction;
    const std::map<std::string, FTUE::UIAction> actions = {{"PWR_Hammer", ActivateHammer},
                                                           {"PWR_Glove", ActivateGlove},
                                                           {"PWR_Sledgehammer", ActivateSledgehammer},
                                                           {"BST_RocketBomb", ActivateRocketBomb},
                                                           {"BST_Disco", ActivateDisco},
                                                           {"BST_DoubleButterfly", ActivateDoublePlane}};
    const std::vector<std::string> order = Content::LevelOrder();
    // One and the same lesson has to stand in the level and force the action. A feature that opens
    // at level 12 is looked up as order[11]. Both at calls throw on an unknown value, so a feature
    // without an entry in the table fails the test as soon as a lesson of its level is looked at.
    for (const auto& feature : Data::GameData::Get()->clientConfig.BuildConfig().featureUnlockLevels) {
        EXPECT_TRUE(std::ranges::any_of(allLessons(), [&](const auto& lesson) {
            const auto forcesIt = [&](const auto& item) { return item.forcedAction == actions.at(feature.id); };
            return lesson.trigger.levelPath == order.at(std::size_t(feature.saga - 1)) &&
                   std::ranges::any_of(lesson.tutorial->TutorialItems(), forcesIt);
        })) << feature.id;
    }
}

TEST(Lessons, NothingShinesThroughBehindATitle) {
    const auto isLifted = [] {
        return std::ranges::any_of(Engine::findAll<FTUEHighlighter>(), &FTUEHighlighter::IsHighlighted);
    };
    LevelApp app;
    app.teachLessons();
    app.open("saga/01", 1);
    ASSERT_TRUE(runUntil(app, FTUE::ShowsTitle, 30));
    // Gives a highlight that comes late the time to show up.
    app.run(4);
    // Without this the next check could pass or fail for a reason that has nothing to do with the
    // title.
    ASSERT_TRUE(FTUE::ShowsTitle());
    EXPECT_FALSE(isLifted());
    app.tap({667, 375});
    // Proves that the lesson does lift something once the title is gone, so the check above wasn't
    // empty.
    EXPECT_TRUE(runUntil(app, isLifted, 5));
}

TEST(Lessons, KeepTheirShadeFromCardToCard) {
    LevelApp app;
    app.teachLessons();
    app.open("saga/01", 1);
    ASSERT_TRUE(runUntil(app, FTUE::IsRunning, 30));
    const auto shade = below(FTUE::Instance(), "Dimmer")->get<Engine::Graphic>();
    const auto game = GameScene::Instance()->GameStateManager();
    // Plays at most 1200 frames. The step sits in the loop header, so it is also taken after a
    // continue.
    for (int frame = 0; frame < 60 * 20; ++frame, app.step()) {
        // Has to be read before followLesson, which lets time pass. An inactive shade counts as 0,
        // whatever its colour says.
        const float before = shade->isActive() ? shade->colour().a : 0;
        if (followLesson(app)) { // which takes 0.3 s
            // A card without a shade can't show whether the shade is kept, so the search goes on.
            if (before == 0) continue;
            // Compared exactly: even the beginning of a fade would change the value.
            EXPECT_EQ(shade->colour().a, before) << "the next card needs it too";
            return;
        }
        // Between the cards the lesson may wait for its scripted move. It is played here once the
        // turn has ended and no card blocks, or else the next card might not come.
        const auto move = game->ForcedMove();
        if (move && game->IsTurnEnded() && !FTUE::IsBlocking()) game->Move(move->source, move->target);
    }
    FAIL() << "No card has come with a shade";
}

// Runs the lesson in the start popup twice, with a booster to choose and with one that is
// unlimited. In the first round there is a step to follow, in the second the lesson has to end by
// itself. Both times the level must start with the rocket bomb taken exactly once.
TEST(Lessons, TheStartPopupLetsThePlayerChooseTheNewBooster) {
    for (const bool isUnlimited : {false, true}) { // then its button is switched off
        CareerApp app;
        app.teachLessons();
        app.standBefore("saga/02");
        app.run(2);
        if (isUnlimited) app.hold("UL_UnlimitedRocketBomb", 30);
        app.openStartPopup();
        ASSERT_EQ(Player::IsConsumableInfinite("BST_RocketBomb"), isUnlimited);
        ASSERT_TRUE(FTUE::IsRunning());
        // Pressed while the lesson runs. The first round expects its card still to be there three
        // seconds later.
        app.answer("Panel/Play");
        app.run(3);
        EXPECT_EQ(followLesson(app), !isUnlimited);
        app.run(0.5f);
        ASSERT_FALSE(FTUE::IsRunning());
        app.play();
        const auto& taken = GameScene::Instance()->SceneData().levelData->entryResponse.sessionConfig.preGameBoosters;
        // Also protects taken[0] below. A booster that is both chosen and unlimited must not be
        // counted twice.
        ASSERT_EQ(taken.Count(), 1);
        EXPECT_EQ(taken[0].id, "PreGameBoosterRocketBomb");
    }
}

// A mechanic is explained once, a power-up at every try.
TEST(Lessons, LeavingInTheMiddleLeadsToARetryWithAllButtons) {
    // The number is how many tutorial steps the second try is expected to show: none for the first
    // level, three for the other.
    for (const auto& [level, stepsOfRetry] : {std::pair{"saga/16", 0}, {"lessons/sledgehammer", 3}}) {
        SCOPED_TRACE(level);
        CareerApp app;
        app.teachLessons();
        app.standBefore(level);
        tapAt(app, app.openStartPopup(), "Panel/Play");
        untilTurnByLessons(app);
        app.pressPause();
        // Leaving has to be answered twice before the start popup comes back.
        app.answer("Panel/Leave");
        app.answer("Panel/Leave");
        app.waitFor<LevelStartPopup>();
        EXPECT_FALSE(FTUE::IsRunning());
        // Drops what the first try has recorded, so that the count below is that of the retry.
        app.log().clear();
        app.answer("Panel/Play");
        app.run(2);
        untilTurnByLessons(app);
        EXPECT_EQ(std::ranges::count(app.signals(), "Tutorial.TutorialItemShown"), stepsOfRetry);
        EXPECT_EQ(FTUE::Instance()->IsDimmerVisible(), stepsOfRetry > 0);
        // With steps shown, the script still prescribes a move and its target is tapped. Without
        // them the player is free and makes a move of their own. If the prescribed move were
        // missing, value() would throw and fail the test.
        if (stepsOfRetry > 0) {
            app.tap(app.on(GameScene::Instance()->GameStateManager()->ForcedMove().value().target));
        } else {
            app.makeMove();
        }
        app.run(0.5f);
        untilTurnByLessons(app);
        app.run(0.4f);
        // The interrupted lesson must leave nothing behind: the board agrees with the engine and
        // the settings button is there again.
        app.expectBoardShowsEngine();
        EXPECT_TRUE(app.find("HUD/Safe/Right/Settings")->isActive());
    }
}

// Skip is hidden at the first try and offered at the second. Skipping ends the cards but not the
// scripted move, so the tool still has to be used on its target.
TEST(Lessons, ASecondTryCanSkipTheWordsAndHoldsTheTool) {
    CareerApp app;
    app.teachLessons();
    app.standBefore("lessons/sledgehammer");
    tapAt(app, app.openStartPopup(), "Panel/Play");
    const auto canSkip = [] { return below(FTUE::Instance(), "Controls/Safe/Skip")->isActive(); };
    ASSERT_TRUE(runUntil(app, FTUE::IsBlocking, 30));
    EXPECT_FALSE(canSkip());
    untilTurnByLessons(app);
    app.pressPause();
    app.answer("Panel/Leave");
    app.answer("Panel/Leave");
    app.waitFor<LevelStartPopup>();
    app.answer("Panel/Play");
    ASSERT_TRUE(runUntil(app, FTUE::IsBlocking, 30));
    app.run(2);
    ASSERT_TRUE(canSkip());
    tapAt(app, FTUE::Instance(), "Controls/Safe/Skip");
    app.untilTurn();
    EXPECT_FALSE(FTUE::IsRunning());
    // The lesson is over, yet value() needs the prescribed move to be there and throws otherwise.
    app.tap(app.on(GameScene::Instance()->GameStateManager()->ForcedMove().value().target));
    app.untilTurn();
    // One tap on the target has used up the script, and the next turn is free.
    EXPECT_FALSE(GameScene::Instance()->GameStateManager()->ForcedMove());
}
