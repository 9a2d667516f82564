/*
 * These tests follow the accounts of one data folder through login, switching and restart, and
 * check when a pause or an unfinished login changes the session. The account tests put a number
 * into the player's record and then compare the whole folder as one string, so a record saved too
 * early, too late or under another name shows at once. Their steps build on each other and cannot
 * be reordered. The session tests instead move the clock or run frames and watch the player's meta
 * game and callbacks.
 */
#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/story/content/story_manager.h"
#include "client/support/career_app.h"
#include "engine/content/files.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// Each save with what `markSave` has put into it, then the list of accounts.
std::string onDisk() {
    std::string found;
    for (const std::string& name : Engine::Files::list(Engine::Folders::persistent())) {
        // Temporary files are listed too, so one that a save leaves behind breaks the comparison.
        if (!name.starts_with("player_") && !name.starts_with("temp_")) continue;
        EncryptedFile(Engine::Folders::persistent() + '/' + name).Read([&](Base::JsonView json) {
            found += name + '=' + std::to_string(json["socialId"].integer()) + ' ';
        });
    }
    // A plus marks an account with Facebook, as in "[a][b+]". The last login stands first.
    for (const auto& account : Player::LoadPlayers()) found += '[' + account.id + (account.hasFacebook ? "+]" : "]");
    return found;
}

// This changes only the record in memory. The number reaches a file with the next save, which
// shows which steps save.
void markSave(int mark) { Player::Instance()->Data().socialId = mark; }

} // namespace

TEST(Accounts, FromTheGuestToAnotherAccountAndBack) {
    const TestFolder folder;
    {
        LevelApp app({.data = folder.path()});
        const auto player = Player::Instance();
        markSave(1);
        player->Save();
        EXPECT_EQ(onDisk(), "player_guest.json=1 ");

        markSave(2);
        player->StoryManager().ActiveTutorialTrigger.emplace();
        // The guest becomes "a": the unsaved 2 goes to the new file, while the guest's file keeps
        // its 1.
        player->Login("a", false);
        EXPECT_FALSE(player->LoadPendingPlayer());
        EXPECT_TRUE(player->HasMetaGame());
        EXPECT_EQ(onDisk(), "player_a.json=2 player_guest.json=1 [a]");

        markSave(3);
        // From an account, a login only changes the list at first. LoadPendingPlayer then saves 3
        // for "a" and starts "b" afresh, as it has no file yet.
        player->Login("b", true);
        EXPECT_EQ(onDisk(), "player_a.json=2 player_guest.json=1 [b][a]");
        EXPECT_TRUE(player->StoryManager().ActiveTutorialTrigger);
        EXPECT_TRUE(player->LoadPendingPlayer());
        EXPECT_TRUE(player->PlayerLoadCausedReset());
        EXPECT_FALSE(player->HasMetaGame()); // it would play on a record that nobody saves
        EXPECT_FALSE(player->StoryManager().ActiveTutorialTrigger);
        EXPECT_EQ(onDisk(), "player_a.json=3 player_guest.json=1 [b][a]");

        markSave(4);
        player->Login("a", false); // only a guest is upgraded
        EXPECT_TRUE(player->LoadPendingPlayer());
        EXPECT_FALSE(player->PlayerLoadCausedReset());
        EXPECT_EQ(onDisk(), "player_a.json=3 player_b.json=4 player_guest.json=1 [a][b]");

        Player::SavePlayers({{"a", "", true}, {"b", "", true}});
        player->Data().facebookUserId = "someone";
        Player::DisconnectFacebook();
        EXPECT_EQ(player->AccountType(), AccountType::None);
        EXPECT_TRUE(onDisk().ends_with("[a][b+]"));
    }
    // A new run on the same folder opens the first account in the list, "a", which was left with
    // 3.
    LevelApp app({.data = folder.path()});
    EXPECT_EQ(Player::Instance()->Data().socialId, 3);
}

TEST(Accounts, AnIdCannotChooseTheFile) {
    LevelApp app;
    // Used as a file name, this id would lead out of the folder. The name is made from its hash,
    // and only the list holds the id itself.
    const std::string id = "x/../../settings";
    Player::Instance()->Save();
    Player::Instance()->Login(id, false);
    EXPECT_EQ(onDisk(),
              "player_" + Base::Pack::hex(Base::Pack::sha256(id)) + ".json=0 player_guest.json=0 [" + id + "]");
}

TEST(Sessions, RestartAfterALongPauseOutsideALevel) {
    CareerApp app;
    const auto restartsAfter = [&](double minutes) {
        // A weak pointer does not keep the old meta game alive. After a restart it gives null or
        // another object than the current one.
        const std::weak_ptr<MetaGame> before = Player::Instance()->GetMetaGame();
        app.pause();
        app.passTime(minutes * 60);
        app.pause(false);
        app.run(5);
        EXPECT_FALSE(Player::Instance()->IsRestartingSession());
        return before.lock() != Player::Instance()->GetMetaGame();
    };
    app.run(2);
    app.hold("Coins", 77);
    // The limit lies just above 30 minutes: 1800 seconds keep the session, 1806 end it.
    EXPECT_FALSE(restartsAfter(30));
    EXPECT_TRUE(restartsAfter(30.1));
    EXPECT_EQ(app.held("Coins"), 77);
    EXPECT_EQ(Player::Instance()->LocalData().splashScreenOpened, 1);

    // A clock that was set back gives a negative pause, which is logged but restarts nothing.
    EXPECT_FALSE(restartsAfter(-40));
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "Time has moved backwards"));
    app.untilLevel();
    EXPECT_FALSE(restartsAfter(31));
}

TEST(Sessions, WhoWaitsForTheLoginSeesASpinnerUntilThen) {
    LevelApp app({.waitsForLogin = false});
    int calls = 0;
    Player::Instance()->WaitLogin([&] { ++calls; }, true);
    EXPECT_EQ(calls, 0);
    EXPECT_TRUE(PopupHost::IsOpen<SpinnerPopup>());
    EXPECT_THROW(Player::GetEnergy(), std::logic_error);
    app.run(1);
    EXPECT_EQ(calls, 1);
    // After the login the callback runs within the call, so no frame is needed before the count is
    // 2.
    Player::Instance()->WaitLogin([&] { ++calls; }, true);
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(PopupHost::Empty());
}
