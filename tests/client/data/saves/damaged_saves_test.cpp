// Whatever happens to the game or to its files, the next start works. LONG_TESTS=1 tries much more.
#include "client/data/player.h"
#include "client/online/startup/player_login_system.h"
#include "client/support/career_app.h"
#include "client/support/text_level.h"
#include "engine/content/files.h"
#include "engine/device/preferences.h"
#include "support/test_folder.h"

#include <csignal>
#include <gtest/gtest.h>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

using namespace Dunmere;
using Engine::Files;

namespace {

const bool damagesMuch = std::getenv("LONG_TESTS");

[[noreturn]] void earnAndSaveForEver(const std::string& folder, int reports) {
    try {
        LevelApp app({.data = folder});
        for (;;) {
            const std::int64_t coins = WorldApp::held("Coins") + 1;
            WorldApp::hold("Coins", coins);
            Player::Instance()->Login("a", true);
            Player::Instance()->Save();
            if (::write(reports, &coins, sizeof coins) < 0) break;
        }
    } catch (const std::exception&) {
    }
    ::_exit(1);
}

// Mostly one value becomes another, so that the text still parses.
std::string mutated(std::string text, std::mt19937& random) {
    const char* const values[] = {"null",
                                  "0",
                                  "-1",
                                  "7",
                                  "300",
                                  "2147483647",
                                  "-2147483648",
                                  "9223372036854775807",
                                  "\"\"",
                                  "[]",
                                  "{}",
                                  "[null]",
                                  "true",
                                  "\"x\"",
                                  "\"9999-12-31T23:59:59Z\""};
    const std::size_t at = random() % text.size();
    const std::size_t begin = text.find("\":", at), end = text.find_first_of(",}", begin);
    const unsigned kind = random() % 10;
    if (kind == 0) return text.substr(0, at + 1);
    if (kind == 1 || end == text.npos) return text.replace(at, 1, 1, char(random()));
    if (text[begin + 2] == '{' || text[begin + 2] == '[') return mutated(text, random);
    return text.replace(begin + 2, end - begin - 2, values[random() % std::size(values)]);
}

} // namespace

TEST(DamagedSaves, AGameThatIsKilledLosesNothingThatItHasSaved) {
    const TestFolder folder;
    {
        LevelApp app({.data = folder.path()});
        Player::SavePlayers({{.id = "older", .refreshToken = "token"}});
        Player::Instance()->Login("a", false);
    }
    std::mt19937 random(1);
    for (int round = 0; round < (damagesMuch ? 200 : 4); ++round) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        const pid_t child = ::fork();
        ASSERT_GE(child, 0);
        if (child == 0) earnAndSaveForEver(folder.path(), reports[1]);
        ::close(reports[1]);
        std::int64_t reported = -1;
        const bool hasSaved = ::read(reports[0], &reported, sizeof reported) > 0;
        ::usleep(unsigned(random() % 20'000));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        while (::read(reports[0], &reported, sizeof reported) > 0) {
        }
        ::close(reports[0]);
        ASSERT_TRUE(hasSaved);

        LevelApp app({.data = folder.path()}); // the lock has gone with the child
        EXPECT_GE(WorldApp::held("Coins"), reported);
        EXPECT_FALSE(Player::Instance()->PlayerLoadCausedReset());
        const auto players = Player::LoadPlayers();
        ASSERT_EQ(players.size(), 2u);
        EXPECT_EQ(players[1].refreshToken, "token");
    }
}

TEST(DamagedSaves, StillLeadIntoALevel) {
    const TestFolder folder;
    const std::string savePath = folder.path() + "/persistent/player_guest.json";
    const std::string preferencesPath = folder.path() + "/preferences.json";
    std::optional<Base::Pack::Aes256> cipher;
    {
        CareerApp app(GameOptions{.data = folder.path()});
        app.untilLevel();
        app.win();
        Engine::Preferences::set("RewardLeadIndex", 2);
        cipher = EncryptedFile::CreateRijndael();
    }
    const std::string save = cipher->decrypt(*Files::read(savePath)), preferences = *Files::read(preferencesPath);

    for (unsigned seed = 0; seed < (damagesMuch ? 600 : 8) && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::mt19937 random(seed);
        std::string text = save;
        const std::size_t state = seed % 2 ? save.find("\"metaGameState\"") : 0; // which is read most closely
        const std::size_t length = seed % 2 ? save.find("\"clientOperations\"") - state : save.size();
        text.replace(state, length, mutated(save.substr(state, length), random));
        Files::write(savePath, seed % 8 == 6 ? mutated(cipher->encrypt(save), random) : cipher->encrypt(text));
        Files::write(preferencesPath, mutated(preferences, random));

        LevelApp app({.data = folder.path(), .waitsForLogin = false});
        app.load("Splash");
        app.run(2);
        // The save of a newer game is not touched: that asks for an update.
        if (!app.log().has(Engine::Log::Error, "Old client version")) {
            ASSERT_TRUE(PlayerLoginSystem::HasFinished());
            app.open(textLevel({"RGBP", "GRRO", "BPOG"}), 1);
            app.untilTurn();
        }
        app.quit();
        for (const auto type : {Engine::Log::Error, Engine::Log::Exception}) app.log().texts(type);
    }
}
