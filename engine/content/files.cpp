/*
 * Keeps the folder paths of the running app in static variables and does the work on files below
 * them. Reading, writing, appending, renaming and making folders go to Base::Disk; listing,
 * testing and removing use std::filesystem with error codes, so that a failure becomes a result.
 * Folders::set has to come first, because the other folder paths are put together from those
 * variables at each call. Whole trees are deleted only inside the persistent folder and the
 * temporary cache.
 */
#include "engine/content/files.h"

#include "base/disk.h"

#include <algorithm>
#include <filesystem>
#include <sys/stat.h>

namespace Engine {

namespace fs = std::filesystem;

static std::string contentFolder, environmentName;
static Base::UserFolders userFolders;

void Folders::set(std::string content, Base::UserFolders user) {
    contentFolder = std::move(content);
    userFolders = std::move(user);
    Files::makeFolders(persistent());
    // This also makes the cache folder, whose path needs userFolders, so it must come after the
    // assignments above.
    setEnvironment("Offline");
}

void Folders::setEnvironment(std::string name) {
    environmentName = std::move(name);
    Files::makeFolders(temporaryCache());
}

// Removes what the two folders hold and keeps the folders themselves. One entry that fails does
// not stop the others; it only turns the result to false.
bool Folders::emptyWritable() {
    bool isEmpty = true;
    for (const std::string& folder : {persistent(), temporaryCache()}) {
        for (const std::string& name : Files::list(folder)) {
            std::error_code error;
            fs::remove_all(folder + '/' + name, error); // which does not follow links
            isEmpty = isEmpty && !error;
        }
    }
    return isEmpty;
}

std::string Folders::content() { return contentFolder; }
std::string Folders::streaming() { return contentFolder + "/streaming"; }
std::string Folders::persistent() { return userFolders.data + "/persistent"; }
std::string Folders::data() { return userFolders.data; }
std::string Folders::config() { return userFolders.config; }
std::string Folders::temporaryCache() { return userFolders.cache + '/' + environmentName; }

std::optional<std::string> Files::read(const std::string& path) { return Base::Disk::read(path); }
bool Files::write(const std::string& path, std::string_view bytes) { return Base::Disk::write(path, bytes); }
bool Files::append(const std::string& path, std::string_view bytes) { return Base::Disk::append(path, bytes); }
bool Files::rename(const std::string& from, const std::string& to) { return Base::Disk::rename(from, to); }
bool Files::isMissing(const std::string& path) { return Base::Disk::isMissing(path); }
bool Files::makeFolders(const std::string& path) { return Base::Disk::makeFolders(path); }

bool Files::copy(const std::string& from, const std::string& to) {
    const auto bytes = read(from);
    // Tests whether there was a result, not its length, so an empty text is still written. A
    // source that cannot be read leaves the target untouched.
    return bytes && write(to, *bytes);
}

bool Files::exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

Base::Date Files::lastChange(const std::string& path) {
    struct stat facts;
    return ::stat(path.c_str(), &facts) == 0 ? Base::Epoch + facts.st_mtime * Base::Second : Base::Date();
}

std::vector<std::string> Files::list(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // An error turns the iterator into the end, so a folder that cannot be opened gives an empty
    // list.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        names.push_back(entry->path().filename());
    }
    // The order of a directory iterator is unspecified; sorting makes the result repeatable.
    std::sort(names.begin(), names.end());
    return names;
}

bool Files::remove(const std::string& file) {
    std::error_code error;
    // fs::remove would also delete an empty folder, so folders are refused first. symlink_status
    // looks at the link itself, so a link to a folder can be removed.
    return !fs::is_directory(fs::symlink_status(file, error)) && fs::remove(file, error);
}

bool Files::removeFolder(const std::string& folder) {
    std::error_code error;
    const fs::path wanted = fs::weakly_canonical(folder, error);
    if (error || folder.empty()) return false;
    for (const std::string& own : {Folders::persistent(), Folders::temporaryCache()}) {
        // Links and ".." are resolved on both sides before the comparison. With "/d/persistent" as
        // own, "/d/persistent/a/b" gives "a/b" and is accepted, the folder itself gives "." and
        // "/d/other" gives "../other", which are both refused.
        const fs::path relative = wanted.lexically_relative(fs::weakly_canonical(own, error));
        if (!error && !relative.empty() && relative != "." && *relative.begin() != "..") {
            // After an error remove_all returns the largest number, which is also above 0, hence
            // the second test. A folder that is not there counts 0 and gives false.
            return fs::remove_all(wanted, error) > 0 && !error; // which does not follow links
        }
    }
    return false;
}

std::optional<std::string> Files::below(const std::string& folder, std::string_view name) {
    const auto isPlain = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' ||
               c == '.';
    };
    // Without a separator and without a dot in front, the name can be neither ".." nor a path:
    // "save_1.json" passes, "../save" does not.
    if (name.empty() || name.size() > 128 || name.front() == '.' || !std::all_of(name.begin(), name.end(), isPlain)) {
        return std::nullopt;
    }
    return folder + '/' + std::string(name);
}

} // namespace Engine
