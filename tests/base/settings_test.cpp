/*
 * Checks where the user's folders lie, how settings are created, completed and refused, and what
 * the disk helpers report. The settings tests work in a TestFolder and look at settings.json
 * there, both through Settings::load and directly on the disk. Secrets are made on the first load
 * and have to stay the same on later ones, even when several loads run at once.
 */
#include "base/disk.h"
#include "base/pack/settings.h"
#include "base/user_folders.h"
#include "support/test_folder.h"

#include <future>
#include <gtest/gtest.h>

using namespace Base;

static int modeOf(const std::string& path) { return int(std::filesystem::status(path).permissions()); }

TEST(UserFolders, FollowTheDesktopUnlessOneIsNamed) {
    // HOME has to be set, as a string cannot be made from null. Of the three variables below only
    // the first names an absolute folder; the empty and the relative one are passed over in favour
    // of the usual places under HOME.
    const std::string home = std::getenv("HOME");
    ::setenv("XDG_CONFIG_HOME", "/etc/mine/", 1);
    ::setenv("XDG_DATA_HOME", "", 1);
    ::setenv("XDG_CACHE_HOME", "not/absolute", 1);
    const UserFolders own = UserFolders::of({});
    EXPECT_EQ(own.config, "/etc/mine/match3");
    EXPECT_EQ(own.data, home + "/.local/share/match3");
    EXPECT_EQ(own.cache, home + "/.cache/match3");

    const UserFolders named = UserFolders::of("here/");
    // A relative name is resolved against the current folder, and the slash at its end is dropped.
    EXPECT_EQ(named.data, std::filesystem::current_path() / "here");
    EXPECT_TRUE(named.config.starts_with(named.data + '/') && named.cache.starts_with(named.data + '/'));
}

TEST(Settings, ProgramsThatStartAtOnceGetTheSameSecrets) {
    const TestFolder folder, elsewhere;
    const std::string config = folder.path() + "/deep/config";
    std::vector<std::future<Settings>> starts;
    // The async policy demands a thread for each load. Without it a load might be put off until
    // get(), and nothing would run at once.
    for (int i = 0; i < 8; ++i) starts.push_back(std::async(std::launch::async, Settings::load, config));
    const Settings later = Settings::load(config), other = Settings::load(elsewhere.path());
    for (auto& start : starts) {
        const Settings settings = start.get();
        // Decrypting with one what another encrypted shows that both hold the same key and vector
        // without comparing them directly.
        EXPECT_EQ(later.saveCipher().decrypt(settings.saveCipher().encrypt("progress")), "progress");
        EXPECT_EQ(settings.development.clientSecret, later.development.clientSecret);
    }
    EXPECT_NE(other.ENCRYPTION_KEY, later.ENCRYPTION_KEY);
    EXPECT_NE(other.development.clientSecret, later.development.clientSecret);
    EXPECT_EQ(later.production.clientSecret, "");
    EXPECT_EQ(modeOf(folder.path() + "/deep"), 0700);
    EXPECT_EQ(modeOf(config + "/settings.json"), 0600);
}

TEST(Settings, GainTheDevelopmentPairAndKeepTheKey) {
    const TestFolder folder;
    const std::string key = Pack::base64(std::string(32, 'k')), vector = Pack::base64(std::string(16, 'v'));
    Disk::write(folder.path() + "/settings.json",
                R"({"ENCRYPTION_KEY": ")" + key + R"(", "ENCRYPTION_IV": ")" + vector + R"("})");
    // The file has a key and a vector but no development secret. The first load adds one of 32
    // characters, and the next must find that same one, so it has been stored.
    const std::string secret = Settings::load(folder.path()).development.clientSecret;
    EXPECT_EQ(secret.size(), 32u);
    EXPECT_EQ(Settings::load(folder.path()).development.clientSecret, secret);
    EXPECT_EQ(Settings::load(folder.path()).ENCRYPTION_KEY, key);
}

TEST(Settings, ThatCannotBeReadAreNeitherReplacedNorQuoted) {
    // An empty file, a null, a text cut off in the middle and sound JSON with an unusable key. The
    // error must name the file but not repeat its content, for which the word "secret" serves as
    // the tracer.
    for (const char* text : {"", "null", R"({"ENCRYPTION_KEY": "secret)", R"({"ENCRYPTION_KEY": "secret"})"}) {
        const TestFolder folder;
        const std::string path = folder.path() + "/settings.json";
        Disk::write(path, text);
        try {
            Settings::load(folder.path());
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find(path), std::string::npos);
            EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
        }
        EXPECT_EQ(Disk::read(path), text);
    }
}

TEST(Disk, AppendsAndTellsMissingFromUnreadable) {
    const TestFolder folder;
    const std::string file = folder.path() + "/log";
    EXPECT_TRUE(Disk::isMissing(file));
    EXPECT_TRUE(Disk::append(file, "one ") && Disk::append(file, "two"));
    EXPECT_EQ(Disk::read(file), "one two");
    // A folder exists but cannot be read as a file: read() gives nothing, and isMissing() still
    // says no.
    EXPECT_FALSE(Disk::read(folder.path()));
    EXPECT_FALSE(Disk::isMissing(folder.path()));
}
