/*
 * Logs from the main thread, from a listener and from background work, and compares what one
 * listener heard, each line written as the number of its type and its text.
 */
#include "engine/log/log.h"
#include "engine/loop/background.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Logging, ReachesListenersOnTheMainThreadOnly) {
    TestApp app;
    std::string told;
    const Log::Listener listener = [&](const Log::Line& line) {
        told += std::to_string(line.type) + std::string(line.text) + " ";
        // What a listener logs does not come back to it, and what it throws does not stop later
        // lines.
        if (line.text == "a") Log::info("from a listener");
        if (line.text == "b") throw std::runtime_error("a listener may fail");
    };
    Log::addListener(listener);
    Log::info("a");
    Log::error("b");
    const auto work = Background::run([] {
        Log::warning("c");
        return 0;
    });
    while (!work->isDone()) app.step();
    app.step();
    Log::setLevel(Log::Error);
    Log::info("dropped");
    Log::warning("dropped");
    guarded([] { throw std::runtime_error("d"); });
    Log::setLevel(Log::Info);
    Log::removeListener(listener);
    Log::info("e");
    EXPECT_EQ(told, "3a 0b 2c 4d ");
    app.log().texts(Log::Error);
    app.log().texts(Log::Exception);
}
