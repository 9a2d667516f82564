/*
 * Covers what a player gets after the last regular level. The handler first hands out the levels
 * that teach, then walks through a cycle of 100 levels that follows a pattern of difficulties. Two
 * counters in the player's state steer it, the seam progress and endOfLevelContentProgress, and
 * the tests set them directly before they ask for levels. The later tests go through the shipped
 * levels and compare captions and difficulty labels with the level files and the interface.
 */
#include "client/common.h"
#include "client/data/cache/file_cache.h"
#include "client/data/configuration/difficulty_content.h"
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/support/career_app.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/content/assets.h"

#include <gtest/gtest.h>
#include <set>

using namespace Dunmere;
using Handler = EndOfContentLevelHandler;

namespace {

// Six difficulties of five levels: 10 to 14 are of difficulty 1, and so on.
Handler::LevelDifficultyPool pool(int difficulties = 6) {
    Handler::LevelDifficultyPool pool;
    for (int difficulty = 0; difficulty < difficulties; ++difficulty) {
        GenericList<std::int32_t> levels;
        for (int i = 0; i < 5; ++i) levels.Add(10 * difficulty + i);
        pool.levels.Add(levels);
    }
    return pool;
}

} // namespace

TEST(EndOfContent, TheCycleGoesThroughAllLevelsOfADifficultyBeforeOneRepeats) {
    const std::vector<int> pattern = Handler::Data().levelDifficultyPattern;
    // With four difficulties the highest index is 3, so a pattern entry of 5 has to fall back to
    // the hardest one there is, min(5, 3) = 3.
    for (const int difficulties : {6, 4}) {
        std::vector<int> levels;
        Handler::PrepareLevelCache(pool(difficulties), pattern, 7, 100, levels);
        ASSERT_EQ(levels.size(), 100u);
        std::map<int, std::set<int>> seen;
        for (std::size_t i = 0; i < levels.size(); ++i) {
            const int difficulty = std::min(pattern[i % pattern.size()], difficulties - 1);
            // The pool numbers its levels so that division by ten gives the difficulty back: 23 /
            // 10 = 2.
            EXPECT_EQ(levels[i] / 10, difficulty);
            std::set<int>& round = seen[difficulty];
            // The insert fails if a level returns before its difficulty has shown all five; the
            // set is then emptied for the next round.
            EXPECT_TRUE(round.insert(levels[i]).second) << "level " << levels[i] << " comes again too soon";
            if (round.size() == 5) round.clear();
        }
    }
}

TEST(EndOfContent, FirstComeTheLevelsThatTeach) {
    LevelApp app;
    const auto player = Player::Instance();
    Handler handler(0);
    Handler::LevelPool levels;
    levels.ftueLevels = {1, 2, 3};
    levels.pool = pool();
    // Puts both counters in place before asking, so the calls below do not depend on one another.
    const auto next = [&](int seam, int cycle, int count) {
        player->GetMetaGame()->Cheats().SetSeamProgress(seam);
        player->LocalData().endOfLevelContentProgress = cycle;
        return handler.GetNextLevelIds(levels, count);
    };
    // With the three teaching levels done, the answer is the bare cycle, which serves as the
    // reference for the checks that follow.
    const std::vector<int> cycle = next(3, 0, 100);
    EXPECT_EQ(next(0, 0, 2), (std::vector<int>{1, 2}));
    // One teaching level is done, so 2 and 3 remain; the other two places are filled from cycle
    // position 4 on.
    EXPECT_EQ(next(1, 4, 4), (std::vector<int>{2, 3, cycle[4], cycle[5]}));
    // A seam progress beyond the three teaching levels counts as finished, and after position 99
    // the cycle starts again at 0.
    EXPECT_EQ(next(9, 99, 2), (std::vector<int>{cycle[99], cycle[0]}));
    // The counters still stand at 9 and 99 from the call before; asking for levels does not move
    // them on.
    EXPECT_EQ(handler.GetNextLevelId(levels), cycle[99]);
    // With no level to give, the handler used so far and a new one both answer -1.
    EXPECT_EQ(handler.GetNextLevelId({}), -1);
    EXPECT_EQ(Handler(0).GetNextLevelId(Handler::LevelPool()), -1);
}

