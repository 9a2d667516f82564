#pragma once

#include "base/date.h"
#include "base/user_folders.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The folders of the app, without a separator at the end.
class Folders {
public:
    static std::string content();        // what the program shows and plays
    static std::string streaming();      // the part of it that is used as files
    static std::string persistent();     // what must survive
    static std::string temporaryCache(); // what can be fetched again
    static std::string data();           // holds the persistent folder, and what outlives it
    static std::string config();         // holds the settings

    // Where the content lies, and where the app may write. The two folders for writing are made.
    static void set(std::string content, Base::UserFolders user);
    // Each environment has a temporary cache of its own, so that what one has delivered never shows in another.
    static void setEnvironment(std::string name); // "Offline" at first
    static bool emptyWritable();                  // the persistent folder and the temporary cache
};

// Whole files. A failure is told by the result and never thrown.
class Files {
public:
    static std::optional<std::string> read(const std::string& path);
    // Afterwards the file is complete; before, and when the device loses power, it is as it was.
    static bool write(const std::string& path, std::string_view bytes);
    static bool append(const std::string& path, std::string_view bytes); // makes the file; does not wait for the disk
    static bool rename(const std::string& from, const std::string& to);  // over what is there, as safely as `write`
    static bool copy(const std::string& from, const std::string& to);
    static bool exists(const std::string& path);
    static bool isMissing(const std::string& path);        // false also for what is there and cannot be read
    static Base::Date lastChange(const std::string& path); // the empty date for what is not there
    static bool makeFolders(const std::string& path);
    static std::vector<std::string> list(const std::string& folder); // names, sorted
    static bool remove(const std::string& file);
    static bool removeFolder(const std::string& folder); // with all that it holds; only inside the folders for writing

    // The path of a file whose name comes from outside; none for a name that could lead elsewhere.
    static std::optional<std::string> below(const std::string& folder, std::string_view name);
};

} // namespace Engine
