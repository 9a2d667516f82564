/*
 * Checks the JSON form of an input log in both directions. Commands are written by name but may be
 * read by name or number, and each must come back as an object of its own command class. Malformed
 * logs are told apart by the exact message of the error they raise, since each has its own fault.
 */
#include "core/board/config/power_up_config.h"
#include "core/board/runtime/debug_util.h"
#include "core/rules/input_log.h"

#include <gtest/gtest.h>

using namespace Core::GameShared;

namespace {

TEST(InputLog, WritesCommandsByNameAndReadsThemByNameOrNumber) {
    InputLog log;
    log.inputs.Add({std::make_shared<MoveCommand>(1, 2, 1, 3), 0});
    // The command is given only a target cell, and its source is then written as -1, -1.
    log.inputs.Add({std::make_shared<ActivatePowerUpCommand>(PowerUpType::Hammer, 4, 5), 7});
    const std::string text = log.ToJson();
    const std::string inputs =
        R"([{"command":{"command":"Move","fromX":1,"fromY":2,"toX":1,"toY":3},"step":0},)"
        R"({"command":{"command":"ActivatePowerUp","powerUp":"Hammer","fromX":-1,"fromY":-1,"toX":4,"toY":5},"step":7}])";
    // The inputs are the last member of the log. The 9 skips the key with its quotes and colon,
    // and the added brace closes the whole object.
    EXPECT_EQ(text.substr(text.find("\"inputs\":") + 9), inputs + "}");
    // Comparing the text after a round trip covers the members that are not checked one by one.
    EXPECT_EQ(InputLog::FromJson(text).ToJson(), text);

    // The number, the number as a string and the name must all give the same command. The x stands
    // before the command here, so the reader cannot rely on the kind coming first.
    for (const char* kind : {"5", "\"5\"", "\"TriggerTile\""}) {
        const InputLog read = InputLog::FromJson(R"({"sessionConfig":{},"inputs":[{"command":{"x":3,"command":)" +
                                                 std::string(kind) + "}}]}");
        const auto* tap = dynamic_cast<const TriggerTileCommand*>(read.inputs[0].command.get());
        // The cast gives null for any other command class, so the test has to stop here before it
        // reads through the pointer.
        ASSERT_NE(tap, nullptr) << kind;
        EXPECT_EQ(tap->command, GameCommand::TriggerTile);
        EXPECT_EQ(tap->x, 3);
    }
}

TEST(InputLog, RefusesWhatIsNoLog) {
    // Returns the message of the error, or "none" if the text was accepted. An exception of
    // another kind is not caught and fails the test.
    const auto fault = [](const std::string& text) -> std::string {
        try {
            InputLog::FromJson(text);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_EQ(fault(R"({"inputs":[]})"), "The input log has no sessionConfig");
    EXPECT_EQ(fault(R"({"sessionConfig":{}})"), "The input log has no inputs");
    // Inputs that are no list count as an empty list, while missing inputs are an error.
    EXPECT_TRUE(InputLog::FromJson(R"({"sessionConfig":{},"inputs":7})").inputs.IsEmpty());
    EXPECT_EQ(fault(R"({"sessionConfig":{},"inputs":[{"step":3}]})"), "The input log has an input without a command");
    EXPECT_EQ(fault(R"({"sessionConfig":{},"inputs":[{"command":{"command":"Spin"}}]})"),
              "Invalid input command: Spin");
    EXPECT_EQ(fault(R"({"sessionConfig":{},"inputs":[{"command":{"command":77}}]})"), "Invalid input command: 77");
    // Only the first 25 characters are compared, which is the fixed start of the message; the
    // details after it are left open.
    EXPECT_EQ(fault(R"({"sessionConfig":{},"inputs":[],"levelConfig":{"width":9,"height":65}})").substr(0, 25),
              "Invalid level structure: ");
    // One byte over the limit. The text is nothing but spaces, so the size has to be checked
    // before parsing for this message to appear.
    EXPECT_EQ(fault(std::string((16 << 20) + 1, ' ')), "The input log is larger than 16 MB");
}

} // namespace
