/*
 * Moves the player's save and the list of accounts between memory and encrypted files. A save is
 * first written whole to a temporary file and then renamed, so loading can fall back on that file
 * when the real one is missing or broken. If neither gives a record, a new player is made. File
 * names follow from the current account id, so the id and the record in memory must change
 * together.
 */
#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/platform/device_info.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/story/content/story_manager.h"
#include "engine/app/app.h"
#include "engine/content/files.h"
#include "engine/device/preferences.h"

#include <stdexcept>

namespace Dunmere {

using Engine::Files;
namespace Log = Engine::Log;
using FileStatus = EncryptedFile::Status;

static constexpr std::string_view FILENAME = "/player_{0}.json";
static constexpr std::string_view TEMP_FILENAME = "/temp_{0}.json";
static constexpr std::string_view PLAYERS_FILENAME = "/players.json";

// The id comes from the backend, and must not choose another file.
static std::string PathFor(std::string_view pattern, std::string id) {
    if (id.empty()) id = Player::GUEST_ID;
    // An id that cannot serve as a plain name below the folder is replaced by its hash, which is
    // the same each time, so the account finds its file again.
    if (!Files::below({}, id)) id = Base::Pack::hex(Base::Pack::sha256(id));
    // The 3 is the length of "{0}", which the pattern must contain, or `replace` would throw. The
    // id "abc" gives "/player_abc.json".
    return Kesmar::Platform::DeviceInfo::PersistentDataPath() +
           std::string(pattern).replace(pattern.find("{0}"), 3, id);
}

static std::string PlayersPath() {
    return Kesmar::Platform::DeviceInfo::PersistentDataPath() + std::string(PLAYERS_FILENAME);
}

std::string Player::SavePath() const { return PathFor(FILENAME, m_velcorUserId); }
std::string Player::TempPath() const { return PathFor(TEMP_FILENAME, m_velcorUserId); }

PlayerData& Player::Data() const {
    if (!m_data) throw std::logic_error("No player is loaded");
    return *m_data;
}

// Saving. It needs no other singleton, because at quit they may be gone.

void Player::Save() {
    // There is no record after `DeleteLocalPlayers`, so a save that comes later writes nothing.
    if (!m_data) return;
    if (const BuildInfo* build = BuildInfo::Get()) m_data->version = build->VersionWithoutEnv();
    m_data->saveTime = State().Now();
    // If this fails, the previous save has not been touched. If only the rename fails, the new
    // state still lies in the temporary file.
    if (!EncryptedFile(TempPath()).Write(Base::toJson(*m_data))) return TellSaveFailure();
    Log::info("Saved temp file: " + TempPath());
    if (!Files::rename(TempPath(), SavePath())) return TellSaveFailure();
    m_isSaveFailureTold = false;
    Log::info("Saved: " + SavePath());
}

void Player::TellSaveFailure() {
    Log::error("Failed to write save file: " + SavePath());
    // The flag is set in the same step as it is read, so a row of failures shows one popup. While
    // the app quits, the flag is not touched.
    if (Engine::App::isQuitting() || std::exchange(m_isSaveFailureTold, true)) return;
    Kesmar::UI::PopupHost::Show<MessagePopup>("MESSAGES/saveErrorTitle", "MESSAGES/saveErrorMessage");
}

// Loading

bool Player::LoadLastPlayer() {
    const std::vector<PlayerListItem> players = LoadPlayers();
    Load(players.empty() ? GUEST_ID : players.front().id);
    return !players.empty();
}

void Player::Load(const std::string& id) {
    if (m_data && id == m_velcorUserId) return;
    // Must run before the id changes, because `SavePath` and `TempPath` are derived from it.
    Save();
    m_velcorUserId = id;
    m_data = nullptr; // whatever happens now, the old record must not be saved under the new id
    m_metaGame = nullptr;
    m_storyManager->ActiveTutorialTrigger.reset();
    Log::info("Loading user: " + SaveFileUserId());

    const EncryptedFile::Result result = LoadSaveOrTempFile();
    // Has to be worked out before `Reset`, which fills `m_data` again. A guest without a save is
    // simply new and does not count.
    m_playerLoadCausedReset = !m_data && SaveFileUserId() != GUEST_ID;
    if (m_data) {
        Log::info("Loaded: " + SavePath());
        Signals::Fire<GameEvents::LocalSaveLoaded>();
        return InitLoadedPlayer();
    }
    // A `Null` result matches none of these branches, so it is not logged, but it leads to a new
    // player like the others.
    if (result.status == FileStatus::Missing) {
        Log::info("Creating new save file");
    } else if (result.status == FileStatus::CipherError) {
        Log::info("Cryptographic exception, creating new save file");
    } else if (result.status != FileStatus::Null) {
        Log::error("Failed to load save file: " + result.reason);
    }
    EncryptedFile(TempPath()).SetAside(); // tried or not, the next save would write over it
    Reset();
}

EncryptedFile::Result Player::LoadSaveOrTempFile() {
    const EncryptedFile::Result result = LoadSaveFile(SavePath());
    if (result.status == FileStatus::Read || result.status == FileStatus::Null) return result;
    // What could not be read is moved out of the way, so that the next save does not write over
    // it.
    EncryptedFile(SavePath()).SetAside();
    // A stop between writing and renaming can leave no save but a complete temporary file. Other
    // failures, such as `CipherError`, do not lead to the temporary file, and their own result is
    // returned.
    const bool mayBeInterrupted = result.status == FileStatus::Missing || result.status == FileStatus::BadJson;
    return mayBeInterrupted && Files::exists(TempPath()) ? LoadSaveFile(TempPath()) : result;
}

EncryptedFile::Result Player::LoadSaveFile(const std::string& path) {
    return EncryptedFile(path).Read([this](Base::JsonView json) {
        auto data = std::make_shared<PlayerData>();
        Base::read(*data, json);
        // `State` dereferences this pointer unchecked, so a save without it gets a fresh state.
        if (!data->metaGameState) data->metaGameState = std::make_shared<OfflineMetaGameState>();
        // Assigned last, so a read that breaks off midway leaves `m_data` empty and `Load` sees
        // the failure.
        m_data = std::move(data);
    });
}

void Player::Reset() {
    // The old meta game was built on the record that is replaced next, so it goes first.
    m_metaGame = nullptr;
    m_data = std::make_shared<PlayerData>();
    m_data->metaGameState = std::make_shared<OfflineMetaGameState>();
    InitLoadedPlayer();
    Signals::Fire<GameEvents::LocalSaveLoaded>();
}

// The list of accounts

std::vector<Player::PlayerListItem> Player::LoadPlayers() {
    const EncryptedFile file(PlayersPath());
    std::vector<PlayerListItem> players;
    const EncryptedFile::Result result = file.Read([&](Base::JsonView json) { Base::read(players, json); });
    if (result.status == FileStatus::Read || result.status == FileStatus::Null) return players;
    if (result.status == FileStatus::BadJson) Log::error("Failed to load the list of players: " + result.reason);
    file.SetAside();
    // Not `players`, which a read that failed midway may have filled in part.
    return {};
}

void Player::SavePlayers(const std::vector<PlayerListItem>& players) {
    if (EncryptedFile(PlayersPath()).Write(Base::toJson(players))) return;
    Log::error("Failed to write the list of players: " + PlayersPath());
}

// Deleting

void Player::DeleteLocalPlayers() {
    // Dropped first, so that a later `Save` cannot bring a deleted file back.
    m_data = nullptr;
    // The list names the saves to delete, so it must be read before its own file is removed below.
    // The guest's save is removed separately, as the list need not name it.
    for (const PlayerListItem& player : LoadPlayers()) Files::remove(PathFor(FILENAME, player.id));
    Files::remove(PathFor(FILENAME, GUEST_ID));
    Files::remove(PlayersPath());
    Engine::Preferences::removeAll();
    Engine::Preferences::save();
}

void Player::DeleteLocalSave() {
    // A failure here is logged and does not keep the preferences from being removed.
    if (!Engine::Folders::emptyWritable()) Log::error("Some of the local data cannot be deleted");
    Engine::Preferences::removeAll();
}

} // namespace Dunmere
