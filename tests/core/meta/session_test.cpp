#include "core/meta/game_version.h"
#include "core/meta/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(GameVersion, IsReadAndComparedByNumber) {
    const struct {
        const char* text;
        const char* read; // empty: fails
    } cases[] = {{"1.12.7", "1.12.7"}, {"1.12.7b", "1.12.7"}, {"01.2.3.4", "1.2.3"}, {"2.0", ""},
                 {"1.2.b", ""},        {"1.2.", ""},          {"a.2.3", ""},         {"", ""}};
    for (const auto& test : cases) {
        SCOPED_TRACE(test.text);
        if (*test.read) {
            EXPECT_EQ(GameVersion(test.text).ToString(), test.read);
        } else {
            EXPECT_THROW(GameVersion(test.text), Exception);
        }
    }
    EXPECT_LT(GameVersion("1.4.0"), GameVersion("1.10.0"));
    EXPECT_LT(GameVersion("1.10.9"), GameVersion("2.0.0"));
}

} // namespace
} // namespace Core::GameShared
