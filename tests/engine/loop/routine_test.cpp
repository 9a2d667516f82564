/*
 * Checks when coroutines on a component run, wait and end, by letting them write to one string of
 * their host. A routine runs up to its first co_yield as soon as it is started, and app.step()
 * takes it on from there. The host adds a dot in its late update, so the place of a letter between
 * the dots shows the frame it was written in. frames() runs the frames and then takes the string
 * away, including what was written before them.
 */
#include "engine/loop/background.h"
#include "engine/loop/routine.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Says when its scope ends.
struct Guard {
    // Refers to the host's string, so the host's memory must outlast the routine.
    std::string& told;
    const char* text;
    ~Guard() { told += text; }
};

class Host : public Component {
public:
    std::string told;

    Routine countFrames(int count) {
        const Guard guard{told, "]"};
        told += "[";
        for (int i = 0; i < count; ++i) {
            co_yield NextFrame();
            told += std::to_string(i);
        }
    }
    Routine inner(bool fails) {
        co_yield NextFrame();
        told += "i";
        if (fails) throw std::runtime_error("inner");
    }
    Routine outer(bool fails, bool apart) {
        try {
            // Yielding inner directly goes on in the frame in which it ends (io.), while waiting
            // for one that was started apart costs another frame (i.o.).
            if (apart) {
                co_yield Engine::start(this, inner(fails));
            } else {
                co_yield inner(fails);
            }
            told += "o";
        } catch (const std::runtime_error& thrown) {
            told += thrown.what();
        }
    }
    Routine waits() {
        const Ref<SceneObject> other = make("other");
        co_yield Seconds(0.5);
        told += "s";
        co_yield RealSeconds(0.5);
        told += "r";
        destroy(other, 0.5f);
        co_yield Until([other] { return !other; });
        told += "u";
        co_yield Until([] { return true; }); // costs no frame
        co_yield Seconds(0);                 // costs one
        told += "f";
        co_yield Background::run([] { return 3; });
        told += "b";
    }
    Routine untilTheEnd() {
        co_yield EndOfFrame();
        told += "e";
        co_yield EndOfFrame();
        told += "E";
    }
    // Switching off its own object does not cut the routine short: it runs on to the next co_yield
    // and is destroyed there.
    Routine switchesOff() {
        const Guard guard{told, "]"};
        object()->setActive(false);
        told += "on";
        co_yield NextFrame();
        told += "never";
    }
    Routine endsItsHost() {
        co_yield NextFrame();
        destroyNow(object());
        told += "kept"; // the memory is still there
    }
    void lateUpdate() override { told += "."; }
};

class Routines : public ::testing::Test {
protected:
    TestApp app;
    Ref<Host> host = make("host")->add<Host>();
    std::string frames(int count) {
        for (int i = 0; i < count; ++i) app.step();
        return std::exchange(host->told, "");
    }
};

} // namespace

TEST_F(Routines, MakeOneStepAFrame) {
    const Routine routine = start(host, host->countFrames(2));
    EXPECT_EQ(host->told, "[");
    EXPECT_TRUE(routine);
    EXPECT_EQ(frames(3), "[0.1]..");
    EXPECT_FALSE(routine);
}

TEST_F(Routines, WaitForOthersAndGetTheirExceptions) {
    start(host, host->outer(false, false));
    EXPECT_EQ(frames(2), "io..");
    start(host, host->outer(false, true));
    EXPECT_EQ(frames(3), "i.o..");
    start(host, host->outer(true, false));
    EXPECT_EQ(frames(2), "iinner..");
    start(host, host->outer(true, true));
    EXPECT_EQ(frames(3), "i.inner..");
    // With nobody waiting for it, the exception ends up in the log.
    start(host, host->inner(true));
    EXPECT_EQ(frames(2), "i..");
    EXPECT_TRUE(app.log().has(Log::Exception, "inner"));
}

TEST_F(Routines, WaitForTimeConditionsAndWork) {
    start(host, host->waits());
    app.run(0.45f);
    EXPECT_EQ(host->told.find('s'), host->told.npos);
    // At double scale the 0.05 game seconds left before s take 0.025 real ones, and r comes 0.5
    // real seconds after that, at about 0.98. The delay of destroy counts game time, so u follows
    // 0.25 real seconds later, at about 1.23, between the checks at 1.05 and 1.3.
    Time::setScale(2);
    app.run(0.6f);
    EXPECT_NE(host->told.find('r'), host->told.npos);
    EXPECT_EQ(host->told.find('u'), host->told.npos);
    app.run(0.25f);
    host->told.erase(0, host->told.find('u'));
    EXPECT_EQ(host->told.substr(0, 5), "u.f.b");
}

TEST_F(Routines, CanWaitForTheEndOfTheFrame) {
    start(host, host->untilTheEnd());
    EXPECT_EQ(frames(3), ".e.E.");
}

TEST_F(Routines, EndWithTheirObject) {
    start(host, host->switchesOff());
    EXPECT_EQ(host->told, "on]");
    host->object()->setActive(true);
    EXPECT_EQ(frames(2), "on]..");

    const Routine disabled = start(host, host->countFrames(9));
    host->setEnabled(false);
    // No dots: a disabled host has no late update, but its routines go on.
    EXPECT_EQ(frames(2), "[01");
    host->object()->setActive(false); // even if it comes back at once
    host->object()->setActive(true);
    EXPECT_EQ(frames(1), "]");
    EXPECT_FALSE(disabled);

    host->object()->setActive(false);
    EXPECT_FALSE(start(host, host->countFrames(1)));
    EXPECT_TRUE(app.log().has(Log::Error, "inactive"));

    host->object()->setActive(true);
    host->told.clear();
    const KeepAlive<Host> kept = host;
    start(host, host->endsItsHost());
    app.step();
    EXPECT_EQ(kept->told, "kept");
}

TEST_F(Routines, CanBeStoppedAndCleanUp) {
    const Routine routine = start(host, host->countFrames(5));
    app.step();
    routine.stop();
    EXPECT_EQ(frames(1), "[0.].");
    start(host, host->countFrames(5));
    stopRoutines(host);
    EXPECT_EQ(frames(1), "[].");
}
