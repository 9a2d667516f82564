/*
 * Checks that JsonProcessor answers in a later frame, in the order of the calls, and drops what is
 * open when it is destroyed.
 */
#include "client/framework/platform/json_processor.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using Kesmar::JsonProcessor;

struct Note {
    std::string text;
    int number = 1;
};
BOOST_DESCRIBE_STRUCT(Note, (), (text, number))

TEST(JsonWorker, CallsBackInTheOrderOfTheCalls) {
    Engine::TestApp app;
    std::string told;
    const auto processor = JsonProcessor::Instance();
    const auto read = [&](std::unique_ptr<Note> note) { told += note ? note->text + " " : "none "; };
    processor->Deserialize<Note>(R"({"text": "a"})", read);
    // Broken JSON, a wrong type and a plain null all give a null pointer, and the jobs behind them
    // still run.
    processor->Deserialize<Note>(R"({"text": )", read);
    processor->Deserialize<Note>(R"({"number": "much"})", read);
    processor->Deserialize<Note>("null", read);
    processor->Serialize<Note>(nullptr, [&](std::optional<std::string> json) { told += *json + " "; });
    processor->Serialize<Note>(std::make_shared<Note>(Note{"b", 2}), [&](std::optional<std::string> json) {
        told += *json + " ";
        // Queued from within a callback, so it is answered in the next step, not in this one.
        processor->Deserialize<Note>(R"({"text": "later"})", read);
    });
    EXPECT_EQ(told, "");
    app.step();
    EXPECT_EQ(told, R"(a none none none null {"text":"b","number":2} )");
    app.step();
    EXPECT_TRUE(told.ends_with("later "));
}

TEST(JsonWorker, LeavesNothingBehindWhenItEnds) {
    Engine::TestApp app;
    // Twenty texts of 4 MiB each give it plenty of work still open when it is destroyed.
    const std::string large = "{\"text\": \"" + std::string(1 << 22, 'x') + "\"}";
    for (int i = 0; i < 20; ++i) {
        JsonProcessor::Instance()->Deserialize<Note>(large, [](auto) { ADD_FAILURE() << "It has ended"; });
    }
    Engine::destroyNow(JsonProcessor::Instance()->object());
    // Instance() does not make a new one after that.
    EXPECT_FALSE(JsonProcessor::Instance());
    app.step();
}
