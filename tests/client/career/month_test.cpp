// A player who comes every day and just closes the window when he has had enough. Each day is a new start on the same
// folder and the same server.
#include "client/career/career_save.h"
#include "client/career/regular.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

class Month : public testing::TestWithParam<unsigned> {
protected:
    static const OfflineMetaGameState& state() { return Player::Instance()->State(); }
    static bool isGiftWaiting() {
        return Player::Instance()->GetMetaGame()->GetBundle(
                   Core::GameShared::ItemBundle::SourceType::DailyLoginWeekly) != nullptr;
    }
    static int giftNumber() {
        return state().DailyLoginBonusState->cyclesComplete * 7 + state().DailyLoginBonusState->currentCycleStreak;
    }

    void comeTomorrow() {
        const Base::Date tomorrow = Base::now().midnight() + Base::Day + (6 + player.below(16)) * Base::Hour;
        const auto ending = player.below(2) == 0 ? Newcomer::Ending::Quit : Newcomer::Ending::Killed;
        player.restart(ending, double((tomorrow - Base::now()).whole(Base::Second)));
    }

    const TestFolder folder;
    TestServer server{true};
    Regular player{{.data = CareerSave{"", 8, 106, 2, 300}.writeTo(folder.path(), server), .server = &server},
                   GetParam()};
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Seed, Month, testing::Range(0u, 1u));

TEST_P(Month, BringsAGiftEachDay) {
    comeTomorrow();
    for (int day = 0; day < 10; ++day) {
        EXPECT_TRUE(isGiftWaiting()) << day;
        EXPECT_EQ(giftNumber(), day);
        player.playUntil([] { return !isGiftWaiting(); });
        comeTomorrow();
    }
}
