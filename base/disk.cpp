/*
 * Reads, replaces and extends whole files through POSIX calls, and holds locks on files. Replacing
 * writes a second file beside the first and then renames it over the old one, so that the path
 * leads to either the old content or the new. A Lock owns an open file to which the system ties
 * the lock, so closing it in the destructor gives the lock back.
 */
#include "base/disk.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace Base::Disk {

std::optional<std::string> read(const std::string& path) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK); // a pipe would wait for its writer
    if (file < 0) return std::nullopt;
    struct stat status {};
    // Folders, pipes and devices give no result.
    bool isRead = ::fstat(file, &status) == 0 && S_ISREG(status.st_mode);
    std::string bytes;
    // The size only saves reallocations; the loop reads until the end, even if the file has grown.
    if (isRead) bytes.reserve(std::size_t(status.st_size));
    for (char piece[32 * 1024]; isRead;) {
        const ssize_t count = ::read(file, piece, sizeof piece);
        if (count == 0) break;
        if (count > 0) bytes.append(piece, std::size_t(count));
        // An interrupted read is tried again. An empty file leaves through the break above and
        // gives an empty string, not none.
        isRead = count > 0 || errno == EINTR;
    }
    ::close(file);
    return isRead ? std::optional(std::move(bytes)) : std::nullopt;
}

bool isMissing(const std::string& path) {
    struct stat status {};
    // Does not follow links, so a link whose target is gone still counts as there.
    return ::lstat(path.c_str(), &status) != 0 && errno == ENOENT;
}

static bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = ::write(file, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return false;
        // The system may take fewer bytes than offered; the rest goes in the next round.
        bytes.remove_prefix(std::size_t(count));
    }
    return true;
}

bool write(const std::string& path, std::string_view bytes) {
    const std::string beside = path + ".new";
    const int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    // Flushed before the rename, or a power loss could leave the name on a file without its bytes.
    const bool isFlushed = writeAll(file, bytes) && ::fsync(file) == 0;
    if (::close(file) == 0 && isFlushed && rename(beside, path)) return true;
    ::unlink(beside.c_str());
    return false;
}

bool rename(const std::string& from, const std::string& to) {
    if (std::rename(from.c_str(), to.c_str()) != 0) return false;
    // The name is written in the folder. Some file systems cannot flush one, and have renamed the file all the same.
    const std::filesystem::path parent = std::filesystem::path(to).parent_path();
    const int folder = ::open(parent.empty() ? "." : parent.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder >= 0) {
        ::fsync(folder);
        ::close(folder);
    }
    return true;
}

bool append(const std::string& path, std::string_view bytes) {
    const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (file < 0) return false;
    const bool isWritten = writeAll(file, bytes);
    // Closing stands first so that it also happens after a failed write.
    return ::close(file) == 0 && isWritten;
}

bool makeFolders(const std::string& path) {
    std::filesystem::path folder;
    // For a/b/c this makes a, a/b and a/b/c. Failures are passed over, since most folders may
    // exist already; the check at the end decides.
    for (const std::filesystem::path& name : std::filesystem::path(path)) ::mkdir((folder /= name).c_str(), 0700);
    std::error_code error;
    return std::filesystem::is_directory(path, error);
}

Lock::Lock(const std::string& file) : m_file(::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    if (m_file < 0) throw std::system_error(errno, std::generic_category(), "Cannot open " + file);
}

// The -1 keeps the moved-from lock from closing the file, which would end the lock.
Lock::Lock(Lock&& other) noexcept : m_file(std::exchange(other.m_file, -1)) {}

Lock::~Lock() {
    if (m_file >= 0) ::close(m_file);
}

std::optional<Lock> Lock::tryToTake(const std::string& file) {
    Lock lock(file);
    if (::flock(lock.m_file, LOCK_EX | LOCK_NB) == 0) return lock;
    // Leaving here or by the throw closes the file through the destructor.
    if (errno == EWOULDBLOCK) return std::nullopt;
    throw std::system_error(errno, std::generic_category(), "Cannot lock " + file);
}

Lock Lock::waitFor(const std::string& file) {
    Lock lock(file);
    while (::flock(lock.m_file, LOCK_EX) != 0) {
        // A signal may interrupt the wait, which then starts again.
        if (errno != EINTR) throw std::system_error(errno, std::generic_category(), "Cannot lock " + file);
    }
    return lock;
}

} // namespace Base::Disk
