/*
 * Writes a gameConfig.json for each case and checks the version name and the cheats switch that
 * come out of it. BuildInfo is read once per app, so each case starts a TestApp of its own.
 */
#include "client/framework/platform/build_info.h"
#include "client/framework/platform/kesmar_config.h"
#include "engine/content/files.h"
#include "support/test_app.h"

#include <filesystem>
#include <gtest/gtest.h>

TEST(BuildSettings, NameTheVersionByEnvironmentAndTools) {
    // Version and revision are joined by a point, then come a letter for the environment and a c
    // for cheats. Production has its p only together with cheats; Local and Offline have no
    // letter.
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"Staging", true, "1.4.210sc"},    {"Development", false, "1.4.210d"}, {"Production", false, "1.4.210"},
        {"Production", true, "1.4.210pc"}, {"Local", true, "1.4.210c"},        {"Offline", true, "1.4.210c"},
    };
    const std::string content = std::filesystem::temp_directory_path() / "build-settings-test";
    std::filesystem::create_directories(content + "/resources");
    const std::string file = content + "/resources/gameConfig.json";
    for (const auto& [environment, cheats, version] : cases) {
        Engine::TestApp app({.content = content});
        Engine::Files::write(file,
                             std::string(R"({"buildVersion": "1.4", "buildRevision": "210", "serverEnvironment": ")") +
                                 environment + R"(", "cheats": )" + (cheats ? "true}" : "false}"));
        EXPECT_EQ(BuildInfo::Get()->Version(), version);
        EXPECT_EQ(*Kesmar::KesmarConfig::cheats, cheats);
        Engine::Files::remove(file);
        EXPECT_TRUE(BuildInfo::Get()); // read once
    }
    // The loop removed the file, so a new app finds none and Get() gives null.
    Engine::TestApp app({.content = content});
    EXPECT_FALSE(BuildInfo::Get());
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Cannot find gameConfig.json resource"));
    std::filesystem::remove_all(content);
}
