/*
 * Exports small values as JSON into a test folder and compares the written bytes with the expected
 * text. One test exports directly under three sets of options, the other through background jobs
 * that a step of the app completes. A failed write surfaces as std::runtime_error, at once from
 * the direct call and from result() for a job.
 */
#include "client/devtools/data_tools/json_export.h"
#include "engine/content/files.h"
#include "support/test_app.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>

namespace Kesmar::IO {
namespace {

struct ExportedNote {
    std::string text = "é😀\x1f\"\\";
    std::vector<float> sizes = {0.1f, -2};
    // The largest 64-bit value, which a detour through a double would round up to
    // 18446744073709551616.
    std::uint64_t id = 18446744073709551615u;
};
BOOST_DESCRIBE_STRUCT(ExportedNote, (), (text, sizes, id))

TEST(JsonExport, WritesWhatItsOptionsSay) {
    const std::pair<JsonExportOptions, std::string> cases[] = {
        {{}, R"({"text":"\u00e9\ud83d\ude00\u001f\"\\","sizes":[0.1,-2],"id":18446744073709551615})"},
        {{.useExtendedNonEscapedRanges = true},
         R"({"text":"é😀\u001f\"\\","sizes":[0.1,-2],"id":18446744073709551615})"},
        {{.prettyPrint = true, .sortKeys = true, .useExtendedNonEscapedRanges = true},
         "{\n  \"id\": 18446744073709551615,\n  \"sizes\": [0.1, -2],\n  \"text\": \"é😀\\u001f\\\"\\\\\"\n}\n"}};
    const TestFolder folder;
    for (const auto& [options, expected] : cases) {
        JsonExport::Export(ExportedNote(), folder.path() + "/note.json", options);
        EXPECT_EQ(Engine::Files::read(folder.path() + "/note.json"), expected);
    }
    // note.json is a file by now, so nothing can be created below it.
    EXPECT_THROW(JsonExport::Export(ExportedNote(), folder.path() + "/note.json/below"), std::runtime_error);
}

TEST(JsonExport, InTheBackgroundWritesTheValueAsItWas) {
    const TestFolder folder;
    Engine::TestApp app;
    std::vector<int> numbers = {1, 2};
    const auto work = JsonExport::ExportAsync(numbers, folder.path() + "/numbers.json");
    const auto failing = JsonExport::ExportAsync(numbers, "/proc/numbers.json");
    // Cleared before the step, so a job that still read the caller's vector could write an empty
    // list.
    numbers.clear();
    app.step();
    ASSERT_TRUE(work->isDone() && failing->isDone());
    EXPECT_EQ(Engine::Files::read(folder.path() + "/numbers.json"), "[1,2]");
    EXPECT_THROW(failing->result(), std::runtime_error);
}

} // namespace
} // namespace Kesmar::IO