TEST(EndOfContent, GoesOnWithTheShippedLevelsWhenNoneAreDelivered) {
    LevelApp app;
    const auto player = Player::Instance();
    player->GetMetaGame()->Cheats().SetSagaProgress(player->MasterConfig()->clientConfig.endOfContentLevelLimit);
    // Makes sure that no pool was delivered, so the level found next must come from elsewhere.
    EXPECT_FALSE(FileCache::GetSecretsLevelPool());
    EXPECT_GT(Highfold::RadadedorLevelFlow(player).LevelId(), 0);
}

TEST(EndOfContent, ItsLevelsAreTheArchiveOnEveryScreen) {
    CareerApp app;
    Player::Instance()->LocalData().isEndOfContentStartShown = true;
    // One past the limit is the first level of the archive, which is why the popup counts it as
    // Level 1.
    app.standBefore(Player::Instance()->MasterConfig()->clientConfig.endOfContentLevelLimit + 1);
    const auto start = app.openStartPopup();
    EXPECT_EQ(textAt(app.find<LevelNumberBadge>(), "Caption"), "Archive");
    EXPECT_EQ(textAt(start, "Panel/Title"), "<size=60%>Archive\n</size>Level 1");
    app.answer("Panel/Play");
    app.untilLevel();
    EXPECT_EQ(textAt(app.find<LevelNumberBadge>(), "Caption"), "Archive");
    app.pressPause();
    EXPECT_EQ(textAt(Kesmar::UI::PopupHost::TopmostPopup(), "Panel/Card/Level"), "Archive 1");
}

TEST(EndOfContent, NoShippedLevelComesAgainSoonAndEachShowsItsOwnDifficulty) {
    LevelApp app;
    const auto player = Player::Instance();
    player->GetMetaGame()->Cheats().SetSagaProgress(player->MasterConfig()->clientConfig.endOfContentLevelLimit);
    Handler& handler = player->EndOfContentLevelHandler();
    handler.EnsureLevelPoolExists();
    const std::vector<std::string> order = Content::LevelOrder();
    std::map<int, int> last;
    std::set<LevelDifficultyLabel> labels;
    for (int i = 0; i < 100; ++i) {
        player->LocalData().endOfLevelContentProgress = i;
        const int level = handler.GetNextLevelId(FileCache::GetSecretsLevelPool());
        // A level met at i = 10 may return at i = 50 at the earliest. The check has to come before
        // the entry is overwritten.
        if (last.contains(level)) EXPECT_GE(i - last[level], 40) << level;
        last[level] = i;
        // The id is turned into an index in the shipped order, so the label is compared with the
        // level's own file.
        const auto file = Content::Read<LevelConfiguration>(order.at(std::size_t(LevelId::GetLevelIndex(level))));
        const auto label = LevelDifficultyLabel(file.difficultyLabel);
        EXPECT_EQ(handler.GetNextLevelDifficultyLabel(), label) << level;
        labels.insert(label);
    }
    // Three different labels must have turned up, or the comparison above would prove little.
    EXPECT_EQ(labels.size(), 3U);
}

TEST(Difficulty, ShowsInTheInterfaceOfTheNextLevel) {
    LevelApp app;
    const auto content = Engine::Assets::get<DifficultyContent>("/templates/level/Difficulty");
    std::set<int> seen;
    const int levels = Player::Instance()->MasterConfig()->clientConfig.endOfContentLevelLimit;
    for (int level = 1; level <= levels; ++level) {
        // Levels count from 1 here, progress and level index from 0: level 1 means progress 0 and
        // index 0.
        Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(level - 1);
        const int difficulty = int(FileCache::GetLevelDifficultyLabel(LevelId::Make(1, level - 1)));
        EXPECT_EQ(content->GetContentLevelStart().difficulty, difficulty) << level;
        seen.insert(difficulty);
    }
    EXPECT_EQ(seen, (std::set{0, 1, 2}));
}
