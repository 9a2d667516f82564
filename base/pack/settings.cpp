/*
 * Loads the settings of an installation from settings.json and fills in what the development
 * backend needs. A file that is complete is returned without taking the lock or writing anything.
 * Otherwise the work is done under a lock file: the file is looked at again, missing values are
 * made at random, and the whole is written back.
 */
#include "base/pack/settings.h"

#include "base/disk.h"
#include "base/fields.h"

#include <stdexcept>

namespace Base {

static Settings readSettings(const std::string& path) {
    const auto refused = [&](const std::string& reason) {
        return std::runtime_error("The settings in " + path + " cannot be used: " + reason);
    };
    const auto text = Disk::read(path);
    if (!text) throw refused("the file cannot be read");
    try {
        Settings settings = fromJson<Settings>(*text);
        // The cipher itself is thrown away. Building it here brings a bad key or vector to light
        // while the path is still known for the message.
        settings.saveCipher();
        return settings;
    } catch (const JsonError& error) {
        throw refused(error.withoutQuotation());
    } catch (const std::exception&) {
        throw refused("ENCRYPTION_KEY must be 32 bytes and ENCRYPTION_IV 16 bytes, in Base64");
    }
}

Settings Settings::load(const std::string& configFolder) {
    const std::string path = configFolder + "/settings.json";
    const auto isComplete = [](const Settings& settings) {
        return !settings.development.clientId.empty() && !settings.development.clientSecret.empty();
    };
    if (!Disk::isMissing(path)) { // then the folder may be read-only
        if (Settings settings = readSettings(path); isComplete(settings)) return settings;
    }

    Disk::makeFolders(configFolder);
    const Disk::Lock lock = Disk::Lock::waitFor(configFolder + "/settings.lock"); // game and server start together
    Settings settings;
    // Looked at again, because another program may have written the file while this one waited for
    // the lock.
    if (Disk::isMissing(path)) {
        settings.ENCRYPTION_KEY = Pack::base64(Pack::randomBytes(Pack::Aes256::KeySize));
        settings.ENCRYPTION_IV = Pack::base64(Pack::randomBytes(Pack::Aes256::VectorSize));
    } else {
        // An existing file keeps its key and vector, as new ones would make the saves unreadable;
        // if they cannot be used, this throws before anything is written.
        settings = readSettings(path);
        if (isComplete(settings)) return settings;
    }
    Backend& backend = settings.development;
    // Each half of the pair is filled in only where it is empty. Four random bytes give eight hex
    // digits, and 24 bytes give 32 Base64 characters without padding.
    if (backend.clientId.empty()) backend.clientId = "match3development_" + Pack::hex(Pack::randomBytes(4));
    if (backend.clientSecret.empty()) backend.clientSecret = Pack::base64(Pack::randomBytes(24));
    if (!Disk::write(path, toJson(settings, {.indented = true}) + '\n')) {
        throw std::runtime_error("The settings cannot be written to " + path);
    }
    return settings;
}

Pack::Aes256 Settings::saveCipher() const {
    return {Pack::fromBase64(ENCRYPTION_KEY), Pack::fromBase64(ENCRYPTION_IV)};
}

} // namespace Base
