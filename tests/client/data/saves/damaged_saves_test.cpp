// Whatever happens to the game or to its files, the next start works. LONG_TESTS=1 tries much more.
#include "client/data/player.h"
#include "client/online/startup/player_login_system.h"
#include "client/support/career_app.h"
#include "client/support/text_level.h"
#include "core/meta/meta_game_exception.h"
#include "damage.h"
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

// Only the presence of the variable counts, so LONG_TESTS=0 also turns the long run on.
const bool damagesMuch = std::getenv("LONG_TESTS");

// This runs in a forked child until it is killed. Each round saves first and reports afterwards,
// so every number in the pipe is already on disk. The login rewrites the list of accounts each
// time, which lets the kill hit that file too. The child leaves through _exit so that it never
// returns into the test framework it has inherited.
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

} // namespace

TEST(DamagedSaves, AGameThatIsKilledLosesNothingThatItHasSaved) {
    const TestFolder folder;
    {
        LevelApp app({.data = folder.path()});
        // The older account is there to be lost: after the login of "a" it stands second in the
        // list, and its token is checked after each kill.
        Player::SavePlayers({{.id = "older", .refreshToken = "token"}});
        Player::Instance()->Login("a", false);
    }
    // A fixed seed repeats the same delays, though not the exact place where the kill hits.
    std::mt19937 random(1);
    for (int round = 0; round < (damagesMuch ? 200 : 4); ++round) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        // The parent has no app open at this point, so the child can take the folder for itself.
        const pid_t child = ::fork();
        ASSERT_GE(child, 0);
        if (child == 0) earnAndSaveForEver(folder.path(), reports[1]);
        ::close(reports[1]);
        std::int64_t reported = -1;
        // This blocks until the first report, so the kill comes after at least one complete save.
        // If the child ends early, the pipe closes and the result is 0.
        const bool hasSaved = ::read(reports[0], &reported, sizeof reported) > 0;
        ::usleep(unsigned(random() % 20'000));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // Reading to the end leaves the last report in the variable. The parent has closed its own
        // writing end, or this would never finish.
        while (::read(reports[0], &reported, sizeof reported) > 0) {
        }
        ::close(reports[0]);
        ASSERT_TRUE(hasSaved);

        LevelApp app({.data = folder.path()}); // the lock has gone with the child
        // There may be one coin more than reported, when the kill came between the save and the
        // report.
        EXPECT_GE(WorldApp::held("Coins"), reported);
        EXPECT_FALSE(Player::Instance()->PlayerLoadCausedReset());
        const auto players = Player::LoadPlayers();
        ASSERT_EQ(players.size(), 2u);
        EXPECT_EQ(players[1].refreshToken, "token");
    }
}

TEST(DamagedSaves, ArePlayedOnOrSetAside) {
    CareerApp app;
    app.untilLevel();
    app.win();
    const auto player = Player::Instance();
    const std::string save = Base::toJson(player->Data());
    const Base::Pack::Aes256 cipher = EncryptedFile::CreateRijndael();
    std::mt19937 random = DamageRandom();
    const int count = DamageRounds(60, 5'000);
    int read = 0;
    for (int round = 0; round < count && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // Even rounds load "damaged0" and odd ones "damaged1". With a single id, saving the loaded
        // player could overwrite the damaged file before it is read.
        const std::string id = "damaged" + std::to_string(round % 2); // the other one is loaded now
        // Rounds 0, 8, 16 and so on damage the encrypted bytes. The others damage the text and
        // encrypt it afterwards, so that the damage gets past the decryption to the reading of the
        // members.
        Files::write(Engine::Folders::persistent() + "/player_" + id + ".json",
                     round % 8 ? cipher.encrypt(DamagedJson(save, random))
                               : DamagedBytes(cipher.encrypt(save), random));
        player->Load(id);
        read += !player->PlayerLoadCausedReset();
        try {
            player->LoadMasterConfiguration(player->MasterConfig());
        } catch (const Core::GameShared::MetaGameException& error) {
            // This is the one refusal that is accepted, for damage that makes the save look like
            // that of a newer game.
            EXPECT_STREQ(error.what(), "Old client version");
            continue;
        }
        const std::int64_t coins = app.held("Coins");
        player->GetMetaGame()->GainConsumables("Coins", 1, Core::GameShared::ConsumableGainType::Free);
        EXPECT_GE(app.held("Coins"), coins);
        app.log().clear();
    }
    // If nearly all saves were set aside, the test would show little about playing on. Of 60
    // rounds, more than 15 have to be read.
    EXPECT_GT(read, count / 4);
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
        // The cipher is kept because the save is decrypted and encrypted again while no app is
        // open.
        cipher = EncryptedFile::CreateRijndael();
    }
    const std::string save = cipher->decrypt(*Files::read(savePath)), preferences = *Files::read(preferencesPath);

    for (unsigned seed = 0; seed < (damagesMuch ? 600 : 8) && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        // Each seed has a generator of its own, so a failing one can be repeated without those
        // before it.
        std::mt19937 random(seed);
        std::string text = save;
        // Even seeds damage the whole save. Odd ones damage only the stretch from the game state
        // to the queue, so both keys have to be in the save, in this order.
        const std::size_t state = seed % 2 ? save.find("\"metaGameState\"") : 0; // which is read most closely
        const std::size_t length = seed % 2 ? save.find("\"clientOperations\"") - state : save.size();
        text.replace(state, length, DamagedJson(save.substr(state, length), random));
        // Seeds 6, 14 and so on damage the encrypted bytes of the intact save, and the damaged
        // text is not used.
        Files::write(savePath, seed % 8 == 6 ? DamagedBytes(cipher->encrypt(save), random) : cipher->encrypt(text));
        Files::write(preferencesPath, DamagedJson(preferences, random));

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
        // Which errors appear depends on the damage, so their texts are not compared with
        // anything.
        for (const auto type : {Engine::Log::Error, Engine::Log::Exception}) app.log().texts(type);
    }
}
