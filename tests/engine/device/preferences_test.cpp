/*
 * Starts the app three times on one data folder: values set in the first run are read in the
 * second, and a damaged file gives the third empty preferences and one logged exception. The
 * closing brace of each block ends a run, so the blocks must stay in order.
 */
#include "engine/content/files.h"
#include "engine/device/preferences.h"
#include "support/test_app.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

TEST(PreferencesTest, SurviveRuns) {
    const std::string folder = std::filesystem::temp_directory_path() / "preferences-test";
    // Leftovers of an aborted run would defeat the check of the default below.
    std::filesystem::remove_all(folder);
    {
        TestApp app{{.data = folder}};
        EXPECT_EQ(Preferences::number("index", 4), 4);
        Preferences::set("index", -3);
        Preferences::set("table", R"({"a": "ä"})");
        Preferences::set("both", 1);
        Preferences::set("both", "text"); // one kind at a time
        Preferences::set("gone", 1);
        Preferences::remove("gone");
    } // saved at the end
    {
        TestApp app{{.data = folder}};
        EXPECT_EQ(Preferences::number("index"), -3);
        EXPECT_EQ(Preferences::text("table"), R"({"a": "ä"})");
        EXPECT_EQ(Preferences::number("both", 7), 7);
        EXPECT_EQ(Preferences::text("both"), "text");
        EXPECT_FALSE(Preferences::has("gone"));
        Preferences::removeAll();
        Preferences::save();
        EXPECT_FALSE(Preferences::has("index"));
        // Written after the save, and the end of this run must leave it alone, or the third run
        // would find no damage.
        Files::write(Folders::data() + "/preferences.json", "{damaged");
    }
    {
        TestApp app{{.data = folder}};
        EXPECT_FALSE(Preferences::has("index"));
        EXPECT_EQ(app.log().texts(Log::Exception).size(), 1u);
    }
    std::filesystem::remove_all(folder);
}
