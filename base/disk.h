#pragma once

#include <optional>
#include <string>
#include <string_view>

// Whole files and their folders, for the game and the server alike. What is made here is the user's alone: folders
// have the mode 0700, files 0600. A failure is told by the result.
namespace Base::Disk {

std::optional<std::string> read(const std::string& path);
bool isMissing(const std::string& path); // false also for what is there and cannot be read

// Afterwards the file is complete; before, and when the device loses power, it is as it was.
bool write(const std::string& path, std::string_view bytes);
bool rename(const std::string& from, const std::string& to);  // over what is there, and as safely as `write`
bool append(const std::string& path, std::string_view bytes); // makes the file; does not wait for the disk
bool makeFolders(const std::string& path);

// Keeps other programs away from something. The system drops the lock when its holder dies.
class Lock {
public:
    // Both make the file, and throw std::runtime_error when they cannot.
    static std::optional<Lock> tryToTake(const std::string& file); // none: somebody else has it
    static Lock waitFor(const std::string& file);

    Lock(Lock&& other) noexcept;
    ~Lock();

private:
    explicit Lock(const std::string& file);

    int m_file;
};

} // namespace Base::Disk
