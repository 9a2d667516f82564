/*
 * The save files themselves are tested here: what is read when a file is missing, damaged or half
 * replaced, what is written back, and what deleting removes. Most tests start without waiting for
 * the login, so that files can be laid out first and the loaded record examined before the game
 * reacts to it. A save is encrypted JSON that goes through a temporary file, and one that cannot
 * be read is renamed with a number instead of being overwritten. The helpers build such files,
 * fill a record with values or list the structure of a JSON text.
 */
#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/services/events/single_player_event.h"
#include "client/support/world_app.h"
#include "core/meta/operations/single_player_operations.h"
#include "engine/content/files.h"
#include "engine/device/preferences.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Engine::Files;
using Engine::Folders;

namespace {

using Names = std::vector<std::string>;

std::string persistent(const std::string& name) { return Folders::persistent() + '/' + name; }
// The cipher is created anew for each call, so it follows the settings. A test that calls
// useTestKey has to do so before it encrypts anything.
std::string encrypted(const std::string& text) { return EncryptedFile::CreateRijndael().encrypt(text); }
// The customer id serves as a mark that tells which file a loaded player came from. All other
// members are left out.
std::string saveOf(const std::string& customer) { return encrypted(R"({"customerId": ")" + customer + R"("})"); }

// A test key, so that what does not decrypt does so in every run.
void useTestKey() {
    using Base::Pack::base64;
    // The key has 32 bytes and the initialization vector 16, as AES-256 needs them.
    Files::makeFolders(Folders::config());
    Files::write(Folders::config() + "/settings.json", R"({"ENCRYPTION_KEY": ")" + base64(std::string(32, 'k')) +
                                                           R"(", "ENCRYPTION_IV": ")" + base64(std::string(16, 'v')) +
                                                           R"("})");
}

// Gives every member a value that it does not have at first, and every list an entry.
void fillAll(const Base::Type& type, void* value) {
    // The walk follows the type descriptions, so a new member is covered without a change here.
    // Flags are turned over because they may start as either value, and the text has quotes and a
    // letter outside ASCII to test the escaping. A type that contains itself through a list or a
    // holder would never come to an end.
    switch (type.kind) {
    case Base::Kind::Flag:
        *static_cast<bool*>(value) = !*static_cast<bool*>(value);
        break;
    case Base::Kind::Text:
        *static_cast<std::string*>(value) = "ä \"text\"";
        break;
    case Base::Kind::Record:
        // Fields are found by their offset from the start of the record, so the value has to be
        // exactly of the type described.
        for (const auto& field : type.record().fields()) fillAll(*field.type, static_cast<char*>(value) + field.offset);
        break;
    case Base::Kind::List:
        type.list->add(value, [&](void* entry) { fillAll(*type.list->element, entry); });
        break;
    case Base::Kind::Map:
        // The key is filled before the entry, and one entry is added per map.
        type.map->add(
            value, [&](void* key) { fillAll(*type.map->key, key); },
            [&](void* entry) { fillAll(*type.map->value, entry); });
        break;
    case Base::Kind::Holder:
        // A holder may allow several classes. Only the first is made, so others have to be added
        // by the test itself.
        fillAll(*type.holder->classes[0], type.holder->make(value, 0));
        break;
    case Base::Kind::Custom:
        // Custom types are told apart by the address of their description. One that is not named
        // here keeps its first value and is not really tested.
        if (&type == &Base::typeOf<Base::Date>) *static_cast<Base::Date*>(value) = Base::Epoch + 7 * Base::Day;
        if (&type == &Base::typeOf<Base::TimeSpan>) *static_cast<Base::TimeSpan*>(value) = Base::TimeSpan(-7);
        break;
    default:
        // All other kinds accept the number 2, which is read just as it would be from a save.
        Base::read(type, value, Base::JsonDocument("2").root());
    }
}

// Paths are collected in the order of the text, each parent before its children. Values are left
// out, so two saves compare equal when names, nesting and order agree.
void collectPaths(Base::JsonView json, Names& paths) {
    paths.push_back(json.path());
    for (const Base::JsonView inner : json) collectPaths(inner, paths);
}

} // namespace

