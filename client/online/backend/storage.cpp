/*
 * Keeps each key as an encrypted file of that name in one folder under the game's data; a failed
 * write is logged and not reported to the caller.
 */
#include "client/online/backend/storage.h"

#include "client/data/saves/game_settings.h"
#include "engine/content/files.h"
#include "engine/log/log.h"

namespace Velcor {

static std::string StorageFolder() { return Engine::Folders::data() + "/backend"; }
static Base::Pack::Aes256 StorageCipher() { return Dunmere::GameSettings().saveCipher(); }

std::string Storage::Read(const char* key) {
    const auto bytes = Engine::Files::read(StorageFolder() + "/" + key);
    try {
        // A missing file gives empty text without a warning; one that cannot be decrypted gives
        // the same, with a warning.
        return bytes ? StorageCipher().decrypt(*bytes) : "";
    } catch (const Base::Pack::Error& error) {
        Engine::Log::warning(std::string(key) + ": " + error.what());
        return "";
    }
}

void Storage::Write(const char* key, std::string_view text) {
    // The folder has to exist before the first file can be written into it.
    Engine::Files::makeFolders(StorageFolder());
    if (!Engine::Files::write(StorageFolder() + "/" + key, StorageCipher().encrypt(text))) {
        Engine::Log::warning(std::string(key) + " cannot be stored");
    }
}

void Storage::Remove(const char* key) { Engine::Files::remove(StorageFolder() + "/" + key); }

} // namespace Velcor
