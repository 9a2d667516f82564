/*
 * Runs two timed waits in one routine and records the values they hand to their action, one rising
 * from 0 to 1 and one falling through a curve.
 */
#include "client/framework/tasks/wait_until_time.h"
#include "engine/loop/routine.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {
class Fader : public Component {
public:
    std::string told;
    IWaitUntilTime::Action tell() {
        return [this](float value) { told += std::to_string(int(value * 100)) + " "; };
    }
    Routine fade() {
        co_yield WaitUntilTime0_1(0.5f, tell());
        told += "| ";
        const Curve twice{{0, 0}, {1, 2}};
        co_yield WaitUntilTime1_0(0.5f, twice, tell());
    }
};
} // namespace

TEST(TimedWaits, TellTheFirstValueBeyondTheirEnd) {
    TestApp app;
    const auto fader = make("fader")->add<Fader>();
    app.step(0.125f);
    start(fader, fader->fade());
    for (int i = 0; i < 9; ++i) app.step(0.125f);
    // Each frame is a quarter of 0.5 s. The rise is not clamped and ends with 125. The fall goes
    // through 0.75, 0.5, 0.25, 0 and below; the curve eases, so 0.75 gives 1.6875, cut to 168, and
    // it stays 0 before its start.
    EXPECT_EQ(fader->told, "25 50 75 100 125 | 168 100 31 0 0 ");
    EXPECT_THROW(WaitUntilTime0_1(nullptr), std::invalid_argument);
}
