/*
 * Keeps one JSON text encrypted on the disk. Read takes the bytes through decryption and parsing
 * to the caller's callback and turns the failures it knows into a Status, while Write encrypts
 * under the same settings key. SetAside moves the file to a free name beside it.
 */
#include "client/data/saves/encrypted_file.h"

#include "client/data/saves/game_settings.h"
#include "engine/content/files.h"
#include "engine/log/log.h"

namespace Dunmere {

using Engine::Files;

Base::Pack::Aes256 EncryptedFile::CreateRijndael() { return GameSettings().saveCipher(); }

EncryptedFile::Result EncryptedFile::Read(Base::FunctionRef<void(Base::JsonView)> parse) const {
    const Base::Pack::Aes256 cipher = CreateRijndael(); // bad settings are no fault of the file
    const auto bytes = Files::read(m_path);
    // A failed read alone does not tell an absent file from one that is there but cannot be read,
    // so the path is asked about afterwards.
    if (!bytes && Files::isMissing(m_path)) return {Status::Missing};
    if (!bytes) return {Status::Unreadable, "Cannot read " + m_path};
    try {
        const Base::JsonDocument json(cipher.decrypt(*bytes), Base::JsonDocument::NullsInLists::Dropped);
        if (json.root().isNull()) return {Status::Null};
        // A pack or JSON error thrown by the callback becomes a status too; other exceptions pass
        // on to the caller.
        parse(json.root());
        return {Status::Read};
    } catch (const Base::Pack::Error&) {
        return {Status::CipherError};
    } catch (const Base::JsonError& error) {
        return {Status::BadJson, error.withoutQuotation()};
    }
}

bool EncryptedFile::Write(std::string_view json) const { return Files::write(m_path, CreateRijndael().encrypt(json)); }

void EncryptedFile::SetAside() const {
    if (Files::isMissing(m_path)) return;
    std::string name;
    // The empty name forces the first pass, then the loop stops at the first free number: with
    // ".unreadable1" taken, the file becomes ".unreadable2".
    for (int number = 1; name.empty() || Files::exists(name); ++number) {
        name = m_path + ".unreadable" + std::to_string(number);
    }
    if (Files::rename(m_path, name)) {
        Engine::Log::warning("A file that could not be read is kept as " + name);
    } else {
        Engine::Log::error("A file that could not be read cannot be renamed: " + m_path);
    }
}

} // namespace Dunmere
