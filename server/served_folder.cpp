/*
 * Lists and reads the regular files directly inside one folder, and picks a media type from the
 * ending of a file name, with plain bytes as the fallback.
 */
#include "server/served_folder.h"

#include "base/disk.h"

#include <filesystem>
#include <sys/stat.h>

namespace Server {

std::set<std::string> ServedFolder::Names() const {
    std::set<std::string> names;
    std::error_code ignored;
    // With an error code given, a folder that cannot be opened yields an empty set instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(m_path, ignored)) {
        std::string name = entry.path().filename();
        if (!name.starts_with('.') && entry.is_regular_file(ignored)) names.insert(std::move(name));
    }
    return names;
}

std::optional<ServedFolder::File> ServedFolder::Read(const std::string& name) const {
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(m_path, ignored)) {
        // The name is compared with what the folder lists and is not joined to the path, so "../a"
        // matches nothing.
        if (entry.path().filename().native() != name || name.starts_with('.')) continue;
        struct stat facts {};
        if (stat(entry.path().c_str(), &facts) != 0 || !S_ISREG(facts.st_mode)) break;
        if (auto bytes = Base::Disk::read(entry.path())) return File{std::move(*bytes), facts.st_mtime};
    }
    return std::nullopt;
}

std::string MediaTypeOf(std::string_view fileName) {
    if (fileName.ends_with(".html")) return "text/html; charset=utf-8";
    if (fileName.ends_with(".css")) return "text/css";
    if (fileName.ends_with(".png")) return "image/png";
    return "application/octet-stream";
}

} // namespace Server
