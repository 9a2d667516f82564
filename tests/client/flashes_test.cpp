#include "client/support/flash_watch.h"
#include "client/support/newcomer.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <utility>

namespace Dunmere {

namespace {

// Looks at everything new for a second before he touches it, so that nothing goes while it still comes in.
class PatientNewcomer : public Newcomer {
public:
    PatientNewcomer() { m_framesALook = 15; }

protected:
    void follow() override {
        if (std::exchange(m_seen, trail()) == trail()) return Newcomer::follow();
        app().run(1);
    }

private:
    std::string m_seen;
};

} // namespace

TEST(Flashes, AreNotSeenByANewPlayer) {
    PatientNewcomer player;
    const FlashWatch watch;
    player.playToLevel(std::getenv("LONG_TESTS") ? 8 : 3);
    for (const std::string& flash : watch.flashes) ADD_FAILURE() << flash;
}

} // namespace Dunmere