TEST(SaveFiles, WhateverLiesThereGivesAPlayerAndIsNotLost) {
    LevelApp app({.waitsForLogin = false});
    useTestKey();
    // These two words stand for no file at all and for a folder in place of the file.
    const std::string none = "none", folder = "folder";
    // The last text is cut off inside a string: it can be decrypted but not parsed. Its "token"
    // must not turn up in the log later.
    const std::string good = saveOf("save"), temp = saveOf("temp"), badJson = encrypted(R"({"customerId": "token)");
    const std::string wrongKey = Base::Pack::Aes256(std::string(32, 'x'), std::string(16, 'v')).encrypt("{}");
    const char *cipher = "Cryptographic exception, creating new save file", *failed = "Failed to load save file: ";
    // Each row gives the save, the temporary file, the customer expected, the line in the log and
    // what is set aside. A good save wins over the temporary file, which is used when the save is
    // missing or cannot be parsed. When the save cannot be decrypted, the temporary file is not
    // tried, and both are kept. An empty customer means a new player.
    const struct {
        std::string save, temp, customer;
        const char* line;
        Names keptAside;
    } cases[] = {
        {none, none, "", "Creating new save file", {}},
        {good, none, "save", "Loaded: ", {}},
        {good, temp, "save", "Loaded: ", {}},
        {none, temp, "temp", "Loaded: ", {}},
        {badJson, temp, "temp", "Loaded: ", {badJson}},
        {good.substr(0, 20), none, "", cipher, {good.substr(0, 20)}},
        {"", none, "", cipher, {""}},
        {wrongKey, temp, "", cipher, {wrongKey, temp}},
        {none, wrongKey, "", cipher, {wrongKey}},
        {badJson, none, "", failed, {badJson}},
        {encrypted(R"({"localData": {"gameState": "token"}})"), badJson, "", failed, {"?", badJson}},
        {folder, none, "", failed, {folder}},
        {encrypted("null"), none, "", nullptr, {}},
        {encrypted("\xef\xbb\xbf"
                   R"({"customerId": "save"})"),
         none,
         "save",
         "Loaded: ",
         {}},
    };
    const auto player = Player::Instance();
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        // The guest is loaded before the folder is emptied, so that "a" is not the current player
        // and nothing written on leaving it remains.
        player->LoadGuest();
        Folders::emptyWritable();
        if (test.save == folder) Files::makeFolders(persistent("player_a.json"));
        // An empty text still creates a file here, which is another case than no file.
        if (test.save != none && test.save != folder) Files::write(persistent("player_a.json"), test.save);
        if (test.temp != none) Files::write(persistent("temp_a.json"), test.temp);
        app.log().clear();

        player->Load("a");
        EXPECT_EQ(player->Data().customerId, test.customer);
        EXPECT_EQ(player->PlayerLoadCausedReset(), test.customer.empty());
        const Names errors = app.log().texts(Engine::Log::Error);
        // A file that cannot be decrypted is reported as information only. One that fails later,
        // in parsing or reading, counts as an error.
        EXPECT_EQ(errors.size(), test.line == failed ? 1u : 0u);
        EXPECT_TRUE(!test.line ||
                    app.log().has(test.line == failed ? Engine::Log::Error : Engine::Log::Info, test.line));
        EXPECT_FALSE(app.log().has(Engine::Log::Error, "token"));

        // Saving has to work again under the same name, even where a folder stood in the way. The
        // temporary file must be gone afterwards.
        player->Save();
        Names left, aside;
        for (const std::string& name : Files::list(Folders::persistent())) {
            if (!name.ends_with(".json.unreadable1"))
                left.push_back(name);
            else
                aside.push_back(Files::read(persistent(name)).value_or(folder));
        }
        EXPECT_EQ(left, (Names{"player_a.json", "player_guest.json"}));
        ASSERT_EQ(aside.size(), test.keptAside.size());
        for (std::size_t i = 0; i < aside.size(); ++i) {
            // The question mark stands for the save of the same row, whose text is built in place
            // and has no name.
            EXPECT_EQ(aside[i], test.keptAside[i] == "?" ? test.save : test.keptAside[i]);
        }
    }
}

