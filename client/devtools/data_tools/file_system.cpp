/*
 * Copies a folder with everything below it and reports file system errors as a logged message and
 * a false result. Files copied before the error stay in the target.
 */
#include "client/devtools/data_tools/file_system.h"

#include "engine/log/log.h"

#include <filesystem>

namespace Kesmar::IO {

namespace fs = std::filesystem;

static void CopyTree(const fs::path& from, const fs::path& to) {
    fs::create_directories(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        const fs::path target = to / entry.path().filename();
        if (entry.is_symlink() || fs::is_symlink(target)) fs::remove(target); // nothing is written through a link
        if (entry.is_symlink()) {
            fs::copy_symlink(entry, target);
        } else if (entry.is_directory()) {
            CopyTree(entry, target);
        } else {
            fs::copy_file(entry, target, fs::copy_options::overwrite_existing);
        }
    }
}

bool FileSystem::CopyDirectory(const std::string& from, const std::string& to) {
    try {
        // Copying /a to /a/b gives the relative path "b" and is refused, while /c gives "../c" and
        // passes. Otherwise the copy could find its own output and go ever deeper. The target need
        // not exist yet, so it is resolved only weakly.
        if (*fs::weakly_canonical(fs::absolute(to)).lexically_relative(fs::canonical(from)).begin() != "..") {
            throw fs::filesystem_error("A folder cannot be copied into itself", from, to,
                                       std::make_error_code(std::errc::invalid_argument));
        }
        CopyTree(from, to);
        return true;
    } catch (const fs::filesystem_error& error) {
        Engine::Log::error(std::string("Error saving:") + error.what());
        return false;
    }
}

} // namespace Kesmar::IO
