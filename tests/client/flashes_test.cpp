/*
 * Plays lessons and first levels while a FlashWatch collects what flashes on the screen, and
 * reports each flash as a failure of its own. The watch only sees what happens during its life, so
 * it is made just before the part to be judged.
 */
#include "client/support/career_app.h"
#include "client/support/flash_watch.h"
#include "client/support/newcomer.h"
#include "client/support/pupil.h"
#include "client/world/level_tutorials/ftue.h"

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
        // exchange stores the present trail and returns the last one. A changed trail costs a
        // second of waiting; the next look finds it unchanged and follows it.
        if (std::exchange(m_seen, trail()) == trail()) return Newcomer::follow();
        app().run(1);
    }

private:
    std::string m_seen;
};

} // namespace

TEST(Flashes, AreNotSeenInTheLessonOfATool) {
    CareerApp app;
    app.teachLessons();
    app.standBefore("lessons/sledgehammer");
    tapAt(app, app.openStartPopup(), "Panel/Play");
    ASSERT_TRUE(runUntil(app, FTUE::IsBlocking, 30));
    const FlashWatch watch;
    // Twenty looks at most, so a lesson that hangs ends in a failure below and not in an endless
    // loop.
    for (int look = 0; look < 20 && FTUE::IsBlocking(); ++look) {
        app.run(1);
        followLesson(app);
    }
    EXPECT_FALSE(FTUE::IsBlocking());
    for (const std::string& flash : watch.flashes) ADD_FAILURE() << flash;
}

TEST(Flashes, AreNotSeenByANewPlayer) {
    PatientNewcomer player;
    const FlashWatch watch;
    // The variable only has to be set; its value does not matter.
    player.playToLevel(std::getenv("LONG_TESTS") ? 8 : 3);
    for (const std::string& flash : watch.flashes) ADD_FAILURE() << flash;
}

} // namespace Dunmere