TEST(SaveFiles, EachUnreadableListOfAccountsIsKeptUnderANumberOfItsOwn) {
    LevelApp app({.waitsForLogin = false});
    // The first text cannot be decrypted. The second can, but its JSON is cut off, so only that
    // one is logged as an error, without the secret in it.
    for (const std::string& bytes : {std::string("short"), encrypted(R"([{"refreshToken": "secret)")}) {
        Files::write(persistent("players.json"), bytes);
        EXPECT_TRUE(Player::LoadPlayers().empty());
        EXPECT_EQ(app.log().texts(Engine::Log::Error).size(), bytes == "short" ? 0u : 1u);
    }
    EXPECT_FALSE(app.log().has(Engine::Log::Error, "secret"));
    // The second file gets the next number, because taking the first again would destroy what was
    // kept before.
    EXPECT_EQ(Files::list(Folders::persistent()), (Names{"players.json.unreadable1", "players.json.unreadable2"}));
}

TEST(SaveFiles, EveryMemberComesBackButThoseOfTheRun) {
    LevelApp app({.waitsForLogin = false});
    const auto player = Player::Instance();
    fillAll(Base::typeOf<PlayerData>, &player->Data());
    // The fill makes only the first class of operation, so one of another class is added to see
    // that its type comes back too.
    player->Data().clientOperations.operations.push_back(
        std::make_shared<Core::GameShared::SinglePlayerClaimOperation>("event", 2));
    player->Data().runtime.questIntrosShown = {1};
    player->Save();
    PlayerData saved;
    // The copy is needed because loading replaces the contents of the record that Data returns.
    Base::copy(saved, player->Data());
    // If the fill had added nothing, two nearly empty records would compare equal below. This
    // rules that out.
    ASSERT_EQ(saved.localData.highscores.size(), 1u);

    player->Load("other");
    player->LoadGuest();
    // The runtime part is left out of both the save and the comparison, so it is checked
    // separately to be empty.
    EXPECT_EQ(Base::difference(player->Data(), saved), std::nullopt);
    EXPECT_TRUE(player->Data().runtime.questIntrosShown.empty());
}

// The file was written by hand and encrypted with another program. It never changes with the code.
TEST(SaveFiles, AStoredOneIsReadAndWrittenWithTheSameKeys) {
    LevelApp app({.waitsForLogin = false});
    useTestKey();
    const std::string stored = Files::read("tests/client/data/saves/stored_save.bin").value();
    // The file has to be in place before the player is first asked for, since that loads the
    // guest.
    Files::write(persistent("player_guest.json"), stored);
    const auto player = Player::Instance();
    // This is 2 to the power of 53 plus 1, the first whole number that a double cannot hold.
    // Reading it through one would give a number that ends in 992.
    EXPECT_EQ(player->Data().socialId, 9'007'199'254'740'993);
    EXPECT_EQ(player->LocalData().serverTimeOffset, -2.5 * Base::Second);
    EXPECT_EQ(player->GetPurchaseShopSource("coins_small"), Analytics::ShopOpenSource::OutOfMoves);
    EXPECT_EQ(player->AccountType(), AccountType::Apple);
    EXPECT_EQ(Player::GetProfile()->avatar, 3);

    player->Save();
    const std::string written = EncryptedFile::CreateRijndael().decrypt(*Files::read(player->SavePath()));
    // The text has to begin with the brace itself, with no byte order mark before it.
    EXPECT_EQ(written.front(), '{');
    Names before, after;
    collectPaths(Base::JsonDocument(EncryptedFile::CreateRijndael().decrypt(stored)).root(), before);
    collectPaths(Base::JsonDocument(written).root(), after);
    // Values may change when a save is written again, but a renamed, missing or moved member
    // breaks the format.
    EXPECT_EQ(after, before);

    untilLoggedIn(app);
    EXPECT_EQ(player->CurrentLevelNumber(), 3);
    EXPECT_EQ(WorldApp::held("Coins"), 740);
}

TEST(SaveFiles, NullsAndAnUnknownOperationCostNothingElse) {
    LevelApp app({.waitsForLogin = false});
    // Nulls stand here where a record, a list entry or an operation is expected, and operation 1
    // has a type that the game does not know.
    Files::write(persistent("player_guest.json"), encrypted(R"({
        "debug": null, "localData": {"analytics": null, "oldQuests": [null, "1"]}, "singlePlayerEvents": [null],
        "metaGameState": {"CompletedQuests": [null]},
        "clientOperations": {"index": 3, "operations": [
            {"id": 0, "type": "PlayerStateRequest", "metaVersion": 9}, {"id": 1, "type": "Unheard"}, null,
            {"id": 2, "type": "PlayerStateRequest", "metaVersion": 9}]}})"));
    const PlayerData& data = Player::Instance()->Data();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Saved operation 1 cannot be read"));
    // The unknown operation and the null are dropped. Those with the ids 0 and 2 remain, so
    // position 1 holds id 2, and the login has to cope with that gap.
    ASSERT_EQ(data.clientOperations.operations.size(), 2u);
    EXPECT_EQ(data.clientOperations.operations[1]->id, 2);
    EXPECT_EQ(data.localData.oldQuests, std::set<std::string>{"1"});
    EXPECT_TRUE(data.singlePlayerEvents.empty() && data.metaGameState->CompletedQuests.IsEmpty());
    untilLoggedIn(app);
}

TEST(SaveFiles, OneThatCannotBeWrittenLeavesTheOldOneAndIsToldOnceUntilOneWorks) {
    WorldApp app;
    const auto player = Player::Instance();
    player->Save();
    const auto old = Files::read(player->SavePath());
    // A folder under the temporary name makes each write fail before the real save is touched.
    Files::makeFolders(player->TempPath());
    const int popups = Kesmar::UI::PopupHost::PopupCount();
    // Both changes lead to a failed save, but only the first of them opens a popup.
    for (const int coins : {1, 2}) {
        app.hold("Coins", coins);
        app.run(0.5f);
    }
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to write save file"));
    EXPECT_EQ(Files::read(player->SavePath()), old);
    EXPECT_EQ(Kesmar::UI::PopupHost::PopupCount(), popups + 1);
    EXPECT_EQ(textAt(Kesmar::UI::PopupHost::Get<MessagePopup>(), "Panel/Title"), "Progress not saved");

    // With the way free again, losing the focus saves at once. That success also makes the next
    // failure worth a message, hence the second popup.
    Files::removeFolder(player->TempPath());
    app.focus(false);
    EXPECT_NE(Files::read(player->SavePath()), old);
    Files::makeFolders(player->TempPath());
    player->Save();
    EXPECT_EQ(Kesmar::UI::PopupHost::PopupCount(), popups + 2);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Failed to write save file"));
    // The folder is removed again so that it no longer blocks a save when the app closes.
    Files::removeFolder(player->TempPath());
}

TEST(SaveFiles, DeletingThePlayersLeavesNothingToSaveAtQuit) {
    const TestFolder folder;
    LevelApp app({.data = folder.path()});
    const auto player = Player::Instance();
    player->Save();
    // The login adds a second save and the list of accounts, so there is more than the guest's
    // file to delete.
    player->Login("a", false);
    Engine::Preferences::set("volume", 3);
    player->DeleteLocalPlayers();
    EXPECT_FALSE(Engine::Preferences::has("volume"));
    // Quitting must not write the player who is still in memory, or the deleted save would be
    // back.
    app.quit();
    EXPECT_EQ(Files::list(folder.path() + "/persistent"), Names{});
}

TEST(SaveFiles, DeletingTheLocalSaveSparesTheSettingsAndWhatLinksPointTo) {
    const TestFolder outside;
    LevelApp app;
    Files::write(outside.path() + "/mine", "");
    // The link lies in a folder that gets emptied. It has to go itself, while the file behind it
    // stays.
    std::filesystem::create_directory_symlink(outside.path(), Folders::temporaryCache() + "/link");
    Player::Instance()->Save();
    Player::DeleteLocalSave();
    EXPECT_TRUE(Files::list(Folders::persistent()).empty() && Files::list(Folders::temporaryCache()).empty());
    EXPECT_TRUE(Files::exists(outside.path() + "/mine") && Files::exists(Folders::config() + "/settings.json"));
}

TEST(SaveFiles, OnlyOneGameUsesAFolder) {
    const TestFolder folder;
    LevelApp app({.data = folder.path()});
    try {
        // The first app holds the folder until the end of the test, so this constructor has to
        // throw. The line after it is reached only if it does not.
        Engine::App second({.data = folder.path()});
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "The game is already running.");
    }
    // The failed second start must not have disturbed the first game, which runs on.
    app.run(0.1f);
}
