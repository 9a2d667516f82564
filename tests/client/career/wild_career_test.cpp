// Wild fingers over the whole game at once, from several points of the career. Whatever they have done, the back key
// and the buttons lead to the world, Play starts a level, and the server agrees.
#include "client/career/career_save.h"
#include "client/career/wild_regular.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// The seed chooses the save too. LONG_TESTS=1 plays many more.
class WildCareer : public testing::TestWithParam<int> {
protected:
    const CareerSave& save = CareerSave::of(GetParam());
    TestServer server{true};
    const TestFolder folder;
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Seed, WildCareer, testing::Range(0, playsLong() ? 350 : 7));

TEST_P(WildCareer, AlwaysLeadsBackToTheWorldAndToALevel) {
    SCOPED_TRACE(save.name);
    WildRegular player({.data = save.writeTo(folder.path(), server), .server = &server, .getsMail = true},
                       unsigned(GetParam()));
    for (int round = 0; round < (playsLong() ? 6 : 1) && !HasFailure(); ++round) {
        player.runWild(20 + player.below(60));
        player.comeToWorld();
        if (!HasFailure()) player.expectServerAgrees();
        if (!HasFailure()) player.startLevel();
    }
}
